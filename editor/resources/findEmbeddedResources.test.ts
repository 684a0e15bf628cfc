import * as path from 'pathe';
import { expect, it, vi } from 'vitest';
import { findEmbeddedResources } from './findEmbeddedResources';

const files: Record<string, string> = {
  '/maps/level.json': JSON.stringify({
    layers: [],
    tilesets: [{ source: 'tiles.json' }, { source: '../.secrets/config.json' }],
  }),
  '/maps/tiles.json': JSON.stringify({ tilewidth: 16, image: 'tiles.png' }),
  '/.secrets/config.json': '{"password":"x"}',
};

vi.mock('@foundation/optionalRequire', () => ({
  optionalRequire: (name: string) =>
    name === 'path'
      ? path
      : {
          promises: {
            exists: async (file: string) => file in files,
            readText: async (file: string) => files[file],
          },
        },
}));

it("brings a map's tilesets along, and no other files of the computer", async () => {
  const found = await findEmbeddedResources('tilemap', '/maps/level.json');
  expect(found.map(({ fullPath }) => fullPath)).toEqual(['/maps/tiles.json']);
});
