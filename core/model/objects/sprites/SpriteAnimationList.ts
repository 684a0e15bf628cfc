/*
 * Holds animations in order and passes saving, loading and the renaming of images down to them.
 * Adding stores a copy and loading builds new animations, while the array that holds them stays
 * the same. A flag about automatic collision masks goes with them: it is saved for the project but
 * left out of the game's record.
 */
import { itemAt, moveItem, removeAt, replaceAll } from '../../../binding/namedList';
import { type JsonRecord, readBoolean, readList } from '../../../serialization/json';
import { loaded, SerializableObject } from '../../../serialization/SerializableObject';
import type { ResourceRenaming } from '../../resources/resourceProperties';
import { Animation } from './Animation';

/** The animations of a sprite, or of a custom object that has some. */
export class SpriteAnimationList extends SerializableObject {
  readonly animations: Animation[] = [];
  /** Whether the editor keeps all collision masks like the one that it finds in the first image. */
  private isMaskAutomatic = true;

  getAnimationsCount(): number {
    return this.animations.length;
  }
  hasNoAnimations(): boolean {
    return this.animations.length === 0;
  }
  getAnimation(index: number): Animation {
    return itemAt(this.animations, index, 'animation');
  }
  /** Stores a copy. */
  addAnimation(animation: Animation): void {
    this.animations.push(loaded(new Animation(), animation.save()));
  }
  moveAnimation(from: number, to: number): void {
    moveItem(this.animations, from, to);
  }
  removeAnimation(index: number): void {
    removeAt(this.animations, index);
  }
  adaptCollisionMaskAutomatically(): boolean {
    return this.isMaskAutomatic;
  }
  setAdaptCollisionMaskAutomatically(isAutomatic: boolean): void {
    this.isMaskAutomatic = isAutomatic;
  }

  renameResources(rename: ResourceRenaming): void {
    // Sprites without an image are skipped, so the callback is never called with an empty name.
    for (const { directions } of this.animations)
      for (const { sprites } of directions)
        for (const sprite of sprites) if (sprite.image) sprite.image = rename('image', sprite.image);
  }

  save(): JsonRecord {
    return {
      adaptCollisionMaskAutomatically: this.isMaskAutomatic,
      animations: this.animations.map((animation) => animation.save()),
    };
  }
  saveForGame(): JsonRecord {
    return { animations: this.animations.map((animation) => animation.saveForGame()) };
  }
  load(data: JsonRecord): void {
    const animations = readList(data, 'animations', (item) => loaded(new Animation(), item));
    // One sprite with a mask of its own, in whichever direction or animation, is enough to count
    // as made by hand.
    const isMadeByHand = animations.some(({ directions }) =>
      directions.some(({ sprites }) => sprites.some((sprite) => !sprite.hasFullImageMask)),
    );
    // A saved flag wins. Without one, it follows from the masks: if all sprites use the full
    // image, it becomes true; if 1 sprite out of 10 has its own mask, it becomes false, so masks
    // made by hand aren't taken for automatic ones.
    this.isMaskAutomatic = readBoolean(data, 'adaptCollisionMaskAutomatically', !isMadeByHand);
    replaceAll(this.animations, animations);
  }

  protected override destroyChildren(): void {
    replaceAll(this.animations, []);
  }
}
