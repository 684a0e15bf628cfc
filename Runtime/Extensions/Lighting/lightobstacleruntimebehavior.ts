import {
  fromScene,
  getBounds,
  getSceneHitBoxes,
  type Polygon,
  perScene,
  placePolygon,
  RuntimeBehavior,
  type RuntimeObject,
  registerBehavior,
  toScene,
} from '@runtime/engine';

const getObstacles = perScene(() => new Set<RuntimeObject>());

/** Makes an object cast shadows with its hit boxes. */
class LightObstacleRuntimeBehavior extends RuntimeBehavior {
  override onCreated(): void {
    if (this.activated()) this.onActivate();
  }
  override onActivate(): void {
    getObstacles(this.getScene()).add(this.owner);
  }
  override onDeActivate(): void {
    getObstacles(this.getScene()).delete(this.owner);
  }
  override onDestroy(): void {
    this.onDeActivate();
  }
}

/** The hit boxes of the obstacles that a light may reach, relative to the light. */
export function findLightObstacles(light: RuntimeObject, radius: number): Polygon[] {
  const square = [-radius, -radius, radius, -radius, radius, radius, -radius, radius];
  const area = getBounds(placePolygon(square, (x, y) => toScene(light, light.x + x, light.y + y)));
  const toLight = (sceneX: number, sceneY: number) => {
    const { x, y } = fromScene(light, sceneX, sceneY);
    return { x: x - light.x, y: y - light.y };
  };
  const found: Polygon[] = [];
  const carriers = light.getLineage().slice(0, -1);
  // A custom object doesn't stop the light that it carries.
  for (const obstacle of getObstacles(light.getScene()))
    if (!carriers.includes(obstacle))
      for (const box of getSceneHitBoxes(obstacle, ...area)) found.push(placePolygon(box, toLight));
  return found;
}

registerBehavior('Lighting::LightObstacleBehavior', LightObstacleRuntimeBehavior);
