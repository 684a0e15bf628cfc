/*
 * Describes the starter project as plain data: a picture for the template, an empty scene with
 * three layers, and objects whose behaviors already make them move. The scene has no instances or
 * events, so nothing happens until somebody adds them. Numbers that belong together have to change
 * together: the explosion shows five images for 0.07 seconds each, and 5 * 0.07 = 0.35 is the
 * Duration of its ShortLife.
 */
import { placed } from '../../art';
import { picture } from '../../art/draw';
import { behavior, image, musicFile, sound, sprite, text, tiled, variables } from '../../records';
import type { Game } from '../Game';
import { spaceBehaviors } from '../spaceBehaviors';

/**
 * Directions are angles in degrees. As y grows downwards on the screen, -90 points up and 90
 * points down.
 */
const up = -90;
const down = 90;
/**
 * Makes the pair of behaviors that a flying object needs: one moves it in a straight line, the
 * other deletes it once it is well outside the screen. The extra border of 200 lets an object
 * begin a little outside and fly in, such as a meteor created at y = -60. The parameters are
 * capitalised because they serve as the property names too.
 */
const flight = (Speed: number, Direction: number) => [
  behavior('StraightFlight', 'SpaceBehaviors::StraightFlight', { Speed, Direction }),
  behavior('DestroyOutside', 'DestroyOutsideBehavior::DestroyOutside', { extraBorder: 200 }),
];

/** Where "New game" starts: an empty scene in space, with everything for a first game at hand. */
export const blankSpace: Game = {
  slug: 'blank-2d',
  name: 'Blank 2D Game',
  picture: picture(
    800,
    450,
    placed('nebula', 400, 225, 0.65),
    placed('meteor_big', 205, 130, 1.4),
    placed('meteor_medium', 660, 95, 1.3),
    placed('ufo_red', 540, 150, 1.4),
    placed('laser_cyan', 400, 205, 1.4),
    placed('ship_green', 400, 330, 1.7),
  ),
  project: {
    properties: { sizeOnStartupMode: 'scaleOuter' },
    firstLayout: 'Level 1',
    variables: variables({ Score: 0 }),
    objects: [
      tiled('Starfield', 'nebula', [behavior('Scrolling', 'SpaceBehaviors::Scrolling', { Speed: 40 })]),
      sprite('PlayerShip', 'ship_green', {
        mask: [14, 6, 14, 8],
        behaviors: [
          behavior('TopDownMovement', 'TopDownMovementBehavior::TopDownMovementBehavior', {
            maxSpeed: 460,
            acceleration: 2400,
            deceleration: 1800,
            rotateObject: false,
          }),
          behavior('StayOnScreen', 'SpaceBehaviors::StayOnScreen'),
        ],
      }),
      sprite('Laser', 'laser_cyan', { behaviors: flight(800, up) }),
      sprite(
        'Meteor',
        { Big: 'meteor_big', Medium: 'meteor_medium', Small: 'meteor_small' },
        { behaviors: flight(190, down) },
      ),
      sprite('EnemyUFO', 'ufo_red', { mask: [6, 6, 6, 8], behaviors: flight(140, down) }),
      sprite('EnemyRaider', 'raider_purple', { mask: [8, 6, 8, 6], behaviors: flight(260, down) }),
      sprite(
        'Explosion',
        {
          '': {
            images: ['a', 'b', 'c', 'd', 'e'].map((step) => `explosion_${step}`),
            every: 0.07,
            once: true,
          },
        },
        { behaviors: [behavior('ShortLife', 'SpaceBehaviors::ShortLife', { Duration: 0.35 })] },
      ),
      text('ScoreText', { text: 'SCORE: 0', characterSize: 34 }),
      text('ShieldText', { text: 'SHIELD: 100%', characterSize: 26, color: '159;227;255' }),
    ],
    eventsFunctionsExtensions: [spaceBehaviors],
    layouts: [
      {
        name: 'Level 1',
        ...{ r: 16, v: 18, b: 46 },
        layers: [{ name: 'Background' }, { name: '' }, { name: 'HUD' }],
        instances: [],
        events: [],
      },
    ],
  },
  extraFiles: [
    ...['powerup', 'laser', 'hit', 'explosion', 'lose'].map(sound),
    musicFile('space_theme'),
    ...['ship_blue', 'laser_red', 'shield', 'star', 'heart', 'gem_red', 'lightning'].map(image),
  ],
};
