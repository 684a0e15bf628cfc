import { copyJson, type JsonRecord } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';

/** The view state of a scene editor: grid, zoom and the like. The editor decides its content. */
export class EditorSettings extends SerializableObject {
  private content: JsonRecord = {};

  save(): JsonRecord {
    return copyJson(this.content);
  }
  load(data: JsonRecord): void {
    this.content = copyJson(data);
  }

  /** New instances go to the layer that was chosen last. */
  renameLayer(oldName: string, newName: string): void {
    if (this.content['selectedLayer'] === oldName) this.content['selectedLayer'] = newName;
  }
}
