import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { PlayIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import type { HotReloadLog } from '../state/previewReports';

interface InGameEditorCrashDialogProps {
  /** The in-game editor, as opposed to a preview. */
  isForEditor: boolean;
  logs: readonly HotReloadLog[];
  canLaunch?: boolean;
  onClose: () => void;
  onLaunchNewPreview: () => void;
}

/** Shown when a hot reload failed: the game must restart to get all changes. */
export function InGameEditorCrashDialog({
  isForEditor,
  logs,
  canLaunch = true,
  onClose,
  onLaunchNewPreview,
}: InGameEditorCrashDialogProps) {
  if (!logs.some(({ kind }) => kind === 'error' || kind === 'fatal')) return null;
  return (
    <Dialog
      open
      maxWidth="sm"
      title={
        isForEditor
          ? t('The 3D editor or the game crashed')
          : t('Restarting the preview from scratch is required')
      }
      onRequestClose={onClose}
      secondaryActions={[<HelpButton key="help" helpPagePath="/interface/preview" />]}
      actions={[
        <FlatButton key="close" label={t('Close')} onClick={onClose} />,
        <DialogPrimaryButton
          key="launch"
          primary
          disabled={!canLaunch}
          icon={<PlayIcon fontSize="small" />}
          label={isForEditor ? t('Relaunch the 3D editor') : t('Close and launch a new preview')}
          onClick={onLaunchNewPreview}
        />,
      ]}
    >
      <Text>
        {isForEditor
          ? t(
              "The 3D editor, or some logic/code inside the game, has encountered an unhandled exception or error. It's necessary to restart the 3D editor.",
            )
          : t(
              'Your latest changes could not be applied to the preview(s) being run. You should start a new preview instead to make sure that all your changes are reflected in the game.',
            )}
      </Text>
    </Dialog>
  );
}
