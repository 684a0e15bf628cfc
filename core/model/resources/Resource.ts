import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import { type Json, type JsonRecord, readBoolean, readRecord, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { isRecord } from '../../tables/isRecord';
import type { ResourceData } from '../../tables/savedFormat';
import { Namings } from '../NameIndex';

export const resourceNamings = new Namings();

/** A file that a game uses, under the name by which objects and events refer to it. */
export class Resource extends SerializableObject {
  private ownName = '';
  /** Relative to the project's file, or a URL. */
  file = '';
  /** Editor metadata: empty, or JSON. */
  metadata = '';
  /** Whether users added it, rather than an object or an event that needed it. */
  userAdded = false;
  originName = '';
  originIdentifier = '';

  constructor(readonly kind = '') {
    super();
  }

  get name(): string {
    return this.ownName;
  }
  set name(name: string) {
    this.ownName = name;
    resourceNamings.count++;
  }
  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getKind(): string {
    return this.kind;
  }
  getFile(): string {
    return this.file;
  }
  setFile(file: string): void {
    this.file = file.replaceAll('\\', '/');
  }
  getMetadata(): string {
    return this.metadata;
  }
  setMetadata(metadata: string): void {
    this.metadata = metadata;
  }
  /** Empty when the metadata is damaged. */
  parseMetadata(): JsonRecord {
    try {
      const data = JSON.parse(this.metadata || '{}') as Json;
      return isRecord(data) ? data : {};
    } catch {
      return {};
    }
  }
  isUserAdded(): boolean {
    return this.userAdded;
  }
  setUserAdded(isUserAdded: boolean): void {
    this.userAdded = isUserAdded;
  }
  getOriginName(): string {
    return this.originName;
  }
  getOriginIdentifier(): string {
    return this.originIdentifier;
  }
  setOrigin(name: string, identifier: string): void {
    this.originName = name;
    this.originIdentifier = identifier;
  }

  /** Whether it is smoothed when scaled. Only for images. */
  isSmooth(): boolean {
    return false;
  }

  getProperties(): MapStringPropertyDescriptor {
    return new MapStringPropertyDescriptor();
  }
  updateProperty(_name: string, _value: string): boolean {
    return false;
  }

  save(): ResourceData {
    const data: ResourceData = {
      file: this.file,
      kind: this.kind,
      metadata: this.metadata,
      name: this.name,
      userAdded: this.userAdded,
    };
    if (this.originName) data.origin = { name: this.originName, identifier: this.originIdentifier };
    return data;
  }
  /** Only what the game needs. */
  saveForGame(file: string): ResourceData {
    const { embeddedResourcesMapping } = this.parseMetadata();
    return {
      name: this.name,
      kind: this.kind,
      file,
      ...(embeddedResourcesMapping && { metadata: JSON.stringify({ embeddedResourcesMapping }) }),
    };
  }
  load(data: JsonRecord): void {
    const origin = readRecord(data, 'origin');
    this.name = readString(data, 'name');
    this.setFile(readString(data, 'file'));
    this.metadata = readString(data, 'metadata');
    this.userAdded = readBoolean(data, 'userAdded');
    this.originName = readString(origin, 'name');
    this.originIdentifier = readString(origin, 'identifier');
  }
}
