import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { icon, inputSections, sections } from './editor/instructions';

const steamTools = 'Extensions/Steamworks/steamworkstools';
const inputTools = 'Extensions/Steamworks/Z_steamworksinputtools';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Steamworks',
    fullName: 'Steamworks (Steam) (experimental)',
    description: "Adds integrations for Steam's Steamworks game development SDK.",
    shortDescription:
      'Steam achievements, player identity, rich presence, lobbies, Steam Input controllers and Steam Cloud files.',
    author: 'The Kelvaro team',
    license: 'MIT',
    category: 'Third-party',
    groupIcon: icon,
  });
  extension
    .registerProperty('AppID')
    .setType('number')
    .setLabel(translate('Steam App ID'))
    .setDescription('Your Steam app ID, obtained from the Steamworks partner website.');
  extension
    .addDependency()
    .setName('Steamworks')
    .setDependencyType('npm')
    .setExportName('steamworks.js')
    .setVersion('0.3.1');
  declareSections(extension, vn, translate, sections, { includeFiles: [steamTools] });
  declareSections(extension, vn, translate, inputSections, { includeFiles: [steamTools, inputTools] });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
