/*
 * Decides which chunks exist around the followed point and when they are built. Calls of follow
 * move the view and hand the nearest outdated chunks to idle builders; finished chunks go to the
 * display, and edits of the grid mark chunks for another round. The builders are shared, so a
 * finished job lets all streams look for work, not just its own.
 */
import { type Box, chunkSize, lightRange } from './blocks';
import { type BuiltChunk, ChunkBuilder } from './ChunkBuilder';
import type { Section } from './Edits';
import type { VoxelGrid } from './VoxelGrid';

export interface Chunk {
  readonly x: number;
  readonly y: number;
  /** It has a mesh of the current terrain, perhaps without the latest edits. */
  isBuilt: boolean;
  /**
   * Cleared when a job starts, not when it ends: an edit made meanwhile sets it again, and the
   * chunk is built once more.
   */
  isOutdated: boolean;
  /**
   * Keeps a chunk from having two jobs at once, whose results could arrive in the wrong order.
   */
  isBuilding: boolean;
}
export interface ChunkDisplay {
  /** Replaces what the chunk showed before. */
  show(chunk: Chunk, built: BuiltChunk): void;
  /**
   * Also called for chunks that were never shown.
   */
  remove(chunk: Chunk): void;
}

/** All worlds of a game share the workers, which outlive scenes. */
const builders: ChunkBuilder[] = [];
const streams = new Set<ChunkStream>();

/** Keeps the chunks around a point built, the nearest first. */
export class ChunkStream {
  private readonly chunks = new Map<string, Chunk>();
  /**
   * Zero until the first follow, so a job finished for another stream starts nothing here.
   */
  private workerCount = 0;
  private view = { x: 0, y: 0, radius: 0 };
  private meshing = { count: 0, milliseconds: 0 };

  constructor(
    private readonly grid: VoxelGrid,
    private readonly display: ChunkDisplay,
  ) {
    grid.listeners.add(this.onChanged);
    streams.add(this);
  }

  /** Only marks chunks: the many edits of one frame share a job. */
  private readonly onChanged = (box: Box | null): void => {
    // Light carries an edit's effect into neighbouring chunks. If lightRange were 15, an edit at
    // 20 would span 5 to 35 and touch chunks 0 to 2. The shift rounds down for negative blocks
    // too, but matches chunks only while chunkSize is 16.
    const isNear = (chunk: number, min: number, max: number) =>
      chunk >= (min - lightRange) >> 4 && chunk <= (max + lightRange) >> 4;
    for (const chunk of this.chunks.values()) {
      // The old mesh stays visible until its replacement arrives, but isReady no longer accepts
      // it.
      if (!box) chunk.isBuilt = false;
      if (!box || (isNear(chunk.x, box.min[0], box.max[0]) && isNear(chunk.y, box.min[1], box.max[1])))
        chunk.isOutdated = true;
    }
  };

  /** The point is in blocks, the radius in chunks. */
  follow(blockX: number, blockY: number, radius: number, workerCount: number): void {
    this.workerCount = workerCount;
    while (builders.length < workerCount) builders.push(new ChunkBuilder());
    const [x, y] = [Math.floor(blockX / chunkSize), Math.floor(blockY / chunkSize)];
    const { view } = this;
    const hasMoved = x !== view.x || y !== view.y || radius !== view.radius;
    // Far-off, infinite or NaN positions leave the view where it was; the limit keeps block
    // numbers within the 32 bits that shifts work on.
    if (hasMoved && Math.hypot(blockX, blockY) < 2 ** 30) this.moveTo({ x, y, radius });
    this.startJobs();
  }
  private moveTo(view: typeof this.view): void {
    // Must be set first, as getDistance measures from it.
    this.view = view;
    // Chunks are kept a little longer, or walking along a border would build them over and over.
    for (const [key, chunk] of this.chunks) {
      if (this.getDistance(chunk) <= view.radius + 2) continue;
      this.chunks.delete(key);
      this.display.remove(chunk);
    }
    for (let y = view.y - view.radius; y <= view.y + view.radius; y++)
      for (let x = view.x - view.radius; x <= view.x + view.radius; x++) {
        const chunk = { x, y, isBuilt: false, isOutdated: true, isBuilding: false };
        // Rounds off the corners of the square. With radius 4, the offset (4, 3) at distance 5 is
        // added and (4, 4) at 5.66 is not, while existing chunks stay up to 6.
        if (this.getDistance(chunk) <= view.radius + 1 && !this.chunks.has(`${x} ${y}`))
          this.chunks.set(`${x} ${y}`, chunk);
      }
  }
  private getDistance({ x, y }: Chunk): number {
    return Math.hypot(x - this.view.x, y - this.view.y);
  }

  private startJobs(): void {
    for (const builder of builders.slice(0, this.workerCount)) {
      if (builder.isBusy()) continue;
      const chunk = this.findNext();
      if (!chunk) return;
      // Remembered to recognize, when the job ends, whether the terrain has been replaced in the
      // meantime.
      const { settings } = this.grid;
      chunk.isOutdated = false;
      chunk.isBuilding = true;
      builder.build({ x: chunk.x, y: chunk.y, settings, sections: this.getEditsAround(chunk) }, (built) => {
        chunk.isBuilding = false;
        this.meshing.count++;
        this.meshing.milliseconds += built.milliseconds;
        // Comparing the object and not just the key also rejects a chunk that was dropped and
        // created anew at the same place during the job.
        if (settings === this.grid.settings && this.chunks.get(`${chunk.x} ${chunk.y}`) === chunk) {
          chunk.isBuilt = true;
          this.display.show(chunk, built);
        }
        // The builder is already free here, as it clears its job before calling back.
        for (const stream of streams) stream.startJobs();
      });
    }
  }
  /**
   * Chunks at equal distance are taken in the order they were added.
   */
  private findNext(): Chunk | null {
    let nearest: Chunk | null = null;
    for (const chunk of this.chunks.values())
      if (
        chunk.isOutdated &&
        !chunk.isBuilding &&
        (!nearest || this.getDistance(chunk) < this.getDistance(nearest))
      )
        nearest = chunk;
    return nearest;
  }
  private getEditsAround(chunk: Chunk): Section[] {
    const { grid } = this;
    const sections: (Section | undefined)[] = [];
    // Sections are 16 blocks high: a floor of -20 and a ceiling of 40 give layers -2 to 2. The
    // ring of neighbours suffices as long as lightRange doesn't exceed a chunk.
    for (let z = grid.getFloor() >> 4; z <= grid.getCeiling() >> 4; z++)
      for (const y of [-1, 0, 1])
        for (const x of [-1, 0, 1]) sections.push(grid.edits.getSection(chunk.x + x, chunk.y + y, z));
    return sections.filter((section) => section !== undefined);
  }

  /** The chunk of the point and those that touch it. */
  isReady(): boolean {
    // Without the size check, a stream with no chunks would count as ready. The limit of 1.5
    // includes diagonal neighbours at 1.41 and excludes chunks at 2.
    return (
      this.chunks.size > 0 &&
      [...this.chunks.values()].every((chunk) => chunk.isBuilt || this.getDistance(chunk) > 1.5)
    );
  }
  countPending(): number {
    return [...this.chunks.values()].filter(({ isOutdated, isBuilding }) => isOutdated || isBuilding).length;
  }
  getAverageMeshTime(): number {
    // Gives 0 before the first job ends. Discarded results count as well.
    return this.meshing.milliseconds / Math.max(1, this.meshing.count);
  }

  /**
   * The shared builders keep running. A job still under way finds its chunk gone from the map, so
   * its result isn't shown.
   */
  dispose(): void {
    this.grid.listeners.delete(this.onChanged);
    streams.delete(this);
    for (const chunk of this.chunks.values()) this.display.remove(chunk);
    this.chunks.clear();
  }
}
