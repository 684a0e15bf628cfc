import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { action, always, awaited, condition, once, when } from '@core/testing/writeEvents';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { loadExtensions, plainImage, sprite } from '../../testing/playCases';
import * as juice from '../Juice/JsExtension';
import * as tween from '../TweenBehavior/JsExtension';
import * as weather from '../Weather2D/JsExtension';
import * as extension from './JsExtension';

loadExtensions(extension, juice, tween, weather);

const number = (name: string) => ({ name, type: 'number', value: 0 });
const add = (name: string) => action('SetNumberVariable', name, '+', '1');
const configured = (content: Record<string, string>) => ({
  name: 'Save',
  type: 'SaveState::SaveConfiguration',
  content,
});
const log = (text: string) => action('SetStringVariable', 'Log', '+', `"${text} "`);
const saveSlot = awaited(action('SaveState::CreateGameSaveStateInStorage', '"waits"'));
const loadSlot = awaited(action('SaveState::RestoreGameSaveStateFromStorage', '"waits"'));
const outcomes = [
  'SaveJustSucceeded',
  'LoadJustSucceeded',
  'LoadJustFailed',
  'DeleteJustSucceeded',
  'DuplicateJustSucceeded',
  'DuplicateJustFailed',
  'CheckJustCompleted',
  'ListJustCompleted',
];
/** A second of silence. */
const sound = `data:audio/wav;base64,${Buffer.concat([Buffer.from('UklGRmQfAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YUAfAAA=', 'base64'), Buffer.alloc(8000, 128)]).toString('base64')}`;

let game: PlayedGame;
beforeAll(async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    resources: { resources: [plainImage('white', '#fff'), { kind: 'audio', name: 'hum', file: sound }] },
    variables: [number('Starts')],
    eventsFunctionsExtensions: [
      {
        name: 'Lab',
        eventsBasedBehaviors: [
          {
            name: 'Saving',
            eventsFunctions: [
              {
                name: 'SaveAndLoad',
                functionType: 'Action',
                async: true,
                parameters: [
                  { name: 'Object', type: 'object' },
                  { name: 'Behavior', type: 'behavior', extraInfo: 'Lab::Saving' },
                ],
                events: [always(saveSlot, loadSlot, action('BuiltinAsync::EndAsynchronousFunction'))],
              },
            ],
          },
        ],
      },
    ],
    layouts: [
      { name: 'Menu' },
      {
        name: 'Waiting',
        variables: [{ name: 'Log', type: 'string', value: '' }],
        objects: [sprite('Hero', 'white', { name: 'Saving', type: 'Lab::Saving' })],
        instances: [{ name: 'Hero' }],
        events: [
          when(
            [once()],
            [
              action('SaveState::SetVariableSaveConfiguration', 'Log', 'no', ''),
              action('Lab::Saving::SaveAndLoad', 'Hero', 'Saving', ''),
              log('function'),
              loadSlot,
              log('scene'),
            ],
          ),
        ],
      },
      {
        name: 'Level',
        variables: [number('Frames'), number('Tweened'), number('Waited'), number('Result')],
        objects: [
          sprite('Hero', 'white', { name: 'Platformer', type: 'PlatformBehavior::PlatformerObjectBehavior' }),
          sprite(
            'Lift',
            'white',
            { name: 'Platform', type: 'PlatformBehavior::PlatformBehavior' },
            { name: 'Tween', type: 'Tween::TweenBehavior' },
          ),
          sprite(
            'Menu',
            'white',
            configured({ defaultProfilePersistence: 'DoNotSave', persistedInProfiles: ' interface, other' }),
          ),
          {
            name: 'Style',
            type: 'TextObject::Text',
            content: { isOutlineEnabled: true, outlineThickness: 7 },
          },
        ],
        instances: [{ name: 'Hero', x: 100, y: 50 }, { name: 'Lift', x: 100, y: 120 }, { name: 'Menu' }],
        events: [
          always(add('Frames'), action('SetX', 'Menu', '+', '1')),
          when(
            [once()],
            [
              add('Starts'),
              action('PlaySoundOnChannel', 'hum', '3', 'yes', '40', '1'),
              action('ResetTimer', '"Run"'),
              action('ResetObjectTimer', 'Hero', '"Run"'),
              action('AddForce', 'Lift', '0', '3', '1'),
              action(
                'Tween::TweenBehavior::AddObjectPositionXTween',
                'Lift',
                'Tween',
                '"a"',
                '400',
                '"easeInQuad"',
                '2',
                'no',
              ),
              action('Tween::TweenSceneVariableNumber3', '"a"', 'Tweened', '120', '"linear"', '2'),
              action('Juice::SetNumbersStyle', 'Style'),
              action('Weather2D::StartRain', '', '0.5', '0'),
              action('Weather2D::StartDayNightCycle', '10'),
            ],
            when(
              [condition('IsVisible', 'Hero')],
              [action('Wait', '1'), add('Waited'), action('SetAngle', 'Hero', '=', '45')],
            ),
          ),
        ],
      },
    ],
  });
  game = await playProject(project);
});
afterAll(async () => {
  await game.close();
  await closeBrowser();
});
beforeEach(async () => {
  await game.playScene('Level', 40, []);
});

const inGame = <Result>(code: string) =>
  game.page.evaluate<Result>(`(async () => {
    const { game } = gamePage, { saveState } = vnrt, scene = game.getSceneStack().getCurrentScene();
    const result = scene.getVariables().get('Result');
    ${code}
  })()`);

/** Calls a function, plays frames until it is done, and returns the outcomes that the next frame sees. */
const call = (code: string, { isPlaying = false } = {}) =>
  inGame<string[]>(`
    const task = saveState.${code};
    if (${isPlaying}) gamePage.runFrame(1000 / 60, false);
    while (!task.update()) await new Promise((resolve) => setTimeout(resolve));
    gamePage.runFrame(1000 / 60, false);
    return ${JSON.stringify(outcomes)}.filter((name) => saveState['has' + name]());`);
const save = (name: string, profiles = 'default') =>
  call(`createGameSaveStateInStorage(scene, '${name}', '${profiles}')`, { isPlaying: true });
const load = (name: string, profiles = 'default') =>
  call(`restoreGameSaveStateFromStorage(scene, '${name}', '${profiles}', false)`);

async function look() {
  const more = await inGame<unknown[]>(`
  vnrt.evtTools.juice.popText(scene, '5', 0, 0, '', '', 20, 1);
  return [
    game.getVariables().get('Starts').getAsNumber(),
    scene.getTimers().getTime('Run'),
    scene.getObjects('Hero')[0].getTimerElapsedTime('Run'),
    scene.getObjects('Lift')[0].getY(),
    scene.getLayer('').effects.effects,
    vnrt.evtTools.weather2d.timeOfDay(scene),
    scene.renderer.getLayerContainer('').children.at(-1).style.stroke.width,
    game.sounds.getPlaybacks().map(({ offset, ...playback }) => playback),
  ];`);
  return {
    ...(await game.look(['Frames', 'Tweened', 'Waited', 'Hero.x', 'Hero.y', 'Hero.angle', 'Lift.x'])),
    more,
  };
}

test('a game that is saved, closed and restored goes on as it would have', async () => {
  expect(await save('slot')).toEqual(['SaveJustSucceeded']);
  await game.run(40);
  const expected = await look();
  expect(expected).toMatchObject({ Waited: 1, 'Hero.angle': [45] });
  expect(expected.more.at(-1)).toMatchObject([{ name: 'hum', channel: 3 }]);

  await game.page.reload();
  await game.page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()');
  expect(await load('slot')).toEqual(['LoadJustSucceeded']);
  await game.run(40);
  expect(await look()).toEqual(expected);
  expect(game.messages.filter((message) => !/GL Driver|AudioContext/.test(message))).toEqual([]);
});

test('profiles choose what is saved, and a load leaves the rest alone', async () => {
  await inGame(
    `saveState.setVariableSaveConfiguration(scene, scene.getVariables().get('Frames'), false, 'interface');`,
  );
  await save('all');
  await save('some', 'interface');
  await game.run(10);
  await load('all');
  expect(await game.look(['Menu.x', 'Frames', 'Tweened'])).toEqual({
    'Menu.x': [55],
    Frames: 55,
    Tweened: expect.closeTo(41),
  });
  await load('some', 'interface');
  expect(await game.look(['Menu.x', 'Frames', 'Tweened'])).toEqual({
    'Menu.x': [44],
    Frames: 44,
    Tweened: expect.closeTo(42),
  });
});

test('a save of everything is loaded for one profile, and a save of one profile without any', async () => {
  await inGame(
    `saveState.setVariableSaveConfiguration(scene, scene.getVariables().get('Frames'), true, 'interface');`,
  );
  await save('all');
  await game.run(10);
  expect(await load('all', 'interface')).toEqual(['LoadJustSucceeded']);
  expect(await game.look(['Frames', 'Tweened'])).toEqual({ Frames: 42, Tweened: expect.closeTo(52) });
  await save('some', 'interface');
  await game.run(10);
  expect(await load('some')).toEqual(['LoadJustSucceeded']);
  expect(await game.look(['Frames', 'Tweened'])).toEqual({ Frames: 44, Tweened: expect.closeTo(65) });
  expect(await load('some', 'unknown')).toEqual(['LoadJustFailed']);
});

test('a save in a variable can be loaded again and again, but not once it is damaged', async () => {
  await call(`createGameSaveStateInVariable(scene, result, '')`, { isPlaying: true });
  const loadVariable = () => call(`restoreGameSaveStateFromVariable(scene, result, '', false)`);
  for (const _ of [1, 2]) {
    await game.run(5);
    await loadVariable();
    expect(await game.look(['Frames'])).toEqual({ Frames: 42 });
  }
  await inGame(`result.setString(result.getAsString().replace('Hero', 'Zero'));`);
  expect(await loadVariable()).toEqual(['LoadJustFailed']);
  expect(await load('missing')).toEqual(['LoadJustFailed']);
  expect(await game.look(['Frames', 'Hero.name'])).toEqual({ Frames: 44, 'Hero.name': ['Hero'] });
});

test('events go on after a load that they wait for, also inside a function', async () => {
  await game.playScene('Waiting', 1, []);
  const play = async () => {
    await game.run(1);
    return (await game.look(['Log']))['Log'];
  };
  await expect.poll(play).toBe('function scene ');
});

test('a save by a scene that has no next frame holds up nothing', async () => {
  await inGame(
    `saveState.createGameSaveStateInStorage(scene, 'paused', ''); game.getSceneStack().push('Menu');`,
  );
  expect(await load('paused')).toContain('LoadJustSucceeded');
});

test('saves are copied, listed, checked and deleted', async () => {
  await save('first');
  expect(await call(`duplicateSaveInStorage(scene, 'first', 'copy')`)).toEqual(['DuplicateJustSucceeded']);
  expect(await call(`duplicateSaveInStorage(scene, 'missing', 'copy')`)).toEqual(['DuplicateJustFailed']);
  expect(await call(`deleteSaveFromStorage(scene, 'first')`)).toEqual(['DeleteJustSucceeded']);
  expect(await call(`checkSaveExistsInStorage(scene, 'first', result)`)).toEqual(['CheckJustCompleted']);
  expect(await game.look(['Result'])).toEqual({ Result: false });
  expect(await call('listSavesInVariable(scene, result)')).toEqual(['ListJustCompleted']);
  expect(await game.look(['Result'])).toMatchObject({
    Result: { 0: { name: 'copy', savedAt: expect.any(Number) } },
  });
  // Both end before the next frame.
  const checks = await inGame(`
    const checks = [];
    const look = () => checks.push([saveState.getLastCheckedSaveName(), saveState.doesCheckedSaveExist()]);
    const lookAfter = scene.registerContinuation('look', look);
    const tasks = ['first', 'copy'].map((name) => saveState.checkSaveExistsInStorage(scene, name, result));
    for (const task of tasks) lookAfter(task, {});
    while (!tasks[1].update()) await new Promise((resolve) => setTimeout(resolve));
    gamePage.runFrame(1000 / 60, false);
    return checks;`);
  expect(checks).toEqual([
    ['first', false],
    ['copy', true],
  ]);
});
