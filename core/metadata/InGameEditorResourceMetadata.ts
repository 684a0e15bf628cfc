import { BoundObject } from '../binding/BoundObject';

/** A file that the in-game editor shows for an object which the game itself doesn't draw. */
export class InGameEditorResourceMetadata extends BoundObject {
  resourceName = '';
  filePath = '';
  kind = '';

  getResourceName(): string {
    return this.resourceName;
  }
  setResourceName(name: string): this {
    this.resourceName = name;
    return this;
  }
  setFilePath(path: string): this {
    this.filePath = path;
    return this;
  }
  getKind(): string {
    return this.kind;
  }
  setKind(kind: string): this {
    this.kind = kind;
    return this;
  }
}
