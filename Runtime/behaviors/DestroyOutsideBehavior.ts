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
    const isWithin = (distance: number) =>
      owner.isNear(...owner.getRuntimeLayer().getSeenBounds(extraBorder + distance));
    if (isWithin(0)) this.hasBeenNear = true;
    else if (this.hasBeenNear || (this.hasGoneFar() && !isWithin(farAway))) owner.deleteFromScene();
  }
  /** What has come nearer to the middle of the view is still on its way. */
  private hasGoneFar(): boolean {
    const x = this.owner.getX();
    const y = this.owner.getY();
    this.start ??= { x, y };
    const { start } = this;
    if (Math.hypot(x - start.x, y - start.y) <= farAway) return false;
    const [left, top, right, bottom] = this.owner.getRuntimeLayer().getSeenBounds(0);
    const middleX = (left + right) / 2;
    const middleY = (top + bottom) / 2;
    return Math.hypot(x - middleX, y - middleY) > Math.hypot(start.x - middleX, start.y - middleY);
  }

  getExtraBorder(): number {
    return this.extraBorder;
  }
  setExtraBorder(border: number): void {
    this.extraBorder = border;
  }
}
