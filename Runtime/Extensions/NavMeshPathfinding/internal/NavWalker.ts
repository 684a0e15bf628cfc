import { getFlatDistance } from '../../internal/getFlatDistance';

export type NavPoint = Readonly<{ x: number; y: number; z: number }>;

/** Someone who walks in a `NavWorld`. All its state is here, so it survives a rebuild and is part of saved games. */
export class NavWalker {
  /** Where its feet are. Assign another object to teleport it. */
  position: NavPoint = { x: 0, y: 0, z: 0 };
  velocity = { x: 0, y: 0 };
  radius = 1;
  maxSpeed = 0;
  acceleration = 0;
  sightRange = 0;

  /** Where it was asked to go. Null when it stands. */
  goal: NavPoint | null = null;
  /** Where it was going when its way was shut. It goes on once there is a way again. */
  lostGoal: NavPoint | null = null;
  /** Whether it goes as far as it can toward a goal that can't be reached. */
  acceptsPartialPaths = false;
  path: NavPoint[] = [];
  nextNode = 0;
  isPathFound = false;
  hasArrived = false;
  /** Seconds for which others have kept it from the end of its path. */
  blockedFor = 0;

  getSpeed(): number {
    return Math.hypot(this.velocity.x, this.velocity.y);
  }
  stop(): void {
    this.goal = null;
    this.lostGoal = null;
  }

  /** Counts a node as passed when the walker is beside it: avoiding others, it rarely steps on one. */
  passNodes(): void {
    const { path, position } = this;
    while (this.nextNode < path.length - 1) {
      const node = path[this.nextNode]!;
      const previous = path[this.nextNode - 1] ?? node;
      const ahead =
        (node.x - position.x) * (node.x - previous.x) + (node.y - position.y) * (node.y - previous.y);
      if (ahead > 0 && getFlatDistance(node, position) > this.radius) return;
      this.nextNode++;
    }
  }
}
