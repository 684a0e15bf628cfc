/* Shorthands for 3D instructions. */
import './loadExtensions';
import type { JsonRecord } from '@core/serialization/json';
import { action } from '@core/testing/writeEvents';

/**
 * set3D splices these names into the type of the instruction, so they must be spelled as the
 * behavior spells its setters: 'RotationX' ends up as Scene3D::Base3DBehavior::SetRotationX.
 */
type Property = 'Z' | 'RotationX' | 'RotationY';

export const set3D = (object: string, property: Property, operator: string, value: string): JsonRecord =>
  action(`Scene3D::Base3DBehavior::Set${property}`, object, 'Object3D', operator, value);
export const resize = (object: string, scale: string): JsonRecord =>
  action('ScalableCapability::ScalableBehavior::SetValue', object, 'Scale', '=', scale);
export const changeOf = (object: string, variable: string, operator: string, value: string): JsonRecord =>
  action('SetNumberObjectVariable', object, variable, operator, value);

// --- Camera and effects of the layer that everything is on

export const placeCamera = (x: string, y: string, z: string): JsonRecord[] => [
  action('CameraX', '=', x, '""'),
  action('CameraY', '=', y, '""'),
  action('Scene3D::SetCameraZ', '=', z, '""', '0'),
];
export const lookAt = (x: string, y: string, z: string): JsonRecord =>
  action('Scene3D::TurnCameraTowardPosition', x, y, z, '""', '0', 'no');
/**
 * The quotes around the name belong to the parameter and make it a text literal. Pass the bare
 * name, without quotes of its own or a double quote inside.
 */
export const switchEffect = (name: string, isUsed: 'yes' | 'no'): JsonRecord =>
  action('EnableLayerEffect', '""', `"${name}"`, isUsed);
/**
 * Unlike set3D, this takes a plain number instead of an expression and writes it out as text, so
 * 0.5 becomes '0.5'.
 */
export const tuneEffect = (name: string, property: string, value: number): JsonRecord =>
  action('SetLayerEffectParameter', '""', `"${name}"`, `"${property}"`, String(value));
export const applyLook = (look: string): JsonRecord => action('Looks3D::ApplyLook3D', '""', `"${look}"`);
