/*
 * Plays small scenes with the extension loaded and compares single pixels with colors worked out
 * from the lighting formula. Most cases reuse a white floor with a lamp in the middle and add a
 * few objects, so that each difference in color comes from one feature. The helpers build
 * behaviors, events, layers and instances for the shared setup and for the cases that replace
 * parts of it.
 */
import { action } from '@core/testing/writeEvents';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as extension from './JsExtension';

loadExtensions(extension);

const behavior = (name: string, content = {}) => ({ name, type: `Lighting2D::${name}`, content });
const lamp = (name: string, value: string) =>
  action(`Lighting2D::Light2D::${name}`, 'Lamp', 'Light2D', value);
/**
 * Relief from the images is off, so that flat white objects show the plain sum of ambient light,
 * 20, and lamp.
 */
const lit = (numbers = {}) => [
  {
    name: '',
    effects: [
      {
        name: 'Light',
        effectType: 'Lighting2D::Lighting',
        stringParameters: { ambientColor: '20;20;20' },
        doubleParameters: { autoRelief: 0, ...numbers },
      },
    ],
  },
];
/**
 * An instance's own zOrder wins over the 2, as in the case where a second floor at 3 covers the
 * lava.
 */
const placed = (
  ...instances: { name: string; x: number; y: number; [key: string]: string | number | boolean }[]
) => ({
  instances: [
    { name: 'Floor', customSize: true, width: 800, height: 600 },
    { name: 'Lamp', x: 380, y: 280, zOrder: 1 },
    ...instances.map((instance) => ({ zOrder: 2, ...instance })),
  ],
});
/**
 * White surfaces under white light have three equal channels.
 */
const grey = (value: number): [number, number, number] => [value, value, value];

// The lamp shines from (400, 300) with a radius of 400 and a linear falloff. At x = 600 half of it
// is left: 20 + 127 = 147. At x = 500 it is 20 + 191 = 211, and in shadow or out of reach just 20.
// Red at intensity 0.5 adds 64 to one channel, hence 84. With 2 bands, 0.7 at x = 520 and 0.3 at x
// = 680 both become 0.5. The relief at x = 200 is flipped to face the lamp; unflipped it would
// face away and stay at 20. The post sits 60 into the gate at 420, which is where the wall stands.
playCases(
  {
    // Its normal map faces left.
    resources: [plainImage('white.svg', '#fff'), plainImage('white_n.svg', '#2580da')],
    extensions: [
      {
        name: 'Kit',
        eventsBasedObjects: [
          {
            name: 'Gate',
            defaultVariant: {
              areaMaxX: 100,
              areaMaxY: 40,
              objects: [sprite('Post', 'white.svg', behavior('ShadowCaster'))],
              instances: [{ name: 'Post', x: 60 }],
            },
          },
        ],
      },
    ],
    scene: {
      layers: lit(),
      objects: [
        sprite('Floor', 'white.svg'),
        sprite(
          'Lamp',
          'white.svg',
          behavior('Light2D', { color: '255;255;255', intensity: 1, radius: 400, falloff: 1, halo: 0 }),
        ),
        sprite('Wall', 'white.svg', behavior('ShadowCaster')),
        { name: 'Gate', type: 'Kit::Gate' },
        sprite('Lava', 'white.svg', behavior('Emissive')),
        sprite('Relief', 'white.svg', behavior('NormalMap')),
      ],
      ...placed(),
    },
  },
  [
    {
      title: 'light falls off to the ambient light',
      frames: 1,
      colors: [
        [600, 300, grey(147)],
        [5, 5, grey(20)],
      ],
    },
    {
      title: 'events change a light',
      actions: { 1: [lamp('SetColor', '"255;0;0"'), lamp('SetIntensity', '0.5')] },
      frames: 1,
      values: [['Lamp.Light2D::Intensity()', 0.5]],
      colors: [[600, 300, [84, 20, 20]]],
    },
    {
      title: 'a wall is lit and casts a shadow',
      scene: placed({ name: 'Wall', x: 480, y: 280 }),
      frames: 1,
      colors: [
        [500, 300, grey(211)],
        [600, 300, grey(20)],
        [200, 300, grey(147)],
      ],
    },
    {
      title: 'a part of a custom object casts its shadow from where it is',
      scene: placed({ name: 'Gate', x: 420, y: 280 }),
      frames: 1,
      colors: [
        [500, 300, grey(211)],
        [600, 300, grey(20)],
        [200, 300, grey(147)],
      ],
    },
    {
      title: 'shadows turn with the camera',
      scene: placed({ name: 'Wall', x: 480, y: 280 }),
      actions: { 1: [action('RotateCamera', '=', '90', '')] },
      frames: 1,
      colors: [
        [400, 100, grey(20)],
        [400, 500, grey(147)],
      ],
    },
    {
      title: 'what glows stays bright, unless it is covered',
      scene: placed({ name: 'Lava', x: 0, y: 0 }, { name: 'Floor', x: 20, y: 0, zOrder: 3 }),
      frames: 1,
      colors: [
        [10, 10, grey(255)],
        [30, 10, grey(20)],
      ],
    },
    {
      title: 'normal maps are exported, and flip with their object',
      scene: placed({ name: 'Relief', x: 580, y: 280 }, { name: 'Relief', x: 180, y: 280, flippedX: true }),
      frames: 1,
      colors: [
        [600, 300, grey(255)],
        [200, 300, grey(255)],
      ],
    },
    {
      title: 'bands step the light',
      scene: { layers: lit({ bands: 2 }) },
      frames: 1,
      colors: [
        [520, 300, grey(147)],
        [680, 300, grey(147)],
      ],
    },
  ],
);
