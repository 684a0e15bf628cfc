import { type JsonRecord, readLike } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import type { WatermarkData } from '../tables/savedFormat';
import { newWatermark } from '../tables/savedFormat';

/** The engine's mark in a corner of the game. */
export class Watermark extends SerializableObject {
  settings = { ...newWatermark };

  isVarnothWatermarkShown(): boolean {
    return this.settings.showWatermark;
  }
  showVarnothWatermark(isShown: boolean): this {
    this.settings.showWatermark = isShown;
    return this;
  }
  /** `top`, `bottom`, or one of the two with `-left` or `-right`. */
  getPlacement(): string {
    return this.settings.placement;
  }
  setPlacement(placement: string): this {
    this.settings.placement = placement;
    return this;
  }

  save(): WatermarkData {
    return { ...this.settings };
  }
  load(data: JsonRecord): void {
    this.settings = readLike(data, newWatermark);
  }
}
