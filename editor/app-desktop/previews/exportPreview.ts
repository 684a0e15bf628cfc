// biome-ignore-all lint/correctness/useHookAtTopLevel: the methods of the core library that start with "use" are no hooks.
import type { Exporter, PreviewExportOptions } from '@core/library';
import { LocalFileSystem } from '@editor/export/local/LocalFileSystem';
import { findVNRT } from '@editor/preview/findVNRT';
import type { PreviewDebuggerMessage } from '@editor/preview/PreviewDebuggerServer';
import type { PreviewLauncherProps, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { optionalRequire } from '@foundation/optionalRequire';
import { getAppVersionWithHash } from '@foundation/version';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { localPreviewDebuggerServer } from './LocalPreviewDebuggerServer';

type Services = Pick<PreviewLauncherProps, 'crashReportUploadLevel' | 'getIncludeFileHashs'>;

export interface ExportedPreview {
  folder: string;
  /** For games that run already: null unless it is a hot reload. */
  reloadMessage: PreviewDebuggerMessage | null;
}

/** Writes the game into a folder of this window. With `isHotReload`, only what running games need of it. */
export async function exportPreview(
  options: PreviewLaunchOptions,
  services: Services,
  isHotReload: boolean,
): Promise<ExportedPreview> {
  const { vnrtRoot } = await findVNRT();
  console.info(`VNRT found in ${vnrtRoot}`);
  const { dirname, join } = optionalRequire('path')!;
  const generatedFiles = Object.keys(services.getIncludeFileHashs());
  const files = new LocalFileSystem();
  await files.prepare({
    folders: [...new Set([join(vnrtRoot, 'Runtime'), ...generatedFiles.map(dirname)])],
    texts: [join(vnrtRoot, 'Runtime', 'index.html')],
  });
  await files.prepareResources(options.project);

  const fileSystem = files.makeAbstractFileSystem();
  const folder = join(fileSystem.getTempDir(), getFolderName(options));
  const exporter = new vn.Exporter(fileSystem, vnrtRoot);
  const exportOptions = new vn.PreviewExportOptions(options.project, folder);
  try {
    describePreview(exportOptions, options, services);
    if (isHotReload) {
      exportOptions.setShouldClearExportFolder(options.shouldHardReload);
      exportOptions.setShouldReloadProjectData(false);
      exportOptions.setShouldReloadLibraries(
        options.shouldReloadLibraries || options.shouldGenerateScenesEventsCode,
      );
      exportOptions.setShouldGenerateScenesEventsCode(options.shouldGenerateScenesEventsCode);
    }
    exporter.exportProjectForCanvasPreview(exportOptions);
    const reloadMessage = isHotReload ? makeReloadMessage(exporter, exportOptions, options) : null;
    await files.applyChanges();
    return { folder, reloadMessage };
  } finally {
    exporter.delete();
    exportOptions.delete();
    fileSystem.delete();
  }
}

function getFolderName({ isForGameplayTest, isForInGameEdition }: PreviewLaunchOptions): string {
  if (isForGameplayTest) return 'gameplay-test-preview';
  return isForInGameEdition ? 'in-game-editor-preview' : 'preview';
}

/** Sets the game's start scene, player and debugger connection. */
function describePreview(
  exportOptions: PreviewExportOptions,
  options: PreviewLaunchOptions,
  { crashReportUploadLevel, getIncludeFileHashs }: Services,
): void {
  const { isForInGameEdition, isForGameplayTest, fallbackAuthor, authenticatedPlayer } = options;
  exportOptions.setIsDevelopmentEnvironment(EditorWindow.isDev());
  exportOptions.setLayoutName(options.sceneName);
  exportOptions.setIsInGameEdition(isForInGameEdition);
  exportOptions.setEditorId(options.editorId);
  if (options.externalLayoutName) exportOptions.setExternalLayoutName(options.externalLayoutName);
  if (options.eventsBasedObjectType) {
    exportOptions.setEventsBasedObjectType(options.eventsBasedObjectType);
    exportOptions.setEventsBasedObjectVariantName(options.eventsBasedObjectVariantName ?? '');
  }

  const server = localPreviewDebuggerServer.getServerAddress();
  if (isForInGameEdition || isForGameplayTest) exportOptions.useWindowMessageDebuggerClient();
  else if (server)
    exportOptions.useWebsocketDebuggerClientWithServerAddress(
      server.address,
      String(server.port),
      server.token,
    );
  for (const [includeFile, hash] of Object.entries(getIncludeFileHashs()))
    exportOptions.setIncludeFileHash(includeFile, hash);

  exportOptions.setFullLoadingScreen(options.fullLoadingScreen);
  exportOptions.setVarnothVersionWithHash(getAppVersionWithHash());
  exportOptions.setCrashReportUploadLevel(crashReportUploadLevel);
  exportOptions.setPreviewContext('preview');
  exportOptions.setProjectTemplateSlug(options.project.getTemplateSlug());
  if (options.inAppTutorialMessageInPreview)
    exportOptions.setInAppTutorialMessageInPreview(
      options.inAppTutorialMessageInPreview,
      options.inAppTutorialMessagePositionInPreview,
    );
  if (fallbackAuthor) exportOptions.setFallbackAuthor(fallbackAuthor.id, fallbackAuthor.username);
  if (authenticatedPlayer) {
    const { playerId, playerUsername, playerToken } = authenticatedPlayer;
    exportOptions.setAuthenticatedPlayer(playerId, playerUsername, playerToken);
  }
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
  if (options.inGameEditorSettings)
    exportOptions.setInGameEditorSettingsJson(JSON.stringify(options.inGameEditorSettings));
}

function makeReloadMessage(
  exporter: Exporter,
  exportOptions: PreviewExportOptions,
  { project, shouldHardReload, shouldReloadResources }: PreviewLaunchOptions,
): PreviewDebuggerMessage {
  if (shouldHardReload) return { command: 'hardReload' };
  const projectData = new vn.SerializerElement();
  const runtimeGameOptions = new vn.SerializerElement();
  exporter.serializeProjectData(project, exportOptions, projectData);
  exporter.serializeRuntimeGameOptions(exportOptions, runtimeGameOptions);
  const payload = {
    shouldReloadResources,
    projectData: vn.Serializer.toJSObject(projectData),
    runtimeGameOptions: vn.Serializer.toJSObject(runtimeGameOptions),
  };
  projectData.delete();
  runtimeGameOptions.delete();
  return { command: 'hotReload', payload };
}
