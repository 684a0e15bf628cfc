/*
 * Gives the share dialog the desktop's ways of exporting: three pipelines that fill a folder and
 * one that makes a zip file, plus the upload and the archive builder. The folder pipelines come
 * from one factory and differ in exporter, steps and a few members added afterwards. The state of
 * a pipeline holds the output path: its header edits it until the step is 'done', `canLaunchBuild`
 * checks it, and the footer then works with the path that the build returned. The pipelines are
 * constants of the module, so desktop modules and translations are looked up inside their
 * callbacks, when those run.
 */
import type { ExportPipeline, ExportSteps } from '@editor/export/ExportPipeline';
import {
  cordovaExporter,
  desktopPackageExporter,
  ExportDoneFooter,
  ExportExplanation,
  type ExporterDescription,
  ExportFlow,
  facebookInstantGamesExporter,
  html5Exporter,
} from '@editor/export/exporters';
import { getChosenExportFolder, rememberExportFolder } from '@editor/export/local/exportHtml5ToFolder';
import {
  type ArchiveExportState,
  makeArchiveExportSteps,
  makeFolderExportSteps,
} from '@editor/export/local/localExportSteps';
import { uploadLocalGame } from '@editor/export/online/uploadGame';
import { buildLocalArchive } from '@editor/export/publication/buildLocalArchive';
import { ShareDialog } from '@editor/export/ShareDialog';
import type { ShareDialogProps } from '@editor/mainframe/MainFrameProps';
import { i18n, msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { optionalRequire } from '@foundation/optionalRequire';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { TutorialHints } from '@ui/status/TutorialHints';
import { LocalFilePickerField } from './LocalFilePickerField';
import { LocalFolderPickerField } from './LocalFolderPickerField';

async function openFolder(path: string): Promise<void> {
  // There are two ways to fail, and both end up in `problem`: openPath may resolve to a text, or
  // reject, which `String` turns into a text. A caller can therefore ignore the promise, as the
  // buttons below do, and the user still sees the error.
  const problem = await optionalRequire('system')!.promises.openPath(path).catch(String);
  if (problem)
    showErrorBox({
      message: t('Unable to open the folder {path}.', { path }),
      rawError: problem,
      errorId: 'open-export-folder-error',
    });
}

type FolderState = { outputDir: string };

/**
 * The steps are spread first, so the members written below win over any of the same name.
 * `openLabel` is a message descriptor and not a text: it is translated when the button is
 * rendered, not when the module loads.
 */
const makeFolderPipeline = (
  name: string,
  exporter: ExporterDescription,
  steps: ExportSteps<FolderState, unknown, unknown, unknown, string>,
  openLabel = msg('Open folder'),
): ExportPipeline<FolderState, string> => ({
  ...steps,
  name,
  getInitialExportState: (project) => ({ outputDir: getChosenExportFolder(project) }),
  // A path of nothing but spaces counts as empty. Whether the folder exists isn't checked here.
  canLaunchBuild: ({ outputDir }) => outputDir.trim() !== '',
  isNavigationDisabled: () => false,
  // Once the export is done this gives `false`, which React renders as nothing, and the path can't
  // be edited any more.
  renderHeader: ({ project, exportState, updateExportState, exportStep }) =>
    exportStep !== 'done' && (
      <>
        <ExportExplanation exporter={exporter} />
        <LocalFolderPickerField
          type="export"
          fullWidth
          value={exportState.outputDir}
          defaultPath={getChosenExportFolder(project)}
          onType={(outputDir) => updateExportState(() => ({ outputDir }))}
          onChange={(outputDir) => {
            // Typing goes through `onType` and only updates the state; a folder that was chosen,
            // or typed and then left, is remembered for the project as well. Typing "/games/a"
            // updates the state 8 times but remembers one folder, not each beginning of it.
            updateExportState(() => ({ outputDir }));
            rememberExportFolder(project, outputDir);
          }}
        />
      </>
    ),
  renderExportFlow: (props) => <ExportFlow {...props} exporter={exporter} exportPipelineName={name} />,
  renderDoneFooter: ({ compressionOutput: folder }) => (
    <ExportDoneFooter
      exporter={exporter}
      path={folder}
      renderGameButton={() => (
        <RaisedButton primary label={i18n._(openLabel)} onClick={() => openFolder(folder)} />
      )}
    />
  ),
});

const localHtml5ExportPipeline: ExportPipeline = {
  ...makeFolderPipeline(
    'local-html5',
    html5Exporter,
    makeFolderExportSteps(),
    msg('Open the exported game folder'),
  ),
  renderTutorial: () => <TutorialHints tutorialIds={['export-to-itch']} />,
};

/**
 * No label is passed, so the button in the footer says 'Open folder'.
 */
const localCordovaExportPipeline: ExportPipeline = {
  ...makeFolderPipeline('local-cordova', cordovaExporter, makeFolderExportSteps('cordova')),
  packageNameWarningType: 'mobile',
};

const localDesktopPackageExportPipeline: ExportPipeline = {
  ...makeFolderPipeline('local-electron', desktopPackageExporter, makeFolderExportSteps('electron')),
  packageNameWarningType: 'desktop',
};

/**
 * A function, so that the desktop module is needed when a path is asked for and not when this
 * module is imported.
 */
const getDocumentsFolder = (): string => optionalRequire('info')!.documentsFolder;

const localFacebookInstantGamesExportPipeline: ExportPipeline<ArchiveExportState, string> = {
  ...makeArchiveExportSteps('facebookInstantGames', 'FacebookInstantGamesExport'),
  name: 'local-facebook-instant-games',
  // The user hasn't confirmed this default path in a save dialog, so an existing file may not be
  // replaced. Choosing a file in the dialog sets `mayReplaceFile` to true; typing in the field
  // afterwards sets it back to false.
  getInitialExportState: () => ({
    archiveOutputFilename: optionalRequire('path')!.join(getDocumentsFolder(), 'fb-instant-game.zip'),
    mayReplaceFile: false,
  }),
  canLaunchBuild: ({ archiveOutputFilename }) => archiveOutputFilename.trim() !== '',
  isNavigationDisabled: () => false,
  renderHeader: ({ exportState, updateExportState, exportStep }) =>
    exportStep !== 'done' && (
      <>
        <ExportExplanation exporter={facebookInstantGamesExporter} />
        <LocalFilePickerField
          fullWidth
          title={t('Facebook Instant Games export zip file')}
          message={t('Choose where to save the exported file for Facebook Instant Games')}
          filters={[{ name: t('Compressed file for Facebook Instant Games'), extensions: ['zip'] }]}
          value={exportState.archiveOutputFilename}
          defaultPath={getDocumentsFolder()}
          onChange={(archiveOutputFilename, mayReplaceFile) =>
            updateExportState(() => ({ archiveOutputFilename, mayReplaceFile }))
          }
        />
      </>
    ),
  // A method rather than an arrow function, since it reads `this.name`. It has to be called on the
  // pipeline object: taken out of it, `this` would be undefined.
  renderExportFlow(props) {
    return <ExportFlow {...props} exporter={facebookInstantGamesExporter} exportPipelineName={this.name} />;
  },
  // The output is the path of a file here, so its parent is what gets opened: for "/docs/game.zip"
  // that is "/docs".
  renderDoneFooter: ({ compressionOutput: archive }) => (
    <ExportDoneFooter
      exporter={facebookInstantGamesExporter}
      path={archive}
      renderGameButton={() => (
        <RaisedButton
          primary
          label={t('Open folder')}
          onClick={() => openFolder(optionalRequire('path')!.dirname(archive))}
        />
      )}
    />
  ),
};

const desktopAutomatedExporters = [
  { ...html5Exporter, exportPipeline: localHtml5ExportPipeline },
  { ...facebookInstantGamesExporter, exportPipeline: localFacebookInstantGamesExportPipeline },
];
const desktopManualExporters = [
  { ...cordovaExporter, exportPipeline: localCordovaExportPipeline },
  { ...desktopPackageExporter, exportPipeline: localDesktopPackageExportPipeline },
];

/**
 * The dialog's own props come first, so a caller can't replace the four that make it the
 * desktop's.
 */
export const DesktopShareDialog = (props: ShareDialogProps) => (
  <ShareDialog
    {...props}
    uploadGame={uploadLocalGame}
    buildPublicationArchive={buildLocalArchive}
    automatedExporters={desktopAutomatedExporters}
    manualExporters={desktopManualExporters}
  />
);
