/*
 * Declares the objects of the game with their pictures, masks, variables and behaviors. What flies
 * gets a behavior that deletes it far outside the screen, and what belongs to the display is
 * anchored to a corner or the center. The rules find objects, animations and variables by the
 * names given here.
 */
import type { JsonRecord } from '@core/serialization/json';
import { anchored, behavior, particles, sprite, text, tiled } from '../../records';

const atTopLeft = [anchored('Left', 'Top')];
const atTopRight = [anchored('Right', 'Top')];
const centered = [anchored('Center')];
/**
 * The border has to be wider than 340 pixels, because the Ufo starts at x = -340.
 */
const leavesScreen = behavior('DestroyOutside', 'DestroyOutsideBehavior::DestroyOutside', {
  extraBorder: 400,
});

/**
 * The rules read Meteors.Speed, so each object named here needs a variable Speed.
 */
export const meteors = ['BigMeteor', 'MediumMeteor', 'SmallMeteor'];

/**
 * The explosion plays once, 5 * 0.07 = 0.35 seconds, because the rules wait for its end to remove
 * it. The sparks are a single burst: the tank holds 18, and a flow of 900 a second empties it in
 * 0.02 seconds.
 */
export const objects: readonly JsonRecord[] = [
  sprite('Planet', 'planet'),
  sprite('Ship', 'ship_blue_right', { mask: [10, 16, 8, 16] }),
  sprite('Shield', 'shield_large'),
  sprite('Laser', 'laser_cyan_right', { behaviors: [leavesScreen] }),
  sprite('BigMeteor', 'meteor_big', {
    mask: [8, 8, 8, 8],
    variables: { Speed: 90 },
    behaviors: [leavesScreen],
  }),
  sprite('MediumMeteor', 'meteor_medium', {
    mask: [5, 5, 5, 5],
    variables: { Speed: 130 },
    behaviors: [leavesScreen],
  }),
  sprite('SmallMeteor', 'meteor_small', { variables: { Speed: 180 }, behaviors: [leavesScreen] }),
  sprite('Ufo', 'ufo_red', { mask: [6, 6, 6, 8], behaviors: [leavesScreen] }),
  sprite('Gift', { Heart: 'heart', Lightning: 'lightning' }, { behaviors: [leavesScreen] }),
  sprite('Explosion', {
    '': { images: ['a', 'b', 'c', 'd', 'e'].map((step) => `explosion_${step}`), every: 0.07, once: true },
  }),
  particles('Sparks', {
    particleColor1: '255;226;122',
    particleColor2: '255;110;60',
    particleAlpha1: 255,
    particleAlpha2: 0,
    rendererParam1: 4,
    particleSize2: 20,
    particleLifeTimeMin: 0.3,
    particleLifeTimeMax: 0.7,
    flow: 900,
    tank: 18,
    zoneRadius: 10,
    coneSprayAngle: 360,
    emitterForceMin: 90,
    emitterForceMax: 260,
    particleGravityY: 0,
  }),

  tiled('Stars', 'nebula', [anchored('Stretched')]),
  tiled('HeartBar', 'heart', atTopLeft),
  text('ScoreText', { text: '0', characterSize: 40, textAlignment: 'right' }, atTopRight),
  text(
    'Title',
    { text: 'Meteor Watch', characterSize: 92, textAlignment: 'center', outlineThickness: 12 },
    centered,
  ),
  text('Message', { text: '', characterSize: 36, textAlignment: 'center' }, centered),
  text(
    'Hint',
    { text: 'Press Space or touch the screen', characterSize: 30, textAlignment: 'center' },
    centered,
  ),
];
