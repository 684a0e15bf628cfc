import * as spine from '@esotericsoftware/spine-core';
import { expect, it } from 'vitest';
import { readSkeleton } from './readSkeleton';

const read = ({ attachment = {}, ...more }: Record<string, unknown>) => {
  const atlas = new spine.TextureAtlas('page.png\n\tsize: 8, 8\nhand\n\tbounds: 0, 0, 8, 8');
  atlas.pages[0]!.setTexture({ setFilters() {}, setWraps() {} } as unknown as spine.Texture);
  const skeleton = {
    skeleton: { spine: '4.2' },
    bones: [{ name: 'arm', length: 9 }],
    slots: [{ name: 'slot', bone: 'arm' }],
    skins: [{ name: 'default', attachments: { slot: { hand: attachment } } }],
    ...more,
  };
  return readSkeleton(spine, atlas, new TextEncoder().encode(JSON.stringify(skeleton)));
};
const corner = [1, 0, 5, 5, 1];
const path = { type: 'path', lengths: [1], vertexCount: 3, vertices: [0, 0, 1, 1, 2, 2] };
const mesh = {
  type: 'mesh',
  uvs: [0, 0, 1, 0, 1, 1],
  triangles: [0, 1, 2],
  vertices: [corner, corner, corner].flat(),
};

it.each([
  ['a region', { width: 8, height: 8 }],
  ['a path', path],
  ['a mesh that follows bones', mesh],
])('reads %s', (_, attachment) => {
  const { physicsConstraints, defaultSkin } = read({ attachment, physics: [{ name: 'sway', bone: 'arm' }] });
  expect(defaultSkin?.getAttachment(0, 'hand')).not.toBeNull();
  expect(physicsConstraints[0]?.step).toBe(1 / 60);
});

it.each([
  ['more vertices than there are', { attachment: { ...path, vertexCount: 3e6 } }, 'vertices'],
  [
    'a vertex of a million bones',
    { attachment: { ...mesh, vertices: [...corner, ...corner, 1e6] } },
    'vertices',
  ],
  ['a list that only has a length', { attachment: { ...path, lengths: { length: 1e6 } } }, 'list'],
  ['images with endless names', { attachment: { sequence: { count: 1, digits: 1e6 } } }, 'lacks images'],
  [
    'a mask that takes too long',
    { attachment: { type: 'clipping', vertexCount: 2000, vertices: Array(4000).fill(0) } },
    'corners',
  ],
  ['physics without a pause', { physics: [{ name: 'sway', bone: 'arm', fps: '1e999' }] }, 'steps per second'],
])('refuses %s', (_, damaged, reason) => {
  expect(() => read(damaged)).toThrow(reason);
});
