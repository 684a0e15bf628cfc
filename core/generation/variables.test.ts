import * as runtime from '@runtime/engine';
import type { SceneCode } from '@runtime/registry';
import { SoundManager } from '@runtime/sounds/SoundManager';
import { playScene } from '@runtime/testing/playScene';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { DiagnosticReport } from '../project/DiagnosticReport';
import type { JsonRecord } from '../serialization/json';
import { declareExtensions } from '../testing/declareExtensions';
import { action, always } from '../testing/writeEvents';
import { generateSceneCode } from './generateSceneCode';

const vn = createCoreLibrary();

const set = (name: string, value: string, operator = '=') =>
  action('SetNumberVariable', name, operator, value);

const number = (name: string, value = 0) => ({ name, type: 'number' as const, value });
const text = (name: string, value: string) => ({ name, type: 'string' as const, value });
const list = (name: string) => ({
  name,
  type: 'array' as const,
  children: [5, 6, 7, 8].map((value) => number('', value)),
});
const variables = [
  { name: 'Prices', type: 'structure' as const, children: [number('0', 1), number('Pear', 20)] },
  list('List'),
  text('Selected', 'Pear'),
  { name: 'Order', type: 'structure' as const },
  {
    name: 'Lights',
    type: 'array' as const,
    children: [false, true].map((value) => ({ type: 'boolean' as const, value })),
  },
  number('Position', 2),
  number('Total'),
];
const item = {
  name: 'Item',
  type: 'TiledSpriteObject::TiledSprite',
  content: { width: 1, height: 1 },
  variables: [text('Kind', 'Pear'), list('Stock')],
};

/** Plays a frame of a scene. The function `Shop::Sell` takes all its variables and the item. */
async function play(makeEvents: () => JsonRecord[], functionEvents: JsonRecord[] = []) {
  const project = new vn.Project();
  const extension = project.insertNewEventsFunctionsExtension('Shop', 0);
  const sell = extension.getEventsFunctions().insertNewEventsFunction('Sell', 0);
  for (const { name } of variables) sell.getParameters().addNewParameter(name).setType('variable');
  sell.getParameters().addNewParameter('Item').setType('objectList');
  sell.getEvents().load(functionEvents);
  declareExtensions(project);
  const layout = project.insertNewLayout('Scene', 0);
  layout.load({ name: 'Scene', variables, objects: [item], layers: [{ name: '' }], events: makeEvents() });

  let code: SceneCode | undefined;
  const vnrt = {
    ...runtime,
    registerSceneCode: (_name: string, sceneCode: SceneCode) => {
      code = sceneCode;
    },
  };
  const scripts = [
    new vn.EventsFunctionsExtensionCodeGenerator(project).generateFreeEventsFunctionCompleteCode(
      extension,
      sell,
      'vnrt.evtsExt__Shop__Sell',
      new vn.SetString(),
      true,
    ),
    generateSceneCode(project, layout, new DiagnosticReport()).code,
  ];
  for (const script of scripts) new Function('vnrt', script)(vnrt);
  const { scene, run } = await playScene([item], [{ name: 'Item', x: 0, y: 0 }], {
    scene: { variables },
    code,
  });
  run(1);
  return scene;
}

test.each([
  ['Prices[Selected]', 20],
  ['Prices[(Selected)]', 20],
  ['Prices[Item.Kind]', 20],
  ['Prices[Order.kind]', 20],
  ['List[Position]', 7],
])('%s means the same child in a scene and in a function', async (path, expected) => {
  const readOrder = action('JSONToVariable', 'Order', '"{\\"kind\\": \\"Pear\\"}"');
  const events = [always(set('Total', path))];
  const scene = await play(() => [always(readOrder), ...events]);
  expect(scene.getVariables().get('Total').getAsNumber()).toBe(expected);

  const callSell = () => action('Shop::Sell', ...variables.map(({ name }) => name), 'Item');
  const caller = await play(() => [always(readOrder, callSell())], events);
  expect(caller.getExtensionVariables('Shop').get('Total').getAsNumber()).toBe(expected);
});

test('names of children are found in a variable that is declared as a number, wherever a loop stores them', async () => {
  const choose = action('SetStringVariable', 'Position', '=', '"Pear"');
  const loop = {
    type: 'BuiltinCommonInstructions::ForEachChildVariable',
    iterableVariable: 'Prices',
    valueIteratorVariable: '',
    keyIteratorVariable: 'Position',
    actions: [set('Total', 'Prices[Position]', '+')],
  };
  const find = always(choose, set('Total', 'Prices[Position]'));
  for (const [events, expected] of [
    [[find], 20],
    [[find, loop], 20 + 1 + 20],
  ] as const) {
    const scene = await play(() => [...events]);
    expect(scene.getVariables().get('Total').getAsNumber()).toBe(expected);
  }
});

test('an action reads and changes the same channel, also if it is a random one', async () => {
  const getOnChannel = vi.spyOn(SoundManager.prototype, 'getOnChannel');
  onTestFinished(() => getOnChannel.mockRestore());
  await play(() => [always(action('SetSoundChannelVolume', 'RandomInRange(1, 1000000)', '+', '10'))]);
  const [read, changed] = getOnChannel.mock.calls;
  expect(read![1]).toBeGreaterThan(0);
  expect(changed).toEqual(read);
});

test('an action reads and changes the same child, also if it is a random one', async () => {
  let count = 0;
  const random = vi.spyOn(Math, 'random').mockImplementation(() => (count++ % 2 === 0 ? 0 : 0.99));
  onTestFinished(() => random.mockRestore());
  const scene = await play(() => [
    always(
      set('List[RandomInRange(0, 3)]', '1', '+'),
      action('SetNumberObjectVariable', 'Item', 'Stock[Random(3)]', '+', '1'),
      action('SetBooleanVariable', 'Lights[Random(1)]', 'Toggle'),
    ),
  ]);
  const changed = [
    [6, 6, 7, 8],
    [5, 6, 7, 9],
  ];
  expect(changed).toContainEqual(scene.getVariables().get('List').toObject());
  expect(changed).toContainEqual(scene.getLivingObjects('Item')[0]!.getVariables().get('Stock').toObject());
  expect([
    [true, true],
    [false, false],
  ]).toContainEqual(scene.getVariables().get('Lights').toObject());
});
