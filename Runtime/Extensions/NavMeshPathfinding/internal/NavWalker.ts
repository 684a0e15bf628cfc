import type { Kinds } from '@runtime/engine';
import { getFlatDistance } from '../../internal/getFlatDistance';

export type NavPoint = Readonly<{ x: number; y: number; z: number }>;

/** Someone who walks in a `NavWorld`. All its state is here, so it survives a rebuild and is part of saved games. */
export class NavWalker {
  static readonly kinds: Kinds = { nextNode: (value) => Number.isInteger(value) && (value as number) >= 0 };

  /** Where its feet are. Assign another object to teleport it. */
  position: NavPoint = { x: 0, y: 0, z: 0 };
  velocity = { x: 0, y: 0 };
  radius = 1;
  maxSpeed = 0;
  acceleration = 0;
  sightRange = 0;

  /** Where it was asked to go. Null when it stands. */
  goal: NavPoint | null = null;
  /** Whether its way there has yet to be searched. Until then, it goes on as before. */
  hasNewGoal = false;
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
    this.hasNewGoal = false;
  }

  /**
   * Counts a node as passed when the walker is beyond the line that halves its corner: avoiding others, it rarely steps
   * on one.
   */
  passNodes(): void {
    const { path, position } = this;
    while (this.nextNode < path.length - 1) {
      const node = path[this.nextNode]!;
      const from = path[this.nextNode - 1] ?? node;
      const to = path[this.nextNode + 1]!;
      const share = getFlatDistance(from, node) / getFlatDistance(node, to);
      const ahead =
        (node.x - position.x) * (node.x - from.x + (to.x - node.x) * share) +
        (node.y - position.y) * (node.y - from.y + (to.y - node.y) * share);
      if (ahead > 0 && getFlatDistance(node, position) > 0.1) return;
      this.nextNode++;
    }
  }
  /** How far it still has to go, or some distance that is longer than `enough`. */
  getWayLeft(enough: number): number {
    let left = 0;
    let from = this.position;
    for (let index = this.nextNode; index < this.path.length && left <= enough; index++) {
      left += getFlatDistance(from, this.path[index]!);
      from = this.path[index]!;
    }
    return left;
  }
  /** The place on its path that is that far ahead. */
  getPlaceAhead(distance: number): { x: number; y: number } {
    let from = this.position;
    let left = distance;
    for (let index = this.nextNode; index < this.path.length; index++) {
      const node = this.path[index]!;
      const length = getFlatDistance(from, node);
      if (length > left) {
        const share = left / length;
        return { x: from.x + (node.x - from.x) * share, y: from.y + (node.y - from.y) * share };
      }
      left -= length;
      from = node;
    }
    return from;
  }
}
