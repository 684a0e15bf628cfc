/*
 * Turns the description of a level into a complete scene record, and builds the plainer message
 * scenes on the same landscape. makeLevel first joins the pieces of a level into rows. These rows
 * then give both the size of the scene and, through placeObjects, what stands in it. Objects and
 * instances are separate records that meet by name, so renaming one in a list here means renaming
 * it in the other. The HUD and touch instances name objects that these scenes don't declare
 * themselves.
 */
import type { JsonRecord } from '@core/serialization/json';
import { condition, when } from '@core/testing/writeEvents';
import { fade, keepSquare, start, write } from '../../instructions';
import {
  anchored,
  comment,
  group,
  image,
  instance,
  link,
  sprite,
  text,
  tiled,
  variables,
} from '../../records';
import type { Level } from './levels';
import { joinPieces, placeObjects, rowCount, tile } from './placeObjects';

/** The landscape fills the screen: unless it is locked, a selection rectangle would drag it instead. */
const layers = (...names: string[]): JsonRecord[] =>
  names.map((name): JsonRecord => {
    // The names are given from back to front, as GDevelop draws its layers in the order of the
    // list. The empty name is that of the base layer.
    if (name === 'Background') return { name, locked: true };
    // The rules show its buttons on touch screens. In the editor, they would cover the hero.
    return name === 'Touch' ? { name, visibility: false } : { name };
  });

/**
 * The land picks two pictures: "hills" gives background_color_hills_back and
 * background_color_hills_front. Only the night has clouds of its own, and every other sky shares
 * the plain ones.
 */
const landscape = (land: string, sky: string): JsonRecord[] => [
  tiled('Sky', `background_sky_${sky}`, [anchored('Stretched')]),
  tiled('Clouds', sky === 'night' ? 'background_clouds_night' : 'background_clouds', [anchored('Stretched')]),
  tiled('FarLand', `background_color_${land}_back`, [anchored('Stretched')]),
  tiled('NearLand', `background_color_${land}_front`, [anchored('Stretched')]),
];
/**
 * The place in the list becomes the zOrder, from Sky = 0 to NearLand = 3, so the order of the
 * lines decides what covers what. FarLand ends at 200 + 470 = 670, above the lower edge of the
 * screen. NearLand, drawn over it, reaches 250 + 470 = 720 and closes the gap.
 */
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

/**
 * A panel keeps its margins and repeats only the middle, here 192 - 2 * 24 = 144 by 96 - 32 - 16 =
 * 48 pixels. That is why ground of any size keeps its edges.
 */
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

/** The name of the level, until the hero is on its way. */
const showTitle = (title: string): JsonRecord =>
  group(
    'Title',
    when([start()], [write('Title', `"${title}"`)]),
    when([condition('X', 'Hero', '>', 'StartX + 250')], [fade('Title', '-', '400 * TimeDelta()')]),
  );

/**
 * The index counts from 0 and the names from 1, so index 0 gives "Level 1", which also shows the
 * name of the game instead of its own.
 */
export function makeLevel(level: Level, index: number, nextScene: string): JsonRecord {
  // The first row alone sets the Width: 50 cells make 50 * tile. There has to be at least one row,
  // or reading its length throws.
  const rows = joinPieces(level);
  return {
    name: `Level ${index + 1}`,
    ...{ r: 110, v: 190, b: 235 },
    stopSoundsOnStartup: false,
    variables: variables({
      NextLevel: nextScene,
      Width: rows[0]!.length * tile,
      Height: rowCount * tile,
      StartX: 0,
      StartY: 0,
      CanMove: true,
      WantsToJumpUntil: 0,
      MayJumpUntil: 0,
      IsHit: false,
      IsSafe: false,
      HasWon: false,
      Keys: 0,
    }),
    objects: [
      ground(level.ground),
      tiled('Water', 'water'),
      sprite('Plant', { Small: `plant_${level.ground}_small`, Large: `plant_${level.ground}_large` }),
      // Each sign has a text of its own, so that one can read it in the editor too.
      ...level.hints.map((hint, sign) =>
        text(`SignText${sign + 1}`, {
          text: hint,
          characterSize: 26,
          textAlignment: 'center',
          outlineThickness: 4,
        }),
      ),
      ...landscape(level.land, level.sky),
    ],
    layers: layers('Background', '', 'HUD', 'Touch'),
    instances: [
      ...landscapeInstances(),
      ...placeObjects(level, rows),
      instance('Title', 190, 196, { layer: 'HUD', width: 900, height: 110 }),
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
      comment(
        'What happens in all levels is in the external events "Rules". Click the link to see them. To make the level longer, change the scene variable "Width" too.',
      ),
      link('Rules'),
      showTitle(index === 0 ? 'Cloud Hopper' : level.name),
    ],
  };
}

/** A scene with a message, from which Space or a touch leads on. */
export const makeMessageScene = (name: string, sky: string, ...events: JsonRecord[]): JsonRecord => ({
  name,
  ...{ r: 110, v: 190, b: 235 },
  objects: landscape('hills', sky),
  layers: layers('Background', '', 'HUD'),
  instances: [
    ...landscapeInstances(),
    instance('Title', 190, 90, { layer: 'HUD', width: 900, height: 110 }),
    instance('Message', 240, 215, { layer: 'HUD', width: 800, height: 60 }),
    instance('Portrait', 520, 320, { layer: 'HUD' }),
    instance('Hint', 240, 630, { layer: 'HUD', width: 800, height: 50 }),
  ],
  events: [keepSquare(), ...events],
});
