// @vitest-environment happy-dom

import '@editor/instructions/testing/loadCore';
import { instruction, standardEvent } from '@core/events/generators/records';
import type { EventsFunctionsExtension, Project } from '@core/library';
import { event } from '@core/testing/writeEvents';
import type { EventsFunctionCodeWriter } from '@editor/extensions/EventsFunctionCodeWriter';
import * as loader from '@editor/extensions/EventsFunctionsExtensionsLoader';
import { editExtension } from '@editor/extensions/edits/ExtensionScope';
import { setFunctionName } from '@editor/extensions/edits/functionEdits';
import { exportEventsFunctionsExtension } from '@editor/extensions/exportEventsFunctionsExtension';
import { getExtensions } from '@editor/project/extensions';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { Workbench } from '@editor/workbench/Workbench';
import { Clipboard } from '@foundation/Clipboard';
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ExtensionEditor } from '../model/ExtensionEditor';
import { keepSelectionAlive, showRenamedItems } from '../model/selection';
import { canDrop, type FunctionsListContext, type FunctionsListItem } from './FunctionsListItem';
import { makeFunctionsListItems } from './makeFunctionsListItems';

/**
 * Builds the record of an expression parameter, such as the `Volume` that `Shout` takes.
 */
const number = (name: string) => ({ name, type: 'expression' });
/**
 * The two parameters that a behavior's method starts with: the object, then the behavior. The
 * `extraInfo` of the second names the owner, so a copy under another behavior has to get a
 * different one.
 */
const own = [
  { name: 'Object', type: 'object' },
  { name: 'Behavior', type: 'behavior', extraInfo: 'Kit::Health' },
];
/**
 * `Shout` lies two folders deep (`Talk/Loud`), `Twice` one, and `onSceneLoaded` in none. `Health`
 * is the behavior that the scene uses, while `Armor` and `Magic` are used nowhere.
 */
const kit = {
  name: 'Kit',
  eventsFunctions: [
    { name: 'Shout', functionType: 'Action', group: 'Talk/Loud', parameters: [number('Volume')] },
    { name: 'Twice', functionType: 'Expression', group: 'Talk', parameters: [number('Value')] },
    { name: 'onSceneLoaded', functionType: 'Action' },
  ],
  eventsBasedBehaviors: [
    { name: 'Health', eventsFunctions: [{ name: 'Heal', functionType: 'Action', parameters: own }] },
    { name: 'Armor' },
    { name: 'Magic' },
  ],
};
/**
 * It has a `Twice` of its own, so the one moved from `Kit` needs another name there. The export
 * test expects its version among the requirements.
 */
const other = { name: 'Other', version: '2.0', eventsFunctions: [{ name: 'Twice', functionType: 'Action' }] };

let project: Project;
let editor: ExtensionEditor;
let list: FunctionsListContext;
/**
 * The text of each alert and confirmation, in the order in which they appear.
 */
let shown: string[];
let stops: (() => void)[];
const isExtensionTrusted = vi.fn(() => true);

/**
 * Serves both the set-up and the workbench below, so that what the editor reloads ends up in the
 * same metadata that the tests read.
 */
const declare = (extension: EventsFunctionsExtension) =>
  loader.reloadProjectEventsFunctionsExtensionMetadata(project, extension, {
    getIncludeFileFor: (name) => name,
  } as EventsFunctionCodeWriter);

// Both extensions are declared before the scene is built, because `Hero` takes a behavior of the
// type `Kit::Health`.
beforeEach(() => {
  project = vn.ProjectHelper.createNewVNRTProject();
  for (const record of [kit, other]) {
    const extension = project.insertNewEventsFunctionsExtension(record.name, getExtensions(project).length);
    unserializeFromJSObject(extension, record, 'unserializeFrom', project);
    declare(extension);
  }
  const scene = project.insertNewLayout('Cave', 0);
  scene
    .getObjects()
    .insertNewObject(project, 'Sprite', 'Hero', 0)
    .addNewBehavior(project, 'Kit::Health', 'Health');
  // The second parameter of each is what `readScene` shows: an expression that calls `Twice`, and
  // the name of the behavior on `Hero`.
  const actions = [
    instruction('Kit::Shout', '', 'Kit::Twice(4)', ''),
    instruction('Kit::Health::Heal', 'Hero', 'Health', ''),
  ];
  scene.getEvents().load([standardEvent([], actions)]);

  // Only what the tests reach is filled in. With `projectItems` empty, the rows of gameplay tests
  // can be built, copied and pasted, but running, renaming or deleting one would throw.
  const workbench = {
    navigation: { openInstructionOrExpression() {}, openBehaviorEvents() {} },
    extensions: { isExtensionTrusted, onReloadEventsFunctionsExtensionMetadata: declare },
    projectItems: {},
  } as unknown as Workbench;
  editor = new ExtensionEditor(project, project.getEventsFunctionsExtension('Kit'), workbench);
  // Each call returns the function that ends it, which `afterEach` runs.
  stops = [editor.reloader.followEdits(), keepSelectionAlive(editor), showRenamedItems(editor)];
  shown = [];
  // `push` returns the new length, at least 1, so the answer is `true` and each confirmation
  // counts as accepted.
  const show = async ({ message }: { message: MessageDescriptor }) => !!shown.push(i18n._(message));
  list = {
    editor,
    dialogs: { showAlert: show, showDeleteConfirmation: show } as unknown as FunctionsListContext['dialogs'],
    getSelectedItem: () => undefined,
    selectRow() {},
    editName() {},
    openItems() {},
    animateItem() {},
  };
});
// The order matters: the followers stop first, then the metadata is unloaded with the project
// still there, and the project is freed last.
afterEach(() => {
  for (const stop of stops) stop();
  loader.unloadProjectEventsFunctionsExtensions(project);
  project.delete();
});

/**
 * Lists parents before their children, so a search by name finds the uppermost match first.
 */
const flatten = (items: FunctionsListItem[]): FunctionsListItem[] =>
  items.flatMap((item) => [item, ...flatten(item.children ?? [])]);
/**
 * Builds the whole list again for each call, so a row shows the extension as it is now. A row kept
 * in a variable keeps the name and index that it was built with.
 */
const row = (name: string) => flatten(makeFunctionsListItems(list)).find((item) => item.name === name)!;
const childrenOf = (name: string) => row(name).children!.map((item) => item.name);
function click(name: string, ...labels: string[]): void {
  // The menu is wrapped as the submenu of a nameless entry, so that the loop can treat the first
  // level like the deeper ones.
  let entry: MenuItemTemplate = { submenu: row(name).buildMenuTemplate!() };
  for (const label of labels) entry = entry.submenu!.find((each) => each.label === label)!;
  entry.click!();
}
/**
 * Stands in for the open dialog. It reads the store at the time of the call, so the click that
 * opens the dialog has to come first.
 */
function answer(choice: unknown): void {
  (editor.store.getState().dialog as { onChoose(choice: unknown): void }).onChoose(choice);
}
/**
 * Gives the actions of the scene's first event as a type and a second parameter, at the start
 * `Kit::Shout Kit::Twice(4)` and `Kit::Health::Heal Health`.
 */
const readScene = () =>
  (
    project.getLayout('Cave').getEvents().save() as {
      actions: { type: { value: string }; parameters: string[] }[];
    }[]
  )[0]!.actions.map(({ type, parameters }) => `${type.value} ${parameters[1]}`);

it('adds a function after the selected one, and gives methods the parameters of their owner', () => {
  // The click is on the root of the functions, yet the new one goes into `Loud`, next to the
  // selected row.
  list.getSelectedItem = () => row('Shout');
  click('Functions', 'Add a function');
  // Without a name in the choice, the function is called `Function`. It is selected at once and
  // already holds one event.
  answer({ functionType: vn.EventsFunction.Condition, name: null });
  expect(childrenOf('Loud')).toEqual(['Shout', 'Function']);
  expect(editor.selection.eventsFunction?.getEvents().getEventsCount()).toBe(1);

  click('Armor', 'Add a function');
  answer({ functionType: vn.EventsFunction.Action, name: 'onCreated' });
  expect(editor.selection.eventsFunction?.getParameters().getParameterAt(1).getExtraInfo()).toBe(
    'Kit::Armor',
  );
  // The game calls `onCreated` by this name, so its row offers no renaming.
  expect(row('onCreated').rename).toBeUndefined();
});

it('renames to safe and free names, and the events follow', () => {
  // No function has this name yet, but it belongs to the lifecycle, so the function becomes
  // `onFirstSceneLoaded2`.
  row('Twice').rename!('onFirstSceneLoaded');
  row('Shout').rename!('Cry out');
  row('Heal').rename!('Cure');
  // `Armor` is taken by another behavior, which gives `Armor2`.
  row('Health').rename!('Armor');
  // A slash separates the folders in a group, so one inside a folder's name turns into a dash.
  row('Talk').rename!('a/b');
  expect(readScene()).toEqual(['Kit::Cry_out Kit::onFirstSceneLoaded2(4)', 'Kit::Armor2::Cure Health']);
  expect(row('Cry_out').node?.getFunction().getGroup()).toBe('a-b/Loud');
  // Made safe, it is the name that the function has already.
  row('Cry_out').rename!('Cry out');
  // Had the function's own name counted as taken, a number would have been added here.
  expect(childrenOf('Loud')).toEqual(['Cry_out']);
});

it('moves a folder and a behavior to another extension without breaking their uses', async () => {
  // Both can have JavaScript that the user hasn't agreed to.
  editor.extension.isUntrusted = true;
  const destination = project.getEventsFunctionsExtension('Other');
  click('Talk', 'Move to...', 'Move to extension...');
  answer('Other');
  expect(destination.isUntrusted).toBe(true);
  // Cleared so that the check after the second move shows that moving a behavior marks the
  // destination too.
  destination.isUntrusted = false;
  click('Health', 'Move to...');
  answer('Other');
  // `Twice` becomes `Twice2` beside the one that `Other` has, and the call inside the parameter of
  // `Shout` follows. The move ends later than the click, hence the polling.
  await expect.poll(readScene).toEqual(['Other::Shout Other::Twice2(4)', 'Other::Health::Heal Health']);
  expect(destination.isUntrusted).toBe(true);
  expect(destination.getEventsFunctions().getEventsFunction('Shout').getGroup()).toBe('Talk/Loud');
  expect(childrenOf('Functions')).toEqual(['onSceneLoaded']);
  // No use broke, so no warning came up.
  expect(shown).toEqual([]);
});

it('leaves a function that the game calls where the other extension has its own, and says so', async () => {
  const show = vi.spyOn(EditorWindow, 'showMessageBox').mockImplementation(() => {});
  const destination = project.getEventsFunctionsExtension('Other').getEventsFunctions();
  destination.insertNewEventsFunction('onSceneLoaded', 0);
  // Puts the function into the folder, so that it's part of the move and meets its namesake in
  // `Other`.
  row('onSceneLoaded').moveAt!(row('Talk'), 'inside');
  click('Talk', 'Move to...', 'Move to extension...');
  answer('Other');
  // Until the box is shown there is no last call, and the poll tries again. The `$` makes sure
  // that no other function is listed after this one.
  await expect.poll(() => show.mock.lastCall?.[0]).toMatch(/Other .*: onSceneLoaded$/);
  expect(childrenOf('Talk')).toContain('onSceneLoaded');
  expect(destination.hasEventsFunctionNamed('Shout')).toBe(true);
});

it('asks before deleting, deselects, and tells what broke', async () => {
  row('Shout').onClick!();
  row('Talk').delete!();
  // First the confirmation, which lists the functions in the folder and its subfolders, then the
  // alert about the scene that used them.
  await expect
    .poll(() => shown)
    .toEqual([expect.stringContaining('(Shout, Twice)'), expect.stringContaining('Cave')]);
  expect(editor.selection.eventsFunction).toBeUndefined();

  row('Health').delete!();
  // Index 2 is the confirmation for `Health`, and index 3 the alert that its deletion causes.
  await expect.poll(() => shown[3]).toContain('Cave / Hero');
  row('Armor').delete!();
  await expect.poll(() => childrenOf('Behaviors')).toEqual(['Magic']);
  // `Armor` adds a confirmation but no alert, as nothing uses it: 2 + 2 + 1 messages.
  expect(shown).toHaveLength(5);
});

it('pastes copies that refer to their new owner, and refuses a damaged one', () => {
  const readParameter = (name: string, index: number) =>
    row(name).node!.getFunction().getParameters().getParameterAt(index);
  row('Health').copy!();
  row('Health').paste!();
  expect(childrenOf('Behaviors')).toEqual(['Health', 'Health2', 'Armor', 'Magic']);
  const [copiedMethod] = row('Health2').children!;
  expect(copiedMethod!.node!.getFunction().getParameters().getParameterAt(1).getExtraInfo()).toBe(
    'Kit::Health2',
  );

  row('Heal').copy!();
  // With the method and its copy renamed, the pasted function is the only `Heal` left, and
  // `row('Heal')` can't find another one.
  row('Heal').rename!('Cure');
  copiedMethod!.rename!('Mend');
  row('Shout').paste!();
  expect(childrenOf('Loud')).toEqual(['Shout', 'Heal']);
  // Outside a behavior, the parameter that was an `object` becomes an `objectList`.
  expect(readParameter('Heal', 0).getType()).toBe('objectList');
  expect(row('Heal').node!.getFunction().getGroup()).toBe('Talk/Loud');

  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // A number where the list of parameters belongs makes the insertion throw. The row count must
  // stay the same, so nothing half-made may remain.
  Clipboard.set('Events Function', { name: 'Shout', eventsFunction: { name: 'Shout', parameters: 5 } });
  row('Shout').paste!();
  expect(childrenOf('Loud')).toEqual(['Shout', 'Heal']);
  expect(shown).toEqual([expect.stringContaining('damaged')]);
});

it('marks the extension when a copy with JavaScript comes from a project that is not trusted', () => {
  const { extension } = editor;
  extension.getTests().insertNewTest('Try', 0);
  // With this event, both the method and the behavior that owns it contain JavaScript.
  row('Heal')
    .node!.getFunction()
    .getEvents()
    .load([event('jsCode', [], [], { inlineCode: '' })]);
  const isMarkedAfterCopying = (name: string, isTrusted: boolean) => {
    extension.isUntrusted = false;
    // Applies to one call, the one made while copying, so it has to be set before `copy`. Later
    // calls get `true` again.
    isExtensionTrusted.mockReturnValueOnce(isTrusted);
    row(name).copy!();
    row(name).paste!();
    return extension.isUntrusted;
  };
  // A gameplay test marks the extension whatever its source is, here without any set.
  for (const name of ['Heal', 'Health', 'Try'])
    expect([isMarkedAfterCopying(name, true), isMarkedAfterCopying(name, false)]).toEqual([false, true]);
  for (const name of ['Shout', 'Armor']) expect(isMarkedAfterCopying(name, false)).toBe(false);
  // Another program can write anything into the clipboard.
  vi.spyOn(Clipboard, 'isOwn').mockReturnValueOnce(false);
  expect(isMarkedAfterCopying('Heal', true)).toBe(true);
});

// Refused are a function among a behavior's methods, a folder inside its own subfolder, a behavior
// inside another one, and a behavior beside the root of its section.
it.each([
  ['Shout', 'Heal', 'after', false],
  ['Talk', 'Loud', 'inside', false],
  ['Health', 'Armor', 'inside', false],
  ['Health', 'Behaviors', 'after', false],
  ['Shout', 'Talk', 'inside', true],
  ['Health', 'Magic', 'after', true],
] as const)('drops %s on %s (%s): %s', (dragged, target, where, isAccepted) => {
  expect(canDrop(row(dragged), row(target), where)).toBe(isAccepted);
});

it('reorders behaviors', () => {
  // From `Health, Armor, Magic` this makes `Armor, Magic, Health`, and the next move takes `Magic`
  // to the front.
  row('Health').moveAt!(row('Magic'), 'after');
  row('Magic').moveAt!(row('Armor'), 'before');
  expect(childrenOf('Behaviors')).toEqual(['Magic', 'Armor', 'Health']);
});

it('declares edits when the selection leaves them', () => {
  // Reads the declared metadata, not the function, which has its new name as soon as it's edited.
  const readName = () =>
    vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), 'Kit::Shout').getFullName();
  row('Shout').onClick!();
  editExtension(editor.selection, () => editor.selection.eventsFunction!.setFullName('Yell'));
  row('Twice').onClick!();
  expect(readName()).toBe('Yell');
});

it('finds the selection again by name when the extension gets new content', () => {
  row('Heal').onClick!();
  // Loading replaces the functions, so the selection has to move to the new `Heal`, the very one
  // that the list now holds.
  editExtension(editor.scope, () =>
    unserializeFromJSObject(editor.extension, kit, 'unserializeFrom', project),
  );
  expect(editor.selection.eventsFunction).toBe(row('Heal').node!.getFunction());
});

it('shows what a tool has renamed, unless the user types there or has a dialog open', () => {
  const frame = document.body.appendChild(document.createElement('div'));
  frame.className = 'main-frame';
  editor.area.current = frame.appendChild(document.createElement('div'));
  // Selects `Heal` first each time, so the result tells whether the selection has moved to the
  // renamed function. The focus goes to a new input inside `focusIn`.
  const rename = (name: string, newName: string, focusIn: HTMLElement) => {
    row('Heal').onClick!();
    focusIn.appendChild(document.createElement('input')).focus();
    const eventsFunction = row(name).node!.getFunction();
    setFunctionName({ ...editor.scope, eventsFunction }, newName, { origin: 'tool' });
    return editor.selection.eventsFunction?.getName();
  };
  expect([
    rename('Twice', 'Double', editor.area.current),
    rename('Double', 'Triple', document.body),
    // The chat with the assistant, for example.
    rename('Triple', 'Twice', frame),
  ]).toEqual(['Heal', 'Heal', 'Twice']);
});

it('exports the extension with the versions of the others that it uses', async () => {
  row('Shout')
    .node!.getFunction()
    .getEvents()
    .load([standardEvent([], [instruction('Other::Twice', '', '')])]);
  const writeSerializedObject = vi.fn(async () => {});
  // A `null` path means that the user chose no file.
  const exportTo = (path: string | null) =>
    exportEventsFunctionsExtension(project, editor.extension, {
      getEventsFunctionsExtensionWriter: () => ({
        chooseEventsFunctionExtensionFile: async () => path,
        writeSerializedObject,
      }),
    });
  await exportTo(null);
  await exportTo('Kit.json');
  // Called once for two exports: the one without a path wrote nothing. The version comes from the
  // record of `Other`.
  expect(writeSerializedObject).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      name: 'Kit',
      requiredExtensions: [{ extensionName: 'Other', extensionVersion: '2.0' }],
    }),
    'Kit.json',
  );
});
