/*
 * Asks whether to add a list of store assets to a project, and runs the installation. The listed
 * ids are compared with those already in the project, which decides the question, the buttons and
 * what applying the dialog adds. Every way to start goes through one function that refuses lists
 * that are too long and a second run. During the installation the dialog can't be dismissed, and
 * its cancel button stops the work instead of closing.
 */
import type { AddedObjects } from '@editor/project/objects/insertObjects';
import type { AssetShortHeader } from '@editor/services/asset';
import { t } from '@foundation/i18n';
import { RaisedButtonWithSplitMenu } from '@ui/buttons/buttonsWithSplitMenu';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { LinearProgress } from '@ui/status/LinearProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { type AssetPlace, getAssetStoreIdsInProject } from './addAssetToProject';
import { useInstallAssets } from './useInstallAssets';

/** More would take minutes, and fill a project with what nobody looks at. */
const mostAssets = 200;

interface AssetPackInstallDialogProps {
  title: string;
  /** The assets that the store shows. There is at least one. */
  assetShortHeaders: readonly AssetShortHeader[];
  /**
   * Passed on to the installation as a whole; its project and objects container also tell which
   * assets are there already.
   */
  assetPlace: AssetPlace;
  onClose(): void;
  /**
   * Called only if the installation gives a result. The dialog doesn't close itself afterwards, so
   * that is up to the caller.
   */
  onAssetsAdded(added: AddedObjects): void;
  /** Below what the dialog asks, until the installation starts. */
  children?: ReactNode;
}

/**
 * The order of the checks matters. With 5 assets of which 2 are missing, it says that 3 are there
 * and 2 remain; with 201 it only states the limit, whatever is missing.
 */
function getQuestion(count: number, missingCount: number): string {
  if (count > mostAssets)
    return t(
      'You can only install up to {MAX_ASSETS_TO_INSTALL} assets at once. Try filtering the assets you would like to install, or install them one by one.',
      { MAX_ASSETS_TO_INSTALL: mostAssets },
    );
  // Must come before the next check, which 0 would pass as well, offering to add 0 remaining
  // assets.
  if (missingCount === 0)
    return t('You already have these {0} assets installed, do you want to add them again?', { 0: count });
  if (missingCount < count)
    return t('You already have {0} asset(s) in your scene. Do you want to add the remaining {1} one(s)?', {
      0: count - missingCount,
      1: missingCount,
    });
  return count === 1 ? t("You're about to add 1 asset.") : t("You're about to add {0} assets.", { 0: count });
}

/** Adds several assets at once. */
export function AssetPackInstallDialog({
  title,
  assetPlace,
  onClose,
  ...props
}: AssetPackInstallDialogProps) {
  const all = props.assetShortHeaders;
  const { project, objectsContainer } = assetPlace.place;
  const { install, isInstalling, cancel } = useInstallAssets();
  const addedIds = getAssetStoreIdsInProject(project, objectsContainer);
  const missing = all.filter(({ id }) => !addedIds.has(id));
  const areTooMany = all.length > mostAssets;
  // Neither none nor all are missing: true for 2 missing of 5, false for 0 or 5. Only then is
  // there a choice between the missing ones and all.
  const isPartlyAdded = missing.length > 0 && missing.length < all.length;

  async function add(assetShortHeaders: readonly AssetShortHeader[]): Promise<void> {
    // Disabled buttons aren't enough, as onApply of the dialog calls this too.
    if (areTooMany || isInstalling) return;
    const added = await install({ ...assetPlace, assetShortHeaders });
    // Without a result the dialog stays open, so the user can try again or close it.
    if (added) props.onAssetsAdded(added);
  }
  // Handlers don't wait for the promise, hence void.
  const addAll = () => void add(all);
  const addMissing = () => void add(missing);

  return (
    <Dialog
      open
      id="asset-pack-install-dialog"
      title={title}
      maxWidth="sm"
      cannotBeDismissed={isInstalling}
      onRequestClose={onClose}
      onApply={isPartlyAdded ? addMissing : addAll}
      actions={[
        <FlatButton key="cancel" label={t('Cancel')} onClick={isInstalling ? cancel : onClose} />,
        isPartlyAdded && !areTooMany ? (
          <RaisedButtonWithSplitMenu
            key="missing"
            label={t('Install the missing assets')}
            disabled={isInstalling}
            onClick={addMissing}
            buildMenuTemplate={() => [{ label: t('Install all the assets'), click: addAll }]}
          />
        ) : (
          <DialogPrimaryButton
            key="add"
            id="add-assets-button"
            primary={missing.length > 0}
            disabled={areTooMany || isInstalling}
            label={
              missing.length === 0
                ? t('Install again')
                : all.length === 1
                  ? t('Add asset')
                  : t('Add the assets')
            }
            onClick={addAll}
          />
        ),
      ]}
    >
      {isInstalling ? (
        <div>
          <Text>{t('Installing assets...')}</Text>
          <LinearProgress />
        </div>
      ) : areTooMany ? (
        <NoticeMessage kind="warning">{getQuestion(all.length, missing.length)}</NoticeMessage>
      ) : (
        <Text>{getQuestion(all.length, missing.length)}</Text>
      )}
      {!isInstalling && props.children}
    </Dialog>
  );
}
