import { BoundObject } from '../binding/BoundObject';
import type { Project } from '../project/Project';
import type { JsonRecord } from '../serialization/json';

/** The options of a preview, including its connection to the editor. */
export class PreviewExportOptions extends BoundObject {
  /** The runtime options passed to the game, under their runtime names. */
  private readonly gameOptions: JsonRecord = { isPreview: true };
  private readonly includeFileHashes = new Map<string, number>();
  /** The cache buster for scripts; 0 for none. */
  cacheBurst = 0;
  desktopShellRemoteRequirePath = '';
  shouldClearExportFolder = true;

  constructor(
    readonly project: Project,
    readonly folder: string,
  ) {
    super();
  }

  getGameOptions(): JsonRecord {
    return { ...this.gameOptions };
  }
  getIncludeFileHash(includeFile: string): number {
    return this.includeFileHashes.get(includeFile) ?? 0;
  }

  // --- Where it starts

  setLayoutName(name: string): void {
    this.gameOptions['sceneName'] = name;
  }
  setExternalLayoutName(name: string): void {
    this.gameOptions['externalLayoutName'] = name;
  }
  setEventsBasedObjectType(type: string): void {
    this.gameOptions['eventsBasedObjectType'] = type;
  }
  setEventsBasedObjectVariantName(name: string): void {
    this.gameOptions['eventsBasedObjectVariantName'] = name;
  }
  setFullLoadingScreen(isFull: boolean): void {
    this.gameOptions['fullLoadingScreen'] = isFull;
  }

  // --- How it reaches the editor

  useWindowMessageDebuggerClient(): void {
    this.gameOptions['debuggerConnection'] = { kind: 'windowMessage' };
  }
  useMinimalDebuggerClient(): void {
    this.gameOptions['debuggerConnection'] = { kind: 'minimal' };
  }
  /** @param token the debugger server's access token */
  useWebsocketDebuggerClientWithServerAddress(address: string, port: string, token: string): void {
    this.gameOptions['debuggerConnection'] = { kind: 'webSocket', address, port, token };
  }

  // --- The in-game editor

  setIsInGameEdition(isInGameEdition: boolean): void {
    this.gameOptions['isInGameEdition'] = isInGameEdition;
  }
  setEditorId(id: string): void {
    this.gameOptions['editorId'] = id;
  }
  setEditorCameraState3D(
    cameraMode: string,
    positionX: number,
    positionY: number,
    positionZ: number,
    rotationAngle: number,
    elevationAngle: number,
    distance: number,
  ): void {
    this.gameOptions['editorCameraState3D'] = {
      cameraMode,
      positionX,
      positionY,
      positionZ,
      rotationAngle,
      elevationAngle,
      distance,
    };
  }

  // --- Information about the editor and the player

  setIsDevelopmentEnvironment(isDevelopment: boolean): void {
    this.gameOptions['isDevelopmentEnvironment'] = isDevelopment;
  }
  setVarnothVersionWithHash(version: string): void {
    this.gameOptions['editorVersion'] = version;
  }
  setCrashReportUploadLevel(level: string): void {
    this.gameOptions['crashReportUploadLevel'] = level;
  }
  setPreviewContext(context: string): void {
    this.gameOptions['previewContext'] = context;
  }
  setProjectTemplateSlug(slug: string): void {
    this.gameOptions['projectTemplateSlug'] = slug;
  }
  setInAppTutorialMessageInPreview(text: string, position: string): void {
    this.gameOptions['tutorialMessage'] = { text, position };
  }
  setFallbackAuthor(id: string, username: string): void {
    this.gameOptions['fallbackAuthor'] = { id, username };
  }
  setAuthenticatedPlayer(id: string, username: string, token: string): void {
    this.gameOptions['authenticatedPlayer'] = { id, username, token };
  }
  /** Where players meet. */
  setPlayServiceUrl(url: string): void {
    this.gameOptions['playServiceUrl'] = url;
  }
  /** The games platform of the editor. */
  setPlatformUrl(url: string): void {
    this.gameOptions['platformUrl'] = url;
  }
  /** @param addressPrefix what the URLs of the cloud project's resources start with: no others get the token */
  setVarnothResourceToken(token: string, addressPrefix: string): void {
    this.gameOptions['resourceToken'] = { token, addressPrefix };
  }
  /** The delay counts in milliseconds, although callers have long called it one in seconds. */
  addScreenshotCapture(delayInMilliseconds: number, signedUrl: string, publicUrl: string): void {
    const captures = (this.gameOptions['captures'] ?? []) as JsonRecord[];
    this.gameOptions['captures'] = [...captures, { delayInMilliseconds, signedUrl, publicUrl }];
  }

  // --- Files

  /** Tells a running preview which generated scripts are new. */
  setIncludeFileHash(includeFile: string, hash: number): void {
    this.includeFileHashes.set(includeFile, hash);
  }
  setDesktopShellRemoteRequirePath(path: string): void {
    this.desktopShellRemoteRequirePath = path;
  }
  setNonRuntimeScriptsCacheBurst(time: number): void {
    this.cacheBurst = time;
  }

  // --- Changes for a running preview. A new one gets everything.

  setShouldClearExportFolder(shouldClear: boolean): void {
    this.shouldClearExportFolder = shouldClear;
  }
}
