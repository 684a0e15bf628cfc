/*
 * Declares the editor's side of the preset looks: two actions that both end in `applyLook` of the
 * `looks3D` tools, one without and one with a sky image. `createExtension` makes the extension,
 * declares its section together with the scripts that it needs, and returns it. The names on offer
 * are the keys of the table of looks, so a look that is added there appears here without a change.
 */
import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import { choice, type Parameters } from '@core/tables/parameters';
import type { JsExtension } from '../JsExtension';
import { lookNames } from './internal/looks';

const icon = 'CppPlatform/Extensions/lightIcon32.png';
/**
 * Each name becomes a path, such as `Extensions/3D/BloomEffect`. An effect that a look comes to
 * use needs its script here, unless the game includes it for another reason.
 */
const effectScripts = [
  'DirectionalLight',
  'HemisphereLight',
  'AmbientLight',
  'ExponentialFog',
  'N8AOEffect',
  'BloomEffect',
  'ToneMappingEffect',
  'HueAndSaturationEffect',
  'BrightnessAndContrastEffect',
];

/**
 * Both actions start with these two. The defaults are expressions, so they carry quotes of their
 * own, and "Clear day" has to remain a key of the looks. `isOptional` stands after the spread to
 * win over what `choice` may set.
 */
const layerAndLook: Parameters = {
  layer: { type: 'layer', label: 'Layer', default: '""' },
  look: { ...choice('Look', lookNames, '"Clear day"'), isOptional: false },
};
/**
 * The quoted names have to match those of the effects that a look adds, which the test also
 * expects.
 */
const hint =
  'Run it once, at the beginning of the scene. Later actions can tune its effects, such as "3D look: Sun", "3D look: Fog" and "3D look: Bloom".';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Looks3D',
    fullName: '3D looks',
    description:
      'Gives a 3D layer a mood in one action: a clear day, a sunset, a night, a foggy forest, a neon city or the underground, each with its sun, shadows, fog, sky and glow.',
    shortDescription: 'Preset lighting for 3D layers: day, sunset, night, fog, neon, underground.',
    author: 'The Kelvaro team',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '3D',
    tags: 'light, lighting, mood, sky, fog, preset',
    groupIcon: 'res/actions/effect_black.svg',
  });
  // Both actions call the same function. The sky follows the layer and the look, the order in
  // which `applyLook` takes them after the scene.
  declareSections(
    extension,
    vn,
    translate,
    [
      {
        icon,
        tools: 'looks3D',
        actions: {
          ApplyLook3D: {
            name: 'Apply a 3D look',
            help: "Gives a layer the lights, fog and glow of a preset look. It replaces the previous look, and turns off the layer's own lights, fog, bloom and tone mapping. A skybox stays, except in the foggy forest and underground.",
            sentence: 'Apply the 3D look {look} to the layer {layer}',
            parameters: layerAndLook,
            hint,
            call: 'applyLook',
          },
          ApplyLook3DWithSky: {
            name: 'Apply a 3D look with a sky',
            help: "Gives a layer the lights, fog and glow of a preset look, under a sky image. It replaces the previous look, and turns off the layer's own lights, fog, bloom, tone mapping and skybox.",
            sentence: 'Apply the 3D look {look} with the sky {sky} to the layer {layer}',
            parameters: {
              ...layerAndLook,
              sky: {
                type: 'imageResource',
                label: 'Sky',
                longDescription: 'A 360° panorama, twice as wide as it is high.',
              },
            },
            hint,
            call: 'applyLook',
          },
        },
      },
    ],
    {
      includeFiles: [
        ...effectScripts.map((name) => `Extensions/3D/${name}`),
        'Extensions/Looks3D/A_looks3dcommon',
        'Extensions/Looks3D/looks3dsky',
      ],
    },
  );
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
