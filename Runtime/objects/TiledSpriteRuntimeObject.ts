import { readColor, writeColor } from '../colors';
import type { InstanceData } from '../data';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { type BoxData, BoxRuntimeObject } from './BoxRuntimeObject';

interface TiledSpriteData extends BoxData {
  content?: BoxData['content'] & { texture?: string };
}

/** An area filled with copies of an image. */
export class TiledSpriteRuntimeObject extends BoxRuntimeObject {
  texture: string;
  /** How far the image is shifted in the area. */
  offsetX = 0;
  offsetY = 0;
  imageScale = 1;
  tint = 0xffffff;

  constructor(container: InstanceContainer, data: TiledSpriteData, instance?: InstanceData) {
    super(container, data, instance);
    this.texture = data.content?.texture ?? '';
  }
  override updateFrom(data: TiledSpriteData): void {
    super.updateFrom(data);
    this.texture = data.content?.texture ?? '';
  }

  getTexture(): string {
    return this.texture;
  }
  setTexture(name: string): void {
    this.texture = name;
    this.markChanged();
  }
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
  getColor(): string {
    return writeColor(this.tint);
  }
  setColor(color: string): void {
    this.tint = readColor(color);
    this.markChanged();
  }
}
