/*
 * Checks how changes to layers reach the things that refer to a layer by its name: instances, the
 * chosen layer, the selection and the undo steps. Further tests cover the hooks that choose a
 * layer for lights and 3D objects. Each test builds its own editor with makeTestEditor, whose
 * argument describes the instances of the scene, and compares what `read` returns for the named
 * properties. The scene starts with the base layer, whose name is empty, and a layer "Top".
 */
import { removeLayer } from '@editor/project/layerEdits';
import { vn as library } from '@runtime/testing/loadExtensions';
import { expect, test } from 'vitest';
import { getAssociatedEditorSettings, makeLayoutTarget, makeVariantTarget } from '../model/SceneTarget';
import { makeTestEditor } from '../testing/makeTestEditor';
import { addInstanceOnTheScene } from './addInstances';
import { addLayer, moveLayer, renameLayer } from './layers';
import { runObjectAddedHooks } from './objectTypeHooks';
import { setSelectedInstances } from './selection';

// Code under test, such as countLayerInstances, reads `vn` as a global, so it has to be there
// before the tests run.
globalThis.vn = library;

// The orders go from the lowest layer to the highest. After addLayer the list is '', Top, Layer,
// so the second case is in place already and must stay unchanged.
test.each([
  ['Layer', 'below', 'Top', ['', 'Layer', 'Top']],
  ['Layer', 'above', 'Top', ['', 'Top', 'Layer']],
  ['', 'above', 'Top', ['Top', '', 'Layer']],
  ['Top', 'below', '', ['Top', '', 'Layer']],
] as const)('moves "%s" %s "%s"', (name, side, other, order) => {
  const { target } = makeTestEditor().editor;
  const layers = target.layersContainer;
  addLayer(target);
  moveLayer(target, layers.getLayer(name), side, layers.getLayer(other));
  expect(layers.layers.map((layer) => layer.getName())).toEqual(order);
});

test('a renamed layer gets a free name, keeps its instances and stays chosen', () => {
  const { editor, layout, read } = makeTestEditor([{ layer: 'Top' }]);
  const top = layout.getLayers().getLayer('Top');
  // Takes the name "Layer", so the rename below has to fall back to "Layer2".
  addLayer(editor.target);
  editor.store.update({ chosenLayer: top });
  // As from the tab of an external layout, or by a tool.
  renameLayer(makeLayoutTarget(editor.target.project, layout), top, 'Layer');
  // Lands on the chosen layer, so its row shows that the choice survived the rename.
  addInstanceOnTheScene(editor, 'Tree');
  expect(read('layer')).toEqual([['Layer2'], ['Layer2']]);
  editor.saveUiSettings();
  expect(getAssociatedEditorSettings(editor.target).save()).toMatchObject({ selectedLayer: 'Layer2' });
});

// With the base layer as heir, both instances remain; with null, the one on "Top" is deleted along
// with the layer.
test.each([
  ['', 2],
  [null, 1],
])('removing a layer with the heir %j leaves nothing that refers to it', (heir, count) => {
  const { editor, layout, instances, read } = makeTestEditor([{ layer: 'Top' }, {}]);
  editor.store.update({ chosenLayer: layout.getLayers().getLayer('Top') });
  // Adding and undoing leaves a step to redo that refers to "Top".
  addInstanceOnTheScene(editor, 'Tree');
  editor.undo();
  setSelectedInstances(editor, instances);
  removeLayer(editor.target, layout.getLayers().getLayer('Top'), heir);
  expect(read('layer').flat()).toEqual(Array(count).fill(''));
  expect(editor.instancesSelection.getSelectedInstances()).toHaveLength(count);
  expect(editor.getChosenLayerName()).toBe('');
  // A step that only added something to the layer is gone with it.
  expect(editor.canRedo()).toBe(heir !== null);
  // With an heir, this brings the tree back, which must now land on the base layer. With null
  // there is no step left and nothing may change.
  editor.redo();
  expect(new Set(read('layer').flat())).toEqual(new Set(['']));
});

test('what was in front on a removed layer stays there, also when earlier steps are undone', () => {
  const { editor, layout, instances, read } = makeTestEditor([{ layer: 'Top', x: 1 }, { zOrder: 3 }]);
  // A step made while the instance was on "Top". Undoing it later must bring back X 1, but neither
  // the removed layer nor the former Z order.
  editor.editInstances(() => instances[0].setX(2), { changed: [instances[0]] });
  removeLayer(editor.target, layout.getLayers().getLayer('Top'), '');
  // The highest Z order on the base layer is 3, so the instance from "Top" gets 4 to stay in
  // front.
  const inFront = [
    ['', 4],
    ['', 3],
  ];
  expect(read('layer', 'zOrder')).toEqual(inFront);
  editor.undo();
  expect(read('layer', 'zOrder')).toEqual(inFront);
  expect(read('x')).toEqual([[1], [0]]);
});

test('the steps of a scene follow a layer that is renamed', () => {
  const { editor, layout, instances, read } = makeTestEditor([{ layer: 'Top' }]);
  // This step remembers "Top" as the former layer.
  editor.editInstances(() => instances[0].setLayer(''), { changed: instances });
  // Renaming an unrelated layer must not affect what the step remembers.
  renameLayer(editor.target, addLayer(editor.target), 'Unused');
  renameLayer(editor.target, layout.getLayers().getLayer('Top'), 'Sky');
  editor.undo();
  expect(read('layer')).toEqual([['Sky']]);
});

test('removing a layer of a variant leaves the default variant alone', () => {
  const { project } = makeTestEditor();
  const extension = project.insertNewEventsFunctionsExtension('Things', 0);
  const object = extension.getEventsBasedObjects().insertNew('Button', 0);
  const red = object.getVariants().insertNewVariant('Red', 0);
  const variants = [object.getDefaultVariant(), red];
  // Both variants get a layer of the same name with an instance on it, so a removal that looked at
  // the name alone would empty both.
  for (const variant of variants) {
    variant.getLayers().insertNewLayer('Top', 1);
    variant.getInitialInstances().insertNewInitialInstance().setLayer('Top');
  }
  removeLayer(makeVariantTarget(project, extension, object, red), red.getLayers().getLayer('Top'), null);
  expect(variants.map((variant) => variant.getInitialInstances().instances.length)).toEqual([1, 0]);
});

test('lights get one lighting layer, on which their instances land', () => {
  const { editor, project, layout, read } = makeTestEditor();
  // Has the name but isn't a lighting layer, so the hook must still create one, and call it
  // "Lighting2".
  layout.getLayers().insertNewLayer('Lighting', 2);
  const light = layout.getObjects().insertNewObject(project, 'Lighting::LightObject', 'Lamp', 0);
  // The second light finds the layer made for the first, hence four layers and not five.
  runObjectAddedHooks(editor, [light, light]);
  expect(layout.getLayers().getLayersCount()).toBe(4);
  expect(editor.state.infoBar?.identifier).toBe('automatic-lighting-layer');
  for (const name of ['Lamp', 'Tree']) addInstanceOnTheScene(editor, name);
  expect(read('layer').flat()).toEqual(['Lighting2', '']);
});

test('3D objects are put where games show them, or the user is told', () => {
  const { editor, project, layout, read } = makeTestEditor();
  const top = layout.getLayers().getLayer('Top');
  top.setRenderingType('2d');
  editor.store.update({ chosenLayer: top });
  layout.getObjects().insertNewObject(project, 'Scene3D::Cube3DObject', 'Box', 0);
  for (const name of ['Box', 'Tree']) {
    // Chosen again for each object, so that the tree starts from "Top" whatever adding the box did
    // to the choice.
    editor.store.update({ chosenLayer: top });
    addInstanceOnTheScene(editor, name);
  }
  // The box moves to the base layer, the first that isn't 2D; the tree may stay.
  expect(read('layer').flat()).toEqual(['', 'Top']);

  const extension = project.insertNewEventsFunctionsExtension('Things', 0);
  const custom = extension.getEventsBasedObjects().insertNew('Shelf', 0);
  const target = makeVariantTarget(project, extension, custom, custom.getDefaultVariant());
  const add = (type: string, name: string) => {
    const object = custom.getObjects().insertNewObject(project, type, name, 0);
    // Inherits from the editor and replaces only its target, so the info bar still ends up in the
    // state that is read below.
    runObjectAddedHooks(Object.assign(Object.create(editor), { target }), [object]);
    return [custom.isRenderedIn3D(), editor.state.infoBar?.identifier];
  };
  expect(add('Scene3D::Cube3DObject', 'Board')).toEqual([true, 'custom-object-now-3d']);
  // "Board" is there already, so "Wall" isn't the first child and the hook must leave the 2D
  // setting alone.
  custom.markAsRenderedIn3D(false);
  expect(add('Scene3D::Cube3DObject', 'Wall')).toEqual([false, '3d-child-of-2d-custom-object']);
});
