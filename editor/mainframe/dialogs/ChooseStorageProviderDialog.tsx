import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n, msg, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { DesktopIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';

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

/** Tells users of the web variant where their local projects open. */
export const desktopAppPlaceholder: StorageProvider = {
  internalName: localFileStorageProviderName,
  name: msg('Open from computer with Varnoth desktop app'),
  disabled: true,
  renderIcon: ({ size }) => <DesktopIcon fontSize={size} />,
  createOperations: () => ({}),
};

interface ChooseStorageProviderDialogProps {
  title: ReactNode;
  /** Says where to find projects that aren't opened from here. */
  hint?: string;
  storageProviders: StorageProvider[];
  onChooseProvider: (storageProvider: StorageProvider) => void;
  onClose: () => void;
}

/** Asks which storage provider to open from or save to. */
export function ChooseStorageProviderDialog({
  title,
  hint,
  storageProviders,
  onChooseProvider,
  onClose,
}: ChooseStorageProviderDialogProps) {
  const authenticated = useAuthenticatedUser(({ profile }) => profile !== null);
  return (
    <Dialog
      open
      title={title}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />]}
    >
      <ColumnStack noMargin>
        {hint && <NoticeMessage kind="info">{hint}</NoticeMessage>}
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
