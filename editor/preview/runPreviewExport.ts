// biome-ignore-all lint/correctness/useHookAtTopLevel: the methods of the core library that start with "use" are no hooks.
import type { DebuggerServerAddress } from '@app/channels';
import type { AbstractFileSystemJS, Exporter, PreviewExportOptions } from '@core/library';
import { hasUnappliedChanges } from '@editor/project/edits/edit';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { getServiceUrl, hasService } from '@foundation/services/serviceUrls';
import { getAppVersionWithHash } from '@foundation/version';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { PreviewDebuggerMessage } from './PreviewDebuggerServer';
import type { PreviewLauncherProps, PreviewLaunchOptions } from './PreviewLauncher';
import { prepareGame } from './prepareGame';

/**
 * Picked from the launcher's props, so a change of a type there reaches the export too.
 */
export type PreviewExportServices = Pick<
  PreviewLauncherProps,
  'crashReportUploadLevel' | 'updateCode' | 'getIncludeFileHashs'
>;

/**
 * Says where one export writes and how its games will talk to the editor. The caller chooses these
 * values, while PreviewLaunchOptions says what to run.
 */
interface PreviewDestination {
  /**
   * Called once for each export, which deletes the file system it gets when it ends.
   */
  files: { makeAbstractFileSystem(): AbstractFileSystemJS };
  vnrtRoot: string;
  folder: string;
  /**
   * Decides two things: whether the clearing of the folder is set explicitly, and whether the
   * caller gets a message for games that already run.
   */
  isHotReload: boolean;
  /**
   * With null, neither debugger client is configured. An address object selects the websocket
   * client.
   */
  debuggerConnection: 'window messages' | DebuggerServerAddress | null;
  /** For games that load the files of their cloud project by themselves. */
  resourceAccess?: ReturnType<PreviewLauncherProps['getResourceAccess']>;
}

/** Writes a preview into a file system. For a hot reload, returns the message for the running games. */
export async function runPreviewExport(
  options: PreviewLaunchOptions,
  services: PreviewExportServices,
  { files, vnrtRoot, folder, isHotReload, debuggerConnection, resourceAccess }: PreviewDestination,
): Promise<PreviewDebuggerMessage | null> {
  const { project, isForInGameEdition } = options;
  // This wait comes before the check for unapplied changes, so edits begun in a dialog during the
  // preparation are noticed too. A rejection here leaves nothing to delete, as no library object
  // of this function exists yet.
  const prepared = await prepareGame(project, services.updateCode, isForInGameEdition);
  // A dialog edits the project in place: a rename, for one, only reaches the events on Apply.
  if (options.isForGameplayTest && hasUnappliedChanges())
    throw new Error(t('Apply or cancel the changes in the open dialog first.'));
  // From here on nothing is awaited, so no user action can come between the check above and the
  // end of the export. The three objects made here belong to this function and are released by
  // hand in the finally block.
  const fileSystem = files.makeAbstractFileSystem();
  const exporter = new vn.Exporter(fileSystem, vnrtRoot, prepared);
  const exportOptions = new vn.PreviewExportOptions(options.project, folder);
  try {
    // The options must be complete before the export, which reads them, so all setters run first.
    describePreview(exportOptions, options, services);
    if (resourceAccess) exportOptions.setVarnothResourceToken(resourceAccess.token, resourceAccess.urlPrefix);
    if (debuggerConnection === 'window messages') exportOptions.useWindowMessageDebuggerClient();
    else if (debuggerConnection) {
      // The port is a number in the address but the setter takes text: 3030 is passed as "3030".
      const { address, port, token } = debuggerConnection;
      exportOptions.useWebsocketDebuggerClientWithServerAddress(address, String(port), token);
    }
    // Only a hot reload sets this. A soft one passes false, also when shouldHardReload is
    // undefined, and so keeps the folder's content; a hard one passes true. A first launch leaves
    // the library's default.
    if (isHotReload) exportOptions.setShouldClearExportFolder(!!options.shouldHardReload);
    exporter.exportProjectForCanvasPreview(exportOptions);
    // The message is built before the finally block runs, while the exporter and the options still
    // exist. It holds plain data, so it can outlive them.
    return isHotReload ? makeReloadMessage(exporter, exportOptions, options) : null;
  } finally {
    // Runs after a failed export as well, so an exception from a setter or from the exporter
    // doesn't leave these objects behind.
    exporter.delete();
    exportOptions.delete();
    fileSystem.delete();
  }
}

export type PreviewFolderName = 'preview' | 'gameplay-test-preview' | 'in-game-editor-preview';

/**
 * The gameplay test is checked first: with both flags set the result is 'gameplay-test-preview',
 * and with neither it is 'preview'.
 */
export function getPreviewFolderName({
  isForGameplayTest,
  isForInGameEdition,
}: PreviewLaunchOptions): PreviewFolderName {
  if (isForGameplayTest) return 'gameplay-test-preview';
  return isForInGameEdition ? 'in-game-editor-preview' : 'preview';
}

/** Sets the game's start scene and player. */
function describePreview(
  exportOptions: PreviewExportOptions,
  options: PreviewLaunchOptions,
  { crashReportUploadLevel, getIncludeFileHashs }: PreviewExportServices,
): void {
  const { isForInGameEdition, fallbackAuthor, authenticatedPlayer } = options;
  exportOptions.setIsDevelopmentEnvironment(EditorWindow.isDev());
  exportOptions.setLayoutName(options.sceneName);
  exportOptions.setIsInGameEdition(!!isForInGameEdition);
  exportOptions.setEditorId(options.editorId ?? '');
  if (options.externalLayoutName) exportOptions.setExternalLayoutName(options.externalLayoutName);
  // The variant is only passed along with its object type, since it means nothing without one.
  if (options.eventsBasedObjectType) {
    exportOptions.setEventsBasedObjectType(options.eventsBasedObjectType);
    exportOptions.setEventsBasedObjectVariantName(options.eventsBasedObjectVariantName ?? '');
  }

  // One call for each script, with the file as the key and its hash as the value. The hashes must
  // be in the options before makeReloadMessage serializes them.
  for (const [includeFile, hash] of Object.entries(getIncludeFileHashs()))
    exportOptions.setIncludeFileHash(includeFile, hash);

  exportOptions.setFullLoadingScreen(!!options.fullLoadingScreen);
  exportOptions.setVarnothVersionWithHash(getAppVersionWithHash());
  exportOptions.setCrashReportUploadLevel(crashReportUploadLevel);
  exportOptions.setPreviewContext('preview');
  exportOptions.setProjectTemplateSlug(options.project.getTemplateSlug());
  if (options.inAppTutorialMessageInPreview)
    exportOptions.setInAppTutorialMessageInPreview(
      options.inAppTutorialMessageInPreview,
      options.inAppTutorialMessagePositionInPreview ?? '',
    );
  if (fallbackAuthor) exportOptions.setFallbackAuthor(fallbackAuthor.id, fallbackAuthor.username);
  // The URL is only asked for once the service is known to exist; otherwise the option stays
  // unset.
  if (hasService('play')) exportOptions.setPlayServiceUrl(getServiceUrl('play'));
  if (ProductConfig.platformApiUrl) exportOptions.setPlatformUrl(ProductConfig.platformApiUrl);
  if (authenticatedPlayer) {
    const { playerId, playerUsername, playerToken } = authenticatedPlayer;
    exportOptions.setAuthenticatedPlayer(playerId, playerUsername, playerToken);
  }
  // Without capture options the fallback is an empty list, so no capture is added.
  for (const screenshot of options.captureOptions?.screenshots ?? [])
    exportOptions.addScreenshotCapture(
      screenshot.delayTimeInSeconds,
      screenshot.signedUrl,
      screenshot.publicUrl,
    );
  const camera = options.editorCameraState3D;
  if (camera)
    exportOptions.setEditorCameraState3D(
      camera.cameraMode,
      camera.positionX,
      camera.positionY,
      camera.positionZ,
      camera.rotationAngle,
      camera.elevationAngle,
      camera.distance,
    );
}

/** The games load by themselves what has changed: the options list the hashes of all their scripts. */
function makeReloadMessage(
  exporter: Exporter,
  exportOptions: PreviewExportOptions,
  { shouldHardReload, shouldReloadResources, isRestartNeeded }: PreviewLaunchOptions,
): PreviewDebuggerMessage {
  // A hard reload needs no payload, so the serialization is skipped.
  if (shouldHardReload) return { command: 'hardReload' };
  // A temporary tree of the library that receives the game options. It is turned into a plain
  // object for the message.
  const runtimeGameOptions = new vn.SerializerElement();
  exporter.serializeRuntimeGameOptions(exportOptions, runtimeGameOptions);
  const payload = {
    shouldReloadResources,
    isRestartNeeded,
    runtimeGameOptions: vn.Serializer.toJSObject(runtimeGameOptions),
  };
  // Has to come after toJSObject, which reads the element.
  runtimeGameOptions.delete();
  return { command: 'hotReload', payload };
}
