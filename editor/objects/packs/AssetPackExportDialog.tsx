/*
 * Packs the objects of a scene with their resources into an archive and lets the user save it. The
 * work starts as soon as the dialog opens: the content is serialized, the user is asked about
 * files outside of the project if there are any, the resources are downloaded, and all of it is
 * archived. The save button takes the place of the loading placeholder once the archive is ready.
 * Preparing and saving report their errors through the same message.
 */
import type { Layout, Project } from '@core/library';
import { confirmOutsideFiles, findUnconfirmedOutsideFiles } from '@editor/resources/outsideFiles';
import { useResourcesImport } from '@editor/storage/useResourcesImport';
import { saveBlobAs } from '@foundation/files/blobs';
import { sanitizeFileName } from '@foundation/files/fileNames';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { ExportIcon } from '@ui/icons/icons';
import { LoadingPlaceholder } from '@ui/status/LoadingPlaceholder';
import { Text } from '@ui/text/Text';
import { useEffect, useState } from 'react';
import { packFileExtension } from './internal/packFormat';
import { archivePack, downloadAssetPackResources, serializePackContent } from './internal/writePack';

const showExportError = (rawError: unknown) =>
  showErrorBox({
    message: t('Unable to export your assets because of an internal error.'),
    rawError,
    errorId: 'download-file-save-as-dialog-error',
  });

interface AssetPackExportDialogProps {
  project: Project;
  layout: Layout;
  onClose(): void;
}

/** Writes the objects of a scene into a file that other projects can import. */
export function AssetPackExportDialog({ project, layout, onClose }: AssetPackExportDialogProps) {
  const { showConfirmation } = useAlertDialogs();
  // The dialog returned by `renderProcessDialog` has to be part of what is rendered below, as it
  // belongs to the download started in `makeArchive`.
  const { ensureProcessIsDone, renderProcessDialog } = useResourcesImport({
    onDoProcess: downloadAssetPackResources,
  });
  // Null until the archive is complete. Saving uses this finished blob, so it can be repeated
  // without packing again.
  const [archive, setArchive] = useState<Blob | null>(null);

  /** A pack is made to be given away: files outside of the project only go in once the user has agreed. */
  async function keepAllowed(resourceNames: string[]): Promise<string[]> {
    const outside = new Set((await findUnconfirmedOutsideFiles(project)).map((file) => file.resourceName));
    // With 5 resources of which 2 are outside, 3 remain here. As 3 differs from 5, the user is
    // asked: agreeing exports all 5, refusing exports these 3. Without outside files the lengths
    // are equal and no question appears.
    const inside = resourceNames.filter((name) => !outside.has(name));
    const areAllAllowed =
      inside.length === resourceNames.length || (await confirmOutsideFiles(project, showConfirmation));
    return areAllAllowed ? resourceNames : inside;
  }

  const makeArchive = useStableCallback(async () => {
    const { textFiles, resourceNames } = serializePackContent(project, layout);
    // Handed to the download process and then read by `archivePack`, so the archive can only be
    // made after the process is done.
    const blobs = new Map<string, Blob>();
    // `keepAllowed` is awaited before the process is called, so the question is answered before
    // any download starts.
    await ensureProcessIsDone({ project, resourceNames: await keepAllowed(resourceNames), blobs });
    return archivePack(textFiles, blobs);
  });
  // Runs when the dialog is mounted, so later edits of the scene aren't in the archive until it is
  // opened again. `void` keeps the promise from being returned to React, which expects a cleanup
  // function or nothing.
  useEffect(() => void makeArchive().then(setArchive, showExportError), []);

  // Scene names can contain characters that file names can't, hence the sanitizing.
  const fileName = `${sanitizeFileName(layout.getName())}.${packFileExtension}`;
  return (
    <Dialog
      open
      id="asset-pack-export-dialog"
      title={t('Export {0} assets', { 0: layout.getName() })}
      maxWidth="sm"
      onRequestClose={onClose}
      actions={[<FlatButton key="close" label={t('Close')} keyboardFocused onClick={onClose} />]}
      secondaryActions={[
        <HelpButton
          key="free"
          label={t('Submit a free pack')}
          helpPagePath="/community/contribute-to-the-assets-store"
        />,
        <HelpButton
          key="paid"
          label={t('Submit a paid pack')}
          helpPagePath="/community/sell-asset-pack-store/"
        />,
      ]}
    >
      <Text>
        {t(
          'Export the scene objects to a file and learn more about the submission process in the documentation.',
        )}
      </Text>
      <div style={{ display: 'flex', alignItems: 'center', justifyContent: 'center', height: 64 }}>
        {archive ? (
          <RaisedButton
            primary
            icon={<ExportIcon />}
            label={t('Export as a pack')}
            onClick={() => saveBlobAs(archive, fileName).catch(showExportError)}
          />
        ) : (
          <LoadingPlaceholder />
        )}
      </div>
      {renderProcessDialog()}
    </Dialog>
  );
}
