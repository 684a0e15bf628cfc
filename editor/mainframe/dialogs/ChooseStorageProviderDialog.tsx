/*
 * Lets users pick a storage provider from a list and hands the choice to the caller, which does
 * the actual opening or saving. An entry can be unavailable for three reasons: the provider itself
 * is disabled, it needs a login, or it is the cloud and can't take a new project at the moment.
 * The dialog decides on the first and last of these, and each list item looks at the login itself.
 * The placeholders for the desktop application are ordinary providers that are disabled, so they
 * need no special case in the list.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import {
  CloudProjectLimitMessage,
  checkIfHasTooManyCloudProjects,
} from '@editor/storage/cloud/cloudProjectLimit';
import type { StorageProvider } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName, localFileStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import ButtonBase from '@mui/material/ButtonBase';
import { styled } from '@mui/material/styles';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { DesktopIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { type ReactNode, useContext } from 'react';

/**
 * Disabled choices are faded through the class that Material UI puts on the button, so the style
 * needs no prop of its own.
 */
const Choice = styled(ButtonBase)({
  flex: 1,
  justifyContent: 'flex-start',
  gap: 12,
  padding: '12px 16px',
  border: '1px solid var(--theme-toolbar-separator-color)',
  borderRadius: 8,
  textAlign: 'left',
  '&:hover, &:focus-visible': { backgroundColor: 'var(--theme-list-item-hover-background-color)' },
  '&.Mui-disabled': { opacity: 0.5 },
});

/** Tells users of the web variant what the desktop application can do with local files. */
const makeDesktopAppPlaceholder = (name: MessageDescriptor): StorageProvider => ({
  internalName: localFileStorageProviderName,
  name,
  disabled: true,
  renderIcon: ({ size }) => <DesktopIcon fontSize={size} />,
  // Has no operations to offer: being disabled, the entry can't be chosen in the dialog.
  createOperations: () => ({}),
});
/**
 * Both placeholders have the same internalName, which is the React key in the dialog's list. A
 * list should therefore contain only one of them, according to whether it is for opening or for
 * saving.
 */
export const openWithDesktopApp = makeDesktopAppPlaceholder(
  msg('Open from computer with Varnoth desktop app'),
);
export const saveWithDesktopApp = makeDesktopAppPlaceholder(msg('Save to computer with Varnoth desktop app'));

interface StorageProviderListItemProps {
  storageProvider: StorageProvider;
  /**
   * Set for reasons other than a missing login, which the item adds by itself.
   */
  disabled: boolean;
  onChooseProvider: (storageProvider: StorageProvider) => void;
}

/** Beside a provider that needs an account, whoever has none is shown the way to one. */
function StorageProviderListItem({
  storageProvider,
  disabled,
  onChooseProvider,
}: StorageProviderListItemProps) {
  const { onOpenCreateAccountDialog, onOpenLoginDialog } = useContext(AuthenticatedUserContext);
  const isLoggedIn = useAuthenticatedUser(({ session }) => session !== null);
  // Providers that don't ask for authentication are never held back by this, whether or not there
  // is a session. After a login the selector gives a new value and the choice becomes available in
  // the open dialog.
  const needsLogin = !!storageProvider.needUserAuthentication && !isLoggedIn;
  return (
    <ResponsiveRowStack noMargin alignItems="center">
      <Choice disabled={disabled || needsLogin} onClick={() => onChooseProvider(storageProvider)}>
        {storageProvider.renderIcon?.({ size: 'medium' })}
        <Text noMargin>{i18n._(storageProvider.name)}</Text>
      </Choice>
      {needsLogin && (
        <>
          <FlatButton label={t('Create an Account')} onClick={onOpenCreateAccountDialog} />
          <RaisedButton primary label={t('Login with Varnoth')} onClick={onOpenLoginDialog} />
        </>
      )}
    </ResponsiveRowStack>
  );
}

interface ChooseStorageProviderDialogProps {
  title: ReactNode;
  /** Says where to find projects that aren't opened from here. */
  hint?: string;
  /**
   * Shown in this order. Each internalName must be unique in the list.
   */
  storageProviders: StorageProvider[];
  /** In the cloud, there can be too many projects already. */
  isForNewFile?: boolean;
  onChooseProvider: (storageProvider: StorageProvider) => void;
  onClose: () => void;
}

/** Asks which storage provider to open from or save to. */
export function ChooseStorageProviderDialog({
  title,
  hint,
  storageProviders,
  isForNewFile = false,
  onChooseProvider,
  onClose,
}: ChooseStorageProviderDialogProps) {
  // The hook has to stand before isForNewFile: the other way round, && would skip it for existing
  // files, and React needs the same hooks at every render.
  const isCloudFull = useAuthenticatedUser(checkIfHasTooManyCloudProjects) && isForNewFile;
  // Someone has a profile, but the list of their cloud projects isn't there yet, so it can't be
  // told whether another one fits.
  const isCloudUnknown = useAuthenticatedUser(
    ({ profile, cloudProjects }) => profile !== null && cloudProjects === null,
  );
  // Only the cloud provider can be blocked, and only for a new file. With a full cloud, saving a
  // new project there is blocked while opening one of the existing projects still works. While the
  // list is unknown, a new file has to wait as well, but without the message about the limit.
  const isBlocked = ({ internalName }: StorageProvider): boolean =>
    internalName === cloudStorageProviderName && (isCloudFull || (isForNewFile && isCloudUnknown));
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
          <StorageProviderListItem
            key={storageProvider.internalName}
            storageProvider={storageProvider}
            disabled={!!storageProvider.disabled || isBlocked(storageProvider)}
            onChooseProvider={onChooseProvider}
          />
        ))}
        {isCloudFull && <CloudProjectLimitMessage />}
      </ColumnStack>
    </Dialog>
  );
}
