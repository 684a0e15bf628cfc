import {
  type InstanceContainer,
  type Polygon,
  RuntimeBehavior,
  type RuntimeObject,
  registerBehavior,
} from '@runtime/engine';

const obstaclesOf = new WeakMap<InstanceContainer, Set<RuntimeObject>>();

/** Makes an object cast shadows with its hit boxes. */
class LightObstacleRuntimeBehavior extends RuntimeBehavior {
  override onCreated(): void {
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    const { owner } = this;
    obstaclesOf.set(owner.container, (obstaclesOf.get(owner.container) ?? new Set()).add(owner));
  }
  override onDeActivate(): void {
    obstaclesOf.get(this.owner.container)?.delete(this.owner);
  }
  override onDestroy(): void {
    this.onDeActivate();
  }
}

/** The hit boxes of the obstacles that a light may reach, relative to the light. */
export function findLightObstacles(light: RuntimeObject, radius: number): Polygon[] {
  const { x, y } = light;
  const area = [x - radius, y - radius, x + radius, y + radius] as const;
  const found: Polygon[] = [];
  for (const obstacle of obstaclesOf.get(light.container) ?? [])
    if (obstacle.isNear(...area))
      for (const box of obstacle.getHitBoxesAround(...area))
        found.push(box.map((at, i) => at - (i % 2 ? y : x)));
  return found;
}

registerBehavior('Lighting::LightObstacleBehavior', LightObstacleRuntimeBehavior);
