import { afterAll, beforeAll, expect, test } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { closeBrowser } from '../testing/openPage';
import { type PlayedGame, playProject } from '../testing/playProject';
import { fillProject, stage } from '../testing/stage';
import { action, always, condition, event, join, not, once, otherwise, when } from '../testing/writeEvents';

/** What a small game does: the values of variables of its scene, and of fields of all instances of an object. */
type Case = [
  title: string,
  events: JsonRecord[],
  expected: Record<string, unknown>,
  more?: { frames?: number; messages?: RegExp[] },
];

const add = (value = '1') => action('SetNumberVariable', 'Result', '+', value);
const set = (value: string) => action('SetNumberVariable', 'Result', '=', value);
const log = (text: string) => action('SetStringVariable', 'Log', '+', text);
const is = (value: string, operator: string, other: string) =>
  condition('BuiltinCommonInstructions::CompareNumbers', value, operator, other);
const yes = is('1', '=', '1');
const no = is('1', '=', '2');
const coinIsWorth = (operator: string, value: string) =>
  condition('NumberObjectVariable', 'Coin', 'Value', operator, value);
const moveCoins = action('SetX', 'Coin', '=', '5');

const logic: Case[] = [
  [
    'actions run when all conditions are true',
    [when([yes, yes], [add()]), when([yes, no], [add('10')])],
    { Result: 1 },
  ],
  ['inverted conditions', [when([not(no)], [add()]), when([not(yes)], [add('10')])], { Result: 1 }],
  [
    'disabled events, comments and groups',
    [
      { ...always(add('10')), disabled: true },
      event('comment', [], []),
      event('group', [], [], { name: 'Group', events: [always(add())] }),
    ],
    { Result: 1 },
  ],
  [
    'else runs when the event before it did not',
    [
      when([yes], [add('1')]),
      otherwise([], [add('10')]),
      when([no], [add('100')]),
      event('comment', [], []),
      otherwise([], [add('1000')]),
    ],
    { Result: 1001 },
  ],
  [
    'of several else events, the first that fits runs',
    [
      when([no], [add('1')]),
      otherwise([no], [add('10')]),
      otherwise([yes], [add('100')]),
      otherwise([], [add('1000')]),
    ],
    { Result: 100 },
  ],
  [
    'else takes no notice of disabled events',
    [
      when([no], [add('1')]),
      { ...when([yes], [add('10')]), disabled: true },
      { ...otherwise([yes], [add('100')]), disabled: true },
      otherwise([], [add('1000')]),
    ],
    { Result: 1000 },
  ],
  [
    'else that follows nothing runs like any other event',
    [
      otherwise([no], [add('1')]),
      otherwise([yes], [add('10')]),
      event('group', [], [], { events: [] }),
      otherwise([], [add('100')]),
    ],
    { Result: 110 },
  ],
  [
    'or, and, not',
    [
      when([join('Or', no, yes)], [add('1')]),
      when([join('Or', no, no)], [add('10')]),
      when([join('Or', no, join('And', yes, yes))], [add('100')]),
      when([join('Not', yes, no)], [add('1000')]),
      when([join('Not', yes)], [add('10000')]),
      when([not(join('Or', no, no))], [add('100000')]),
    ],
    { Result: 101101 },
  ],
  [
    'or picks the instances for which one condition is true',
    [when([join('Or', coinIsWorth('=', '1'), coinIsWorth('=', '3'))], [moveCoins])],
    { 'Coin.x': [5, 200, 5] },
  ],
  [
    'not leaves the picked instances alone',
    [when([coinIsWorth('<', '3'), join('Not', coinIsWorth('=', '5'))], [moveCoins])],
    { 'Coin.x': [5, 5, 300] },
  ],
  [
    'trigger once: again after the conditions were false',
    [always(add('0.1')), when([is('Round(Result * 10)', '!=', '3'), once()], [log('"x"')])],
    { Log: 'xx' },
    { frames: 5 },
  ],
  [
    'trigger once: not again because another condition of an "or" was true meanwhile',
    [
      always(add()),
      when([join('Or', join('And', is('Result', '=', '3'), once()), join('And', yes, once()))], [log('"x"')]),
    ],
    { Log: 'xx' },
    { frames: 5 },
  ],
  [
    'trigger once: the same in an inverted "or"',
    [always(add()), when([not(join('Or', is('Result', '<', '3'), once()))], [log('"x"')])],
    { Log: 'x' },
    { frames: 3 },
  ],
  [
    'sub-events run after the actions, and only then',
    [
      when([yes], [set('2')], always(action('SetNumberVariable', 'Result', '*', '5')), when([no], [add()])),
      when([no], [], always(add('100'))),
    ],
    { Result: 10 },
  ],
  [
    'a condition that nobody has chosen yet does not count, an unknown one is false',
    [
      when([condition(''), not(join('Or', condition(''), no))], [add('1')]),
      when([condition('Nobody::Knows')], [add('10')]),
      always(action('Nobody::Knows'), add('100')),
    ],
    { Result: 101 },
  ],
  [
    'linked events run as if they stood there, and never without end',
    [when([coinIsWorth('=', '2')], [], event('link', [], [], { target: 'Shared' }))],
    { 'Coin.x': [100, 5, 300], Result: 1 },
  ],
  [
    'linked events change the variables of the scene, and find only others in the events around the link',
    [
      event('repeat', [], [], {
        repeatExpression: '3',
        loopIndexVariable: 'Round',
        variables: [
          { name: 'Round', type: 'number', value: 0 },
          { name: 'Result', type: 'number', value: 5 },
        ],
        events: [event('link', [], [], { target: 'Adding rounds' })],
      }),
    ],
    { Result: 3 },
  ],
];

const loops: Case[] = [
  [
    'repeat, with a counter',
    [
      event('repeat', [], [log('ToString(Round) + ","')], {
        repeatExpression: '1 + 2',
        loopIndexVariable: 'Round',
        variables: [{ name: 'Round', type: 'number', value: 9 }],
      }),
    ],
    { Log: '0,1,2,' },
  ],
  [
    'conditions of a loop count in each round',
    [event('repeat', [is('Result', '<', '3')], [add()], { repeatExpression: '10' })],
    { Result: 3 },
  ],
  [
    'while',
    [
      event('while', [not(is('Result', '=', '2'))], [log('ToString(Result)')], {
        whileConditions: [is('Result', '<', '4'), condition('BooleanVariable', 'Flag', 'False')],
        loopIndexVariable: 'Round',
        variables: [{ name: 'Round', type: 'number', value: 0 }],
        events: [
          when([is('Round', '=', '1')], [action('SetBooleanVariable', 'Flag', 'True')]),
          always(add()),
        ],
      }),
    ],
    { Log: '01', Result: 2 },
  ],
  [
    'a while without conditions never begins',
    [
      event('while', [], [add()], { whileConditions: [] }),
      event('while', [], [add()], { whileConditions: [condition('')] }),
      always(add('10')),
    ],
    { Result: 10 },
  ],
  [
    'loops over nothing do nothing',
    [
      event('repeat', [], [add()], { repeatExpression: '' }),
      event('repeat', [], [add()], { repeatExpression: '-3' }),
      event('repeat', [], [add()], { repeatExpression: '1 / Result' }),
      event('forEach', [], [add()], { object: 'Nobody' }),
      event('forEachChildVariable', [], [add()], { iterableVariable: 'Nothing' }),
    ],
    { Result: 0 },
  ],
  [
    'for each instance alone',
    [
      event('forEach', [], [log('ToString(Coin.Value)'), add('PickedInstancesCount(Coin)')], {
        object: 'Coin',
      }),
    ],
    { Log: '123', Result: 3 },
  ],
  [
    'for each, in an order and with a limit',
    [
      event('forEach', [], [log('ToString(Coin.Value)')], {
        object: 'Coin',
        orderBy: 'Coin.Value',
        order: 'desc',
        limit: '1 + 1',
      }),
    ],
    { Log: '32' },
  ],
  [
    'for each of a group',
    [
      event(
        'forEach',
        [],
        [action('SetX', 'Things', '+', '1'), log('Things.ObjectName() + ToString(Things.Value)')],
        { object: 'Things' },
      ),
    ],
    { Log: 'Coin1Coin2Coin3Rock10', 'Coin.x': [101, 201, 301], 'Rock.x': [1] },
  ],
  [
    'for each picked instance only',
    [
      when(
        [coinIsWorth('>', '1')],
        [],
        event('forEach', [], [log('ToString(Coin.Value)')], { object: 'Coin' }),
      ),
    ],
    { Log: '23' },
  ],
  [
    'for each child of a structure and of an array',
    [
      event('forEachChildVariable', [], [log('Name + ToString(Child)')], {
        iterableVariable: 'Box',
        valueIteratorVariable: 'Child',
        keyIteratorVariable: 'Name',
        variables: [
          { name: 'Child', type: 'number' },
          { name: 'Name', type: 'string' },
        ],
      }),
      event('forEachChildVariable', [], [add('Child')], {
        iterableVariable: 'List',
        valueIteratorVariable: 'Child',
        variables: [{ name: 'Child', type: 'number' }],
      }),
    ],
    { Log: 'a1b2', Result: 60 },
  ],
  [
    "an event's own variables begin anew each time, and last through its loop",
    [
      event('repeat', [], [action('SetNumberVariable', 'Sum', '+', '1'), set('Sum')], {
        repeatExpression: '3',
        variables: [{ name: 'Sum', type: 'number', value: 0 }],
      }),
    ],
    { Result: 3 },
    { frames: 2 },
  ],
  [
    'the nearest variable of a name counts',
    [
      event('standard', [], [set('5')], {
        variables: [{ name: 'Result', type: 'number', value: 0 }],
        events: [always(add())],
      }),
      always(add('100')),
    ],
    { Result: 100 },
  ],
];

const picking: Case[] = [
  ['conditions pick instances', [when([coinIsWorth('>=', '2')], [moveCoins])], { 'Coin.x': [100, 5, 5] }],
  [
    'inverted conditions pick the others',
    [when([not(coinIsWorth('=', '2'))], [moveCoins])],
    { 'Coin.x': [5, 200, 5] },
  ],
  [
    'events do not share what they pick, sub-events take it over',
    [
      when(
        [coinIsWorth('<', '3')],
        [],
        when([coinIsWorth('>', '1')], [action('SetY', 'Coin', '=', '1')]),
        always(action('SetY', 'Coin', '+', '1')),
      ),
    ],
    { 'Coin.y': [101, 2, 100] },
  ],
  [
    'new instances are the picked ones',
    [always(action('Create', 'Coin', '7', '8', '"Sky"'), action('SetY', 'Coin', '=', '9'))],
    { 'Coin.y': [100, 100, 100, 9], 'Coin.layer': ['', '', '', 'Sky'] },
  ],
  [
    'new instances join those that were picked',
    [when([coinIsWorth('=', '1')], [action('Create', 'Coin', '7', '8'), moveCoins])],
    { 'Coin.x': [5, 200, 300, 5] },
  ],
  [
    'create by name',
    [always(action('CreateByName', 'Things', '"Ro" + "ck"', '1', '2'), action('SetY', 'Things', '=', '3'))],
    { 'Rock.y': [300, 3], 'Coin.y': [100, 100, 100] },
  ],
  [
    'collisions pick both sides',
    [
      always(action('SetPosition', 'Hero', '190', '90')),
      when([condition('Collision', 'Hero', 'Coin')], [action('Delete', 'Coin'), add('Coin.Value')]),
      when([not(condition('Collision', 'Rock', 'Coin'))], [action('Hide', 'Rock')]),
    ],
    { 'Coin.x': [100, 300], Result: 2, 'Rock.hidden': [true] },
  ],
  [
    'an object faces those that are at most so many degrees off',
    [
      always(action('SetAngle', 'Hero', '=', '45')),
      when([condition('IsTurnedToward', 'Hero', 'Coin', '25')], [moveCoins]),
    ],
    { 'Coin.x': [5, 5, 300] },
  ],
  [
    'pick all, nearest, random, and count',
    [
      when(
        [coinIsWorth('=', '1'), condition('AjoutObjConcern', 'Coin')],
        [add('PickedInstancesCount(Coin)')],
      ),
      when([condition('PickNearest', 'Coin', '220', '100')], [action('SetY', 'Coin', '=', '0')]),
      when([condition('AjoutHasard', 'Coin')], [add('10 * PickedInstancesCount(Coin)')]),
      when([condition('PickedInstancesCount', 'Things', '=', '4')], [add('100')]),
      when(
        [condition('SceneInstancesCount', 'Coin', '=', '3')],
        [add('1000'), action('Create', 'Coin', '0', '0')],
      ),
    ],
    { Result: 1113, 'Coin.y': [100, 0, 100, 0] },
  ],
  [
    'no picked instance: nothing happens, values are nothing',
    [
      when([coinIsWorth('=', '9')], [add()]),
      always(action('Delete', 'Rock')),
      always(set('Rock.X() + Rock.Value + 3'), log('"[" + Rock.ObjectName() + "]"')),
    ],
    { Result: 3, Log: '[]' },
  ],
  [
    'conditions on a group pick in each of its objects',
    [
      when(
        [condition('NumberObjectVariable', 'Things', 'Value', '>', '2')],
        [action('SetX', 'Things', '=', '5')],
      ),
    ],
    { 'Coin.x': [100, 200, 5], 'Rock.x': [5] },
  ],
  [
    'an object that is gone leaves the other events alone',
    [
      when([condition('X', 'Ghost', '>', '0')], [add('10')]),
      always(action('Delete', 'Ghost'), add('1 + Ghost.X()')),
    ],
    { Result: 1 },
  ],
];

const variables: Case[] = [
  [
    'numbers',
    [
      always(
        set('5'),
        action('SetNumberVariable', 'Result', '-', '1 + 1'),
        action('SetNumberVariable', 'Result', '*', '4'),
        action('SetNumberVariable', 'Result', '/', '1 + 1'),
      ),
    ],
    { Result: 6 },
  ],
  [
    'texts and comparisons',
    [
      always(action('SetStringVariable', 'Log', '=', '"Hello"'), log('" \\"you\\""')),
      ...[
        ['=', '"x"'],
        ['startsWith', '"Hel"'],
        ['endsWith', '"you\\""'],
        ['contains', '"lo"'],
        ['!=', '"x"'],
      ].map(([operator = '', value = ''], index) =>
        when([condition('StringVariable', 'Log', operator, value)], [add(String(10 ** index))]),
      ),
    ],
    { Log: 'Hello "you"', Result: 11110 },
  ],
  [
    'booleans',
    [
      always(action('SetBooleanVariable', 'Flag', 'Toggle')),
      when([condition('BooleanVariable', 'Flag', 'True')], [add()]),
      when([condition('BooleanVariable', 'Flag', 'False')], [add('10')]),
      when([not(condition('BooleanVariable', 'Flag', 'False'))], [add('100')]),
    ],
    { Flag: true, Result: 101 },
  ],
  [
    'arrays and structures',
    [
      always(
        action('AddNumberToVariable', 'List', '40'),
        action('RemoveIndexFromVariable', 'List', '0'),
        action('SetNumberVariable', 'List[0]', '+', 'Box.a'),
        action('SetNumberVariable', 'Box["c" + ToString(1)]', '=', 'List[1 + 1]'),
        action('RemoveChildFromVariable', 'Box', '"b"'),
        set('VariableChildCount(List) + VariableChildCount(Box)'),
      ),
      when([condition('VariableHasChild', 'Box', '"a"')], [log('VariableToJSON(Box)')]),
    ],
    { List: [21, 30, 40], Box: { a: 1, c1: 40 }, Result: 5, Log: '{"a":1,"c1":40}' },
  ],
  [
    'variables of instances and of the game',
    [
      when(
        [coinIsWorth('=', '3')],
        [
          action('SetStringObjectVariable', 'Coin', 'Owner', '=', '"Ada"'),
          log('Coin.Owner'),
          action('SetNumberObjectVariable', 'Coin', 'Value', '+', 'Best'),
          set('Coin.Value'),
        ],
      ),
    ],
    { Result: 10, Log: 'Ada' },
  ],
  [
    'JSON',
    [
      always(
        action('JSONToVariable', 'Box', '"{\\"a\\":[1,2]}"'),
        action('JSONToVariable', 'List', '"no JSON"'),
      ),
    ],
    { Box: { a: [1, 2] }, List: [10, 20, 30] },
  ],
];

const expressions: Case[] = [
  [
    'calculations',
    [always(set('2 + 3 * (4 - 1) / -(-1 - 0.5) - -1'))],
    { Result: 2 + (3 * (4 - 1)) / 1.5 + 1 },
  ],
  [
    'functions',
    [
      always(
        set('Max(1, Round(2.6)) + TextLength("four") + Clamp(20, 0, 5) + ToNumber("8")'),
        log('ToUpperCase(TextPart("abcdef", 1, 2)) + ToString(1 / 4) + NewLine()'),
      ),
    ],
    { Result: 20, Log: 'BC0.25\n' },
  ],
  [
    'the instance at hand in actions, the first one elsewhere',
    [always(action('SetX', 'Coin', '=', 'Coin.X() * 2 + Hero.Health'), add('Coin.X()'))],
    { 'Coin.x': [205, 405, 605], Result: 205 },
  ],
  [
    'distances between instances',
    [always(set('Hero.Distance(Rock) - Hero.DistanceToPosition(16, 16)'))],
    { Result: Math.hypot(5 - 16, 305 - 16) },
  ],
  [
    'what is wrong in an expression counts as nothing',
    [always(set('5 +'), add('Nobody(3)'), log('"a" + '))],
    { Result: 5, Log: 'a' },
  ],
];

const objects: Case[] = [
  [
    'position, angle, size, look',
    [
      always(
        action('SetPosition', 'Hero', '10', '20'),
        action('SetAngle', 'Hero', '+', '45'),
        action('ResizableCapability::ResizableBehavior::SetWidth', 'Hero', 'Resizable', '*', '2'),
        action('OpacityCapability::OpacityBehavior::SetValue', 'Hero', 'Opacity', '-', '55'),
        action('FlippableCapability::FlippableBehavior::FlipX', 'Hero', 'Flippable', 'yes'),
        action('AnimatableCapability::AnimatableBehavior::SetName', 'Hero', 'Animation', '=', '"Walk"'),
        action('SetZOrder', 'Hero', '=', '3'),
        action('SetLayer', 'Hero', '"Sky"'),
        set('Hero.Width() + Hero.Opacity::Value()'),
        log('Hero.Animation::Name()'),
      ),
      when(
        [condition('FlippableCapability::FlippableBehavior::FlippedX', 'Hero', 'Flippable')],
        [add('1000')],
      ),
    ],
    {
      'Hero.x': [10],
      'Hero.angle': [45],
      'Hero.opacity': [200],
      'Hero.zOrder': [3],
      'Hero.layer': ['Sky'],
      Result: 1264,
      Log: 'Walk',
    },
  ],
  [
    'texts',
    [
      always(
        action(
          'TextContainerCapability::TextContainerBehavior::SetValue',
          'Label',
          'Text',
          '+',
          '" " + ToString(2)',
        ),
        log('Label.Text::Value()'),
      ),
      when(
        [
          condition(
            'TextContainerCapability::TextContainerBehavior::Value',
            'Label',
            'Text',
            'contains',
            '"o 2"',
          ),
        ],
        [add()],
      ),
    ],
    { Log: 'Hello 2', Result: 1 },
  ],
  [
    'behaviors',
    [
      always(
        action('TopDownMovementBehavior::SimulateRightKey', 'Hero', 'Walking'),
        set('Hero.Walking::MaxSpeed()'),
      ),
      when([condition('TopDownMovementBehavior::IsMoving', 'Hero', 'Walking')], [log('"m"')]),
      when([condition('IsBehaviorActivated', 'Hero', 'Walking')], [log('"a"')]),
    ],
    { Result: 100, Log: 'amamama' },
    { frames: 4 },
  ],
  [
    'forces',
    [
      when(
        [condition('DepartScene')],
        [action('AddForce', 'Hero', '60', '0', '1'), action('AddForce', 'Rock', '60', '0', '0')],
      ),
    ],
    { 'Hero.x': [3], 'Rock.x': [1] },
    { frames: 4 },
  ],
  [
    'timers of objects',
    [
      when([condition('DepartScene')], [action('ResetObjectTimer', 'Hero', '"t"')]),
      when([condition('ObjectTimer', 'Hero', '"t"', '>', '0.04')], [add()]),
    ],
    { Result: 2 },
    { frames: 5 },
  ],
];

const game: Case[] = [
  [
    'wait: what follows goes on later, with what was picked',
    [
      when(
        [condition('DepartScene'), coinIsWorth('>', '1')],
        [log('"a"'), action('Wait', '0.04'), moveCoins, log('"b"')],
        always(log('"c"')),
      ),
      when([coinIsWorth('=', '2')], [action('Delete', 'Coin')]),
    ],
    { Log: 'abc', 'Coin.x': [100, 5] },
    { frames: 5 },
  ],
  [
    'events after one that waits go on, also "else"',
    [
      when([condition('DepartScene')], [action('Wait', '5'), add('100')]),
      otherwise([], [add('10')]),
      always(add()),
    ],
    { Result: 12 },
    { frames: 2 },
  ],
  [
    'each round of a loop waits by itself, with the variables of its event',
    [
      event(
        'repeat',
        [condition('DepartScene')],
        [action('SetNumberVariable', 'Own', '+', '1'), action('Wait', '0'), log('ToString(Own)')],
        { repeatExpression: '2', variables: [{ name: 'Own', type: 'number', value: 0 }] },
      ),
    ],
    { Log: '22' },
    { frames: 3 },
  ],
  [
    'timers of the scene',
    [
      when([condition('DepartScene')], [action('ResetTimer', '"t"')]),
      when([condition('CompareTimer', '"t"', '>=', '0.03')], [add(), action('PauseTimer', '"t"')]),
      when([condition('TimerPaused', '"t"')], [log('"p"')]),
    ],
    { Result: 2, Log: 'pp' },
    { frames: 4 },
  ],
  [
    'camera and layers',
    [
      always(
        action('CameraX', '=', '50'),
        action('ZoomCamera', '*', '2', '"Sky"'),
        action('HideLayer', '"Sky"'),
        set('CameraX() + CameraZoom("Sky")'),
      ),
      when([condition('LayerVisible', '"Sky"')], [add('100')]),
    ],
    { Result: 52 },
  ],
  [
    'external layouts',
    [always(action('CreateObjectsFromExternalLayout', '"More"', '5', '0'))],
    { 'Rock.x': [0, 6] },
  ],
  [
    'storage',
    [
      always(
        action('EcrireFichierExp', '"Game"', '"best/score"', '5'),
        action('ReadNumberFromStorage', '"Game"', '"best/score"', 'Result'),
      ),
      when([condition('GroupExists', '"Game"', '"best"')], [add('10')]),
    ],
    { Result: 15 },
  ],
  [
    'sounds that are missing',
    [always(action('PlaySound', 'nothing.mp3'), action('SetGlobalVolume', '=', '50'), set('GlobalVolume()'))],
    { Result: 50 },
    { messages: [/nothing.mp3/] },
  ],
];

const code: Case[] = [
  [
    'JavaScript gets the scene and the picked instances',
    [
      when(
        [coinIsWorth('>', '1')],
        [],
        event('jsCode', [], [], {
          inlineCode: [
            'for (const coin of objects) coin.setX(coin.getX() + 1);',
            'runtimeScene.getVariables().get("Result").setNumber(objects.length); // done',
          ],
          parameterObjects: 'Coin',
        }),
      ),
    ],
    { 'Coin.x': [100, 201, 301], Result: 2 },
  ],
  [
    'a mistake in JavaScript ends only itself, and is reported once',
    [event('jsCode', [], [], { inlineCode: ['nobody.knows();'] }), always(add())],
    { Result: 3 },
    { frames: 3, messages: [/The JavaScript in event 1 of .* failed: nobody is not defined/] },
  ],
  [
    'JavaScript that makes no sense',
    [event('jsCode', [], [], { inlineCode: ['if (true) {'] }), always(add())],
    { Result: 1 },
    { messages: [/The JavaScript in event 1 of .* can't be understood/] },
  ],
];

const allCoins = coinIsWorth('>', '0');
const deleteCoins = action('Delete', 'Coin');
const local = (...names: string[]) => names.map((name) => ({ name, type: 'number', value: 0 }));

const deleted: Case[] = [
  [
    'a while runs out of the instances that it deletes',
    [
      when(
        [allCoins],
        [],
        event('while', [], [deleteCoins, add('Coin.Value')], {
          whileConditions: [is('Result', '<', '100'), condition('PickNearest', 'Coin', '0', '0')],
        }),
      ),
    ],
    { Result: 6, 'Coin.x': [] },
  ],
  [
    'a deleted instance scores once',
    [
      when(
        [allCoins],
        [],
        event('repeat', [coinIsWorth('=', '2')], [deleteCoins, add()], { repeatExpression: '2' }),
      ),
    ],
    { Result: 1 },
  ],
  [
    'for each skips what an earlier round deleted',
    [event('forEach', [], [add(), action('AjoutObjConcern', 'Coin'), deleteCoins], { object: 'Coin' })],
    { Result: 1 },
  ],
  [
    'events inside see what the event around them has just deleted, whatever their kind; later ones do not',
    [
      when(
        [allCoins],
        [],
        when(
          [coinIsWorth('>', '1')],
          [deleteCoins],
          event('forEach', [], [action('Create', 'Rock', 'Coin.X()', '0')], { object: 'Coin' }),
          event('group', [], [], { events: [when([yes], [add()], when([coinIsWorth('=', '3')], [add()]))] }),
          event('repeat', [], [add('Coin.Value')], { repeatExpression: '2' }),
          event('jsCode', [], [], {
            inlineCode: ['runtimeScene.getVariables().get("Log").setString("seen: " + objects.length);'],
            parameterObjects: 'Coin',
          }),
        ),
        when([yes], [add('10')], when([join('Or', no, coinIsWorth('=', '3'))], [add('100')])),
        always(add('1000 * PickedInstancesCount(Coin)')),
      ),
    ],
    { Result: 1016, 'Rock.x': [0, 200, 300], Log: 'seen: 2' },
  ],
  [
    'after a wait, the events inside see no deleted instance any more',
    [
      when(
        [condition('DepartScene'), allCoins],
        [deleteCoins, action('Wait', '0'), add()],
        always(add('10 * PickedInstancesCount(Coin)')),
      ),
    ],
    { Result: 1 },
    { frames: 3 },
  ],
];

const surprises: Case[] = [
  [
    'a division by 0 gives 0',
    [always(set('1')), always(action('SetNumberVariable', 'Result', '/', '0'))],
    { Result: 0 },
  ],
  [
    'no action gets a number that is none',
    [always(action('SetX', 'Coin', '+', '0 / Result'))],
    { 'Coin.x': [0, 0, 0] },
  ],
  ['an expression can limit what is infinite', [always(set('Min(5, 1 / Result)'))], { Result: 5 }],
  [
    'the arguments of "create" see the existing instances',
    [always(action('Create', 'Rock', 'Rock.X() + 50', 'Rock.Y()'), action('SetX', 'Rock', '+', '1'))],
    { 'Rock.x': [0, 51], 'Rock.y': [300, 300] },
  ],
  [
    'a round that waits keeps its index, also in loops within loops',
    [
      event('repeat', [condition('DepartScene')], [], {
        repeatExpression: '2',
        loopIndexVariable: 'I',
        variables: local('I'),
        events: [
          event(
            'repeat',
            [],
            [action('Wait', '0'), action('Wait', '0'), log('ToString(I) + ToString(J) + " "')],
            {
              repeatExpression: '2',
              loopIndexVariable: 'J',
              variables: local('J'),
            },
          ),
        ],
      }),
    ],
    { Log: '00 01 10 11 ' },
    { frames: 4 },
  ],
  [
    'a round that waits keeps its child, also in a variable of the scene',
    [
      event('forEachChildVariable', [condition('DepartScene')], [], {
        iterableVariable: 'Box',
        valueIteratorVariable: 'Result',
        keyIteratorVariable: 'Name',
        variables: [{ name: 'Name', type: 'string' }],
        events: [always(action('Wait', '0'), log('Name + ToString(Result)'))],
      }),
    ],
    { Log: 'a1b2' },
    { frames: 3 },
  ],
  [
    'a timer that never started reads 0',
    [always(set('1 + TimerElapsedTime("never") + Hero.ObjectTimer("never")'))],
    { Result: 1 },
  ],
  [
    'reading a missing child changes nothing',
    [
      always(set('List[5] + List[-1] + Box.c.d + Flag.e + VariableChildCount(Box.f)')),
      when([condition('NumberVariable', 'List[7][1]', '=', '0')], [add()]),
      when([condition('VariableHasChild', 'Box.g', '"h"')], [add('10')]),
      event('forEachChildVariable', [], [add('100')], { iterableVariable: 'Box.i' }),
    ],
    { Result: 1, List: [10, 20, 30], Box: { a: 1, b: 2 }, Flag: false },
  ],
];

const cases = [logic, loops, picking, deleted, variables, expressions, objects, game, code, surprises].flat();

let played: PlayedGame;
beforeAll(async () => {
  const project = ProjectHelper.createNewVNRTProject();
  const shared = [always(add(), moveCoins), event('link', [], [], { target: 'Shared' })];
  fillProject(project, [stage('Start', []), ...cases.map(([title, events]) => stage(title, events))], {
    externalEvents: [
      { name: 'Shared', associatedLayout: 'Start', events: shared },
      { name: 'Adding rounds', associatedLayout: 'Start', events: [always(add('Round'))] },
    ],
    externalLayouts: [{ name: 'More', associatedLayout: 'Start', instances: [{ name: 'Rock', x: 1 }] }],
  });
  played = await playProject(project);
});
afterAll(async () => {
  await played?.close();
  await closeBrowser();
});

test.each(cases)('%s', async (title, _events, expected, { frames = 1, messages = [] } = {}) => {
  const earlier = played.messages.length;
  expect(await played.playScene(title, frames, Object.keys(expected))).toEqual(expected);
  const said = played.messages.slice(earlier);
  expect(said).toEqual(messages.map((message) => expect.stringMatching(message)));
});
