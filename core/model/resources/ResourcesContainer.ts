import { VectorString } from '../../binding/collections';
import { itemAt, moveItem, positionOf, removeNamed, removeWhere, replaceAll } from '../../binding/namedList';
import { type JsonRecord, readList, readString } from '../../serialization/json';
import { loaded, SerializableObject } from '../../serialization/SerializableObject';
import type { SerializerElement } from '../../serialization/SerializerElement';
import { NameIndex } from '../NameIndex';
import { createResource } from './kinds';
import { Resource, resourceNamings } from './Resource';

/** The resources of a project, or those that properties or parameters stand for. */
export class ResourcesContainer extends SerializableObject {
  static readonly Unknown = 0;
  static readonly Global = 1;
  static readonly Parameters = 2;
  static readonly Properties = 3;

  /** Loads a single resource from its record. */
  static unserializeResourceFrom(resource: Resource, element: SerializerElement): void {
    resource.unserializeFrom(element);
  }

  readonly resources: Resource[] = [];
  private readonly index = new NameIndex(this.resources, resourceNamings);

  constructor(readonly sourceType: number = ResourcesContainer.Unknown) {
    super();
  }

  getSourceType(): number {
    return this.sourceType;
  }
  count(): number {
    return this.resources.length;
  }
  hasResource(name: string): boolean {
    return this.index.find(name) !== undefined;
  }
  findResource(name: string): Resource | undefined {
    return this.index.find(name);
  }
  /** An unknown name returns an empty resource: fields look up names that aren't chosen yet. */
  getResource(name: string): Resource {
    return this.index.find(name) ?? new Resource();
  }
  getResourceAt(index: number): Resource {
    return itemAt(this.resources, index, 'resource');
  }
  getResourcePosition(name: string): number {
    return positionOf(this.resources, name);
  }
  getAllResourceNames(): VectorString {
    return new VectorString(this.resources.map((resource) => resource.name));
  }
  getResourceNamesWithFile(file: string): VectorString {
    const resources = this.resources.filter((resource) => resource.file === file);
    return new VectorString(resources.map((resource) => resource.name));
  }
  /** The given files that no resource refers to. */
  findFilesNotInResources(files: VectorString): VectorString {
    const known = new Set(this.resources.map((resource) => resource.file));
    return new VectorString(files.items.filter((file) => !known.has(file.replaceAll('\\', '/'))));
  }

  /** Stores a copy, unless the name is taken. */
  addResource(resource: Resource): boolean {
    if (this.hasResource(resource.name)) return false;
    this.resources.push(copyOf(resource.save()));
    return true;
  }
  /** References to the resource are renamed separately. */
  renameResource(oldName: string, newName: string): void {
    const resource = this.index.find(oldName);
    if (resource && !this.hasResource(newName)) resource.name = newName;
  }
  moveResource(from: number, to: number): void {
    moveItem(this.resources, from, to);
  }
  removeResource(name: string): void {
    removeNamed(this.resources, name);
  }
  /** In one pass, however many they are. */
  removeResources(names: readonly string[]): void {
    const removed = new Set(names);
    removeWhere(this.resources, ({ name }) => removed.has(name));
    this.index.forget();
  }
  /** Moves resources, in the order that they have, in front of the one at a position, or to the end. */
  moveResources(names: readonly string[], position: number): void {
    const moved = new Set(names);
    const isMoved = ({ name }: Resource) => moved.has(name);
    const stays = (resource: Resource) => !isMoved(resource);
    const order = [
      ...this.resources.slice(0, position).filter(stays),
      ...this.resources.filter(isMoved),
      ...this.resources.slice(position).filter(stays),
    ];
    for (const [index, resource] of order.entries()) this.resources[index] = resource;
    this.index.forget();
  }

  save(): JsonRecord {
    return { resources: this.resources.map((resource) => resource.save()) };
  }
  load(data: JsonRecord): void {
    replaceAll(this.resources, readList(data, 'resources', copyOf));
    this.index.forget();
  }

  protected override makeEmpty(): ResourcesContainer {
    return new ResourcesContainer(this.sourceType);
  }
  protected override destroyChildren(): void {
    replaceAll(this.resources, []);
  }
}

const copyOf = (data: JsonRecord): Resource => loaded(createResource(readString(data, 'kind')), data);
