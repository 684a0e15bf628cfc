import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { PrivateAssetPack } from '@editor/services/asset';
import { msg, t } from '@foundation/i18n';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { DownloadIcon } from '@ui/icons/icons';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useState } from 'react';
import { stores } from '../stores';

/** Downloads all sounds of a pack that the user owns. */
export function PackSoundsDownloadButton({ assetPack }: { assetPack: PrivateAssetPack }) {
  const { privateAssets } = stores;
  const session = useAuthenticatedUser((user) => user.session);
  const { showAlert } = useAlertDialogs();
  const { isMobile } = useWindowSize();
  const [isLoading, setIsLoading] = useState(false);

  async function download(): Promise<void> {
    if (!session) return;
    setIsLoading(true);
    try {
      EditorWindow.openExternalURL(await privateAssets.getAudioArchiveUrl(session, assetPack.id));
    } catch (error) {
      console.error(`Could not generate url for premium asset pack with name ${assetPack.name}:`, error);
      await showAlert(failureAlert(msg('Could not download the sounds'), error));
    } finally {
      setIsLoading(false);
    }
  }
  const label = isMobile ? t('Pack sounds') : t('Download pack sounds');
  return (
    <RaisedButton
      primary
      icon={<DownloadIcon fontSize="small" />}
      label={isLoading ? t('Loading...') : label}
      disabled={isLoading}
      onClick={() => download()}
    />
  );
}
