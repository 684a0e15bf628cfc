/*
 * Builds the extension from data tables: the extension itself comes first, because the helpers
 * called after it add to that object. The effects table then gives one effect per row, followed by
 * one behavior and the instruction sections, all with the same list of include files.
 */
import { declareSections } from '@core/tables/declareSections';
import { declareBehavior, declareEffect, makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { effects } from './editor/effects';
import { icon, instructions } from './editor/instructions';

/**
 * 'a-core' becomes 'Extensions/Weather2D/weather2d-a-core'; the order of the names is kept in the
 * list that the declarations receive.
 */
const includeFiles = ['a-core', 'b-systems', 'b2-atmosphere', 'c-effects'].map(
  (name) => `Extensions/Weather2D/weather2d-${name}`,
);

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Weather2D',
    fullName: 'Weather 2D',
    description:
      'Weather and atmosphere for 2D games: rain with splashes and thunderstorms, snow, soft animated fog, dust motes in the light, fireflies, a starry sky, plants swaying in the wind and a day/night cycle. Add an effect ("Rain", "Snow", "Fog"...) to a layer, or use the actions to start and stop the weather from the events.',
    shortDescription: 'Rain, snow, fog, fireflies, wind sway, day/night cycle.',
    author: 'Game Engine',
    license: 'MIT',
    category: 'Visual effect',
    dimension: '2D',
    groupIcon: icon,
  });
  // The table's key, such as 'Rain', is the effect's name. The row is spread first, so the
  // dimension and files given here win over the same keys in a row.
  for (const [name, row] of Object.entries(effects))
    declareEffect(extension, translate, name, { ...row, dimension: '2D', includeFiles });
  declareBehavior(extension, vn, translate, {
    name: 'WeatherSurface',
    fullName: 'Weather surface',
    description:
      'Rain splashes on the top of this object and snow rests on it (ground, platforms, roofs, tile maps).',
    icon,
    includeFiles,
  });
  declareSections(extension, vn, translate, instructions, { includeFiles });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
