import { reportError } from '@runtime/engine';
import { blockIds, blockTypes, chunkSize, lightRange } from './blocks';
import type { Section } from './Edits';
import { makeTerrain, type TerrainSettings } from './makeTerrain';
import { type ChunkMesh, type MeshRules, meshChunk } from './meshChunk';

export interface ChunkJob {
  x: number;
  y: number;
  settings: TerrainSettings;
  /** The edits in and around the chunk. */
  sections: Section[];
}
export interface BuiltChunk extends ChunkMesh {
  /** The duration of meshing alone. */
  milliseconds: number;
}

const rules = { types: blockTypes, ids: blockIds, lamp: blockIds.lamp, chunkSize, lightRange };

/** Workers run the source text of this function: it must not refer to anything outside of it. */
function runJob(
  job: ChunkJob,
  given: MeshRules & { ids: typeof blockIds },
  make: typeof makeTerrain,
  mesh: typeof meshChunk,
): BuiltChunk {
  const { height, waterLevel } = job.settings;
  const size = given.chunkSize + 2 * given.lightRange;
  const left = job.x * given.chunkSize - given.lightRange;
  const top = job.y * given.chunkSize - given.lightRange;
  const blocks = make(job.settings, given.ids)(left, top, size);
  for (const { at, cells } of job.sections)
    cells.forEach((value, index) => {
      if (value === 0) return;
      const x = at[0] * 16 + ((index >> 4) & 15) - left;
      const y = at[1] * 16 + (index >> 8) - top;
      const z = at[2] * 16 + (index & 15) + waterLevel;
      if (x >= 0 && y >= 0 && z > 0 && x < size && y < size && z < height)
        blocks[(y * size + x) * (height + 1) + z] = value - 1;
    });
  const start = performance.now();
  return { ...mesh(blocks, height, given), milliseconds: performance.now() - start };
}
export const buildChunk = (job: ChunkJob): BuiltChunk => runJob(job, rules, makeTerrain, meshChunk);

/** Transfers one buffer to the worker, instead of cloning dozens of small ones. */
function packJob(job: ChunkJob): [ChunkJob, Transferable[]] {
  const all = new Uint8Array(job.sections.reduce((sum, { cells }) => sum + cells.length, 0));
  const sections = job.sections.map(({ at, cells }, index) => {
    all.set(cells, index * cells.length);
    return { at, cells: all.subarray(index * cells.length, (index + 1) * cells.length) };
  });
  return [{ ...job, sections }, [all.buffer]];
}

let workerUrl = '';
/** From a blob, because a game that is opened as a file can't start a worker from another file. */
function startWorker(): Worker {
  const source = `
    const given = [${JSON.stringify(rules)}, ${makeTerrain}, ${meshChunk}];
    const run = ${runJob};
    onmessage = ({ data }) => {
      const built = run(data, ...given);
      postMessage(built, [built.ground, built.water].flatMap(Object.values).map(({ buffer }) => buffer));
    };`;
  workerUrl ||= URL.createObjectURL(new Blob([source], { type: 'text/javascript' }));
  return new Worker(workerUrl);
}

/** Builds one chunk at a time in a worker, or between frames where the page's host forbids workers. */
export class ChunkBuilder {
  private worker: Worker | null = null;
  private running: { job: ChunkJob; onBuilt(chunk: BuiltChunk): void } | null = null;

  constructor() {
    try {
      this.worker = startWorker();
      this.worker.onmessage = ({ data }) => this.finish(data);
      this.worker.onerror = (event) => this.giveUpWorker(event.message);
    } catch (error) {
      this.giveUpWorker(error);
    }
  }
  private giveUpWorker(error: unknown): void {
    reportError('The voxel world is built without background threads, which is slower.', error);
    this.worker?.terminate();
    this.worker = null;
    if (this.running) this.buildInPage();
  }

  isBusy(): boolean {
    return this.running !== null;
  }
  build(job: ChunkJob, onBuilt: (chunk: BuiltChunk) => void): void {
    this.running = { job, onBuilt };
    if (this.worker) this.worker.postMessage(...packJob(job));
    else this.buildInPage();
  }
  private buildInPage(): void {
    setTimeout(() => this.running && this.finish(buildChunk(this.running.job)));
  }
  private finish(chunk: BuiltChunk): void {
    const { running } = this;
    this.running = null;
    running?.onBuilt(chunk);
  }
}
