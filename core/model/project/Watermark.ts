import { type JsonRecord, readLike } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';

const defaults = { showWatermark: true, placement: 'bottom-left' };

/** The engine's mark in a corner of the game. */
export class Watermark extends SerializableObject {
  settings = { ...defaults };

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

  save(): JsonRecord {
    return { ...this.settings };
  }
  load(data: JsonRecord): void {
    this.settings = readLike(data, defaults);
  }
}
