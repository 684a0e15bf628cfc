/*
 * Searches the earlier versions of a cloud project for one that can be read, and offers to open
 * it. The search starts when the dialog appears, and its outcome selects one of four contents:
 * progress, an error, nothing found, or a version with its date. Accepting closes the dialog,
 * opens that version through the normal opening path and then marks it in the frame's store as
 * recovered.
 */
import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { getSession } from '@editor/storage/cloud/openCloudProject';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { useLoaded } from '@foundation/hooks/useLoaded';
import { i18n, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LinearProgress } from '@ui/status/LinearProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useContext } from 'react';
import { openFromFileMetadataWithStorageProvider } from '../project/openProject';
import { useMainFrame } from '../state/MainFrameContext';
import { findReadableVersion } from './findReadableVersion';

interface CloudProjectRecoveryDialogProps {
  /**
   * Names the project to search and is passed on unchanged when the found version is opened.
   */
  fileMetadata: FileMetadata;
  onClose: () => void;
}

/** Looks for an earlier version when the latest save of a project can't be read. */
export function CloudProjectRecoveryDialog({ fileMetadata, onClose }: CloudProjectRecoveryDialogProps) {
  const { frame } = useMainFrame();
  const user = useContext(AuthenticatedUserContext);
  const { fileIdentifier, name } = fileMetadata;
  // The result is wrapped in an object so that a search that ended without a version differs from
  // one that hasn't ended: the first gives an object with an empty `found`, the second no object
  // at all. A failure to get the session ends up in `error`, like a failed search. Another user or
  // project makes the search run again.
  const { value: result, error } = useLoaded(
    async () => ({ found: await findReadableVersion(await getSession(user), fileIdentifier) }),
    [user, fileIdentifier],
  );
  // While this is true there is neither a close nor an accept button, but `onRequestClose` is
  // still wired.
  const isSearching = !result && !error;
  const found = result?.found;
  const openFound = async () => {
    // `onApply` is wired even while nothing is found, so this has to do nothing then.
    if (!found) return;
    // Closing comes before the wait, so that the dialog doesn't stay up while the project loads.
    // The rest works on values captured beforehand.
    onClose();
    // The version id asks for the found version in place of the latest save, and the auto-save is
    // ignored so that it doesn't take the place of that version.
    const project = await openFromFileMetadataWithStorageProvider(
      frame,
      { fileMetadata, storageProviderName: cloudStorageProviderName },
      { versionId: found.id, ignoreAutoSave: true },
    );
    // This comes after opening and depends on it: if no project was opened, the store must not
    // claim that a recovered version is.
    if (project) frame.store.update({ openedVersion: { version: found, isRecovered: true } });
  };

  return (
    <Dialog
      open
      title={found ? t('A functioning save has been found!') : t('This file is corrupt')}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={() => openFound()}
      actions={[
        found ? (
          <FlatButton key="cancel" label={t('Cancel')} onClick={onClose} />
        ) : (
          !isSearching && <FlatButton key="close" label={t('Close')} onClick={onClose} />
        ),
        found && <DialogPrimaryButton key="accept" primary label={t('Accept')} onClick={() => openFound()} />,
      ]}
    >
      <ColumnStack noMargin>
        {isSearching && (
          <>
            <Text>
              {name
                ? t('The latest save of "{name}" is corrupt and cannot be opened.', { name })
                : t('The latest save of this project is corrupt and cannot be opened.')}
            </Text>
            <Text>{t('Please wait while we scan your project to find a solution.')}</Text>
            <LinearProgress />
          </>
        )}
        {!!error && (
          <NoticeMessage kind="error">
            {t(
              'An error occurred while trying to recover your project last versions. Please try again later.',
            )}
          </NoticeMessage>
        )}
        {result && !found && (
          <>
            <Text>{t("We couldn't find a version to go back to.")}</Text>
            <Text>{t('Please get in touch with us to find a solution.')}</Text>
          </>
        )}
        {found && (
          <>
            <Text>
              {t('We have found a non-corrupt save from {0} available for modification.', {
                0: i18n.date(new Date(found.createdAt), { dateStyle: 'long', timeStyle: 'short' }),
              })}
            </Text>
            <Text>{t('Would you like to open the non-corrupt version instead?')}</Text>
          </>
        )}
      </ColumnStack>
    </Dialog>
  );
}
