import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { buildRichProject } from '@core/testing/richProject';
import { moveEntityToExtension, renameEntity } from '@editor/extensions/edits/entityEdits';
import { removeItems, renameItem } from '@editor/project/items/itemEdits';
import type { EditorKind } from '@editor/workbench/EditorKind';
import { beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { getAllEditorTabs } from '../EditorTabsState';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import type { Frame } from '../state/Frame';
import { initialPreviewState, setPreviewedLayout, setPreviewOverride } from '../state/PreviewState';
import { openEditorTab } from '../tabs/openEditorTab';
import { deleteProjectItems } from './deleteProjectItems';
import { deleteEventsFunctionsExtension, renameEventsFunctionsExtension } from './extensionChanges';
import { createExtensionWithBehavior, onWillInstallExtension } from './installedExtensions';

// Code under test such as `createExtensionWithBehavior` reaches the core library through the
// global `vn`, so it must be set before a project is used.
beforeAll(() => {
  globalThis.vn = createCoreLibrary();
});

let project: Project;
let testFrame: ReturnType<typeof makeTestFrame>;
let frame: Frame;
/** The reasons of the requested hot reloads. */
let reloadReasons: string[];

/**
 * Relies on a newly opened tab being the last of the list, which is where the editor is attached.
 * The editor has only the one method that `notifyInGameEditor` looks for; while its tab is the
 * current one, the requests land in `reloadReasons`.
 */
function open(kind: EditorKind, projectItemName: string): void {
  frame.store.update(({ editorTabs }) => ({
    editorTabs: openEditorTab(editorTabs, { kind, projectItemName }),
  }));
  const tab = getAllEditorTabs(frame.store.getState().editorTabs).at(-1)!;
  tab.editorRef.current = {
    notifyChangesToInGameEditor: ({ reasons }) => void reloadReasons.push(...reasons),
  };
}
/**
 * The first tab is there before a test opens one, so it is left out; a test that closes everything
 * it opened expects an empty list.
 */
const openTabs = () =>
  getAllEditorTabs(frame.store.getState().editorTabs)
    .map(({ key }) => key)
    .slice(1);

beforeEach(() => {
  project = buildRichProject();
  testFrame = makeTestFrame([]);
  ({ frame } = testFrame);
  // Needed for every check of what follows an edit: `followProjectItems` ignores edits of a
  // project that isn't the current one.
  frame.store.update({ currentProject: project });
  reloadReasons = [];
});
/**
 * With this origin the same edit can lead to another reload request, or to none.
 */
const asTool = { origin: 'tool' } as const;
/**
 * A function and not a constant, because `project` is replaced before each test and the boat must
 * come from the present one.
 */
const getBoatScope = () => ({
  project,
  eventsFunctionsExtension: project.getEventsFunctionsExtension('Harbor'),
  eventsBasedObject: project.getEventsBasedObject('Harbor::Boat'),
});
const getChangesCount = () => frame.getServices().unsavedChanges.getChangesCount();

// Each row has the wanted name, the name the scene really gets and the tabs expected afterwards.
// "Menu" is taken by another scene, so Shore becomes "Menu2", and both of its tabs carry that
// name.
describe('A new name', () => {
  it.each([
    ['Bay', 'Bay', ['layout Bay', 'layout events Bay', 'external layout Storm']],
    ['Menu', 'Menu2', ['layout Menu2', 'layout events Menu2', 'external layout Storm']],
    ['', 'Unnamed', ['layout Unnamed', 'layout events Unnamed', 'external layout Storm']],
    ['Shore', 'Shore', ['layout Shore', 'layout events Shore', 'external layout Storm']],
  ])('"%s" makes the scene "%s", and its tabs follow', (wanted, name, tabs) => {
    for (const kind of ['layout', 'layout events'] as const) open(kind, 'Shore');
    // This tab keeps its key in each row, since only the scene is renamed. What changes in Storm
    // is the scene it is associated with.
    open('external layout', 'Storm');
    renameItem(project, { kind: 'scene', name: 'Shore' }, wanted);
    expect(project.hasLayoutNamed(name)).toBe(true);
    expect(project.getExternalLayout('Storm').getAssociatedLayout()).toBe(name);
    expect(openTabs()).toEqual(tabs);
    // Two scene tabs follow, but the game is told just once. Giving Shore its own name again is no
    // edit at all: no reload and no unsaved change.
    expect(reloadReasons).toEqual(name === 'Shore' ? [] : ['renamed-scene']);
    expect(getChangesCount()).toBe(name === 'Shore' ? 0 : 1);
  });

  it('is the one that previews start with from then on', () => {
    // Storm is set both as the normal start and in the override, while Menu and Shore occur in one
    // of them each. So the renames show that either half is updated where it holds the old name,
    // and left alone where it doesn't.
    setPreviewedLayout(frame, { layoutName: 'Menu', externalLayoutName: 'Storm' });
    setPreviewOverride(frame, {
      isPreviewOverriden: true,
      overridenPreviewLayoutName: 'Shore',
      overridenPreviewExternalLayoutName: 'Storm',
    });
    renameItem(project, { kind: 'scene', name: 'Shore' }, 'Bay');
    renameItem(project, { kind: 'external-layout', name: 'Storm' }, 'Calm');
    // The origin makes no difference to previews: a scene renamed by a tool asks for no reload,
    // but its new name still reaches the preview state.
    renameItem(project, { kind: 'scene', name: 'Menu' }, 'Title', asTool);
    expect(frame.store.getState().previewState).toEqual({
      previewLayoutName: 'Title',
      previewExternalLayoutName: 'Calm',
      isPreviewOverriden: true,
      overridenPreviewLayoutName: 'Bay',
      overridenPreviewExternalLayoutName: 'Calm',
    });
  });

  // Covers two ways to miss: no item of that name in the project, and an extension that doesn't
  // exist, so that there is no list of tests to search.
  it('of a missing item changes nothing', () => {
    renameItem(project, { kind: 'external-events', name: 'Gone' }, 'Here');
    renameItem(project, { kind: 'gameplay-test', name: 'It rains', extensionName: 'Gone' }, 'It pours');
    expect(getChangesCount()).toBe(0);
  });

  // The project has a test "It rains" of its own, and Harbor gets one with the same name. Their
  // tabs differ only by the prefix "Harbor::", so a rename that matched the bare name would change
  // the wrong tab.
  it('of a test only reaches its own tab', () => {
    project.getEventsFunctionsExtension('Harbor').getTests().insertNewTest('It rains', 0);
    open('gameplay-test', 'It rains');
    open('gameplay-test', 'Harbor::It rains');
    renameItem(project, { kind: 'gameplay-test', name: 'It rains', extensionName: 'Harbor' }, 'It pours');
    expect(openTabs()).toEqual(['gameplay-test It rains', 'gameplay-test Harbor::It pours']);
  });

  // The extension gets a name that is valid and free: in "My port!" the space and the exclamation
  // mark each become an underscore, which gives "My_port_". The last row keeps the name.
  it.each([
    ['Port', 'Port'],
    ['My port!', 'My_port_'],
    // The platform has an extension of that name.
    ['Workshop', 'Workshop2'],
    ['Harbor', 'Harbor'],
  ])('"%s" makes the extension "%s", with the tabs of its objects', async (wanted, name) => {
    // The same object is asked for its name after the rename, so the extension is renamed in place
    // and not replaced.
    const extension = project.getEventsFunctionsExtension('Harbor');
    extension.setOrigin('store', 'Harbor');
    open('events functions extension', 'Harbor');
    // The tab of a variant, with the extension name as the first of three parts. Only that part
    // may change, as in "Port::Boat::Old".
    open('custom object', 'Harbor::Boat::Old');
    // Here "Harbor" is the name of an object in another extension. It guards against replacing the
    // word wherever it occurs in a key.
    open('custom object', 'Other::Harbor');
    await renameEventsFunctionsExtension(frame, 'Harbor', wanted);
    expect(extension.getName()).toBe(name);
    // Only under its own name does the store have updates for it.
    expect(extension.getOriginName()).toBe(name === 'Harbor' ? 'store' : '');
    expect(openTabs()).toEqual([
      `events functions extension ${name}`,
      `custom object ${name}::Boat::Old`,
      'custom object Other::Harbor',
    ]);
  });

  it('given by a tool changes the tabs, too', () => {
    open('layout', 'Shore');
    open('custom object', 'Harbor::Boat');
    renameItem(project, { kind: 'scene', name: 'Shore' }, 'Bay', asTool);
    renameEntity(getBoatScope(), 'Ship', asTool);
    expect(openTabs()).toEqual(['layout Bay', 'custom object Harbor::Ship']);
    // Two renames but one reason: `getHotReloadRequest` returns null for a scene that a tool
    // renames, while an object of an extension gives "renamed-extension-item".
    expect(reloadReasons).toEqual(['renamed-extension-item']);
  });
});

describe('Deleting', () => {
  // Queues one "yes" for the next question. A test that asks twice must push another answer, and
  // one that wants a refusal must empty the list.
  beforeEach(() => testFrame.answers.push(true));

  it('closes the tabs first, and leaves a game without its first scene', async () => {
    // A scene can be open in two kinds of tabs. Both must go with Menu, while the tab of Shore
    // stays.
    open('layout', 'Menu');
    open('layout events', 'Menu');
    open('layout', 'Shore');
    expect(await deleteProjectItems(frame, 'scene', [project.getLayout('Menu')])).toBe(true);
    expect([project.hasLayoutNamed('Menu'), project.getFirstLayout(), openTabs()]).toEqual([
      false,
      '',
      ['layout Shore'],
    ]);
    expect(testFrame.messages).toEqual(["Are you sure you want to remove this scene? This can't be undone."]);
  });

  it('clears the start scene of previews', async () => {
    // Two deletions follow, each with its own question, so a second answer is needed.
    testFrame.answers.push(true);
    setPreviewedLayout(frame, { layoutName: 'Shore', externalLayoutName: 'Storm' });
    setPreviewOverride(frame, {
      isPreviewOverriden: true,
      overridenPreviewLayoutName: 'Shore',
      overridenPreviewExternalLayoutName: null,
    });
    // Only the external layout is forgotten: the start scene Shore and the override are still
    // valid and stay.
    await deleteProjectItems(frame, 'external-layout', [project.getExternalLayout('Storm')]);
    expect(frame.store.getState().previewState).toMatchObject({
      previewLayoutName: 'Shore',
      previewExternalLayoutName: null,
      isPreviewOverriden: true,
    });
    // Shore is the start scene and the overriding one as well. Once it is gone nothing is left to
    // start with, so the whole state equals the initial one.
    await deleteProjectItems(frame, 'scene', [project.getLayout('Shore')]);
    expect(frame.store.getState().previewState).toEqual(initialPreviewState);
    expect(project.getPreviewLayout()).toBe('');
  });

  it('asks for several, and for folders with what they hold', async () => {
    // Takes back the answer queued for each test in this group, so both questions below count as
    // refused.
    testFrame.answers.length = 0;
    const scenes = [project.getLayout('Menu'), project.getLayout('Shore')];
    expect(await deleteProjectItems(frame, 'scene', scenes)).toBe(false);
    // Tides is inserted directly in the project and not by an edit, so it doesn't count as an
    // unsaved change. That is why the count below can be 0.
    const events = [project.getExternalEvents('Weather'), project.insertNewExternalEvents('Tides', 1)];
    await deleteProjectItems(frame, 'external-events', events, { folderName: 'Sea' });
    expect(testFrame.messages).toEqual([
      "Are you sure you want to remove these 2 scenes? This can't be undone.",
      "Are you sure you want to remove this folder and all its content (external events Weather, Tides)? This can't be undone.",
    ]);
    // Both refusals leave everything in place: two scenes, two external events and no change.
    expect([project.getLayoutsCount(), project.getExternalEventsCount(), getChangesCount()]).toEqual([
      2, 2, 0,
    ]);
  });

  // An empty list returns false before a question is asked, even though a "yes" is waiting.
  it('asks nothing when there is nothing to delete', async () => {
    expect(await deleteProjectItems(frame, 'external-layout', [])).toBe(false);
    expect(testFrame.messages).toEqual([]);
  });

  it('skips what a tool deleted while the question was open', async () => {
    const scenes = [project.getLayout('Menu'), project.getLayout('Shore')];
    // Deliberately not awaited: the deletion is held at its question while the next line removes
    // Shore. With an await here, both scenes would be gone before the tool had its turn.
    const deletion = deleteProjectItems(frame, 'scene', scenes);
    project.removeLayout('Shore');
    // Still true, because Menu was left to delete; the missing Shore causes no error.
    expect(await deletion).toBe(true);
    expect(project.getLayoutsCount()).toBe(0);
  });

  // Both Harbor and the project have a test "It rains". The extension name decides which list
  // loses it, and the project keeps its own.
  it('takes the tests of an extension from there', async () => {
    const tests = project.getEventsFunctionsExtension('Harbor').getTests();
    const test = tests.insertNewTest('It rains', 0);
    await deleteProjectItems(frame, 'gameplay-test', [test], { extensionName: 'Harbor' });
    expect([tests, project.getTests()].map((all) => all.hasTestNamed('It rains'))).toEqual([false, true]);
  });

  it('names the extensions that depend on a deleted one', async () => {
    // Pier comes to depend on Harbor through its object Jetty, which holds a child of the type
    // "Harbor::Boat". The full name differs from "Pier" to show which of the two the question
    // uses.
    const pier = project.insertNewEventsFunctionsExtension('Pier', 1);
    pier.setFullName('The long pier');
    const boat = project.getEventsBasedObject('Harbor::Boat');
    pier
      .getEventsBasedObjects()
      .insertNew('Jetty', 0)
      .getObjects()
      .insertNewObject(project, 'Harbor::Boat', 'Boat', 0);
    open('events functions extension', 'Harbor');
    open('custom object', `Harbor::${boat.getName()}`);
    await deleteEventsFunctionsExtension(frame, project.getEventsFunctionsExtension('Harbor'));
    expect(testFrame.messages).toEqual([
      "This extension is used by the following extensions:\n\n- The long pier\n\nAre you sure you want to remove this extension? This can't be undone.",
    ]);
    // Deleting the extension closes its own tab and that of its object, yet counts as a single
    // change.
    expect([project.hasEventsFunctionsExtensionNamed('Harbor'), openTabs(), getChangesCount()]).toEqual([
      false,
      [],
      1,
    ]);
  });
});

// Here `removeItems` is called directly, so there is no question and nothing closes tabs
// beforehand but the reaction to the removal.
it('closes the tabs of what a tool deletes, and no others', () => {
  project.getEventsFunctionsExtension('Harbor').getTests().insertNewTest('It rains', 0);
  open('layout', 'Shore');
  open('external layout', 'Storm');
  for (const name of ['It rains', 'Harbor::It rains']) open('gameplay-test', name);
  setPreviewedLayout(frame, { layoutName: 'Shore', externalLayoutName: 'Storm' });
  const test = { kind: 'gameplay-test', name: 'It rains', extensionName: 'Harbor' } as const;
  // Two kinds of items go in one call. The tab "It rains" belongs to the project's own test and
  // must survive.
  removeItems(project, [{ kind: 'external-layout', name: 'Storm' }, test], asTool);
  expect(openTabs()).toEqual(['layout Shore', 'gameplay-test It rains']);
  removeItems(project, [{ kind: 'scene', name: 'Shore' }], asTool);
  expect(openTabs()).toEqual(['gameplay-test It rains']);
  // Removing Storm left Shore as the start scene. With Shore gone too, the preview state is back
  // to the initial one.
  expect(frame.store.getState().previewState).toEqual(initialPreviewState);
});

// The tab isn't renamed to "Pier::Boat::Old": `followProjectItems` follows a rename only when the
// extension stays the same. It has to close, although it shows a variant and not the object
// itself.
it('closes the tabs of an object that moves to another extension', () => {
  const pier = project.insertNewEventsFunctionsExtension('Pier', 1);
  open('custom object', 'Harbor::Boat::Old');
  moveEntityToExtension(getBoatScope(), pier);
  expect([openTabs(), reloadReasons]).toEqual([[], []]);
  expect(project.hasEventsBasedObject('Pier::Boat')).toBe(true);
});

it('closes what shows an extension that gets new content', () => {
  for (const name of ['Harbor::Boat', 'Other::Boat']) open('custom object', name);
  open('events functions extension', 'Harbor');
  // "NotThereYet" has no tabs, which must do no harm. For Harbor, both the tab of the extension
  // and that of its object close, while "Other::Boat" stays because it only shares the object
  // name.
  onWillInstallExtension(frame, ['Harbor', 'NotThereYet']);
  expect(openTabs()).toEqual(['custom object Other::Boat']);
});

it('gives an object a new behavior, and shows where its events go', () => {
  const object = project.getLayout('Shore').getObjects().insertNewObject(project, 'Sprite', 'Crab', 0);
  // The second round meets the names of the first. The extension becomes "UntitledExtension2", in
  // which the behavior is again called "MyBehavior"; only on the object must it differ, so there
  // it is "MyBehavior2".
  for (let count = 0; count < 2; count++) createExtensionWithBehavior(frame, project, object);
  expect(object.getAllBehaviorNames().toJSArray()).toEqual(
    expect.arrayContaining(['MyBehavior', 'MyBehavior2']),
  );
  expect(object.getBehavior('MyBehavior2').getTypeName()).toBe('UntitledExtension2::MyBehavior');
  // The new behavior is limited to the type of the object it was created for.
  expect(project.getEventsBasedBehavior('UntitledExtension::MyBehavior').getObjectType()).toBe('Sprite');
  expect(openTabs()).toEqual(
    ['UntitledExtension', 'UntitledExtension2'].map((name) => `events functions extension ${name}`),
  );
  // One change for each round, although a round adds an extension, a behavior and its use on the
  // object.
  expect(getChangesCount()).toBe(2);
});
