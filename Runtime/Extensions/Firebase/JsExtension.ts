import { declareSections } from '@core/tables/declareSections';
import { makeExtension } from '@core/tables/extensionTable';
import type { JsExtension } from '../JsExtension';
import { icon, services } from './editor/instructions';

export const createExtension: JsExtension['createExtension'] = (translate, vn) => {
  const extension = makeExtension(vn, translate, {
    name: 'Firebase',
    fullName: 'Firebase',
    description: 'Use Google Firebase services (database, functions, storage...) in your game.',
    shortDescription:
      'Google Firebase: realtime database, cloud functions, storage, authentication, analytics, performance.',
    author: 'The Kelvaro team',
    license: 'MIT',
    category: 'Network',
    helpPath: '/all-features/firebase',
    groupIcon: icon,
  });
  extension
    .registerProperty('FirebaseConfig')
    .setType('multilinestring')
    .setLabel(translate('Firebase configuration string'));
  for (const { sections, includeFiles } of services)
    declareSections(extension, vn, translate, sections, {
      includeFiles: includeFiles.map((file) => `Extensions/Firebase/${file}`),
    });
  return extension;
};

export const runExtensionSanityTests: JsExtension['runExtensionSanityTests'] = () => [];
