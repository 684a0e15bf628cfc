/*
 * Gives a React component the operations to add, paste, remove, reorder and copy the effects of an
 * object or a layer, with the data it needs to show them. Changes to the list go through
 * `editList`, which wraps `editEffects`, which hands the change to `edit` and then renders the
 * caller again. The container is changed in place, so without that last step React would have no
 * reason to show the new list. Adding and pasting also set the name of an effect to point out,
 * which stays until the caller resets it or the next addition or paste.
 */
import type { Effect, EffectsContainer } from '@core/library';
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { firstEffectAchievementId, giveBadge } from '@editor/account/badges';
import type { EditTarget } from '@editor/project/edits/EditTarget';
import { edit, isDraft } from '@editor/project/edits/edit';
import {
  type CopiedItem,
  NamedItemsClipboard,
  pasteNamedItems,
  toBulletList,
} from '@editor/project/lists/pasteNamedItems';
import { followObjectList } from '@editor/project/objects/objectEdits';
import { serializeToJSObject, unserializeFromJSObject } from '@editor/project/serialization/serialization';
import type { Asset } from '@editor/services/asset';
import { addEffectAssetToContainer } from '@editor/stores/install/addAssetToProject';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { useContext, useMemo, useState } from 'react';
import {
  type EffectTarget,
  enumerateEffectsMetadata,
  findEffectMetadataByType,
  getEffects,
  setEffectDefaultParameters,
} from './effectsCatalogue';

const effectsClipboardKind = 'Effects';
/**
 * Lives at module level, so the managers of different objects and layers share it and effects can
 * be copied from one to another.
 */
const clipboard = new NamedItemsClipboard(effectsClipboardKind, 'serializedEffect', () => new vn.Effect());

/**
 * Types of which a second effect in the same container is reported to the caller. Nothing here
 * prevents adding it.
 */
const uniqueEffectTypes = ['Scene3D::LinearFog', 'Scene3D::ExponentialFog'];

export interface ManageEffectsOptions {
  effectsContainer: EffectsContainer;
  /** Names the object or the layer that has the effects. Every change is reported as an edit of it. */
  editTarget: EditTarget<'objects' | 'layers'>;
  /** For dialogs, which have to say `isNewTypeUsed` on Apply. */
  onEffectAdded?(): void;
}

export type EffectsManager = ReturnType<typeof useManageEffects>;

/** The operations on the effects of one object or layer. Each renders the caller again. */
export function useManageEffects({
  effectsContainer: container,
  editTarget,
  onEffectAdded,
}: ManageEffectsOptions) {
  const { project } = editTarget.place;
  const target: EffectTarget = editTarget.kind === 'objects' ? 'object' : 'layer';
  const allEffectMetadata = useMemo(() => enumerateEffectsMetadata(project), [project]);
  const { showConfirmation } = useAlertDialogs();
  const user = useContext(AuthenticatedUserContext);
  const forceUpdate = useForceUpdate();
  const [justAddedEffectName, setJustAddedEffectName] = useState<string | null>(null);
  const findMetadata = (type: string) => findEffectMetadataByType(allEffectMetadata, type);
  // Looks the index up by name, so names have to be unique within the container.
  const getPosition = (effect: Effect) => container.getEffectPosition(effect.getName());

  /** Without a change, reports one that was already made. */
  function editEffects<Result = void>(change?: () => Result, isNewTypeUsed = false): Result {
    const result = edit({ ...editTarget, isNewTypeUsed }, change);
    // Comes after the edit, so that the effect is already in the container when the dialog hears
    // of it.
    if (isNewTypeUsed) onEffectAdded?.();
    forceUpdate();
    return result;
  }

  /** Adds, removes or moves effects. The variants of a custom object follow, for a dialog on Apply. */
  function editList<Result>(change: () => Result, isNewTypeUsed = false): Result {
    return editEffects(() => {
      const result = change();
      // Runs inside the same `edit` as the change, so that the variants are up to date before the
      // edit ends. A layer has no variants, and a draft is left to its dialog.
      const object = editTarget.kind === 'objects' && editTarget.object;
      if (object && editTarget.place.eventsBasedObject && !isDraft(object))
        followObjectList(editTarget.place);
      return result;
    }, isNewTypeUsed);
  }

  function copy(effects: Effect[]): void {
    clipboard.write(
      effects.map((effect) => ({
        name: effect.getName(),
        type: effect.getEffectType(),
        content: serializeToJSObject(effect) as object,
      })),
    );
    // No effect has changed, but `isClipboardContainingEffects` may now give another answer to the
    // caller.
    forceUpdate();
  }

  function load(effect: Effect, { name, content }: CopiedItem): void {
    unserializeFromJSObject(effect, content);
    // Comes last, so that the effect ends up with the name of the item whatever the content
    // restored.
    effect.setName(name);
  }

  async function pasteAt(position: number): Promise<void> {
    // Pasting can wait for an answer in a dialog, and the container may be gone by then. Checking
    // `isAlive` first avoids calling a deleted object.
    const has = ({ name }: CopiedItem) => container.isAlive && container.hasEffectNamed(name);
    const shownName = await pasteNamedItems(clipboard.readLoadable(), {
      fits({ type }) {
        // An item without a type is let through. One with a type needs known metadata, and on an
        // object that metadata must not rule objects out.
        const metadata = findMetadata(type);
        return !type || (!!metadata && !(target === 'object' && metadata.isMarkedAsNotWorkingForObjects));
      },
      has,
      insert: (items) =>
        editList(() => {
          // Keeps the order of the items: three of them pasted at position 2 land at 2, 3 and 4.
          for (const [index, item] of items.entries())
            load(container.insertNewEffect(item.name, position + index), item);
        }, true),
      confirmReplacement: (items) =>
        showConfirmation({
          title: msg('Existing effects'),
          message: msg('These effects already exist:{0}Do you want to replace them?', {
            0: toBulletList(items.map(({ name }) => name)),
          }),
          confirmButtonLabel: msg('Replace'),
          dismissButtonLabel: msg('Omit'),
        }),
      replace: (items) =>
        editList(() => {
          // Filters again, because an effect may have been removed while the confirmation was
          // open, and `getEffect` needs one that exists.
          for (const item of items.filter(has)) load(container.getEffect(item.name), item);
        }, true),
    });
    setJustAddedEffectName(shownName);
  }

  const types = getEffects(container).map((effect) => effect.getEffectType());
  // Finds a later occurrence of a listed type. With the linear fog at 0 and 2, `indexOf` gives 0
  // for the one at 2, and 0 < 2 reports it. One linear and one exponential fog are different types
  // and don't count as duplicates.
  const duplicatedType = types.find(
    (type, index) => uniqueEffectTypes.includes(type) && types.indexOf(type) < index,
  );

  return {
    target,
    allEffectMetadata,
    duplicatedUniqueEffectMetadata: duplicatedType ? findMetadata(duplicatedType) : undefined,
    /** Reads the system's clipboard, which is slow: only ask for it where it is shown. */
    get isClipboardContainingEffects(): boolean {
      return clipboard.hasContent();
    },
    justAddedEffectName,
    resetJustAddedEffectName: () => setJustAddedEffectName(null),
    editEffects,

    addEffect(type: string): void {
      // 'Scene3D::LinearFog' suggests 'LinearFog', and a type that ends in '::' leaves an empty
      // part and suggests 'Effect'.
      const name = generateUniqueName(type.split('::').at(-1) || 'Effect', (each) =>
        container.hasEffectNamed(each),
      );
      editList(() => {
        const effect = container.insertNewEffect(name, container.getEffectsCount());
        effect.setEffectType(type);
        const metadata = findMetadata(type);
        // An unknown type still gives an effect, just without default parameters.
        if (metadata) setEffectDefaultParameters(effect, metadata.effectMetadata);
      }, true);
      setJustAddedEffectName(name);
      giveBadge(user, firstEffectAchievementId);
    },
    /** Adds an effect of the store. */
    addEffectAsset(asset: Asset, effectName: string): void {
      const effect = addEffectAssetToContainer(
        {
          project,
          effectsContainer: container,
          effectName,
          // Lets the installer make its change through `editList`, so that variants and the dialog
          // are told as for any other addition.
          editEffects: (change) => editList(change, true),
        },
        asset,
      );
      if (!effect) throw new Error(`The asset "${asset.name}" is no effect.`);
      setJustAddedEffectName(effectName);
      giveBadge(user, firstEffectAchievementId);
    },
    removeEffect: (effect: Effect) => editList(() => container.removeEffect(effect.getName())),
    /** Puts the effect just before the other one. */
    moveEffect(effect: Effect, targetEffect: Effect): void {
      const from = getPosition(effect);
      const before = getPosition(targetEffect);
      // Taking the effect out shifts those after it down by one. Moving from 0 to before 3 gives
      // 2, while moving from 3 to before 1 stays 1. Moving from 1 to before 2 gives 1 again, so
      // there is nothing to edit.
      const to = before > from ? before - 1 : before;
      if (to !== from) editList(() => container.moveEffect(from, to));
    },
    copyEffect: (effect: Effect) => copy([effect]),
    copyAllEffects: () => copy(getEffects(container)),
    pasteEffectsAtTheEnd: () => pasteAt(container.getEffectsCount()),
    pasteEffectsBefore: (effect: Effect) => pasteAt(getPosition(effect)),
  };
}
