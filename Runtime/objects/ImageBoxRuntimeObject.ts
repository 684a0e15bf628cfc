import type { InstanceData } from '@core/tables/savedFormat';
import { readColor, writeColor } from '../colors';
import type { InstanceContainer } from '../scene/InstanceContainer';
import { type BoxData, BoxRuntimeObject } from './BoxRuntimeObject';
import { getChangedValues } from './custom/properties';

export interface ImageBoxData extends BoxData {
  content?: BoxData['content'] & { texture?: string };
}

/** An area that an image fills in one way or another. */
export class ImageBoxRuntimeObject extends BoxRuntimeObject {
  texture: string;
  tint = 0xffffff;

  constructor(container: InstanceContainer, data: ImageBoxData, instance?: InstanceData) {
    super(container, data, instance);
    this.texture = data.content?.texture ?? '';
  }
  override updateFrom(data: ImageBoxData): void {
    const { texture } = getChangedValues(this.data['content'] as ImageBoxData['content'], data.content);
    super.updateFrom(data);
    if (texture !== undefined) this.texture = String(texture);
  }

  getTexture(): string {
    return this.texture;
  }
  setTexture(name: string): void {
    this.texture = name;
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
