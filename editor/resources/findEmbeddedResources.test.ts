/*
 * Tests the search for embedded files, once through a map on a small file system in memory and
 * once by passing text straight to findReferences.
 */
import * as path from 'pathe';
import { expect, it, vi } from 'vitest';
import { findEmbeddedResources, findReferences } from './findEmbeddedResources';

/**
 * Both JSON files that the map names exist, but only tiles.json has a tilewidth and an image, so
 * config.json must be dropped. tiles.png doesn't exist here, and being replaceable it is left out
 * without an error.
 */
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

it('finds the images of a bitmap font, also among a megabyte of its pages', () => {
  // 200,000 times five characters make a million, full of starts of a page entry that never name a
  // file. A pattern that searched the rest again from each start would take far too long.
  const pages = 'page '.repeat(200_000);
  const text = `info face="A"\r\npage id=0 file="a 0.png"\r\npage id=1 file=b.png\r\n${pages}\npage id=2 file="c.png"`;
  const xml = `<font><pages><page id="0" file="a 0.png"/><page id="1" file="b.png" /></pages>${pages}</font>`;
  const find = (content: string) => findReferences('bitmapFont', content, '').map(({ relPath }) => relPath);
  expect(find(text)).toEqual(['a 0.png', 'b.png', 'c.png']);
  expect(find(xml)).toEqual(['a 0.png', 'b.png']);
});
