import { type RuntimeObject, random, randomFloat } from '@runtime/engine';
import type { Vector3Like } from 'three';
import { findNamedObjects } from '../../internal/findNamedObjects';
import { is3D } from '../../internal/objectKinds';
import type { Mind } from './Mind';
import { getFeet } from './Senses';

function getOrder(point: RuntimeObject): number {
  const variables = point.getVariables();
  return variables.has('Order') ? variables.get('Order').getAsNumber() : 0;
}

export function getRandomPointAround({ x, y, z }: Vector3Like, radius: number): Vector3Like {
  const angle = randomFloat(2 * Math.PI);
  const distance = radius * (0.4 + randomFloat(0.6));
  return { x: x + distance * Math.cos(angle), y: y + distance * Math.sin(angle), z };
}

/** Where an enemy goes when nothing disturbs it. */
export class Patrol {
  points: RuntimeObject[] = [];
  private index = 0;
  private direction = 1;

  /** Takes the closest route, and starts at its closest point. */
  chooseRoute({ owner, properties }: Mind): void {
    const routes = findNamedObjects(owner.getScene(), properties.patrolRoute);
    const all = routes.flat();
    if (properties.hidePatrolPoints) for (const point of all) point.hide();
    const [closest] = all.sort((a, b) => owner.getDistanceToObject(a) - owner.getDistanceToObject(b));
    const route = routes.find((points) => closest && points.includes(closest)) ?? [];
    this.points = [...route].sort((a, b) => getOrder(a) - getOrder(b) || a.id - b.id);
    this.index = closest ? this.points.indexOf(closest) : 0;
  }

  /** Null for a guard, which stays at its post. */
  getGoal({ post, properties }: Mind): Vector3Like | null {
    this.points = this.points.filter((point) => !point.wasDeleted());
    const point = this.points[this.index % this.points.length];
    if (point)
      return is3D(point)
        ? getFeet(point)
        : { x: point.getCenterXInScene(), y: point.getCenterYInScene(), z: post.z };
    return properties.wanderRadius > 0 ? getRandomPointAround(post, properties.wanderRadius) : null;
  }

  advance(mode: string): void {
    const count = this.points.length;
    if (count < 2) return;
    if (mode === 'BackAndForth') {
      if (!this.points[this.index + this.direction]) this.direction *= -1;
      this.index = Math.max(0, this.index + this.direction) % count;
    } else this.index = (this.index + 1 + (mode === 'Random' ? random(count - 2) : 0)) % count;
  }
}
