import { destroyOutsideProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { RuntimeBehavior } from './RuntimeBehavior';

const defaults = readPropertyValues(destroyOutsideProperties);

/** Deletes an object that has gone far from what the camera of its layer shows. */
export class DestroyOutsideBehavior extends RuntimeBehavior {
  private extraBorder = defaults.extraBorder;
  /** Objects further along a level wait there for the camera. */
  private hasBeenNear = false;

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
    if (owner.isNear(x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight)) this.hasBeenNear = true;
    else if (this.hasBeenNear) owner.deleteFromScene();
  }

  getExtraBorder(): number {
    return this.extraBorder;
  }
  setExtraBorder(border: number): void {
    this.extraBorder = border;
  }
}
