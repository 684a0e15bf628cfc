import {
  ConfiguredBehavior,
  clamp,
  FloorWatch,
  lerp,
  type RuntimeObject,
  toDegrees,
  toRadians,
} from '@runtime/engine';
import { Euler, Matrix4, Vector3, type Vector3Like } from 'three';
import type { RuntimeObject3D } from '../../3D/A_RuntimeObject3D';
import { is3D } from '../../internal/objectKinds';
import { SoundVariants } from '../../internal/SoundVariants';
import { getCenter, getLoudness } from '../../internal/space';
import { defaultSurface, type SurfaceName } from '../../internal/surfaces';
import type {
  CharacterMove,
  CharacterPilot,
  PhysicsCharacter3DRuntimeBehavior,
  Solid,
} from '../../Physics3DBehavior/PhysicsCharacter3DRuntimeBehavior';
import { getSurfaceOf, isPointerLocked } from '../A_firstpersontools';
import { addPressedKeys, makeControls } from './controls';
import { Look } from './Look';
import { moveFreely } from './moveFreely';
import { controllerProperties } from './properties';
import { ViewFeel } from './ViewFeel';
import { Walk } from './Walk';

/** The frame of a first-person player: it reads the controls, moves, and places the camera after the events. */
export class Player
  extends ConfiguredBehavior(
    controllerProperties,
    'invertY',
    'sensitivity',
    'fieldOfView',
    'eyeHeight',
    'walkSpeed',
    'sprintSpeed',
    'crouchSpeed',
    'jumpHeight',
  )<RuntimeObject3D>
  implements CharacterPilot
{
  static readonly notSaved = ['isShapeCrouched', 'floorWatches'];

  /** For weapons: degrees added to the view, and a factor that narrows the field of view. */
  recoil = { yaw: 0, pitch: 0 };
  zoom = 1;

  protected pitch = 0;
  protected canLook = true;
  protected canMove = true;
  protected hasStepped = false;
  protected lastFootstepSurface = '';
  /** Without physics, also what is below it in the air. */
  protected floor: RuntimeObject | null = null;
  /** Where the floor was then: without physics, it carries the player along from there. */
  private floorAt: { x: number; y: number } | null = null;
  private readonly floorWatches = { x: new FloorWatch(), y: new FloorWatch() };
  /** What events simulate in a frame is obeyed in the next one. */
  protected nextControls = makeControls();
  protected readonly walk = new Walk();
  protected readonly feel = new ViewFeel();

  private readonly look = new Look();
  private readonly sounds = new SoundVariants();
  private isShapeCrouched = false;
  private groundZ: number | null = null;
  private layerFieldOfView: number | null = null;

  /** The 3D physics character that moves it, if there is an active one. */
  protected getCharacter(): PhysicsCharacter3DRuntimeBehavior | null {
    const character = this.owner.findBehavior<PhysicsCharacter3DRuntimeBehavior>(
      'Physics3D::PhysicsCharacter3D',
    );
    return character?.activated() && character.getPhysics()?.activated() ? character : null;
  }
  override onDeActivate(): void {
    this.owner
      .findBehavior<PhysicsCharacter3DRuntimeBehavior>('Physics3D::PhysicsCharacter3D')
      ?.setPilot(null);
    this.walk.stop();
    this.hasStepped = false;
    if (this.layerFieldOfView !== null) this.getLayer().camera3D.fieldOfView = this.layerFieldOfView;
  }
  override onDestroy(): void {
    if (this.activated()) this.onDeActivate();
  }

  override doStepPreEvents(): void {
    const { owner, properties, walk } = this;
    if (!is3D(owner)) return;
    const game = owner.getGame();
    const seconds = owner.getElapsedTime() / 1000;
    if (this.canLook && seconds > 0 && !owner.isSteeredElsewhere) {
      const { yaw, pitch } = this.look.read(
        game,
        properties,
        properties.lookWithoutLock || isPointerLocked(),
        seconds,
      );
      this.rotateView(yaw, pitch);
    } else this.look.forget();

    const controls = this.nextControls;
    this.nextControls = makeControls();
    if (properties.defaultControls && !owner.isSteeredElsewhere) addPressedKeys(controls, game.input);
    walk.beginFrame(this.canMove ? controls : makeControls(), properties, () => this.canStandUp());
    this.hasStepped = false;

    const character = this.getCharacter();
    character?.setPilot(this);
    if (walk.isCrouching !== this.isShapeCrouched) character?.getPhysics()?.invalidate();
    this.isShapeCrouched = walk.isCrouching;
    this.groundZ ??= Math.min(0, owner.getDrawableZ());
    if (character || seconds <= 0) return;
    const { floor, floorAt, floorWatches: watches } = this;
    const last = { isOnFloor: walk.isOnFloor, floor, floorAt, watches };
    this.onMoved(moveFreely(owner, this, this.groundZ, last, seconds), seconds);
  }
  override doStepPostEvents(): void {
    const { owner, properties, walk } = this;
    if (!is3D(owner)) return;
    this.feel.update(properties, walk, owner.getElapsedTime() / 1000);
    const play = (name: string) => {
      const loudness = owner.isSteeredElsewhere
        ? getLoudness(this.getScene(), properties.layer, getCenter(owner))
        : 1;
      this.sounds.play(owner.getGame(), name, properties.footstepVolume * loudness);
    };
    if (walk.hasJumped) play(properties.jumpSound);
    if (walk.landingSpeed > 0) play(properties.landSound || this.getFootstepSound());
    else if (this.hasStepped) play(this.getFootstepSound());
    if (!owner.isSteeredElsewhere) this.placeCamera();
  }

  // --- Moving

  getStepHeight(): number {
    return this.properties.stepHeight;
  }
  /** The corners of a box would catch on walls as the view turns. */
  adjustSolid(solid: Solid): void {
    const { size, offset } = solid;
    if (solid.kind === 'Box') {
      solid.kind = 'Capsule';
      solid.axis = 'z';
      size.x = size.y = Math.min(size.x, size.y, size.z);
    }
    const drop = this.walk.isCrouching ? clamp(this.getCrouchDrop(), 0, size.z - size.x) : 0;
    size.z -= drop;
    offset.z -= drop / 2;
  }
  plan(seconds: number): Vector3Like {
    const velocity = this.walk.plan(this.properties, this.owner.angle, seconds);
    if (!this.owner.isHeld('Z')) return velocity;
    this.walk.verticalSpeed = 0;
    return { ...velocity, z: 0 };
  }
  onMoved(move: CharacterMove, seconds: number): void {
    const { walk, feel, properties } = this;
    if (walk.isOnFloor && move.isOnFloor && properties.stairsSmoothing)
      feel.smoothRise(move.velocity.z * seconds, Math.abs(properties.stepHeight));
    walk.onMoved(move, seconds);
    this.floor = move.floor;
    this.floorAt = move.floor && { x: move.floor.x, y: move.floor.y };
    if (!move.isOnFloor) return;

    const stride =
      Math.max(1, properties.stepLength) * (walk.isCrouching ? 0.75 : walk.isSprinting ? 1.25 : 1);
    const before = feel.strides;
    feel.strides += (walk.speed * seconds) / stride;
    if (Math.floor(feel.strides) === Math.floor(before)) return;
    this.hasStepped = true;
    this.lastFootstepSurface = this.getSurfaceUnder();
  }
  private canStandUp(): boolean {
    const { owner } = this;
    const physics = this.getCharacter()?.getPhysics();
    if (!physics) return true;
    const reach = 0.35 * Math.min(owner.getWidth(), owner.getHeight());
    const feet = owner.getDrawableZ();
    const isObstacle = (object: RuntimeObject) => object !== owner;
    return [-reach, 0, reach].every((aside) =>
      [-reach, 0, reach].every((ahead) => {
        const [x, y] = [owner.getCenterXInScene() + aside, owner.getCenterYInScene() + ahead];
        return !physics.world.castRay(
          { x, y, z: feet + owner.getDepth() / 2 },
          { x, y, z: feet + owner.getDepth() },
          isObstacle,
        );
      }),
    );
  }

  getSurfaceUnder(): SurfaceName | '' {
    if (!this.walk.isOnFloor) return '';
    return (this.floor && getSurfaceOf(this.floor)) || defaultSurface;
  }
  private getFootstepSound(): string {
    const surface = this.getSurfaceUnder();
    return (surface && this.properties[`footstep${surface}`]) || this.properties.footstepDefault;
  }

  // --- The view

  rotateView(yaw: number, pitch: number): void {
    this.setViewAngles(this.owner.angle + yaw, this.pitch + pitch);
  }
  setViewAngles(yaw: number, pitch: number): void {
    if (!Number.isFinite(yaw + pitch)) return;
    this.owner.setAngle(yaw);
    this.pitch = clamp(
      pitch,
      Math.max(-90, this.properties.pitchMin),
      Math.min(90, this.properties.pitchMax),
    );
  }

  private getEyeHeight(given: number, share: number): number {
    return given > 0 || !is3D(this.owner) ? given : share * this.owner.getDepth();
  }
  private getCrouchDrop(): number {
    const { eyeHeight, crouchEyeHeight } = this.properties;
    return Math.max(0, this.getEyeHeight(eyeHeight, 0.88) - this.getEyeHeight(crouchEyeHeight, 0.55));
  }
  getCurrentEyeHeight(): number {
    return (
      this.getEyeHeight(this.properties.eyeHeight, 0.88) - lerp(0, this.getCrouchDrop(), this.feel.crouch)
    );
  }
  /** Where the camera is. */
  getEye(): Vector3 {
    const { owner } = this;
    const { right, up } = this.feel.getOffsets(this.properties);
    const yaw = toRadians(owner.angle);
    return new Vector3(
      owner.getCenterXInScene() - right * Math.sin(yaw),
      owner.getCenterYInScene() + right * Math.cos(yaw),
      (is3D(owner) ? owner.getDrawableZ() : 0) + this.getCurrentEyeHeight() + up,
    );
  }
  /** A unit vector, with the recoil but without the shake. */
  getForward(): Vector3 {
    const yaw = toRadians(this.owner.angle + this.recoil.yaw);
    const pitch = toRadians(this.pitch + this.recoil.pitch);
    return new Vector3(Math.cos(yaw) * Math.cos(pitch), Math.sin(yaw) * Math.cos(pitch), Math.sin(pitch));
  }
  getFieldOfView(): number {
    const { properties } = this;
    this.layerFieldOfView ??= this.getLayer().camera3D.fieldOfView;
    const base = properties.fieldOfView > 0 ? properties.fieldOfView : this.layerFieldOfView;
    return clamp((base + this.feel.getOffsets(properties).fieldOfView) / this.zoom, 1, 179);
  }

  private getLayer() {
    return this.getScene().getLayer(this.properties.layer);
  }
  private placeCamera(): void {
    const { owner, recoil } = this;
    const layer = this.getLayer();
    const { yaw, pitch, roll } = this.feel.getOffsets(this.properties);
    // A camera at rest looks down, with the top of its view toward -Y. Its angles have Y going up.
    const rotation = new Matrix4()
      .makeRotationZ(-toRadians(owner.angle + recoil.yaw + yaw + 90))
      .multiply(new Matrix4().makeRotationX(toRadians(90 + this.pitch + recoil.pitch + pitch)))
      .multiply(new Matrix4().makeRotationZ(-toRadians(roll)));
    const angles = new Euler().setFromRotationMatrix(rotation, 'ZYX');
    const eye = this.getEye();
    Object.assign(layer.camera3D, {
      rotationX: toDegrees(angles.x),
      rotationY: toDegrees(angles.y),
      fieldOfView: this.getFieldOfView(),
    });
    layer.setCameraRotation(-toDegrees(angles.z));
    layer.setCameraX(eye.x);
    layer.setCameraY(eye.y);
    layer.setCameraZ(eye.z);
  }
}
