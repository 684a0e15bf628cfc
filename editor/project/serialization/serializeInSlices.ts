import type { Project } from '@core/library';
import { makePauses } from '@foundation/async/timeSlices';
import { inSerializationMode, type SerializationOptions } from './serialization';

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
 * Serializes a project to JSON bytes in time slices, so that the user can keep working. The result is a consistent
 * snapshot from one moment of that time.
 */
export async function serializeInSlices(
  project: Project,
  { canonicalEventSerialization = false }: SerializationOptions = {},
): Promise<Uint8Array<ArrayBuffer>> {
  const steps = writeBytes(project);
  const pause = makePauses();
  for (;;) {
    const { done, value } = inSerializationMode(canonicalEventSerialization, () => steps.next());
    if (done) return value;
    await pause();
  }
}
