/*
 * Describes the fill, outline and drawing settings of a shape painter as a table of rows and gives
 * typed access to them. The base class handles defaults, property edits, saving and loading on the
 * same content. New objects differ from the table in one value, the antialiasing, which the
 * constructor changes.
 */
import { newShapePainter } from '../../tables/objectContents';
import { pixels } from './numberRows';
import { RecordConfiguration, withDefaults } from './RecordConfiguration';

/**
 * The default of 'antialiasing' in newShapePainter is what loading starts from, so it matters even
 * though the constructor overrides it.
 */
const rows = withDefaults(newShapePainter, [
  { name: 'fillColor', type: 'color', label: 'Fill color', group: 'Fill' },
  { name: 'fillOpacity', type: 'number', label: 'Fill opacity', group: 'Fill' },
  { name: 'outlineColor', type: 'color', label: 'Outline color', group: 'Outline' },
  { name: 'outlineOpacity', type: 'number', label: 'Outline opacity', group: 'Outline' },
  { name: 'outlineSize', label: 'Outline size', group: 'Outline', ...pixels },
  {
    name: 'absoluteCoordinates',
    type: 'boolean',
    label: 'Draw at positions of the scene, not of the object',
    group: 'Drawing',
  },
  {
    name: 'clearBetweenFrames',
    type: 'boolean',
    label: 'Clear drawing at each frame',
    group: 'Drawing',
  },
  {
    name: 'antialiasing',
    type: 'choice',
    label: 'Antialiasing',
    group: 'Drawing',
    choices: [
      ['none', 'None'],
      ['low', 'Low quality'],
      ['medium', 'Medium quality'],
      ['high', 'High quality'],
    ],
  },
]);

/** An object on which events draw shapes. */
export class ShapePainterObject extends RecordConfiguration<typeof rows> {
  /**
   * The base constructor has to run first, because it creates the content. A later load replaces
   * the whole content, including the value set here.
   */
  constructor() {
    super(rows);
    // Only for new objects: games whose files lack the setting keep their look.
    this.content.antialiasing = 'low';
  }

  getFillColor(): string {
    return this.content.fillColor;
  }
  setFillColor(value: string): void {
    this.content.fillColor = value;
  }
  getFillOpacity(): number {
    return this.content.fillOpacity;
  }
  setFillOpacity(value: number): void {
    this.content.fillOpacity = value;
  }
  getOutlineColor(): string {
    return this.content.outlineColor;
  }
  setOutlineColor(value: string): void {
    this.content.outlineColor = value;
  }
  getOutlineOpacity(): number {
    return this.content.outlineOpacity;
  }
  setOutlineOpacity(value: number): void {
    this.content.outlineOpacity = value;
  }
  getOutlineSize(): number {
    return this.content.outlineSize;
  }
  setOutlineSize(value: number): void {
    this.content.outlineSize = value;
  }
  areCoordinatesAbsolute(): boolean {
    return this.content.absoluteCoordinates;
  }
  isClearedBetweenFrames(): boolean {
    return this.content.clearBetweenFrames;
  }
  setClearBetweenFrames(value: boolean): void {
    this.content.clearBetweenFrames = value;
  }
  getAntialiasing(): string {
    return this.content.antialiasing;
  }
  /**
   * Expects one of the stored names, such as 'medium', and doesn't check it; updateProperty does
   * refuse names that aren't in the choices.
   */
  setAntialiasing(value: string): void {
    this.content.antialiasing = value;
  }
  /**
   * Shares one boolean with setCoordinatesRelative; areCoordinatesAbsolute tells which was called
   * last.
   */
  setCoordinatesAbsolute(): void {
    this.content.absoluteCoordinates = true;
  }
  setCoordinatesRelative(): void {
    this.content.absoluteCoordinates = false;
  }
}
