/*
 * Plays small scenes in the runtime and checks expressions, conditions and pixel colors after a
 * number of frames. The helpers below turn short calls into event instructions and effect data,
 * and `playCases` runs the list on a shared scene with one white box at 100, 100, which a case can
 * override in part. Together the cases cover fades, wind, lightning, the sky, swaying and the
 * clock of the day. Colors are given as a position on the screen followed by red, green and blue.
 */
import { action, condition } from '@core/testing/writeEvents';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as lighting from '../Lighting2D/JsExtension';
import * as extension from './JsExtension';

// Lighting is loaded too, because one case puts its effect on the layer to see the day/night
// effect drive the ambient light.
loadExtensions(extension, lighting);

/**
 * Values are passed as the text of expressions, so numbers are plain while names and colors carry
 * their own double quotes inside the string.
 */
const weather = (name: string, ...values: string[]) => action(`Weather2D::${name}`, ...values);
const isActive = (kind: string) => condition('Weather2D::IsWeatherActive', '', `"${kind}"`);
/**
 * The type doubles as the name, so two effects of one type in the same list would share a name.
 * Only numeric parameters can be set here; colors and switches keep their defaults.
 */
const effect = (type: string, doubleParameters = {}) => ({ name: type, effectType: type, doubleParameters });
const withEffects = (...effects: ReturnType<typeof effect>[]) => ({ layers: [{ name: '', effects }] });
/**
 * An expression, not a number: the cases that list it have it evaluated in the running game.
 */
const rain = 'Weather2D::WeatherIntensity("", "Rain")';

// The expected numbers follow from 60 frames per second, with the first frame as the start. Rain
// that fades to 0.8 in one second is at 0.4 after 30 steps, and starting it again in each frame
// must not restart the fade. A day of 6 seconds moves 2 hours in 30 frames, so 23 becomes 1. Going
// from 12 to 8 leads through midnight, 20 hours ahead, and half of that is 22. In the swaying case
// the lower points stay white and the upper left ones turn black, as the foot stands still and the
// top leans.
playCases(
  {
    resources: [plainImage('white', '#fff')],
    scene: { objects: [sprite('Box', 'white')], instances: [{ name: 'Box', x: 100, y: 100 }] },
  },
  [
    {
      title: 'rain fades in, also when it is started in every frame',
      everyFrame: [weather('StartRain', '', '0.8', '1')],
      frames: 31,
      values: [
        [rain, 0.4],
        [isActive('Rain'), true],
        [isActive('Snow'), false],
      ],
    },
    {
      title: 'the rain of a layer is there at once, sets the wind and fades out',
      scene: withEffects(effect('Weather2D::Rain', { intensity: 1, wind: -0.5 })),
      actions: { 1: [weather('StopAllWeather', '1')] },
      frames: 31,
      values: [
        [rain, 0.5],
        [isActive('All'), false],
        ['Sign(Weather2D::Wind())', -1],
      ],
    },
    {
      title: 'a steady wind outlasts the start of snow',
      actions: { 1: [weather('SetWind', '0.9', '0'), weather('StartSnow')] },
      frames: 5,
      values: [['Weather2D::Wind()', 0.9]],
    },
    {
      title: 'the intensity of fog is its density',
      actions: {
        1: [weather('StartFog', '', '1', '0'), weather('SetWeatherIntensity', '', '"Fog"', '0.2', '0')],
      },
      frames: 2,
      values: [['Weather2D::WeatherIntensity("", "Fog")', 0.2]],
    },
    {
      title: 'the sky lies behind the objects and stays on the screen',
      actions: {
        1: [
          weather('SetSkyColors', '', '"255;0;0"', '"0;0;255"'),
          weather('SetSkyBody', '', '"None"'),
          action('CameraX', '=', '450', ''),
        ],
      },
      frames: 2,
      colors: [
        [790, 2, [255, 0, 0]],
        [790, 595, [0, 0, 255]],
        [70, 120, [255, 255, 255]],
      ],
    },
    {
      title: 'lightning flashes without rain',
      actions: { 1: [weather('LightningFlash')] },
      frames: 1,
      colors: [[700, 500, [125, 129, 140]]],
    },
    {
      title: 'what sways in the wind stands where it was',
      scene: {
        objects: [
          { ...sprite('Box', 'white'), effects: [effect('Weather2D::WindSway', { waveLength: 0 })] },
          {
            name: 'Panel',
            type: 'PanelSpriteObject::PanelSprite',
            content: { texture: 'white', width: 200, height: 40 },
            effects: [effect('Weather2D::WindSway', { waveLength: 0 })],
          },
        ],
        instances: [
          { name: 'Box', x: 100, y: 100 },
          { name: 'Panel', x: 300, y: 100 },
        ],
      },
      actions: { 1: [weather('SetWind', '1', '0')], 9: [action('SetZOrder', 'Panel', '=', '3')] },
      frames: 10,
      colors: [
        [102, 138, [255, 255, 255]],
        [102, 102, [0, 0, 0]],
        [304, 138, [255, 255, 255]],
        [304, 102, [0, 0, 0]],
        [503, 102, [255, 255, 255]],
      ],
    },
    {
      title: 'the first day/night effect starts the clock',
      scene: withEffects(effect('Weather2D::DayNight', { startHour: 23, dayLength: 6 })),
      frames: 30,
      values: [
        ['Weather2D::TimeOfDay()', 1],
        [condition('Weather2D::IsNight'), true],
        ['Weather2D::Darkness()', 1],
      ],
      colors: [[120, 120, [70, 86, 146]]],
    },
    {
      title: 'it drives the ambient light in place of tinting',
      scene: withEffects(
        effect('Lighting2D::Lighting', { autoRelief: 0 }),
        effect('Weather2D::DayNight', { startHour: 12, dayLength: 0 }),
      ),
      frames: 2,
      values: [[condition('Weather2D::IsDayNightCycleRunning'), false]],
      colors: [[120, 120, [255, 255, 255]]],
    },
    {
      title: 'the time of day moves forward through the night, also while paused',
      actions: {
        1: [
          weather('StartDayNightCycle', '10'),
          weather('PauseDayNightCycle', 'yes'),
          weather('SetTimeOfDay', '8', '1'),
        ],
      },
      frames: 31,
      values: [
        ['Weather2D::TimeOfDay()', 22],
        ['Weather2D::DayLength()', 10],
      ],
    },
    {
      title: 'a time of day that is set in every frame is reached in time, and kept',
      actions: { 1: [weather('StartDayNightCycle', '10')] },
      everyFrame: [weather('SetTimeOfDay', '18', '1')],
      frames: 75,
      values: [['Weather2D::TimeOfDay()', 18]],
    },
    {
      title: 'setting the time of day that it already is leaves it',
      actions: { 1: [weather('SetTimeOfDay', '18', '0.5')], 40: [weather('SetTimeOfDay', '18', '1')] },
      frames: 70,
      values: [['Weather2D::TimeOfDay()', 18]],
    },
  ],
);
