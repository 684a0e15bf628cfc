import { destroyOutsideProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import type { Point } from '../scene/Layer';
import { RuntimeBehavior } from './RuntimeBehavior';

const defaults = readPropertyValues(destroyOutsideProperties);

/** What has gone that far, and is that far from the view, won't come near it any more. In pixels. */
const farAway = 10_000;

/** Deletes an object that has gone far from what the camera of its layer shows. */
export class DestroyOutsideBehavior extends RuntimeBehavior {
  private extraBorder = defaults.extraBorder;
  /** Objects further along a level wait there for the camera. */
  private hasBeenNear = false;
  /** Where it was first seen far outside. */
  private start: Point | null = null;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.onHotReloading(data.content ?? {});
  }
  override onHotReloading({ extraBorder = this.extraBorder }: BehaviorContent): void {
    this.extraBorder = Number(extraBorder);
  }

  override doStepPostEvents(): void {
    const { owner, extraBorder } = this;
    const layer = owner.getRuntimeLayer();
    // A rotated camera may show more in each direction.
    const isTurned = layer.getCameraRotation() % 180 !== 0;
    const diagonal = Math.hypot(layer.getCameraWidth(), layer.getCameraHeight());
    const halfWidth = (isTurned ? diagonal : layer.getCameraWidth()) / 2 + extraBorder;
    const halfHeight = (isTurned ? diagonal : layer.getCameraHeight()) / 2 + extraBorder;
    const x = layer.getCameraX();
    const y = layer.getCameraY();
    const isWithin = (distance: number) =>
      owner.isNear(
        x - halfWidth - distance,
        y - halfHeight - distance,
        x + halfWidth + distance,
        y + halfHeight + distance,
      );
    if (isWithin(0)) this.hasBeenNear = true;
    else if (this.hasBeenNear || (this.hasGoneFar(x, y) && !isWithin(farAway))) owner.deleteFromScene();
  }
  /** What has come nearer to the camera is still on its way. */
  private hasGoneFar(cameraX: number, cameraY: number): boolean {
    const x = this.owner.getX();
    const y = this.owner.getY();
    this.start ??= { x, y };
    const { start } = this;
    return (
      Math.hypot(x - start.x, y - start.y) > farAway &&
      Math.hypot(x - cameraX, y - cameraY) > Math.hypot(start.x - cameraX, start.y - cameraY)
    );
  }

  getExtraBorder(): number {
    return this.extraBorder;
  }
  setExtraBorder(border: number): void {
    this.extraBorder = border;
  }
}
