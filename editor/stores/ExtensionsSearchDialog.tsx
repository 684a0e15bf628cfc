import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { AddIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';

interface ExtensionsSearchDialogProps {
  onClose: () => void;
  /** Makes one of the project's own, where that is of use. */
  onCreateNewExtension?: () => void;
}

/** Adds extensions to the project. There is no store to search yet, and no import of files. */
export const ExtensionsSearchDialog = ({ onClose, onCreateNewExtension }: ExtensionsSearchDialogProps) => (
  <Dialog
    open
    id="extension-search-dialog"
    title={t('Search for New Extensions')}
    maxWidth="sm"
    onRequestClose={onClose}
    actions={[
      <DialogPrimaryButton key="close" id="close-button" primary label={t('Close')} onClick={onClose} />,
    ]}
    secondaryActions={[
      onCreateNewExtension && (
        <FlatButton
          key="create"
          leftIcon={<AddIcon />}
          label={t('Create a new extension')}
          onClick={onCreateNewExtension}
        />
      ),
    ]}
  >
    <Text>
      {t(
        "All the built-in extensions are already available in your project. Others can't be imported yet, but you can create your own.",
      )}
    </Text>
  </Dialog>
);
