import { type JsonRecord, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';

/** A script of the project that games need when they use the extension. */
export class SourceFileMetadata extends SerializableObject {
  resourceName = '';
  /** `first` or `last`: before or after the other files of the game. */
  includePosition = 'last';

  getResourceName(): string {
    return this.resourceName;
  }
  setResourceName(name: string): this {
    this.resourceName = name;
    return this;
  }
  getIncludePosition(): string {
    return this.includePosition;
  }
  setIncludePosition(position: string): this {
    this.includePosition = position;
    return this;
  }

  save(): JsonRecord {
    return { resourceName: this.resourceName, includePosition: this.includePosition };
  }
  load(data: JsonRecord): void {
    this.resourceName = readString(data, 'resourceName');
    this.includePosition = readString(data, 'includePosition', 'last');
  }
}
