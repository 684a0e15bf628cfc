/*
 * Adds a single setting to a resource: whether the image is smoothed, which it is by default. The
 * methods for properties, saving and loading each take the result or effect of the base class and
 * add the `smoothed` key to it, so both the project's and the game's records contain it.
 */
import { translate } from '../../binding/translation';
import type { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import { type JsonRecord, readBoolean } from '../../serialization/json';
import type { ResourceData } from '../../tables/savedFormat';
import { Resource } from './Resource';

export class ImageResource extends Resource {
  smoothed = true;

  constructor() {
    super('image');
  }

  override isSmooth(): boolean {
    return this.smoothed;
  }
  setSmooth(isSmooth: boolean): void {
    this.smoothed = isSmooth;
  }

  override getProperties(): MapStringPropertyDescriptor {
    const properties = super.getProperties();
    properties
      .getOrCreate('smoothed')
      .setType('boolean')
      .setLabel(translate('Smooth the image'))
      .setValue(String(this.smoothed));
    return properties;
  }
  override updateProperty(name: string, value: string): boolean {
    if (name !== 'smoothed') return false;
    // getProperties writes 'true' or 'false', and '1' is accepted as well. Any other text turns
    // smoothing off.
    this.smoothed = value === '1' || value === 'true';
    return true;
  }

  override save(): ResourceData {
    return { ...super.save(), smoothed: this.smoothed };
  }
  override saveForGame(file: string): ResourceData {
    return { ...super.saveForGame(file), smoothed: this.smoothed };
  }
  override load(data: JsonRecord): void {
    super.load(data);
    // Records without this key load as smoothed, like a new image.
    this.smoothed = readBoolean(data, 'smoothed', true);
  }
}
