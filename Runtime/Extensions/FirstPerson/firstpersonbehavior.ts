import {
  ConfiguredBehavior,
  clamp,
  perScene,
  registerBehavior,
  registerExtensionCallbacks,
  registerSavedClasses,
  toDegrees,
  toRadians,
} from '@runtime/engine';
import type { Object3D } from 'three';
import { findSurfaceName, lockPointer, releasePointer } from './A_firstpersontools';
import { isTouched } from './internal/Look';
import { Player } from './internal/Player';
import { surfaceProperties } from './internal/properties';
import { ViewFeel } from './internal/ViewFeel';
import { Walk } from './internal/Walk';

/** The controllers that have run in a scene's latest frame. Those of other players are seen like any object. */
const getControllers = perScene(() => new Set<FirstPersonController>());
let isLockedByClick = false;

/** What events can do with a first-person player. */
export class FirstPersonController extends Player {
  override doStepPostEvents(): void {
    super.doStepPostEvents();
    if (this.owner.isSteeredElsewhere) {
      getControllers(this.getScene()).delete(this);
      return;
    }
    getControllers(this.getScene()).add(this);
    const game = this.owner.getGame();
    if (!this.properties.lockPointerOnClick || !this.canLook) return;
    if (!game.input.isMouseButtonJustPressed('Left') || isTouched(game)) return;
    isLockedByClick = true;
    lockPointer();
  }
  override onDeActivate(): void {
    super.onDeActivate();
    getControllers(this.getScene()).delete(this);
  }

  // --- Look

  lookAtPosition(x: number, y: number, z: number): void {
    const way = this.getEye().negate().add({ x, y, z });
    const distance = Math.hypot(way.x, way.y);
    this.setViewAngles(
      distance > 0 ? toDegrees(Math.atan2(way.y, way.x)) : this.getYaw(),
      toDegrees(Math.atan2(way.z, distance)),
    );
  }
  enableLook(isEnabled: boolean): void {
    this.canLook = isEnabled;
  }
  isLookEnabled(): boolean {
    return this.canLook;
  }
  setInvertY(isInverted: boolean): void {
    this.properties.invertY = isInverted;
  }
  getSensitivity(): number {
    return this.properties.sensitivity;
  }
  setSensitivity(value: number): void {
    this.properties.sensitivity = value || 0;
  }
  setFieldOfView(value: number): void {
    this.properties.fieldOfView = value || 0;
  }
  setEyeHeight(value: number): void {
    this.properties.eyeHeight = value || 0;
  }
  getYaw(): number {
    return this.owner.angle;
  }
  getPitch(): number {
    return this.pitch;
  }
  getForwardX(): number {
    return this.getForward().x;
  }
  getForwardY(): number {
    return this.getForward().y;
  }
  getForwardZ(): number {
    return this.getForward().z;
  }
  getEyeX(): number {
    return this.getEye().x;
  }
  getEyeY(): number {
    return this.getEye().y;
  }
  getEyeZ(): number {
    return this.getEye().z;
  }
  shake(strength: number): void {
    this.feel.shake(strength);
  }

  // --- Movement

  enableMovement(isEnabled: boolean): void {
    this.canMove = isEnabled;
  }
  isMovementEnabled(): boolean {
    return this.canMove;
  }
  getWalkSpeed(): number {
    return this.properties.walkSpeed;
  }
  setWalkSpeed(speed: number): void {
    this.properties.walkSpeed = speed || 0;
  }
  getSprintSpeed(): number {
    return this.properties.sprintSpeed;
  }
  setSprintSpeed(speed: number): void {
    this.properties.sprintSpeed = speed || 0;
  }
  getCrouchSpeed(): number {
    return this.properties.crouchSpeed;
  }
  setCrouchSpeed(speed: number): void {
    this.properties.crouchSpeed = speed || 0;
  }
  setJumpHeight(height: number): void {
    this.properties.jumpHeight = height || 0;
  }
  push(x: number, y: number, z: number): void {
    if (Number.isFinite(x + y + z)) this.walk.push(x, y, z);
  }
  getSpeed(): number {
    return this.walk.speed;
  }
  getVerticalSpeed(): number {
    return this.walk.verticalSpeed;
  }

  // --- Controls

  simulateForward(): void {
    this.nextControls.forward = true;
  }
  simulateBack(): void {
    this.nextControls.back = true;
  }
  simulateLeft(): void {
    this.nextControls.left = true;
  }
  simulateRight(): void {
    this.nextControls.right = true;
  }
  simulateJump(): void {
    this.nextControls.jump = true;
  }
  simulateSprint(): void {
    this.nextControls.sprint = true;
  }
  simulateCrouch(): void {
    this.nextControls.crouch = true;
  }
  simulateStick(angle: number, force: number): void {
    if (!Number.isFinite(angle + force)) return;
    this.nextControls.stickForward = -Math.sin(toRadians(angle)) * clamp(force, 0, 1);
    this.nextControls.stickRight = Math.cos(toRadians(angle)) * clamp(force, 0, 1);
  }

  // --- State

  isMoving(): boolean {
    return this.walk.speed > 1 || (!this.walk.isOnFloor && this.walk.verticalSpeed !== 0);
  }
  isSprinting(): boolean {
    return this.walk.isSprinting;
  }
  isCrouching(): boolean {
    return this.walk.isCrouching;
  }
  isOnFloor(): boolean {
    return this.walk.isOnFloor;
  }
  isJumping(): boolean {
    return !this.walk.isOnFloor && this.walk.verticalSpeed > 0;
  }
  isFalling(): boolean {
    return !this.walk.isOnFloor && this.walk.verticalSpeed < 0;
  }
  hasJustLanded(): boolean {
    return this.walk.landingSpeed > 0;
  }
  hasJustJumped(): boolean {
    return this.walk.hasJumped;
  }
  hasMadeFootstep(): boolean {
    return this.hasStepped;
  }
  usesPhysics(): boolean {
    return this.getCharacter() !== null;
  }
  getLastFootstepSurface(): string {
    return this.lastFootstepSurface;
  }
}

export class SurfaceBehavior extends ConfiguredBehavior(surfaceProperties, 'surface') {
  getSurface(): string {
    return this.properties.surface;
  }
  setSurface(surface: string): void {
    this.properties.surface = findSurfaceName(surface) ?? surface;
  }
  isSurface(surface: string): boolean {
    return this.properties.surface === (findSurfaceName(surface) ?? surface);
  }
}

registerBehavior('FirstPerson::FirstPersonController', FirstPersonController);
registerBehavior('FirstPerson::Surface', SurfaceBehavior);
registerSavedClasses({ FirstPersonWalk: Walk, FirstPersonViewFeel: ViewFeel });

const hiddenViews: Object3D[] = [];
registerExtensionCallbacks('FirstPerson', {
  onScenePostEvents(scene) {
    // A menu needs its pointer back. The next level keeps the lock: its players run after its first events.
    if (!isLockedByClick || scene.hasJustBegun() || getControllers(scene).size > 0) return;
    isLockedByClick = false;
    releasePointer();
  },
  // Only the picture: for events and for shots, the object stays visible.
  onBeforeDraw(scene) {
    for (const { owner, properties } of getControllers(scene)) {
      const view = (owner.renderer as { view?: Object3D } | null)?.view;
      if (!properties.hideObject || !view?.isObject3D || !view.visible) continue;
      view.visible = false;
      hiddenViews.push(view);
    }
  },
  onAfterDraw() {
    for (const view of hiddenViews.splice(0)) view.visible = true;
  },
});
