import type Jolt from 'jolt-physics';
import { Box3 } from 'three';
import { readRotation, readVector } from './joltVectors';
import type { SimulatedBehavior } from './SimulatedBehavior';

/** In meters per second. */
const slowestShot = 0.1;

/**
 * What events create inside of a character or a vehicle, such as its shots. It goes through that before it has left: it would
 * be thrown aside. Events see the two touch, since it can also have been shot at that from nearby.
 */
export class Shots {
  private readonly origins = new Map<SimulatedBehavior, SimulatedBehavior[]>();

  isLeaving(shot: SimulatedBehavior, origin: SimulatedBehavior): boolean {
    return this.origins.get(shot)?.includes(origin) ?? false;
  }
  findLeaving(origin: SimulatedBehavior): Jolt.Body[] {
    const found: Jolt.Body[] = [];
    for (const [{ body }, origins] of this.origins) if (body && origins.includes(origin)) found.push(body);
    return found;
  }
  /** `around` are those whose bounds contain its middle. */
  add(shot: SimulatedBehavior, around: SimulatedBehavior[]): void {
    const isMoving = shot.body!.GetLinearVelocity().LengthSq() > 0;
    // Crates that are created in a pile push each other apart.
    const origins = around.filter(
      (other) => (other.driver || (isMoving && !other.body?.IsStatic())) && isInside(shot, other),
    );
    if (origins.length > 0) this.origins.set(shot, origins);
  }
  /** Forgets what is outside by now, or stays inside: coins that are poured out at one place push each other apart. */
  update(): void {
    for (const [shot, origins] of this.origins) {
      const bounds = shot.body?.GetWorldSpaceBounds();
      const left = origins.filter(
        (other) =>
          bounds &&
          other.body?.GetWorldSpaceBounds().OverlapsAABox(bounds) &&
          (other.driver || isParting(shot, other)),
      );
      if (left.length > 0) this.origins.set(shot, left);
      else this.origins.delete(shot);
    }
  }
}

function isParting({ body }: SimulatedBehavior, { body: other }: SimulatedBehavior): boolean {
  const [speed, otherSpeed] = [body!, other!].map((each) => readVector(each.GetLinearVelocity()));
  return speed!.distanceTo(otherSpeed!) > slowestShot;
}

/** Whether the middle of a body is in the box around the other one, which turns with it. */
function isInside({ body }: SimulatedBehavior, { body: other }: SimulatedBehavior): boolean {
  if (!body || !other) return false;
  const { mMin, mMax } = other.GetShape().GetLocalBounds();
  const middle = readVector(body.GetPosition())
    .sub(readVector(other.GetCenterOfMassPosition()))
    .applyQuaternion(readRotation(other.GetRotation()).invert());
  return new Box3(readVector(mMin), readVector(mMax)).containsPoint(middle);
}
