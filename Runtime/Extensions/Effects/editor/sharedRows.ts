/*
 * Holds what rows of the effect table can share: the paths of their scripts and the rows of common
 * parameters.
 */
import type { EffectRow } from '@core/tables/extensionTable';
import type { PropertyRow } from '@core/tables/propertyTable';

export interface FilterRow extends EffectRow {
  /** The filters of the collection that it needs. */
  readonly programs?: readonly string[];
  readonly wrapper: string;
}

/**
 * Paths carry no file extension: crt gives Extensions/Effects/pixi-filters/filter-crt.
 */
export const getProgramFile = (name: string): string => `Extensions/Effects/pixi-filters/filter-${name}`;
export const getWrapperFile = (name: string): string => `Extensions/Effects/${name}-pixi-filter`;

export const texturesUrl = 'https://wiki.varnoth.example/varnoth5/interface/scene-editor/layer-effects';

/**
 * DropShadow, KawaseBlur and Outline add this to the padding that they need anyway; others take it
 * as it is.
 */
export const padding: PropertyRow = {
  name: 'padding',
  type: 'number',
  value: 0,
  label: 'Padding',
  description: 'Padding for the visual effect area',
};
export const animationSpeed: PropertyRow = {
  name: 'animationSpeed',
  type: 'number',
  value: 1,
  label: 'Animation Speed',
  description: '0: Pause, 0.5: Half speed, 1: Normal speed, 2: Double speed, etc...',
};
/**
 * Wrappers pass this to isDue once per frame, so a value above the frame rate brings no more
 * updates.
 */
export const animationFrequency: PropertyRow = {
  name: 'animationFrequency',
  type: 'number',
  value: 60,
  label: 'Animation Frequency',
  description: 'Number of updates per second (0: no updates)',
};
