import { afterAll, expect, test } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import type { JsonRecord } from '../serialization/json';
import { drawing } from '../testing/drawing';
import { closeBrowser } from '../testing/openPage';
import { type PlayedGame, playProject } from '../testing/playProject';
import { action, always, condition, event, join, not, once, otherwise, when } from '../testing/writeEvents';

/* Small games as users make them, where everything works together: played with real keys, a mouse and a finger. */

const tile = (size: number) => drawing(size, size, `<rect width="${size}" height="${size}" fill="#4f7cff"/>`);
const images = [16, 32, 64].map((size) => ({ kind: 'image', name: `${size}`, file: tile(size) }));

const number = (name: string, value = 0) => ({ name, type: 'number', value });
const text = (name: string, value = '') => ({ name, type: 'string', value });
const boolean = (name: string) => ({ name, type: 'boolean', value: false });
const structure = (name: string, ...children: JsonRecord[]) => ({ name, type: 'structure', children });
const sprite = (name: string, size: 16 | 32 | 64, more: JsonRecord = {}): JsonRecord => ({
  name,
  type: 'Sprite',
  animations: [{ directions: [{ sprites: [{ image: `${size}` }] }] }],
  ...more,
});
const at = (name: string, x: number, y: number, ...initialVariables: JsonRecord[]) => ({
  name,
  x,
  y,
  initialVariables,
});

const set = (name: string, operator: string, value: string) =>
  action('SetNumberVariable', name, operator, value);
const write = (name: string, value: string) => action('SetStringVariable', name, '=', value);
const setOf = (object: string, name: string, operator: string, value: string) =>
  action('SetNumberObjectVariable', object, name, operator, value);
const has = (object: string, name: string, operator: string, value: string) =>
  condition('NumberObjectVariable', object, name, operator, value);
const is = (value: string, operator: string, other: string) =>
  condition('BuiltinCommonInstructions::CompareNumbers', value, operator, other);
const touches = (object: string, other: string) => condition('Collision', object, other);
const starts = condition('DepartScene');

const play = (layouts: JsonRecord[], more: JsonRecord = {}): Promise<PlayedGame> => {
  const project = ProjectHelper.createNewVNRTProject();
  project.load({
    resources: { resources: images },
    layouts: layouts.map((layout) => ({ layers: [{ name: '' }], ...layout })),
    ...more,
  });
  return playProject(project);
};
/** Closes a game, and checks that it logged no errors. */
async function end(game: PlayedGame): Promise<void> {
  expect(game.messages).toEqual([]);
  await game.close();
}
afterAll(closeBrowser);

test('a shooter: the ship fires while a key is held, and shots take enemies apart', async () => {
  const game = await play([
    {
      name: 'Space',
      variables: [number('Score'), number('Level', 1)],
      objects: [
        sprite('Ship', 32),
        sprite('Shot', 16, {
          behaviors: [{ name: 'End', type: 'DestroyOutsideBehavior::DestroyOutside' }],
        }),
        sprite('Enemy', 32, { variables: [number('Health', 2)] }),
      ],
      instances: [at('Ship', 384, 500)],
      events: [
        when([starts], [action('ResetTimer', '"spawn"'), action('ResetObjectTimer', 'Ship', '"fire"')]),
        when(
          [
            condition('KeyFromTextPressed', '"Space"'),
            condition('ObjectTimer', 'Ship', '"fire"', '>=', '0.2'),
          ],
          [
            action('Create', 'Shot', 'Ship.CenterX() - 8', 'Ship.Y() - 16'),
            action('AddForceAngle', 'Shot', '-90', '600', '1'),
            action('ResetObjectTimer', 'Ship', '"fire"'),
          ],
        ),
        when(
          [condition('CompareTimer', '"spawn"', '>=', '0.5')],
          [
            action('Create', 'Enemy', 'RandomInRange(380, 388)', '-32'),
            action('AddForce', 'Enemy', '0', '100 * Level', '1'),
            action('ResetTimer', '"spawn"'),
          ],
        ),
        when(
          [touches('Shot', 'Enemy')],
          [action('Delete', 'Shot'), setOf('Enemy', 'Health', '-', '1')],
          when([has('Enemy', 'Health', '<=', '0')], [action('Delete', 'Enemy'), set('Score', '+', '10')]),
        ),
        when([is('Score', '>=', 'Level * 50'), once()], [set('Level', '+', '1')]),
      ],
    },
  ]);
  await game.page.keyboard.down('Space');
  await game.run(600, false);
  const { Score, Level } = await game.look(['Score', 'Level']);
  expect(Score).toBeGreaterThanOrEqual(150);
  expect(Level).toBe(1 + Math.floor(Number(Score) / 50));
  await game.page.keyboard.up('Space');
  await game.run(120, false);
  expect(await game.look(['Shot.x']), 'what left the screen is gone').toEqual({ 'Shot.x': [] });
  await end(game);
});

test('a puzzle: a menu leads to the board, clicks turn lights on, and a pause covers it', async () => {
  const clicked = (object: string) => [
    condition('MouseButtonReleased', '"Left"'),
    condition('IsCursorOnObject', object),
  ];
  const tileVariables = [number('Row'), number('Column'), boolean('Lit')];
  const makeTile = [
    action('Create', 'Tile', '50 + Column * 70', '50 + Row * 70'),
    setOf('Tile', 'Row', '=', 'Row'),
    setOf('Tile', 'Column', '=', 'Column'),
  ];
  const repeat = (variable: string, actions: JsonRecord[], events: JsonRecord[] = []) =>
    event('repeat', [], actions, {
      repeatExpression: '3',
      loopIndexVariable: variable,
      variables: [number(variable)],
      events,
    });
  const game = await play([
    {
      name: 'Menu',
      objects: [sprite('Start', 64)],
      instances: [at('Start', 100, 100)],
      events: [when(clicked('Start'), [action('Scene', '"Board"')])],
    },
    {
      name: 'Board',
      variables: [boolean('Won'), boolean('Back'), number('Row'), number('Column')],
      objects: [sprite('Tile', 64, { variables: tileVariables }), sprite('Pause', 32)],
      instances: [at('Pause', 700, 10)],
      events: [
        when([starts], [], repeat('Row', [], [repeat('Column', makeTile)])),
        when(
          clicked('Tile'),
          [set('Row', '=', 'Tile.Row'), set('Column', '=', 'Tile.Column')],
          when(
            [condition('AjoutObjConcern', 'Tile')],
            [],
            event(
              'forEach',
              [is('Abs(Tile.Row - Row) + Abs(Tile.Column - Column)', '<=', '1')],
              [action('SetBooleanObjectVariable', 'Tile', 'Lit', 'Toggle')],
              { object: 'Tile' },
            ),
          ),
        ),
        when(
          [join('Not', condition('BooleanObjectVariable', 'Tile', 'Lit', 'False'))],
          [action('SetBooleanVariable', 'Won', 'True')],
        ),
        when(clicked('Pause'), [action('PushScene', '"Pause"')]),
        when([condition('SceneJustResumed')], [action('SetBooleanVariable', 'Back', 'True')]),
      ],
    },
    {
      name: 'Pause',
      objects: [sprite('Continue', 32)],
      instances: [at('Continue', 700, 10)],
      events: [when(clicked('Continue'), [action('PopScene')])],
    },
  ]);
  const click = async (x: number, y: number) => {
    await game.page.mouse.move(x, y);
    await game.page.mouse.down();
    await game.run(1);
    await game.page.mouse.up();
    await game.run(2);
  };
  const getScenes = () =>
    game.page.evaluate('gamePage.game.getSceneStack()._stack.map((scene) => scene.getName()).join()');
  await click(130, 130);
  await expect.poll(getScenes).toBe('Board');
  await game.run(1);
  for (const [column, row] of [
    [0, 0],
    [2, 0],
    [0, 2],
    [2, 2],
  ] as const)
    await click(80 + column * 70, 80 + row * 70);
  expect(await game.look(['Won'])).toEqual({ Won: false });
  await click(150, 150);
  expect(await game.look(['Won'])).toEqual({ Won: true });
  await click(715, 25);
  await expect.poll(getScenes).toBe('Board,Pause');
  await click(715, 25);
  expect(await game.look(['Won', 'Back'])).toEqual({ Won: true, Back: true });
  await end(game);
});

test('pieces are dragged with a finger into their slots, or go back home', async () => {
  const drag = { name: 'Drag', type: 'DraggableBehavior::Draggable' };
  const game = await play([
    {
      name: 'Shapes',
      variables: [number('Placed')],
      objects: [
        sprite('Piece', 32, { variables: [number('Kind'), number('Home')], behaviors: [drag] }),
        sprite('Slot', 64, { variables: [number('Kind')] }),
      ],
      instances: [1, 2].flatMap((kind) => [
        at('Slot', kind * 150, 100, number('Kind', kind)),
        at('Piece', 600 - kind * 100, 400, number('Kind', kind), number('Home', 600 - kind * 100)),
      ]),
      events: [
        when(
          [condition('DraggableBehavior::WasJustDropped', 'Piece', 'Drag')],
          [],
          when(
            [touches('Piece', 'Slot'), is('Piece.Kind', '=', 'Slot.Kind')],
            [
              action('SetCenterPosition', 'Piece', 'Slot.CenterX()', 'Slot.CenterY()'),
              action('ActivateBehavior', 'Piece', 'Drag', 'no'),
              set('Placed', '+', '1'),
            ],
          ),
          otherwise([], [action('SetPosition', 'Piece', 'Piece.Home', '400')]),
        ),
      ],
    },
  ]);
  const screen = await game.page.context().newCDPSession(game.page);
  await screen.send('Emulation.setTouchEmulationEnabled', { enabled: true, maxTouchPoints: 2 });
  const touch = async (
    type: 'touchStart' | 'touchMove' | 'touchEnd',
    ...touchPoints: { x: number; y: number }[]
  ) => {
    await screen.send('Input.dispatchTouchEvent', { type, touchPoints });
    await game.run(1);
  };
  const move = async (x: number, y: number, toX: number, toY: number) => {
    await touch('touchStart', { x, y });
    await touch('touchMove', { x: (x + toX) / 2, y: (y + toY) / 2 });
    await touch('touchMove', { x: toX, y: toY });
    await touch('touchEnd');
    await game.run(5);
    return game.look(['Placed', 'Piece.x', 'Piece.y']);
  };
  expect(await move(510, 410, 180, 130)).toEqual({ Placed: 1, 'Piece.x': [166, 400], 'Piece.y': [116, 400] });
  expect(await move(410, 410, 180, 130), 'the wrong slot').toMatchObject({
    Placed: 1,
    'Piece.x': [166, 400],
  });
  expect(await move(180, 130, 500, 300), 'it stays where it is').toMatchObject({ 'Piece.x': [166, 400] });
  await end(game);
});

test('a text adventure: what the player types leads through rooms that are data', async () => {
  const room = (name: string, ...members: [string, string][]) =>
    structure(name, ...members.map(([key, value]) => text(key, value)));
  const startsWith = (value: string) => condition('StringVariable', 'Input', 'startsWith', value);
  const game = await play([
    {
      name: 'House',
      variables: [
        text('Room', 'hall'),
        text('Input'),
        text('Answer'),
        { name: 'Bag', type: 'array', children: [] },
        structure(
          'Rooms',
          room('hall', ['north', 'garden']),
          room('garden', ['south', 'hall'], ['item', 'key']),
        ),
      ],
      objects: [{ name: 'Entry', type: 'TextEntryObject::TextEntry' }],
      instances: [at('Entry', 0, 0)],
      events: [
        when(
          [condition('KeyFromTextJustPressed', '"Enter"')],
          [
            write('Input', 'ToLowerCase(TextTrim(Entry.String()))'),
            action('TextEntryObject::TextEntry::SetString', 'Entry', '=', '""'),
            write('Answer', '"?"'),
          ],
          event('standard', [startsWith('"go "')], [write('Way', 'TextPart(Input, 3, 100)')], {
            variables: [text('Way')],
            events: [
              when(
                [condition('VariableHasChild', 'Rooms[Room]', 'Way')],
                [write('Room', 'Rooms[Room][Way]'), write('Answer', 'Room')],
              ),
            ],
          }),
          when(
            [startsWith('"take "'), condition('VariableHasChild', 'Rooms[Room]', '"item"')],
            [
              action('AddStringToVariable', 'Bag', 'Rooms[Room].item'),
              action('RemoveChildFromVariable', 'Rooms[Room]', '"item"'),
              write('Answer', 'VariableToJSON(Bag)'),
            ],
          ),
        ),
      ],
    },
  ]);
  const answers: unknown[] = [];
  for (const command of ['take key', 'Go North ', 'take key', 'take key', 'go west', 'go south']) {
    await game.page.keyboard.type(command);
    await game.run(1);
    await game.page.keyboard.press('Enter');
    await game.run(2);
    answers.push((await game.look(['Answer']))['Answer']);
  }
  expect(answers).toEqual(['?', 'garden', '["key"]', '?', '?', 'hall']);
  await end(game);
});

test('levels come from external layouts, and walls keep the hero in', async () => {
  const readMap = (...rows: string[]) =>
    rows.flatMap((row, y) =>
      [...row].flatMap((sign, x) => {
        const name = { '#': 'Wall', o: 'Coin', '@': 'Hero' }[sign];
        return name ? [at(name, x * 64, y * 64)] : [];
      }),
    );
  const walk = {
    name: 'Walk',
    type: 'TopDownMovementBehavior::TopDownMovementBehavior',
    content: { rotateObject: false },
  };
  const game = await play(
    [
      {
        name: 'Game',
        objects: [sprite('Wall', 64), sprite('Coin', 32), sprite('Hero', 32, { behaviors: [walk] })],
        events: [
          when(
            [starts],
            [action('CreateObjectsFromExternalLayout', '"Level " + ToString(Level)', '100', '50')],
          ),
          always(action('Separate', 'Hero', 'Wall'), action('CentreCamera', 'Hero')),
          when([touches('Hero', 'Coin')], [action('Delete', 'Coin')]),
          when(
            [condition('SceneInstancesCount', 'Coin', '=', '0'), is('Level', '=', '1')],
            [set('Level', '+', '1'), action('Scene', '"Game"')],
          ),
        ],
      },
    ],
    {
      variables: [number('Level', 1)],
      externalLayouts: [
        { name: 'Level 1', associatedLayout: 'Game', instances: readMap('#####', '#@ o#', '#####') },
        { name: 'Level 2', associatedLayout: 'Game', instances: readMap('####', '#@ #', '#  #', '####') },
      ],
    },
  );
  await game.page.keyboard.down('ArrowRight');
  await game.run(300, false);
  expect(await game.look(['Hero.x', 'Hero.y'])).toEqual({ 'Hero.x': [100 + 3 * 64 - 32], 'Hero.y': [114] });
  await game.page.keyboard.down('ArrowDown');
  await game.run(120, false);
  expect(await game.look(['Hero.y'])).toEqual({ 'Hero.y': [50 + 3 * 64 - 32] });
  await end(game);
});

test('towers shoot at the nearest foe of a group, each at its own pace', async () => {
  const foe = (name: string, health: number) => sprite(name, 32, { variables: [number('Health', health)] });
  const game = await play([
    {
      name: 'Field',
      variables: [number('Gold'), text('Fallen')],
      objects: [foe('Wolf', 5), foe('Bear', 15), sprite('Tower', 64, { variables: [number('Ready')] })],
      objectsGroups: [{ name: 'Foes', objects: ['Wolf', 'Bear'] }],
      instances: [at('Tower', 300, 200), at('Tower', 500, 200), at('Bear', -60, 300), at('Wolf', 0, 300)],
      events: [
        always(action('SetX', 'Foes', '+', '60 * TimeDelta()')),
        event('forEach', [], [setOf('Tower', 'Ready', '-', 'TimeDelta()')], {
          object: 'Tower',
          events: [
            when(
              [
                has('Tower', 'Ready', '<=', '0'),
                condition('Distance', 'Tower', 'Foes', '200'),
                condition('PickNearest', 'Foes', 'Tower.CenterX()', 'Tower.CenterY()'),
              ],
              [setOf('Foes', 'Health', '-', '2'), setOf('Tower', 'Ready', '=', '0.25')],
            ),
          ],
        }),
        event(
          'forEach',
          [has('Foes', 'Health', '<=', '0')],
          [
            set('Gold', '+', '10'),
            action('SetStringVariable', 'Fallen', '+', 'Foes.ObjectName() + " "'),
            action('Delete', 'Foes'),
          ],
          { object: 'Foes' },
        ),
      ],
    },
  ]);
  await game.run(900, false);
  expect(await game.look(['Gold', 'Fallen', 'Wolf.x', 'Bear.x'])).toEqual({
    Gold: 20,
    Fallen: 'Wolf Bear ',
    'Wolf.x': [],
    'Bear.x': [],
  });
  await end(game);
});

test('actors of a scene wait each for themselves, until the last one leaves it', async () => {
  const say = (value: string) => action('SetStringVariable', 'Log', '+', value);
  const game = await play(
    [
      {
        name: 'Intro',
        objects: [sprite('Actor', 32, { variables: [number('Number')] })],
        instances: [1, 2].map((value) => at('Actor', value * 100, 0, number('Number', value))),
        events: [
          when(
            [starts],
            [],
            event(
              'forEach',
              [],
              [
                action('Wait', 'Actor.Number * 0.1'),
                action('SetY', 'Actor', '=', '50 * Actor.Number'),
                say('ToString(Actor.Number)'),
                action('Wait', '0.15'),
                say('"," + ToString(Actor.Number)'),
              ],
              {
                object: 'Actor',
                events: [when([has('Actor', 'Number', '=', '2')], [action('Scene', '"Next"')])],
              },
            ),
          ),
          when([is('TimeFromStart()', '>', '0.05'), once()], [action('Create', 'Actor', '300', '0')]),
        ],
      },
      { name: 'Next', events: [when([starts], [say('"!"')])] },
    ],
    { variables: [text('Log')] },
  );
  // It would still be loading while the frames run.
  await game.page.evaluate(
    'gamePage.game.resources.preloadScenes(gamePage.game.data, gamePage.game.data.layouts)',
  );
  await game.run(15, false);
  expect(await game.look(['Actor.y'])).toEqual({ 'Actor.y': [50, 100, 0] });
  await game.run(15, false);
  expect(await game.page.evaluate('gamePage.game.getVariables().get("Log").getAsString()')).toBe('12,1,2!');
  await end(game);
});

test('a health bar made of events follows a behavior made of events', async () => {
  const property = (name: string, value: string) => ({ name, type: 'Number', value });
  const makeFunction = (name: string, own: string[][], events: JsonRecord[], more: JsonRecord = {}) => ({
    name,
    functionType: 'Action',
    parameters: own.map(([parameter, type, extraInfo = '']) => ({ name: parameter, type, extraInfo })),
    events,
    ...more,
  });
  const ofHealth = [
    ['Object', 'object'],
    ['Behavior', 'behavior', 'Fight::Health'],
  ];
  const ofBar = [['Object', 'object', 'Fight::Bar']];
  const health = {
    name: 'Health',
    propertyDescriptors: [property('Points', '10'), property('Most', '10')],
    eventsFunctions: [
      makeFunction('Hit', [...ofHealth, ['Damage', 'expression']], [always(set('Points', '-', 'Damage'))]),
      makeFunction(
        'IsDead',
        ofHealth,
        [when([condition('NumberVariable', 'Points', '<=', '0')], [action('SetReturnBoolean', 'yes')])],
        { functionType: 'Condition' },
      ),
      makeFunction('Part', ofHealth, [always(action('SetReturnNumber', 'Points / Most'))], {
        functionType: 'Expression',
      }),
    ],
  };
  const setWidth = (object: string, value: string) =>
    action('ResizableCapability::ResizableBehavior::SetWidth', object, 'Resizable', '=', value);
  const bar = {
    name: 'Bar',
    propertyDescriptors: [property('Part', '1')],
    defaultVariant: {
      area: { minX: 0, minY: 0, minZ: 0, maxX: 64, maxY: 16, maxZ: 0 },
      objects: [sprite('Fill', 64)],
      layers: [{ name: '' }],
      instances: [{ name: 'Fill', customSize: true, width: 64, height: 16 }],
    },
    eventsFunctions: [
      makeFunction(
        'Show',
        [...ofBar, ['Value', 'expression']],
        [always(set('Part', '=', 'Clamp(Value, 0, 1)'))],
      ),
      makeFunction('doStepPostEvents', ofBar, [always(setWidth('Fill', 'Part * 64'))]),
    ],
  };
  const game = await play(
    [
      {
        name: 'Arena',
        objects: [
          sprite('Foe', 32, { behaviors: [{ name: 'Health', type: 'Fight::Health' }] }),
          { name: 'Bar', type: 'Fight::Bar' },
        ],
        instances: [at('Foe', 100, 100), at('Foe', 300, 100)],
        events: [
          when(
            [starts],
            [],
            event('forEach', [], [action('Create', 'Bar', 'Foe.X() - 16', 'Foe.Y() - 24')], {
              object: 'Foe',
            }),
          ),
          when(
            [condition('KeyFromTextJustPressed', '"Space"'), condition('PickNearest', 'Foe', '0', '0')],
            [action('Fight::Health::Hit', 'Foe', 'Health', '4', '')],
          ),
          event('forEach', [], [], {
            object: 'Foe',
            events: [
              when(
                [condition('PickNearest', 'Bar', 'Foe.CenterX()', 'Foe.CenterY()')],
                [action('Fight::Bar::Show', 'Bar', 'Foe.Health::Part()', '')],
                when(
                  [condition('Fight::Health::IsDead', 'Foe', 'Health', '')],
                  [action('Delete', 'Foe'), action('Delete', 'Bar')],
                ),
              ),
            ],
          }),
          when([not(condition('SceneInstancesCount', 'Foe', '=', '2'))], [action('Hide', 'Bar')]),
        ],
      },
    ],
    {
      eventsFunctionsExtensions: [
        { name: 'Fight', eventsBasedBehaviors: [health], eventsBasedObjects: [bar], eventsFunctions: [] },
      ],
    },
  );
  const getWidths = () =>
    game.page.evaluate(
      `gamePage.game.getSceneStack().getCurrentScene().getObjects('Bar')
        .map((bar) => Math.round(bar.children.getObjects('Fill')[0].getWidth()))`,
    );
  await game.run(2);
  expect(await getWidths()).toEqual([64, 64]);
  await game.page.keyboard.press('Space');
  await game.run(2);
  expect(await getWidths()).toEqual([38, 64]);
  for (let hit = 0; hit < 2; hit++) {
    await game.page.keyboard.press('Space');
    await game.run(2);
  }
  expect(await game.look(['Foe.x', 'Bar.hidden'])).toEqual({ 'Foe.x': [300], 'Bar.hidden': [true] });
  await end(game);
});
