/** What each instruction does in the events of an exported game that three people play together. */
import { closeBrowser } from '@core/testing/openPage';
import { type PlayedGame, playProject } from '@core/testing/playProject';
import { action, always, condition, once, when } from '@core/testing/writeEvents';
import { findProjectDiagnosticErrors } from '@editor/project/events/diagnosticErrors';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startServices } from '../../../services/startServices';
import { loadExtensions, sprite } from '../../testing/playCases';
import * as extension from './JsExtension';

loadExtensions(extension);

type Json = ReturnType<typeof action>;
type Name = 'ada' | 'ben' | 'cleo';

/** Numbers and texts are expressions, and the rest conditions: whether they are true, or were so since the step began. */
type Seen = [who: Name, asked: string | Json, expected: number | string | boolean | 'happened'];
interface Step {
  title: string;
  by: Name;
  actions: Json[];
  seen: Seen[];
  /** Buttons of the game's own windows. */
  buttons?: [who: Name, name: string, isShown: boolean][];
}

const does = (name: string, ...values: string[]) => action(`Multiplayer::${name}`, ...values);
const is = (name: string, ...values: string[]) => condition(`Multiplayer::${name}`, ...values);
const ofObject = 'MultiplayerObjectBehavior::';
const set = (name: string, value: string) => action('SetNumberVariable', name, '=', value);
/** What each player keeps in a variable of their own. */
const keepOwn = (variable: string) => does('DisableVariableSynchronization', variable);
const quickJoin = does('QuickJoinLobby', 'no', 'no');

const steps: Step[] = [
  {
    title: 'the window of the lobbies opens, and can be kept open',
    by: 'ada',
    actions: [does('OpenGameLobbies'), does('ShowLobbiesWindowCloseAction', 'no')],
    seen: [['ada', is('IsLobbiesWindowOpen'), true]],
    buttons: [
      ['ada', 'New lobby', true],
      ['ada', 'Close', false],
    ],
  },
  {
    title: 'the window closes',
    by: 'ada',
    actions: [does('CloseGameLobbies')],
    seen: [['ada', is('IsLobbiesWindowOpen'), false]],
    buttons: [['ada', 'New lobby', false]],
  },
  {
    title: 'a lobby that is gone can not be joined',
    by: 'ada',
    actions: [does('QuickJoinWithLobbyID', '"gone"', 'no', 'no')],
    seen: [
      ['ada', is('IsSearchingForLobbyToJoin'), 'happened'],
      ['ada', is('QuickJoinJustFailed'), 'happened'],
      ['ada', 'Multiplayer::QuickJoinFailureReason()', 'UNKNOWN'],
      ['ada', is('IsLobbyGameRunning'), false],
    ],
  },
  {
    title: 'the first player is the host',
    by: 'ada',
    actions: [quickJoin],
    seen: [
      ['ada', is('HasLobbyGameJustStarted'), 'happened'],
      ['ada', is('IsLobbyGameRunning'), true],
      ['ada', is('IsPlayerHost'), true],
      ['ada', 'TextLength(Multiplayer::CurrentLobbyID())', 36],
      ['ada', 'Multiplayer::CurrentPlayerNumber()', 1],
    ],
  },
  {
    title: 'a second one joins the lobby by its ID',
    by: 'ben',
    actions: [does('QuickJoinWithLobbyID', 'Lobby', 'no', 'no')],
    seen: [
      ['ada', is('HasAnyPlayerJoined'), 'happened'],
      ['ada', is('HasPlayerJoined', '2'), 'happened'],
      ['ada', 'Multiplayer::LastJoinedPlayerNumber()', 2],
      ['ada', 'Multiplayer::PlayersInLobbyCount()', 2],
      ['ada', 'Multiplayer::PlayerUsername(2)', 'ben'],
      ['ada', is('IsPlayerConnected', '2'), true],
      ['ada', is('IsPlayerConnected', '3'), false],
      ['ben', 'Multiplayer::CurrentPlayerUsername()', 'ben'],
      ['ben', 'Multiplayer::CurrentPlayerNumber()', 2],
      ['ben', is('IsPlayerHost'), false],
    ],
  },
  {
    title: 'a third one finds it',
    by: 'cleo',
    actions: [quickJoin],
    seen: [
      ['cleo', 'Multiplayer::CurrentPlayerNumber()', 3],
      [
        'ada',
        condition('BuiltinCommonInstructions::CompareNumbers', 'Multiplayer::PlayerPing(2)', '>', '30'),
        true,
      ],
      [
        'cleo',
        condition('BuiltinCommonInstructions::CompareNumbers', 'Multiplayer::CurrentPlayerPing()', '>', '30'),
        true,
      ],
    ],
  },
  {
    title: 'messages arrive, with a text',
    by: 'ben',
    actions: [does('SendMessage', '"greeting"', '"Ahoy"')],
    seen: [
      ['ada', is('HasMessageBeenReceived', '"greeting"'), 'happened'],
      ['ada', 'Multiplayer::MessageData("greeting")', 'Ahoy'],
      ['cleo', 'Multiplayer::MessageSender("greeting")', 2],
    ],
  },
  {
    title: 'and with a variable',
    by: 'ben',
    actions: [set('Own', '7'), does('SendVariableMessage', '"number"', 'Own')],
    seen: [['ada', is('HasMessageBeenReceived', '"number"'), 'happened']],
  },
  {
    title: 'which can be stored',
    by: 'ada',
    actions: [does('GetMessageVariable', '"number"', 'Own')],
    seen: [['ada', 'Own', 7]],
  },
  {
    title: 'variables are those of the host, but for those that are not synchronized',
    by: 'ada',
    actions: [set('Own', '8'), set('Tide', '4')],
    seen: [
      ['ben', 'Tide', 4],
      ['cleo', 'Own', 0],
    ],
  },
  {
    title: 'a player takes a variable',
    by: 'ben',
    actions: [does('TakeVariableOwnership', 'Tide'), set('Tide', '5')],
    seen: [
      ['ada', 'Tide', 5],
      ['cleo', 'Multiplayer::PlayerVariableOwnership(Tide)', 2],
    ],
  },
  {
    title: 'gives it back',
    by: 'ben',
    actions: [does('RemoveVariableOwnership', 'Tide')],
    seen: [['ada', 'Multiplayer::PlayerVariableOwnership(Tide)', 0]],
  },
  {
    title: 'and gets it from the host',
    by: 'ada',
    actions: [does('SetPlayerVariableOwnership', 'Tide', '=', '2')],
    seen: [['ben', 'Multiplayer::PlayerVariableOwnership(Tide)', 2]],
  },
  {
    title: 'objects belong to whom their properties say',
    by: 'ada',
    actions: [does('SetObjectsSynchronizationRate', '=', '100')],
    seen: [
      ['ada', 'Multiplayer::ObjectsSynchronizationRate()', 60],
      ['ada', is(`${ofObject}IsObjectOwnedByCurrentPlayer`, 'Boat', 'Shared'), true],
      ['ben', is(`${ofObject}IsObjectOwnedByCurrentPlayer`, 'Boat', 'Shared'), false],
      ['ben', is(`${ofObject}IsObjectOwnedByCurrentPlayer`, 'Gull', 'Shared'), true],
    ],
  },
  {
    title: 'a player takes an object, and moves it',
    by: 'ben',
    actions: [does(`${ofObject}TakeObjectOwnership`, 'Boat', 'Shared'), action('SetX', 'Boat', '=', '50')],
    seen: [
      ['ada', 'Boat.X()', 50],
      ['cleo', 'Boat.Shared::PlayerObjectOwnership()', 2],
    ],
  },
  {
    title: 'a behavior can be left out',
    by: 'ben',
    actions: [
      does(`${ofObject}EnableBehaviorSynchronization`, 'Boat', 'Shared', 'Rudder', 'no'),
      action('TopDownMovementBehavior::TopDownMovementBehavior::SetMaxSpeed', 'Boat', 'Rudder', '=', '999'),
      action('TopDownMovementBehavior::TopDownMovementBehavior::SetMaxSpeed', 'Boat', 'Engine', '=', '888'),
    ],
    seen: [
      ['ada', 'Boat.Engine::MaxSpeed()', 888],
      ['ada', 'Boat.Rudder::MaxSpeed()', 200],
    ],
  },
  {
    title: 'the object goes back to the host',
    by: 'ben',
    actions: [does(`${ofObject}RemoveObjectOwnership`, 'Boat', 'Shared')],
    seen: [['ada', is(`${ofObject}IsObjectOwnedByCurrentPlayer`, 'Boat', 'Shared'), true]],
  },
  {
    title: 'and to another player',
    by: 'ada',
    actions: [does(`${ofObject}SetPlayerObjectOwnership`, 'Boat', 'Shared', '=', '3')],
    seen: [['cleo', is(`${ofObject}IsObjectOwnedByCurrentPlayer`, 'Boat', 'Shared'), true]],
  },
  {
    title: 'the host leaves, and the game goes on',
    by: 'ada',
    actions: [does('LeaveGameLobby')],
    seen: [
      ['ada', is('HasLobbyGameJustEnded'), 'happened'],
      ['ben', is('HasAnyPlayerLeft'), 'happened'],
      ['ben', is('HasPlayerLeft', '1'), 'happened'],
      ['ben', 'Multiplayer::LastLeftPlayerNumber()', 1],
      ['ben', is('IsPlayerHost'), true],
      ['cleo', is('IsMigratingHost'), 'happened'],
      ['cleo', is('IsLobbyGameRunning'), true],
    ],
  },
  {
    title: 'what a player leaves behind is destroyed, goes to the host, or stays',
    by: 'ben',
    actions: [does('LeaveGameLobby')],
    seen: [
      ['cleo', 'SceneInstancesCount(Gull)', 0],
      ['cleo', 'SceneInstancesCount(Buoy)', 1],
      ['cleo', 'Buoy.Shared::PlayerObjectOwnership()', 0],
      ['cleo', 'Rope.Shared::PlayerObjectOwnership()', 2],
    ],
  },
  {
    title: 'the game of the lobby ends',
    by: 'cleo',
    actions: [does('EndLobbyGame')],
    seen: [
      ['cleo', is('HasLobbyGameJustEnded'), 'happened'],
      ['cleo', 'Multiplayer::PlayersInLobbyCount()', 1],
    ],
  },
  {
    title: 'another one joins',
    by: 'ada',
    actions: [quickJoin],
    seen: [
      ['ada', is('IsLobbyGameRunning'), true],
      ['cleo', 'Multiplayer::PlayersInLobbyCount()', 2],
    ],
  },
  {
    // Messages are heard in their order. The first one of the host says whether the game ends with it.
    title: 'and hears the host',
    by: 'cleo',
    actions: [does('SendMessage', '"welcome"', '""')],
    seen: [['ada', is('HasMessageBeenReceived', '"welcome"'), 'happened']],
  },
  {
    title: 'and wants the game to end with its host',
    by: 'ada',
    actions: [does('EndLobbyWhenHostLeaves', 'yes')],
    seen: [['ada', is('IsPlayerHost'), false]],
  },
  {
    title: 'who leaves',
    by: 'cleo',
    actions: [does('LeaveGameLobby')],
    seen: [['ada', is('HasLobbyGameJustEnded'), 'happened']],
  },
];

const isLasting = (expected: Seen[2]) => typeof expected !== 'boolean' && expected !== 'happened';
const variableOf = (step: number, index: number) => `Seen${step}_${index}`;

function makeProject() {
  const number = (name: string) => ({ name, type: 'number', value: 0 });
  const seen = steps.flatMap((step, at) =>
    step.seen.map(([, asked, expected], index) => ({ name: variableOf(at, index), asked, expected })),
  );
  const variables = [
    ...['Step', 'Own'].map(number),
    { name: 'Lobby', type: 'string', value: '' },
    ...seen.map(({ name, expected }) => ({
      name,
      type: expected === 'happened' ? 'boolean' : typeof expected,
    })),
  ];
  const behavior = (name: string, type: string, content = {}) => ({ name, type, content });
  const shared = (actionOnPlayerDisconnect: string, playerNumber = 2) =>
    behavior('Shared', 'Multiplayer::MultiplayerObjectBehavior', { playerNumber, actionOnPlayerDisconnect });
  const steered = (name: string) =>
    behavior(name, 'TopDownMovementBehavior::TopDownMovementBehavior', { maxSpeed: 200 });
  const objects = [
    sprite('Boat', '', shared('DestroyObject', 0), steered('Rudder'), steered('Engine')),
    sprite('Gull', '', shared('DestroyObject')),
    sprite('Buoy', '', shared('GiveOwnershipToHost')),
    sprite('Rope', '', shared('DoNothing')),
  ];
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({
    layouts: [
      {
        name: 'Harbour',
        layers: [{ name: '' }],
        variables: [...variables, number('Tide')],
        objects,
        instances: objects.map(({ name }, index) => ({ name, persistentUuid: `placed-${index}` })),
        events: [
          when(
            [once()],
            variables.map(({ name }) => keepOwn(name)),
          ),
          ...steps.map(({ actions }, index) =>
            when(
              [condition('NumberVariable', 'Step', '=', String(index + 1))],
              [...actions, set('Step', '0')],
            ),
          ),
          ...seen.flatMap(({ name, asked, expected }) => {
            if (typeof asked === 'string')
              return always(
                action(`Set${typeof expected === 'string' ? 'String' : 'Number'}Variable`, name, '=', asked),
              );
            const setTo = (value: string) => action('SetBooleanVariable', name, value);
            return when([], expected === 'happened' ? [] : [setTo('False')], when([asked], [setTo('True')]));
          }),
        ],
      },
    ],
  });
  return project;
}

const players = {} as Record<Name, PlayedGame>;
let services: Awaited<ReturnType<typeof startServices>>;
beforeAll(async () => {
  services = await startServices();
  services.state.playerNetwork.delay = 20;
  const project = makeProject();
  expect(findProjectDiagnosticErrors(project)).toEqual([]);
  for (const name of ['ada', 'ben', 'cleo'] as const) {
    players[name] = await playProject(project, (options) => {
      options.setAuthenticatedPlayer(name, name, '');
      options.setPlayServiceUrl(`${services.url}/play`);
    });
    await players[name].page.evaluate(`setInterval(() => gamePage.runFrame(1000 / 60), 1000 / 60)`);
  }
});
afterAll(async () => {
  for (const player of Object.values(players)) await player.close();
  await services.close();
  await closeBrowser();
});

test('every instruction is in the table', () => {
  const { extensions } = vn.JsPlatform.get();
  const declared = extensions.find(({ name }) => name === 'Multiplayer')!;
  const words = new Set(JSON.stringify([steps, keepOwn('')]).match(/\w+/g));
  const missing = [declared, ...declared.behaviors.values()]
    .flatMap(({ actions, conditions, expressions, strExpressions }) =>
      [actions, conditions, expressions, strExpressions].flatMap(({ items }) => [...items.keys()]),
    )
    .filter((name) => !words.has(name.split('::').at(-1)!));
  expect(missing).toEqual([]);
});

test.each(steps.map((step, index) => ({ ...step, index })))('$title', async (step) => {
  const write = (who: Name, name: string, change: string) =>
    players[who].page.evaluate(
      `gamePage.game.getSceneStack().getCurrentScene().getVariables().get('${name}').${change}`,
    );
  const [lobby] = services.state.lobbies;
  for (const who of ['ada', 'ben', 'cleo'] as const) {
    await write(who, 'Lobby', `setString('${lobby?.id ?? ''}')`);
    for (const index of step.seen.keys())
      if (!isLasting(step.seen[index]![2]))
        await write(who, variableOf(step.index, index), 'setBoolean(false)');
  }
  await write(step.by, 'Step', `setNumber(${step.index + 1})`);
  for (const [index, [who, asked, expected]] of step.seen.entries()) {
    const name = variableOf(step.index, index);
    const wanted = expected === 'happened' ? true : expected;
    const message = `${who}: ${JSON.stringify(asked)}`;
    await expect.poll(async () => (await players[who].look([name]))[name], { message }).toBe(wanted);
  }
  for (const [who, name, isShown] of step.buttons ?? [])
    await expect
      .poll(() => players[who].page.getByRole('button', { name, exact: true }).count())
      .toBe(Number(isShown));
  expect(players[step.by].messages.filter((message) => /failed|Error/.test(message))).toEqual([]);
});
