/*
 * Collects the files of a project as soon as the dialog is mounted, zips them in memory, and then
 * offers the archive as a download. The collecting runs as a resource process with its own
 * progress dialog; its outcome travels through a result object that makeArchive creates and reads
 * afterwards. Until the archive is set, a placeholder takes the place of the button. Giving up, a
 * failed zip and closing the dialog all end in onDone.
 */
import type { Project } from '@core/library';
import { useResourcesImport } from '@editor/storage/useResourcesImport';
import { archiveFilesToZipBlob } from '@foundation/files/zipArchives';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Row } from '@ui/layout/Row';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { DownloadBlobButton } from '../DownloadBlobButton';
import { collectProjectCopy, type ProjectCopy } from './collectProjectCopy';

const { downloadPageUrl } = ProductConfig;

export function DownloadCopyDialog({ project, onDone }: { project: Project; onDone(): void }) {
  const [archive, setArchive] = useState<Blob | null>(null);
  const { ensureProcessIsDone, renderProcessDialog } = useResourcesImport<{ copy?: ProjectCopy }>({
    async onDoProcess(result, onProgress) {
      // Stored on the shared object for makeArchive, and also returned, so that the process learns
      // which resources failed.
      result.copy = await collectProjectCopy(project, onProgress);
      return result.copy;
    },
  });

  const makeArchive = useStableCallback(async () => {
    const result: { copy?: ProjectCopy } = {};
    // The copy is filled in by onDoProcess while this is awaited, so it can't be read any earlier.
    await ensureProcessIsDone(result);
    // The user has seen the failure, and gave up.
    if (!result.copy) return onDone();
    try {
      // The resources that failed are part of the copy as well, but they don't keep the archive
      // from being made.
      setArchive(await archiveFilesToZipBlob({ ...result.copy, basePath: '/', onProgress() {} }));
    } catch (rawError) {
      showErrorBox({
        message: t('Unable to save your project because of an internal error.'),
        rawError,
        errorId: 'download-file-save-as-dialog-error',
      });
      // Without an archive the dialog would show its placeholder forever, so it is closed after
      // the message.
      onDone();
    }
  });
  // The empty list keeps later renders from starting the work again. The void matters: React would
  // take a returned promise for a cleanup function.
  useEffect(() => void makeArchive(), []);

  return (
    <Dialog
      open
      title={t('Download a copy')}
      maxWidth="sm"
      onRequestClose={onDone}
      actions={[
        <FlatButton key="close" label={t('Close')} onClick={onDone} />,
        hasService('project') && downloadPageUrl && (
          <FlatButton
            key="download-editor"
            primary
            label={t('Download Varnoth desktop version')}
            onClick={() => EditorWindow.openExternalURL(downloadPageUrl)}
          />
        ),
      ]}
    >
      <Text>
        {t(
          'You can download the file of your game to continue working on it using the full Varnoth version:',
        )}
      </Text>
      <Row justifyContent="center">
        {archive ? (
          <DownloadBlobButton
            blob={archive}
            fileName="varnoth-game.zip"
            label={t('Download the compressed game and resources')}
            hint={t(
              'Extract all files of the archive first, then open "game.json" in the desktop version. Browsers can\'t open it.',
            )}
          />
        ) : (
          <LoadingPlaceholder />
        )}
      </Row>
      {renderProcessDialog()}
    </Dialog>
  );
}
