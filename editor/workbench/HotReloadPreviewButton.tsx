/*
 * Shows a button that launches a hot reload preview. Whether previews are running changes only its
 * icon and label: the click makes the same call in both cases.
 */
import { t } from '@foundation/i18n';
import { ResponsiveFlatButton } from '@ui/buttons/ResponsiveFlatButton';
import { PlayIcon, ReloadIcon } from '@ui/icons/icons';
import { usePreviewsState } from './usePreviews';

/** For dialogs: tries their changes in a preview before they are applied. */
export function HotReloadPreviewButton() {
  const { hotReloadPreviewButtonProps: previews } = usePreviewsState();
  return (
    <ResponsiveFlatButton
      leftIcon={previews.hasPreviewsRunning ? <ReloadIcon fontSize="small" /> : <PlayIcon fontSize="small" />}
      label={previews.hasPreviewsRunning ? t('Apply changes to preview') : t('Run a preview')}
      onClick={() => previews.launchHotReloadPreview()}
    />
  );
}
