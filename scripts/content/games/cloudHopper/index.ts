import { action, condition, join, when } from '@core/testing/writeEvents';
import { comment, sound, variables } from '../../records';
import type { Game } from '../Game';
import { levels } from './levels';
import { dangers, objects, walkers } from './objects';
import { rules } from './rules';
import { makeLevel, makeMessageScene } from './scenes';

const write = (object: string, content: string) =>
  action('TextContainerCapability::TextContainerBehavior::SetValue', object, 'Text', '=', content);
const set = (name: string, value: string) => action('SetNumberVariable', name, '=', value);
const wantsToGoOn = [
  condition('BuiltinCommonInstructions::CompareNumbers', 'TimeFromStart()', '>', '0.6'),
  join('Or', condition('KeyFromTextJustPressed', '"Space"'), condition('MouseButtonJustPressed', '"Left"')),
];
const startOver = [set('Hearts', '3'), set('Coins', '0'), set('Stars', '0')];

const gameOver = makeMessageScene(
  'Game over',
  'sunset',
  'hills',
  'Hurt',
  when(
    [condition('DepartScene')],
    [
      write('Title', '"Game over"'),
      write('Message', '"You got to " + Level'),
      action('PlaySound', sound('lose'), 'no', '60', '1'),
    ],
  ),
  comment('The level begins again, with new hearts.'),
  when(wantsToGoOn, [...startOver, action('Scene', 'Level', 'yes')]),
);

const theEnd = makeMessageScene(
  'The end',
  'day',
  'hills',
  'Cheer',
  when(
    [condition('DepartScene')],
    [
      write('Title', '"You made it!"'),
      write('Message', '"Coins: " + ToString(Coins) + "    Stars: " + ToString(Stars) + " of 12"'),
    ],
  ),
  when(wantsToGoOn, [...startOver, action('Scene', '"Level 1"', 'yes')]),
);

export const cloudHopper: Game = {
  slug: 'cloud-hopper',
  name: 'Cloud Hopper',
  played: [
    [['ArrowRight'], 80],
    [['ArrowRight', 'Space'], 14],
  ],
  project: {
    firstLayout: 'Level 1',
    variables: variables({ Hearts: 3, Coins: 0, Stars: 0, Level: 'Level 1' }),
    objects: [...objects],
    objectsGroups: [
      { name: 'Walkers', objects: walkers },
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
};
