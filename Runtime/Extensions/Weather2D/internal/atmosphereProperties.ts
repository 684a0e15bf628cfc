/*
 * Describes the settings of five effects as tables of rows, with the default, the label and the
 * group of a setting. The fog, sky and shafts tables go through `weatherKinds` to
 * `registerWeather`, which reads an effect's parameters with them and hands the values to the
 * drawing code. The `as const satisfies` endings check the rows and still keep their literal names
 * and types, from which the types of those values are derived. A renamed row therefore changes
 * what the drawing code can read. Colors are written as red, green and blue from 0 to 255.
 */
import type { PropertyRow } from '@core/tables/propertyTable';
import { fadeTime, zOrder } from './fadeRows';

/**
 * Fog has no `intensity` row, unlike the sky and the shafts: its `density` takes that part, so
 * setting the weather intensity of fog to 0.2 is a change of density. The band is given in
 * fractions of the screen, so on a screen 600 pixels high the defaults start the fog at 180 and
 * make it thickest at 570.
 */
export const fogProperties = [
  { name: 'density', type: 'number', value: 0.6, label: 'Density (0 to 1)' },
  { name: 'color', type: 'color', value: '219;227;237', label: 'Color' },
  { name: 'bandTop', type: 'number', value: 0.3, label: 'Fog starts at (0 = top of the screen, 1 = bottom)' },
  {
    name: 'bandBottom',
    type: 'number',
    value: 0.95,
    label: 'Fog is thickest at (0 = top of the screen, 1 = bottom)',
  },
  { name: 'speed', type: 'number', value: 18, label: 'Drift speed (pixels per second)', group: 'Look' },
  { name: 'scale', type: 'number', value: 1, label: 'Size of the fog clouds', group: 'Look' },
  { name: 'wisps', type: 'number', value: 0.7, label: 'Wisps (0 = even haze, 1 = patchy)', group: 'Look' },
  {
    name: 'parallax',
    type: 'number',
    value: 0.6,
    label: 'Parallax (how much the fog moves with the camera, 0 to 1)',
    group: 'Look',
  },
  fadeTime,
  zOrder,
] as const satisfies PropertyRow[];

/**
 * The last two rows are shared ones with another default, and `value` has to follow the spread or
 * the shared default would win. The Z order of -1000000 puts the sky behind the objects, at a
 * zIndex of -1000000.5 once `registerWeather` has taken off its half. The glow is measured in
 * radii, so it grows with the body: 3 radii of 46 pixels are 138 pixels. The aurora starts at 0,
 * so a new sky has none.
 */
export const skyProperties = [
  { name: 'topColor', type: 'color', value: '74;140;219', label: 'Color at the top' },
  { name: 'middleColor', type: 'color', value: '140;191;242', label: 'Color in the middle' },
  { name: 'horizonColor', type: 'color', value: '255;237;209', label: 'Color at the horizon' },
  {
    name: 'middle',
    type: 'number',
    value: 0.4,
    label: 'Middle color at (0 = top of the screen, 1 = bottom)',
  },
  { name: 'horizon', type: 'number', value: 0.8, label: 'Horizon at (0 = top of the screen, 1 = bottom)' },
  {
    name: 'body',
    type: 'choice',
    value: 'Sun',
    label: 'Sun or moon',
    group: 'Sun or moon',
    choices: ['Sun', 'Moon', 'None'],
  },
  {
    name: 'bodyX',
    type: 'number',
    value: 0.78,
    label: 'Position X (0 = left of the screen, 1 = right)',
    group: 'Sun or moon',
  },
  {
    name: 'bodyY',
    type: 'number',
    value: 0.22,
    label: 'Position Y (0 = top of the screen, 1 = bottom)',
    group: 'Sun or moon',
  },
  { name: 'bodySize', type: 'number', value: 46, label: 'Radius (pixels)', group: 'Sun or moon' },
  { name: 'bodyColor', type: 'color', value: '255;237;179', label: 'Color', group: 'Sun or moon' },
  { name: 'glow', type: 'number', value: 0.45, label: 'Glow strength (0 to 1)', group: 'Sun or moon' },
  { name: 'glowSize', type: 'number', value: 3, label: 'Glow size (in radii)', group: 'Sun or moon' },
  {
    name: 'horizonGlow',
    type: 'number',
    value: 0.3,
    label: 'Glow on the horizon below it (sunrise, sunset, 0 to 1)',
    group: 'Sun or moon',
  },
  {
    name: 'aurora',
    type: 'number',
    value: 0,
    label: 'Aurora strength (0 = none, 1 = bright)',
    group: 'Aurora',
  },
  {
    name: 'auroraColor',
    type: 'color',
    value: '89;255;166',
    label: 'Aurora color (lower edge)',
    group: 'Aurora',
  },
  { name: 'auroraColor2', type: 'color', value: '140;89;255', label: 'Aurora color (top)', group: 'Aurora' },
  {
    name: 'auroraHeight',
    type: 'number',
    value: 0.3,
    label: 'Aurora at (0 = top of the screen, 1 = bottom)',
    group: 'Aurora',
  },
  { name: 'intensity', type: 'number', value: 1, label: 'Opacity (0 to 1)', advanced: true },
  {
    name: 'parallax',
    type: 'number',
    value: 0.03,
    label: 'Parallax (how much the sky moves up and down with the camera)',
    advanced: true,
  },
  { ...fadeTime, value: 1 },
  { ...zOrder, value: -1000000 },
] as const satisfies PropertyRow[];

/**
 * The source may lie outside the screen, and by default it does: on a screen of 1280 by 720 it is
 * at -128, -144, beyond the top left corner. Position, length and `fadeBottom` are fractions, so
 * the picture keeps its proportions at other resolutions.
 */
export const shaftsProperties = [
  { name: 'intensity', type: 'number', value: 0.5, label: 'Intensity (0 to 1)' },
  { name: 'color', type: 'color', value: '255;235;191', label: 'Color' },
  {
    name: 'sourceX',
    type: 'number',
    value: -0.1,
    label: 'Rays come from X (0 = left of the screen, 1 = right, can be outside)',
  },
  {
    name: 'sourceY',
    type: 'number',
    value: -0.2,
    label: 'Rays come from Y (0 = top of the screen, 1 = bottom, can be outside)',
  },
  { name: 'rays', type: 'number', value: 14, label: 'Number of rays around the source', group: 'Look' },
  { name: 'length', type: 'number', value: 0.9, label: 'Length (fraction of the screen)', group: 'Look' },
  {
    name: 'sharpness',
    type: 'number',
    value: 1.5,
    label: 'Sharpness of the rays (1 = soft, 3 = crisp)',
    group: 'Look',
  },
  { name: 'speed', type: 'number', value: 1, label: 'Movement speed', group: 'Look' },
  {
    name: 'fadeBottom',
    type: 'number',
    value: 1,
    label: 'Rays fade out at (0 = top of the screen, 1 = bottom)',
    group: 'Look',
  },
  {
    name: 'parallax',
    type: 'number',
    value: 0.03,
    label: 'Parallax (how much the source moves up and down with the camera)',
    advanced: true,
  },
  fadeTime,
  zOrder,
] as const satisfies PropertyRow[];

/**
 * This table is not among the weather kinds, so it has neither a fade time nor a Z order. With the
 * default length of 120 seconds an hour of the day takes 5 seconds. A length of 0 is a valid
 * choice, not a missing value: the clock then stands still until an action changes the time.
 */
export const dayNightProperties = [
  {
    name: 'dayLength',
    type: 'number',
    value: 120,
    label: 'Length of a whole day (seconds, 0 = the time only changes with actions)',
  },
  {
    name: 'startHour',
    type: 'number',
    value: 9,
    label: 'Time of day at the start of the scene (hours, 0 to 24)',
  },
  { name: 'strength', type: 'number', value: 1, label: 'Strength on this layer (0 to 1)' },
  {
    name: 'driveLighting',
    type: 'boolean',
    value: true,
    label: 'Drive the "Lighting 2D" effect of this layer (ambient light)',
  },
  {
    name: 'skyGlow',
    type: 'number',
    value: 0,
    label: 'Sunrise and sunset glow near the horizon (0 to 1, for sky and far layers)',
  },
  { name: 'nightColor', type: 'color', value: '107;133;224', label: 'Night color', group: 'Look' },
  { name: 'nightBrightness', type: 'number', value: 0.5, label: 'Night brightness (0 to 1)', group: 'Look' },
  { name: 'dawnColor', type: 'color', value: '255;204;189', label: 'Dawn color', group: 'Look' },
  { name: 'duskColor', type: 'color', value: '255;176;128', label: 'Dusk color', group: 'Look' },
] as const satisfies PropertyRow[];

/**
 * Also outside the weather kinds: it bends an object in place and needs no Z order. `bendStart` is
 * a fraction of the height, so 0.4 keeps the lowest 40 pixels of an object 100 pixels high rigid.
 * A speed of 0.5 makes one sway take 2 seconds.
 */
export const windSwayProperties = [
  { name: 'strength', type: 'number', value: 8, label: 'Strength (pixels at the top)' },
  { name: 'speed', type: 'number', value: 0.5, label: 'Sways per second' },
  { name: 'flutter', type: 'number', value: 0.3, label: 'Leaves flutter (0 to 1)' },
  {
    name: 'followWind',
    type: 'boolean',
    value: true,
    label: 'Follow the scene wind (stronger gusts, leans with the wind)',
  },
  {
    name: 'bendStart',
    type: 'number',
    value: 0,
    label: 'Rigid part at the bottom (0 to 0.9 of the height, e.g. 0.4 for a tree trunk)',
  },
  {
    name: 'waveLength',
    type: 'number',
    value: 600,
    label: 'Gust length (pixels between two objects swaying the same way)',
    advanced: true,
  },
] as const satisfies PropertyRow[];
