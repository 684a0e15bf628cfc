import type { CoreLibrary } from '@core/initialize';
import type { SerializationReply, SerializationRequest } from './messages';

const log = (text: string): void => console.info(`[BackgroundSerializerWorker] ${text}`);

/** Writes the snapshot of a request as JSON. Requests of a type unknown here get no reply. */
export async function answerRequest(
  { type, binary, requestId }: SerializationRequest,
  library: () => Promise<CoreLibrary>,
): Promise<SerializationReply | null> {
  const start = performance.now();
  log(`Received request #${requestId} of type ${type}.`);
  if (type !== 'SERIALIZE_TO_JSON' && type !== 'SERIALIZE_TO_JS_OBJECT') return null;
  try {
    const json = writeSnapshotAsJson(await library(), new Uint8Array(binary));
    const result: unknown = type === 'SERIALIZE_TO_JSON' ? json : JSON.parse(json);
    const duration = performance.now() - start;
    log(`Request #${requestId} done in ${duration.toFixed(0)} ms.`);
    return { type: 'DONE', requestId, result, duration };
  } catch (error) {
    return { type: 'ERROR', requestId, message: error instanceof Error ? error.message : String(error) };
  }
}

function writeSnapshotAsJson(library: CoreLibrary, snapshot: Uint8Array): string {
  const address = library._malloc(snapshot.length);
  library.HEAPU8.set(snapshot, address);
  const element = library.BinarySerializer.deserializeBinarySnapshot(address, snapshot.length);
  library._free(address);
  if (!element || library.getPointer(element) === 0)
    throw new Error('Failed to deserialize binary snapshot.');
  try {
    return library.Serializer.toJSON(element);
  } finally {
    element.delete();
  }
}
