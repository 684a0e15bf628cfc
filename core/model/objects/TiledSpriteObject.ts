/*
 * Describes the image and default size of a repeating sprite as a table of rows, with typed
 * accessors over the content that the base class creates, edits, saves and loads.
 */
import { newTiledSprite } from '../../tables/objectContents';
import { pixels } from './numberRows';
import { RecordConfiguration, withDefaults } from './RecordConfiguration';

/**
 * Each name must be a member of newTiledSprite, which supplies the default; the shared pixels
 * fields add the number type and the unit.
 */
const rows = withDefaults(newTiledSprite, [
  { name: 'texture', type: 'resource', label: 'Image', extraInfo: 'image' },
  { name: 'width', label: 'Width', group: 'Default size', ...pixels },
  { name: 'height', label: 'Height', group: 'Default size', ...pixels },
]);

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
