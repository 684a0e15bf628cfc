/** The entry of a bundle of its own (`scripts/build/codeEditor.mjs`). The page only imports its types. */
import * as api from 'monaco-editor/editor/editor.api';
import 'monaco-editor/features/register.all';
import 'monaco-editor/languages/definitions/javascript/register';
import EditorWorker from 'monaco-editor/editor/editor.worker?worker';
import * as typescript from 'monaco-editor/languages/features/typescript/register';
import TypeScriptWorker from 'monaco-editor/languages/features/typescript/ts.worker?worker';

const monaco = { editor: api.editor, Uri: api.Uri, typescript };
export type Monaco = typeof monaco;

Object.assign(window, {
  MonacoEnvironment: {
    getWorker: (_id: string, label: string) =>
      label === 'javascript' ? new TypeScriptWorker() : new EditorWorker(),
  },
  monaco,
});
