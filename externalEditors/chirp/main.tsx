import '../shared/look.css';
import './chirpEditor.css';
import { createRoot } from 'react-dom/client';
import { DocumentStore } from '../shared/DocumentStore';
import { announceEditor, type EmbeddedEditor } from '../shared/editorReady';
import { ChirpEditor } from './ChirpEditor';
import { encodeWave } from './encodeWave';
import { type Preset, presets } from './presets';
import { createSound, parseSound, serializeSound } from './Sound';
import { sampleRate, synthesize } from './synthesize';

/** The API for the page that embeds the generator. */
export interface ChirpController extends EmbeddedEditor {
  readonly presets: readonly Preset[];
  applyPreset(preset: Preset): void;
  /** Loads a sound that `serialize` returned; throws if the string is invalid. */
  parse(text: string): void;
  serialize(): string;
  /** The sound as a WAV file. */
  synthesize(): Uint8Array<ArrayBuffer>;
}

const store = new DocumentStore(createSound());
createRoot(document.querySelector('#root')!).render(<ChirpEditor store={store} />);

const controller: ChirpController = {
  hasChanges: store.hasChanges,
  presets,
  applyPreset: (preset) => store.open(preset.create()),
  parse: (text) => store.open(parseSound(text)),
  serialize: () => serializeSound(store.get()),
  synthesize: () => encodeWave(synthesize(store.get()), sampleRate),
};
announceEditor('chirp', controller);
