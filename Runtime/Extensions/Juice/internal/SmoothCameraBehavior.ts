import {
  type Bounds,
  ConfiguredBehavior,
  clamp,
  getBounds,
  lerp,
  perScene,
  placePolygon,
  toScene,
} from '@runtime/engine';
import { cameraZoneProperties, smoothCameraProperties } from './properties';

const getZones = perScene(() => new Set<CameraZoneBehavior>());
const getCameras = perScene(() => new Set<SmoothCameraBehavior>());

export class CameraZoneBehavior extends ConfiguredBehavior(cameraZoneProperties) {
  static readonly changesOwner = true;

  override onCreated(): void {
    getZones(this.getScene()).add(this);
    if (this.properties.hideAtStart) this.owner.hide();
  }
  override onDestroy(): void {
    getZones(this.getScene()).delete(this);
  }
  getSceneBounds(): Bounds {
    const { owner } = this;
    const [left, top, right, bottom] = [owner.getLeft(), owner.getTop(), owner.getRight(), owner.getBottom()];
    const corners = [left, top, right, top, right, bottom, left, bottom];
    return getBounds(placePolygon(corners, (x, y) => toScene(owner, x, y)));
  }
}

/** Smoothing is the share of the distance that is left after a 60th of a second. */
const approach = (from: number, to: number, smoothing: number, seconds: number): number =>
  lerp(to, from, clamp(smoothing, 0, 0.999) ** (seconds * 60));

/** Where the view is larger than the range, it is centered on it. */
const keepInside = (center: number, size: number, min: number, max: number): number =>
  size >= max - min ? (min + max) / 2 : clamp(center, min + size / 2, max - size / 2);

/** Slower than this, in pixels per second, the object counts as standing. */
const minSpeed = 20;

export class SmoothCameraBehavior extends ConfiguredBehavior(
  smoothCameraProperties,
  'boundsLeft',
  'boundsTop',
  'boundsRight',
  'boundsBottom',
  'lookAheadX',
  'lookAheadY',
  'offsetX',
  'offsetY',
  'smoothingX',
  'smoothingY',
  'deadZoneWidth',
  'deadZoneHeight',
  'layer',
) {
  /** The center of the dead zone, which the object drags along. */
  private focus: { x: number; y: number } | null = null;
  private last = { x: 0, y: 0 };
  private ahead = { x: 0, y: 0 };
  /** It keeps looking the way that the object last walked. */
  private directionX = 0;
  private target = { x: 0, y: 0 };

  override onCreated(): void {
    getCameras(this.getScene()).add(this);
  }
  override onDestroy(): void {
    getCameras(this.getScene()).delete(this);
  }
  /** In an online game, each player has such an object: the camera follows another player's only while they have none. */
  private isSetAside(): boolean {
    const isOwn = (each: SmoothCameraBehavior) =>
      each.activated() && !each.owner.isSteeredElsewhere && each.getLayer() === this.getLayer();
    return this.owner.isSteeredElsewhere && [...getCameras(this.getScene())].some(isOwn);
  }

  override doStepPostEvents(): void {
    if (this.isSetAside()) return;
    const { owner, properties, ahead } = this;
    if (!this.focus && properties.snapAtStart) this.snap();
    const seconds = owner.getElapsedTime() / 1000;
    const { x, y } = this.getCenter();
    const last = this.focus ? this.last : { x, y };
    const direction = (distance: number) =>
      Math.abs(distance) > minSpeed * seconds ? Math.sign(distance) : 0;
    this.directionX = direction(x - last.x) || this.directionX;
    ahead.x = approach(
      ahead.x,
      this.directionX * properties.lookAheadX,
      properties.lookAheadSmoothing,
      seconds,
    );
    ahead.y = approach(
      ahead.y,
      direction(y - last.y) * properties.lookAheadY,
      properties.lookAheadSmoothing,
      seconds,
    );
    const [halfWidth, halfHeight] = [properties.deadZoneWidth / 2, properties.deadZoneHeight / 2];
    this.aim(x, y, {
      x: clamp(this.focus?.x ?? x, x - halfWidth, x + halfWidth),
      y: clamp(this.focus?.y ?? y, y - halfHeight, y + halfHeight),
    });
    const layer = this.getLayer();
    const { x: targetX, y: targetY } = this.target;
    // The camera couldn't come back from there. Another player's game can have told it.
    if (!Number.isFinite(targetX) || !Number.isFinite(targetY)) return;
    layer.setCameraX(approach(layer.getCameraX(), targetX, properties.smoothingX, seconds));
    layer.setCameraY(approach(layer.getCameraY(), targetY, properties.smoothingY, seconds));
  }
  private getCenter() {
    const { owner } = this;
    return toScene(owner, owner.getCenterXInScene(), owner.getCenterYInScene());
  }
  private getLayer() {
    return this.getScene().getLayer(this.properties.layer);
  }
  private aim(x: number, y: number, focus: { x: number; y: number }): void {
    const { properties, target } = this;
    this.last = { x, y };
    this.focus = focus;
    target.x = focus.x + this.ahead.x + properties.offsetX;
    target.y = focus.y + this.ahead.y + properties.offsetY;
    const zone = properties.useZones ? this.findZone() : undefined;
    const { boundsLeft, boundsTop, boundsRight, boundsBottom } = properties;
    const layer = this.getLayer();
    const areas = [zone ?? [boundsLeft, boundsTop, boundsRight, boundsBottom], layer.keptInside];
    for (const [left, top, right, bottom] of areas.filter((area) => area !== null)) {
      if (right <= left) continue;
      target.x = keepInside(target.x, layer.getCameraWidth(), left, right);
      if (bottom > top) target.y = keepInside(target.y, layer.getCameraHeight(), top, bottom);
    }
  }
  /** The bounds of the smallest of those around the object. */
  private findZone() {
    const { x, y } = this.getCenter();
    const getArea = ([left, top, right, bottom]: Bounds) => (right - left) * (bottom - top);
    return [...getZones(this.getScene())]
      .filter((zone) => zone.activated())
      .map((zone) => zone.getSceneBounds())
      .filter(([left, top, right, bottom]) => left < x && x < right && top < y && y < bottom)
      .sort((a, b) => getArea(a) - getArea(b))[0];
  }

  snap(): void {
    const { x, y } = this.getCenter();
    this.ahead = { x: 0, y: 0 };
    this.directionX = 0;
    this.aim(x, y, { x, y });
    this.getLayer().setCameraX(this.target.x);
    this.getLayer().setCameraY(this.target.y);
  }
  setBounds(boundsLeft: number, boundsTop: number, boundsRight: number, boundsBottom: number): void {
    this.properties.boundsLeft = boundsLeft;
    this.properties.boundsTop = boundsTop;
    this.properties.boundsRight = boundsRight;
    this.properties.boundsBottom = boundsBottom;
  }
  removeBounds(): void {
    this.setBounds(0, 0, 0, 0);
  }
  setLookAhead(lookAheadX: number, lookAheadY: number): void {
    this.properties.lookAheadX = lookAheadX;
    this.properties.lookAheadY = lookAheadY;
  }
  setOffset(offsetX: number, offsetY: number): void {
    this.properties.offsetX = offsetX;
    this.properties.offsetY = offsetY;
  }
  setSmoothing(smoothingX: number, smoothingY: number): void {
    this.properties.smoothingX = smoothingX;
    this.properties.smoothingY = smoothingY;
  }
  setDeadZone(deadZoneWidth: number, deadZoneHeight: number): void {
    this.properties.deadZoneWidth = deadZoneWidth;
    this.properties.deadZoneHeight = deadZoneHeight;
  }
  setLayer(layer: string): void {
    this.properties.layer = layer;
  }
  isInCameraZone(): boolean {
    return this.findZone() !== undefined;
  }
  targetX(): number {
    return this.target.x;
  }
  targetY(): number {
    return this.target.y;
  }
}
