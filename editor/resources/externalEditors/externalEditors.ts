import { msg } from '@foundation/i18n';
import type {
  ExternalEditorEditResult,
  ExternalEditorOptions,
  ResourceExternalEditor,
} from '../ResourceManagementProps';
import { readExternalEditorMetadata } from '../resourceMetadata';

export interface ExternalEditor {
  /** Also that of its page. */
  name: 'tessel' | 'chirp' | 'parley';
  displayName: string;
  kind: string;
  /** The name of a resource that is made with it. */
  defaultName: string;
  /** Where projects store its data, in the metadata of resources and animations. */
  metadataKey: string;
  /** It can't read files, only the data that it stored with them. */
  needsStoredData?: true;
}

const externalEditors: ExternalEditor[] = [
  { name: 'tessel', displayName: 'Tessel', kind: 'image', defaultName: 'New image', metadataKey: 'pskl' },
  {
    name: 'chirp',
    displayName: 'Chirp',
    kind: 'audio',
    defaultName: 'New sound effect',
    metadataKey: 'jfxr',
    needsStoredData: true,
  },
  {
    name: 'parley',
    displayName: 'Parley',
    kind: 'json',
    defaultName: 'New dialogue tree',
    metadataKey: 'yarn',
  },
];

/** Each variant of the application shows them in its own way. */
export const makeResourceExternalEditors = (
  edit: (editor: ExternalEditor, options: ExternalEditorOptions) => Promise<ExternalEditorEditResult | null>,
): ResourceExternalEditor[] =>
  externalEditors.map((editor) => ({
    name: editor.name,
    kind: editor.kind,
    createDisplayName: msg('Create with {editorName}', { editorName: editor.displayName }),
    editDisplayName: msg('Edit with {editorName}', { editorName: editor.displayName }),
    canEdit: (metadata) =>
      !editor.needsStoredData || readExternalEditorMetadata(editor.metadataKey, metadata) !== null,
    edit: (options) => edit(editor, options),
  }));
