import { action } from '@core/testing/writeEvents';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as extension from './JsExtension';

loadExtensions(extension);

const parallax = (content = {}) => ({ name: 'Parallax', type: 'Parallax::Parallax', content });
const hill = (name: string, ...values: string[]) =>
  action(`Parallax::Parallax::${name}`, 'Hill', 'Parallax', ...values);
const moveCamera = action('CameraX', '=', '5400', '');

playCases(
  {
    resources: [plainImage('green', '#0f0')],
    scene: {
      objects: [
        sprite('Hill', 'green', parallax()),
        {
          name: 'Sky',
          type: 'TiledSpriteObject::TiledSprite',
          content: { texture: 'green', width: 40, height: 40 },
          behaviors: [parallax()],
        },
      ],
      instances: [
        { name: 'Hill', x: 100, y: 100 },
        { name: 'Sky', x: 0, y: 300 },
      ],
    },
  },
  [
    {
      title: 'lags behind the camera, and repeats across the screen',
      actions: { 1: [moveCamera] },
      frames: 2,
      values: [
        ['Hill.X()', 2600],
        ['Hill.Y()', 100],
      ],
      colors: [
        [1, 320, [0, 255, 0]],
        [798, 320, [0, 255, 0]],
        [400, 360, [0, 0, 0]],
      ],
    },
    {
      title: 'moves with the level, also on a layer whose camera stands still',
      scene: {
        layers: [{ name: 'Back' }, { name: '' }],
        instances: [{ name: 'Hill', x: 5000, y: 100, layer: 'Back' }],
      },
      actions: { 1: [moveCamera] },
      frames: 2,
      values: [['Hill.X()', 2500]],
    },
    {
      title: 'stays on the screen at depth 0',
      actions: { 1: [moveCamera, hill('SetDepth', '0', '0'), hill('SetBasePosition', '10', '20')] },
      frames: 2,
      values: [
        ['Hill.X()', 5010],
        ['Hill.Y()', 20],
        ['Hill.Parallax::DepthX()', 0],
      ],
    },
    {
      title: 'scrolls, and comes back on the other side',
      actions: { 1: [hill('SetAutoScroll', '-600', '0')] },
      frames: 31,
      values: [['Hill.X()', 768]],
    },
  ],
);
