import { desktopModules } from '@foundation/desktopBridge';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Text } from '@ui/text/Text';

/** Blocks the editor while a resource is edited outside. On the desktop, that editor's own window does. */
export const ExternalEditorOpenedDialog = ({ onClose }: { onClose?: () => void }) =>
  desktopModules ? null : (
    <Dialog
      open
      cannotBeDismissed
      fullscreen="never-even-on-mobile"
      maxWidth="sm"
      id="external-editor-opened-dialog"
      title={t('An external editor is opened.')}
      actions={onClose && [<FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />]}
    >
      <Text>{t('Save your changes or close the external editor to continue.')}</Text>
    </Dialog>
  );
