import { topDownMovementProperties } from '@core/tables/behaviorProperties';
import { readPropertyValues } from '@core/tables/propertyValues';
import type { BehaviorData } from '@core/tables/savedFormat';
import { toDegrees, toRadians } from '../angles';
import { moveToward } from '../numbers';
import type { RuntimeObject } from '../objects/RuntimeObject';
import { SteeredBehavior } from './SteeredBehavior';

/** Speeds are in pixels or degrees per second. */
const defaults = readPropertyValues(topDownMovementProperties);

/** Moves an object in all directions, as seen from above. */
export class TopDownMovementBehavior extends SteeredBehavior<typeof defaults> {
  private speedX = 0;
  private speedY = 0;
  private movementAngle = 0;
  private isTurningAround = false;
  /** Where the keys and sticks of this frame point, and how far. */
  private inputX = 0;
  private inputY = 0;
  /** How far events have pushed the owner out of others since the last frame. */
  private pushedX = 0;
  private pushedY = 0;
  /** Without diagonals, the key that was pressed last wins. */
  private wasVertical = false;

  constructor(owner: RuntimeObject, data: BehaviorData) {
    super(owner, data, defaults);
  }
  override onDeActivate(): void {
    this.speedX = 0;
    this.speedY = 0;
    this.isTurningAround = false;
  }

  override doStepPreEvents(): void {
    const { owner, settings } = this;
    const seconds = owner.getElapsedTime() / 1000;
    if (settings.useDefaultControls && !owner.isSteeredElsewhere) this.readKeys();
    this.chooseDirection();

    // It counts as moving all the while, although it can stand still for a frame in between.
    this.isTurningAround = this.speedX * this.inputX < 0 || this.speedY * this.inputY < 0;
    this.changeSpeed(seconds);
    this.inputX = 0;
    this.inputY = 0;
    this.pushedX = 0;
    this.pushedY = 0;

    if (this.getSpeed() === 0) return;
    owner.setPosition(owner.getX() + this.speedX * seconds, owner.getY() + this.speedY * seconds);
    this.movementAngle = toDegrees(Math.atan2(this.speedY, this.speedX));
    if (settings.rotateObject)
      owner.rotateTowardAngle(this.movementAngle + settings.angleOffset, settings.angularMaxSpeed);
  }

  private changeSpeed(seconds: number): void {
    const { inputX, inputY, settings } = this;
    // A wall has stopped it: only who goes on walking into it keeps that speed.
    if (this.speedX * this.pushedX < 0 && inputX * this.pushedX >= 0) this.speedX = 0;
    if (this.speedY * this.pushedY < 0 && inputY * this.pushedY >= 0) this.speedY = 0;
    const length = Math.hypot(inputX, inputY);
    if (length === 0) {
      const speed = this.getSpeed();
      const part = speed && moveToward(speed, 0, settings.deceleration * seconds) / speed;
      this.speedX *= part;
      this.speedY *= part;
      return;
    }
    const [wayX, wayY] = [inputX / length, inputY / length];
    const target = Math.min(1, length) * settings.maxSpeed;
    const steer = (speed: number, way: number) =>
      way === 0 && !settings.allowDiagonals
        ? 0
        : this.getNextSpeed(speed, way * target, settings.acceleration * Math.abs(way), seconds);
    this.speedX = steer(this.speedX, wayX);
    this.speedY = steer(this.speedY, wayY);
  }
  override onPushedOut(x: number, y: number): void {
    this.pushedX += x;
    this.pushedY += y;
  }

  private readKeys(): void {
    const { input } = this.owner.getGame();
    if (input.isKeyPressed('Left')) this.simulateLeftKey();
    if (input.isKeyPressed('Right')) this.simulateRightKey();
    if (input.isKeyPressed('Up')) this.simulateUpKey();
    if (input.isKeyPressed('Down')) this.simulateDownKey();
  }
  private chooseDirection(): void {
    const isDiagonal = this.inputX !== 0 && this.inputY !== 0;
    if (!isDiagonal) this.wasVertical = this.inputY !== 0;
    else if (!this.settings.allowDiagonals) {
      // The direction that is new is the one that was meant.
      if (this.wasVertical) this.inputY = 0;
      else this.inputX = 0;
    }
  }

  simulateLeftKey(): void {
    this.inputX = Math.max(-1, this.inputX - 1);
  }
  simulateRightKey(): void {
    this.inputX = Math.min(1, this.inputX + 1);
  }
  simulateUpKey(): void {
    this.inputY = Math.max(-1, this.inputY - 1);
  }
  simulateDownKey(): void {
    this.inputY = Math.min(1, this.inputY + 1);
  }
  /** `force` goes from 0 to 1. */
  simulateStick(angle: number, force: number): void {
    let [x, y] = [Math.cos(toRadians(angle)), Math.sin(toRadians(angle))];
    // No stick points exactly along an axis.
    if (!this.settings.allowDiagonals)
      [x, y] = Math.abs(x) > Math.abs(y) ? [Math.sign(x), 0] : [0, Math.sign(y)];
    this.inputX = x * Math.min(1, Math.max(0, force));
    this.inputY = y * Math.min(1, Math.max(0, force));
  }

  isMoving(): boolean {
    return this.isTurningAround || this.getSpeed() > 0;
  }
  getSpeed(): number {
    return Math.hypot(this.speedX, this.speedY);
  }
  getMovementAngle(): number {
    return this.movementAngle;
  }
  getAngularMaxSpeed(): number {
    return this.settings.angularMaxSpeed;
  }
  setAngularMaxSpeed(speed: number): void {
    this.settings.angularMaxSpeed = speed;
  }
}
