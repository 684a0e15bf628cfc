import type { Project } from '@core/library';
import { inSerializationMode, type SerializationOptions } from './serialization';

/** In milliseconds: how long the page may be busy at once. It has 16 for each picture that it draws. */
const longestSlice = 6;

/** Lets the page draw and answer. A timer would take longer, and in hidden windows a second. */
const letPageGoOn = (): Promise<void> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });

function* writeBytes(project: Project): Generator<undefined, Uint8Array<ArrayBuffer>> {
  const texts = yield* vn.writeProjectInSteps(project);
  const encoder = new TextEncoder();
  const pieces: Uint8Array[] = [];
  let length = 0;
  for (const text of texts) {
    const piece = encoder.encode(text);
    length += piece.length;
    pieces.push(piece);
    yield;
  }
  const bytes = new Uint8Array(length);
  let position = 0;
  for (const piece of pieces) {
    bytes.set(piece, position);
    position += piece.length;
    yield;
  }
  return bytes;
}

/**
 * A project as the bytes of its JSON text. A large one takes a while, in which people go on working and notice
 * nothing. It is given as it was at one moment of that time.
 */
export async function serializeInSlices(
  project: Project,
  { canonicalEventSerialization = false }: SerializationOptions = {},
): Promise<Uint8Array<ArrayBuffer>> {
  const steps = writeBytes(project);
  for (;;) {
    const end = performance.now() + longestSlice;
    do {
      const { done, value } = inSerializationMode(canonicalEventSerialization, () => steps.next());
      if (done) return value;
    } while (performance.now() < end);
    await letPageGoOn();
  }
}
