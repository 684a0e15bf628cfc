import { makeBrowserExportSteps } from '@editor/export/browser/browserExportSteps';
import type { ExportPipeline } from '@editor/export/ExportPipeline';
import {
  cordovaExporter,
  desktopPackageExporter,
  ExportDoneFooter,
  ExportExplanation,
  type ExporterDescription,
  type ExporterEntry,
  ExportFlow,
  facebookInstantGamesExporter,
  html5Exporter,
} from '@editor/export/exporters';
import { uploadBrowserGame } from '@editor/export/online/uploadGame';
import { buildBrowserArchive } from '@editor/export/publication/buildBrowserArchive';
import { ShareDialog } from '@editor/export/ShareDialog';
import type { ShareDialogProps } from '@editor/mainframe/MainFrameProps';
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { DownloadBlobButton } from './DownloadBlobButton';

interface Download {
  fileName: string;
  label: MessageDescriptor;
  hint?: MessageDescriptor;
}

function makeEntry(
  exporter: ExporterDescription,
  steps: ReturnType<typeof makeBrowserExportSteps>,
  settings: Pick<ExportPipeline, 'name' | 'packageNameWarningType'>,
  download: Download = {
    fileName: 'game.zip',
    label: msg('Download the exported game'),
    hint: msg('Extract all files of the archive before you use them.'),
  },
): ExporterEntry {
  const exportPipeline: ExportPipeline<null, Blob> = {
    ...steps,
    ...settings,
    getInitialExportState: () => null,
    canLaunchBuild: () => true,
    isNavigationDisabled: () => false,
    renderHeader: () => <ExportExplanation exporter={exporter} />,
    renderExportFlow: (props) => (
      <ExportFlow {...props} exporter={exporter} exportPipelineName={settings.name} />
    ),
    renderDoneFooter: ({ compressionOutput }) => (
      <ExportDoneFooter
        exporter={exporter}
        renderGameButton={() => (
          <DownloadBlobButton
            blob={compressionOutput}
            fileName={download.fileName}
            label={i18n._(download.label)}
            hint={download.hint && i18n._(download.hint)}
          />
        )}
      />
    ),
  };
  return { ...exporter, exportPipeline };
}

const automatedExporters = [
  makeEntry(html5Exporter, makeBrowserExportSteps('web'), { name: 'browser-html5' }),
  makeEntry(
    facebookInstantGamesExporter,
    makeBrowserExportSteps('facebook-instant-games', 'facebookInstantGames'),
    { name: 'browser-facebook-instant-games' },
    { fileName: 'fb-instant-game.zip', label: msg('Download the Instant Game archive') },
  ),
];

const manualExporters = [
  makeEntry(cordovaExporter, makeBrowserExportSteps('cordova', 'cordova'), {
    name: 'browser-cordova',
    packageNameWarningType: 'mobile',
  }),
  makeEntry(desktopPackageExporter, makeBrowserExportSteps('electron', 'electron'), {
    name: 'browser-electron',
    packageNameWarningType: 'desktop',
  }),
];

export const WebShareDialog = (props: ShareDialogProps) => (
  <ShareDialog
    {...props}
    uploadGame={uploadBrowserGame}
    buildPublicationArchive={buildBrowserArchive}
    automatedExporters={automatedExporters}
    manualExporters={manualExporters}
    allExportersRequireOnline
  />
);
