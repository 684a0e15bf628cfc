import { draggableProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { RuntimeObject } from '../objects/RuntimeObject';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { type HeldPart, RuntimeBehavior } from './RuntimeBehavior';

const defaults = readPropertyValues(draggableProperties);

/** The object that each touch holds. When objects overlap, the one in front wins. */
const held = new WeakMap<RuntimeScene, Map<number, DraggableBehavior>>();

const isShown = (object: RuntimeObject): boolean =>
  !object.isHidden() && object.getRuntimeLayer().isVisible();

/** Lets the player drag an object with the mouse or a finger. */
export class DraggableBehavior extends RuntimeBehavior {
  private isPrecise = defaults.checkCollisionMask;
  private touch: number | null = null;
  /** The number of the frame in which the player last let go: events of that frame may deactivate the behavior, too. */
  #lastDrop = 0;
  /** From the touch to the object, on its layer. */
  private offsetX = 0;
  private offsetY = 0;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data);
    this.onHotReloading(data.content ?? {});
  }
  override onHotReloading({ checkCollisionMask = this.isPrecise }: BehaviorContent): void {
    this.isPrecise = Boolean(checkCollisionMask);
  }
  override onDeActivate(): void {
    this.drop();
  }
  override onDestroy(): void {
    this.drop();
  }

  override doStepPreEvents(): void {
    const { input } = this.owner.getGame();
    if (this.touch === null) {
      for (const touch of input.getStartedTouchIds()) this.tryToTake(touch);
      return;
    }
    const isHeld = input.getTouchIds().includes(this.touch);
    // A touch that ended in an earlier frame has no position any more: a short tap, or one that ended during a pause.
    if (isHeld || input.getEndedTouchIds().includes(this.touch)) this.follow(this.touch);
    if (isHeld) return;
    this.drop();
    this.#lastDrop = this.getScene().getFrameNumber();
  }

  private locate(touch: number): { x: number; y: number } {
    const { input } = this.owner.getGame();
    return this.owner.getRuntimeLayer().toLayer(input.getTouchX(touch), input.getTouchY(touch));
  }
  private follow(touch: number): void {
    const { x, y } = this.locate(touch);
    this.owner.setPosition(x + this.offsetX, y + this.offsetY);
  }
  private tryToTake(touch: number): void {
    const { owner } = this;
    if (this.touch !== null || !owner.getLineage().every(isShown)) return;
    const { x, y } = this.locate(touch);
    if (!(this.isPrecise ? owner.isPointInside(x, y) : owner.isNear(x, y, x, y))) return;

    const scene = this.getScene();
    const holders = held.get(scene) ?? new Map<number, DraggableBehavior>();
    held.set(scene, holders);
    const other = holders.get(touch);
    if (other && !owner.isInFrontOf(other.owner)) return;
    other?.drop();
    holders.set(touch, this);
    this.touch = touch;
    this.offsetX = owner.getX() - x;
    this.offsetY = owner.getY() - y;
  }
  private drop(): void {
    if (this.touch !== null) held.get(this.getScene())?.delete(this.touch);
    this.touch = null;
  }

  override holds(part: HeldPart): boolean {
    return part !== 'Z' && this.isDragged();
  }
  isDragged(): boolean {
    return this.touch !== null;
  }
  wasJustDropped(): boolean {
    return this.#lastDrop === this.getScene().getFrameNumber();
  }
}
