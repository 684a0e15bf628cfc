import type { Crowd, RawModule } from '@recast-navigation/core';
import { clamp } from '@runtime/engine';
import { getFlatDistance } from '../../internal/getFlatDistance';
import { recastLibrary } from '../recast-navigation';
import { findStart, swapAxes } from './findPath';
import type { NavPoint, NavWalker } from './NavWalker';
import type { TiledMesh } from './TiledMesh';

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
  /** Seconds since it last walked. */
  standingFor: number;
  /** Whether others can be avoided here, and for how many seconds that is known. */
  hasRoom: boolean;
  knownFor: number;
  tuning: { radius: number; acceleration: number; sightRange: number; flags: number };
}

/** What the crowd says of those for whom a change of the mesh left no place near. It leaves them there for good. */
const lost = 0;
/** For the crowd: keep clear of others. */
const avoidsOthers = 2;
/** In seconds: who gets no farther for that long walks through the others. In a narrow way, there is no other. */
const patience = 0.4;
const narrowPatience = 0.1;
/** In seconds: who can't get closer to a place where others stand has arrived. */
const gatheringTime = 0.7;
/** In seconds: for that long, those who came to stand in the same place make room for each other. */
const settlingTime = 3;
const roomCheckPause = 0.2;
const longestStep = 1 / 29;
/** In radii of the largest walker that the mesh is for: the crowd looks through all that is as near. */
const farthestSight = 50;
/** The crowd avoids the nearest of those in sight, but looks at no more than 32 to find them. */
const mostNeighbors = 6;
/** In radii: where there are as many, others can hide the nearest from one who looks farther, and all would pile up. */
const crowdedSight = 3;
/** The share of two radii from which on two are in the same place. Side by side, they aren't. */
const overlap = 0.9;

/** Moves walkers along their paths, around and past each other. */
export class NavCrowd {
  private readonly crowd: Crowd;
  private readonly capacity: number;
  /** Null for those that stand off the mesh. */
  private readonly agents = new Map<NavWalker, Agent | null>();

  constructor(
    private readonly mesh: TiledMesh,
    private readonly walkers: ReadonlySet<NavWalker>,
    /** Called for those who have left their path. */
    private readonly replan: (walker: NavWalker) => void,
  ) {
    const { walkableRadius, cellSize } = mesh.settings;
    this.capacity = Math.max(16, 2 * walkers.size);
    this.crowd = new recastLibrary.api!.Crowd(mesh.navMesh, {
      maxAgents: this.capacity,
      maxAgentRadius: Math.max(walkableRadius, cellSize),
    });
  }
  dispose(): void {
    const { Raw } = recastLibrary.api!;
    // The crowd doesn't free its wrappers.
    Raw.destroy(this.crowd.navMeshQuery.defaultFilter.raw);
    Raw.destroy(this.crowd.navMeshQuery.raw);
    this.crowd.destroy();
  }
  hasRoomForAll(): boolean {
    return this.walkers.size <= this.capacity;
  }
  isOnMesh(walker: NavWalker): boolean {
    return !!this.agents.get(walker);
  }
  remove(walker: NavWalker): void {
    const agent = this.agents.get(walker);
    if (agent) this.crowd.raw.removeAgent(agent.index);
    this.agents.delete(walker);
  }

  step(seconds: number): void {
    const steps = Math.min(10, Math.ceil(seconds / longestStep));
    for (let step = 0; step < steps; step++) {
      for (const walker of this.walkers) this.write(walker, seconds / steps);
      this.crowd.update(seconds / steps);
      for (const [walker, agent] of this.agents) if (agent) this.read(walker, agent, seconds / steps);
    }
  }

  private addAgent(walker: NavWalker): Agent | null {
    const start = findStart(this.mesh, walker);
    if (!start) return null;
    const { Raw } = recastLibrary.api!;
    // Not `crowd.addAgent`, which leaks these parameters.
    const parameters = Object.assign(new Raw.Module.dtCrowdAgentParams(), {
      height: this.mesh.settings.walkableDepth,
      updateFlags: 0,
      separationWeight: 0,
      obstacleAvoidanceType: 0,
      queryFilterType: 0,
    });
    const index = this.crowd.raw.addAgent([start.x, start.z, start.y], parameters);
    Raw.destroy(parameters);
    return {
      index,
      raw: this.crowd.raw.getEditableAgent(index),
      position: walker.position,
      velocity: null,
      pace: 0,
      wanted: null,
      stuckFor: 0,
      slimFor: 0,
      standingFor: 0,
      hasRoom: true,
      knownFor: 0,
      tuning: { radius: -1, acceleration: -1, sightRange: -1, flags: -1 },
    };
  }

  /** Adds it anew where events have put it, or where the crowd has lost it. */
  private findAgent(walker: NavWalker): Agent | null {
    const known = this.agents.get(walker);
    if (known && known.position === walker.position && known.raw.get_state() !== lost) return known;
    if (known) this.crowd.raw.removeAgent(known.index);
    if (known && getFlatDistance(known.position, walker.position) > walker.radius) this.replan(walker);
    const agent = this.addAgent(walker);
    this.agents.set(walker, agent);
    return agent;
  }
  private write(walker: NavWalker, seconds: number): void {
    const agent = this.findAgent(walker);
    if (!agent) {
      walker.velocity = { x: 0, y: 0 };
      return;
    }
    const { raw, index } = agent;
    if (agent.velocity !== walker.velocity) {
      raw.set_vel(0, walker.velocity.x);
      raw.set_vel(2, walker.velocity.y);
      agent.pace = walker.getSpeed();
    }

    const isWalking = !!walker.goal && walker.path.length > 0;
    if (isWalking) {
      const wanted = this.steer(walker, agent, seconds);
      this.crowd.raw.requestMoveVelocity(index, [wanted.x, 0, wanted.y]);
      agent.wanted = wanted;
    } else if (agent.wanted) {
      this.crowd.raw.resetMoveTarget(index);
      agent.wanted = null;
      agent.pace = 0;
    }
    agent.slimFor = Math.max(0, agent.slimFor - seconds);
    agent.standingFor = isWalking ? 0 : agent.standingFor + seconds;
    this.tune(walker, agent, isWalking, seconds);
  }
  /** Says how it gets along with others. */
  private tune(walker: NavWalker, agent: Agent, isWalking: boolean, seconds: number): void {
    const { raw, tuning } = agent;
    const isSlim = agent.slimFor > 0;
    const { walkableRadius, cellSize } = this.mesh.settings;
    const farthest = farthestSight * Math.max(walkableRadius, cellSize);
    const radius = isSlim ? 0.01 : Math.min(walker.radius, farthest / 2);
    // One that stands ignores the others: whoever passes in a narrow way would push it along.
    const isSettled = !isWalking && (agent.standingFor > settlingTime || !this.sharesPlace(walker));
    const ignoresOthers = isSlim || isSettled;
    const neighbors = raw.get_nneis();
    const farthestSeen = neighbors < mostNeighbors ? farthest : crowdedSight * radius;
    const sightRange = ignoresOthers ? 0.01 : clamp(walker.sightRange, 2 * radius, farthestSeen);
    // Its pace has the acceleration already.
    const acceleration = isWalking ? 1e6 : Math.max(0, walker.acceleration);
    const flags =
      isWalking && !isSlim && neighbors > 0 && this.hasRoom(walker, agent, seconds) ? avoidsOthers : 0;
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
    const { query, settings } = this.mesh;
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
      agent.position = walker.position = this.mesh.putOnFloor(x, y, raw.get_npos(1));
    agent.velocity = walker.velocity = { x: raw.get_vel(0), y: raw.get_vel(2) };

    const end = walker.goal && walker.path.at(-1);
    if (!end || !wanted) return;
    walker.passNodes();
    const speed = walker.getSpeed();
    const wantedSpeed = Math.hypot(wanted.x, wanted.y);
    if (speed < 0.9 * wantedSpeed) agent.pace *= speed / wantedSpeed;
    // Those with little acceleration are slow for a while.
    const usualSpeed = Math.min(walker.maxSpeed, walker.acceleration);
    const { position } = walker;
    // Those who walk against it can push it back.
    const progress = ((position.x - before.x) * wanted.x + (position.y - before.y) * wanted.y) / wantedSpeed;
    const isStuck = usualSpeed > 0 && !(progress >= 0.3 * usualSpeed * seconds);
    if (!isStuck) agent.stuckFor = 0;
    const inFront = isStuck || agent.slimFor > 0 ? this.findGathering(walker, end) : [];
    if (inFront.length > 0) agent.slimFor = 0;
    else if (isStuck) agent.stuckFor += seconds;
    if (inFront.some(({ goal }) => !goal)) walker.blockedFor += seconds;

    const isThere =
      walker.getWayLeft(1 + speed * seconds) <= Math.max(0.5, 0.5 * speed * seconds) &&
      Math.abs(end.z - position.z) <= this.mesh.settings.walkableDepth;
    if (!isThere && agent.stuckFor >= (agent.hasRoom ? patience : narrowPatience)) {
      agent.stuckFor = 0;
      // It isn't others that hold it, but a corner that the crowd finds no way around.
      if (agent.slimFor > 0) walker.position = { ...position, ...walker.getPlaceAhead(1) };
      agent.slimFor = Math.min(3, (12 * walker.radius) / walker.maxSpeed + patience);
      this.replan(walker);
    }
    // Its path can still lead to a former goal.
    if (walker.hasNewGoal || !(isThere || walker.blockedFor >= gatheringTime)) return;
    if (isThere) walker.position = end;
    walker.velocity = { x: 0, y: 0 };
    walker.nextNode = walker.path.length - 1;
    walker.hasArrived = true;
    walker.stop();
  }
  /** Whether somebody else stands there, too. */
  private sharesPlace(walker: NavWalker): boolean {
    for (const other of this.walkers) {
      if (other === walker || other.goal) continue;
      const distance = getFlatDistance(other.position, walker.position);
      if (distance < overlap * (walker.radius + other.radius)) return true;
    }
    return false;
  }
  /** Those in its way who have arrived at the same place, or are held up there, too. */
  private findGathering(walker: NavWalker, end: NavPoint): NavWalker[] {
    return [...this.walkers].filter((other) => {
      const reach = walker.radius + other.radius;
      const otherEnd = other.path.at(-1);
      return (
        other !== walker &&
        (!other.goal || other.blockedFor > 0) &&
        getFlatDistance(other.position, walker.position) < 1.2 * reach &&
        otherEnd &&
        getFlatDistance(otherEnd, end) < overlap * reach
      );
    });
  }
}
