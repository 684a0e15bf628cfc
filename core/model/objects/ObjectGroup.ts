/*
 * Keeps the name of a group and an ordered list of object names. It holds names and not the
 * objects, so nothing here checks that an object exists.
 */
import { VectorString } from '../../binding/collections';
import { type JsonRecord, readString, readTexts } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import type { ObjectGroupData } from '../../tables/savedFormat';

/** Objects that events can refer to by one name. */
export class ObjectGroup extends SerializableObject {
  name = '';
  /** Some may be gone. */
  objectNames: string[] = [];

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  find(objectName: string): boolean {
    return this.objectNames.includes(objectName);
  }
  addObject(objectName: string): void {
    if (!this.find(objectName)) this.objectNames.push(objectName);
  }
  removeObject(objectName: string): void {
    // Removes each occurrence, as loaded data may hold a name twice, and puts a new array in place
    // of the old one.
    this.objectNames = this.objectNames.filter((name) => name !== objectName);
  }
  getAllObjectsNames(): VectorString {
    return new VectorString([...this.objectNames]);
  }

  save(): ObjectGroupData {
    return { name: this.name, objects: [...this.objectNames] };
  }
  load(data: JsonRecord): void {
    // Both members are read before either is assigned, so a read that throws leaves the group
    // unchanged.
    const objectNames = readTexts(data, 'objects');
    this.name = readString(data, 'name');
    this.objectNames = objectNames;
  }
}
