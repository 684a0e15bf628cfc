/*
 * Holds the settings of a light and derives its size from the radius, as a square with the light
 * in the middle. The setters write to the object's own copy of the content, then mark the object
 * as resized or changed.
 */
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import { getChangedValues, RuntimeObject, registerObject } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { initialContent, type LightContent } from './internal/content';

/** A light around its position. */
export class LightRuntimeObject extends RuntimeObject {
  readonly content: LightContent;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    this.content = { ...initialContent, ...data.content };
  }
  override updateFrom(data: ObjectData): void {
    // Compares the new data with the old, so it has to come before super.updateFrom gets the new
    // data.
    Object.assign(this.content, getChangedValues(this.data.content, data.content));
    super.updateFrom(data);
  }

  /**
   * A radius that is 0, negative or NaN counts as 1, which keeps the renderer from dividing by
   * zero.
   */
  getRadius(): number {
    return this.content.radius > 0 ? this.content.radius : 1;
  }
  setRadius(radius: number): void {
    this.content.radius = radius;
    this.markResized();
  }
  getColor(): string {
    return this.content.color;
  }
  setColor(color: string): void {
    this.content.color = color;
    this.markChanged();
  }

  override getWidth(): number {
    return this.getRadius() * 2;
  }
  override getHeight(): number {
    return this.getRadius() * 2;
  }
  override getOriginX(): number {
    return this.getRadius();
  }
  override getOriginY(): number {
    return this.getRadius();
  }
  /** Its shadows don't turn with it. */
  override getPictureAngle(): number {
    return 0;
  }
}

registerObject('Lighting::LightObject', LightRuntimeObject);
