/*
 * Builds the extension that offers the visual effects in the editor. The rows of two tables are
 * merged by effect name, and each is declared as a 2D effect together with the files it needs at
 * runtime: its programs first, then the wrapper that registers it.
 */
import { declareEffect, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { effectsAToG } from './editor/effectsAToG';
import { effectsHToZ } from './editor/effectsHToZ';
import { getProgramFile, getWrapperFile } from './editor/sharedRows';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Effects',
    fullName: 'Effects',
    description: 'Lots of different effects to be used in your game.',
    shortDescription:
      'Visual effects: blur, glow, color adjust, outline, shadow, pixelate, CRT, reflection, displacement, and more.',
    author: 'The contributors of PixiJS, of its filters and of Varnoth',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '2D',
    helpPath: '/interface/scene-editor/layer-effects',
  });
  for (const [name, row] of Object.entries({ ...effectsAToG, ...effectsHToZ })) {
    const includeFiles = [...(row.programs ?? []).map(getProgramFile), getWrapperFile(row.wrapper)];
    // Here the wrapper has to come before the programs: [program, wrapper] becomes [wrapper,
    // program].
    if (name === 'ColorMap') includeFiles.reverse();
    declareEffect(extension, translate, name, { ...row, dimension: '2D', includeFiles });
  }
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
