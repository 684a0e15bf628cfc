import type { Crowd, RawModule } from '@recast-navigation/core';
import { clamp } from '@runtime/engine';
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
  /** Along its path, in pixels per second. Walls and others can slow it down. */
  pace: number;
  /** What the crowd was asked for. */
  wanted: { x: number; y: number } | null;
  /** Seconds for which it has hardly moved, and for which it now passes through others. */
  stuckFor: number;
  slimFor: number;
  /** Whether others can be avoided here, and for how many seconds that is known. */
  hasRoom: boolean;
  knownFor: number;
  tuning: { radius: number; acceleration: number; sightRange: number; flags: number };
}

/** Between the scene and Recast, which has Y going up. */
const swapAxes = ({ x, y, z }: NavPoint): NavPoint => ({ x, y: z, z: y });
const toRecast = ({ x, y, z }: NavPoint) => [x, z, y];

/** For the crowd: keep clear of others. */
const avoidsOthers = 2;
/** In seconds: who gets no farther for that long, in a narrow way for instance, walks through the others. */
const patience = 0.4;
const roomCheckPause = 0.2;
const longestStep = 1 / 29;
/** In frames: paths wait for a changing mesh to settle, but no longer than this. */
const longestChange = 30;
const mostPathsInFrame = 10;
/** While somebody finds no way. */
const mostTilesInFrame = 5;

/** In seconds: ways stay wide for that long once nobody needs it, as large walkers may come and go. */
const narrowingDelay = 2;
/** A mesh that is wider by less than that is kept: some walkers pulse. */
const leastNarrowing = 0.9;

/** In pixels: who can't get to a goal goes as close to it as that. */
const farthestGoal = 1600;
const wallCheckStep = 6;
/** In radii of the largest walker that the mesh is for: the crowd looks through all that is as near. */
const farthestSight = 50;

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
    const agent = this.agents.get(walker);
    if (agent) this.crowd!.raw.removeAgent(agent.index);
    this.agents.delete(walker);
    this.walkers.delete(walker);
    this.unplanned.delete(walker);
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
    const { walkableRadius, walkableDepth } = this.mesh!.settings;
    // A walker can be wider than all that the mesh is for.
    const near = Math.min(reach, Math.max(farthestGoal, walkableRadius));
    const side = near + walkableRadius + this.mesh!.getTolerance(point);
    const { nearestRef, nearestPoint } = query.findNearestPoly(swapAxes(point), {
      halfExtents: { x: side, y: near + walkableDepth, z: side },
    });
    return nearestRef ? swapAxes(nearestPoint) : null;
  }
  private putOnFloor(x: number, y: number, z: number): NavPoint {
    const { settings } = this.mesh!;
    return { x, y, z: this.mesh!.findFloor(x, y, z, 2 * settings.cellDepth + settings.stairHeightMax) };
  }

  /** As far as the mesh has one. */
  private findPath(walker: NavWalker, goal: NavPoint): { path: NavPoint[]; end: NavPoint | null } {
    const start = this.findStart(walker);
    if (!start) return { path: [], end: null };
    let end = this.findClosest(goal, 0);
    let path = end ? this.findPathBetween(start, end) : [];
    if (end && getFlatDistance(path.at(-1) ?? start, end) < 1) return { path, end };

    const isInWall = this.mesh!.isInWall(goal);
    if (!end) {
      for (let reach = 50; !end && reach <= farthestGoal; reach *= 2)
        if (isInWall || walker.acceptsPartialPaths) end = this.findClosest(goal, reach);
      if (!end) return { path: [], end };
      path = this.findPathBetween(start, end);
    }
    const last = path.at(-1);
    // The closest place can be on the other side of the wall.
    return { path, end: isInWall && last && this.isBesideWall(last, goal) ? last : end };
  }
  private findPathBetween(start: NavPoint, end: NavPoint): NavPoint[] {
    const { path } = this.mesh!.query.computePath(swapAxes(start), swapAxes(end), {
      maxPathPolys: 2048,
      halfExtents: { x: 1, y: this.mesh!.settings.walkableDepth, z: 1 },
    });
    // Where it meets the edges of tiles, some points are there twice, almost.
    return path
      .map(swapAxes)
      .filter((point, index, all) => index === 0 || getFlatDistance(point, all[index - 1]!) > 0.1);
  }
  /** Not behind a wall, where ways may be wide enough for the largest walker. */
  private findStart({ position, radius }: NavWalker): NavPoint | null {
    const start = this.findClosest(position, radius);
    if (!start || getFlatDistance(start, position) <= radius) return start;
    const between = this.findWalls(position, start);
    return !between[0] && between.includes(true) ? null : start;
  }
  /** Whether there is nothing but a wall between a place and a point in that wall. */
  private isBesideWall(place: NavPoint, point: NavPoint): boolean {
    const beside = 1.5 * this.mesh!.settings.walkableRadius + this.mesh!.getTolerance(place);
    const between = this.findWalls(point, place);
    return !between.slice(0, -Math.ceil(beside / wallCheckStep)).includes(false);
  }
  /** Whether there is a wall, from step to step. */
  private findWalls(from: NavPoint, to: NavPoint): boolean[] {
    const steps = Math.ceil(getFlatDistance(from, to) / wallCheckStep);
    return Array.from({ length: steps + 1 }, (_, step) => {
      const share = steps && step / steps;
      const x = from.x + (to.x - from.x) * share;
      return this.mesh!.isInWall({ x, y: from.y + (to.y - from.y) * share, z: from.z });
    });
  }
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
    const goal = walker.goal ?? walker.lostGoal;
    if (!goal) return;
    const hadWay = !walker.hasNewGoal && (walker.path.length > 0 || !!walker.lostGoal);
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
    walker.nextNode = Math.max(0, Math.min(1, walker.path.length - 1));
    walker.hasNewGoal = false;
    // It may still find a way once all of the level is known.
    walker.goal = sets || this.mesh?.isGrowing() ? goal : null;
    walker.lostGoal = hadWay && !sets ? goal : null;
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
    const isSearching = walkers.some(({ goal, isPathFound, hasNewGoal }) => goal && !isPathFound && !hasNewGoal);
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
    const crowd = this.getCrowd();
    if (!crowd || seconds <= 0) return;
    const steps = Math.min(10, Math.ceil(seconds / longestStep));
    for (let step = 0; step < steps; step++) {
      for (const walker of this.walkers) this.write(crowd, walker, seconds / steps);
      crowd.update(seconds / steps);
      for (const [walker, agent] of this.agents) if (agent) this.read(walker, agent, seconds / steps);
    }
  }

  private addAgent(crowd: Crowd, walker: NavWalker): Agent | null {
    const start = this.findStart(walker);
    if (!start) return null;
    const { Raw } = recastLibrary.api!;
    // Not `crowd.addAgent`, which leaks these parameters.
    const parameters = Object.assign(new Raw.Module.dtCrowdAgentParams(), {
      height: this.mesh!.settings.walkableDepth,
      updateFlags: 0,
      separationWeight: 0,
      obstacleAvoidanceType: 0,
      queryFilterType: 0,
    });
    const index = crowd.raw.addAgent(toRecast(start), parameters);
    Raw.destroy(parameters);
    return {
      index,
      raw: crowd.raw.getEditableAgent(index),
      position: walker.position,
      velocity: null,
      pace: 0,
      wanted: null,
      stuckFor: 0,
      slimFor: 0,
      hasRoom: true,
      knownFor: 0,
      tuning: { radius: -1, acceleration: -1, sightRange: -1, flags: -1 },
    };
  }

  private write(crowd: Crowd, walker: NavWalker, seconds: number): void {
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
      agent.pace = walker.getSpeed();
    }

    const isWalking = !!walker.goal && walker.path.length > 0;
    if (isWalking) {
      const wanted = this.steer(walker, agent, seconds);
      crowd.raw.requestMoveVelocity(index, [wanted.x, 0, wanted.y]);
      agent.wanted = wanted;
    } else if (agent.wanted) {
      crowd.raw.resetMoveTarget(index);
      agent.wanted = null;
      agent.pace = 0;
    }

    agent.slimFor = Math.max(0, agent.slimFor - seconds);
    const isSlim = agent.slimFor > 0;
    const { walkableRadius, cellSize } = this.mesh!.settings;
    const farthest = farthestSight * Math.max(walkableRadius, cellSize);
    const radius = isSlim ? 0.01 : Math.min(walker.radius, farthest / 2);
    const sightRange = isSlim ? 0.01 : clamp(walker.sightRange, 2 * radius, farthest);
    // Its pace has the acceleration already.
    const acceleration = isWalking ? 1e6 : Math.max(0, walker.acceleration);
    const flags =
      isWalking && !isSlim && raw.nneis > 0 && this.hasRoom(walker, agent, seconds) ? avoidsOthers : 0;
    if (
      tuning.radius === radius &&
      tuning.acceleration === acceleration &&
      tuning.sightRange === sightRange &&
      tuning.flags === flags
    )
      return;
    agent.tuning = { radius, acceleration, sightRange, flags };
    Object.assign(raw.params, {
      radius,
      maxSpeed: 1e6,
      maxAcceleration: acceleration,
      collisionQueryRange: sightRange,
      updateFlags: flags,
    });
  }
  /** In a narrow way, there is no way around others: keeping clear of them would only slow it down. */
  private hasRoom(walker: NavWalker, agent: Agent, seconds: number): boolean {
    agent.knownFor -= seconds;
    const { x, y } = agent.wanted!;
    const speed = Math.hypot(x, y);
    if (agent.knownFor > 0 || speed === 0) return agent.hasRoom;
    agent.knownFor = roomCheckPause;
    const { query, settings } = this.mesh!;
    const { nearestRef, nearestPoint } = query.findNearestPoly(swapAxes(walker.position), {
      halfExtents: { x: 1, y: settings.walkableDepth, z: 1 },
    });
    let room = 0;
    for (const side of [-1, 1]) {
      const reach = (side * 2 * walker.radius) / speed;
      const end = { ...nearestPoint, x: nearestPoint.x - y * reach, z: nearestPoint.z + x * reach };
      if (nearestRef) room += Math.min(1, query.raycast(nearestRef, nearestPoint, end).t);
    }
    agent.hasRoom = room >= 1;
    return agent.hasRoom;
  }
  /** The velocity that keeps it on its path, also around the corners of a way that is just as wide as it is. */
  private steer(walker: NavWalker, agent: Agent, seconds: number): { x: number; y: number } {
    const maxSpeed = Math.max(0, walker.maxSpeed);
    const acceleration = Math.max(0, walker.acceleration);
    const brakingWay = (maxSpeed * maxSpeed) / Math.max(1e-3, 1.4 * acceleration);
    const left = walker.getWayLeft(brakingWay);
    agent.pace = Math.min(
      agent.pace + acceleration * seconds,
      maxSpeed,
      Math.sqrt(1.4 * acceleration * left),
    );
    const { position, velocity } = walker;
    const { x, y } = walker.getPlaceAhead(agent.pace * seconds);
    const wanted = { x: (x - position.x) / seconds, y: (y - position.y) / seconds };
    const isTurningBack =
      wanted.x * velocity.x + wanted.y * velocity.y < -0.5 * agent.pace * walker.getSpeed();
    if (!isTurningBack) return wanted;
    agent.pace = 0;
    return { x: 0, y: 0 };
  }

  private read(walker: NavWalker, agent: Agent, seconds: number): void {
    const { raw, wanted } = agent;
    const x = raw.get_npos(0);
    const y = raw.get_npos(2);
    const before = walker.position;
    if (x !== before.x || y !== before.y)
      agent.position = walker.position = this.putOnFloor(x, y, raw.get_npos(1));
    agent.velocity = walker.velocity = { x: raw.get_vel(0), y: raw.get_vel(2) };

    const end = walker.goal && walker.path.at(-1);
    if (!end || !wanted || walker.hasNewGoal) return;
    const speed = walker.getSpeed();
    const wantedSpeed = Math.hypot(wanted.x, wanted.y);
    walker.passNodes();
    if (speed < 0.9 * wantedSpeed) agent.pace *= speed / wantedSpeed;
    const isStuck =
      walker.maxSpeed > 0 && getFlatDistance(before, walker.position) < 0.3 * walker.maxSpeed * seconds;
    const arrivalWay = 6 * walker.radius + 20;
    const left = walker.getWayLeft(arrivalWay);
    if (left > arrivalWay || Math.abs(end.z - walker.position.z) > this.mesh!.settings.walkableDepth) {
      agent.stuckFor = isStuck ? agent.stuckFor + seconds : 0;
      if (agent.stuckFor >= patience) this.free(walker, agent);
      return;
    }
    const isThere = left <= Math.max(0.5, 0.5 * speed * seconds);
    if (isStuck) walker.blockedFor += seconds;
    if (!isThere && walker.blockedFor < 1.5) return;
    if (isThere) walker.position = end;
    walker.velocity = { x: 0, y: 0 };
    walker.nextNode = walker.path.length - 1;
    walker.hasArrived = true;
    walker.stop();
  }
  private free(walker: NavWalker, agent: Agent): void {
    agent.stuckFor = 0;
    agent.slimFor = Math.min(3, (12 * walker.radius) / walker.maxSpeed + patience);
    const { path } = this.findPath(walker, walker.goal!);
    if (path.length === 0) return;
    walker.path = path.map(({ x, y, z }) => this.putOnFloor(x, y, z));
    walker.nextNode = Math.min(1, path.length - 1);
  }
}
