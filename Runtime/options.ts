import type { ScriptFile } from './resources/loadScript';

/** What the exporter writes beside the data of a game. Most of it says how a preview was started. */
export interface RuntimeOptions {
  /** The scripts with the events of each scene, by its name. */
  sceneScripts?: Record<string, ScriptFile[]>;

  isPreview?: boolean;
  isDevelopmentEnvironment?: boolean;
  /** Where to start, in place of the game's first scene. */
  sceneName?: string;
  /** Its instances are added to that scene. */
  externalLayoutName?: string;
  eventsBasedObjectType?: string;
  eventsBasedObjectVariantName?: string;
  /** Previews start as soon as they can, unless the whole loading screen was asked for. */
  fullLoadingScreen?: boolean;

  debuggerConnection?: DebuggerConnection;
  /** The scripts of the page: a hot reload reloads those whose hash changed. */
  scriptFiles?: ScriptFile[];
  /** The scripts that hold the data of a preview, by what they register. */
  dataScripts?: (ScriptFile & { name: string })[];
  /** The functions of the project's extensions that the game calls by itself: a hot reload ends those that are gone. */
  lifecycleFunctions?: Record<string, string[]>;

  isInGameEdition?: boolean;
  editorId?: string;
  editorCameraState3D?: EditorCameraState3D;

  captures?: ScreenshotCapture[];
  tutorialMessage?: { text: string; position: string };

  editorVersion?: string;
  crashReportUploadLevel?: string;
  previewContext?: string;
  projectTemplateSlug?: string;
  fallbackAuthor?: { id: string; username: string };
  /** Where players meet, for games that are played together. */
  playServiceUrl?: string;
  /** The games platform of the editor, for games that have a wallet and name no platform of their own. */
  platformUrl?: string;
  authenticatedPlayer?: { id: string; username: string; token: string };
  /** The access token for the resources of a cloud project; sent to no other URLs. */
  resourceToken?: { addressPrefix: string; token: string };
}

/** How a preview reaches the editor. A WebSocket carries the token that its export was given. */
export type DebuggerConnection =
  | { kind: 'webSocket'; address: string; port: string; token: string }
  | { kind: 'windowMessage' }
  | { kind: 'minimal' };

export interface EditorCameraState3D {
  cameraMode: string;
  positionX: number;
  positionY: number;
  positionZ: number;
  rotationAngle: number;
  elevationAngle: number;
  distance: number;
}

export interface InGameEditorSettings {
  theme: {
    iconButtonSelectedBackgroundColor: string;
    iconButtonSelectedColor: string;
    toolbarBackgroundColor: string;
    toolbarSeparatorColor: string;
    textColorPrimary: string;
  };
  /** Shortcut by command name, '' for none. */
  shortcuts: Record<string, string>;
}

/** A screenshot of the running game to take and upload. */
export interface ScreenshotCapture {
  delayInMilliseconds: number;
  signedUrl: string;
  publicUrl: string;
}
