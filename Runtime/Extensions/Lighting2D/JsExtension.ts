/*
 * Declares the Lighting 2D extension: a layer effect, and the behaviors that provide it with
 * lights, shadow casters, normal maps and glowing objects. createExtension makes the extension,
 * adds each declaration to it and returns it. The property lists come from internal/properties,
 * and the runtime code is named by path instead of being imported. Names and keys used here become
 * parts of identifiers such as Lighting2D::Light2D::SetColor, which events and saved objects refer
 * to, so renaming one breaks the projects that use it.
 */
import { declareBehavior, declareEffect, makeExtension } from '@core/tables/extensionTable';
import { color, expression } from '@core/tables/parameters';
import type { JsExtension } from '../JsExtension';
import {
  emissiveProperties,
  light2DProperties,
  lightingProperties,
  normalMapProperties,
} from './internal/properties';

const icon = 'res/actions/effect_black.svg';
/**
 * Spread into the sections of both Light and Glows, so that their actions share a group and an
 * icon.
 */
const place = { group: 'Lighting 2D', icon };
/**
 * The effect and the behaviors all pass this same list, because they depend on each other: the
 * behaviors supply what the effect draws.
 */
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
  // Layers refer to this effect as Lighting2D::Lighting and store its values under the names in
  // lightingProperties.
  declareEffect(extension, translate, 'Lighting', {
    fullName: 'Lighting 2D',
    description:
      'Lights the layer with every "Light" in the scene: ambient light, per-pixel lights, soft shadows, relief and glow.',
    dimension: '2D',
    includeFiles,
    properties: lightingProperties,
  });
  // In each action, a key of parameters fills the placeholder of the same name in the sentence,
  // and call names the method to run: SetIntensity hands its intensity to setIntensity. The two
  // names must be changed together. The entry under numbers is for expressions, as in
  // Lamp.Light2D::Intensity().
  declareBehavior(extension, vn, translate, {
    name: 'Light2D',
    fullName: 'Light',
    defaultName: 'Light',
    description:
      'The object emits light (a torch, a lamp, a glowing crystal, the hero). Needs the "Lighting 2D" effect on its layer.',
    icon,
    includeFiles,
    properties: light2DProperties,
    sections: [
      {
        ...place,
        actions: {
          SetIntensity: {
            name: 'Light intensity',
            help: 'Light intensity',
            sentence: 'Set the light intensity of {object} to {intensity}',
            parameters: { intensity: expression('Intensity') },
            call: 'setIntensity',
          },
          SetRadius: {
            name: 'Light radius',
            help: 'Light radius',
            sentence: 'Set the light radius of {object} to {radius} px',
            parameters: { radius: expression('Radius (pixels)') },
            call: 'setRadius',
          },
          SetColor: {
            name: 'Light color',
            help: 'Light color',
            sentence: 'Set the light color of {object} to {color}',
            parameters: { color: color('Color') },
            call: 'setColor',
          },
          SetFlicker: {
            name: 'Light flicker',
            help: 'Light flicker',
            sentence: 'Set the flicker of {object} to {flicker}',
            parameters: { flicker: expression('Flicker (0 to 1)') },
            call: 'setFlicker',
          },
          SetHalo: {
            name: 'Light halo',
            help: 'Light halo',
            sentence: 'Set the halo of {object} to {halo}',
            parameters: { halo: expression('Halo') },
            call: 'setHalo',
          },
        },
        numbers: {
          Intensity: { name: 'Light intensity', help: 'Light intensity', call: 'getIntensity' },
        },
      },
    ],
  });
  // Has neither properties nor actions, as the shadow follows from the hit boxes alone.
  declareBehavior(extension, vn, translate, {
    name: 'ShadowCaster',
    fullName: 'Casts shadows',
    description:
      'Blocks 2D lights: walls, ground tiles, pillars, crates cast soft shadows (uses the object hitboxes, works with tilemaps).',
    icon: 'CppPlatform/Extensions/lightObstacleIcon32.png',
    includeFiles,
  });
  // Declares no actions, so suffix and strength are plain settings of the object.
  declareBehavior(extension, vn, translate, {
    name: 'NormalMap',
    fullName: 'Normal map (relief)',
    description:
      'Gives a sprite real relief under 2D lights. For each image of the sprite, add its normal map to the resources with the same name plus a suffix (default "_n": "hero.png" → "hero_n.png").',
    icon,
    includeFiles,
    properties: normalMapProperties,
  });
  // The action accepts any number, but MaterialPasses clamps the strength to 0..1 when it draws,
  // so 2 looks the same as 1.
  declareBehavior(extension, vn, translate, {
    name: 'Emissive',
    fullName: 'Glows (emissive)',
    description:
      'The object glows by itself: darkness and lights do not change it (lamps, eyes, lava, screens, crystals).',
    icon,
    includeFiles,
    properties: emissiveProperties,
    sections: [
      {
        ...place,
        actions: {
          SetStrength: {
            name: 'Glow strength',
            help: 'Glow strength',
            sentence: 'Set the glow of {object} to {strength}',
            parameters: { strength: expression('Strength (0 to 1)') },
            call: 'setStrength',
          },
        },
      },
    ],
  });

  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
