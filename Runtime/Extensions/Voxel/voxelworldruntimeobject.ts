import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import {
  type Changeable,
  clamp,
  evtTools,
  getChangedValues,
  getLocalStorage,
  getStorageKey,
  type InstanceContainer,
  type RuntimeObject,
  registerObject,
  reportError,
  type Saved,
  type Variable,
  wrap,
} from '@runtime/engine';
import type { ObjectLists } from '@runtime/tools/lists';
import { Vector3 } from 'three';
import { RuntimeObject3D } from '../3D/A_RuntimeObject3D';
import { is3D } from '../internal/objectKinds';
import { countChange, type HasPieces } from '../internal/pieces';
import type { Physics3DRuntimeBehavior, SurfaceOwner } from '../Physics3DBehavior/Physics3DRuntimeBehavior';
import { type Aim, findAim, getCameraRay } from './internal/aim';
import { BlockTerrain } from './internal/BlockTerrain';
import { axes, type BlockName, type Box, blockNames, type Triple } from './internal/blocks';
import { isTouching, overlapsBlock } from './internal/collisions';
import type { TerrainSettings } from './internal/makeTerrain';
import { PhysicsSurfaces } from './internal/PhysicsSurfaces';
import { getDefaultSize, readContent, type WorldContent, worldType } from './internal/properties';
import { listKeys, packSection, readKey, VoxelEdits, VoxelGrid } from './voxelcore';
import type { VoxelWorldRuntimeObjectRenderer } from './voxelworldruntimeobject-renderer';

const largestFill = 32768;
const longestReach = 256;
const longestView = 32;
/** Each takes 4 kB, however little of it another player has sent. */
const mostSharedSections = 16_000;

const withSize = (data: ObjectData): ObjectData => {
  const content = readContent(data['content']);
  return { ...data, content: { ...content, ...getDefaultSize(content) } };
};

function getTerrainSettings({
  seed,
  terrainStyle,
  treeDensity,
  caves,
  plants,
  worldHeight,
}: WorldContent): TerrainSettings {
  const height = clamp(Math.round(worldHeight), 32, 256);
  const waterLevel = Math.round((height * 3) / 8);
  return { seed, terrainStyle, treeDensity: clamp(treeDensity, 0, 1), caves, plants, height, waterLevel };
}

function findBlockId(name: string): number | null {
  const id = blockNames.indexOf(name.trim().toLowerCase() as BlockName);
  if (id < 0) reportError(`There is no block type "${name}".`);
  return id < 0 ? null : id;
}

const findPhysics = (object: RuntimeObject) =>
  object.findBehavior<Physics3DRuntimeBehavior>('Physics3D::Physics3DBehavior');

const everywhere: Box = { min: [-Infinity, -Infinity, -Infinity], max: [Infinity, Infinity, Infinity] };
const unite = (first: Box, second: Box): Box => ({
  min: axes.map((axis) => Math.min(first.min[axis], second.min[axis])) as Triple,
  max: axes.map((axis) => Math.max(first.max[axis], second.max[axis])) as Triple,
});

/** Browsers may refuse the storage, or find it full. */
function withStorage<Result>(name: string, use: (key: string) => Result): Result | null {
  try {
    return use(getStorageKey(`voxel-world/${name}`));
  } catch (error) {
    reportError(`The save "${name}" of the voxel world can't be read or written.`, error);
    return null;
  }
}

const changeableContent = [
  'seed',
  'viewDistance',
  'aimDistance',
  'timeOfDay',
  'dayLength',
  'showOutline',
] as const;
type ChangeableContent = Pick<WorldContent, (typeof changeableContent)[number]>;

/** An endless world of blocks. Its own box is one chunk wide and lies under the water level; it never turns. */
export class VoxelWorldRuntimeObject extends RuntimeObject3D implements Saved, SurfaceOwner, HasPieces {
  static readonly notSaved: readonly string[] = ['pieceChanges', 'newBlocks', 'knownBodies'];
  static readonly changeable: Changeable = { content: changeableContent };

  declare renderer: VoxelWorldRuntimeObjectRenderer | null;
  /** The properties, with what events changed. */
  content: Readonly<WorldContent> & ChangeableContent;
  /** In seconds. */
  age = 0;
  readonly grid: VoxelGrid;
  readonly terrain = new BlockTerrain(this);
  private readonly surfaces: PhysicsSurfaces;
  /** By the key of the section. */
  readonly pieceChanges = new Map<string, number>();
  /** A box around those that changed since the last frame. */
  private newBlocks: Box | null = null;
  private readonly knownBodies = new WeakSet<RuntimeObject3D>();

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, withSize(data), instance && { ...instance, angle: 0, rotationX: 0, rotationY: 0 });
    this.content = readContent(data['content']);
    this.grid = new VoxelGrid(getTerrainSettings(this.content));
    this.surfaces = new PhysicsSurfaces(this.grid);
    this.grid.listeners.add((box) => {
      this.countPieces(box);
      this.newBlocks = box ? unite(this.newBlocks ?? box, box) : everywhere;
    });
  }

  override updateFrom(data: ObjectData): void {
    Object.assign(
      this.content,
      getChangedValues(readContent(this.data['content']), readContent(data['content'])),
    );
    super.updateFrom(withSize(data));
    if (JSON.stringify(getTerrainSettings(this.content)) !== JSON.stringify(this.grid.settings))
      this.rebuild(this.grid.edits);
  }
  getSaveState(): unknown {
    return this.grid.edits.pack();
  }
  onRestored(packed: unknown): void {
    this.content = readContent(this.content);
    this.rebuild(VoxelEdits.unpack(packed) ?? new VoxelEdits());
  }

  // --- Online games

  /** Another player may have changed the seed. */
  override showAgain(): void {
    super.showAgain();
    const { settings, edits } = this.grid;
    const { seed } = this.content;
    if (Number.isFinite(seed) && seed !== settings.seed) this.grid.reset({ ...settings, seed }, edits);
  }
  private countPieces(box: Box | null): void {
    const { pieceChanges, grid } = this;
    const keys = box ? listKeys(box) : new Set([...pieceChanges.keys(), ...grid.edits.getKeys()]);
    for (const key of keys) countChange(pieceChanges, key);
  }
  readPiece(key: string): unknown {
    const section = this.grid.edits.getSection(...readKey(key));
    return section ? packSection(section) : null;
  }
  writePiece(key: string, value: unknown): void {
    const { pieceChanges } = this;
    if (pieceChanges.size >= mostSharedSections && !pieceChanges.has(key)) return;
    const edits = VoxelEdits.unpack(value === null ? [] : [value]);
    if (edits && JSON.stringify(value) !== JSON.stringify(this.readPiece(key)))
      this.grid.copySection(readKey(key), edits);
  }

  protected override update(): void {
    const elapsedTime = this.getElapsedTime();
    const { dayLength, timeOfDay } = this.content;
    this.age += elapsedTime / 1000;
    this.liftBuriedBodies();
    if (dayLength > 0) this.setTimeOfDay(timeOfDay + (24 * elapsedTime) / (dayLength * 60_000));
  }
  protected override doStepPostEvents(): void {
    this.renderer?.followCamera();
  }

  override getOriginZ(): number {
    return this.getDepth();
  }
  override setAngle(): void {}
  override setRotationX(): void {}
  override setRotationY(): void {}

  // --- Coordinates

  getBlockSize(): number {
    return getDefaultSize(this.content).depth;
  }
  toBlocks(x: number, y: number, z: number): Triple {
    const size = this.getBlockSize();
    return [(x - this.x) / size, (y - this.y) / size, (z - this.getZ()) / size];
  }
  /** The position of a block's corner belongs to that block, whatever the rounding errors. */
  private toBlock(pixels: number): number {
    return Math.floor(pixels / this.getBlockSize() + 1e-9);
  }
  toBlockX(x: number): number {
    return this.toBlock(x - this.x);
  }
  toBlockY(y: number): number {
    return this.toBlock(y - this.y);
  }
  toBlockZ(z: number): number {
    return this.toBlock(z - this.getZ());
  }
  toSceneX(x: number): number {
    return this.x + x * this.getBlockSize();
  }
  toSceneY(y: number): number {
    return this.y + y * this.getBlockSize();
  }
  toSceneZ(z: number): number {
    return this.getZ() + z * this.getBlockSize();
  }
  getCameraInBlocks(): Triple {
    const layer = this.getRuntimeLayer();
    return this.toBlocks(layer.getCameraX(), layer.getCameraY(), layer.getCameraZ());
  }
  /** Without the object's rotation: a player who turns doesn't get stuck. */
  getBoxOf(object: RuntimeObject3D): Box {
    const [x, y, z] = [object.x - object.getOriginX(), object.y - object.getOriginY(), object.getDrawableZ()];
    return {
      min: this.toBlocks(x, y, z),
      max: this.toBlocks(x + object.getWidth(), y + object.getHeight(), z + object.getDepth()),
    };
  }

  // --- Blocks

  getBlockAt(x: number, y: number, z: number): string {
    return blockNames[this.grid.get(Math.floor(x), Math.floor(y), Math.floor(z))]!;
  }
  isBlockOfType(x: number, y: number, z: number, name: string): boolean {
    return this.grid.get(Math.floor(x), Math.floor(y), Math.floor(z)) === findBlockId(name);
  }
  getGroundZ(x: number, y: number): number {
    return this.toSceneZ(this.grid.getGround(this.toBlockX(x), this.toBlockY(y)));
  }
  setBlock(x: number, y: number, z: number, name: string): void {
    this.fillBlocks(x, y, z, x, y, z, name);
  }
  fillBlocks(x1: number, y1: number, z1: number, x2: number, y2: number, z2: number, name: string): void {
    const id = findBlockId(name);
    const box = this.grid.clip([x1, y1, z1], [x2, y2, z2]);
    if (id === null || !box) return;
    const count = axes.reduce<number>((product, axis) => product * (box.max[axis] - box.min[axis] + 1), 1);
    if (count > largestFill) reportError(`A box of more than ${largestFill} blocks can't be filled at once.`);
    else this.grid.fill(box, id);
  }

  // --- Aim

  findAim(): Aim | null {
    const { origin, direction } = getCameraRay(this.getRuntimeLayer(), this.content.aimMode === 'cursor');
    return findAim(this.grid, this.toBlocks(...origin), direction, this.getAimDistance());
  }
  breakAimedBlock(): void {
    const aim = this.findAim();
    if (aim) this.grid.dig(aim.block);
  }
  placeAimedBlock(name: string, avoided: ObjectLists): void {
    const place = this.findAim()?.place;
    if (!place || this.grid.isSolid(...place)) return;
    const objects = evtTools.lists.allIn(avoided).filter(is3D);
    if (!objects.some((object) => overlapsBlock(this.getBoxOf(object), place))) this.setBlock(...place, name);
  }
  isAimingAtBlock(): boolean {
    return this.findAim() !== null;
  }
  getAimedBlockX(): number {
    return this.findAim()?.block[0] ?? 0;
  }
  getAimedBlockY(): number {
    return this.findAim()?.block[1] ?? 0;
  }
  getAimedBlockZ(): number {
    return this.findAim()?.block[2] ?? 0;
  }
  getPlaceBlockX(): number {
    return this.findAim()?.place[0] ?? 0;
  }
  getPlaceBlockY(): number {
    return this.findAim()?.place[1] ?? 0;
  }
  getPlaceBlockZ(): number {
    return this.findAim()?.place[2] ?? 0;
  }
  getAimedBlockDistance(): number {
    return this.findAim()?.distance ?? 0;
  }
  getAimedBlockType(): string {
    const aim = this.findAim();
    return aim ? blockNames[aim.id]! : '';
  }
  getAimDistance(): number {
    return clamp(this.content.aimDistance, 0, longestReach);
  }
  setAimDistance(blocks: number): void {
    this.setNumber('aimDistance', blocks);
  }
  setOutlineVisible(isVisible: boolean): void {
    this.content.showOutline = isVisible;
  }
  private setNumber(name: Exclude<keyof ChangeableContent, 'showOutline'>, value: number): void {
    if (Number.isFinite(value)) this.content[name] = value;
  }

  // --- Collisions

  moveObjectsWithCollisions(lists: ObjectLists, x: number, y: number, z: number, stepHeight = 0): void {
    for (const object of evtTools.lists.allIn(lists).filter(is3D)) {
      const moved = this.terrain.limitMove(object, { x, y, z }, stepHeight * this.getBlockSize());
      object.setPosition(object.x + moved.x, object.y + moved.y);
      object.setZ(object.getZ() + moved.z);
    }
  }
  isObjectOnGround(lists: ObjectLists, isInverted: boolean): boolean {
    return this.keepTouching(lists, 'below', isInverted);
  }
  isObjectTouchingCeiling(lists: ObjectLists, isInverted: boolean): boolean {
    return this.keepTouching(lists, 'above', isInverted);
  }
  private keepTouching(lists: ObjectLists, side: 'below' | 'above', isInverted: boolean): boolean {
    return evtTools.lists.keep(
      lists,
      (object) => (is3D(object) && isTouching(this.grid, this.getBoxOf(object), side)) !== isInverted,
    );
  }

  private findBodies(accepts: (physics: Physics3DRuntimeBehavior) => boolean): RuntimeObject3D[] {
    return this.container.getAllInstances().filter((object): object is RuntimeObject3D => {
      const physics = findPhysics(object);
      return !!physics?.activated() && accepts(physics) && is3D(object);
    });
  }
  /**
   * Only the faces of the blocks are solid: a body that is built into one would fall out of the world. So would a new one,
   * since nobody knows in the editor how high the ground will be.
   */
  private liftBuriedBodies(): void {
    const { newBlocks, knownBodies } = this;
    this.newBlocks = null;
    if (!findPhysics(this)?.activated()) return;
    for (const body of this.findBodies((physics) => physics.isDynamic() || physics.driver !== null)) {
      const changed = knownBodies.has(body) ? newBlocks : everywhere;
      if (!changed) continue;
      knownBodies.add(body);
      // Bodies topple.
      const bounds = body.getLocalBox().applyMatrix4(body.getRotation());
      bounds.translate(
        new Vector3(body.getCenterXInScene(), body.getCenterYInScene(), body.getCenterZInScene()),
      );
      const [min, max] = [bounds.min, bounds.max].map(({ x, y, z }) => this.toBlocks(x, y, z)) as [
        Triple,
        Triple,
      ];
      if (axes.some((axis) => max[axis] < changed.min[axis] || changed.max[axis] + 1 < min[axis])) continue;
      const depth = this.terrain.getBuriedDepth(body, bounds.min.z);
      // What rests on a block sinks in a little.
      if (depth > 1) body.setZ(body.getZ() + depth);
    }
  }
  /** With the 3D physics behavior, the world is solid around the bodies that move. */
  getPhysicsSurfaces(): Float32Array[] {
    const bodies = this.findBodies((physics) => !physics.isStatic());
    const center: Triple = [this.getCenterX(), this.getCenterY(), this.getCenterZ() - this.getOriginZ()];
    return this.surfaces.getAround(
      bodies.map((body) => this.getBoxOf(body)),
      this.getBlockSize(),
      center,
    );
  }

  // --- The world

  private rebuild(edits: VoxelEdits): void {
    this.grid.reset(getTerrainSettings(this.content), edits);
  }
  regenerate(seed: number, keepsEdits: boolean): void {
    this.setNumber('seed', seed);
    this.rebuild(keepsEdits ? this.grid.edits : new VoxelEdits());
  }
  getSeed(): number {
    return this.content.seed;
  }
  getViewDistance(): number {
    return clamp(Math.round(this.content.viewDistance), 1, longestView);
  }
  setViewDistance(chunks: number): void {
    this.setNumber('viewDistance', chunks);
  }
  isReadyAroundCamera(): boolean {
    this.renderer?.followCamera();
    return this.renderer?.stream.isReady() ?? true;
  }
  getTimeOfDay(): number {
    return wrap(this.content.timeOfDay, 24);
  }
  setTimeOfDay(hour: number): void {
    this.setNumber('timeOfDay', hour);
  }
  getDayLength(): number {
    return this.content.dayLength;
  }
  setDayLength(minutes: number): void {
    this.setNumber('dayLength', Math.max(0, minutes));
  }

  getLoadedChunkCount(): number {
    return this.renderer?.meshes.countChunks() ?? 0;
  }
  getTriangleCount(): number {
    return this.renderer?.meshes.countTriangles() ?? 0;
  }
  getPendingJobCount(): number {
    return this.renderer?.stream.countPending() ?? 0;
  }
  getAverageMeshTime(): number {
    return this.renderer?.stream.getAverageMeshTime() ?? 0;
  }

  // --- Saves

  getEditsAsText(): string {
    return JSON.stringify({ seed: this.content.seed, sections: this.grid.edits.pack() });
  }
  /** The empty text is no save yet, and no error. */
  loadFromText(text: string, usesSeed: boolean): void {
    if (text === '') return;
    try {
      const { seed, sections } = JSON.parse(text);
      const edits = VoxelEdits.unpack(sections);
      if (!edits) throw new Error('Its blocks are damaged.');
      if (usesSeed) this.setNumber('seed', seed);
      this.rebuild(edits);
    } catch (error) {
      reportError('The text is not a save of a voxel world: nothing was loaded.', error);
    }
  }
  clearEdits(): void {
    this.rebuild(new VoxelEdits());
  }
  saveToVariable(variable: Variable): void {
    variable.setString(this.getEditsAsText());
  }
  saveToStorage(name: string): void {
    withStorage(name, (key) => getLocalStorage().setItem(key, this.getEditsAsText()));
  }
  loadFromStorage(name: string, usesSeed: boolean): void {
    this.loadFromText(withStorage(name, (key) => getLocalStorage().getItem(key)) ?? '', usesSeed);
  }
  hasSaveInStorage(name: string): boolean {
    return withStorage(name, (key) => getLocalStorage().getItem(key)) !== null;
  }
  deleteSaveFromStorage(name: string): void {
    withStorage(name, (key) => getLocalStorage().removeItem(key));
  }
}

registerObject(worldType, VoxelWorldRuntimeObject);
