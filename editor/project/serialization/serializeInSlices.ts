import type { Project } from '@core/library';
import { makePauses } from '@foundation/async/timeSlices';
import { encodeInSteps } from '@foundation/text/encodeInSteps';
import { inSerializationMode, type SerializationOptions } from './serialization';

function* writeBytes(project: Project): Generator<undefined, Uint8Array<ArrayBuffer>> {
  return yield* encodeInSteps(yield* vn.writeProjectInSteps(project));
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
