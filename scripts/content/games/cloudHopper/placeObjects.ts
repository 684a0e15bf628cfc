/*
 * Turns the map of a level, drawn with characters, into instances for a scene. First joinPieces
 * sets the pieces side by side into rows of equal length; then placeObjects makes blocks of
 * ground, bridges and water from those rows and goes through the cells for the rest. A map with
 * uneven pieces, or with something that stands on nothing, throws an error instead of giving a
 * broken level.
 */
import type { JsonRecord } from '@core/serialization/json';
import { pictures } from '../../art';
import { makeRandom } from '../../art/draw';
import { instance, variables } from '../../records';
import type { Level } from './levels';

export const tile = 64;
export const rowCount = 12;

/** The legend of the level maps. */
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
  '|': ['TurnBack', 'turn_back'],
  b: ['Bee', 'bee_a'],
  '^': ['Spikes', 'spikes'],
  C: ['Cactus', 'cactus'],
  x: ['Saw', 'saw_a'],
  j: ['Fish', 'fish_a'],
  '~': ['Cloud', 'cloud'],
  c: ['Cloud', 'cloud'],
};
/**
 * These are centred in their cell and need nothing below them; the others stand on the lower edge
 * of theirs.
 */
const floating = new Set(['Coin', 'Gem', 'Star', 'Heart', 'Key', 'Bee', 'Saw', 'Cloud']);

/** Z orders. The ground has those from 1 to 12. */
const orders: Readonly<Record<string, number>> = { Fish: 0, Saw: 0, Hero: 20 };
const defaultOrder = 15;

/** The cells of a level, from top to bottom. */
export function joinPieces({ name, pieces }: Level): string[] {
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

/** Blocks of ground that stand on the bottom. Hills are in front of the lower ground, which goes on behind them. */
function* findGround(rows: readonly string[]): Generator<JsonRecord> {
  const tops = [...rows[0]!].map((_, x) => {
    let top = rowCount;
    // Climbs from the bottom while there is ground. With ground in rows 10 and 11 the top is 10; a
    // column without ground at the bottom keeps 12.
    while (rows[top - 1]?.[x] === '#') top--;
    return top;
  });
  for (let top = rowCount - 1; top >= 0; top--)
    for (let x = 0; x < tops.length; x++) {
      let end = x;
      while (tops[end]! <= top) end++;
      // A run of columns gives a block only at a height where one of them ends. Tops of 10, 10, 9,
      // 10 give one block four tiles wide at row 10, and one a single tile wide at row 9 in front
      // of it.
      if (tops.slice(x, end).includes(top))
        yield instance('Ground', x * tile, top * tile, {
          width: (end - x) * tile,
          // It goes on below what one can see.
          height: (rowCount - top) * tile + 32,
          zOrder: rowCount - top,
        });
      // The column at end is known to be too low for this row, so the loop may step over it.
      x = end;
    }
}

/** Blocks of what hangs in the air, or of water, each as large as can be. */
function* findBlocks(rows: readonly string[], material: string): Generator<[number, number, number, number]> {
  const isStart = (x: number, y: number) => rows[y]![x] === material && rows[y]![x - 1] !== material;
  for (let y = 0; y < rowCount; y++)
    for (let x = 0; x < rows[0]!.length; x++) {
      // Only the upper left cell of a block gets past this. The width is then taken from the first
      // row and the height from the first column, so a block has to be drawn as a rectangle.
      if (!isStart(x, y) || (y > 0 && isStart(x, y - 1))) continue;
      let width = 1;
      while (rows[y]![x + width] === material) width++;
      let height = 1;
      while (rows[y + height]?.[x] === material) height++;
      // Ground that reaches the bottom row is left out, since findGround has already made it.
      if (material !== '#' || y + height < rowCount) yield [x, y, width, height];
    }
}

/** Everything that is in a level. */
export function placeObjects(level: Level, rows: readonly string[]): JsonRecord[] {
  const placed = [...findGround(rows)];
  const fill = (name: string, material: string, zOrder: number, thickness?: number) => {
    for (const [x, y, width, height] of findBlocks(rows, material))
      placed.push(
        instance(name, x * tile, y * tile, {
          width: width * tile,
          height: thickness ?? height * tile,
          zOrder,
        }),
      );
  };
  fill('Ground', '#', 1);
  fill('Bridge', '=', 13, 24);
  // An order of 25 puts water in front of the hero, who has 20, and of the fish, who have 0.
  fill('Water', 'W', 25, 96);

  let signs = 0;
  const random = makeRandom(level.name.length);
  for (let x = 0; x < rows[0]!.length; x++)
    for (let y = 0; y < rowCount; y++) {
      const mark = rows[y]![x]!;
      const stands = rows[y + 1]?.[x] === '#';
      const [name, picture] = objectNames[mark] ?? [];
      if (!name || !picture) {
        // Ground, bridges and water have no name in the legend either and are skipped here. Just
        // an empty cell right above ground draws a number for a plant.
        if (mark === '.' && stands && random(0, 1) < 0.35)
          placed.push(makePlant(x * tile + random(-16, 16), (y + 1) * tile, random(0, 1) < 0.6 ? 0 : 1));
        continue;
      }
      const { width, height } = pictures[picture]!;
      const left = x * tile + (tile - width) / 2;
      // A floating picture 40 high gets its bottom at (64 + 40) / 2 = 52 in its cell and its top
      // at 12, which leaves 12 on both sides.
      const isFloating = floating.has(name);
      // Fish wait below what one can see.
      const bottom =
        name === 'Fish' ? rowCount * tile + 32 : y * tile + (isFloating ? (tile + height) / 2 : tile);
      // Below the last row there is nothing, so something that stands can't be placed in that row.
      if (!stands && !isFloating && name !== 'Fish' && rows[y + 1]?.[x] !== '=')
        throw new Error(`In "${level.name}", ${name} ${x} places from the left has nothing to stand on.`);
      placed.push(
        instance(name, left, bottom - height, {
          zOrder: orders[name] ?? defaultOrder,
          ...(mark === 'c' ? { initialVariables: variables({ Range: 130 }) } : {}),
        }),
      );
      // Signs are numbered from left to right, as the columns are the outer loop. The scene needs
      // a text object for each number, such as SignText1.
      if (name === 'Sign')
        placed.push(
          instance(`SignText${++signs}`, left + width / 2 - 180, y * tile - 60, {
            zOrder: defaultOrder,
            width: 360,
            height: 40,
          }),
        );
    }
  return placed;
}

const makePlant = (x: number, bottom: number, animation: number): JsonRecord =>
  instance('Plant', Math.round(x), bottom - pictures['plant_grass_small']!.height, {
    zOrder: 14,
    numberProperties: [{ name: 'animation', value: animation }],
  });
