import { declareSections } from '@core/tables/declareSections';
import { declareEffect, type EffectRow, makeExtension } from '@core/tables/extensionTable';
import { type Parameter, text } from '@core/tables/parameters';
import type { Section } from '@core/tables/sections';
import { getProgramFile, getWrapperFile } from '../Effects/editor/sharedRows';
import type { JsExtension } from '../JsExtension';
import { looks } from './internal/looks';
import { colorGradeProperties, hazeProperties, vignetteProperties } from './internal/properties';

const icon = 'res/actions/effect_black.svg';
const filtersFile = 'Extensions/Looks/looks-filters';

const effects: Record<string, EffectRow> = {
  Vignette: {
    fullName: 'Vignette',
    description: 'Darkens the edges of the screen to focus the eye on the center.',
    properties: vignetteProperties,
  },
  ColorGrade: {
    fullName: 'Color grade',
    description:
      'Cinematic color grading: exposure, contrast, saturation, warm/cold, and tints for shadows and highlights.',
    properties: colorGradeProperties,
  },
  Haze: {
    fullName: 'Haze',
    description:
      'Air between the camera and a far layer: blends the layer towards a color, more at the top or at the bottom of the screen. Use a pale color for distant hills on a sunny day, a dark violet for silhouettes at sunset, a deep blue at night.',
    properties: hazeProperties,
  },
};

const layer: Parameter = { type: 'layer', label: 'Layer', default: '""', isOptional: false };
const look: Parameter = {
  type: 'stringWithSelector',
  label: 'Look',
  extraInfo: JSON.stringify(Object.keys(looks)),
  default: '"Golden dusk"',
  isOptional: false,
};

const sections: Section[] = [
  {
    group: 'Looks',
    icon,
    tools: 'looks',
    actions: {
      ApplyLook: {
        name: 'Apply a look to a layer',
        help: 'Gives a layer a mood in one click: color grading, vignette, bloom, grain. Replaces the previous look of this layer.',
        sentence: 'Apply the look {look} to layer {layer}',
        parameters: { layer, look },
        call: 'applyLook',
      },
      ApplyLookToScene: {
        name: 'Apply a look to the whole scene',
        help: 'Gives the whole scene a mood: color effects on every layer, vignette and grain once on top. Interface layers can be skipped.',
        sentence: 'Apply the look {look} to the scene (skip layers: {layersToLeaveAs})',
        parameters: {
          look,
          layersToLeaveAs: text('Layers to leave as they are (comma separated, e.g. HUD, UI)', '"HUD, UI"'),
        },
        call: 'applyLookToScene',
      },
      RemoveLook: {
        name: 'Remove the look of a layer',
        help: 'Removes the effects added by "Apply a look" on this layer.',
        sentence: 'Remove the look of layer {layer}',
        parameters: { layer },
        call: 'removeLook',
      },
    },
    texts: {
      CurrentLook: {
        name: 'Look of a layer',
        help: 'Name of the look applied to a layer ("" if none).',
        parameters: { layer: { type: 'layer', label: 'Layer' } },
        call: 'getLook',
      },
    },
  },
];

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Looks',
    fullName: 'Looks',
    description:
      'One-click moods for 2D scenes: "Clean day", "Golden dusk", "Neon night", "Deep cave", "Frozen", "Haunted" (color grading, vignette, bloom, film grain, chromatic aberration). Also adds the Vignette, Color grade and Haze effects.',
    shortDescription: 'Mood presets for layers: color grade, vignette, bloom, grain.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '2D',
    groupIcon: icon,
  });
  for (const [name, row] of Object.entries(effects))
    declareEffect(extension, translate, name, { ...row, dimension: '2D', includeFiles: [filtersFile] });
  declareSections(extension, vn, translate, sections, {
    includeFiles: [
      'Extensions/Looks/lookstools',
      filtersFile,
      getProgramFile('kawase-blur'),
      getProgramFile('advanced-bloom'),
      getWrapperFile('advanced-bloom'),
      getWrapperFile('noise'),
      getProgramFile('rgb-split'),
      getWrapperFile('rgb-split'),
    ],
  });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
