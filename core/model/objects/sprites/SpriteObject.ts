/*
 * Configures an object by its animations, a scale for their pixels and a flag for playing while
 * unseen. All of this is saved on one level of a single record, so the animation list loads from
 * the same record as the object and picks out its own keys. The flag can be edited as a property,
 * whereas the scale has only its getter and setter. Properties of an instance are left to the
 * helpers of instanceAnimation, which work on the instance alone.
 */
import { translate } from '../../../binding/translation';
import type { MapStringPropertyDescriptor } from '../../../properties/MapStringPropertyDescriptor';
import { type JsonRecord, readBoolean, readNumber } from '../../../serialization/json';
import type { InitialInstance } from '../../instances/InitialInstance';
import type { ResourceRenaming } from '../../resources/resourceProperties';
import { describeAnimation, updateAnimation } from '../instanceAnimation';
import { ObjectConfiguration } from '../ObjectConfiguration';
import { SpriteAnimationList } from './SpriteAnimationList';

/** An object that shows animated images. */
export class SpriteObject extends ObjectConfiguration {
  readonly animations = new SpriteAnimationList();
  /** The size of a pixel of the images. */
  preScale = 1;
  /** Whether animations keep playing while off screen or hidden. */
  updateIfNotVisible = false;

  getAnimations(): SpriteAnimationList {
    return this.animations;
  }
  override getAnimationsCount(): number {
    return this.animations.animations.length;
  }
  override getAnimationName(index: number): string {
    // A position outside the list gives an empty name rather than an error.
    return this.animations.animations[index]?.name ?? '';
  }
  getPreScale(): number {
    return this.preScale;
  }
  setPreScale(scale: number): void {
    this.preScale = scale;
  }
  getUpdateIfNotVisible(): boolean {
    return this.updateIfNotVisible;
  }
  setUpdateIfNotVisible(isUpdating: boolean): void {
    this.updateIfNotVisible = isUpdating;
  }

  override getProperties(): MapStringPropertyDescriptor {
    const properties = super.getProperties();
    properties
      .getOrCreate('updateIfNotVisible')
      .setType('boolean')
      .setLabel(translate('Animate even if hidden or far from the screen'))
      .setValue(String(this.updateIfNotVisible));
    return properties;
  }
  /**
   * The result tells whether the name was recognized; for another name nothing changes.
   */
  override updateProperty(name: string, value: string): boolean {
    if (name !== 'updateIfNotVisible') return false;
    // Accepts '1' besides the 'true' that getProperties writes. Other texts, such as '0' or
    // 'True', turn the flag off.
    this.updateIfNotVisible = value === '1' || value === 'true';
    return true;
  }
  override getInitialInstanceProperties(instance: InitialInstance): MapStringPropertyDescriptor {
    return describeAnimation(instance);
  }
  override updateInitialInstanceProperty(instance: InitialInstance, name: string, value: string): boolean {
    return updateAnimation(instance, name, value);
  }
  override renameResources(rename: ResourceRenaming): void {
    this.animations.renameResources(rename);
  }

  save(): JsonRecord {
    return this.saveWith(this.animations.save());
  }
  override saveForGame(): JsonRecord {
    // The scale and the flag are the same in both records; only the part that comes from the
    // animation list differs.
    return this.saveWith(this.animations.saveForGame());
  }
  private saveWith(animations: JsonRecord): JsonRecord {
    // The list's keys are spread last and would win over equal ones. It writes `animations` and
    // `adaptCollisionMaskAutomatically`, so for now none collide; a new key in the list must not
    // reuse these two names.
    return { preScale: this.preScale, updateIfNotVisible: this.updateIfNotVisible, ...animations };
  }
  load(data: JsonRecord): void {
    // Without a saved scale, the object gets 1, as a new one does.
    this.preScale = readNumber(data, 'preScale', 1);
    this.updateIfNotVisible = readBoolean(data, 'updateIfNotVisible');
    this.animations.load(data);
  }

  protected override destroyChildren(): void {
    this.animations.destroy();
  }
}
