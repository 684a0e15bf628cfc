import type { TableValues } from '@core/tables/propertyValues';
import type { colorGradeProperties, vignetteProperties } from './properties';

export interface Look {
  grade: Partial<TableValues<typeof colorGradeProperties>>;
  vignette: Partial<TableValues<typeof vignetteProperties>>;
  bloom?: { threshold: number; bloomScale: number };
  grain?: number;
  /** How far red and blue are apart, in pixels. */
  aberration?: number;
}

export const looks: Record<string, Look> = {
  'Clean day': {
    grade: { exposure: 1.04, contrast: 1.08, saturation: 1.15, toneStrength: 0.15 },
    vignette: { strength: 0.15 },
  },
  'Golden dusk': {
    grade: {
      contrast: 1.1,
      temperature: 0.17,
      shadowTint: '130;90;170',
      highlightTint: '255;195;120',
      toneStrength: 0.6,
    },
    vignette: { strength: 0.35, color: '50;15;10' },
    bloom: { threshold: 0.7, bloomScale: 0.3 },
  },
  'Neon night': {
    grade: {
      exposure: 0.72,
      contrast: 1.25,
      saturation: 1.1,
      shadowTint: '95;85;210',
      highlightTint: '255;110;230',
      toneStrength: 0.6,
    },
    vignette: { strength: 0.55, color: '10;0;35' },
    bloom: { threshold: 0.45, bloomScale: 0.7 },
    aberration: 1.5,
  },
  'Deep cave': {
    grade: {
      exposure: 0.8,
      contrast: 1.05,
      saturation: 0.65,
      temperature: -0.06,
      shadowTint: '60;130;150',
      toneStrength: 0.6,
    },
    vignette: { strength: 0.8, radius: 0.7, softness: 0.6 },
    grain: 0.04,
  },
  Frozen: {
    grade: {
      exposure: 1.06,
      saturation: 0.55,
      temperature: -0.16,
      shadowTint: '90;140;230',
      highlightTint: '220;240;255',
      toneStrength: 0.6,
    },
    vignette: { strength: 0.4, color: '215;235;255' },
    bloom: { threshold: 0.8, bloomScale: 0.2 },
  },
  Haunted: {
    grade: {
      exposure: 0.72,
      contrast: 1.25,
      saturation: 0.25,
      shadowTint: '70;130;110',
      highlightTint: '205;235;195',
      toneStrength: 0.7,
    },
    vignette: { strength: 0.75, radius: 0.65 },
    grain: 0.1,
    aberration: 1,
  },
};
