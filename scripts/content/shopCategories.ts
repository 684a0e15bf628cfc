/*
 * Composes one picture for each category of the store out of artwork that is placed by name. Each
 * entry goes through scene, which lays a plain background of the common size, or through outdoors,
 * which adds hills on top of it. Only Sounds draws its own shapes, a row of bars in two
 * alternating colors. The records are built once, when the module loads.
 */
import { placed } from './art';
import { box, flat, type Picture, picture } from './art/draw';

/**
 * The background and the bars of Sounds follow this size: a bar 30 high starts at (270 - 30) / 2 =
 * 120, so it is centered. The positions of placed artwork are plain numbers chosen for 480 by 270
 * and don't move along when the size changes.
 */
const [width, height] = [480, 270];

/**
 * The background goes first because SVG paints later shapes over earlier ones.
 */
const scene = (color: string, ...content: string[]): Picture =>
  picture(width, height, flat(box(0, 0, width, height), color), ...content);

/**
 * The back hills come before the front hills, and the content after both, so that nearer things
 * cover farther ones.
 */
const outdoors = (sky: string, ...content: string[]): Picture =>
  scene(
    sky,
    placed('background_color_hills_back', 240, 150, 0.5),
    placed('background_color_hills_front', 240, 215, 0.5),
    ...content,
  );

/** The pictures of the store's categories, by the name of their file. */
export const shopCategories: Readonly<Record<string, Picture>> = {
  Game_Templates: scene(
    '#1d1b44',
    placed('nebula', 240, 135, 0.6),
    placed('meteor_big', 95, 80, 1.1, 20),
    placed('meteor_medium', 400, 190, 1.2),
    placed('ufo_red', 370, 75, 1.2),
    placed('laser_cyan', 240, 75, 1.1),
    placed('ship_green', 240, 180, 1.6),
  ),
  Full_game_pack: outdoors(
    '#8fd3f4',
    placed('cloud', 110, 50, 0.8),
    placed('platform_grass', 95, 235, 1.1),
    placed('platform_grass', 305, 235, 1.1),
    placed('platform_grass', 515, 235, 1.1),
    placed('character_green_walk_a', 110, 143, 1.2),
    placed('coin_gold', 205, 100, 0.9),
    placed('coin_gold', 265, 100, 0.9),
    placed('slime_a', 290, 158, 1.1),
    placed('flag_a', 410, 120, 1),
  ),
  Characters: scene(
    '#f2b84b',
    placed('character_green_cheer_large', 240, 140, 0.95),
    placed('frog_a', 85, 200, 1.5),
    placed('bee_a', 390, 75, 1.4),
    placed('snail_a', 395, 200, 1.5),
    placed('ladybug_a', 90, 75, 1.3),
  ),
  Props: scene(
    '#7cc47f',
    placed('sign', 90, 150, 1.6),
    placed('key_yellow', 205, 85, 1.5, -15),
    placed('gem_blue', 235, 190, 1.4),
    placed('mushroom_red', 385, 175, 1.6),
    placed('star', 345, 75, 1.3),
  ),
  Backgrounds: scene(
    '#ffb38a',
    placed('background_clouds', 240, 60, 0.5),
    placed('background_color_desert_back', 240, 165, 0.5),
    placed('background_color_trees_front', 240, 215, 0.5),
  ),
  Visual_Effects: scene(
    '#241f4d',
    placed('shield_large', 240, 135, 0.7),
    placed('explosion_c', 95, 95, 1.3),
    placed('explosion_d', 390, 170, 1.4),
    placed('laser_cyan', 360, 60, 1.3, 45),
    placed('laser_red', 130, 215, 1.3, 45),
  ),
  Interface: scene(
    '#5f6fd6',
    placed('gauge_frame', 240, 65, 1.1),
    ...[0, 1, 2, 3, 4, 5, 6].map((index) => placed('gauge_yellow', 82 + 17.6 * index, 65, 1.1)),
    placed('button_left', 100, 180, 0.85),
    placed('button_right', 215, 180, 0.85),
    placed('button_jump', 380, 180, 0.85),
  ),
  Prefabs: scene(
    '#e07a8b',
    placed('door', 125, 145, 1),
    placed('lamp_on', 265, 150, 1.3),
    placed('bridge', 385, 200, 1.5),
    placed('heart', 350, 80, 1.2),
    placed('heart', 415, 80, 1.2),
  ),
  Sounds: scene(
    '#3fae9d',
    ...[30, 70, 120, 90, 150, 110, 180, 130, 90, 140, 70, 100, 50].map((size, index) =>
      flat(box(44 + 31 * index, (height - size) / 2, 18, size, 9), index % 2 ? '#ffffff' : '#1f3c4d'),
    ),
  ),
};
