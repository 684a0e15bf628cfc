import { afterAll, beforeAll, expect, test } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { closeBrowser } from '../testing/openPage';
import { type PlayedGame, playProject } from '../testing/playProject';
import { fillProject, stage } from '../testing/stage';
import { action, always, condition, event, join, not, once, when } from '../testing/writeEvents';

type Parameter = [name: string, type: string, extraInfo?: string];
const makeFunction = (
  name: string,
  parameters: Parameter[],
  events: JsonRecord[],
  more: JsonRecord = {},
): JsonRecord => ({
  name,
  functionType: 'Action',
  parameters: parameters.map(([parameter, type, extraInfo = '']) => ({ name: parameter, type, extraInfo })),
  events,
  ...more,
});
const number = (name: string, value = 0) => ({ name, type: 'number', value });
const property = (name: string, type: string, value: string, more: JsonRecord = {}) => ({
  name,
  type,
  value,
  ...more,
});
const set = (name: string, value: string, operator = '=') =>
  action('SetNumberVariable', name, operator, value);
const is = (value: string, operator: string, other: string) =>
  condition('BuiltinCommonInstructions::CompareNumbers', value, operator, other);
const returnNumber = (value: string) => action('SetReturnNumber', value);

/** Functions that the events of the scenes below call. */
const functions = [
  makeFunction(
    'Push',
    [
      ['Things', 'objectList'],
      ['Way', 'expression'],
    ],
    [
      when(
        [condition('NumberObjectVariable', 'Things', 'Value', '>', '1')],
        [action('SetX', 'Things', '+', 'Way')],
      ),
    ],
  ),
  makeFunction(
    'IsRich',
    [
      ['Owner', 'objectList'],
      ['Least', 'expression'],
    ],
    [
      event('forEach', [], [], {
        object: 'Owner',
        events: [
          when(
            [condition('NumberObjectVariable', 'Owner', 'Value', '>=', 'Least')],
            [action('SetReturnBoolean', 'yes')],
          ),
        ],
      }),
    ],
    { functionType: 'Condition' },
  ),
  makeFunction(
    'IsNamed',
    [['Name', 'string']],
    [
      event('jsCode', [], [], {
        inlineCode: ['eventsFunctionContext.returnValue = eventsFunctionContext.getArgument("Name").length;'],
      }),
    ],
    { functionType: 'Condition' },
  ),
  makeFunction('Double', [['Value', 'expression']], [always(returnNumber('Value * 2'))], {
    functionType: 'Expression',
  }),
  makeFunction(
    'Greet',
    [
      ['Who', 'string'],
      ['Loud', 'yesorno'],
    ],
    [
      always(action('SetReturnString', '"Hi " + Who')),
      when(
        [condition('BooleanVariable', 'Loud', 'True')],
        [action('SetReturnString', 'ToUpperCase("Hi " + Who)')],
      ),
    ],
    { functionType: 'Expression', expressionType: { type: 'string' } },
  ),
  makeFunction('Curve', [['Easing', 'easing']], [always(action('SetReturnString', 'Easing'))], {
    functionType: 'Expression',
    expressionType: { type: 'string' },
  }),
  makeFunction('Snap', [], [always(action('SetReturnString', 'Lab::Curve("Snappy")'))], {
    functionType: 'Expression',
    expressionType: { type: 'string' },
  }),
  makeFunction('Nothing', [], [], { functionType: 'Expression' }),
  makeFunction('Size', [['Of', 'variable']], [always(returnNumber('VariableChildCount(Of)'))], {
    functionType: 'Expression',
  }),
  makeFunction(
    'Spawn',
    [
      ['New', 'objectListOrEmptyIfJustDeclared'],
      ['Count', 'expression'],
    ],
    [event('repeat', [], [action('Create', 'New', '7', '0')], { repeatExpression: 'Count' })],
  ),
  makeFunction(
    'Spawn_high',
    [['New', 'objectListOrEmptyIfJustDeclared']],
    [always(action('Lab::Spawn', '', 'New', '2', '')), always(action('SetY', 'New', '=', '5'))],
  ),
  makeFunction(
    'Fill',
    [
      ['Target', 'variable'],
      ['Group', 'objectList'],
    ],
    [
      event('jsCode', [], [], {
        inlineCode: [
          'const { length } = eventsFunctionContext.getObjects("Group");',
          'eventsFunctionContext.getArgument("Target").setNumber(length);',
        ],
      }),
    ],
  ),
  makeFunction(
    'Later',
    [
      ['Moved', 'objectList'],
      ['To', 'expression'],
    ],
    [
      always(
        action('Wait', '0.02'),
        action('SetX', 'Moved', '=', 'To'),
        action('BuiltinAsync::EndAsynchronousFunction'),
      ),
    ],
    { async: true },
  ),
  makeFunction(
    'Vanish',
    [['Gone', 'objectList']],
    [always(action('Wait', '0.02'), action('Delete', 'Gone'))],
  ),
  makeFunction(
    'Count',
    [],
    [
      always(set('Calls', '1', '+'), set('AllCalls', '1', '+')),
      when([once()], [set('Calls', '100', '+')]),
      always(returnNumber('Calls + AllCalls / 1000')),
    ],
    { functionType: 'Expression' },
  ),
  makeFunction(
    'Nested',
    [['Those', 'objectList']],
    [always(action('Lab::Push', '', 'Those', 'Lab::Double(2)', ''))],
  ),
  makeFunction(
    'Where_is_it',
    [],
    [
      event('jsCode', [], [], {
        inlineCode: ['runtimeScene.getVariables().get("Log").setString(new Error("Here").stack);'],
      }),
    ],
  ),
  makeFunction(
    'Restrain',
    [
      ['Walker', 'objectList'],
      ['Part', 'behavior', 'TopDownMovementBehavior::TopDownMovementBehavior'],
      ['Part', 'objectList'],
      ['Part', 'behavior', 'Lab::Health'],
      ['Most', 'expression'],
    ],
    [
      always(
        action(
          'TopDownMovementBehavior::TopDownMovementBehavior::SetMaxSpeed',
          'Walker',
          'Part',
          '=',
          'Most',
        ),
        action('Lab::Health::SetLevel', 'Part', 'Part', '=', 'Most', ''),
      ),
    ],
  ),
  makeFunction(
    'Collect',
    [
      ['Things', 'objectList'],
      ['Collector', 'objectList'],
    ],
    ['1', '10'].map((factor) =>
      event('forEach', [], [action('Delete', 'Things')], {
        object: 'Things',
        events: [always(action('SetX', 'Collector', '+', `Things.Value * ${factor}`))],
      }),
    ),
  ),
  makeFunction(
    'Raise_all',
    [['Those', 'objectList']],
    [
      when(
        [condition('AjoutObjConcern', 'Those')],
        [],
        event('forEach', [], [action('SetY', 'Those', '+', '1')], { object: 'Those' }),
      ),
    ],
  ),
  makeFunction(
    'Push_nearest',
    [
      ['One', 'objectList'],
      ['Other', 'objectList'],
    ],
    [
      when(
        [
          condition('NumberObjectVariable', 'Both', 'Value', '>', '1'),
          condition('PickNearest', 'Both', '0', '0'),
        ],
        [action('SetX', 'Both', '+', '5')],
      ),
    ],
    { objectGroups: [{ name: 'Both', objects: ['One', 'Other'] }] },
  ),
  makeFunction(
    'Move_and_add',
    [
      ['One', 'objectList'],
      ['Other', 'objectList'],
    ],
    [
      when(
        [condition('AjoutObjConcern', 'Both')],
        [action('SetX', 'One', '+', '1'), action('SetX', 'Other', '+', '10')],
      ),
      always(
        action('Create', 'Both', '7', '0'),
        action('Lab::Spawn', '', 'Both', '1', ''),
        action('SetY', 'One', '+', '1'),
        action('SetY', 'Other', '+', '10'),
      ),
    ],
    { objectGroups: [{ name: 'Both', objects: ['One', 'Other'] }] },
  ),
  makeFunction('Begins', [], [when([once()], [action('SetReturnBoolean', 'yes')])], {
    functionType: 'Condition',
  }),
  makeFunction('Begins_elsewhere', [], [event('link', [], [], { target: 'Beginning' })], {
    functionType: 'Condition',
  }),
  makeFunction(
    'Pays',
    [['From', 'variable']],
    [
      event('jsCode', [], [], { inlineCode: ['eventsFunctionContext.getArgument("From").setNumber(100);'] }),
      always(action('SetReturnBoolean', 'yes')),
    ],
    { functionType: 'Condition' },
  ),
  makeFunction('onScenePreEvents', [], [always(set('Frames', '1', '+'))]),
  makeFunction('Frames', [], [always(returnNumber('Frames'))], { functionType: 'Expression' }),
];

const own: Parameter[] = [
  ['Object', 'object'],
  ['Behavior', 'behavior', 'Lab::Health'],
];
const health = {
  name: 'Health',
  propertyDescriptors: [
    property('Points', 'Number', '10'),
    property('Hurt', 'Boolean', 'false'),
    property('Luck', 'Number', '4'),
    property('Movement', 'Behavior', '', {
      extraInformation: ['TopDownMovementBehavior::TopDownMovementBehavior'],
    }),
  ],
  sharedPropertyDescriptors: [property('Deaths', 'Number', '0')],
  eventsFunctions: [
    makeFunction('onCreated', own, [always(set('Points', '5', '+'))]),
    makeFunction('doStepPreEvents', own, [
      when([condition('BooleanVariable', 'Hurt', 'True'), once()], [set('Points', '1', '-')]),
    ]),
    makeFunction('Level', own, [always(returnNumber('Points'))], { functionType: 'ExpressionAndCondition' }),
    makeFunction(
      'SetLevel',
      [],
      [
        when([is('Value', '<=', '0')], [set('Deaths', '1', '+'), action('Delete', 'Object')]),
        always(set('Points', 'Value')),
      ],
      { functionType: 'ActionWithOperator', getterName: 'Level' },
    ),
    makeFunction(
      'Hit',
      [
        ...own,
        ['Attacker', 'objectList'],
        ['By', 'expression'],
        // Called like the behavior that this one needs on its own object.
        ['Movement', 'behavior', 'TopDownMovementBehavior::TopDownMovementBehavior'],
      ],
      [
        always(
          action('SetBooleanVariable', 'Hurt', 'True'),
          set('Points', 'Attacker.Value * By', '-'),
          action(
            'TopDownMovementBehavior::TopDownMovementBehavior::SetMaxSpeed',
            'Object',
            'Movement',
            '=',
            '3',
          ),
        ),
      ],
    ),
    makeFunction(
      'Take',
      [...own, ['Item', 'objectList']],
      [when([condition('X', 'Item', '>', '0')], [action('Delete', 'Item'), set('Points', '1', '+')])],
    ),
    makeFunction(
      'IsRightOf',
      [...own, ['Others', 'objectList']],
      [when([condition('X', 'Others', '<', 'Object.X()')], [action('SetReturnBoolean', 'yes')])],
      { functionType: 'Condition' },
    ),
    makeFunction('Copy', own, [
      event('jsCode', [], [], { inlineCode: ['eventsFunctionContext.createObject("Object");'] }),
    ]),
    makeFunction('Ask', own, [always(action('Lab::Where_is_it', '', ''))]),
    makeFunction('Deaths', own, [always(returnNumber('Deaths'))], { functionType: 'Expression' }),
    // Tests would read the property under this name.
    makeFunction('PropertyLuck', own, [always(returnNumber('Luck * 2'))], { functionType: 'Expression' }),
    makeFunction('Cursor', own, [always(returnNumber('CursorX()'))], { functionType: 'Expression' }),
  ],
};

const card = {
  name: 'Card',
  propertyDescriptors: [property('Bonus', 'Number', '3')],
  defaultVariant: {
    area: { minX: 0, minY: 0, minZ: 0, maxX: 100, maxY: 50, maxZ: 0 },
    objects: [
      {
        name: 'Title',
        type: 'TextObject::Text',
        content: { text: 'Card' },
        behaviors: [{ name: 'Health', type: 'Lab::Health' }],
      },
      { name: 'Rock', type: 'TextObject::Text', content: { text: 'A child' } },
      { name: 'Card', type: 'TextObject::Text', content: { text: 'Another' } },
    ],
    layers: [{ name: '' }, { name: 'Glow' }],
    instances: [{ name: 'Title', x: 10, y: 5 }],
  },
  eventsFunctions: [
    makeFunction(
      'onCreated',
      [['Object', 'object', 'Lab::Card']],
      [always(action('SetX', 'Title', '+', 'Bonus'))],
    ),
    makeFunction(
      'Add',
      [
        ['Object', 'object', 'Lab::Card'],
        ['Text', 'string'],
      ],
      [
        always(
          action('Create', 'Title', '50', '5'),
          action('TextContainerCapability::TextContainerBehavior::SetValue', 'Title', 'Text', '=', 'Text'),
          action('SetAngle', 'Object', '+', '10'),
        ),
      ],
    ),
    makeFunction(
      'Deal',
      [
        ['Object', 'object', 'Lab::Card'],
        ['Dealt', 'objectListOrEmptyIfJustDeclared'],
      ],
      [
        always(action('Lab::Spawn', '', 'Dealt', '1', ''), action('Create', 'Dealt', '8', '0')),
        event('jsCode', [], [], { inlineCode: ['eventsFunctionContext.createObject("Dealt");'] }),
        always(action('SetY', 'Dealt', '=', 'SceneInstancesCount(Dealt)')),
      ],
    ),
    makeFunction(
      'Double',
      [
        ['Object', 'object', 'Lab::Card'],
        ['Doubled', 'objectList'],
      ],
      [
        always(
          action('Create', 'Doubled', '8', '0'),
          action('AjoutObjConcern', 'Doubled'),
          action('SetY', 'Doubled', '=', 'SceneInstancesCount(Doubled)'),
        ),
        event('jsCode', [], [], { inlineCode: ['eventsFunctionContext.createObject("Doubled");'] }),
        always(action('Lab::Raise_all', '', 'Doubled', ''), action('Create', 'Rock', '1', '1')),
      ],
    ),
    makeFunction(
      'Copy',
      [['Object', 'object', 'Lab::Card']],
      [
        always(action('Create', 'Object', '30', '0'), action('Lab::Health::Copy', 'Title', 'Health', '')),
        always(
          action('SetAngle', 'Object', '=', 'SceneInstancesCount(Object) * 10 + SceneInstancesCount(Title)'),
        ),
      ],
    ),
    makeFunction(
      'Titles',
      [['Object', 'object', 'Lab::Card']],
      [always(returnNumber('SceneInstancesCount(Title) * 100 + Title.X()'))],
      { functionType: 'Expression' },
    ),
    makeFunction(
      'Dim',
      [['Object', 'object', 'Lab::Card']],
      [
        always(action('HideLayer', '"Glow"')),
        when(
          [condition('LayerVisible', '""'), not(condition('LayerVisible', '"Glow"'))],
          [
            action('SetX', 'Title', '=', 'CursorX()'),
            returnNumber('Title.X() + Title.Health::Cursor() / 100'),
          ],
        ),
      ],
      { functionType: 'Expression' },
    ),
  ],
};

const coinIs = (value: string) => condition('NumberObjectVariable', 'Coin', 'Value', '=', value);
const log = (text: string) => action('SetStringVariable', 'Log', '+', text);
type Case = [title: string, events: JsonRecord[], expected: Record<string, unknown>, frames?: number];
const cases: Case[] = [
  [
    'an expression called like the reader of a property',
    [always(set('Result', 'Hero.Health::PropertyLuck()'))],
    { Result: 8 },
  ],
  [
    'an action gets the picked instances',
    [when([not(coinIs('2'))], [action('Lab::Push', '', 'Coin', '5', '')])],
    { 'Coin.x': [100, 200, 305] },
  ],
  [
    'an action for a group, called by another function',
    [always(action('Lab::Nested', '', 'Things', ''))],
    { 'Coin.x': [100, 204, 304], 'Rock.x': [4] },
  ],
  [
    'a condition',
    [
      when([condition('Lab::IsRich', '', 'Coin', '3', '')], [set('Result', '1', '+')]),
      when([coinIs('1'), condition('Lab::IsRich', '', 'Coin', '3', '')], [set('Result', '10', '+')]),
      when([not(condition('Lab::IsRich', '', 'Coin', '9', ''))], [set('Result', '100', '+')]),
    ],
    { Result: 101 },
  ],
  [
    'a condition in JavaScript that returns a number, next to "trigger once"',
    [when([join('Or', condition('Lab::IsNamed', '', '"Ada"', ''), once())], [set('Result', '1', '+')])],
    { Result: 2 },
    2,
  ],
  [
    'expressions',
    [
      always(
        set('Result', 'Lab::Double(3) + Lab::Nothing() + Lab::Size(List)'),
        log('Lab::Greet("Ada", yes) + Lab::Greet("you", no) + Lab::Snap()'),
      ),
    ],
    { Result: 9, Log: 'HI ADAHi youcubic-bezier(0, 1, 0, 1)' },
  ],
  [
    'what a function creates is picked by its caller',
    [always(action('Lab::Spawn', '', 'Coin', '2', ''), action('SetY', 'Coin', '=', '1'))],
    { 'Coin.y': [100, 100, 100, 1, 1], 'Coin.x': [100, 200, 300, 7, 7] },
  ],
  [
    'what it creates through another function is picked by both',
    [always(action('Lab::Spawn_high', '', 'Coin', ''), action('SetX', 'Coin', '+', '50'))],
    { 'Coin.y': [100, 100, 100, 5, 5], 'Coin.x': [100, 200, 300, 57, 57] },
  ],
  [
    'a custom object creates the objects that it is given, where those are',
    [
      always(
        action('Create', 'Card', '0', '0'),
        action('Lab::Card::Deal', 'Card', 'Coin', ''),
        action('SetX', 'Coin', '+', '50'),
      ),
    ],
    { 'Coin.y': [100, 100, 100, 6, 6, 6], 'Coin.x': [100, 200, 300, 57, 58, 50] },
  ],
  [
    'also if it has a child of that name',
    [
      always(
        action('Create', 'Card', '0', '0'),
        action('Lab::Card::Double', 'Card', 'Rock', ''),
        action('Lab::Card::Copy', 'Card', ''),
        set('Result', 'PickedInstancesCount(Rock)'),
      ),
    ],
    { 'Rock.x': [0, 8, 0], 'Rock.y': [3, 3, 1], 'Card.x': [0, 30], 'Card.angle': [22, 0], Result: 3 },
  ],
  [
    'also through another function, without any instance',
    [always(action('Create', 'Card', '0', '0'), action('Lab::Card::Deal', 'Card', 'Rock', ''))],
    { 'Rock.x': [0, 7, 8, 0], 'Rock.y': [300, 4, 4, 4] },
  ],
  [
    "a function sees what its caller's event has deleted, but not what its own earlier events have",
    [when([coinIs('2')], [action('Delete', 'Coin'), action('Lab::Collect', '', 'Things', 'Hero', '')])],
    { 'Hero.x': [12], 'Coin.x': [100, 300] },
  ],
  [
    'a function picks instances that it was not given',
    [when([coinIs('2')], [action('Lab::Raise_all', '', 'Coin', '')])],
    { 'Coin.y': [101, 101, 101] },
  ],
  [
    'a function is given behaviors of the same name for two objects',
    [
      always(
        action('Lab::Restrain', '', 'Hero', 'Walking', 'Hero', 'Health', '7', ''),
        log('ToString(Hero.Health::Level()) + "," + ToString(Hero.Walking::MaxSpeed())'),
      ),
    ],
    { Log: '7,7' },
  ],
  [
    'a function is given the same object for both members of a group',
    [always(action('Lab::Push_nearest', '', 'Coin', 'Coin', ''))],
    { 'Coin.x': [100, 205, 300] },
  ],
  [
    'what it picks and creates for such a group is picked for both members',
    [always(action('Lab::Move_and_add', '', 'Coin', 'Coin', ''))],
    { 'Coin.x': [111, 211, 311, 7, 7], 'Coin.y': [100, 100, 100, 11, 11] },
  ],
  ['JavaScript in a function', [always(action('Lab::Fill', '', 'Result', 'Things', ''))], { Result: 4 }],
  [
    'events wait for an asynchronous function',
    [
      when(
        [condition('DepartScene'), coinIs('1')],
        [action('Lab::Later', '', 'Coin', '5', ''), log('ToString(Coin.X())')],
      ),
      when([condition('DepartScene')], [log('"first "')]),
    ],
    { Log: 'first 5' },
    5,
  ],
  [
    'a function that waits goes on with what it was given, without what its caller has created since',
    [
      when(
        [condition('DepartScene'), coinIs('1')],
        [action('Lab::Vanish', '', 'Coin', ''), action('Create', 'Coin', '7', '0')],
      ),
    ],
    { 'Coin.x': [200, 300, 7] },
    5,
  ],
  [
    'variables of the extension, and triggers of its functions',
    [always(set('Result', 'Lab::Count()'))],
    { Result: 103.003 },
    3,
  ],
  [
    'an "or" asks functions in each frame if they have triggers, and others only when needed',
    [
      always(set('Result', '1', '+')),
      when([join('Or', is('Result', '<', '3'), condition('Lab::Begins', '', ''))], [log('"a"')]),
      when([join('Or', is('Result', '<', '3'), is('Lab::Count()', '>', '103'))], [log('"b"')]),
      when([join('Or', is('Result', '<', '3'), condition('Lab::Pays', '', 'Result', ''))], [log('"c"')]),
      when([join('Or', is('Result', '<', '3'), condition('Lab::Begins_elsewhere', '', ''))], [log('"d"')]),
    ],
    { Log: 'abcdabcdbc', Result: 100 },
    3,
  ],
  ['functions that the game calls by itself', [always(set('Result', 'Lab::Frames()'))], { Result: 3 }, 3],
  [
    'a behavior has its own values, and others of all',
    [
      when(
        [condition('DepartScene')],
        [
          action('Lab::Health::Hit', 'Hero', 'Health', 'Coin', '2', 'Rolling', ''),
          log('ToString(Hero.Health::Level()) + "," + ToString(Hero.Walking::MaxSpeed()) + ","'),
        ],
      ),
      when(
        [condition('Lab::Health::Level', 'Hero', 'Health', '=', '12', '')],
        [
          log('"down"'),
          action('Lab::Health::SetLevel', 'Hero', 'Health', '-', '2', ''),
          set('Result', 'Hero.Health::Level()'),
        ],
      ),
    ],
    { Log: '13,3,down', Result: 10 },
    4,
  ],
  [
    'a behavior deletes its object',
    [
      when(
        [condition('DepartScene')],
        [action('Create', 'Hero', '0', '0'), action('Lab::Health::SetLevel', 'Hero', 'Health', '=', '0', '')],
      ),
      always(set('Result', 'Hero.Health::Deaths() + SceneInstancesCount(Hero) * 10')),
    ],
    { Result: 11 },
    2,
  ],
  [
    'a condition compares an instance with all that were picked before',
    [
      always(action('Create', 'Hero', '20', '0'), action('Create', 'Hero', '10', '0')),
      when(
        [condition('Lab::Health::IsRightOf', 'Hero', 'Health', 'Hero', '')],
        [action('SetX', 'Hero', '+', '100')],
      ),
    ],
    { 'Hero.x': [0, 120, 110] },
  ],
  [
    'what an action deletes for one instance is gone for the next, but not for later actions',
    [
      always(action('Create', 'Hero', '0', '0')),
      always(
        action('Lab::Health::Take', 'Hero', 'Health', 'Coin', ''),
        action('SetX', 'Hero', '=', 'Hero.Health::Level()'),
        set('Result', 'Coin.Value'),
      ),
    ],
    { 'Hero.x': [16, 15], 'Coin.x': [], Result: 1 },
  ],
  [
    'a custom object works with its children',
    [
      always(action('Create', 'Card', '0', '0'), set('Result', 'Card.Titles()')),
      always(action('Lab::Card::Add', 'Card', '"New"', ''), log('ToString(Card.Titles())')),
    ],
    { Result: 113, Log: '213', 'Card.angle': [10] },
  ],
  [
    'a custom object and the behaviors of its children use its layers and coordinates',
    [
      always(action('Create', 'Card', '200', '0'), set('Result', 'Card.Dim() + Lab::Double(CursorX())')),
      when([condition('LayerVisible', '""')], [log('"shown"')]),
    ],
    { Result: -202, Log: 'shown' },
  ],
];

let played: PlayedGame;
beforeAll(async () => {
  const errors: Case = ['Errors', [always(action('Lab::Health::Ask', 'Hero', 'Health', ''))], {}];
  const layouts = [...cases, errors].map(([title, events]) => {
    const layout = stage(title, events) as JsonRecord & { objects: JsonRecord[] };
    const [hero, ...others] = layout.objects as [JsonRecord, ...JsonRecord[]];
    const behaviors = [
      ...(hero['behaviors'] as JsonRecord[]),
      { name: 'Health', type: 'Lab::Health', content: { Movement: 'Walking' } },
    ];
    return { ...layout, objects: [{ ...hero, behaviors }, ...others, { name: 'Card', type: 'Lab::Card' }] };
  });
  const project = ProjectHelper.createNewVNRTProject();
  fillProject(project, layouts, {
    externalEvents: [{ name: 'Beginning', events: [when([once()], [action('SetReturnBoolean', 'yes')])] }],
    eventsFunctionsExtensions: [
      {
        name: 'Lab',
        sceneVariables: [number('Calls'), number('Frames')],
        globalVariables: [number('AllCalls')],
        namedEasings: [{ name: 'Snappy', x1: 0, y1: 1, x2: 0, y2: 1 }],
        eventsFunctions: functions,
        eventsBasedBehaviors: [health],
        // The second shares its name with the behavior.
        eventsBasedObjects: [card, { name: 'Health' }],
      },
    ],
  });
  played = await playProject(project);
});
afterAll(async () => {
  await played?.close();
  await closeBrowser();
});

test.each(cases)('%s', async (title, _events, expected, frames = 1) => {
  expect(await played.playScene(title, frames, Object.keys(expected))).toEqual(expected);
  expect(played.messages).toEqual([]);
});

test('errors have a stack with the function names that the editor parses', async () => {
  const { Log } = await played.playScene('Errors', 1, ['Log']);
  const names = String(Log).match(/(?<=^\s*at )[^\s(]+/gm);
  const readable = names?.filter((name) => /^vnrt|^userFunc0x/.test(name));
  expect(readable).toEqual([
    expect.stringMatching(/^userFunc0x/),
    'vnrt.evtsExt__Lab__Where_95is_95it.func',
    'vnrt.evtsExt__Lab__Health.Behavior.AskContext.func',
  ]);
});
