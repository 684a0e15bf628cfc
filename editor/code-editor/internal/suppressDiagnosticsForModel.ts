import type { editor, IDisposable } from 'monaco-editor/editor/editor.api';
import type { Monaco } from './monacoEntry';

/** Removes the model's markers whose message contains one of the texts, as soon as they are set. */
export function suppressDiagnosticsForModel(
  monaco: Monaco,
  model: editor.ITextModel,
  getTexts: () => readonly string[],
): IDisposable {
  return monaco.editor.onDidChangeMarkers(() => {
    const markers = monaco.editor.getModelMarkers({ owner: 'javascript', resource: model.uri });
    const kept = markers.filter(({ message }) => !getTexts().some((text) => message.includes(text)));
    if (kept.length < markers.length) monaco.editor.setModelMarkers(model, 'javascript', kept);
  });
}
