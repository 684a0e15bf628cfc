/*
 * Keeps a named set of instances and the editor settings that go with it. Both are created once
 * and refilled in place by load, so references from the getters stay current. The scene is known
 * only by its name, which nothing here checks or updates.
 */
import { EditorSettings } from '../model/EditorSettings';
import { InitialInstancesContainer } from '../model/instances/InitialInstancesContainer';
import { type JsonRecord, readString } from '../serialization/json';
import { type SaveList, SerializableObject } from '../serialization/SerializableObject';
import type { Project } from './Project';

/** Instances that events can add to a scene while the game runs. */
export class ExternalLayout extends SerializableObject {
  name = '';
  /** The scene whose objects and layers it uses. It may be gone. */
  associatedLayout = '';
  readonly instances = new InitialInstancesContainer();
  readonly editorSettings = new EditorSettings();

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getAssociatedLayout(): string {
    return this.associatedLayout;
  }
  setAssociatedLayout(sceneName: string): void {
    this.associatedLayout = sceneName;
  }
  getInitialInstances(): InitialInstancesContainer {
    return this.instances;
  }
  getAssociatedEditorSettings(): EditorSettings {
    return this.editorSettings;
  }

  save(): JsonRecord {
    return this.saveWith((list) => list.save());
  }
  /**
   * Only the instances go through the caller's function. The editor settings are saved directly.
   */
  saveWith(saveList: SaveList): JsonRecord {
    return {
      name: this.name,
      associatedLayout: this.associatedLayout,
      instances: saveList(this.instances),
      editorSettings: this.editorSettings.save(),
    };
  }
  /**
   * The project is optional and is handed on to the instances alone.
   */
  load(data: JsonRecord, project?: Project): void {
    this.name = readString(data, 'name');
    this.associatedLayout = readString(data, 'associatedLayout');
    this.instances.loadMember(data, 'instances', project);
    this.editorSettings.loadMember(data, 'editorSettings');
  }

  /**
   * Whatever this object creates as a field has to be destroyed here too, as the instances and the
   * editor settings are.
   */
  protected override destroyChildren(): void {
    this.instances.destroy();
    this.editorSettings.destroy();
  }
}
