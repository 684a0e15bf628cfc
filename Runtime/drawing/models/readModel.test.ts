import type { Mesh, MeshStandardMaterial } from 'three';
import { expect, it } from 'vitest';
import { readModel } from './readModel';

const points = { componentType: 5126, type: 'VEC3' };
const compressed = { EXT_meshopt_compression: { buffer: 0, byteLength: 9, byteStride: 12, count: 5e8 } };

it.each([
  ['points without data', { accessors: [{ ...points, count: 5e8 }] }],
  ['many of them', { accessors: Array(100).fill({ ...points, count: 5e6 }) }],
  ['a size below zero beside them', { accessors: [5e8, -5e8].map((count) => ({ ...points, count })) }],
  [
    'strips that share their points',
    {
      accessors: [{ ...points, count: 1e6 }],
      meshes: [{ primitives: Array(100).fill({ mode: 5, attributes: { POSITION: 0 } }) }],
    },
  ],
  [
    'morph targets that share them',
    {
      accessors: [{ ...points, count: 1e6 }],
      meshes: [{ primitives: [{ targets: Array(100).fill({ POSITION: 0 }) }] }],
    },
  ],
  [
    'parts that share a mesh',
    {
      accessors: [{ ...points, count: 1e6 }],
      meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
      nodes: Array(100).fill({ mesh: 0 }),
    },
  ],
  [
    'a part that is repeated',
    {
      accessors: [{ ...points, count: 1e6 }],
      meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
      nodes: [{ mesh: 0, extensions: { EXT_mesh_gpu_instancing: { attributes: { TRANSLATION: 0 } } } }],
    },
  ],
  [
    'tracks that share their numbers',
    {
      accessors: [{ componentType: 5120, type: 'VEC4', count: 1e6 }],
      animations: [{ samplers: [{ input: 0, output: 0 }], channels: Array(100).fill({ sampler: 0 }) }],
    },
  ],
  ['compressed points', { bufferViews: [{ extensions: compressed }] }],
])('refuses a small file that would fill the memory: %s', async (_, content) => {
  const bytes = new TextEncoder().encode(JSON.stringify({ asset: { version: '2.0' }, ...content }));
  await expect(readModel(bytes.buffer, 'model.gltf', { dracoLoader: null })).rejects.toThrow('512 MB');
});

it('reads the colours of materials that are described the old way', async () => {
  const material = { extensions: { KHR_materials_pbrSpecularGlossiness: { diffuseFactor: [1, 0, 0, 1] } } };
  const content = {
    asset: { version: '2.0' },
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0 }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 }, material: 0 }] }],
    accessors: [{ ...points, count: 3 }],
    materials: [material],
  };
  const bytes = new TextEncoder().encode(JSON.stringify(content));
  const { scene } = await readModel(bytes.buffer, 'model.gltf', { dracoLoader: null });
  const { color, metalness } = (scene.children[0] as Mesh).material as MeshStandardMaterial;
  expect([color.getHex(), metalness]).toEqual([0xff0000, 0]);
});

it.each([
  [async () => null, 'it needs the file "points.bin" beside it'],
  [() => Promise.reject(new Error('the file is too large')), 'the file is too large'],
])('says why a file with its points is missing', async (fetchBuffer, reason) => {
  const content = {
    asset: { version: '2.0' },
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0 }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
    accessors: [{ ...points, count: 3, bufferView: 0 }],
    bufferViews: [{ buffer: 0, byteLength: 36 }],
    buffers: [{ uri: 'points.bin', byteLength: 36 }],
  };
  const bytes = new TextEncoder().encode(JSON.stringify(content));
  const reading = readModel(bytes.buffer, 'https://x.example/model.gltf', { dracoLoader: null, fetchBuffer });
  await expect(reading).rejects.toThrow(reason);
});
