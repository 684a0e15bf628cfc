import { defineCommands } from '@editor/commands/Command';
import { type MessageDescriptor, msg } from '@foundation/i18n';

/** The in-game editor runs these itself: it receives their shortcuts with its settings. */
const inGame = (displayText: MessageDescriptor, shortcut: string) => ({
  displayText,
  shortcut,
  ghost: true,
  handledByInGameEditor: true,
});

export const inGameEditorCommands = defineCommands('SCENE_3D')({
  IN_GAME_EDITOR_TRANSLATE_MODE: inGame(msg('Move tool'), 'Digit1'),
  IN_GAME_EDITOR_ROTATE_MODE: inGame(msg('Rotate tool'), 'Digit2'),
  IN_GAME_EDITOR_SCALE_MODE: inGame(msg('Scale tool'), 'Digit3'),
  IN_GAME_EDITOR_FOCUS_ON_SELECTION: inGame(msg('Focus the camera on the selection'), 'KeyF'),
  IN_GAME_EDITOR_MOVE_CAMERA_FORWARD: inGame(msg('Move the camera forward'), 'KeyW'),
  IN_GAME_EDITOR_MOVE_CAMERA_BACKWARD: inGame(msg('Move the camera backward'), 'KeyS'),
  IN_GAME_EDITOR_MOVE_CAMERA_LEFT: inGame(msg('Move the camera to the left'), 'KeyA'),
  IN_GAME_EDITOR_MOVE_CAMERA_RIGHT: inGame(msg('Move the camera to the right'), 'KeyD'),
  IN_GAME_EDITOR_MOVE_CAMERA_UP: inGame(msg('Move the camera up'), 'KeyE'),
  IN_GAME_EDITOR_MOVE_CAMERA_DOWN: inGame(msg('Move the camera down'), 'KeyQ'),
  IN_GAME_EDITOR_ORBIT_CAMERA: inGame(msg('Orbit mode'), 'KeyO'),
});
