import { type JsonRecord, readBoolean, readString } from '../../serialization/json';
import { SerializableObject } from '../../serialization/SerializableObject';

/** An animation that is in the file of a model or a skeleton, under a name of its own for events. */
export class ClipAnimation extends SerializableObject {
  /** May be empty. */
  name = '';
  /** What the animation is called in the file. */
  source = '';
  loop = false;

  getName(): string {
    return this.name;
  }
  setName(name: string): void {
    this.name = name;
  }
  getSource(): string {
    return this.source;
  }
  setSource(source: string): void {
    this.source = source;
  }
  shouldLoop(): boolean {
    return this.loop;
  }
  setShouldLoop(isLooping: boolean): void {
    this.loop = isLooping;
  }

  save(): JsonRecord {
    return { name: this.name, source: this.source, loop: this.loop };
  }
  load(data: JsonRecord): void {
    this.name = readString(data, 'name');
    this.source = readString(data, 'source');
    this.loop = readBoolean(data, 'loop');
  }
}

export class Model3DAnimation extends ClipAnimation {}
export class SpineAnimation extends ClipAnimation {}
