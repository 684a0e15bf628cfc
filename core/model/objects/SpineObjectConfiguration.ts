/*
 * Combines three settings of a skeleton with a list of animations, whose class is handed to the
 * base class.
 */
import { SpineAnimation } from './ClipAnimation';
import { ClipsConfiguration } from './ClipsConfiguration';

/**
 * The constant assertion keeps each name as a literal type, which is what gives the content its
 * typed members.
 */
const rows = [
  { name: 'spineResourceName', type: 'resource', value: '', label: 'Skeleton', extraInfo: 'spine' },
  { name: 'skinName', type: 'string', value: '', label: 'Skin' },
  { name: 'scale', type: 'number', value: 1, label: 'Scale' },
] as const;

/** An object with skeletal animation. */
export class SpineObjectConfiguration extends ClipsConfiguration<typeof rows, SpineAnimation> {
  constructor() {
    super(rows, SpineAnimation);
  }

  getSpineResourceName(): string {
    return this.content.spineResourceName;
  }
  getSkinName(): string {
    return this.content.skinName;
  }
  getScale(): number {
    return this.content.scale;
  }
}
