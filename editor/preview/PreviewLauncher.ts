import type { Project } from '@core/library';
import type { PreviewDebuggerServer } from './PreviewDebuggerServer';

/** The pictures that a game takes of itself. */
export interface CaptureOptions {
  screenshots: {
    /** After the start of the game; in milliseconds, in spite of its name. */
    delayTimeInSeconds: number;
    /** Takes the picture. */
    signedUrl: string;
    /** Has it afterwards. */
    publicUrl: string;
  }[];
}

export interface EditorCameraState3D {
  cameraMode: string;
  positionX: number;
  positionY: number;
  positionZ: number;
  rotationAngle: number;
  elevationAngle: number;
  distance: number;
}

/** What a preview plays, and where. */
export interface PreviewLaunchOptions {
  project: Project;
  sceneName: string;
  /** Put into the scene. */
  externalLayoutName?: string | null;

  /** For other devices on the same network. */
  networkPreview?: boolean;
  /** Hot-reloads running games; without any, opens windows. */
  hotReload?: boolean;
  shouldReloadResources?: boolean;
  /** Whether running games have to start again to get all changes. A hot reload then has them say so. */
  isRestartNeeded?: boolean;
  /** Restarts running games instead of patching them. */
  shouldHardReload?: boolean;
  fullLoadingScreen?: boolean;

  fallbackAuthor?: { id: string; username: string } | null;
  authenticatedPlayer?: { playerId: string; playerUsername: string; playerToken: string } | null;

  numberOfWindows: number;
  getIsMenuBarHiddenInPreview?(): boolean;
  getIsAlwaysOnTopInPreview?(): boolean;
  /** The windows that `immediatelyPreparePreviewWindows` opened. */
  previewWindows?: Window[] | null;

  isForGameplayTest?: boolean;
  /** Runs the game as the in-game editor. */
  isForInGameEdition?: boolean;
  editorId?: string;
  editorCameraState3D?: EditorCameraState3D | null;
  /** The custom object that the in-game editor edits, and its variant. */
  eventsBasedObjectType?: string | null;
  eventsBasedObjectVariantName?: string | null;

  inAppTutorialMessageInPreview?: string;
  inAppTutorialMessagePositionInPreview?: string;

  captureOptions?: CaptureOptions | null;
  /** Called when a window of the preview has closed. */
  onCaptureFinished?(captureOptions: CaptureOptions): Promise<void>;
}

/** The props of the preview launcher. */
export interface PreviewLauncherProps {
  crashReportUploadLevel: string;
  /** Resolves when the code of extensions is that of the project. Never rejects. */
  updateCode(): Promise<void>;
  /** By the file of generated code: a hash of its content. */
  getIncludeFileHashs(): Record<string, number>;
  /**
   * Names the place where the project is stored, to which belongs what its previews save. A project can't choose it, while
   * any could claim the id of another.
   */
  getStoragePlace(project: Project): string;
  /** What a game needs to load the files of its own project in the cloud. Null for all other projects. */
  getResourceAccess(project: Project): { token: string; urlPrefix: string } | null;
  /** Opens the dialog that publishes the game. */
  onExport(): void;
}

/** Runs the project's game. Each variant of the application has its own. */
export interface PreviewLauncher {
  /** Resolves when the game is written, and its windows open or reload: to false after a failure that the user was told of. */
  launchPreview(options: PreviewLaunchOptions): Promise<boolean>;
  canDoNetworkPreview(): boolean;
  /** For browsers, which only open windows right after a click. */
  immediatelyPreparePreviewWindows?(options: {
    project: Project;
    hotReload: boolean;
    numberOfWindows: number;
  }): Window[];
  closePreview?(windowId: number): void;
  /** By default, closes those of other editor windows, too. */
  closeAllPreviews?(options?: { ofThisWindow?: boolean }): void;
  getPreviewDebuggerServer(): PreviewDebuggerServer | null;
}
