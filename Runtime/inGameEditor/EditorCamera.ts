import { type Box3, PerspectiveCamera, Vector3 } from 'three';
import { type RuntimeScene, toDegrees, toRadians } from '../engine';
import type { EditorCameraState3D } from '../options';
import type { VisibleScreenArea } from './messages';

const wholeScreen: VisibleScreenArea = { minX: 0, minY: 0, maxX: 1, maxY: 1 };
const fieldOfView = 45;

/** Looks at a point of the scene, from a distance and two angles. Y goes down, as in the scene. */
export class EditorCamera {
  /** What it looks at. */
  readonly target = new Vector3();
  /** Around the vertical; 0 looks toward the top of a flat image. */
  private rotationAngle = 0;
  /** 90 looks straight down, like a 2D scene. */
  private elevationAngle = 45;
  distance = 1000;
  /** The same for what is drawn over the scene. */
  readonly lens = new PerspectiveCamera(fieldOfView);
  onMoved: () => void = () => {};

  getState(): EditorCameraState3D {
    const { target, rotationAngle, elevationAngle, distance } = this;
    const { x: positionX, y: positionY, z: positionZ } = target;
    return { cameraMode: 'orbit', positionX, positionY, positionZ, rotationAngle, elevationAngle, distance };
  }
  setState(state: EditorCameraState3D): void {
    this.target.set(state.positionX, state.positionY, state.positionZ);
    this.rotationAngle = state.rotationAngle;
    this.elevationAngle = state.elevationAngle;
    this.distance = Math.max(1, state.distance);
  }

  private getForward(): Vector3 {
    const tilt = toRadians(90 - this.elevationAngle);
    const turn = toRadians(this.rotationAngle);
    return new Vector3(Math.sin(tilt) * Math.sin(turn), -Math.sin(tilt) * Math.cos(turn), -Math.cos(tilt));
  }
  private getRight(): Vector3 {
    const turn = toRadians(this.rotationAngle);
    return new Vector3(Math.cos(turn), Math.sin(turn), 0);
  }
  private getUp(): Vector3 {
    // The scene is mirrored, so this is the other way round.
    return this.getForward().cross(this.getRight());
  }
  getEye(): Vector3 {
    return this.target.clone().addScaledVector(this.getForward(), -this.distance);
  }

  /** Applies this camera for the next frame. */
  applyTo(scene: RuntimeScene): void {
    const { lens, rotationAngle } = this;
    const eye = this.getEye();
    const tilt = 90 - this.elevationAngle;
    const [nearPlane, farPlane] = [Math.max(1, this.distance / 200), Math.max(20_000, this.distance * 4)];
    const worldScale = scene.getRenderer3DWorldScale();
    for (const layer of scene.getLayers()) {
      layer.setCameraX(eye.x);
      layer.setCameraY(eye.y);
      layer.setCameraRotation(rotationAngle);
      Object.assign(layer.camera3D, { rotationX: tilt, rotationY: 0, fieldOfView, nearPlane, farPlane });
      layer.setCameraZ(eye.z);
    }
    const game = scene.getGame();
    lens.near = nearPlane * worldScale;
    lens.far = farPlane * worldScale;
    lens.aspect = game.getResolutionWidth() / game.getResolutionHeight();
    lens.position.set(eye.x, -eye.y, eye.z);
    lens.rotation.set(toRadians(tilt), 0, -toRadians(rotationAngle), 'ZYX');
    lens.updateProjectionMatrix();
    lens.updateMatrixWorld();
  }

  // --- Movements, in fractions of the height of the screen

  private getSeenHeight(): number {
    return 2 * this.distance * Math.tan(toRadians(fieldOfView / 2));
  }
  turn(x: number, y: number): void {
    this.rotationAngle = (this.rotationAngle - x * 180) % 360;
    this.elevationAngle = Math.min(90, Math.max(-89, this.elevationAngle + y * 180));
    this.onMoved();
  }
  pan(x: number, y: number): void {
    const height = this.getSeenHeight();
    this.target.addScaledVector(this.getRight(), -x * height).addScaledVector(this.getUp(), y * height);
    this.onMoved();
  }
  fly(right: number, up: number, forward: number): void {
    const height = this.getSeenHeight();
    this.target
      .addScaledVector(this.getRight(), right * height)
      .addScaledVector(this.getForward(), forward * height);
    this.target.z += up * height;
    this.onMoved();
  }
  zoomBy(factor: number): void {
    this.distance = Math.max(1, this.distance / factor);
    this.onMoved();
  }
  /** 1 shows pixels of the scene as large as those of the screen. */
  setZoom(zoom: number, screenHeight: number): void {
    this.distance = Math.max(1, screenHeight / 2 / Math.tan(toRadians(fieldOfView / 2)) / zoom);
    this.onMoved();
  }
  lookAt(point: Vector3): void {
    this.target.copy(point);
    this.onMoved();
  }
  /** Sets the orbit target, without moving. */
  orbitAround(point: Vector3): void {
    const toPoint = point.clone().sub(this.getEye());
    this.distance = Math.max(1, toPoint.length());
    toPoint.normalize();
    this.elevationAngle = toDegrees(Math.asin(-toPoint.z));
    this.rotationAngle = toDegrees(Math.atan2(toPoint.x, -toPoint.y));
    this.target.copy(point);
    this.onMoved();
  }

  /** Looks at a box so that the free part of the screen shows all of it. */
  frame(box: Box3, area = wholeScreen, aspect = 1): void {
    const width = Math.max(0.1, area.maxX - area.minX) * aspect;
    const height = Math.max(0.1, area.maxY - area.minY);
    const radius = Math.max(10, box.getSize(new Vector3()).length() / 2);
    this.distance = (radius * 1.1) / (Math.tan(toRadians(fieldOfView / 2)) * Math.min(width, height));
    box.getCenter(this.target);
    // The middle of the free part isn't that of the screen.
    this.pan(((area.minX + area.maxX) / 2 - 0.5) * aspect, (area.minY + area.maxY) / 2 - 0.5);
  }
}
