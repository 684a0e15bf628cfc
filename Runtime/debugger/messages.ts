import type { EditorCameraState3D } from '../options';

/** The messages between the editor and a running game. A response carries the `messageId` of its request. */
export interface DebuggerMessage {
  command: string;
  payload?: unknown;
  messageId?: number | string;
  /** The scene editor that a message of the in-game editor concerns. */
  editorId?: string;
  // Some commands carry their data beside the command.
  path?: string[];
  newValue?: unknown;
  args?: unknown[];
  visible?: boolean;
  sceneName?: string | null;
  externalLayoutName?: string | null;
  eventsBasedObjectType?: string | null;
  eventsBasedObjectVariantName?: string | null;
  editorCamera3D?: EditorCameraState3D | null;
  cameraState3D?: EditorCameraState3D | null;
  x?: number;
  y?: number;
  name?: string;
  dropped?: boolean;
  isAltPressed?: boolean;
}

export type LogType = 'info' | 'warning' | 'error';
