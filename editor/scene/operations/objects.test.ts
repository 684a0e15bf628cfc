/*
 * Checks what the objects list does: adding, pasting, duplicating, renaming, deleting and moving
 * objects and folders. Each test calls setUp for a fresh scene, acts through the functions of
 * objects.ts, and compares the folder tree as a short text made by `outline`. Confirmations are
 * replaced by mocks that first refuse and then accept, so one test can cover both answers. The
 * clipboard is shared by the tests, so those that paste first fill it themselves.
 */
import type { ObjectFolderOrObject } from '@core/library';
import { edit, subscribeToEdits } from '@editor/project/edits/edit';
import { getNodeName, getNodesMatchingSearch } from '@editor/project/folders';
import { objectsClipboard } from '@editor/project/objects/insertObjects';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard } from '@foundation/messageBoxes';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { canMoveSelectionToRow, makeSections, moveSelectionToRow } from '../panels/objects/objectsListRows';
import { makeTestEditor } from '../testing/makeTestEditor';
import {
  copyNodes,
  createObject,
  deleteNodes,
  discardNewObject,
  duplicateNodes,
  getSelectedNodes,
  pasteAt,
  renameNode,
  selectNodes,
} from './objects';

// Vitest moves this call above the imports, so the code under test gets the mock too. The other
// exports of the module stay real.
vi.mock('@foundation/messageBoxes', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  reportDamagedClipboard: vi.fn(),
}));

afterEach(() => vi.restoreAllMocks());

/**
 * Objects appear by name, folders as a name with their children in parentheses, so an empty folder
 * reads "Deep()".
 */
const outline = (folder: ObjectFolderOrObject): string =>
  folder.children.map((node) => node.item?.name ?? `${node.folderName}(${outline(node)})`).join(' ');

/** "Tree Crate Enemies(Enemy7 Deep(Boss))", with an instance of Crate and one of Boss. */
function setUp() {
  const { editor, project, layout, read } = makeTestEditor([{}, { name: 'Boss' }]);
  const objects = layout.getObjects();
  const root = objects.getRootFolder();
  const enemies = root.insertNewFolder('Enemies', 2);
  objects.insertNewObjectInFolder(project, 'Sprite', 'Enemy7', enemies, 0);
  objects.insertNewObjectInFolder(project, 'Sprite', 'Boss', enemies.insertNewFolder('Deep', 1), 0);
  // Walks the tree anew on each call, so it also finds nodes that were added or renamed since. The
  // `!` hides a missing name from the type checker only.
  const find = (name: string) => [...root.descendants()].find((node) => getNodeName(node) === name)!;
  return { editor, project, layout, read, root, globals: project.getObjects().getRootFolder(), find };
}

test('a new object avoids the names of groups and variables, and is never global', () => {
  const { editor, layout, root, globals, find } = setUp();
  const newTypes: unknown[] = [];
  // subscribeToEdits returns the function that ends the subscription, which is called here when
  // the test is over.
  onTestFinished(
    subscribeToEdits(({ target }) => target.kind === 'objects' && newTypes.push(target.isNewTypeUsed)),
  );
  // The group and the variable take the first two free names, which leaves "NewSprite3" for the
  // object.
  layout.getObjects().getObjectGroups().insertNew('NewSprite', 0);
  layout.getVariables().insertNew('NewSprite2', 0);

  createObject(editor, 'Sprite', { origin: find('Enemy7') });
  // An origin among the global objects is replaced by the root folder of the scene, so the text
  // lands at its end.
  createObject(editor, 'TextObject::Text', { origin: globals });
  expect(outline(root)).toBe('Tree Crate Enemies(Enemy7 NewSprite3 Deep(Boss)) NewText');
  expect(editor.state.dialogs.objectEditor?.object.getName()).toBe('NewText');
  // The scene already has sprites, but the text is the first object of its type.
  expect(newTypes).toEqual([false, true]);

  discardNewObject(editor, find('NewSprite3').getObject());
  expect(outline(root)).toBe('Tree Crate Enemies(Enemy7 Deep(Boss)) NewText');
});

test('the user can go on adding an object while an agent deletes the one that it was to stand beside', () => {
  const { editor, layout, root, find } = setUp();
  const origin = find('Enemy7');
  editor.openDialog('newObject', { origin });
  // Removes the object behind the back of the dialog, which holds its node as the origin.
  const remove = () => layout.getObjects().removeObject('Enemy7');
  edit({ kind: 'objects', place: editor.target }, remove, { origin: 'tool', refactors: true });
  expect(editor.state.dialogs.newObject).toBeDefined();
  // The origin is no longer alive, so the object goes to the end of the scene and not into
  // "Enemies".
  createObject(editor, 'Sprite', { origin });
  expect(outline(root)).toBe('Tree Crate Enemies(Deep(Boss)) NewSprite');
});

test('pasted and duplicated objects get free names and identifiers of their own', () => {
  const { editor, root, globals, find } = setUp();
  // "Boss" is inside "Enemies", so it is copied once, as part of the folder.
  copyNodes([find('Boss'), find('Enemies'), find('Tree')]);
  pasteAt(editor, globals);
  expect(outline(globals)).toBe('Enemies(Enemy8 Deep(Boss2)) Tree2');
  expect(editor.state.selectedObjectFolderOrObjectsWithContext.map(({ global }) => global)).toEqual([
    true,
    true,
  ]);

  // The numbers go on after the global objects pasted above: "Tree2" and "Boss2" are taken, which
  // gives "Tree3" and "Boss3".
  duplicateNodes(editor, [find('Tree'), find('Deep')]);
  expect(outline(root)).toBe('Tree Tree3 Crate Enemies(Enemy7 Deep(Boss) Deep2(Boss3))');
  expect(find('Tree3').getObject().persistentUuid).not.toBe(find('Tree').getObject().persistentUuid);
});

// The columns are the clipboard kind, its content, the outline after pasting and the number of
// damage reports. In the second row the number 3 and the object given as a list are skipped
// without a report, and the folder without children becomes an empty one. Content that can't be
// used at all is reported once.
test.each([
  ['Object', { name: 'Old one', type: 'Sprite', object: {} }, 'Old_one', 0],
  [
    'ObjectFolderOrObjects',
    { items: [3, { name: 'A', type: 'Sprite', object: [] }, { kind: 'folder', name: 'F' }] },
    'F()',
    0,
  ],
  ['ObjectFolderOrObjects', { items: 'none' }, '', 1],
  ['Object', { name: 'Damaged', type: 'Sprite', object: { effects: 3 } }, '', 1],
])('only what is valid is pasted from a clipboard of the kind %s: %j', (kind, content, expected, reports) => {
  // The mock is shared by the rows, so its count has to start from zero.
  vi.mocked(reportDamagedClipboard).mockClear();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { editor, globals } = setUp();
  Clipboard.set(kind, content);
  pasteAt(editor, globals);
  expect(outline(globals)).toBe(expected);
  expect(reportDamagedClipboard).toHaveBeenCalledTimes(reports);
});

test('pasted objects say which of their files another project has', () => {
  // The message is shown with a delay; the fake timers let the test run it at once.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const showMessage = vi.spyOn(EditorWindow, 'showMessageBox').mockImplementation(() => {});
  const { editor, globals, project } = setUp();
  const pictures = ['hero.png', 'known.png'].map((image) => ({ sprites: [{ image }] }));
  // The project knows this picture, so the message may name only hero.png.
  const resource = new vn.ImageResource();
  resource.setName('known.png');
  project.getResourcesManager().addResource(resource);
  const object = { animations: [{ name: '', directions: pictures }] };
  Clipboard.set('Object', { name: 'Hero', type: 'Sprite', object });
  pasteAt(editor, globals);
  vi.runAllTimers();
  expect(showMessage.mock.calls).toEqual([
    [expect.stringMatching(/: hero\.png\. .*"Import assets"/), 'warning'],
  ]);
});

test('a cut asks first, and takes the instances along', async () => {
  const { editor, root, read, find } = setUp();
  // Refuses the first question and accepts those after it.
  const confirm = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(true);
  copyNodes([find('Tree')]);
  await deleteNodes(editor, [find('Enemies')], confirm, { cut: true });
  expect(confirm.mock.lastCall?.[0].message.values).toEqual({ 0: 'Enemy7, Boss' });
  // The refused cut must not have replaced the tree that was copied before.
  expect(objectsClipboard.getPasteLabel()).toBe('Paste "Tree"');

  // "Boss" is given by itself and inside its folder, but counts once: the question speaks of 2
  // objects, not 3.
  await deleteNodes(editor, [find('Enemies'), find('Boss')], confirm, { cut: true });
  expect(confirm.mock.lastCall?.[0].message.values).toEqual({ 0: 2 });
  expect([outline(root), read('name')]).toEqual(['Tree Crate', [['Crate']]]);
  // The deleted objects have freed their names, so the pasted ones get them back without a number.
  pasteAt(editor, find('Tree'));
  expect(outline(root)).toBe('Tree Enemies(Enemy7 Deep(Boss)) Crate');
});

test('renames reach instances, and give valid names', () => {
  const { editor, root, read, find } = setUp();
  // "Tree" is taken, so the object becomes "Tree2", and its instance must follow.
  renameNode(editor, find('Boss'), 'Tree');
  renameNode(editor, find('Deep'), 'a/b');
  expect(outline(root)).toBe('Tree Crate Enemies(Enemy7 a-b(Tree2))');
  expect(read('name')).toEqual([['Crate'], ['Tree2']]);
});

test('undo brings back an instance under the name that its object has since got', () => {
  const { editor, layout, find } = setUp();
  const remove = () =>
    layout.getInitialInstances().removeInstances(({ objectName }) => objectName === 'Crate');
  editor.editInstances(remove, { changed: [] });
  // Renaming an object that the step doesn't mention must not drop the step.
  renameNode(editor, find('Tree'), 'Oak');
  expect(editor.canUndo()).toBe(true);
  renameNode(editor, find('Crate'), 'Box');
  editor.undo();
  const names = layout.getInitialInstances().instances.map(({ objectName }) => objectName);
  expect(names).toContain('Box');
  expect(names).not.toContain('Crate');
});

test('objects of the scene can be dropped among the global ones, and nothing else changes its section', () => {
  const { editor, root, globals, find } = setUp();
  const confirm = vi
    .spyOn(EditorWindow, 'showConfirmDialog')
    .mockReturnValueOnce(false)
    .mockReturnValue(true);
  // The first row of each section. There are no global objects yet, so that section has just a
  // placeholder, while the row of the scene is the tree.
  const [placeholder, sceneRow] = makeSections(editor.target).map(({ children }) => children![0]!);
  // The folder in this selection is what rules out the drop, since folders can't become global.
  selectNodes(editor, [find('Deep'), find('Tree')]);
  expect(canMoveSelectionToRow(editor, placeholder!)).toBe(false);

  selectNodes(editor, [find('Boss'), find('Crate')]);
  // The first confirmation is refused, so nothing may have moved.
  moveSelectionToRow(editor, placeholder!, 'after');
  expect(outline(globals)).toBe('');
  moveSelectionToRow(editor, placeholder!, 'after');
  expect(confirm).toHaveBeenCalledTimes(2);
  expect([outline(globals), outline(root)]).toEqual(['Boss Crate', 'Tree Enemies(Enemy7 Deep())']);
  expect(getSelectedNodes(editor)).toEqual(globals.children);
  // The selection is global now, and there is no way back into the scene.
  expect(canMoveSelectionToRow(editor, sceneRow!)).toBe(false);
});

test('nothing can be dropped on a row whose object was deleted while its list was hidden', async () => {
  const { editor, find } = setUp();
  // The row is kept from before the deletion, as a hidden list would keep it.
  const row = makeSections(editor.target)[1]!.children!.find(({ node }) => node === find('Crate'))!;
  selectNodes(editor, [find('Enemies')]);
  expect(canMoveSelectionToRow(editor, row)).toBe(true);
  await deleteNodes(editor, [find('Crate')], async () => true);
  selectNodes(editor, [find('Enemies')]);
  expect(canMoveSelectionToRow(editor, row)).toBe(false);
});

test('"Select all" during a search leaves out folders that hold anything else', () => {
  // The search ignores case, so "EN" matches both "Enemies" and "Enemy7". The folder is left out
  // because it also holds "Deep" and "Boss", which don't match.
  expect(getNodesMatchingSearch(setUp().root, 'EN').map(getNodeName)).toEqual(['Enemy7']);
});
