import { getFlatDistance } from '../../internal/getFlatDistance';
import { recastLibrary } from '../recast-navigation';
import { findPath, swapAxes } from './findPath';
import { NavCrowd } from './NavCrowd';
import type { NavGeometry } from './NavGeometry';
import type { NavPoint, NavWalker } from './NavWalker';
import { TiledMesh } from './TiledMesh';

/** In frames: paths wait for a changing mesh to settle, but no longer than this. */
const longestChange = 30;
const mostPathsInFrame = 10;
/** While somebody finds no way. */
const mostTilesInFrame = 5;
/** In seconds: ways stay wide for that long once nobody needs it, as large walkers may come and go. */
const narrowingDelay = 2;
/** A mesh that is wider by less than that is kept: some walkers pulse. */
const leastNarrowing = 0.9;

const nothing: readonly number[] = [];

/** A navigation mesh with its crowd. The library's side is a cache: walkers go on when it is built again. */
export class NavWorld {
  readonly walkers = new Set<NavWalker>();
  private mesh: TiledMesh | null = null;
  private crowd: NavCrowd | null = null;
  /** Frames in a row in which the mesh has grown or changed since paths were last planned. */
  private changingFor = 0;
  /** Those who have a new goal, or a path from before a change. Who waits longest is first. */
  private readonly unplanned = new Set<NavWalker>();
  /** Seconds for which all walkers have been smaller than the mesh was built for. */
  private tooWideFor = 0;

  /** Where only parts of the level have changed, its mesh follows in the next frames. */
  build(geometry: NavGeometry): void {
    const settings = this.mesh?.settings;
    if (this.mesh?.update(geometry)) {
      if (this.mesh.settings !== settings) this.disposeCrowd();
      return;
    }
    this.dispose();
    this.mesh = recastLibrary.api && new TiledMesh(geometry);
    for (const walker of this.walkers) this.unplanned.add(walker);
  }
  /** Whether small walkers may miss narrow ways because of a large one that has left. To be asked in each frame. */
  isTooWide(largestRadius: number, seconds: number): boolean {
    const isWide = !!this.mesh && largestRadius < leastNarrowing * this.mesh.settings.walkableRadius;
    this.tooWideFor = isWide ? this.tooWideFor + seconds : 0;
    return this.tooWideFor >= narrowingDelay;
  }
  dispose(): void {
    this.disposeCrowd();
    this.mesh?.dispose();
    this.mesh = null;
  }
  remove(walker: NavWalker): void {
    this.crowd?.remove(walker);
    this.walkers.delete(walker);
    this.unplanned.delete(walker);
  }

  /** The walkable area, nine numbers for each triangle. It is another array after each change. */
  getTriangles(): readonly number[] {
    return this.mesh?.getTriangles() ?? nothing;
  }

  // --- Paths

  /** Its way is searched in one of the next frames: many can be sent at once, and in every frame. */
  moveTo(walker: NavWalker, goal: NavPoint): void {
    if (!walker.goal) walker.path = [];
    walker.stop();
    walker.goal = { x: goal.x, y: goal.y, z: goal.z };
    walker.hasNewGoal = true;
    walker.hasArrived = false;
    walker.blockedFor = 0;
  }
  /** For those who can't wait. */
  findWay(walker: NavWalker): void {
    if (walker.hasNewGoal) this.plan(walker);
  }
  private plan(walker: NavWalker): void {
    this.unplanned.delete(walker);
    const { mesh } = this;
    const goal = walker.goal ?? walker.lostGoal;
    if (!mesh || !goal) return;
    const hadWay = !walker.hasNewGoal && (walker.path.length > 0 || !!walker.lostGoal);
    // One that accepts a partial path sets off, and finds the rest as the mesh grows.
    mesh.cover(walker.position, goal, !walker.acceptsPartialPaths);
    let { path, end } = findPath(mesh, walker, goal);
    while (!walker.acceptsPartialPaths && mesh.widen(path, walker.radius))
      ({ path, end } = findPath(mesh, walker, goal));
    const last = path.at(-1);
    walker.isPathFound =
      !!last && getFlatDistance(last, end!) < 1 && Math.abs(last.z - end!.z) < mesh.settings.walkableDepth;
    const sets = !!last && (walker.isPathFound || walker.acceptsPartialPaths);
    walker.path = sets ? path.map(({ x, y, z }) => mesh.putOnFloor(x, y, z)) : [];
    walker.nextNode = Math.max(0, Math.min(1, walker.path.length - 1));
    walker.hasNewGoal = false;
    // It may still find a way once all of the level is known.
    walker.goal = sets || mesh.isGrowing() ? goal : null;
    walker.lostGoal = hadWay && !sets ? goal : null;
  }

  /** Moves a walker at once, but not through walls or over edges. */
  push(walker: NavWalker, x: number, y: number): void {
    const query = this.mesh?.query;
    if (!query || !this.crowd?.isOnMesh(walker)) return;
    const reach = this.mesh!.settings.walkableDepth;
    const from = query.findNearestPoly(swapAxes(walker.position), {
      halfExtents: { x: reach, y: reach, z: reach },
    });
    if (!from.nearestRef) return;
    const start = from.nearestPoint;
    const { resultPosition: end } = query.moveAlongSurface(from.nearestRef, start, {
      ...start,
      x: start.x + x,
      z: start.z + y,
    });
    walker.position = { x: end.x, y: end.z, z: walker.position.z };
  }

  // --- A frame

  private followLevel(): void {
    const walkers = [...this.walkers];
    const isSearching = walkers.some(
      ({ goal, isPathFound, hasNewGoal }) => goal && !isPathFound && !hasNewGoal,
    );
    const positions = walkers.map(({ position }) => position);
    let built = 0;
    while (built < (isSearching ? mostTilesInFrame : 1) && this.mesh?.follow(positions, isSearching)) built++;
    if (built > 0) this.changingFor++;
    const hasSettled = built === 0 || this.changingFor >= longestChange;
    // Somebody else's way can have completed the level for those who still wait for theirs.
    const isComplete = hasSettled && this.mesh?.isGrowing() === false;
    for (const walker of walkers)
      if (
        walker.hasNewGoal ||
        (hasSettled && this.changingFor > 0) ||
        (isComplete && walker.goal && walker.path.length === 0)
      )
        this.unplanned.add(walker);
    if (hasSettled) this.changingFor = 0;

    let planned = 0;
    for (const walker of this.unplanned) {
      if (walker.goal ?? walker.lostGoal) planned++;
      this.plan(walker);
      if (planned === mostPathsInFrame) return;
    }
  }

  step(seconds: number): void {
    this.followLevel();
    if (!this.mesh || seconds <= 0) return;
    if (!this.crowd?.hasRoomForAll()) this.disposeCrowd();
    this.crowd ??= new NavCrowd(this.mesh, this.walkers, (walker) => this.unplanned.add(walker));
    this.crowd.step(seconds);
  }
  private disposeCrowd(): void {
    this.crowd?.dispose();
    this.crowd = null;
  }
}
