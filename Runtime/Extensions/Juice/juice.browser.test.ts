/*
 * Plays small scenes for a given number of frames, then compares expressions, conditions and the
 * colors of single pixels. Actions are keyed by the frame in which they run, or run in every
 * frame. Most cases share a scene with one blue hero that carries three behaviors; the camera
 * cases bring their own through followed, since they need another start position and zones.
 */
import { action, condition } from '@core/testing/writeEvents';
import { loadExtensions, plainImage, playCases, sprite } from '../../testing/playCases';
import * as extension from './JsExtension';

// Comes before playCases, whose scenes and events name Juice behaviors and instructions.
loadExtensions(extension);

const behavior = (name: string, content = {}) => ({ name, type: `Juice::${name}`, content });
/**
 * The object and the behavior name come first, then the values of the action itself.
 */
const hero = (name: string, instruction: string, ...values: string[]) =>
  action(`Juice::${name}::${instruction}`, 'Hero', name, ...values);
/**
 * Ten pixels per frame. In the look-ahead case, the camera has seen ten of these moves after 11
 * frames: 1000 + 100 + 120 = 1220.
 */
const walk = action('SetX', 'Hero', '+', '10');
/**
 * The hero is 40 pixels wide and high, so 980;980 puts its center at 1000;1000. The room is only
 * declared here; a case that wants zones passes their instances.
 */
const followed = (content = {}, ...instances: { name: string }[]) => ({
  objects: [
    sprite('Hero', 'blue', behavior('SmoothCamera', content)),
    sprite('Room', 'blue', behavior('CameraZone')),
  ],
  instances: [{ name: 'Hero', x: 980, y: 980 }, ...instances],
});
/**
 * Rooms begin at x = 900. One that is 400 wide is narrower than the view of 800, so the camera
 * rests on its middle, 1100. The room of 2000 alone would allow nothing left of 900 + 400 = 1300,
 * which tells the two apart.
 */
const room = (width: number) => ({ name: 'Room', x: 900, y: 0, customSize: true, width, height: 2000 });

// The numbers follow from 60 steps per second. Two shakes of 0.3 make a trauma of 0.6 that lasts
// one second; the step runs before the events, so 31 frames hold 30 steps of decay and leave 0.3.
// The trail gets a lifetime of 100 seconds so that only the maximum can remove ghosts: the pixel
// at 200 is black because of it. In the bounds case, the right edge of 1100 minus half the view
// gives 700, and the height of 400 is centered at 200.
playCases(
  {
    resources: [plainImage('blue', '#00f')],
    scene: {
      objects: [
        sprite(
          'Hero',
          'blue',
          behavior('Flash'),
          behavior('SquashStretch'),
          behavior('Trail', { solid: true, color: '0;255;0', lifetime: 100, startOpacity: 1 }),
        ),
      ],
      instances: [{ name: 'Hero', x: 100, y: 100 }],
    },
  },
  [
    {
      title: 'shakes add up and calm down, without moving the camera of events',
      actions: {
        1: [action('Juice::ShakeCamera', '', '0.3', '1'), action('Juice::ShakeCamera', '', '0.3', '1')],
      },
      frames: 31,
      values: [
        ['Juice::Trauma()', 0.3],
        ['CameraX()', 400],
      ],
    },
    {
      title: 'a hit stop ends although events ask for it in each frame',
      everyFrame: [action('Juice::HitStop')],
      frames: 10,
      values: [
        ['TimeScale()', 1],
        [condition('Juice::IsHitStopActive'), false],
      ],
    },
    {
      title: 'a hit stop freezes the game, but not the shake',
      actions: { 1: [action('Juice::HitStop', '1000'), action('Juice::ShakeCamera')] },
      frames: 40,
      values: [
        ['TimeScale()', 0],
        [condition('Juice::IsShaking'), false],
        [condition('Juice::IsHitStopActive'), true],
      ],
    },
    {
      title: 'hit stops that overlap restore the first time scale',
      actions: {
        1: [action('ChangeTimeScale', '=', '2'), action('Juice::HitStop')],
        3: [action('Juice::HitStop', '80', '0', '50')],
      },
      frames: 20,
      values: [['TimeScale()', 2]],
    },
    {
      title: 'a pause during a hit stop outlasts it',
      actions: { 1: [action('Juice::HitStop'), action('ChangeTimeScale', '=', '0')] },
      frames: 20,
      values: [
        ['TimeScale()', 0],
        [condition('Juice::IsHitStopActive'), false],
      ],
    },
    {
      title: 'floating numbers end after their duration',
      actions: {
        1: [
          action('Juice::PopNumberOnObject', 'Hero', '5'),
          action('Juice::PopText', '"Hi"', '9', '9', '', '', '', '2'),
        ],
      },
      frames: 60,
      values: [['Juice::FloatingNumbersCount()', 1]],
    },
    {
      title: 'a flash fills the object',
      actions: { 1: [hero('Flash', 'Flash', '"255;0;0"', '1')] },
      frames: 5,
      colors: [[120, 120, [255, 0, 0]]],
    },
    {
      title: 'a blink only changes the look',
      actions: { 1: [hero('Flash', 'Blink')] },
      frames: 2,
      values: [[condition('IsVisible', 'Hero'), true]],
      colors: [[120, 120, [0, 0, 51]]],
    },
    {
      title: 'a squash keeps the feet and the size',
      actions: { 1: [hero('SquashStretch', 'Squash', '0.5', '10')] },
      frames: 2,
      values: [['Hero.Height()', 40]],
      colors: [
        [120, 110, [0, 0, 0]],
        [93, 138, [0, 0, 255]],
        [120, 142, [0, 0, 0]],
      ],
    },
    {
      title: 'nothing is left of a flash and a squash',
      actions: { 1: [hero('SquashStretch', 'Squash'), hero('Flash', 'Flash')] },
      frames: 30,
      colors: [
        [102, 102, [0, 0, 255]],
        [97, 138, [0, 0, 0]],
      ],
    },
    {
      title: 'a trail has no more ghosts than allowed',
      actions: { 1: [hero('Trail', 'StartTrail')] },
      everyFrame: [walk],
      frames: 50,
      values: [['Hero.Trail::GhostCount()', 8]],
      colors: [
        [500, 120, [0, 255, 0]],
        [200, 120, [0, 0, 0]],
      ],
    },
    {
      title: 'the camera starts on the object, and ignores the dead zone',
      scene: followed(),
      actions: { 2: [action('SetY', 'Hero', '+', '30')] },
      frames: 60,
      values: [
        ['CameraX()', 1000],
        ['CameraY()', 960],
      ],
    },
    {
      title: 'the camera looks ahead',
      scene: followed({ smoothingX: 0, lookAheadSmoothing: 0 }),
      everyFrame: [walk],
      frames: 11,
      values: [['CameraX()', 1220]],
    },
    {
      title: 'the camera stays inside the bounds',
      scene: followed({ boundsRight: 1100, boundsBottom: 400 }),
      frames: 2,
      values: [
        ['CameraX()', 700],
        ['CameraY()', 200],
      ],
    },
    {
      title: 'the smallest zone holds the camera',
      scene: followed({}, room(2000), room(400)),
      frames: 2,
      values: [
        ['CameraX()', 1100],
        [condition('IsVisible', 'Room'), false],
      ],
    },
  ],
);
