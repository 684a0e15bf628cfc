import '../../../../externalEditors/shared/look.css';
import './integrationPage.css';
import { type EmbeddedEditor, loadEditor } from '../../../../externalEditors/shared/editorReady';
import { ignoreStrayClicks } from '../../../../Runtime/pages/strayClicks';
import type { ExternalEditorInput, ExternalEditorOutput } from '../../../channels';
import { createExternalEditorHeader, type HeaderState } from './ExternalEditorHeader';
import {
  closeWindow,
  onMessageFromParentEditor,
  sendMessageToParentEditor,
  setTitle,
} from './parentInterface';

interface Integration<Editor> {
  /** The name of the editor's folder, its frame and its events. */
  key: string;
  /** Shows the input in the editor. True when it holds a resource that exists and can be overwritten. */
  open(editor: Editor, input: ExternalEditorInput, saveAndClose: () => void): boolean | Promise<boolean>;
  save(
    editor: Editor,
    input: ExternalEditorInput,
    header: HeaderState,
  ): Promise<Pick<ExternalEditorOutput, 'resources' | 'externalEditorData'>>;
}

/** The lifecycle of the page around an external editor, from loading to returning its result to the project. */
export async function runIntegrationPage<Editor extends EmbeddedEditor>({
  key,
  open,
  save,
}: Integration<Editor>): Promise<void> {
  ignoreStrayClicks(window);
  const title = document.title;
  const frame = document.querySelector<HTMLIFrameElement>(`#${key}-frame`)!;
  const editor = await loadEditor<Editor>(key, frame, `./${key}-editor/index.html`);

  onMessageFromParentEditor('open-external-editor-input', async (input) => {
    const saveAndClose = async (): Promise<void> => {
      try {
        const content = await save(editor, input, header.state);
        sendMessageToParentEditor('save-external-editor-output', {
          ...content,
          baseNameForNewResources: header.state.name,
        });
        window.onbeforeunload = null;
        closeWindow();
      } catch (error) {
        console.error('Unable to save:', error);
        alert(`This could not be saved. ${error instanceof Error ? error.message : ''}`);
      }
    };
    const isExisting = await open(editor, input, saveAndClose);
    // Only now: before, there is nothing that could be saved.
    const header = createExternalEditorHeader({
      parentElement: document.querySelector<HTMLElement>('#external-editor-header')!,
      name: input.name,
      onSaveChanges: saveAndClose,
      onCancelChanges: closeWindow,
    });
    if (isExisting) header.setOverwriteExistingResource({ isShared: input.isShared });
    // The browser would offer to save the page itself.
    for (const part of [window, frame.contentWindow!])
      part.addEventListener('keydown', (event) => {
        if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 's') return;
        event.preventDefault();
        void saveAndClose();
      });
    // The editor page removes it, too, where it closes this window.
    window.onbeforeunload = (event) => {
      if (editor.hasChanges()) event.preventDefault();
    };
    onMessageFromParentEditor('save-and-close', saveAndClose);
    setTitle(`${title} - ${input.name}`);
    frame.focus();
  });
  sendMessageToParentEditor('external-editor-ready');
}
