/* Shorthands for the instructions that games use most. */
import type { JsonRecord } from '@core/serialization/json';
import { action, condition, join, not, when } from '@core/testing/writeEvents';
import { musicFile, sound } from './records';

// --- Conditions

export const start = (): JsonRecord => condition('DepartScene');
export const key = (name: string): JsonRecord => condition('KeyFromTextPressed', `"${name}"`);
/** A button on the screen is held, with a finger or the mouse. */
export const touched = (button: string): JsonRecord =>
  join('And', condition('MouseButtonPressed', '"Left"'), condition('IsCursorOnObject', button, 'yes'));
/** The player dismisses a message: not immediately, since a key from the game may still be held. */
export const wantsToGoOn = (): JsonRecord[] => [
  compare('TimeFromStart()', '>', '0.6'),
  join('Or', condition('KeyFromTextJustPressed', '"Space"'), condition('MouseButtonJustPressed', '"Left"')),
];
export const compare = (value: string, operator: string, other: string): JsonRecord =>
  condition('BuiltinCommonInstructions::CompareNumbers', value, operator, other);
export const compareObjectTimer = (
  object: string,
  timer: string,
  operator: string,
  seconds: string,
): JsonRecord => condition('ObjectTimer', object, timer, operator, seconds);
export const isNumber = (variable: string, operator: string, value: string): JsonRecord =>
  condition('NumberVariable', variable, operator, value);
export const is = (variable: string): JsonRecord => condition('BooleanVariable', variable, 'True');
export const isNot = (variable: string): JsonRecord => condition('BooleanVariable', variable, 'False');

// --- Actions

/** On a phone held upright, a 2D game would be so narrow that its texts and buttons didn't fit: it gets a square. */
export const keepSquare = (): JsonRecord =>
  when([compare('SceneWindowWidth()', '<', '720')], [action('SetGameResolutionSize', '720', '720')]);

/** Music that goes on from scene to scene, where these don't stop sounds at their start. */
export const startMusic = (name: string, volume: number): JsonRecord =>
  when(
    [start(), not(condition('MusicPlaying', '1'))],
    [action('PlayMusicOnChannel', musicFile(name), '1', 'yes', String(volume), '1')],
  );

export const set = (variable: string, operator: string, value: string): JsonRecord =>
  action('SetNumberVariable', variable, operator, value);
export const setOf = (object: string, variable: string, value: string): JsonRecord =>
  action('SetNumberObjectVariable', object, variable, '=', value);
export const turn = (variable: string, value: 'True' | 'False'): JsonRecord =>
  action('SetBooleanVariable', variable, value);
export const write = (object: string, content: string): JsonRecord =>
  action('TextContainerCapability::TextContainerBehavior::SetValue', object, 'Text', '=', content);
export const animate = (object: string, name: string): JsonRecord =>
  action('AnimatableCapability::AnimatableBehavior::SetName', object, 'Animation', '=', `"${name}"`);
export const flip = (object: string, isFlipped: 'yes' | 'no'): JsonRecord =>
  action('FlippableCapability::FlippableBehavior::FlipX', object, 'Flippable', isFlipped);
export const fade = (object: string, operator: string, opacity: string): JsonRecord =>
  action('OpacityCapability::OpacityBehavior::SetValue', object, 'Opacity', operator, opacity);
export const setWidth = (object: string, width: string): JsonRecord =>
  action('ResizableCapability::ResizableBehavior::SetWidth', object, 'Resizable', '=', width);
export const play = (name: string, volume = 60): JsonRecord =>
  action('PlaySound', sound(name), 'no', String(volume), '1');
export const create = (object: string, x: string, y: string): JsonRecord =>
  action('Create', object, x, y, '""');
export const createAt = (object: string, place: string): JsonRecord =>
  create(object, `${place}.CenterX()`, `${place}.CenterY()`);
export const remove = (object: string): JsonRecord => action('Delete', object);
export const goTo = (scene: string): JsonRecord => action('Scene', scene, 'yes');
