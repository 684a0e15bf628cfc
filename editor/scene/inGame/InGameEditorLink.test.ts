/*
 * Runs the link between the editor and an embedded game against a fake game, with messages
 * delivered at moments the test chooses. Selections sent by the editor wait in a queue until the
 * test lets the game take them, while reports from the game reach the link at once. This makes
 * crossing messages repeatable. The remaining tests cover undo steps, user activity and the
 * notices that make the game reload.
 */
import type { InGameEdition } from '@editor/preview/inGameEdition/InGameEdition';
import type {
  PreviewDebuggerServer,
  PreviewDebuggerServerCallbacks,
} from '@editor/preview/PreviewDebuggerServer';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { edit } from '@editor/project/edits/edit';
import { expect, onTestFinished, test, vi } from 'vitest';
import { makeLayoutTarget, makeVariantTarget, type SceneTarget } from '../model/SceneTarget';
import { setSelectedInstances } from '../operations/selection';
import { makeTestEditor } from '../testing/makeTestEditor';
import { InGameEditorLink } from './InGameEditorLink';

/** A game whose messages cross those of the editor: each side gets them when the test says so. */
function connectSlowGame(records: object[]) {
  const { editor, instances } = makeTestEditor(records.map((record) => ({ ...record })));
  let callbacks: PreviewDebuggerServerCallbacks = {};
  const toGame: { messageId: string; payload: { instanceUuids: string[] } }[] = [];
  const edition = {
    notifyChanges: vi.fn(),
    switchTo() {},
    send(message: (typeof toGame)[number] & { command: string }) {
      // Other commands are dropped, so the queue and isAnyOnItsWay tell only of selections.
      if (message.command === 'setSelectedInstances') toGame.push(message);
    },
  };
  const server = {
    registerCallbacks(registered: PreviewDebuggerServerCallbacks) {
      callbacks = registered;
      return () => {};
    },
  };
  const link = new InGameEditorLink(
    editor,
    edition as unknown as InGameEdition,
    server as unknown as PreviewDebuggerServer,
  );
  // connect returns its own clean-up, which runs when the test ends, whether it passed or not.
  onTestFinished(link.connect());

  let selected: string[] = [];
  const tellEditor = (command: string, payload: object = {}, messageId?: string) =>
    callbacks.onHandleParsedMessage?.({
      id: 'embedded-game-frame',
      parsedMessage: { command, payload, messageId, editorId: editor.editorId } as never,
    });
  // A report carries the whole selection of the game, whatever else it tells, so an outdated one
  // could overwrite a newer choice in the editor.
  const report = (changes: object, messageId?: string) => {
    const selectedInstances = selected.map((persistentUuid) => ({ persistentUuid }));
    tellEditor('updateInstances', { selectedInstances, ...changes }, messageId);
  };
  return {
    editor,
    instances,
    notifyChanges: edition.notifyChanges,
    tellEditor,
    getSelected: () => selected,
    select(uuid: string, changes: object = {}) {
      selected = [uuid];
      report(changes);
    },
    /** The game takes the oldest selection that is on its way. */
    takeSelection() {
      // The answer repeats the id of the message it belongs to, unlike a report of something the
      // user did in the game. Calling this with an empty queue throws.
      const { payload, messageId } = toGame.shift()!;
      selected = payload.instanceUuids;
      report({ isSendingBackSelectionForDefaultSize: true }, messageId);
    },
    isAnyOnItsWay: () => toGame.length > 0,
  };
}

test('what users select in the game stays selected, however many older selections are on their way', () => {
  const game = connectSlowGame([{ persistentUuid: 'a' }, { persistentUuid: 'b' }]);
  setSelectedInstances(game.editor, game.instances.slice(0, 1));
  game.takeSelection();

  // Without a message id, this makes the editor send its selection again, so an older one is on
  // its way when the user picks something in the game.
  game.tellEditor('status');
  game.select('dropped', { addedInstances: [{ name: 'Crate', persistentUuid: 'dropped' }] });
  game.takeSelection();
  game.select('b');
  // This ends only if answers stop causing new selection messages; two sides that kept correcting
  // each other would loop here for good.
  while (game.isAnyOnItsWay()) game.takeSelection();
  const inEditor = game.editor.instancesSelection.getSelectedInstances();
  expect(inEditor.map(({ persistentUuid }) => persistentUuid)).toEqual(['b']);
  expect(game.getSelected()).toEqual(['b']);
});

test('only a scene that was opened is sent everything, not each answer to a check', () => {
  const game = connectSlowGame([]);
  game.tellEditor('status', {}, 'check');
  expect(game.isAnyOnItsWay()).toBe(false);
  game.tellEditor('status');
  expect(game.isAnyOnItsWay()).toBe(true);
});

test('undo takes back the size that an object got from an instance, with that of the instance', () => {
  const { editor, instances, tellEditor } = connectSlowGame([{ name: 'Box', persistentUuid: 'a' }]);
  const { project, objectsContainer } = editor.target;
  const box = objectsContainer.insertNewObject(project, 'TiledSpriteObject::TiledSprite', 'Box', 0);
  // The object's property is read as a string and the instance's width as a number, or false while
  // it has no custom size.
  const read = () => [
    box.getConfiguration().getProperties().get('width').getValue(),
    instances[0].hasCustomSize() && instances[0].getCustomWidth(),
  ];
  const resize = (record: object) =>
    tellEditor('updateInstances', { updatedInstances: [{ persistentUuid: 'a', ...record }] });
  resize({ customSize: true, width: 70, height: 80 });
  tellEditor('updateObjectProperties', { objectName: 'Box', properties: { width: '70', height: '80' } });
  resize({ customSize: false });
  const states = [read()];
  // The functions are called without their editor, so undo and redo must not depend on this.
  for (const step of [editor.undo, editor.redo, editor.undo, editor.undo]) {
    step();
    states.push(read());
  }
  // Three messages make two undo steps. The first undo takes back both the object's width, 70 to
  // 32, and the instance's return to the default size; the last one takes back the instance's own
  // 70.
  expect(states).toEqual([
    ['70', false],
    ['32', 70],
    ['70', false],
    ['32', 70],
    ['32', false],
  ]);
});

test('a game reaches the clipboard, and opens a menu, only right after the user has done something', () => {
  const game = connectSlowGame([{ name: 'Crate', persistentUuid: 'a' }]);
  const openMenu = vi.fn();
  onTestFinished(game.editor.contextMenuRequested.subscribe(openMenu));
  setSelectedInstances(game.editor, game.instances);
  // Both counts add up over the calls: the refused round leaves no menu and one instance, the
  // allowed one gives one menu and removes the selected instance.
  const countAfterCut = (isActive: boolean) => {
    vi.stubGlobal('navigator', { userActivation: { isActive } });
    game.tellEditor('openContextMenu');
    game.tellEditor('cut');
    return [openMenu.mock.calls.length, game.editor.target.initialInstances.instances.length];
  };
  // Registered before the expectation, so the stubbed navigator is also removed when that fails.
  onTestFinished(() => void vi.unstubAllGlobals());
  expect([countAfterCut(false), countAfterCut(true)]).toEqual([
    [0, 1],
    [1, 0],
  ]);
});

test.each(['a layer', 'an object'])(
  'the game gets an image that only the effect of %s uses',
  async (owner) => {
    const { editor, notifyChanges } = connectSlowGame([]);
    // Lets work that connecting put off to a microtask run first, so that mockClear forgets its
    // notices too.
    await Promise.resolve();
    notifyChanges.mockClear();
    const { project, layersContainer, objectsContainer } = editor.target;
    const image = new vn.ImageResource();
    image.setName('clouds.png');
    project.getResourcesManager().addResource(image);
    const [layer, object] = [layersContainer.getLayer(''), objectsContainer.getObject('Crate')];
    const target: EditTarget =
      owner === 'a layer'
        ? { kind: 'layers', place: editor.target, layer }
        : { kind: 'objects', place: editor.target, object };
    // The effect is added outside of edit, so that only the two parameter changes below can notify
    // the game.
    const sky = (owner === 'a layer' ? layer : object).getEffects().insertNewEffect('Sky', 0);
    const change = (name: string) => edit(target, () => sky.setStringParameter('image', name));
    // No resource has this name, so there is nothing to reload.
    change('no image');
    expect(notifyChanges).not.toHaveBeenCalled();
    change('clouds.png');
    expect(notifyChanges.mock.lastCall?.[0]).toMatchObject({ shouldReloadResources: true });
  },
);

test.each(['instances', 'layers'] as const)(
  'the game is reloaded when the %s of a custom object change, but not those of other scenes',
  async (kind) => {
    const { editor, notifyChanges } = connectSlowGame([]);
    await Promise.resolve();
    notifyChanges.mockClear();
    const { project } = editor.target;
    const extension = project.insertNewEventsFunctionsExtension('Harbor', 0);
    const boat = extension.getEventsBasedObjects().insertNew('Boat', 0);
    const change = (place: SceneTarget, inProgress = false) => {
      // The edit itself does nothing: kind, place and inProgress alone decide whether the game is
      // told.
      edit({ kind, place, instances: place.initialInstances }, () => {}, { inProgress });
      return notifyChanges.mock.calls.length;
    };
    const inBoat = makeVariantTarget(project, extension, boat, boat.getDefaultVariant());
    expect(change(makeLayoutTarget(project, project.insertNewLayout('Other', 0)))).toBe(0);
    // The calls run from left to right and the count is never reset, so 0 then 1 means that the
    // step in progress was silent and the finished one gave a single notice.
    expect([change(inBoat, true), change(inBoat)]).toEqual([0, 1]);
  },
);
