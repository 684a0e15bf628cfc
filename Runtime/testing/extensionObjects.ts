/* Small files, and objects that show them, for the tests of the objects of extensions. */
import { readFileSync } from 'node:fs';
import { drawing } from '@core/testing/drawing';

const asUrl = (text: string): string => `data:text/plain,${encodeURIComponent(text)}`;
const embeds = (embeddedResourcesMapping: Record<string, string>) =>
  JSON.stringify({ embeddedResourcesMapping });
export const file = (kind: string, name: string, content: string | object, metadata = '') => ({
  kind,
  name,
  file: asUrl(typeof content === 'string' ? content : JSON.stringify(content)),
  metadata,
});

/** Two tiles of 16 pixels: a red one with a white top left corner, and a blue one. */
const tiles = drawing(
  32,
  16,
  '<path d="M0 0h16v16H0z" fill="#f00"/><path d="M0 0h8v8H0z" fill="#fff"/><path d="M16 0h16v16H16z" fill="#00f"/>',
);

export const tiledTileset = {
  firstgid: 1,
  image: 'tiles.png',
  columns: 2,
  tilecount: 2,
  tilewidth: 16,
  tileheight: 16,
};
export const tiledMap = (width: number, data: number[], more: object = {}) => ({
  width,
  height: data.length / width,
  tilewidth: 16,
  tileheight: 16,
  layers: [{ id: 1, type: 'tilelayer', data }],
  tilesets: [{ ...tiledTileset, tiles: [{ id: 1, type: 'wall' }] }],
  ...more,
});
export const painting = (rows: number[][]) => [
  {
    name: 'tilemap',
    value: JSON.stringify({
      dimX: rows[0]!.length,
      dimY: rows.length,
      layers: [{ id: 0, alpha: 1, tiles: rows }],
    }),
  },
];

/** "A" is the red tile, and "B" the blue one. */
const bitmapFont = `info face="Blocks" size=-16
common lineHeight=16 base=16 pages=1
page id=0 file="tiles.png"
char id=32 x=0 y=0 width=0 height=0 xoffset=0 yoffset=0 xadvance=16 page=0
char id=65 x=0 y=0 width=16 height=16 xoffset=0 yoffset=0 xadvance=16 page=0
char id=66 x=16 y=0 width=16 height=16 xoffset=0 yoffset=0 xadvance=16 page=0`;

/** One tile that stands on the origin, with a point 10 pixels to its right. "slide" moves it by 60 pixels in a second. */
const body = (path: string) => ({ body: { body: { path, y: 8, width: 16, height: 16 } } });
const skeleton = {
  skeleton: { spine: '4.2.00' },
  bones: [{ name: 'root' }],
  slots: [
    { name: 'body', bone: 'root', attachment: 'body' },
    { name: 'hand', bone: 'root' },
  ],
  skins: [
    {
      name: 'default',
      attachments: { ...body('red'), hand: { hand: { type: 'point', x: 10, rotation: 90 } } },
    },
    { name: 'blue', attachments: body('blue') },
  ],
  animations: { rest: {}, slide: { bones: { root: { translate: [{}, { time: 1, x: 60 }] } } } },
};

export const resources = [
  { kind: 'image', name: 'tiles.png', file: tiles, smoothed: false, metadata: '' },
  file('tilemap', 'map', tiledMap(2, [1, 2, 0x80000001, 0x20000001 + 0x40000000])),
  file('bitmapFont', 'font', bitmapFont),
  file(
    'atlas',
    'atlas',
    'tiles.png\nsize:32,16\nred\nbounds:0,0,16,16\nblue\nbounds:16,0,16,16\n',
    embeds({ 'tiles.png': 'tiles.png' }),
  ),
  file('spine', 'skeleton', skeleton, embeds({ 'skeleton.atlas': 'atlas' })),
  // 64 by 32 pixels, and a second long.
  {
    kind: 'video',
    name: 'video',
    file: `data:video/webm;base64,${readFileSync('Runtime/testing/redThenBlue.webm', 'base64')}`,
    metadata: '',
  },
];

const object = <Content extends object>(name: string, type: string, content: Content) => ({
  name,
  type,
  content,
});
export const objects = {
  Painted: object('Painted', 'TileMap::SimpleTileMap', {
    atlasImage: 'tiles.png',
    columnCount: 2,
    rowCount: 1,
    tileSize: 16,
    tilesWithHitBox: '1',
  }),
  Tiled: object('Tiled', 'TileMap::TileMap', {
    tilemapJsonFile: 'map',
    tilemapAtlasImage: 'tiles.png',
    isCollisionMaskEnabled: true,
    collisionMaskTag: 'wall',
  }),
  Mask: object('Mask', 'TileMap::CollisionMask', {
    tilemapJsonFile: 'map',
    collisionMaskTag: 'wall',
    useAllLayers: true,
    debugMode: true,
    fillOpacity: 255,
  }),
  Rich: object('Rich', 'BBText::BBText', {
    text: '[b]Rich[/b] [color=red]<i>[/color]\n[outline=blue]text[/outline]',
    align: 'right',
  }),
  Bitmap: object('Bitmap', 'BitmapText::BitmapTextObject', {
    text: 'AB A',
    bitmapFontResourceName: 'font',
    textureAtlasResourceName: 'tiles.png',
  }),
  Skeleton: object('Skeleton', 'SpineObject::SpineObject', {
    spineResourceName: 'skeleton',
    scale: 2,
    animations: [
      { name: 'Rest', source: 'rest', loop: true },
      { name: 'Slide', source: 'slide', loop: false },
    ],
  }),
  Video: object('Video', 'Video::VideoObject', { videoResource: 'video' }),
  Light: object('Light', 'Lighting::LightObject', { radius: 100, color: '0;255;0' }),
  Input: object('Input', 'TextInput::TextInputObject', { initialValue: 'Ann', maxLength: '5' }),
};
