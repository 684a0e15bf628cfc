import { ImageBoxRuntimeObject } from './ImageBoxRuntimeObject';

/** An area filled with copies of an image. */
export class TiledSpriteRuntimeObject extends ImageBoxRuntimeObject {
  /** How far the image is shifted in the area. */
  offsetX = 0;
  offsetY = 0;
  imageScale = 1;

  getXOffset(): number {
    return this.offsetX;
  }
  setXOffset(offset: number): void {
    this.offsetX = offset;
    this.markChanged();
  }
  getYOffset(): number {
    return this.offsetY;
  }
  setYOffset(offset: number): void {
    this.offsetY = offset;
    this.markChanged();
  }
  getImageScale(): number {
    return this.imageScale;
  }
  setImageScale(scale: number): void {
    this.imageScale = Math.max(0.0001, scale);
    this.markChanged();
  }
}
