/*
 * Keeps track of the chosen frame, of the size of its image and of how widely its points or masks
 * are shared. Edits go through changeFrame, which applies them and then copies the result from the
 * chosen frame to the frames in scope, all within one change of the list. The scope is deduced
 * from what the frames already have in common, and the user can override it.
 */
import type { Sprite } from '@core/library';
import type { MessageDescriptor } from '@foundation/i18n';
import { useState } from 'react';
import { getAllFrames } from '../frames';
import type { SpriteEditing } from '../useSpriteEditing';

export type SharingScope = 'animations' | 'frames';

/** What frames can have in common: their points, or their masks. */
export interface SharedAspect {
  areShared(frames: readonly Sprite[]): boolean;
  copy(from: Sprite, to: Sprite): void;
  confirmButtonLabel: MessageDescriptor;
  texts: Record<SharingScope, Record<'label' | 'title' | 'message', MessageDescriptor>>;
}

type ImageSize = [width: number, height: number];

/** Until the image has loaded. */
const unknownSize: ImageSize = [0, 0];

export type FrameChoice = ReturnType<typeof useFrameChoice>;

/** The frame that is edited, and the other frames that get its changes. */
export function useFrameChoice({ list, change }: SpriteEditing, aspect: SharedAspect) {
  // The index matters only for the 'frames' scope, where an animation that doesn't exist gives no
  // frames.
  const getFrames = (scope: SharingScope, animationIndex: number) =>
    scope === 'animations'
      ? getAllFrames(list)
      : (list.animations[animationIndex]?.directions.flatMap(({ sprites }) => sprites) ?? []);
  const findScope = (scopes: SharingScope[], animationIndex: number) =>
    scopes.find((scope) => aspect.areShared(getFrames(scope, animationIndex))) ?? null;

  const [indexes, setIndexes] = useState({ animation: 0, direction: 0, frame: 0 });
  // The widest scope is tried first; null means that frames are edited separately.
  const [scope, setScope] = useState(() => findScope(['animations', 'frames'], 0));
  // The size is stored with the image it was measured on. After a switch to a frame with another
  // image, imageSize is thus [0, 0] until the new one is measured.
  const [measured, setMeasured] = useState<{ image?: string; size: ImageSize }>({ size: unknownSize });
  const animation = list.animations[indexes.animation];
  const direction = animation?.directions[indexes.direction];
  const frame = direction?.sprites[indexes.frame];

  const propagate = (to: SharingScope | null) => {
    // The chosen frame is among the frames visited, so copy must cope with the same frame on both
    // sides.
    if (frame && to) for (const other of getFrames(to, indexes.animation)) aspect.copy(frame, other);
  };

  return {
    aspect,
    indexes,
    animation,
    direction,
    frame,
    scope,
    setScope,
    imageSize: measured.image === frame?.image ? measured.size : unknownSize,
    setImageSize: (size: ImageSize) => setMeasured({ image: frame?.image, size }),
    choose(chosen: typeof indexes) {
      setIndexes(chosen);
      // Sharing between all animations still holds after a switch, but sharing within one must be
      // checked again for the chosen animation.
      if (scope !== 'animations') setScope(findScope(['frames'], chosen.animation));
    },
    share(newScope: SharingScope | null) {
      setScope(newScope);
      // The new scope is passed on directly, because the scope variable keeps its old value until
      // the next render.
      change(() => propagate(newScope));
    },
    changeFrame(apply?: () => void) {
      change(() => {
        // The edit must come before the copies for them to include it.
        apply?.();
        propagate(scope);
      });
    },
  };
}
