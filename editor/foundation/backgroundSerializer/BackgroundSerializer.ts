/*
 * Turns a project into JSON or a JavaScript object while the page stays usable. A request is
 * packed into bytes on the page, given a number and sent to one worker, which is started on first
 * use and kept. Its promise waits in a map until a reply with the same number settles it, so
 * replies may come in any order. If the worker itself fails, all waiting requests are rejected,
 * and the next one starts a new worker.
 */
import type { Project } from '@core/library';
import { getAppVersionWithHash } from '../version';
import type { SerializationReply, SerializationRequest } from './messages';

interface PendingRequest {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

/** What is needed of a worker. */
export interface SerializerWorker {
  postMessage(request: SerializationRequest, transfer: Transferable[]): void;
  terminate(): void;
  onmessage: ((event: MessageEvent<SerializationReply>) => void) | null;
  onerror: ((event: ErrorEvent) => void) | null;
}

const prefix = '[BackgroundSerializer]';

/**
 * Writes projects as JSON in a worker. The page only packs the project into bytes, which is fast; a large one would
 * block it for seconds otherwise.
 */
export class BackgroundSerializer {
  private worker: SerializerWorker | null = null;
  private lastRequestId = 0;
  private readonly pending = new Map<number, PendingRequest>();

  constructor(private readonly startWorker: () => SerializerWorker) {}

  serialize(project: Project, type: SerializationRequest['type']): Promise<unknown> {
    return new Promise((resolve, reject) => {
      // Comes before the request is registered: if it throws, the promise rejects and nothing
      // stays behind in `pending`.
      const binary = takeSnapshot(project);
      const requestId = ++this.lastRequestId;
      this.pending.set(requestId, { resolve, reject });
      const request = { type, binary, requestId, versionWithHash: getAppVersionWithHash() };
      // The buffer is transferred, not copied, so `binary` can't be read on the page after this.
      this.getWorker().postMessage(request, [binary.buffer]);
    });
  }

  private getWorker(): SerializerWorker {
    if (this.worker) return this.worker;
    const worker = this.startWorker();
    worker.onmessage = ({ data }) => this.settle(data);
    worker.onerror = (event) => this.giveUp(event);
    this.worker = worker;
    return worker;
  }

  private settle(reply: SerializationReply): void {
    const request = this.pending.get(reply.requestId);
    if (!request) {
      console.warn(`${prefix} Received message for unknown request ID #${reply.requestId}.`);
      return;
    }
    this.pending.delete(reply.requestId);
    if (reply.type === 'DONE') request.resolve(reply.result);
    else request.reject(new Error(reply.message || 'Unknown error'));
  }

  /** The worker itself failed: nobody will answer, and a save must not wait for ever. */
  private giveUp(event: ErrorEvent): void {
    console.error(`${prefix} Worker sent an error.`, event);
    for (const { reject } of this.pending.values())
      reject(new Error(event.message || 'The background serializer stopped working.'));
    this.pending.clear();
    this.worker?.terminate();
    this.worker = null;
  }
}

/** The project as bytes that no longer belong to the page's core library. */
function takeSnapshot(project: Project): Uint8Array<ArrayBuffer> {
  const start = performance.now();
  const element = new vn.SerializerElement();
  project.serializeTo(element);
  const serialized = performance.now();
  const address = vn.BinarySerializer.createBinarySnapshot(element);
  const size = vn.BinarySerializer.getLastBinarySnapshotSize();
  element.delete();
  // Address 0 stands for no snapshot, so there is nothing to free in this case.
  if (address === 0) throw new Error('Failed to create binary snapshot.');
  // `slice` copies the bytes out of the library's memory. They outlive the freeing below, and have
  // a buffer of their own that can be transferred; that of a mere view would be the library's
  // whole memory.
  const bytes = vn.HEAPU8.slice(address, address + size);
  vn.BinarySerializer.freeBinarySnapshot(address);
  const end = performance.now();
  console.info(
    `${prefix} Spent ${(end - start).toFixed(0)} ms on the page: ${(serialized - start).toFixed(0)} ms for the element, ${(end - serialized).toFixed(0)} ms for the snapshot.`,
  );
  return bytes;
}

/**
 * One instance for the whole page, so both functions below share its worker. Creating it starts
 * none yet.
 */
const serializer = new BackgroundSerializer(
  () => new Worker(new URL('./backgroundSerializer.worker.ts', import.meta.url), { type: 'module' }),
);

export const serializeToJSONInBackground = async (project: Project): Promise<string> =>
  String(await serializer.serialize(project, 'SERIALIZE_TO_JSON'));

export const serializeToJSObjectInBackground = (project: Project): Promise<unknown> =>
  serializer.serialize(project, 'SERIALIZE_TO_JS_OBJECT');
