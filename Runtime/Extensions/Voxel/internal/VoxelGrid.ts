import { axes, type Box, blockIds, chunkSize, isPlant, isSolid, type Triple } from './blocks';
import { Edits } from './Edits';
import { makeTerrain, type Terrain, type TerrainSettings } from './makeTerrain';

/** Block coordinates are 32-bit integers. */
const edge = 2 ** 30;
const cachedChunks = 256;

/** Called with the blocks that changed, or with null when any may have. */
type ChangeListener = (box: Box | null) => void;

/**
 * The blocks of a world, in block coordinates. Chunks are generated when they are read, so rules never wait for the
 * renderer's workers and never depend on the camera.
 */
export class VoxelGrid {
  readonly listeners = new Set<ChangeListener>();
  edits = new Edits();
  private terrain: Terrain;
  private readonly generated = new Map<string, Uint8Array>();

  constructor(public settings: TerrainSettings) {
    this.terrain = makeTerrain(settings, blockIds);
  }

  reset(settings: TerrainSettings, edits: Edits): void {
    this.settings = settings;
    this.edits = edits;
    this.terrain = makeTerrain(settings, blockIds);
    this.generated.clear();
    for (const listener of this.listeners) listener(null);
  }

  /** The Z of the unbreakable layer. */
  getFloor(): number {
    return -this.settings.waterLevel;
  }
  /** The Z of the highest layer. */
  getCeiling(): number {
    return this.getFloor() + this.settings.height - 1;
  }

  get(x: number, y: number, z: number): number {
    if (z <= this.getFloor()) return blockIds.basalt;
    if (!(z <= this.getCeiling() && Math.abs(x) < edge && Math.abs(y) < edge)) return blockIds.air;
    const edited = this.edits.get(x, y, z);
    if (edited >= 0) return edited;
    const column = (y & 15) * chunkSize + (x & 15);
    return this.getGenerated(x >> 4, y >> 4)[column * (this.settings.height + 1) + z - this.getFloor()]!;
  }
  isSolid(x: number, y: number, z: number): boolean {
    return isSolid(this.get(x, y, z));
  }
  /** From the floor up to a layer of air above the ceiling. Much faster than reading block by block. */
  getColumn(x: number, y: number): Uint8Array {
    const { height } = this.settings;
    if (!(Math.abs(x) < edge && Math.abs(y) < edge)) return new Uint8Array();
    const index = (y & 15) * chunkSize + (x & 15);
    const blocks = this.getGenerated(x >> 4, y >> 4).slice(index * (height + 1), (index + 1) * (height + 1));
    for (let z = this.getFloor() >> 4; z <= this.getCeiling() >> 4; z++) {
      const cells = this.edits.getSection(x >> 4, y >> 4, z)?.cells;
      for (let layer = 0; cells && layer < 16; layer++) {
        const [edited, at] = [cells[index * 16 + layer]!, z * 16 + layer - this.getFloor()];
        if (edited > 0 && at > 0 && at < height) blocks[at] = edited - 1;
      }
    }
    return blocks;
  }
  private getGenerated(x: number, y: number): Uint8Array {
    const { generated } = this;
    const key = `${x} ${y}`;
    let blocks = generated.get(key);
    if (!blocks) {
      if (generated.size >= cachedChunks) generated.delete(generated.keys().next().value!);
      blocks = this.terrain(x * chunkSize, y * chunkSize, chunkSize);
      generated.set(key, blocks);
    }
    return blocks;
  }

  /** The Z just above the highest solid block. */
  getGround(x: number, y: number): number {
    let z = this.getCeiling();
    while (!this.isSolid(x, y, z)) z--;
    return z + 1;
  }

  /** The part of a box that can be changed, if any. */
  clip(from: Triple, to: Triple): Box | null {
    const min: Triple = [1 - edge, 1 - edge, this.getFloor() + 1];
    const max: Triple = [edge - 1, edge - 1, this.getCeiling()];
    for (const axis of axes) {
      min[axis] = Math.max(min[axis], Math.floor(Math.min(from[axis], to[axis])));
      max[axis] = Math.min(max[axis], Math.floor(Math.max(from[axis], to[axis])));
    }
    return axes.every((axis) => min[axis] <= max[axis]) ? { min, max } : null;
  }
  /** `box` comes from `clip`. */
  fill(box: Box, id: number): void {
    this.edits.fill(box, id);
    for (const listener of this.listeners) listener(box);
  }
  /** Takes over the changes of one section, in section coordinates. */
  copySection(at: Triple, edits: Edits): void {
    const corner = at.map((each) => each * 16) as Triple;
    const box = this.clip(corner, corner.map((each) => each + 15) as Triple);
    if (!box) return;
    this.edits.copySection(at, edits);
    for (const listener of this.listeners) listener(box);
  }
  /** Removes the block, with a plant that stood on it. */
  dig([x, y, z]: Triple): void {
    if (z <= this.getFloor()) return;
    const box = this.clip([x, y, z], [x, y, isPlant(this.get(x, y, z + 1)) ? z + 1 : z]);
    if (box) this.fill(box, blockIds.air);
  }
}
