/*
 * Describes the settings of a nine-slice object as a table of rows and gives typed access to them.
 * The base class does the work: it fills the content from the defaults, lists and updates
 * properties by row, and saves and loads the record. The accessors read and write that same
 * content, so a value set through one also shows in the property list.
 */
import { newPanelSprite } from '../../tables/objectContents';
import { pixels } from './numberRows';
import { RecordConfiguration, withDefaults } from './RecordConfiguration';

/**
 * Each row takes its default from the member of newPanelSprite with the same name. Rows are
 * described to the property list in this order.
 */
const rows = withDefaults(newPanelSprite, [
  { name: 'texture', type: 'resource', label: 'Image', extraInfo: 'image' },
  { name: 'width', label: 'Width', group: 'Default size', ...pixels },
  { name: 'height', label: 'Height', group: 'Default size', ...pixels },
  { name: 'leftMargin', label: 'Left margin', group: 'Margins', ...pixels },
  { name: 'topMargin', label: 'Top margin', group: 'Margins', ...pixels },
  { name: 'rightMargin', label: 'Right margin', group: 'Margins', ...pixels },
  { name: 'bottomMargin', label: 'Bottom margin', group: 'Margins', ...pixels },
  {
    name: 'tiled',
    type: 'boolean',
    label: 'Repeat borders and center textures (instead of stretching them)',
  },
]);

/** A nine-slice object: stretches an image, except for its borders. */
export class PanelSpriteObject extends RecordConfiguration<typeof rows> {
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
  /**
   * Stores the number as given. Text from the property list takes another path, updateProperty,
   * which parses it first and can refuse it.
   */
  setWidth(value: number): void {
    this.content.width = value;
  }
  getHeight(): number {
    return this.content.height;
  }
  setHeight(value: number): void {
    this.content.height = value;
  }
  getLeftMargin(): number {
    return this.content.leftMargin;
  }
  setLeftMargin(value: number): void {
    this.content.leftMargin = value;
  }
  getTopMargin(): number {
    return this.content.topMargin;
  }
  setTopMargin(value: number): void {
    this.content.topMargin = value;
  }
  getRightMargin(): number {
    return this.content.rightMargin;
  }
  setRightMargin(value: number): void {
    this.content.rightMargin = value;
  }
  getBottomMargin(): number {
    return this.content.bottomMargin;
  }
  setBottomMargin(value: number): void {
    this.content.bottomMargin = value;
  }
  isTiled(): boolean {
    return this.content.tiled;
  }
  setTiled(value: boolean): void {
    this.content.tiled = value;
  }
}
