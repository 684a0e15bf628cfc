/*
 * A full-height dialog that shows the asset store for one object and gives that object the look of
 * the asset opened there. The store component hands nothing back: the asset is read from the last
 * page of the shared navigator, so the Swap button appears once an asset's page is open. The swap
 * itself is done by `swapAsset` with the services that `run` supplies, and during that time
 * dismissing, Back and Swap are blocked while the loader offers to cancel.
 */
import type { vnObject } from '@core/library';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { AssetStore } from '../assets/AssetStore';
import { useAssetInstallation } from '../install/useInstallAssets';
import { stores } from '../stores';
import { swapAsset } from './swapAsset';

interface AssetSwappingDialogProps {
  place: ObjectsPlace;
  object: vnObject;
  onClose(): void;
}

const getSwapFailure = (_assets: unknown, error: unknown) =>
  failureAlert(
    msg('Could not swap asset'),
    error,
    msg('Something went wrong while swapping the asset. Please try again.'),
  );

/** Chooses the asset whose look an object gets. */
export function AssetSwappingDialog({ place, object, onClose }: AssetSwappingDialogProps) {
  const { navigator } = stores;
  const { run, isInstalling, cancel } = useAssetInstallation(getSwapFailure);
  // The assertion relies on the navigator having at least one page. The header is falsy on pages
  // that show no asset.
  const asset = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!.openedAssetShortHeader);

  async function swap(): Promise<void> {
    // `onApply` calls this whether or not the button is there or enabled, so both conditions are
    // checked again here.
    if (!asset || isInstalling) return;
    const isSwapped = await run([asset], (services) =>
      swapAsset(services, { place, object, assetShortHeader: asset }),
    );
    // A null result leaves the dialog open, so that another asset can be chosen.
    if (isSwapped) onClose();
  }

  return (
    <Dialog
      open
      id="asset-swapping-dialog"
      title={t('Swap {0} with another asset', { 0: object.getName() })}
      fullHeight
      flexBody
      cannotBeDismissed={isInstalling}
      onRequestClose={onClose}
      onApply={() => swap()}
      actions={[
        asset && (
          <DialogPrimaryButton
            key="swap"
            id="swap-asset-button"
            primary
            label={isInstalling ? t('Adding...') : t('Swap')}
            disabled={isInstalling}
            onClick={() => swap()}
          />
        ),
      ]}
      secondaryActions={[
        <FlatButton
          key="back"
          id="close-button"
          label={t('Back')}
          disabled={isInstalling}
          onClick={onClose}
        />,
      ]}
    >
      <AssetStore assetSwappedObject={object} />
      <LoaderModal showImmediately={isInstalling} onCancel={cancel} />
    </Dialog>
  );
}
