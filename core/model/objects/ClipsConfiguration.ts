/*
 * Adds an ordered list of animations to a configuration whose other settings are described by
 * property rows. A subclass passes the rows and the class of its animations, and that class makes
 * the new item whenever one is added or loaded. Saving puts the animations in the same `content`
 * record as the row values, and loading takes them from there. The array is changed in place and
 * not replaced.
 */
import { itemAt, moveItem, positionOf, removeAt, replaceAll } from '../../binding/namedList';
import type { MapStringPropertyDescriptor } from '../../properties/MapStringPropertyDescriptor';
import { type JsonRecord, readList, readRecord, readWithin } from '../../serialization/json';
import { loaded } from '../../serialization/SerializableObject';
import type { PropertyRow } from '../../tables/propertyTable';
import type { InitialInstance } from '../instances/InitialInstance';
import type { ClipAnimation } from './ClipAnimation';
import { describeAnimation, updateAnimation } from './instanceAnimation';
import { RecordConfiguration } from './RecordConfiguration';

/** An object whose animations are in the file of its model or skeleton. */
export abstract class ClipsConfiguration<
  const Rows extends readonly PropertyRow[],
  Clip extends ClipAnimation,
> extends RecordConfiguration<Rows> {
  readonly animations: Clip[] = [];

  constructor(
    rows: Rows,
    private readonly clip: new () => Clip,
  ) {
    super(rows);
  }

  override getAnimationsCount(): number {
    return this.animations.length;
  }
  override getAnimationName(index: number): string {
    // An index outside the list gives an empty name instead of failing.
    return this.animations[index]?.name ?? '';
  }
  hasNoAnimations(): boolean {
    return this.animations.length === 0;
  }
  hasAnimationNamed(name: string): boolean {
    return positionOf(this.animations, name) >= 0;
  }
  getAnimation(index: number): Clip {
    return itemAt(this.animations, index, 'animation');
  }
  /** Stores a copy. */
  addAnimation(animation: Clip): void {
    this.animations.push(loaded(new this.clip(), animation.save()));
  }
  moveAnimation(from: number, to: number): void {
    moveItem(this.animations, from, to);
  }
  removeAnimation(index: number): void {
    removeAt(this.animations, index);
  }
  removeAllAnimations(): void {
    replaceAll(this.animations, []);
  }

  override getInitialInstanceProperties(instance: InitialInstance): MapStringPropertyDescriptor {
    return describeAnimation(instance);
  }
  override updateInitialInstanceProperty(instance: InitialInstance, name: string, value: string): boolean {
    return updateAnimation(instance, name, value);
  }

  override save(): JsonRecord {
    const animations = this.animations.map((animation) => animation.save());
    // The list is written after the spread, so it wins over a member of `content` that is also
    // called `animations`.
    return { content: { ...this.content, animations } };
  }
  override load(data: JsonRecord): void {
    const content = readRecord(data, 'content');
    // The clips are read before anything is changed, so data that makes this throw leaves both the
    // settings and the present list as they were.
    const animations = readWithin('content', () =>
      readList(content, 'animations', (item) => loaded(new this.clip(), item)),
    );
    super.load(data);
    replaceAll(this.animations, animations);
  }

  protected override destroyChildren(): void {
    this.removeAllAnimations();
  }
}
