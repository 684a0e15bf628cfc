import type { SimulatedBehavior } from './SimulatedBehavior';

/**
 * What events create inside of a character or a car, such as its shots. The two don't touch before it has left: it would
 * be thrown aside.
 */
export class Shots {
  private readonly origins = new Map<SimulatedBehavior, SimulatedBehavior>();

  /** Both have bodies. */
  add(shot: SimulatedBehavior, origin: SimulatedBehavior): void {
    this.origins.set(shot, origin);
  }
  isLeaving(shot: SimulatedBehavior, origin: SimulatedBehavior): boolean {
    return this.origins.get(shot) === origin;
  }
  /** Forgets those that are outside by now. */
  update(): void {
    for (const [shot, origin] of this.origins) {
      const [bounds, others] = [shot, origin].map(({ body }) => body?.GetWorldSpaceBounds());
      if (!bounds || !others?.OverlapsAABox(bounds)) this.origins.delete(shot);
    }
  }
}
