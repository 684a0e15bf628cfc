import { type JsonRecord, readString } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';

/** The images that each platform wants: icons in its sizes, splash screens. */
export class PlatformSpecificAssets extends SerializableObject {
  /** Resource names by platform and key: `android-icon-72`. */
  resourceNames = new Map<string, string>();

  get(platform: string, key: string): string {
    return this.resourceNames.get(`${platform}-${key}`) ?? '';
  }
  set(platform: string, key: string, resourceName: string): void {
    if (resourceName) this.resourceNames.set(`${platform}-${key}`, resourceName);
    else this.resourceNames.delete(`${platform}-${key}`);
  }

  save(): JsonRecord {
    return Object.fromEntries(this.resourceNames);
  }
  load(data: JsonRecord): void {
    this.resourceNames = new Map(Object.keys(data).map((key) => [key, readString(data, key)]));
  }
}
