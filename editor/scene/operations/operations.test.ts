/*
 * Checks the operations that change instances on a scene by running them on a real project in
 * memory and reading the instances back. A test usually builds a scene from partial instance data,
 * selects some instances, calls an operation, then compares positions, names and z orders, often
 * again after undo and redo. The selection is the input that most operations take from the editor,
 * so it has to be set before the call. Changes from outside the editor go through `edit`, which is
 * how they reach the history and the editors that follow the project. The clipboard is shared by
 * the whole module, so tests that paste fill it first.
 */
import { canUndoEdit, edit } from '@editor/project/edits/edit';
import { setExtensionName } from '@editor/project/items/extensions';
import { removeObjects } from '@editor/project/objects/objectEdits';
import { makeDisposableAccessor } from '@editor/project/scope/ExtensionScopeContainers';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { Clipboard } from '@foundation/Clipboard';
import { reportDamagedClipboard } from '@foundation/messageBoxes';
import { expect, onTestFinished, test, vi } from 'vitest';
import { followProject } from '../model/followProject';
import { type InGameEditorHandle, SceneEditor } from '../model/SceneEditor';
import { makeLayoutTarget, makeVariantTarget } from '../model/SceneTarget';
import { makeTestEditor, testShape } from '../testing/makeTestEditor';
import { addInstanceOnTheScene } from './addInstances';
import {
  copySelection,
  cutSelection,
  deleteSelection,
  duplicateSelection,
  moveInstancesInZOrder,
  paste,
} from './editSelection';
import { extractAsCustomObject, extractAsExternalLayout } from './extractSelection';
import { editObjectByName, selectAllInstances, setSelectedInstances } from './selection';

// Vitest hoists this above the imports and replaces the exported functions with mocks, so no
// message box opens and the calls can be counted. The count runs through the whole file unless the
// configuration clears mocks.
vi.mock('@foundation/messageBoxes');

/**
 * Shared defaults. Objects that lose their last instance are kept here, so a test about their
 * removal has to override the last option.
 */
const extraction = {
  extensionName: 'My Things',
  isNewExtension: true,
  objectName: 'Crate',
  shouldRemoveSceneObjectsWhenNoMoreInstance: false,
};

// The return type is `unknown` so that synchronous and asynchronous operations fit one table.
// Pasting returns an array only to run two calls in one expression: awaiting an array doesn't wait
// for promises inside it, so both calls have to finish synchronously. As copying runs in the same
// row, it must not add a step either.
test.each<[string, (editor: ReturnType<typeof makeTestEditor>['editor']) => unknown]>([
  ['adding', (editor) => addInstanceOnTheScene(editor, 'Tree')],
  ['duplicating', duplicateSelection],
  ['deleting', deleteSelection],
  ['cutting', cutSelection],
  ['pasting', (editor) => [copySelection(editor), paste(editor)]],
  ['sending to the back', (editor) => moveInstancesInZOrder(editor, 'back')],
  ['extracting', (editor) => extractAsCustomObject(editor, extraction)],
])('%s is exactly one step of the history', async (_name, operation) => {
  // The third instance stays unselected at z order 0, beneath the two others. Without it the
  // selection would already be at the back, and sending it there might change nothing.
  const { editor, layout, instances } = makeTestEditor([{ zOrder: 1 }, { x: 50, zOrder: 2 }, { zOrder: 0 }]);
  const save = () => layout.getInitialInstances().save();
  const before = save();
  setSelectedInstances(editor, instances.slice(0, 2));
  await operation(editor);
  const after = save();
  // An operation that did nothing would also match `before` after undo and `after` after redo, so
  // the change itself has to be proved first.
  expect(after).not.toEqual(before);
  editor.undo();
  // `canUndo` being false after a single undo is what proves there was one step: an operation that
  // recorded two would leave one behind.
  expect([save(), editor.canUndo()]).toEqual([before, false]);
  editor.redo();
  expect(save()).toEqual(after);
});

test('copies cover each other as the originals do, whichever was selected first', () => {
  const { editor, instances, read } = makeTestEditor([{}, { name: 'Tree' }]);
  // Selected in reverse, Tree comes before Crate. Copying in the order of selection would end with
  // Tree, Crate instead of Crate, Tree.
  setSelectedInstances(editor, instances.toReversed());
  duplicateSelection(editor);
  expect(read('name').flat()).toEqual(['Crate', 'Tree', 'Crate', 'Tree']);
});

test('a cut goes on top of another scene, in its order, without what that scene lacks', () => {
  const source = makeTestEditor([{ zOrder: 3 }, { x: 200, zOrder: 5, layer: 'Top' }, { name: 'Tree' }]);
  // Read before the cut, which takes the instances off the scene.
  const uuids = source.read('persistentUuid').flat();
  setSelectedInstances(source.editor, source.instances);
  cutSelection(source.editor);

  // The second scene editor works on the same project. Its only instance has z order 10, so the
  // lowest pasted one, 3, becomes 11, and 5 becomes 13: the gap of 2 is kept.
  const { editor, layout, read } = makeTestEditor([{ zOrder: 10 }], source.project);
  // Without its object, the Tree instance is dropped. The instance from the layer Top has its
  // object, so it still arrives, but on another layer.
  layout.getObjects().removeObject('Tree');
  layout.getLayers().removeLayer('Top');
  editor.view.scrollTo({ x: 1000, y: 1000 });
  editor.toggleGrid();
  // The pasted block is 300 wide and 50 high, as instances measure 100 by 50 here and the second
  // is 200 further right. Centered on 1000, 1000, its corner would be at 850, 975, which the grid
  // moves to 864, 960. Only the corner is snapped, and the distance of 200 stays.
  paste(editor, { useLastCursorPosition: true });
  // Around the middle of the view, with the corner on the grid.
  expect(read('x', 'y', 'zOrder', 'layer').slice(1)).toEqual([
    [864, 960, 11, ''],
    [1064, 960, 13, ''],
  ]);
  expect(editor.instancesSelection.getSelectedInstances()).toHaveLength(2);
  // Pasted instances must get identifiers of their own, even after a cut, so none of the old ones
  // may turn up here.
  expect(
    read('persistentUuid')
      .flat()
      .filter((uuid) => uuids.includes(uuid)),
  ).toEqual([]);
});

test('pasting in the game goes to its cursor, or else to where it was copied', () => {
  const { editor, instances, read } = makeTestEditor([{ x: 20, y: 30 }]);
  editor.setInstancesEditorSettings({ gameEditorMode: 'embedded-game' });
  setSelectedInstances(editor, instances);
  copySelection(editor);
  paste(editor, { embeddedGameCursorScenePosition: null });
  // The cursor marks the center of a 100 by 50 instance: 500.4 - 50 gives 450.4, rounded to 450,
  // and 500 - 25 gives 475. The third coordinate has no effect on the result.
  paste(editor, { embeddedGameCursorScenePosition: [500.4, 500, 7] });
  expect(read('x', 'y').slice(1)).toEqual([
    [20, 30],
    [450, 475],
  ]);
});

// In turn: no content, no list of instances, a position that isn't a number, and a list whose
// entries aren't objects. None of them may throw or leave an empty step in the history.
test.each([
  null,
  { x: 0, y: 0 },
  { x: 'left', y: 0, instances: [{ name: 'Crate' }] },
  { x: 0, y: 0, instances: [7, null] },
])('a clipboard that holds %j pastes nothing', (content) => {
  const { editor, read } = makeTestEditor();
  Clipboard.set('Instances', content);
  paste(editor);
  expect([read('x'), editor.canUndo()]).toEqual([[], false]);
});

test('an instance that is damaged is reported, and none is pasted', () => {
  const { editor, read } = makeTestEditor();
  // The first instance is sound and the second is not. Pasting is all or nothing, so the sound one
  // must not slip in before the damage is found.
  const instances = [{ name: 'Crate' }, { name: 'Crate', x: { far: 'left' } }];
  Clipboard.set('Instances', { x: 0, y: 0, instances });
  paste(editor);
  expect(reportDamagedClipboard).toHaveBeenCalledOnce();
  expect([read('x'), editor.canUndo()]).toEqual([[], false]);
});

test('locked instances are neither reordered nor deleted, and each layer has its own front', () => {
  const { editor, instances, read } = makeTestEditor([
    { zOrder: 5 },
    { zOrder: 1 },
    { zOrder: 2, locked: true },
    { zOrder: 3, layer: 'Top' },
  ]);
  // Leaves out the first instance, whose z order 5 is the front to get past.
  setSelectedInstances(editor, instances.slice(1));
  moveInstancesInZOrder(editor, 'front');
  // The second instance goes from 1 to 5 + 1 = 6. The third is locked and keeps 2. The fourth is
  // alone on Top, so it is already in front there and keeps 3 instead of being compared with 5.
  expect(read('zOrder').flat()).toEqual([5, 6, 2, 3]);
  deleteSelection(editor);
  // The locked instance survives with z order 2, yet it is no longer selected: deleting empties
  // the selection even of what it had to leave.
  expect([read('zOrder').flat(), editor.instancesSelection.hasSelectedInstances()]).toEqual([[5, 2], false]);
});

test('what a tool deletes leaves the selection, its dialogs and the chosen layer', () => {
  const { editor, layout, instances } = makeTestEditor([{}]);
  setSelectedInstances(editor, instances);
  // Opens the dialog without touching the objects list. The list already holds Crate, because it
  // follows the selected instance.
  editObjectByName(editor, { objectName: 'Crate' });
  editor.store.update({ chosenLayer: layout.getLayers().getLayer('Top') });
  const remove = () => {
    layout.getInitialInstances().removeInstance(instances[0]);
    layout.getObjects().removeObject('Crate');
    layout.getLayers().removeLayer('Top');
  };
  // The edit doesn't come from this editor, which therefore has to notice by itself that what it
  // refers to is gone.
  edit({ kind: 'objects', place: editor.target }, remove, { origin: 'tool', refactors: true });
  expect(editor.instancesSelection.hasSelectedInstances()).toBe(false);
  expect(editor.getChosenLayerName()).toBe('');
  expect(editor.state.selectedObjectFolderOrObjectsWithContext).toEqual([]);
  expect(editor.isEditingObject()).toBe(false);
});

test('what a tool did before the editor opened can be undone until an object is deleted that it names', () => {
  const { editor, project } = makeTestEditor();
  const layout = project.insertNewLayout('Hills', 0);
  layout.getObjects().insertNewObject(project, 'Sprite', 'Bush', 0);
  const place = { project, layout };
  const instances = layout.getInitialInstances();
  const asTool = { origin: 'tool' } as const;
  const target = { kind: 'instances', place, instances } as const;
  // Adds a Bush and then removes it, so the scene ends empty while two steps of its history still
  // name the object. What follows can thus only be about the history.
  edit(target, () => void instances.insertNewInitialInstance().setObjectName('Bush'), asTool);
  edit(target, () => instances.removeInstances(() => true), asTool);
  const hills = new SceneEditor({
    editorId: 'Hills',
    target: makeLayoutTarget(project, layout),
    projectScopedContainersAccessor: new ProjectScopedContainersAccessor(place),
    workbench: editor.workbench,
    getInstanceShape: () => testShape,
  });
  // `followProject` returns its own cleanup, which has to run or this editor would go on reacting
  // to changes after the test.
  onTestFinished(followProject(hills));
  edit({ kind: 'projectItems', place }, () => layout.setName('Dunes'), { refactors: true });
  // Renaming the scene is a refactoring too, but it takes nothing away that the steps need, so
  // they stay.
  expect(hills.canUndo()).toBe(true);
  edit({ kind: 'objects', place }, () => layout.getObjects().removeObject('Bush'), { refactors: true });
  // Undoing now would put back an instance of an object that no longer exists, so the steps are
  // dropped.
  expect(hills.canUndo()).toBe(false);
});

test('an external layout takes the selection, and locked instances also stay', () => {
  const { editor, project, instances, read, projectItems } = makeTestEditor([
    { x: 1 },
    { x: 2, locked: true },
  ]);
  // Takes the name Part, so the extraction has to settle for Part2 and pass that name on to the
  // project items.
  project.insertNewExternalLayout('Part', 0);
  setSelectedInstances(editor, instances);
  extractAsExternalLayout(editor, 'Part');
  const part = project.getExternalLayout('Part2');
  expect([part.getAssociatedLayout(), part.getInitialInstances().getInstancesCount()]).toEqual([
    'Scene 1',
    2,
  ]);
  // The locked instance with x 2 is copied like the other but not removed, so it ends up in both
  // places.
  expect(read('x')).toEqual([[2]]);
  expect(projectItems.onExtractAsExternalLayout).toHaveBeenCalledWith('Part2');
});

test('a custom object takes the place of the selection', async () => {
  const { editor, project, layout, instances, read } = makeTestEditor([
    { x: 100, y: 200, zOrder: 4 },
    { name: 'Tree', x: 300, y: 250, layer: 'Top' },
    { x: 900 },
  ]);
  const group = layout.getObjects().getObjectGroups().insertNew('Plants', 0);
  group.addObject('Tree');
  // An external layout with no instances left doesn't keep Tree from being removed, but its
  // history still names Tree. That history is checked again after the extraction.
  const externalLayout = project.insertNewExternalLayout('Room', 0);
  externalLayout.setAssociatedLayout(layout.getName());
  const room = externalLayout.getInitialInstances();
  const roomTarget = {
    kind: 'instances',
    place: { project, layout, externalLayout },
    instances: room,
  } as const;
  edit(roomTarget, () => void room.insertNewInitialInstance().setObjectName('Tree'), { origin: 'tool' });
  edit(roomTarget, () => room.removeInstances(() => true), { origin: 'tool' });
  expect(canUndoEdit(roomTarget)).toBe(true);
  setSelectedInstances(editor, instances.slice(0, 2));
  const before = read('name', 'x', 'y');
  await extractAsCustomObject(editor, { ...extraction, shouldRemoveSceneObjectsWhenNoMoreInstance: true });

  // The scene keeps its own Crate, so the new object is called Crate2.
  const type = layout.getObjects().getObject('Crate2').getType();
  const variant = project.getEventsBasedObject(type).getDefaultVariant();
  // The selection starts at 100, 200. Tree is at 200, 50 from there and measures 100 by 50, so the
  // area ends at 300, 100.
  expect([variant.getAreaMaxX(), variant.getAreaMaxY(), variant.getObjects().getObjectsCount()]).toEqual([
    300, 100, 2,
  ]);
  expect(variant.getInitialInstances().save()).toMatchObject([
    { name: 'Crate', x: 0, y: 0 },
    // It was above, on its layer.
    { name: 'Tree', x: 200, y: 50, layer: '', zOrder: 1 },
  ]);
  // The replacement stands at the corner of the selection and combines both instances: the layer
  // of Tree and the z order 4 of Crate.
  expect(read('name', 'x', 'y', 'layer', 'zOrder').at(-1)).toEqual(['Crate2', 100, 200, 'Top', 4]);
  // The instance at x 900 still needs Crate. Tree has lost its last instance, so its object goes,
  // and its place in the group with it.
  expect(['Crate', 'Tree'].map((name) => layout.getObjects().hasObjectNamed(name))).toEqual([true, false]);
  expect(group.getAllObjectsNames().size()).toBe(0);
  // It would bring back a tree without its object.
  expect(canUndoEdit(roomTarget)).toBe(false);

  // Another deletion rewrites the steps.
  const unrelated = layout.getObjects().insertNewObject(project, 'Sprite', 'Unrelated', 0);
  const place = { ...editor.target, globalObjectsContainer: null };
  edit({ kind: 'objects', place }, () => removeObjects(place, [unrelated]), { refactors: true });
  const extracted = read('name', 'x', 'y');
  // Takes back the extraction, not the deletion of Unrelated: one step restores the instances, the
  // object and its membership of the group together.
  editor.undo();
  expect(read('name', 'x', 'y')).toEqual(before);
  expect([layout.getObjects().hasObjectNamed('Tree'), group.find('Tree')]).toEqual([true, true]);
  editor.redo();
  expect(read('name', 'x', 'y')).toEqual(extracted);
  expect([layout.getObjects().hasObjectNamed('Tree'), group.find('Tree')]).toEqual([false, false]);
});

test('what an extraction removed comes back with the present names of what it uses', async () => {
  const { editor, project, layout, instances } = makeTestEditor([{ name: 'Tree' }]);
  const place = { ...editor.target, globalObjectsContainer: null };
  const tree = layout.getObjects().getObject('Tree');
  const extension = project.insertNewEventsFunctionsExtension('Forest', 0);
  extension.getEventsBasedBehaviors().insertNew('Growing', 0);
  tree.addNewBehavior(project, 'Forest::Growing', 'Growing');
  setSelectedInstances(editor, instances);
  await extractAsCustomObject(editor, { ...extraction, shouldRemoveSceneObjectsWhenNoMoreInstance: true });
  expect(layout.getObjects().hasObjectNamed('Tree')).toBe(false);

  // Tree exists only in the history at this point, so the renaming has to reach the objects stored
  // there as well. Otherwise undo would bring back a behavior of type `Forest::Growing`, which no
  // extension has any more.
  edit(
    { kind: 'extensions', place, extensionNames: ['Forest'] },
    () => setExtensionName(project, extension, 'Wood'),
    {
      refactors: true,
    },
  );
  expect(layout.getObjects().hasObjectNamed('Tree')).toBe(false);
  editor.undo();
  expect(layout.getObjects().getObject('Tree').getBehavior('Growing').getTypeName()).toBe('Wood::Growing');
});

test('what an extraction removed comes back beside a group that has got its name', async () => {
  const { editor, layout, instances, read } = makeTestEditor([{ name: 'Tree' }]);
  setSelectedInstances(editor, instances);
  await extractAsCustomObject(editor, { ...extraction, shouldRemoveSceneObjectsWhenNoMoreInstance: true });
  const extracted = read('name');
  const objects = layout.getObjects();
  objects.getObjectGroups().insertNew('Tree', 0);
  // The second round shows that the new name is settled: redo has to remove Tree2, not look for
  // Tree, and the next undo must give Tree2 again.
  for (const _round of [1, 2]) {
    editor.undo();
    expect([read('name'), objects.hasObjectNamed('Tree'), objects.hasObjectNamed('Tree2')]).toEqual([
      [['Tree2']],
      false,
      true,
    ]);
    editor.redo();
    expect([read('name'), objects.hasObjectNamed('Tree2')]).toEqual([extracted, false]);
  }
});

test('turned instances give a custom object whole bounds, and keep whole positions', async () => {
  // Turned by 30 degrees, a 100 by 50 instance spans about 111.6 by 93.3, so the bounds are
  // fractional unless they are rounded.
  const { editor, project, layout, instances, read } = makeTestEditor([{ x: 10, y: 20, angle: 30 }]);
  setSelectedInstances(editor, instances);
  await extractAsCustomObject(editor, extraction);
  const variant = project
    .getEventsBasedObject(layout.getObjects().getObjectAt(0).getType())
    .getDefaultVariant();
  const [child] = variant.getInitialInstances().instances;
  const numbers = [
    variant.getAreaMaxX(),
    variant.getAreaMaxY(),
    child?.x,
    child?.y,
    ...read('x', 'y').flat(),
  ];
  // `Number.isInteger` is also false for `undefined`, so a missing child fails the test instead of
  // passing unnoticed.
  expect(numbers.filter((number) => !Number.isInteger(number))).toEqual([]);
});

test("nothing is extracted when the game doesn't tell the size of the selection", async () => {
  const { editor, project, instances, read } = makeTestEditor([{}]);
  // Silences one expected error. Later calls of `console.error` print as usual.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  editor.setInstancesEditorSettings({ gameEditorMode: 'embedded-game' });
  // In this mode the size comes from the running game, and here the request is rejected. The
  // extraction must give up before it creates an extension or touches the scene.
  editor.inGameEditor = {
    getSelectionAABB: () => Promise.reject(new Error('Timeout')),
  } as InGameEditorHandle;
  setSelectedInstances(editor, instances);
  await extractAsCustomObject(editor, extraction);
  expect([read('name'), project.getEventsFunctionsExtensionsCount()]).toEqual([[['Crate']], 0]);
});

test('everything is selected that the canvas lets the user select', () => {
  const { editor, layout, instances } = makeTestEditor([{}, { name: 'Tree' }, { layer: 'Top' }]);
  // The lock refuses the third instance. `setSelectedInstances`, used in the other tests, would
  // have taken it.
  layout.getLayers().getLayer('Top').setLocked(true);
  selectAllInstances(editor);
  expect(editor.instancesSelection.getSelectedInstances()).toEqual(instances.slice(0, 2));
});

test('Delete takes away what was just added, not what was selected before', () => {
  const { editor, instances, read } = makeTestEditor([{}]);
  setSelectedInstances(editor, instances);
  addInstanceOnTheScene(editor, 'Tree');
  deleteSelection(editor);
  // Adding makes the new instance the selection. If Crate had stayed selected, it would have been
  // deleted as well or instead.
  expect(read('name')).toEqual([['Crate']]);
});

test('adding an instance is undone and redone after the panel has shown its variables', () => {
  const { editor, layout, read } = makeTestEditor();
  addInstanceOnTheScene(editor, 'Tree');
  // The result is thrown away: merely reading the variables must not alter the instance so that
  // the recorded step no longer fits.
  layout.getInitialInstances().instances[0]?.getVariables();
  editor.undo();
  expect(read('name')).toEqual([]);
  editor.redo();
  expect(read('name')).toEqual([['Tree']]);
});

test('an extraction keeps the objects that an external layout of the scene has instances of', async () => {
  const { editor, project, layout, instances } = makeTestEditor([{}, { name: 'Tree' }]);
  const externalLayout = project.insertNewExternalLayout('Room', 0);
  externalLayout.setAssociatedLayout(layout.getName());
  // This instance is outside the edited scene, but the external layout belongs to that scene and
  // uses its objects. Tree therefore has to stay, while Crate, used nowhere else, goes.
  externalLayout.getInitialInstances().insertNewInitialInstance().setObjectName('Tree');
  setSelectedInstances(editor, instances);
  await extractAsCustomObject(editor, {
    ...extraction,
    objectName: 'Both',
    shouldRemoveSceneObjectsWhenNoMoreInstance: true,
  });
  expect(layout.getObjects().objects.map((object) => object.getName())).toEqual(['Both', 'Tree']);
});

test('an extraction takes no name of a group or of a built-in extension', async () => {
  const { editor, layout, instances } = makeTestEditor([{}]);
  layout.getObjects().getObjectGroups().insertNew('Props', 0);
  setSelectedInstances(editor, instances);
  await extractAsCustomObject(editor, { ...extraction, extensionName: 'Sprite', objectName: 'Props' });
  // The two names are made unique separately. Props2 avoids the group in the scene, while inside
  // the new extension Props is free and stays as it is.
  expect(layout.getObjects().getObject('Props2').getType()).toBe('Sprite2::Props');
});

/** An editor of the default variant of a custom object. It places a door, and may do so in the other variant, too. */
function openHouse(isDoorInBoth: boolean) {
  const { editor: sceneEditor, project } = makeTestEditor();
  const eventsFunctionsExtension = project.insertNewEventsFunctionsExtension('Town', 0);
  const eventsBasedObject = eventsFunctionsExtension.getEventsBasedObjects().insertNew('House', 0);
  const [plain, fancy] = [
    eventsBasedObject.getDefaultVariant(),
    eventsBasedObject.getVariants().insertNewVariant('Fancy', 0),
  ];
  for (const variant of [plain, fancy]) {
    // Both variants have the child object Door, whichever of them shows an instance of it. The
    // tests rely on this difference between having a child and placing it.
    variant.getObjects().insertNewObject(project, 'Sprite', 'Door', 0);
    if (variant === plain || isDoorInBoth)
      variant.getInitialInstances().insertNewInitialInstance().setObjectName('Door');
  }
  const scope = makeDisposableAccessor({ project, eventsFunctionsExtension, eventsBasedObject });
  const editor = new SceneEditor({
    editorId: 'House',
    target: makeVariantTarget(project, eventsFunctionsExtension, eventsBasedObject, plain),
    projectScopedContainersAccessor: scope.accessor,
    workbench: sceneEditor.workbench,
    getInstanceShape: () => testShape,
  });
  onTestFinished(followProject(editor));
  setSelectedInstances(editor, plain.getInitialInstances().instances);
  // Reads afresh at each call and sorts the names, so the order in which children were inserted or
  // restored doesn't matter.
  const readChildren = () =>
    [plain, fancy].map((variant) =>
      variant
        .getObjects()
        .objects.map(({ name }) => name)
        .sort()
        .join(),
    );
  return { project, editor, plain, fancy, readChildren };
}

test('variants get what is extracted inside a custom object, and keep the children that they show', async () => {
  const { editor, fancy, readChildren } = openHouse(true);
  await extractAsCustomObject(editor, { ...extraction, shouldRemoveSceneObjectsWhenNoMoreInstance: true });
  // Fancy gets Crate because variants share their children, and keeps Door because its own
  // instance still shows it.
  expect(readChildren()[1]).toBe('Crate,Door');
  expect(fancy.getInitialInstances().getInstancesCount()).toBe(1);
});

test('a child that undo brings back only gives way to a group of its custom object, in all variants', async () => {
  const { project, editor, plain, readChildren } = openHouse(false);
  await extractAsCustomObject(editor, { ...extraction, shouldRemoveSceneObjectsWhenNoMoreInstance: true });
  // No variant places a Door any more, so the child goes from both.
  expect(readChildren()).toEqual(['Crate', 'Crate']);
  // A group of the project may share the name of a child, so Door comes back unchanged.
  project.getObjects().getObjectGroups().insertNew('Door', 0);
  editor.undo();
  expect(readChildren()).toEqual(['Crate,Door', 'Crate,Door']);
  editor.redo();
  // Only the default variant gets this group, yet the child has to become Door2 in both, or the
  // variants would no longer have the same children. The restored instance takes the new name too.
  plain.getObjects().getObjectGroups().insertNew('Door', 0);
  editor.undo();
  expect(readChildren()).toEqual(['Crate,Door2', 'Crate,Door2']);
  expect(plain.getInitialInstances().instances.map(({ objectName }) => objectName)).toEqual(['Door2']);
});
