/*
 * Keeps an ordered list of sprites together with the timing and looping flag that apply to them
 * all. Sprites are addressed by position, so moving or removing one can shift the others. Loading
 * builds new sprites from a record and puts them into the same array; saving turns them back into
 * records, in a fuller form for the project and a smaller one for the game.
 */
import { VectorString } from '../../../binding/collections';
import { itemAt, moveItem, removeAt, replaceAll } from '../../../binding/namedList';
import { type JsonRecord, readBoolean, readList, readNumber, readString } from '../../../serialization/json';
import { loaded, SerializableObject } from '../../../serialization/SerializableObject';
import type { DirectionData } from '../../../tables/savedFormat';
import { Sprite } from './Sprite';

/** The images of an animation while the object looks one way. */
export class Direction extends SerializableObject {
  readonly sprites: Sprite[] = [];
  looping = false;
  /** In seconds. */
  timeBetweenFrames = 0.08;
  /** Opaque data of an external image editor. */
  metadata = '';

  getSpritesCount(): number {
    return this.sprites.length;
  }
  getSprite(index: number): Sprite {
    return itemAt(this.sprites, index, 'image');
  }
  getSpriteNames(): VectorString {
    return new VectorString(this.sprites.map((sprite) => sprite.image));
  }
  /** Stores a copy. */
  addSprite(sprite: Sprite): void {
    this.sprites.push(sprite.clone());
  }
  moveSprite(from: number, to: number): void {
    moveItem(this.sprites, from, to);
  }
  removeSprite(index: number): void {
    removeAt(this.sprites, index);
  }

  isLooping(): boolean {
    return this.looping;
  }
  setLoop(isLooping: boolean): void {
    this.looping = isLooping;
  }
  getTimeBetweenFrames(): number {
    return this.timeBetweenFrames;
  }
  setTimeBetweenFrames(seconds: number): void {
    this.timeBetweenFrames = seconds;
  }
  getMetadata(): string {
    return this.metadata;
  }
  setMetadata(metadata: string): void {
    this.metadata = metadata;
  }

  save(): DirectionData {
    // Extends the game's record, so a field added there is saved in the project too. Empty
    // metadata is falsy and spreads to nothing, which leaves the key out.
    return { ...this.saveForGame(), ...(this.metadata && { metadata: this.metadata }) };
  }
  saveForGame(): DirectionData {
    return {
      looping: this.looping,
      timeBetweenFrames: this.timeBetweenFrames,
      sprites: this.sprites.map((sprite) => sprite.save()),
    };
  }
  load(data: JsonRecord): void {
    // The sprites are read before any field is set: if one of them fails to load, this direction
    // is still unchanged.
    const sprites = readList(data, 'sprites', (item) => loaded(new Sprite(), item));
    this.looping = readBoolean(data, 'looping');
    // A record without a time gets the same 0.08 as a new direction, which is 1 / 0.08 = 12.5
    // images per second.
    this.timeBetweenFrames = readNumber(data, 'timeBetweenFrames', 0.08);
    this.metadata = readString(data, 'metadata');
    replaceAll(this.sprites, sprites);
  }

  protected override destroyChildren(): void {
    replaceAll(this.sprites, []);
  }
}
