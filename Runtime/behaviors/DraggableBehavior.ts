import { draggableProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorContent, BehaviorData } from '@core/tables/savedFormat';
import type { Touch } from '../input/InputManager';
import type { RuntimeObject } from '../objects/RuntimeObject';
import type { Point } from '../scene/Layer';
import { type HeldPart, RuntimeBehavior } from './RuntimeBehavior';

const defaults = readPropertyValues(draggableProperties);

/** The object that each touch holds. When objects overlap, the one in front wins. */
const held = new WeakMap<Touch, DraggableBehavior>();

/** Lets the player drag an object with the mouse or a finger. */
export class DraggableBehavior extends RuntimeBehavior {
  private isPrecise = defaults.checkCollisionMask;
  #touch: Touch | null = null;
  /** Until the end of the frame, also when its events deactivate the behavior. */
  #wasJustDropped = false;
  /** Where events last found the object, once a touch had moved it. */
  #found: Point | null = null;
  /** From the camera to the point that the player has taken. */
  #distance = 0;
  /** From the touch to the object, on its layer. */
  private offsetX = 0;
  private offsetY = 0;
  /** Of the point that the player has taken. */
  private height = 0;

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
    const touch = this.#touch;
    if (touch) {
      // One that ended in an earlier frame moves nothing any more: a short tap, or one that ended during a pause.
      const isLast = !input.isTouching(touch);
      if (input.wasTouching(touch)) this.follow(touch, isLast);
      if (!isLast) return;
      this.drop();
      this.#wasJustDropped = true;
      this.getScene().runAtEndOfStep(() => {
        this.#wasJustDropped = false;
      });
    }
    for (const id of input.getStartedTouchIds()) this.tryToTake(input.getTouch(id)!);
  }

  private follow(touch: Touch, isLast: boolean): void {
    const { owner } = this;
    const place = owner.findPlaceAt(touch, this.height);
    if (!place) return;
    const next = { x: place.x + this.offsetX, y: place.y + this.offsetY };
    // Events that keep what is dragged on a track, such as the knob of a slider, do so no longer once it is dropped.
    if (isLast && this.#found) {
      if (owner.getX() !== this.#found.x) next.x = owner.getX();
      if (owner.getY() !== this.#found.y) next.y = owner.getY();
    }
    owner.setPosition(next.x, next.y);
    this.getScene().runBeforeEvents(() => {
      this.#found = { x: owner.getX(), y: owner.getY() };
    });
  }
  private tryToTake(touch: Touch): void {
    const { owner } = this;
    if (this.#touch || owner.isHidden() || !owner.isPlaceShown()) return;
    const taken = owner.findSeenPoint(touch, this.isPrecise);
    if (!taken) return;

    const other = held.get(touch);
    if (other && !owner.isInFrontOf(other.owner, other.#distance - taken.distance)) return;
    other?.drop();
    held.set(touch, this);
    this.#touch = touch;
    this.#found = null;
    this.#distance = taken.distance;
    this.offsetX = owner.getX() - taken.x;
    this.offsetY = owner.getY() - taken.y;
    this.height = taken.z;
  }
  private drop(): void {
    if (this.#touch) held.delete(this.#touch);
    this.#touch = null;
  }

  override holds(part: HeldPart): boolean {
    return part !== 'Z' && this.isDragged();
  }
  isDragged(): boolean {
    return this.#touch !== null;
  }
  wasJustDropped(): boolean {
    return this.#wasJustDropped;
  }
}
