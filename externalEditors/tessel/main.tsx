import '../shared/look.css';
import './tesselEditor.css';
import { createRoot } from 'react-dom/client';
import { DocumentStore } from '../shared/DocumentStore';
import { announceEditor } from '../shared/editorReady';
import { createDocument, type PixelDocument } from './PixelDocument';
import { type DrawingOptions, TesselEditor } from './TesselEditor';

/** What the page around the editor can do with it. */
export interface TesselController {
  /** Shows a drawing; nothing leads back to the former one. */
  open(document: PixelDocument, options: DrawingOptions): void;
  getDocument(): PixelDocument;
}

/** Keeps about a quarter of a gigabyte of former pictures. */
const getHistoryLength = ({ width, height }: PixelDocument): number =>
  Math.max(5, Math.min(200, Math.floor(32_000_000 / (width * height))));

const store = new DocumentStore(createDocument('New Animation', 64, 64), getHistoryLength);
const root = createRoot(document.querySelector('#root')!);
let openedDocuments = 0;

const controller: TesselController = {
  open: (document, options) => {
    store.open(document);
    root.render(<TesselEditor key={openedDocuments++} store={store} {...options} />);
  },
  getDocument: store.get,
};
announceEditor('tessel', controller);
