/*
 * Lists the settings of the lighting effect and of its behaviors, with the default and the editor
 * label of each. The names are the keys under which layers and objects store their values and by
 * which the runtime reads them, so a renamed row loses what was saved. The satisfies clause checks
 * the rows while as const keeps their names and types literal.
 */
import type { PropertyRow } from '@core/tables/propertyTable';

/**
 * Colors are written as red;green;blue from 0 to 255. A 0 turns a feature off: autoRelief leaves
 * objects without a normal map flat, bands keeps the light smooth and glow adds nothing.
 */
export const lightingProperties = [
  { name: 'ambientColor', type: 'color', value: '64;70;100', label: 'Ambient light color' },
  { name: 'ambientIntensity', type: 'number', value: 1, label: 'Ambient light intensity' },
  { name: 'normalStrength', type: 'number', value: 1, label: 'Normal map strength' },
  {
    name: 'autoRelief',
    type: 'number',
    value: 0.6,
    label: 'Relief from the images (for objects without a normal map, 0 = flat)',
  },
  { name: 'shadowSoftness', type: 'number', value: 8, label: 'Shadow softness (pixels)' },
  {
    name: 'shadowResolution',
    type: 'number',
    value: 0.25,
    label: 'Shadow resolution (0.1 to 1)',
    advanced: true,
  },
  { name: 'haloStrength', type: 'number', value: 1, label: 'Light halos strength' },
  {
    name: 'bands',
    type: 'number',
    value: 0,
    label: 'Light bands for pixel art (0 = smooth, 4 to 8 = stepped)',
  },
  {
    name: 'glow',
    type: 'number',
    value: 0,
    label: 'Glow around glowing objects (0 = none, 1 = strong)',
    description:
      'Objects with the "Glows" behavior shine softly on what is around them (coins, lava, flames). Only those objects glow: bright snow or sky never burn out.',
  },
  { name: 'glowSize', type: 'number', value: 24, label: 'Glow size (pixels)' },
] as const satisfies PropertyRow[];

/**
 * The shader raises the remaining share of the radius to the falloff: at 130 of 260 pixels, 0.5 **
 * 1.6 leaves about 0.33. The height tilts the direction to the light, so 60 pixels away at a
 * height of 60 it comes in at 45 degrees; lower lights graze the surface and bring out more
 * relief.
 */
export const light2DProperties = [
  { name: 'color', type: 'color', value: '255;214;160', label: 'Color' },
  { name: 'intensity', type: 'number', value: 1.2, label: 'Intensity' },
  { name: 'radius', type: 'number', value: 260, label: 'Radius (pixels)' },
  {
    name: 'height',
    type: 'number',
    value: 60,
    label: 'Height above the scene (pixels): lower = more relief',
    advanced: true,
  },
  { name: 'falloff', type: 'number', value: 1.6, label: 'Falloff (1 = linear, 2 = soft)', advanced: true },
  { name: 'castShadows', type: 'boolean', value: true, label: 'Cast soft shadows' },
  {
    name: 'flicker',
    type: 'number',
    value: 0,
    label: 'Flicker (0 to 1, e.g. 0.3 for a torch)',
    group: 'Animation',
  },
  { name: 'flickerSpeed', type: 'number', value: 9, label: 'Flicker speed', group: 'Animation' },
  { name: 'pulse', type: 'number', value: 0, label: 'Pulse (0 to 1)', group: 'Animation' },
  { name: 'pulseSpeed', type: 'number', value: 1, label: 'Pulses per second', group: 'Animation' },
  { name: 'halo', type: 'number', value: 0.25, label: 'Halo (glow in the air, 0 = none)' },
  { name: 'offsetX', type: 'number', value: 0, label: 'Offset X from the object center', advanced: true },
  { name: 'offsetY', type: 'number', value: 0, label: 'Offset Y from the object center', advanced: true },
] as const satisfies PropertyRow[];

/**
 * The suffix goes into the name of the image, so white.svg is paired with white_n.svg. With no
 * suffix, no map is looked up. The strength scales the slope and not the brightness.
 */
export const normalMapProperties = [
  { name: 'suffix', type: 'string', value: '_n', label: 'Normal map name suffix' },
  { name: 'strength', type: 'number', value: 1, label: 'Strength', advanced: true },
] as const satisfies PropertyRow[];

/**
 * The strength scales the object's tint in the emission pass: 1 keeps it, 0 makes it black, so
 * that nothing glows.
 */
export const emissiveProperties = [
  { name: 'strength', type: 'number', value: 1, label: 'Glow strength (0 to 1)' },
] as const satisfies PropertyRow[];
