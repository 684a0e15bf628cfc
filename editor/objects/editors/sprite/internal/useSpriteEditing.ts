/*
 * Gives the widgets of a sprite one shared set of operations on its list of animations. User edits
 * run through change, which redraws, notifies the owner and starts adaptMask when another frame
 * has become the first. Importing, external editing and mask computation wait for results, so they
 * check afterwards that their direction or frame is still current before they write. Renames also
 * hand a refactoring to refactorOnApply when there is an object.
 */
import type { Animation, Direction, SpriteAnimationList } from '@core/library';
import { renameObjectAnimation, renameObjectPoint } from '@editor/project/objects/objectRenaming';
import { useExternalEditor } from '@editor/resources/externalEditors/useExternalEditor';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { chooseResources, getOfferedResourceSources } from '@editor/resources/sources/chooseResources';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { i18n, t } from '@foundation/i18n';
import { useState } from 'react';
import type { ObjectEditorProps } from '../../ObjectEditorProps';
import { addAnimation, addFrames, getFirstFrame, replaceFrames, setMaskOnAllFrames } from './frames';
import { groupImagesIntoAnimations } from './groupImagesIntoAnimations';
import { computeOpaqueBoundsMask } from './opaqueBounds';

export type SpriteEditing = ReturnType<typeof useSpriteEditing>;

/** What the widgets of a list of animations share: the list, and the ways to change it. */
export function useSpriteEditing(props: ObjectEditorProps, list: SpriteAnimationList) {
  const { project, object } = props;
  const forceUpdate = useForceUpdate();
  const resourceManagement = useResourceManagementProps();
  const { editWith, externalEditorDialog } = useExternalEditor(project);
  // The last refused name, with the animation it was meant for, so that getNameError reports it on
  // that animation only.
  const [takenName, setTakenName] = useState<{ animation: Animation; name: string } | null>(null);
  const imageEditor = resourceManagement.resourceExternalEditors.find(({ kind }) => kind === 'image');

  // Used after a wait, during which the direction may have been removed. Directions are compared
  // by identity.
  const exists = (direction: Direction) =>
    list.animations.some(({ directions }) => directions.includes(direction));
  const report = () => {
    forceUpdate();
    props.onObjectUpdated?.();
  };

  // Does nothing without a frame or outside the automatic mode, so change can call it freely.
  const adaptMask = async () => {
    const frame = getFirstFrame(list);
    if (!frame || !list.adaptCollisionMaskAutomatically()) return;
    const url = ResourcesLoader.getResourceFullUrl(project, frame.image);
    // A failure is logged and becomes a null mask, which stands for the full image, so callers
    // never see a rejection from this step.
    const mask = await computeOpaqueBoundsMask(url).catch((error) => {
      console.error(
        'Unable to create a matching collision mask for the sprite, fallback to full image collision mask.',
        error,
      );
      return null;
    });
    // Meanwhile, the frames may have changed again, or been restored by Cancel.
    if (getFirstFrame(list) === frame && list.adaptCollisionMaskAutomatically()) {
      setMaskOnAllFrames(list, mask);
      // The first frame is still the same here, so report is enough and a pass through change
      // would only clear a name error.
      report();
    }
    // The mask is released here whether it was applied or came too late.
    mask?.delete();
  };

  /** Every change goes through here, so that the automatic mask follows the first frame. */
  const change = <Result>(apply: () => Result): Result => {
    // Frame objects are compared, so adding a frame at the end of the list doesn't start a new
    // mask computation, but removing the first one does.
    const firstFrame = getFirstFrame(list);
    const result = apply();
    setTakenName(null);
    report();
    if (getFirstFrame(list) !== firstFrame) {
      props.onSizeUpdated();
      // The computation isn't awaited: change returns its result at once, and adaptMask reports
      // again when the mask is ready.
      void adaptMask();
    }
    return result;
  };

  const renameAnimation = (animation: Animation, name: string) => {
    const oldName = animation.name;
    if (name === oldName) return;
    // Only names that aren't empty must be unique, so several animations can stay unnamed. A
    // refused name goes to takenName and the animation keeps its own.
    if (name && list.animations.some((other) => other.name === name))
      return setTakenName({ animation, name });
    change(() => animation.setName(name));
    // The refactoring needs the old name, which was read before setName replaced it.
    if (object) props.refactorOnApply?.(() => renameObjectAnimation({ ...props, object }, oldName, name));
  };

  const removeAnimation = (index: number, losesMask: boolean) => {
    change(() => {
      list.removeAnimation(index);
      // The flag is set inside the change, so that an adaptMask started by the loss of the first
      // frame finds the automatic mode on.
      if (losesMask) list.setAdaptCollisionMaskAutomatically(true);
    });
    props.onAnimationRemoved?.(index);
  };

  const moveAnimation = (from: number, to: number) => {
    // Moving an animation to or from the front can change the first frame, and with it the
    // automatic mask.
    change(() => list.moveAnimation(from, to));
    props.onAnimationMoved?.(from, to);
  };

  /** Without a direction, or with an empty one and images of several animations, adds animations. */
  const importImages = async (initialSource: ResourceSource, direction?: Direction) => {
    const chosen = await chooseResources(project, resourceManagement, initialSource, {
      multiSelection: true,
    });
    // Stops when the user chose nothing, or when the target direction was removed in the meantime.
    if (!chosen || (direction && !exists(direction))) return;
    // Names are used to guess animations only if the source asks for it and the direction, if
    // given, is still empty. Otherwise all images form a single group.
    const groups =
      chosen.source.shouldGuessAnimationsFromName && !direction?.sprites.length
        ? groupImagesIntoAnimations(chosen.resourceNames)
        : new Map([['default', chosen.resourceNames]]);
    // All groups are added in one change, so the owner is notified once and the first frame is
    // compared once. Two groups become two new animations even when a direction was given.
    change(() => {
      for (const [name, images] of groups) {
        if (direction && groups.size === 1) addFrames(list, direction, images);
        else addAnimation(list, name, images);
      }
    });
  };

  const editExternally = async (direction: Direction) => {
    const animation = list.animations.find(({ directions }) => directions.includes(direction));
    if (!imageEditor || !animation) return;
    const resourceNames = direction.sprites.map(({ image }) => image);
    // A time between frames of 0.08 gives 12.5 fps, and a time of 0 falls back to 1 instead of
    // dividing by it. An unnamed animation borrows the name of its first image without the
    // extension: "walk.png" gives "walk".
    const result = await editWith(imageEditor, {
      resourceNames,
      extraOptions: {
        singleFrame: false,
        fps: direction.timeBetweenFrames > 0 ? 1 / direction.timeBetweenFrames : 1,
        name: animation.name || resourceNames[0]?.replace(/\.[^.]*$/, '') || props.objectName,
        isLooping: direction.looping,
        existingMetadata: direction.metadata,
      },
    });
    // Without a result, or if the direction was removed while the editor was open, nothing is
    // written.
    if (!result || !exists(direction)) return;
    change(() => {
      replaceFrames(list, direction, result.resources);
      direction.setMetadata(result.newMetadata ? JSON.stringify(result.newMetadata) : '');
    });
    // The rename comes after the change above, which would otherwise clear the error shown when
    // the new name is taken.
    if (result.newName) renameAnimation(animation, result.newName);
  };

  return {
    project,
    list,
    isLocked: !!props.isChildObject,
    imageSources: getOfferedResourceSources(resourceManagement, 'image'),
    imageEditor,
    externalEditorDialog,
    change,
    adaptMask,
    renameAnimation,
    removeAnimation,
    moveAnimation,
    renamePointInEvents(oldName: string, newName: string) {
      if (object) props.refactorOnApply?.(() => renameObjectPoint({ ...props, object }, oldName, newName));
    },
    importImages,
    editExternally,
    getNameError: (animation: Animation) =>
      takenName?.animation === animation
        ? t('The animation name {newName} is already taken', { newName: takenName.name })
        : undefined,
  };
}

/**
 * One entry is made for each offered source. Without a direction, the imported images become new
 * animations.
 */
export const buildImageSourcesMenu = (editing: SpriteEditing, direction?: Direction) =>
  editing.imageSources.map((source) => ({
    label: i18n._(source.displayName),
    click: () => editing.importImages(source, direction),
  }));
