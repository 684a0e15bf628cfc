import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { i18n, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { type ReactNode, useContext } from 'react';

const Row = styled(ButtonBase)({
  justifyContent: 'flex-start',
  gap: 12,
  padding: '12px 16px',
  border: '1px solid var(--theme-toolbar-separator-color)',
  borderRadius: 8,
  textAlign: 'left',
  '&:hover, &:focus-visible': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
  '&.Mui-disabled': { opacity: 0.5 },
});

interface ChooseStorageProviderDialogProps {
  title: ReactNode;
  storageProviders: StorageProvider[];
  onChooseProvider: (storageProvider: StorageProvider) => void;
  onClose: () => void;
}

/** Asks which storage provider to open from or save to. */
export function ChooseStorageProviderDialog({
  title,
  storageProviders,
  onChooseProvider,
  onClose,
}: ChooseStorageProviderDialogProps) {
  const { authenticated } = useContext(AuthenticatedUserContext);
  return (
    <Dialog
      open
      title={title}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />]}
    >
      <ColumnStack noMargin>
        {storageProviders.map((storageProvider) => (
          <Row
            key={storageProvider.internalName}
            disabled={storageProvider.disabled || (storageProvider.needUserAuthentication && !authenticated)}
            onClick={() => onChooseProvider(storageProvider)}
          >
            {storageProvider.renderIcon?.({ size: 'medium' })}
            <Text noMargin>{i18n._(storageProvider.name)}</Text>
          </Row>
        ))}
      </ColumnStack>
    </Dialog>
  );
}
