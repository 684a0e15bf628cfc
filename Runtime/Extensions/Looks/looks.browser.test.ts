import { action } from '@core/testing/writeEvents';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as effects from '../Effects/JsExtension';
import * as extension from './JsExtension';

loadExtensions(extension, effects);

const withEffect = (type: string, doubleParameters: Record<string, number>) => ({
  layers: [{ name: '', effects: [{ name: 'Effect', effectType: `Looks::${type}`, doubleParameters }] }],
});

playCases(
  {
    resources: [plainImage('red', '#f00')],
    scene: {
      r: 255,
      v: 255,
      b: 255,
      layers: [{ name: '' }, { name: 'HUD' }],
      objects: [sprite('Box', 'red')],
      instances: [{ name: 'Box', x: 380, y: 280 }],
    },
  },
  [
    {
      title: 'a look replaces the one before, and skips the interface',
      actions: {
        1: [action('Looks::ApplyLook', '', '"Haunted"'), action('Looks::ApplyLookToScene', '"Frozen"')],
      },
      frames: 1,
      values: [
        ['Looks::CurrentLook("")', 'Frozen'],
        ['Looks::CurrentLook("HUD")', ''],
      ],
    },
    {
      title: 'a removed look leaves nothing',
      actions: { 1: [action('Looks::ApplyLook', '', '"Deep cave"')], 2: [action('Looks::RemoveLook')] },
      frames: 2,
      values: [['Looks::CurrentLook("")', '']],
      colors: [
        [400, 300, [255, 0, 0]],
        [2, 2, [255, 255, 255]],
      ],
    },
    {
      title: 'a vignette darkens what lies below its layer',
      scene: withEffect('Vignette', { strength: 1 }),
      frames: 1,
      colors: [
        [400, 300, [255, 0, 0]],
        [2, 2, [0, 0, 0]],
      ],
    },
    {
      title: 'a color grade',
      scene: withEffect('ColorGrade', { saturation: 0, toneStrength: 0 }),
      frames: 1,
      colors: [[400, 300, [76, 76, 76]]],
    },
    {
      title: 'a haze',
      scene: withEffect('Haze', { amountTop: 1, amountBottom: 1, shading: 0 }),
      frames: 1,
      colors: [[400, 300, [220, 230, 245]]],
    },
  ],
);
