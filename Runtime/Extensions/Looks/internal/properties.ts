import type { PropertyRow } from '@core/tables/propertyTable';

export const vignetteProperties = [
  { name: 'strength', type: 'number', value: 0.35, label: 'Strength (0 to 1)' },
  { name: 'radius', type: 'number', value: 0.75, label: 'Radius (0 = center, 1 = corners)' },
  { name: 'softness', type: 'number', value: 0.45, label: 'Softness' },
  { name: 'color', type: 'color', value: '0;0;0', label: 'Color' },
] as const satisfies PropertyRow[];

export const colorGradeProperties = [
  { name: 'exposure', type: 'number', value: 1, label: 'Exposure' },
  { name: 'contrast', type: 'number', value: 1, label: 'Contrast' },
  { name: 'saturation', type: 'number', value: 1, label: 'Saturation' },
  { name: 'temperature', type: 'number', value: 0, label: 'Temperature (-0.3 cold to 0.3 warm)' },
  { name: 'shadowTint', type: 'color', value: '120;140;200', label: 'Shadows tint' },
  { name: 'highlightTint', type: 'color', value: '255;235;205', label: 'Highlights tint' },
  { name: 'toneStrength', type: 'number', value: 0.4, label: 'Tint strength (0 to 1)' },
  {
    name: 'balance',
    type: 'number',
    value: 0,
    label: 'Shadows/highlights balance (-0.5 to 0.5)',
    advanced: true,
  },
  { name: 'mix', type: 'number', value: 1, label: 'Mix with the original (0 to 1)', advanced: true },
] as const satisfies PropertyRow[];

export const hazeProperties = [
  { name: 'color', type: 'color', value: '220;230;245', label: 'Haze color' },
  { name: 'amountTop', type: 'number', value: 0.3, label: 'Haze at the top of the screen (0 to 1)' },
  { name: 'amountBottom', type: 'number', value: 0.3, label: 'Haze at the bottom of the screen (0 to 1)' },
  {
    name: 'shading',
    type: 'number',
    value: 0.6,
    label: 'Keep the shading of the image (0 = flat silhouette, 1 = full)',
  },
  { name: 'brightness', type: 'number', value: 1, label: 'Brightness', advanced: true },
] as const satisfies PropertyRow[];
