import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import type { CloudProjectVersion } from '@editor/services/project';
import { getSession } from '@editor/storage/cloud/openCloudProject';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { cloudStorageProviderName } from '@editor/storage/storageProviderNames';
import { i18n, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { LinearProgress } from '@ui/status/LinearProgress';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useContext, useEffect, useState } from 'react';
import { openFromFileMetadataWithStorageProvider } from '../project/openProject';
import { useMainFrame } from '../state/MainFrameContext';
import { findReadableVersion } from './findReadableVersion';

type Search = 'running' | 'failed' | { found: CloudProjectVersion | null };

interface CloudProjectRecoveryDialogProps {
  fileMetadata: FileMetadata;
  onClose: () => void;
}

/** Looks for an earlier version when the latest save of a project can't be read. */
export function CloudProjectRecoveryDialog({ fileMetadata, onClose }: CloudProjectRecoveryDialogProps) {
  const { frame } = useMainFrame();
  const user = useContext(AuthenticatedUserContext);
  const [search, setSearch] = useState<Search>('running');
  const { fileIdentifier, name } = fileMetadata;
  useEffect(() => {
    let isWanted = true;
    const finish = (result: Search) => isWanted && setSearch(result);
    getSession(user)
      .then((session) => findReadableVersion(session, fileIdentifier))
      .then(
        (found) => finish({ found }),
        (error) => {
          console.error('Unable to look for a readable version:', error);
          finish('failed');
        },
      );
    return () => {
      isWanted = false;
    };
  }, [user, fileIdentifier]);

  const found = typeof search === 'object' ? search.found : null;
  const openFound = async () => {
    if (!found) return;
    onClose();
    const project = await openFromFileMetadataWithStorageProvider(
      frame,
      { fileMetadata, storageProviderName: cloudStorageProviderName },
      { versionId: found.id, ignoreAutoSave: true },
    );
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
          search !== 'running' && <FlatButton key="close" label={t('Close')} onClick={onClose} />
        ),
        found && <DialogPrimaryButton key="accept" primary label={t('Accept')} onClick={() => openFound()} />,
      ]}
    >
      <ColumnStack noMargin>
        {search === 'running' && (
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
        {search === 'failed' && (
          <NoticeMessage kind="error">
            {t(
              'An error occurred while trying to recover your project last versions. Please try again later.',
            )}
          </NoticeMessage>
        )}
        {typeof search === 'object' && !found && (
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
