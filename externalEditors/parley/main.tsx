import '../shared/look.css';
import './parleyEditor.css';
import { createRoot } from 'react-dom/client';
import { DocumentStore } from '../shared/DocumentStore';
import { announceEditor, type EmbeddedEditor } from '../shared/editorReady';
import { emptyDialogue, formatDialogue, parseDialogue } from './Dialogue';
import { ParleyEditor, type ToolbarButton } from './ParleyEditor';

/** The API for the page that embeds the editor. */
export interface ParleyController extends EmbeddedEditor {
  /** Shows a dialogue from a JSON string; throws when it holds none. */
  loadData(text: string): void;
  getSaveData(): string;
  addToolbarButton(button: ToolbarButton): void;
}

const store = new DocumentStore(emptyDialogue);
const root = createRoot(document.querySelector('#root')!);
let toolbarButtons: readonly ToolbarButton[] = [];
let openedDialogues = 0;
const render = (): void =>
  root.render(<ParleyEditor key={openedDialogues} store={store} toolbarButtons={toolbarButtons} />);
render();

const controller: ParleyController = {
  hasChanges: store.hasChanges,
  loadData: (text) => {
    store.open(parseDialogue(text));
    openedDialogues++;
    render();
  },
  getSaveData: () => formatDialogue(store.get()),
  addToolbarButton: (button) => {
    toolbarButtons = [...toolbarButtons, button];
    render();
  },
};
announceEditor('parley', controller);
