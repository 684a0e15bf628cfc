import type { Crowd, RawModule } from '@recast-navigation/core';
import { getFlatDistance } from '../../internal/getFlatDistance';
import { recastLibrary } from '../recast-navigation';
import type { NavGeometry } from './NavGeometry';
import type { NavPoint, NavWalker } from './NavWalker';
import { TiledMesh } from './TiledMesh';

/** A walker in the library's crowd, with what the crowd was last told: calls into it are slow. */
interface Agent {
  index: number;
  raw: RawModule.dtCrowdAgent;
  position: NavPoint;
  velocity: NavWalker['velocity'] | null;
  path: NavWalker['path'] | null;
  tuning: Pick<NavWalker, 'radius' | 'maxSpeed' | 'acceleration' | 'sightRange'>;
}

/** Between the scene and Recast, which has Y going up. */
const swapAxes = ({ x, y, z }: NavPoint): NavPoint => ({ x, y: z, z: y });
const toRecast = ({ x, y, z }: NavPoint) => [x, z, y];

/** Anticipates turns, avoids others, and shortens its path by sight and by topology. */
const steeringFlags = 1 | 2 | 8 | 16;
const longestStep = 1 / 29;
/** In frames: paths wait for a changing mesh to settle, but no longer than this. */
const longestChange = 30;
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
  private crowd: Crowd | null = null;
  private capacity = 0;
  /** Null for those that stand off the mesh. */
  private readonly agents = new Map<NavWalker, Agent | null>();
  /** Frames in a row in which the mesh has grown or changed since paths were last planned. */
  private changingFor = 0;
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
    this.planAgain();
  }
  /** Whether small walkers may miss narrow ways because of a large one that has left. To be asked in each frame. */
  isTooWide(largestRadius: number, seconds: number): boolean {
    const isWide = !!this.mesh && largestRadius < leastNarrowing * this.mesh.settings.walkableRadius;
    this.tooWideFor = isWide ? this.tooWideFor + seconds : 0;
    return this.tooWideFor >= narrowingDelay;
  }
  private planAgain(): void {
    this.changingFor = 0;
    for (const walker of this.walkers) {
      const { blockedFor } = walker;
      const goal = walker.goal ?? walker.lostGoal;
      if (!goal) continue;
      const hadWay = walker.path.length > 0 || !!walker.lostGoal;
      this.moveTo(walker, goal);
      if (hadWay && walker.path.length === 0) walker.lostGoal = goal;
      // Or a crowd would never arrive while something else keeps moving.
      walker.blockedFor = blockedFor;
    }
  }
  dispose(): void {
    this.disposeCrowd();
    this.mesh?.dispose();
    this.mesh = null;
  }
  remove(walker: NavWalker): void {
    const agent = this.agents.get(walker);
    if (agent) this.crowd!.raw.removeAgent(agent.index);
    this.agents.delete(walker);
    this.walkers.delete(walker);
  }

  /** The walkable area, nine numbers for each triangle. It is another array after each change. */
  getTriangles(): readonly number[] {
    return this.mesh?.getTriangles() ?? nothing;
  }

  // --- Paths

  /** The closest walkable point, at most `reach` to the side. */
  private findClosest(point: NavPoint, reach: number): NavPoint | null {
    const query = this.mesh?.query;
    if (!query || !Number.isFinite(point.x + point.y + point.z)) return null;
    const { walkableRadius, walkableDepth, cellSize } = this.mesh!.settings;
    const side = reach + walkableRadius + 3 * cellSize;
    const { nearestRef, nearestPoint } = query.findNearestPoly(swapAxes(point), {
      halfExtents: { x: side, y: reach + walkableDepth, z: side },
    });
    return nearestRef ? swapAxes(nearestPoint) : null;
  }
  private putOnFloor(x: number, y: number, z: number): NavPoint {
    const { settings } = this.mesh!;
    return { x, y, z: this.mesh!.findFloor(x, y, z, 2 * settings.cellDepth + settings.stairHeightMax) };
  }

  /** As far as the mesh has one. */
  private findPath(walker: NavWalker, goal: NavPoint): { path: NavPoint[]; end: NavPoint | null } {
    const start = this.findClosest(walker.position, walker.radius);
    const end =
      this.findClosest(goal, 0) ?? (walker.acceptsPartialPaths ? this.findClosest(goal, 1000) : null);
    if (!start || !end) return { path: [], end };
    const { path } = this.mesh!.query.computePath(swapAxes(start), swapAxes(end), { maxPathPolys: 2048 });
    return { path: path.map(swapAxes), end };
  }
  moveTo(walker: NavWalker, goal: NavPoint): void {
    // One that accepts a partial path sets off, and finds the rest as the mesh grows.
    this.mesh?.cover(walker.position, goal, !walker.acceptsPartialPaths);
    let { path, end } = this.findPath(walker, goal);
    while (!walker.acceptsPartialPaths && this.mesh?.widen(path, walker.radius))
      ({ path, end } = this.findPath(walker, goal));
    const last = path.at(-1);
    walker.isPathFound =
      !!last &&
      getFlatDistance(last, end!) < 1 &&
      Math.abs(last.z - end!.z) < this.mesh!.settings.walkableDepth;
    const sets = !!last && (walker.isPathFound || walker.acceptsPartialPaths);
    walker.path = sets ? path.map(({ x, y, z }) => this.putOnFloor(x, y, z)) : [];
    // It may still find a way once all of the level is known.
    walker.goal = sets || this.mesh?.isGrowing() ? { x: goal.x, y: goal.y, z: goal.z } : null;
    walker.lostGoal = null;
    walker.nextNode = Math.max(0, Math.min(1, walker.path.length - 1));
    walker.hasArrived = false;
    walker.blockedFor = 0;
  }

  /** Moves a walker at once, but not through walls or over edges. */
  push(walker: NavWalker, x: number, y: number): void {
    const query = this.mesh?.query;
    if (!query || !this.agents.get(walker)) return;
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

  // --- The crowd

  private getCrowd(): Crowd | null {
    if (!this.mesh) return null;
    if (this.walkers.size > this.capacity) this.disposeCrowd();
    if (this.crowd) return this.crowd;
    const { walkableRadius, cellSize } = this.mesh.settings;
    this.capacity = Math.max(16, 2 * this.walkers.size);
    this.crowd = new recastLibrary.api!.Crowd(this.mesh.navMesh, {
      maxAgents: this.capacity,
      maxAgentRadius: Math.max(walkableRadius, cellSize),
    });
    return this.crowd;
  }
  private disposeCrowd(): void {
    this.agents.clear();
    if (!this.crowd) return;
    const { Raw } = recastLibrary.api!;
    // The crowd doesn't free its wrappers.
    Raw.destroy(this.crowd.navMeshQuery.defaultFilter.raw);
    Raw.destroy(this.crowd.navMeshQuery.raw);
    this.crowd.destroy();
    this.crowd = null;
  }

  private followLevel(): void {
    const walkers = [...this.walkers];
    const isSearching = walkers.some(({ goal, isPathFound }) => goal && !isPathFound);
    const positions = walkers.map(({ position }) => position);
    let built = 0;
    while (built < (isSearching ? mostTilesInFrame : 1) && this.mesh?.follow(positions, isSearching)) built++;
    if (built > 0 && ++this.changingFor < longestChange) return;
    // Somebody else's way can have completed the level for those who still wait for theirs.
    const isWaiting = walkers.some(({ goal, path }) => goal && path.length === 0);
    if (this.changingFor > 0 || (isWaiting && this.mesh?.isGrowing() === false)) this.planAgain();
  }

  step(seconds: number): void {
    this.followLevel();
    const crowd = this.getCrowd();
    if (!crowd || seconds <= 0) return;
    const steps = Math.min(10, Math.ceil(seconds / longestStep));
    for (let step = 0; step < steps; step++) {
      for (const walker of this.walkers) this.write(crowd, walker);
      crowd.update(seconds / steps);
      for (const [walker, agent] of this.agents) if (agent) this.read(walker, agent, seconds / steps);
    }
  }

  private addAgent(crowd: Crowd, walker: NavWalker): Agent | null {
    const start = this.findClosest(walker.position, walker.radius);
    if (!start) return null;
    const { Raw } = recastLibrary.api!;
    // Not `crowd.addAgent`, which leaks these parameters.
    const parameters = Object.assign(new Raw.Module.dtCrowdAgentParams(), {
      height: this.mesh!.settings.walkableDepth,
      updateFlags: steeringFlags,
      separationWeight: 0,
      obstacleAvoidanceType: 0,
      queryFilterType: 0,
    });
    const index = crowd.raw.addAgent(toRecast(start), parameters);
    Raw.destroy(parameters);
    const tuning = { radius: -1, maxSpeed: -1, acceleration: -1, sightRange: -1 };
    return {
      index,
      raw: crowd.raw.getEditableAgent(index),
      position: walker.position,
      velocity: null,
      path: null,
      tuning,
    };
  }

  private write(crowd: Crowd, walker: NavWalker): void {
    let agent = this.agents.get(walker);
    if (!agent || agent.position !== walker.position) {
      if (agent) crowd.raw.removeAgent(agent.index);
      agent = this.addAgent(crowd, walker);
      this.agents.set(walker, agent);
      if (!agent) return;
    }
    const { raw, tuning, index } = agent;
    if (agent.velocity !== walker.velocity) {
      raw.set_vel(0, walker.velocity.x);
      raw.set_vel(2, walker.velocity.y);
    }

    const end = walker.goal && walker.path.at(-1);
    const path = end ? walker.path : null;
    if (path !== agent.path) {
      agent.path = path;
      const { walkableDepth, cellSize } = this.mesh!.settings;
      const target =
        end &&
        this.mesh!.query.findNearestPoly(swapAxes(end), {
          halfExtents: { x: cellSize, y: walkableDepth, z: cellSize },
        });
      if (target)
        crowd.raw.requestMoveTarget(index, target.nearestRef, toRecast(swapAxes(target.nearestPoint)));
      else crowd.raw.resetMoveTarget(index);
    }

    const { radius, sightRange } = walker;
    const acceleration = Math.max(0, walker.acceleration);
    let maxSpeed = Math.max(0, walker.maxSpeed);
    if (end && walker.nextNode >= walker.path.length - 1) {
      // The crowd brakes too late for a low acceleration, and then creeps over the last two radii.
      const left = getFlatDistance(end, walker.position);
      maxSpeed = Math.min(maxSpeed, Math.sqrt(1.4 * acceleration * left));
      if (left < 2 * radius) {
        const share = maxSpeed / Math.max(left, 0.01);
        crowd.raw.requestMoveVelocity(index, [
          (end.x - walker.position.x) * share,
          0,
          (end.y - walker.position.y) * share,
        ]);
        agent.path = [];
      }
    }
    if (
      tuning.maxSpeed === maxSpeed &&
      tuning.radius === radius &&
      tuning.acceleration === acceleration &&
      tuning.sightRange === sightRange
    )
      return;
    agent.tuning = { radius, maxSpeed, acceleration, sightRange };
    Object.assign(raw.params, {
      radius,
      maxSpeed,
      maxAcceleration: acceleration,
      collisionQueryRange: Math.max(sightRange, 2 * radius),
      pathOptimizationRange: 30 * radius,
    });
  }

  private read(walker: NavWalker, agent: Agent, seconds: number): void {
    const { raw } = agent;
    const x = raw.get_npos(0);
    const y = raw.get_npos(2);
    if (x !== walker.position.x || y !== walker.position.y)
      agent.position = walker.position = this.putOnFloor(x, y, raw.get_npos(1));
    agent.velocity = walker.velocity = { x: raw.get_vel(0), y: raw.get_vel(2) };

    const end = walker.goal && walker.path.at(-1);
    if (!end) return;
    walker.passNodes();
    const left = getFlatDistance(end, walker.position);
    if (
      left > 6 * walker.radius + 20 ||
      Math.abs(end.z - walker.position.z) > this.mesh!.settings.walkableDepth
    )
      return;
    const speed = walker.getSpeed();
    const isThere = left <= Math.max(1.5, speed * seconds);
    if (walker.maxSpeed > 0 && speed < 0.3 * walker.maxSpeed) walker.blockedFor += seconds;
    if (!isThere && walker.blockedFor < 1.5) return;
    if (isThere) walker.position = end;
    walker.velocity = { x: 0, y: 0 };
    walker.nextNode = walker.path.length - 1;
    walker.hasArrived = true;
    walker.stop();
  }
}
