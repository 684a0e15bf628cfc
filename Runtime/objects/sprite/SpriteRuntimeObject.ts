import type { AnimationData, InstanceData, ObjectData } from '@core/tables/savedFormat';
import { toRadians } from '../../angles';
import type { Polygon } from '../../collisions/polygons';
import { readColor, writeColor } from '../../colors';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { AnimatedRuntimeObject } from './AnimatedRuntimeObject';
import { type Frame, readAnimations } from './animations';

interface SpriteData extends ObjectData {
  animations?: AnimationData[];
  preScale?: number;
  updateIfNotVisible?: boolean;
}

/** How many pixels beyond the camera an object still counts as near. */
const nearCamera = 300;

/** An object with animated images, which can have points and collision masks. */
export class SpriteRuntimeObject extends AnimatedRuntimeObject {
  private preScale: number;
  private updatesUnseen: boolean;
  private scaleX = 1;
  private scaleY = 1;
  /** A size that was asked for before there was an image to scale to it. 0 leaves the scale. */
  private wantedSize: { image: string; width: number; height: number } | null = null;
  /** The tint, 0xRRGGBB. */
  tint = 0xffffff;

  constructor(container: InstanceContainer, data: SpriteData, instance?: InstanceData) {
    super(container, data, instance, data.animations);
    this.preScale = data.preScale || 1;
    this.updatesUnseen = data.updateIfNotVisible ?? true;
    this.chooseDirection();
    if (instance?.customSize) this.setSize(instance.width ?? 0, instance.height ?? 0);
  }

  override updateFrom(data: SpriteData): void {
    this.animator.setAnimations(readAnimations(data.animations ?? []));
    this.preScale = data.preScale || 1;
    this.updatesUnseen = data.updateIfNotVisible ?? true;
    super.updateFrom(data);
  }

  /** Its images may have arrived. */
  override showAgain(): void {
    const { images } = this.getGame().resources;
    const { wantedSize } = this;
    if (wantedSize && images.isLoaded(wantedSize.image)) {
      const { width, height } = images.getSize(wantedSize.image);
      this.wantedSize = null;
      if (wantedSize.width > 0) this.setScaleX(wantedSize.width / (width * this.preScale));
      if (wantedSize.height > 0) this.setScaleY(wantedSize.height / (height * this.preScale));
    }
    super.showAgain();
  }

  protected override update(): void {
    if (this.animator.isPlaying() && (this.updatesUnseen || this.isNearCamera())) super.update();
  }
  private isNearCamera(): boolean {
    if (this.hidden) return false;
    const layer = this.getRuntimeLayer();
    // Custom objects have a view of their own, which never moves: what is in it is animated wherever they are, as their
    // events may wait for the end of an animation.
    const distance = Math.hypot(layer.getCameraWidth(), layer.getCameraHeight()) / 2 + nearCamera;
    const x = layer.getCameraX();
    const y = layer.getCameraY();
    return (
      this.isNear(x - distance, y - distance, x + distance, y + distance) ||
      this.isNear(...layer.getSeenBounds(nearCamera))
    );
  }

  // --- The image

  getFrame(): Frame | null {
    return this.animator.getFrame();
  }
  private getImageSize(): { width: number; height: number } {
    const frame = this.getFrame();
    return frame ? this.getGame().resources.images.getSize(frame.image) : { width: 0, height: 0 };
  }
  /** From pixels of the image to pixels of the layer, always above 0. */
  getImageScaleX(): number {
    return this.scaleX * this.preScale;
  }
  getImageScaleY(): number {
    return this.scaleY * this.preScale;
  }
  getColor(): string {
    return writeColor(this.tint);
  }
  setColor(color: string): void {
    const tint = readColor(color);
    if (tint === this.tint) return;
    this.tint = tint;
    this.markChanged();
  }

  // --- Angle

  override setAngle(angle: number): void {
    super.setAngle(angle);
    this.chooseDirection();
  }
  protected override chooseDirection(): void {
    if (this.animator.hasDirections() && this.animator.turn(this.angle)) this.markResized();
  }
  override getPictureAngle(): number {
    return this.angle !== 0 && this.animator.hasDirections() ? 0 : this.angle;
  }

  // --- Size

  override getWidth(): number {
    return this.getImageSize().width * this.getImageScaleX();
  }
  override getHeight(): number {
    return this.getImageSize().height * this.getImageScaleY();
  }
  override getOriginalWidth(): number {
    return this.getImageSize().width * this.preScale;
  }
  override getOriginalHeight(): number {
    return this.getImageSize().height * this.preScale;
  }
  override setWidth(width: number): void {
    const original = this.getOriginalWidth();
    if (original > 0) this.setScaleX(width / original);
    this.noteWantedSize('width', width);
  }
  override setHeight(height: number): void {
    const original = this.getOriginalHeight();
    if (original > 0) this.setScaleY(height / original);
    this.noteWantedSize('height', height);
  }
  private noteWantedSize(side: 'width' | 'height', size: number): void {
    const image = this.getFrame()?.image;
    if (!image || this.getGame().resources.images.isLoaded(image)) return;
    this.wantedSize = { width: 0, height: 0, ...this.wantedSize, image, [side]: size };
  }
  override getScaleX(): number {
    return this.scaleX;
  }
  override getScaleY(): number {
    return this.scaleY;
  }
  override setScaleX(scale: number): void {
    if (this.wantedSize) this.wantedSize.width = 0;
    const clamped = Math.max(0, scale);
    if (clamped === this.scaleX) return;
    this.scaleX = clamped;
    this.markResized();
  }
  override setScaleY(scale: number): void {
    if (this.wantedSize) this.wantedSize.height = 0;
    const clamped = Math.max(0, scale);
    if (clamped === this.scaleY) return;
    this.scaleY = clamped;
    this.markResized();
  }

  // --- Points. The image is mirrored around its center.

  override getOriginX(): number {
    return (this.getFrame()?.originX ?? 0) * this.getImageScaleX();
  }
  override getOriginY(): number {
    return (this.getFrame()?.originY ?? 0) * this.getImageScaleY();
  }
  override getCenterX(): number {
    const center = this.getFrame()?.center;
    return center ? center.x * this.getImageScaleX() : this.getWidth() / 2;
  }
  override getCenterY(): number {
    const center = this.getFrame()?.center;
    return center ? center.y * this.getImageScaleY() : this.getHeight() / 2;
  }
  /** Where a point of the image is on the layer. An unknown name is the origin. */
  private getPoint(name: string): { x: number; y: number } {
    if (name === 'Center') return { x: this.getCenterXInScene(), y: this.getCenterYInScene() };
    const frame = this.getFrame();
    const point = frame?.points.get(name) ?? { x: frame?.originX ?? 0, y: frame?.originY ?? 0 };
    const fromCenterX = (point.x * this.getImageScaleX() - this.getCenterX()) * (this.isXFlipped ? -1 : 1);
    const fromCenterY = (point.y * this.getImageScaleY() - this.getCenterY()) * (this.isYFlipped ? -1 : 1);
    const angle = toRadians(this.getPictureAngle());
    return {
      x: this.getCenterXInScene() + fromCenterX * Math.cos(angle) - fromCenterY * Math.sin(angle),
      y: this.getCenterYInScene() + fromCenterX * Math.sin(angle) + fromCenterY * Math.cos(angle),
    };
  }
  getPointX(name: string): number {
    return this.getPoint(name).x;
  }
  getPointY(name: string): number {
    return this.getPoint(name).y;
  }

  protected override getLocalHitBoxes(): readonly Polygon[] | null {
    const frame = this.getFrame();
    const isMirroredOffCenter = frame?.center && (this.isXFlipped || this.isYFlipped);
    if (!frame?.collisionMask && !isMirroredOffCenter) return null;
    const { width, height } = this.getImageSize();
    const mask = frame?.collisionMask ?? [[0, 0, width, 0, width, height, 0, height]];
    const scaleX = this.getImageScaleX();
    const scaleY = this.getImageScaleY();
    const centerX = this.getCenterX();
    const centerY = this.getCenterY();
    return mask.map((polygon) =>
      polygon.map((value, index) => {
        if (index % 2 === 0) return this.isXFlipped ? 2 * centerX - value * scaleX : value * scaleX;
        return this.isYFlipped ? 2 * centerY - value * scaleY : value * scaleY;
      }),
    );
  }
}
