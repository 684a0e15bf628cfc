/*
 * Takes an effect from its store header to a place on a layer. The name is settled first, with a
 * question to the user when a competing effect is present. Then the asset is prepared inside a
 * cancelable run and handed to the caller's `add`, which alone changes the container here. A
 * refusal, a missing asset and a cancelled run all resolve to false, and so does an error inside
 * the run, which is also logged and shown.
 */
import type { EffectsContainer, Project } from '@core/library';
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { mapFor } from '@editor/project/mapFor';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import type { Asset, AssetShortHeader } from '@editor/services/asset';
import { generateUniqueName } from '@foundation/generateUniqueName';
import { useCancelableWork } from '@foundation/hooks/useCancelableWork';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { stores } from '../stores';
import { prepareEffectAsset } from './installAssets';
import { getInstallFailure } from './useInstallAssets';

/** A layer shows only one effect of each of these groups at a time. */
const competingEffectTypeGroups = [['Scene3D::Skybox'], ['Scene3D::LinearFog', 'Scene3D::ExponentialFog']];

interface EffectInstallRequest {
  project: Project;
  asset: AssetShortHeader;
  effectsContainer: EffectsContainer;
  /** Adds the effect, or replaces the one of that name. */
  add(asset: Asset, effectName: string): void;
}

/** Installs effects of the store, and says why that failed. Resolves to whether the effect was added. */
export function useInstallEffectAsset(): {
  install(request: EffectInstallRequest): Promise<boolean>;
  isInstalling: boolean;
  cancel(): void;
} {
  const { showAlert, showYesNoCancel } = useAlertDialogs();
  const { onFetchNewlyAddedResources } = useResourceManagementProps();
  const session = useAuthenticatedUser((user) => user.session);
  const { run, isRunning: isInstalling, cancel } = useCancelableWork();

  /** Null when the user decided to add nothing. */
  async function chooseName(asset: AssetShortHeader, effects: EffectsContainer): Promise<string | null> {
    // Worked out even if the user later chooses to replace, because both answers are offered by
    // the same question.
    const newName = generateUniqueName(asset.name, (name) => effects.hasEffectNamed(name));
    // A new "Scene3D::LinearFog" finds the second group, so an existing linear or exponential fog
    // competes with it. A type outside the groups gives undefined, and then no effect matches
    // below.
    const competingTypes = competingEffectTypeGroups.find((types) => types.includes(asset.objectType));
    const competing = mapFor(0, effects.getEffectsCount(), (index) => effects.getEffectAt(index)).find(
      (effect) => competingTypes?.includes(effect.getEffectType()),
    );
    if (!competing) return newName;
    const competingEffectName = competing.getName();
    const answer = await showYesNoCancel({
      title: msg('Replace "{competingEffectName}"?', { competingEffectName }),
      message: msg(
        'The layer already has the effect "{competingEffectName}" and only one of them can be displayed at a time. You can replace it, or add this one and keep the existing one (to switch between them by enabling and disabling them from the events).',
        { competingEffectName },
      ),
      yesButtonLabel: msg('Replace'),
      noButtonLabel: msg('Add and keep the existing'),
      cancelButtonLabel: msg('Cancel'),
    });
    // The answer is an index into this array: 0 reuses the old name so that `add` replaces that
    // effect, 1 takes the unique name, 2 gives up. The order has to stay that of the buttons.
    return [competingEffectName, newName, null][answer] ?? null;
  }

  const install = useStableCallback(
    async ({ project, asset: header, effectsContainer, add }: EffectInstallRequest) => {
      const effectName = await chooseName(header, effectsContainer);
      // The question is answered before the run starts, so `isInstalling` does not cover the time
      // the user takes to decide.
      if (effectName === null) return false;
      // A function rather than a value, so that it tells whether the container is alive at the
      // moment of the call, not when the installation began.
      const isWanted = () => effectsContainer.isAlive;
      try {
        const isAdded = await run(async (signal) => {
          const asset = await prepareEffectAsset({ stores, session, signal }, project, header, isWanted);
          if (!asset) return false;
          add(asset, effectName);
          await onFetchNewlyAddedResources();
          return true;
        });
        // A run that ends without a result counts as nothing added.
        return isAdded ?? false;
      } catch (error) {
        console.error('Error while installing the asset:', error);
        await showAlert(getInstallFailure([header], error));
        return false;
      }
    },
  );
  return { install, isInstalling, cancel };
}
