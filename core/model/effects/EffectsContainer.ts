/*
 * Keeps the effects of one owner in an ordered list and finds them by index or by name. The array
 * is created once and changed in place, so code that holds it sees later changes. Loading reads
 * the whole data into new effects before it touches the list.
 */
import {
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  positionOf,
  removeNamed,
  replaceAll,
} from '../../binding/namedList';
import { type Json, readItems } from '../../serialization/json';
import { loaded, SerializableList } from '../../serialization/SerializableObject';
import type { EffectData } from '../../tables/savedFormat';
import { Effect } from './Effect';

/** The effects of a layer or an object, in the order in which they apply. */
export class EffectsContainer extends SerializableList {
  static override readonly trackedName = 'EffectsContainer';

  readonly effects: Effect[] = [];

  getEffectsCount(): number {
    return this.effects.length;
  }
  getEffectAt(index: number): Effect {
    return itemAt(this.effects, index, 'effect');
  }
  getEffect(name: string): Effect {
    return itemNamed(this.effects, name, 'effect');
  }
  hasEffectNamed(name: string): boolean {
    return positionOf(this.effects, name) >= 0;
  }
  /**
   * Negative if there is no effect of that name, which is what hasEffectNamed tests.
   */
  getEffectPosition(name: string): number {
    return positionOf(this.effects, name);
  }
  /**
   * The new effect has a name but an empty type and no parameters: the caller sets these on the
   * returned effect.
   */
  insertNewEffect(name: string, position: number): Effect {
    const effect = new Effect();
    effect.name = name;
    return insertAt(this.effects, effect, position);
  }
  /**
   * The target is the index after the move: in Sepia, Blur, Glow, moving 0 to 2 puts Sepia last.
   */
  moveEffect(from: number, to: number): void {
    moveItem(this.effects, from, to);
  }
  removeEffect(name: string): void {
    removeNamed(this.effects, name);
  }

  save(): EffectData[] {
    return this.effects.map((effect) => effect.save());
  }
  load(data: Json): void {
    // An unreadable item throws here, with the current effects still in place.
    const effects = readItems(data, (item) => loaded(new Effect(), item));
    replaceAll(this.effects, effects);
  }

  protected override destroyChildren(): void {
    replaceAll(this.effects, []);
  }
}
