/*
 * Describes a space shooter as one project record with a title, the game itself and a game-over
 * scene. Both message scenes come from one builder, which sets Hearts back to 3 before it opens
 * "Watch"; the rules lead from there to "Game over". Hearts, Score and Best belong to the project
 * and outlive a change of scene, while the variables of "Watch" start afresh each time. Best also
 * goes through the storage: the title reads it, and the game-over scene writes it.
 */
import type { JsonRecord } from '@core/serialization/json';
import { action, always, otherwise, when } from '@core/testing/writeEvents';
import { placed } from '../../art';
import { picture } from '../../art/draw';
import {
  compare,
  goTo,
  keepSquare,
  play,
  set,
  start,
  startMusic,
  wantsToGoOn,
  write,
} from '../../instructions';
import { comment, inFolders, instance, variables } from '../../records';
import type { Game } from '../Game';
import { meteors, objects } from './objects';
import { rules } from './rules';

/**
 * All three scenes use this list. HUD comes last and so lies above the ship and the meteors.
 */
const layers = [{ name: 'Background', locked: true }, { name: '' }, { name: 'HUD' }];
/**
 * GDevelop calls the green part of a color v, from the French "vert".
 */
const space = { r: 21, v: 23, b: 60 };
/**
 * The same record goes into each scene, so changing it in place for one would change the others.
 */
const stars = instance('Stars', 0, 0, { width: 1280, height: 720, layer: 'Background' });

/** A scene with a message, from which Space or a touch leads into the game. */
const makeMessageScene = (name: string, ...events: JsonRecord[]): JsonRecord => ({
  name,
  ...space,
  stopSoundsOnStartup: false,
  layers,
  instances: [
    stars,
    instance('BigMeteor', 180, 420, { angle: 20 }),
    instance('MediumMeteor', 1010, 330, { angle: 50 }),
    instance('SmallMeteor', 900, 520),
    instance('Planet', 520, 290, { angle: -90 }),
    instance('Ship', 599, 251, { angle: -90 }),
    instance('Title', 190, 60, { layer: 'HUD', width: 900, height: 110 }),
    instance('Message', 240, 175, { layer: 'HUD', width: 800, height: 60 }),
    instance('Hint', 240, 620, { layer: 'HUD', width: 800, height: 50 }),
  ],
  events: [
    startMusic('space_theme', 40),
    keepSquare(),
    ...events,
    when(wantsToGoOn(), [set('Hearts', '=', '3'), goTo('"Watch"')]),
    always(action('Rotate', 'Meteors', '25')),
  ],
});

/**
 * The inner events run after the action of the outer one, so they compare the number just read.
 * Best starts at 0 in the project: without a stored score above that, the message explains the
 * controls instead.
 */
const title = makeMessageScene(
  'Title',
  comment('The best score is kept on the computer or phone of the player.'),
  when(
    [start()],
    [action('ReadNumberFromStorage', '"Meteor Watch"', '"Best"', 'Best')],
    when([compare('Best', '>', '0')], [write('Message', '"Best score: " + ToString(Best)')]),
    otherwise([], [write('Message', '"Arrow keys and Space, or just point"')]),
  ),
);

/**
 * An angle of -90 points upward, as 0 is to the right and angles grow clockwise. Planet, Ship and
 * Shield are stacked by zOrder 9, 10 and 11. Pause holds the seconds before the first meteor.
 */
const watch: JsonRecord = {
  name: 'Watch',
  ...space,
  stopSoundsOnStartup: false,
  layers,
  variables: variables({ Pause: 1.9, TripleShots: 0, IsSafe: false, IsLost: false }),
  instances: [
    stars,
    instance('Planet', 520, 240, { angle: -90, zOrder: 9 }),
    instance('Ship', 599, 198, { angle: -90, zOrder: 10 }),
    instance('Shield', 475, 195, { zOrder: 11 }),
    instance('HeartBar', 24, 20, { layer: 'HUD', width: 156, height: 48 }),
    instance('ScoreText', 956, 18, { layer: 'HUD', width: 300, height: 52 }),
  ],
  events: [...rules],
};

/**
 * This must run only at the start: one frame later, Score would equal the new Best, and the
 * message of a record would be replaced. A score equal to the best is no record. The two storage
 * names have to match those that the title reads.
 */
const gameOver = makeMessageScene(
  'Game over',
  when(
    [start()],
    [write('Title', '"Game over"')],
    when(
      [compare('Score', '>', 'Best')],
      [
        set('Best', '=', 'Score'),
        action('EcrireFichierExp', '"Meteor Watch"', '"Best"', 'Best'),
        write('Message', '"A new best score: " + ToString(Score)'),
        play('powerup'),
      ],
    ),
    otherwise([], [write('Message', '"Score: " + ToString(Score) + "    Best: " + ToString(Best)')]),
  ),
);

/**
 * In the picture, ship and lasers lie on one line from the planet at -35 degrees: the ship is 102
 * to the right and 71 up, the first laser 180 and 126. Moving one means moving the others along.
 * The group "Meteors" lets the rules address three objects by one name.
 */
export const meteorWatch: Game = {
  slug: 'meteor-watch',
  name: 'Meteor Watch',
  picture: picture(
    800,
    450,
    placed('nebula', 400, 225, 0.65),
    placed('planet', 380, 250, 1.05, -35),
    placed('ship_blue_right', 482, 179, 1.05, -35),
    placed('laser_cyan_right', 560, 124, 1, -35),
    placed('laser_cyan_right', 622, 81, 1, -35),
    placed('explosion_c', 700, 45, 1.1),
    placed('meteor_big', 130, 120, 1.2, 20),
    placed('meteor_medium', 215, 345, 1.1, 50),
    placed('meteor_small', 620, 330, 1.1),
    placed('meteor_big', 715, 265, 1, 110),
    placed('ufo_red', 270, 62),
  ),
  project: {
    properties: {
      description: 'Turn your ship, shoot the meteors and last as long as you can.',
      playableWithKeyboard: true,
      playableWithMobile: true,
    },
    firstLayout: 'Title',
    variables: variables({ Hearts: 3, Score: 0, Best: 0 }),
    objects: [...objects],
    objectsFolderStructure: inFolders(['Planet', 'Ship', 'Shield', 'Laser'], {
      Enemies: [...meteors, 'Ufo'],
      'Pick-ups': ['Gift'],
      Scenery: ['Stars', 'Explosion', 'Sparks'],
      Display: ['HeartBar', 'ScoreText', 'Title', 'Message', 'Hint'],
    }),
    objectsGroups: [{ name: 'Meteors', objects: meteors }],
    layouts: [title, watch, gameOver],
  },
};
