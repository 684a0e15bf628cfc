import type { Project } from '../../project/Project';
import { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import { copyJson, type JsonRecord, readBoolean, readRecord, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';
import { SerializerElement } from '../../serialization/SerializerElement';
import type { BehaviorData } from '../../tables/savedFormat';
import type { ContentImplementation } from './JsContentImplementation';

/**
 * What an object keeps for one of its behaviors, or a scene for all behaviors of a name: the values of their
 * properties. What these are is up to the behavior's type, which is looked up on each access. So nothing is lost of a
 * behavior whose extension is missing, and nothing grows stale when it changes.
 */
export abstract class BehaviorContent extends SerializableObject {
  /** Given by the object or the scene that holds it, and stored there. */
  name = '';
  type = '';
  project?: Project;
  folded = false;
  /** Its children are the values, as the game gets them. */
  readonly content = new SerializerElement();

  protected abstract findImplementation(): ContentImplementation | undefined;

  getName(): string {
    return this.name;
  }
  getTypeName(): string {
    return this.type;
  }
  isFolded(): boolean {
    return this.folded;
  }
  setFolded(folded: boolean): void {
    this.folded = folded;
  }
  getProperties(): MapStringPropertyDescriptor {
    return this.findImplementation()?.propertiesOf(this.content) ?? new MapStringPropertyDescriptor();
  }
  updateProperty(name: string, value: string): boolean {
    return this.findImplementation()?.changeProperty(this.content, name, value) ?? false;
  }
  /** Keeps the value of a property that is renamed. A deleted one of the new name may have left its own. */
  renameProperty(oldName: string, newName: string): void {
    this.content.removeChild(newName);
    this.content.renameChild(oldName, newName);
  }
  initializeContent(): void {
    this.findImplementation()?.fillContent(this.content);
  }

  /** Without name and type, which the owner stores. */
  save(): JsonRecord {
    const data: JsonRecord = { content: copyJson(this.content.toPlain() ?? {}) };
    if (this.folded) data['folded'] = true;
    return data;
  }
  load(data: JsonRecord): void {
    const content = readRecord(data, 'content');
    this.folded = readBoolean(data, 'folded');
    this.content.setPlain(copyJson(content));
  }

  /** With name and type, for the owner's record. */
  saveEntry(): BehaviorData {
    return { name: this.name, type: this.type, ...this.save() };
  }
  loadEntry(data: JsonRecord, project?: Project): this {
    this.load(data);
    return Object.assign(this, { name: readString(data, 'name'), type: readString(data, 'type'), project });
  }

  protected override destroyChildren(): void {
    this.content.destroy();
  }
}
