import type { JsonRecord } from '@core/serialization/json';
import { action, condition, when } from '@core/testing/writeEvents';
import { pictures } from '../../art';
import { anchored, comment, image, instance, link, text, tiled, variables } from '../../records';
import type { Level } from './levels';

const tile = 64;
/** What stands for what in the drawn levels. */
const objectNames: Readonly<Record<string, readonly [name: string, picture: string]>> = {
  H: ['Hero', 'character_green_front'],
  F: ['Flag', 'flag_a'],
  L: ['Lamp', 'lamp_off'],
  i: ['Sign', 'sign'],
  M: ['Mushroom', 'mushroom_red'],
  D: ['Door', 'door'],
  k: ['Key', 'key_yellow'],
  o: ['Coin', 'coin_gold'],
  g: ['Gem', 'gem_blue'],
  '*': ['Star', 'star'],
  h: ['Heart', 'heart'],
  s: ['Slime', 'slime_a'],
  n: ['Snail', 'snail_a'],
  f: ['Frog', 'frog_a'],
  m: ['Mouse', 'mouse_a'],
  l: ['Ladybug', 'ladybug_a'],
  w: ['Worm', 'worm_a'],
  b: ['Bee', 'bee_a'],
  '^': ['Spikes', 'spikes'],
  C: ['Cactus', 'cactus'],
  x: ['Saw', 'saw_a'],
  j: ['Fish', 'fish_a'],
};
const floating = new Set(['Coin', 'Gem', 'Star', 'Heart', 'Key', 'Bee', 'Saw', 'Fish']);
const rowCount = 12;

/** The places of a level, from above to below. */
function joinPieces({ name, pieces }: Level): string[] {
  const rows = Array.from({ length: rowCount }, () => '');
  for (const piece of pieces) {
    const lines = piece.trim().split('\n');
    const width = lines[0]!.length;
    if (lines.some(({ length }) => length !== width)) throw new Error(`Uneven piece of "${name}":\n${piece}`);
    for (const [index, row] of rows.entries())
      rows[index] = row + (lines[index - rowCount + lines.length] ?? '.'.repeat(width));
  }
  return rows;
}

/** Blocks of ground as large as can be: columns that are alike become one. */
function findBlocks(
  rows: readonly string[],
  material: string,
): { x: number; y: number; width: number; height: number }[] {
  const blocks: { x: number; y: number; width: number; height: number }[] = [];
  for (let x = 0; x < rows[0]!.length; x++)
    for (let y = 0; y < rowCount; y++) {
      if (rows[y]![x] !== material || rows[y - 1]?.[x] === material) continue;
      let height = 1;
      while (rows[y + height]?.[x] === material) height++;
      const before = blocks.find(
        (block) => block.x + block.width === x && block.y === y && block.height === height,
      );
      if (before) before.width++;
      else blocks.push({ x, y, width: 1, height });
    }
  return blocks;
}

/** Everything that stands in a level. */
function placeObjects(level: Level, rows: readonly string[]): JsonRecord[] {
  const blocks = (material: string, name: string, more: (bottom: number) => JsonRecord, zOrder: number) =>
    findBlocks(rows, material).map(({ x, y, width, height }) =>
      instance(name, x * tile, y * tile, {
        width: width * tile,
        height: height * tile,
        zOrder,
        ...more(y + height),
      }),
    );
  const instances = [
    // The ground goes on below what one can see.
    ...findBlocks(rows, '#').map(({ x, y, width, height }) =>
      instance('Ground', x * tile, y * tile, {
        width: width * tile,
        height: height * tile + (y + height === rowCount ? 32 : 0),
        zOrder: 10,
      }),
    ),
    ...blocks('=', 'Bridge', () => ({ height: 24 }), 9),
    ...blocks('W', 'Water', (bottom) => ({ height: bottom === rowCount ? 80 : tile }), 14),
  ];
  const hints = [...(level.hints ?? [])];
  for (let x = 0; x < rows[0]!.length; x++)
    for (let y = 0; y < rowCount; y++) {
      const mark = rows[y]![x]!;
      if (mark === '~' || mark === 'c')
        instances.push(
          instance('Cloud', x * tile, y * tile, {
            zOrder: 8,
            ...(mark === 'c' ? { initialVariables: variables({ Range: 130 }) } : {}),
          }),
        );
      if (mark === '|')
        instances.push(
          instance('TurnBack', x * tile - 32, y * tile, { zOrder: 30, width: 128, height: tile }),
        );
      const [name, picture] = objectNames[mark] ?? [];
      if (!name || !picture) continue;
      const { width, height } = pictures[picture]!;
      const lower = floating.has(name) ? (tile + height) / 2 : tile;
      const left = x * tile + (tile - width) / 2;
      instances.push(instance(name, left, y * tile + lower - height, { zOrder: name === 'Hero' ? 20 : 12 }));
      if (name === 'Sign')
        instances.push(
          instance('Hint', left - 90, y * tile - 70, {
            zOrder: 13,
            width: 260,
            height: 40,
            hint: hints.shift() ?? '',
          }),
        );
    }
  return instances;
}

const layers = (...names: string[]): JsonRecord[] => names.map((name) => ({ name }));

const landscape = (land: string, sky: string): JsonRecord[] => [
  tiled('Sky', `background_sky_${sky}`, [anchored('Stretched')]),
  tiled('Clouds', 'background_clouds', [anchored('Stretched')]),
  tiled('FarLand', `background_color_${land}_back`, [anchored('Stretched')]),
  tiled('NearLand', `background_color_${land}_front`, [anchored('Stretched')]),
];
const landscapeInstances = (): JsonRecord[] =>
  (
    [
      ['Sky', 0, 720],
      ['Clouds', 20, 300],
      ['FarLand', 200, 470],
      ['NearLand', 250, 470],
    ] as const
  ).map(([name, y, height], zOrder) =>
    instance(name, 0, y, { width: 1280, height, zOrder, layer: 'Background' }),
  );

const ground = (kind: string): JsonRecord => ({
  name: 'Ground',
  type: 'PanelSpriteObject::PanelSprite',
  content: {
    texture: image(`platform_${kind}`),
    width: 192,
    height: 96,
    leftMargin: 24,
    rightMargin: 24,
    topMargin: 32,
    bottomMargin: 16,
    tiled: true,
  },
  behaviors: [
    { name: 'Platform', type: 'PlatformBehavior::PlatformBehavior', content: { platformType: 'Platform' } },
  ],
});

/** Once the hero is on its way, the title goes. */
const titleEvent = when(
  [condition('X', 'Hero', '>', '520')],
  [action('OpacityCapability::OpacityBehavior::SetValue', 'Title', 'Opacity', '-', '400 * TimeDelta()')],
);

export function makeLevel(level: Level, index: number, nextScene: string): JsonRecord {
  const rows = joinPieces(level);
  const placed = placeObjects(level, rows);
  // Each hint is a text of its own, so that it can be read in the editor too.
  let hints = 0;
  const hintObjects: JsonRecord[] = [];
  const instances = placed.map(({ hint, ...placement }) => {
    if (hint === undefined) return placement;
    const name = `Hint${++hints}`;
    hintObjects.push(
      text(name, { text: hint ?? '', characterSize: 26, textAlignment: 'center', outlineThickness: 4 }),
    );
    return { ...placement, name };
  });
  return {
    name: `Level ${index + 1}`,
    ...{ r: 110, v: 190, b: 235 },
    variables: variables({
      NextLevel: nextScene,
      Width: rows[0]!.length * tile,
      Height: rowCount * tile,
      StartX: 0,
      StartY: 0,
      CanMove: true,
      IsHit: false,
      IsSafe: false,
      HasWon: false,
      Keys: 0,
    }),
    objects: [
      ground(level.ground),
      tiled('Water', 'water'),
      ...hintObjects,
      ...landscape(level.land, level.sky),
    ],
    layers: layers('Background', '', 'HUD', 'Touch'),
    instances: [
      ...landscapeInstances(),
      ...instances,
      ...(index === 0 ? [instance('Title', 320, 130, { layer: 'HUD', width: 640, height: 110 })] : []),
      instance('HeartBar', 24, 20, { layer: 'HUD', width: 156, height: 48 }),
      instance('CoinIcon', 24, 80, { layer: 'HUD' }),
      instance('CoinText', 84, 82, { layer: 'HUD' }),
      instance('StarIcon', 20, 134, { layer: 'HUD' }),
      instance('StarText', 84, 142, { layer: 'HUD' }),
      instance('LeftButton', 30, 570, { layer: 'Touch' }),
      instance('RightButton', 180, 570, { layer: 'Touch' }),
      instance('JumpButton', 1120, 570, { layer: 'Touch' }),
    ],
    events: [
      comment(`Level ${index + 1}: ${level.name}. Move, copy and delete what you like, and press Preview.`),
      link('Rules'),
      ...(index === 0 ? [titleEvent] : []),
    ],
  };
}

/** A scene with a message, from which Space or a touch leads on. */
export function makeMessageScene(
  name: string,
  sky: string,
  land: string,
  heroAnimation: string,
  ...events: JsonRecord[]
): JsonRecord {
  return {
    name,
    ...{ r: 110, v: 190, b: 235 },
    objects: landscape(land, sky),
    layers: layers('Background', '', 'HUD'),
    instances: [
      ...landscapeInstances(),
      instance('Title', 240, 130, { layer: 'HUD', width: 800, height: 110 }),
      instance('Hero', 540, 360, { width: 200, height: 200, layer: 'HUD' }),
      instance('Message', 240, 270, { layer: 'HUD', width: 800, height: 60 }),
      instance('Hint', 240, 620, { layer: 'HUD', width: 800, height: 50 }),
    ],
    events: [
      when(
        [condition('DepartScene')],
        [
          action('ActivateBehavior', 'Hero', 'Running', 'no'),
          action(
            'AnimatableCapability::AnimatableBehavior::SetName',
            'Hero',
            'Animation',
            '=',
            `"${heroAnimation}"`,
          ),
        ],
      ),
      ...events,
    ],
  };
}
