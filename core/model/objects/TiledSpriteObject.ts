import { pixels } from './numberRows';
import { RecordConfiguration } from './RecordConfiguration';

const rows = [
  { name: 'texture', type: 'resource', value: '', label: 'Image', extraInfo: 'image' },
  { name: 'width', value: 32, label: 'Width', group: 'Default size', ...pixels },
  { name: 'height', value: 32, label: 'Height', group: 'Default size', ...pixels },
] as const;

/** An object that repeats an image over its size. */
export class TiledSpriteObject extends RecordConfiguration<typeof rows> {
  constructor() {
    super(rows);
  }

  getTexture(): string {
    return this.content.texture;
  }
  setTexture(value: string): void {
    this.content.texture = value;
  }
  getWidth(): number {
    return this.content.width;
  }
  setWidth(value: number): void {
    this.content.width = value;
  }
  getHeight(): number {
    return this.content.height;
  }
  setHeight(value: number): void {
    this.content.height = value;
  }
}
