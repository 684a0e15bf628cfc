import type { Mesh } from 'three';
import { expect, test, vi } from 'vitest';
import { ModelLoader } from './ModelLoader';

const file = {
  asset: { version: '2.0' },
  scenes: [{ nodes: [0] }],
  nodes: [{ mesh: 0 }],
  meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
  accessors: [{ componentType: 5126, type: 'VEC3', count: 3, min: [0, 0, 0], max: [0, 0, 0] }],
};
vi.mock('../../engine', () => ({
  loadFile: async () => new TextEncoder().encode(JSON.stringify(file)).buffer,
}));

test('a model that is unloaded leaves the memory, unless it is still drawn', async () => {
  const models = new ModelLoader();
  const tree = { name: 'Tree', kind: 'model3D', file: 'tree.gltf' };
  const countFreed = async (isShown: boolean) => {
    await models.load(tree, tree.file);
    const onFreed = vi.fn();
    (models.get('Tree').scene.children[0] as Mesh).geometry.addEventListener('dispose', onFreed);
    models.unload(tree, isShown);
    return onFreed.mock.calls.length;
  };
  expect([await countFreed(true), await countFreed(false)]).toEqual([0, 1]);
});
