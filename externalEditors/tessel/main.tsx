/*
 * Starts the pixel editor inside the page that embeds it. One DocumentStore lives as long as the
 * page, and the controller handed to announceEditor opens and reads drawings through it. Nothing
 * is rendered before the first call of open.
 */
import '../shared/look.css';
import './tesselEditor.css';
import { createRoot } from 'react-dom/client';
import { DocumentStore } from '../shared/DocumentStore';
import { announceEditor, type EmbeddedEditor } from '../shared/editorReady';
import { createDocument, type PixelDocument } from './PixelDocument';
import { type DrawingOptions, TesselEditor } from './TesselEditor';

/** The API for the page that embeds the editor. */
export interface TesselController extends EmbeddedEditor {
  /** Shows a drawing, and clears the history. */
  open(document: PixelDocument, options: DrawingOptions): void;
  getDocument(): PixelDocument;
}

/** Keeps about 250 MB of undo history. */
const getHistoryLength = ({ width, height }: PixelDocument): number =>
  Math.max(5, Math.min(200, Math.floor(32_000_000 / (width * height))));

/**
 * By size alone, 64 × 64 pixels would allow 7812 steps, so the limit of 200 applies.
 */
const store = new DocumentStore(createDocument('New Animation', 64, 64), getHistoryLength);
const root = createRoot(document.querySelector('#root')!);
let openedDocuments = 0;

const controller: TesselController = {
  hasChanges: store.hasChanges,
  open: (document, options) => {
    store.open(document);
    // The new key makes React mount a fresh editor, so component state from the former drawing is
    // dropped.
    root.render(<TesselEditor key={openedDocuments++} store={store} {...options} />);
  },
  getDocument: store.get,
};
announceEditor('tessel', controller);
