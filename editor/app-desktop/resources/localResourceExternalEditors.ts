import type { ResourceExternalEditor } from '@editor/resources/ResourceManagementProps';
import { msg } from '@foundation/i18n';
import type { LocalExternalEditor } from './launchExternalEditor';

const editors: (LocalExternalEditor & { displayName: string })[] = [
  { name: 'tessel', displayName: 'Tessel', kind: 'image', defaultName: 'New image', metadataKey: 'pskl' },
  {
    name: 'chirp',
    displayName: 'Chirp',
    kind: 'audio',
    defaultName: 'New sound effect',
    metadataKey: 'jfxr',
  },
  {
    name: 'parley',
    displayName: 'Parley',
    kind: 'json',
    defaultName: 'New dialogue tree',
    metadataKey: 'yarn',
  },
];

export const localResourceExternalEditors: ResourceExternalEditor[] = editors.map((editor) => ({
  name: editor.name,
  kind: editor.kind,
  createDisplayName: msg('Create with {editorName}', { editorName: editor.displayName }),
  editDisplayName: msg('Edit with {editorName}', { editorName: editor.displayName }),
  edit: async (options) => (await import('./launchExternalEditor')).launchExternalEditor(editor, options),
}));
