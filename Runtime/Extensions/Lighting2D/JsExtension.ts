import { declareBehavior, declareEffect, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import {
  emissiveProperties,
  light2DProperties,
  lightingProperties,
  normalMapProperties,
} from './internal/properties';

const icon = 'res/actions/effect_black.svg';
const place = { group: 'Lighting 2D', icon };
const includeFiles = [
  'Extensions/Lighting2D/lighting2dtools',
  'Extensions/Lighting2D/lighting2dbehaviors',
  'Extensions/Lighting2D/lighting2d-pixi-filter',
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Lighting2D',
    fullName: 'Lighting 2D',
    description:
      'Real 2D lighting: lights with soft shadows, relief from normal maps (or computed from the images), ambient light, glowing objects and light halos. Add the "Lighting 2D" effect to a layer, then the "Light" behavior to torches, lamps or the hero.',
    shortDescription: 'Per-pixel 2D lights, soft shadows, normal maps, glow.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '2D',
    groupIcon: icon,
  });
  declareEffect(extension, translate, 'Lighting', {
    fullName: 'Lighting 2D',
    description:
      'Lights the layer with every "Light" in the scene: ambient light, per-pixel lights, soft shadows, relief and glow.',
    dimension: '2D',
    includeFiles,
    properties: lightingProperties,
  });
  declareBehavior(extension, vn, translate, {
    name: 'Light2D',
    fullName: 'Light',
    defaultName: 'Light',
    description:
      'The object emits light (a torch, a lamp, a glowing crystal, the hero). Needs the "Lighting 2D" effect on its layer.',
    icon,
    includeFiles,
    properties: light2DProperties,
    instructions: [
      {
        kind: 'scopedAction',
        name: 'SetIntensity',
        fullName: 'Light intensity',
        description: 'Light intensity',
        sentence: 'Set the light intensity of _PARAM0_ to _PARAM2_',
        ...place,
        parameters: [{ type: 'expression', label: 'Intensity' }],
        call: 'setIntensity',
      },
      {
        kind: 'scopedAction',
        name: 'SetRadius',
        fullName: 'Light radius',
        description: 'Light radius',
        sentence: 'Set the light radius of _PARAM0_ to _PARAM2_ px',
        ...place,
        parameters: [{ type: 'expression', label: 'Radius (pixels)' }],
        call: 'setRadius',
      },
      {
        kind: 'scopedAction',
        name: 'SetColor',
        fullName: 'Light color',
        description: 'Light color',
        sentence: 'Set the light color of _PARAM0_ to _PARAM2_',
        ...place,
        parameters: [{ type: 'color', label: 'Color' }],
        call: 'setColor',
      },
      {
        kind: 'scopedAction',
        name: 'SetFlicker',
        fullName: 'Light flicker',
        description: 'Light flicker',
        sentence: 'Set the flicker of _PARAM0_ to _PARAM2_',
        ...place,
        parameters: [{ type: 'expression', label: 'Flicker (0 to 1)' }],
        call: 'setFlicker',
      },
      {
        kind: 'scopedAction',
        name: 'SetHalo',
        fullName: 'Light halo',
        description: 'Light halo',
        sentence: 'Set the halo of _PARAM0_ to _PARAM2_',
        ...place,
        parameters: [{ type: 'expression', label: 'Halo' }],
        call: 'setHalo',
      },
      {
        kind: 'number',
        name: 'Intensity',
        fullName: 'Light intensity',
        description: 'Light intensity',
        ...place,
        call: 'getIntensity',
      },
    ],
  });
  declareBehavior(extension, vn, translate, {
    name: 'ShadowCaster',
    fullName: 'Casts shadows',
    description:
      'Blocks 2D lights: walls, ground tiles, pillars, crates cast soft shadows (uses the object hitboxes, works with tilemaps).',
    icon: 'CppPlatform/Extensions/lightObstacleIcon32.png',
    includeFiles,
  });
  declareBehavior(extension, vn, translate, {
    name: 'NormalMap',
    fullName: 'Normal map (relief)',
    description:
      'Gives a sprite real relief under 2D lights. For each image of the sprite, add its normal map to the resources with the same name plus a suffix (default "_n": "hero.png" → "hero_n.png").',
    icon,
    includeFiles,
    properties: normalMapProperties,
  });
  declareBehavior(extension, vn, translate, {
    name: 'Emissive',
    fullName: 'Glows (emissive)',
    description:
      'The object glows by itself: darkness and lights do not change it (lamps, eyes, lava, screens, crystals).',
    icon,
    includeFiles,
    properties: emissiveProperties,
    instructions: [
      {
        kind: 'scopedAction',
        name: 'SetStrength',
        fullName: 'Glow strength',
        description: 'Glow strength',
        sentence: 'Set the glow of _PARAM0_ to _PARAM2_',
        ...place,
        parameters: [{ type: 'expression', label: 'Strength (0 to 1)' }],
        call: 'setStrength',
      },
    ],
  });

  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
