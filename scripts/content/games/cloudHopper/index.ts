/*
 * Puts the whole game together from its parts: objects, rules, levels and two message scenes.
 * Global variables carry hearts, coins and stars from scene to scene, and the scenes lead to each
 * other by name. The rules are stored once as external events named "Rules".
 */
import { when } from '@core/testing/writeEvents';
import { animate, goTo, play, set, start, startMusic, wantsToGoOn, write } from '../../instructions';
import { comment, image, inFolders, variables } from '../../records';
import type { Game } from '../Game';
import { levels } from './levels';
import { dangers, enemies, objects, walkers } from './objects';
import { rules } from './rules';
import { makeLevel, makeMessageScene } from './scenes';

/**
 * The rules store the name of the running scene in Level, so goTo('Level') reads a variable here,
 * not a scene of that name. Who enters a level with 10 coins, finds 5 and loses all hearts begins
 * again with 10, so coins can't be gathered twice.
 */
const gameOver = makeMessageScene(
  'Game over',
  'sunset',
  when(
    [start()],
    [
      write('Title', '"Game over"'),
      write('Message', '"You got to " + Level'),
      animate('Portrait', 'Hurt'),
      play('lose'),
    ],
  ),
  comment('The same level begins again, with new hearts and with what one had before it.'),
  when(wantsToGoOn(), [
    set('Hearts', '=', '3'),
    set('Coins', '=', 'CoinsBefore'),
    set('Stars', '=', 'StarsBefore'),
    goTo('Level'),
  ]),
);

/**
 * Splitting at the stars gives one part more than there are stars: "a*b*c" has 3 parts and 2
 * stars. The total thus follows the maps when a star is added.
 */
const starCount =
  levels
    .flatMap(({ pieces }) => pieces)
    .join('')
    .split('*').length - 1;
/**
 * The number of all stars is written into the text when the project is made, while the coins and
 * stars of the player are read when the scene starts. CoinsBefore and StarsBefore need no reset,
 * as the start of a level sets them.
 */
const theEnd = makeMessageScene(
  'The end',
  'day',
  startMusic('hills_theme', 35),
  when(
    [start()],
    [
      write('Title', '"You made it!"'),
      write('Message', `"Coins: " + ToString(Coins) + "    Stars: " + ToString(Stars) + " of ${starCount}"`),
      animate('Portrait', 'Cheer'),
    ],
  ),
  comment('The whole game begins again.'),
  when(wantsToGoOn(), [
    set('Hearts', '=', '3'),
    set('Coins', '=', '0'),
    set('Stars', '=', '0'),
    goTo('"Level 1"'),
  ]),
);

/**
 * A level at position index leads to "Level" with index + 2, so the first leads to "Level 2", and
 * the last one to "The end". The names of the levels have to follow this numbering.
 */
export const cloudHopper: Game = {
  slug: 'cloud-hopper',
  name: 'Cloud Hopper',
  played: [
    [[], 12],
    [['ArrowRight'], 32],
    [['ArrowRight', 'Space'], 14],
  ],
  project: {
    properties: {
      description: 'Jump from cloud to cloud, collect the stars and reach the flag.',
      playableWithKeyboard: true,
      playableWithMobile: true,
    },
    firstLayout: 'Level 1',
    variables: variables({ Hearts: 3, Coins: 0, Stars: 0, Level: 'Level 1', CoinsBefore: 0, StarsBefore: 0 }),
    objects: [...objects],
    objectsFolderStructure: inFolders(['Hero'], {
      Enemies: [...enemies, ...dangers],
      'Pick-ups': ['Coin', 'Gem', 'Star', 'Heart', 'Key'],
      Scenery: [
        'Bridge',
        'Cloud',
        'Mushroom',
        'Lamp',
        'Flag',
        'Sign',
        'Door',
        'TurnBack',
        'Dust',
        'Sparkles',
      ],
      Display: [
        ...[
          'HeartBar',
          'CoinIcon',
          'CoinText',
          'StarIcon',
          'StarText',
          'Title',
          'Message',
          'Hint',
          'Portrait',
        ],
        ...['LeftButton', 'RightButton', 'JumpButton'],
      ],
    }),
    objectsGroups: [
      { name: 'Walkers', objects: walkers },
      { name: 'Enemies', objects: enemies },
      { name: 'Dangers', objects: dangers },
    ],
    layouts: [
      ...levels.map((level, index) =>
        makeLevel(level, index, index + 1 < levels.length ? `Level ${index + 2}` : 'The end'),
      ),
      gameOver,
      theEnd,
    ],
    externalEvents: [{ name: 'Rules', associatedLayout: 'Level 1', events: [...rules] }],
  },
  extraFiles: ['platform_stone', 'lightning', 'gem_red', 'heart_empty'].map(image),
};
