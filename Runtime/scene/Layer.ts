import type { LayerData } from '@core/tables/savedFormat';
import { toRadians } from '../angles';
import { makeColor } from '../colors';
import { EffectList } from '../effects/EffectList';
import { getChangedValues } from '../objects/custom/properties';
import { type Bounds, getBounds, getCorners, placePolygon } from '../objects/sceneCoordinates';
import type { Area, InstanceContainer } from './InstanceContainer';
import { scaleFrameTime } from './TimeManager';

export interface Point {
  x: number;
  y: number;
}

/** The extra state of a 3D camera. Angles are in degrees. */
export interface Camera3D {
  /** How high it is over the scene. Null where the zoom decides. */
  z: number | null;
  /** Tilts the view: toward the top of the image when positive. */
  rotationX: number;
  rotationY: number;
  fieldOfView: number;
  nearPlane: number;
  farPlane: number;
}

/** Converts points between the screen and the layer for a tilted camera. */
export interface Projection {
  toLayer(x: number, y: number): Point;
  toScreen(x: number, y: number): Point;
}

/** A layer with its camera. The camera's position is the point of the scene that it shows in the middle. */
export class Layer {
  static readonly notSaved: readonly string[] = [
    'name',
    'data',
    'projection',
    'seenGround',
    'shake',
    'keptInside',
  ];

  /** Only a hot reload changes it. */
  name: string;
  _cameraX: number;
  _cameraY: number;
  _cameraRotation = 0;
  _zoomFactor = 1;
  _hidden: boolean;
  _timeScale = 1;
  /** Moves the picture only, in pixels of the screen and degrees: events never see it. */
  shake = { x: 0, y: 0, angle: 0 };
  /** The area in which events keep the camera in this frame. */
  keptInside: Bounds | null = null;
  readonly camera3D: Camera3D;
  /** Set while the camera is tilted. */
  projection: Projection | null = null;
  /** What a tilted camera sees of the ground. */
  private seenGround: Bounds | null = null;
  readonly effects: EffectList;
  /** Nothing has moved the camera yet: what is anchored to the top left stays there when the screen changes. */
  wasCameraMoved = false;
  /** The center of the unmoved view, from the first move on. */
  private unmovedCenter: Point | null = null;
  /** The Z order of new objects, so that they are in front of the others. */
  private highestZOrder = 0;
  /** The ambient light of a lighting layer, 0xRRGGBB. */
  ambientColor: number;

  constructor(
    readonly container: InstanceContainer,
    public data: LayerData,
  ) {
    this.name = data.name;
    this._hidden = data.visibility === false;
    this.effects = new EffectList(data.effects);
    this.ambientColor = readAmbientColor(data);
    this.camera3D = readCamera3D(data);
    const { x, y } = this.getUnmovedCenter();
    this._cameraX = x;
    this._cameraY = y;
  }

  /** The layer was changed in the editor while the game runs. The camera stays where it is. */
  updateFrom(data: LayerData): void {
    if ((data.visibility === false) !== (this.data.visibility === false))
      this._hidden = data.visibility === false;
    const ambientColor = readAmbientColor(data);
    if (ambientColor !== readAmbientColor(this.data)) this.ambientColor = ambientColor;
    this.effects.updateFrom(this.data.effects, data.effects);
    Object.assign(this.camera3D, getChangedValues(readCamera3D(this.data), readCamera3D(data)));
    this.data = data;
  }

  getName(): string {
    return this.name;
  }
  isLightingLayer(): boolean {
    return this.data.isLightingLayer ?? false;
  }

  // --- Time

  getTimeScale(): number {
    return this._timeScale;
  }
  setTimeScale(scale: number): void {
    this._timeScale = Math.max(0, scale);
  }
  /** The elapsed time of this frame on the layer, in milliseconds. */
  getElapsedTime(): number {
    return scaleFrameTime(this.container.getElapsedTime(), this._timeScale);
  }

  // --- Visibility

  isVisible(): boolean {
    return !this._hidden;
  }
  show(isShown: boolean): void {
    this._hidden = !isShown;
  }

  // --- Camera

  /** Inside custom objects there is none. */
  hasCamera(): boolean {
    return true;
  }
  getCameraX(): number {
    return this._cameraX;
  }
  getCameraY(): number {
    return this._cameraY;
  }
  getCameraRotation(): number {
    return this._cameraRotation;
  }
  getCameraZoom(): number {
    return this.getZoomOn();
  }
  setCameraX(x: number): void {
    this.noteCameraMove();
    this._cameraX = x;
  }
  setCameraY(y: number): void {
    this.noteCameraMove();
    this._cameraY = y;
  }
  private noteCameraMove(): void {
    if (this.wasCameraMoved) return;
    this.unmovedCenter = this.getUnmovedCenter();
    this.wasCameraMoved = true;
  }
  setCameraRotation(rotation: number): void {
    this._cameraRotation = rotation;
  }
  setCameraZoom(zoom: number): void {
    this._zoomFactor = Math.max(0.0001, zoom);
    this.camera3D.z = null;
  }
  /** How high the camera is over the scene, in 3D. */
  getCameraZ(): number {
    return this.camera3D.z ?? this.getHeightOfFullSize() / this._zoomFactor;
  }
  setCameraZ(z: number): void {
    // Where the new height gives no zoom, the last one stays.
    this._zoomFactor = this.getCameraZoom();
    this.camera3D.z = z;
  }
  /** The camera height at which a scene pixel is as large as a screen pixel. */
  getHeightOfFullSize(screenHeight = this.container.getGame().getResolutionHeight()): number {
    return screenHeight / 2 / Math.tan(toRadians(this.camera3D.fieldOfView / 2));
  }
  /** In 3D, the zoom follows from the camera's height. */
  private getZoomOn(screenHeight?: number): number {
    const { z } = this.camera3D;
    return z !== null && z > 0 ? this.getHeightOfFullSize(screenHeight) / z : this._zoomFactor;
  }
  /** What the camera shows, in pixels of the scene. */
  getCameraWidth(): number {
    return this.container.getGame().getResolutionWidth() / this.getCameraZoom();
  }
  getCameraHeight(): number {
    return this.container.getGame().getResolutionHeight() / this.getCameraZoom();
  }

  /** The renderer calls it in each frame. */
  setProjection(projection: Projection | null): void {
    this.projection = projection;
    const game = this.container.getGame();
    const screen = getCorners(0, 0, game.getResolutionWidth(), game.getResolutionHeight());
    this.seenGround = projection && getBounds(placePolygon(screen, (x, y) => projection.toLayer(x, y)));
  }
  /** A box around all that the screen shows of the layer, and around `margin` pixels of the scene beside that. */
  getSeenBounds(margin: number): Bounds {
    const angle = toRadians(this._cameraRotation);
    const cos = Math.abs(Math.cos(angle));
    const sin = Math.abs(Math.sin(angle));
    const width = this.getCameraWidth();
    const height = this.getCameraHeight();
    const x = this._cameraX;
    const y = this._cameraY;
    const halfWidth = (width * cos + height * sin) / 2;
    const halfHeight = (width * sin + height * cos) / 2;
    // A tilted camera also sees what is between it and the ground.
    const [left, top, right, bottom] = this.seenGround ?? [x, y, x, y];
    return [
      Math.min(left, x - halfWidth) - margin,
      Math.min(top, y - halfHeight) - margin,
      Math.max(right, x + halfWidth) + margin,
      Math.max(bottom, y + halfHeight) + margin,
    ];
  }

  /** Follows the camera of the base layer when it should, at the end of each frame. */
  followBaseLayer(): void {
    if (!this.data.followBaseLayerCamera || this.name === '') return;
    const base = this.container.getLayer('');
    this._cameraX = base._cameraX;
    this._cameraY = base._cameraY;
    this._cameraRotation = base._cameraRotation;
    this._zoomFactor = base._zoomFactor;
    this.shake = base.shake;
    const { nearPlane, farPlane } = this.camera3D;
    Object.assign(this.camera3D, base.camera3D, { nearPlane, farPlane });
  }

  onResolutionChanged(oldWidth: number, oldHeight: number): void {
    if (this.wasCameraMoved || !isTopLeftAnchored(this.data)) return;
    const oldZoom = this.getZoomOn(oldHeight);
    this._cameraX += (this.getCameraWidth() - oldWidth / oldZoom) / 2;
    this._cameraY += (this.getCameraHeight() - oldHeight / oldZoom) / 2;
  }
  getSaveState(): [width: number, height: number] {
    const game = this.container.getGame();
    return [game.getResolutionWidth(), game.getResolutionHeight()];
  }
  /** The window may have had another size when the game was saved. */
  onRestored([width, height]: [width: number, height: number]): void {
    this.onResolutionChanged(width, height);
  }

  /** What the camera shows as long as nothing moves it, at the resolution of the game now or the initial one. */
  getUnmovedView(isOriginal: boolean): Area {
    const game = this.container.getGame();
    if (isOriginal)
      return { left: 0, top: 0, right: game.getOriginalWidth(), bottom: game.getOriginalHeight() };
    const { x, y } = this.getUnmovedCenter();
    const halfWidth = game.getResolutionWidth() / 2;
    const halfHeight = game.getResolutionHeight() / 2;
    return { left: x - halfWidth, top: y - halfHeight, right: x + halfWidth, bottom: y + halfHeight };
  }
  private getUnmovedCenter(): Point {
    if (this.unmovedCenter) return this.unmovedCenter;
    const game = this.container.getGame();
    // Saves of earlier releases don't have the center of a camera that was moved.
    return isTopLeftAnchored(this.data) && !this.wasCameraMoved
      ? { x: game.getResolutionWidth() / 2, y: game.getResolutionHeight() / 2 }
      : { x: game.getOriginalWidth() / 2, y: game.getOriginalHeight() / 2 };
  }

  /** Converts from game screen coordinates, 0;0 at the top left, to the layer. */
  toLayer(x: number, y: number): Point {
    if (this.projection) return this.projection.toLayer(x, y);
    const game = this.container.getGame();
    const zoom = this.getCameraZoom();
    const fromMiddleX = (x - game.getResolutionWidth() / 2) / zoom;
    const fromMiddleY = (y - game.getResolutionHeight() / 2) / zoom;
    const cos = Math.cos(toRadians(this._cameraRotation));
    const sin = Math.sin(toRadians(this._cameraRotation));
    return {
      x: this._cameraX + fromMiddleX * cos - fromMiddleY * sin,
      y: this._cameraY + fromMiddleX * sin + fromMiddleY * cos,
    };
  }
  toScreen(x: number, y: number): Point {
    if (this.projection) return this.projection.toScreen(x, y);
    const game = this.container.getGame();
    const zoom = this.getCameraZoom();
    const fromCameraX = (x - this._cameraX) * zoom;
    const fromCameraY = (y - this._cameraY) * zoom;
    const cos = Math.cos(toRadians(-this._cameraRotation));
    const sin = Math.sin(toRadians(-this._cameraRotation));
    return {
      x: game.getResolutionWidth() / 2 + fromCameraX * cos - fromCameraY * sin,
      y: game.getResolutionHeight() / 2 + fromCameraX * sin + fromCameraY * cos,
    };
  }

  // --- Z order of new objects

  noteZOrder(zOrder: number): void {
    if (zOrder > this.highestZOrder) this.highestZOrder = zOrder;
  }
  getZOrderOfNewObjects(): number {
    return this.container.getGame().areNewObjectsAtZOrderZero() ? 0 : this.highestZOrder + 1;
  }
}

const readAmbientColor = (data: LayerData): number =>
  makeColor(data.ambientLightColorR ?? 200, data.ambientLightColorG ?? 200, data.ambientLightColorB ?? 200);

const readCamera3D = (data: LayerData): Camera3D => ({
  z: null,
  rotationX: 0,
  rotationY: 0,
  fieldOfView: data.camera3DFieldOfView ?? 45,
  nearPlane: data.camera3DNearPlaneDistance ?? 3,
  farPlane: data.camera3DFarPlaneDistance ?? 10000,
});

const isTopLeftAnchored = (data: LayerData): boolean =>
  data.defaultCameraBehavior === 'top-left-anchored-if-never-moved';
