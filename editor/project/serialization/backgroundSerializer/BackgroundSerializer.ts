import type { Project } from '@core/library';
import { getAppVersionWithHash } from '@foundation/version';
import { serializeInSlices } from '../serializeInSlices';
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

/** Serializes projects to JSON in a worker. The page only packs the project into bytes, in time slices. */
export class BackgroundSerializer {
  private worker: SerializerWorker | null = null;
  private lastRequestId = 0;
  private readonly pending = new Map<number, PendingRequest>();

  constructor(private readonly startWorker: () => SerializerWorker) {}

  async serialize(project: Project, type: SerializationRequest['type']): Promise<unknown> {
    const start = performance.now();
    // A snapshot, as the core library of the worker takes it, is the project's JSON in bytes.
    const binary = await serializeInSlices(project);
    logTime('The snapshot was ready', start);
    const sent = performance.now();
    const result = await new Promise((resolve, reject) => {
      const requestId = ++this.lastRequestId;
      this.pending.set(requestId, { resolve, reject });
      const request = { type, binary, requestId, versionWithHash: getAppVersionWithHash() };
      this.getWorker().postMessage(request, [binary.buffer]);
    });
    logTime('The worker answered', sent);
    return result;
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

  /** The worker crashed: no response will come, and a save must not wait forever. */
  private giveUp(event: ErrorEvent): void {
    console.error(`${prefix} Worker sent an error.`, event);
    for (const { reject } of this.pending.values())
      reject(new Error(event.message || 'The background serializer stopped working.'));
    this.pending.clear();
    this.worker?.terminate();
    this.worker = null;
  }
}

const logTime = (what: string, start: number): void =>
  console.info(`${prefix} ${what} after ${(performance.now() - start).toFixed(0)} ms.`);

const serializer = new BackgroundSerializer(
  () => new Worker(new URL('./backgroundSerializer.worker.ts', import.meta.url), { type: 'module' }),
);

export const serializeToJSONInBackground = async (project: Project): Promise<string> =>
  String(await serializer.serialize(project, 'SERIALIZE_TO_JSON'));
