// @vitest-environment happy-dom
/** How soon players agree, by a clock of its own: a busy machine makes no difference. */
import { EventEmitter } from 'node:events';
import type { GameData } from '@core/tables/savedFormat';
import { afterEach, describe, expect, test, vi } from 'vitest';
import type { WebSocket as ServiceSocket } from 'ws';
import { enterLobbies, seedLobbies } from '../../../services/api/lobbies';
import type { State } from '../../../services/state';
import type { GamePage } from '../../game/GamePage';
import { hash } from '../../numbers';
import type { RuntimeObject } from '../../objects/RuntimeObject';
import { countChange } from '../internal/pieces';
import type { MultiplayerObjectRuntimeBehavior } from './multiplayerobjectruntimebehavior';
import type { LobbyConnection } from './peer';

// Each test replaces the clock, the random numbers, the sockets and the engine module. Left in
// place, they would carry over into the next test, which counts on a fresh clock and its own
// sequence of draws.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.doUnmock('@runtime/engine');
});

/**
 * Sockets that lead to the lobby service of this process. Messages of new ones take as long as `network` says then, and
 * those to the player come by so many characters in a millisecond.
 */
function connectToService(state: State) {
  // A socket copies both values when it is made, so a change reaches just the sockets that are
  // opened afterwards. Many tests use this to slow down a single connection. With an infinite
  // download speed, a length divided by it is 0 and nothing waits.
  const network = { delay: 0, download: Number.POSITIVE_INFINITY };
  vi.stubGlobal(
    'WebSocket',
    class {
      static OPEN = 1;
      readyState = 1;
      bufferedAmount = 0;
      onopen = () => {};
      onclose = () => {};
      onmessage = (_message: { data: string }) => {};
      private readonly delay = network.delay;
      private readonly download = network.download;
      /**
       * The moment, on the faked `performance` clock, at which all that was sent to the player so
       * far has come through.
       */
      private downloadsUntil = 0;
      /**
       * The service's end of the same connection. It emits what a socket of `ws` would, and its
       * methods lead back to the player's end through `pass`.
       */
      private readonly service = Object.assign(new EventEmitter(), {
        OPEN: 1,
        readyState: 1,
        send: (data: string) => this.pass(() => this.onmessage({ data }), this.wait(data)),
        // The answer has to travel back as well, so a pong comes after twice the delay, plus the
        // time that the ping waits behind other data.
        ping: (data: string) =>
          this.pass(() => this.pass(() => void this.service.emit('pong', data)), this.wait(data)),
        // 1006 is the code of a connection that ended without a closing handshake.
        terminate: () => this.close(1006),
      });
      /**
       * The service knows the socket at once, but the player's code can assign `onopen` only after
       * the constructor returns, so the call waits for a timer.
       */
      constructor() {
        enterLobbies(this.service as unknown as ServiceSocket, state);
        setTimeout(() => this.onopen());
      }
      /**
       * What the player sends takes the delay alone, as the speed limit applies to downloads. The
       * service gets a buffer, as from a real socket.
       */
      send(data: string): void {
        this.pass(() => this.service.emit('message', Buffer.from(data)));
      }
      /**
       * Messages queue behind one another. At 50 characters in a millisecond, two messages of 1000
       * characters sent together wait 20 ms and 40 ms. An idle connection starts from the present,
       * so unused time isn't saved up.
       */
      private wait({ length }: string): number {
        const now = performance.now();
        this.downloadsUntil = Math.max(this.downloadsUntil, now) + length / this.download;
        return this.downloadsUntil - now;
      }
      /**
       * The state is looked at when the time has come, not when the message is sent: what is still
       * on its way when the socket closes is lost, in both directions.
       */
      private pass(deliver: () => void, wait = 0): void {
        setTimeout(() => this.readyState === 1 && deliver(), this.delay + wait);
      }
      /**
       * Both ends count as closed from here on, and a second call does nothing, so `onclose` comes
       * once. The service hears of it immediately, the player from a timer.
       */
      close(code = 1005): void {
        if (this.readyState !== 1) return;
        this.readyState = this.service.readyState = 3;
        this.service.emit('close', code);
        setTimeout(() => this.onclose());
      }
    },
  );
  // Nothing runs in such a worker. It can be made and ended, and that is all.
  vi.stubGlobal(
    'Worker',
    class {
      terminate() {}
    },
  );
  return network;
}

const behaviors = [{ name: 'Shared', type: 'Multiplayer::MultiplayerObjectBehavior', content: {} }];
/**
 * Score and Turn belong to the game, whereas Wind exists only in Level, the scene to which some
 * tests switch. Hero is not in the scene that the players open first.
 */
const data: GameData = {
  variables: ['Score', 'Turn'].map((name) => ({ name, type: 'number', value: 0 })),
  layouts: [
    {
      name: 'Level',
      layers: [{ name: '' }],
      variables: [{ name: 'Wind', type: 'number', value: 0 }],
      objects: [{ name: 'Hero', type: 'TiledSpriteObject::TiledSprite', content: {}, behaviors }],
    },
  ],
  externalLayouts: [
    { name: 'Wave', instances: [1, 2, 3].map((x) => ({ name: 'Crab', x, persistentUuid: `wave-${x}` })) },
  ],
};

const getShared = (object: RuntimeObject) =>
  object.getBehavior('Shared') as unknown as MultiplayerObjectRuntimeBehavior;

/** Gives it a large state, as a tile map has. Returns its pieces. */
function addPieces(object: RuntimeObject, count = 0): Map<string, unknown> {
  const pieces = new Map<string, unknown>();
  const pieceChanges = new Map<string, number>();
  const writePiece = (name: string, value: unknown) => {
    // The comparison has to come before the new value is stored. Writing an equal value counts as
    // no change, so a piece that is received again doesn't look like news.
    if (pieces.get(name) !== value) countChange(pieceChanges, name);
    pieces.set(name, value);
  };
  // With a count of 100 this makes about 50,000 characters. With 0 the object can receive pieces
  // but has none of its own.
  for (let i = 0; i < count; i++) writePiece(String(i), `${i}${'-'.repeat(500)}`);
  const members = { pieceChanges, writePiece, readPiece: (name: string) => pieces.get(name) };
  // Like the fields of a class that aren't saved.
  for (const [name, value] of Object.entries(members)) Object.defineProperty(object, name, { value });
  return pieces;
}

/**
 * Looks up the connection of the moment. After a reconnection it gives another socket, so a test
 * that breaks one has to fetch it first, and comparing two results tells whether the player was
 * cut off.
 */
const getSocket = ({ peers }: { peers: object }) =>
  (peers as { connection: { socket: WebSocket } }).connection.socket;

/** Each player has the modules of a page of their own. */
async function openPlayer(name: string) {
  // Without this the imports below would return the modules of the player before, and both would
  // share one connection and one list of owners.
  vi.resetModules();
  // The engine would hand these a page. Here they are kept until the game exists, and then get an
  // object with just the game and an element.
  const companions: ((page: GamePage) => void)[] = [];
  vi.doMock('@runtime/engine', async (importOriginal) => ({
    ...(await importOriginal<object>()),
    addGameCompanion: (companion: (page: GamePage) => void) => companions.push(companion),
  }));
  // `doMock` affects only imports that come after it, so these can't move to the top of the file.
  // They all come from the same fresh set of modules, and so work on the same state.
  const { multiplayer } = await import('./multiplayertools');
  const { multiplayerMessageManager: messages } = await import('./messageManager');
  const { multiplayerVariablesManager: variables } = await import('./multiplayerVariablesManager');
  const { peers } = await import('./peerJsHelper');
  await import('./multiplayerobjectruntimebehavior');
  const { playScene, box } = await import('../../testing/playScene');
  // The same behavior, but owned by player 2 from the saved data on. The Car gets it.
  const ofSecond = { ...behaviors[0]!, content: { playerNumber: 2 } };
  const opening = playScene(
    [
      ...['Boat', 'Crab', 'Ball'].map((object) => box(object, 20, 20, ...behaviors)),
      box('Car', 20, 20, ofSecond),
    ],
    ['Boat', 'Crab', 'Ball', 'Car'].map((object) => ({ name: object, persistentUuid: object })),
    { data },
  );
  // The scene may wait for timers while it opens, and the faked clock moves only when told to.
  // Awaiting `opening` before this line could wait forever.
  await vi.advanceTimersByTimeAsync(10);
  const { game, scene } = await opening;
  Object.assign(game.options, {
    playServiceUrl: 'http://play.example',
    authenticatedPlayer: { id: name, username: name, token: '' },
  });
  for (const companion of companions) companion({ game, element: document.body } as unknown as GamePage);
  // It isn't awaited, because joining needs the clock to go on. After 500 ms the game has to be
  // running, also for a first player who is alone.
  void multiplayer.authenticateAndQuickJoinLobby(scene, false, false);
  await vi.advanceTimersByTimeAsync(500);
  expect(multiplayer.isLobbyGameRunning()).toBe(true);
  // These are the objects that were placed in the scene. Tests keep them to see whether a player
  // still has the same object or one that was created anew.
  const [boat, crab, ball, car] = ['Boat', 'Crab', 'Ball', 'Car'].map(
    (object) => scene.getObjects(object)[0]!,
  );
  return {
    multiplayer,
    messages,
    variables,
    peers,
    scene,
    boat: boat!,
    crab: crab!,
    ball: ball!,
    /** Player 2 owns it from the start. */
    car: car!,
    score: game.getVariables().get('Score'),
    turn: game.getVariables().get('Turn'),
    step: () => game.step(1000 / 60),
  };
}

/** Each update takes 100 ms, and 2% get lost. */
async function playTogether(count: number, seed = 0, hostDelay = 0) {
  // What isn't listed stays real, such as `setImmediate` and `nextTick`, on which module loading
  // may depend. `performance` has to be faked along with the timers, as the sockets measure their
  // queue by it.
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance', 'Date'],
  });
  // The n-th draw depends on the seed and n alone, so losses and random choices are the same in
  // each run. A change in how often the code draws shifts all that follow.
  let draws = seed;
  vi.spyOn(Math, 'random').mockImplementation(() => hash(draws++));
  const state = { ...seedLobbies(), playerTokens: new Map(), accounts: new Map() } as unknown as State;
  const network = connectToService(state);
  const players: Awaited<ReturnType<typeof openPlayer>>[] = [];
  // Only the host's socket copies this delay: it is back at 0 before the next player opens one.
  network.delay = hostDelay;
  for (let number = 1; number <= count; number++) {
    players.push(await openPlayer(`Player ${number}`));
    network.delay = 0;
  }
  // This comes after all have joined, so that no loss can disturb the start.
  Object.assign(state.playerNetwork, { delay: 100, loss: 0.02 });
  let time = 0;
  /** A millisecond. The players' frames are as long, but don't begin together. */
  const pass = () => {
    // The clock goes first: messages that are due in this millisecond arrive before the frames
    // that may show them.
    vi.advanceTimersByTime(1);
    time++;
    // The list is read anew each time. Tests add a player to give them frames, and take one out to
    // stop their frames while their timers and sockets go on.
    for (const [index, { step }] of players.entries()) {
      // Each index shifts the frames by 5 ms: the first player steps at 17 ms, when 17 / 16.67
      // passes 1, and the second at 12 ms, when 12 + 5 does.
      const frameAt = (at: number) => Math.floor((at + 5 * index) / (1000 / 60));
      if (frameAt(time) !== frameAt(time - 1)) step();
    }
    return time;
  };
  // Nothing is awaited in here, so code that waits for a promise doesn't go on until the test
  // itself awaits something. Tests of reconnections use an asynchronous variant for that reason.
  const play = (milliseconds: number) => {
    for (let left = milliseconds; left > 0; left--) pass();
  };
  return { players, pass, play, network };
}

test.each([2, 4])('%d players agree within 200 ms on a slow network', async (count) => {
  const { players, pass } = await playTogether(count);
  const [host] = players;
  // For each kind, the last millisecond of any round at which some player didn't have the new
  // value yet.
  const longest = { object: 0, variable: 0, message: 0, owner: 0, takenObject: 0, takenVariable: 0 };
  const kinds = Object.keys(longest) as (keyof typeof longest)[];
  for (let round = 1; round <= 100; round++) {
    // Odd rounds give the crab to player 2, even ones to player 1, so it changes hands in every
    // round.
    const owner = round % 2 ? 2 : 1;
    host!.boat.setX(round);
    host!.score.setNumber(round);
    host!.messages.sendCustomMessage('round', String(round));
    getShared(host!.crab).setPlayerObjectOwnership(owner);
    // Each player who takes these sets what they had set before.
    const taker = players[owner - 1]!;
    getShared(taker.ball).takeObjectOwnership();
    taker.ball.setX(owner);
    taker.variables.takeVariableOwnership(taker.scene, taker.turn);
    taker.turn.setNumber(owner);
    // Twice the limit, so that a late value is measured within its own round.
    for (let time = 1; time <= 400; time++) {
      pass();
      for (const player of players) {
        const { boat, crab, ball, score, turn, messages } = player;
        const isSeen = {
          object: boat.getX() === round,
          variable: score.getAsNumber() === round,
          // Its sender gets none.
          message: player === host || messages.getCustomMessageData('round') === String(round),
          owner: getShared(crab).getPlayerObjectOwnership() === owner,
          takenObject: ball.getX() === owner,
          takenVariable: turn.getAsNumber() === owner,
        };
        // A value still missing at 130 ms gives 130. One that appears at 90 ms but is gone again
        // at 150 ms gives 150, so going back to an old value counts as well.
        for (const kind of kinds) if (!isSeen[kind]) longest[kind] = Math.max(longest[kind], time);
      }
    }
  }
  // The pair makes a failure readable: it shows the kind and its milliseconds, such as "object"
  // and 230, in place of a bare false.
  for (const kind of kinds) expect([kind, longest[kind] < 200 || longest[kind]]).toEqual([kind, true]);
});

test.each([1, 2, 3])('whatever three players do at random, they agree in the end (%d)', async (seed) => {
  // Seeds lie 100,000 apart, so the three runs draw from different stretches of the sequence as
  // long as none draws more often than that.
  const { players, pass, play } = await playTogether(3, seed * 100_000);
  // It draws from the same mocked source as the losses, so a failing seed repeats its moves
  // exactly.
  const choose = <Item>(items: readonly Item[]): Item => items[Math.floor(Math.random() * items.length)]!;
  const list = ({ scene }: (typeof players)[number]) => scene.getObjects('Crab');
  for (let time = pass(); time < 12_000; time = pass()) {
    // Something happens every 150 ms, more than the 100 ms of an update, so that some moves follow
    // news of the last one and others cross it when an update is lost.
    if (time % 150 > 0) continue;
    const player = choose(players);
    // The null means creating a crab. Its chance is one in the number of crabs plus one, and it is
    // certain when none is left.
    const crab = choose([...list(player), null]);
    const shared = crab && getShared(crab);
    if (!crab || !shared) {
      // The time serves as position, which tells the crabs apart in the comparison at the end.
      const made = player.scene.createObject('Crab', { x: time, y: 0, layer: '' });
      getShared(made!).takeObjectOwnership();
    } else
      choose([
        () => shared.takeObjectOwnership(),
        () => shared.removeObjectOwnership(),
        () => shared.setPlayerObjectOwnership(choose([1, 2, 3])),
        () => shared.isObjectOwnedByCurrentPlayer() && crab.setX(time),
        () => shared.isObjectOwnedByCurrentPlayer() && crab.deleteFromScene(),
      ])();
  }
  // Six seconds without a move, for what was lost to be sent again.
  play(6000);
  // Players may hold their crabs in a different order, so the lists are sorted before they are
  // compared.
  const [first, ...others] = players.map((player) =>
    list(player)
      .map((crab) => `${crab.getX()} of ${getShared(crab).getPlayerObjectOwnership()}`)
      .sort(),
  );
  // Empty lists would agree too, and prove nothing.
  expect(first!.length).toBeGreaterThan(0);
  for (const seen of others) expect(seen).toEqual(first);
});

test('a player with a slow network stays in a game that sends more, and sees what happens now', async () => {
  const { players, pass, play, network } = await playTogether(1);
  const [host] = players;
  for (let x = 1; x <= 30; x++) host!.scene.createObject('Crab', { x, y: 0, layer: '' });
  // The host has a socket already, so this slows down the guest alone, to 50,000 characters a
  // second.
  network.download = 50;
  const guest = await openPlayer('Player 2');
  players.push(guest);
  play(3000);
  // If the guest were dropped and came back, there would be another socket at the end.
  const socket = getSocket(guest);
  const start = pass();
  const longest = { down: 0, up: 0 };
  for (let time = start; time < start + 15_000; time = pass()) {
    // The position is the time at which it was set, so reading it elsewhere tells how old it is.
    for (const object of [host!.boat, ...host!.scene.getObjects('Crab'), guest.car]) object.setX(time);
    // If it is 5200 and the guest's boat stands at 4900, the delay is 300 ms. Positions from
    // before the start count as the start, so that the first reading isn't taken for a long delay.
    // The boat shows the way down and the guest's car the way up.
    longest.down = Math.max(longest.down, time - Math.max(start, guest.boat.getX()));
    longest.up = Math.max(longest.up, time - Math.max(start, host!.car.getX()));
  }
  expect(getSocket(guest)).toBe(socket);
  for (const delay of Object.values(longest)) expect(delay).toBeLessThan(2000);
});

test('what a player picks up stays away', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  for (let x = 1; x < 20; x++) host!.scene.createObject('Crab', { x, y: 0, layer: '' });
  play(3000);
  // Deleting changes the scene's list, so the loop needs a copy.
  for (const crab of guest!.scene.getObjects('Crab').slice()) {
    // The guest takes and deletes in the same frame, so the host hears of the new owner and of the
    // end at nearly the same time.
    getShared(crab).takeObjectOwnership();
    crab.deleteFromScene();
    // This is no whole number of frames, so the deletions fall at changing moments within them.
    play(107);
  }
  play(5000);
  expect(players.map(({ scene }) => scene.getObjects('Crab').length)).toEqual([0, 0]);
});

test('guests see each wave of an external layout as soon as the host creates it', async () => {
  const { players, play } = await playTogether(2);
  const { scene } = players[0]!;
  // With 0 the next wave comes in the same frame in which the last one goes, before any guest
  // could hear that those are gone.
  for (const pause of [0, 300, 1500]) {
    for (const crab of scene.getObjects('Crab').slice()) crab.deleteFromScene();
    play(pause);
    scene.createObjectsFromExternalLayout('Wave', 0, 0, 0);
    play(300);
    expect(players.map((player) => player.scene.getObjects('Crab').length)).toEqual([3, 3]);
  }
});

test('what the events of one player alone create for another one does not stay', async () => {
  const { players, pass } = await playTogether(2);
  const guest = players[1]!;
  // Player 1 never created this crab and is told to own it, so nobody keeps it alive for good.
  getShared(guest.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!).setPlayerObjectOwnership(1);
  // The counter starts at 0 when both are in the game, so this goes on to ten seconds after that.
  while (pass() < 10_000);
  expect(guest.scene.getObjects('Crab')).toHaveLength(1);
});

test('nor does what they create for somebody who joins just then', async () => {
  const { players, play } = await playTogether(2);
  const guest = players[1]!;
  // There is no player 3 yet. They arrive next, and don't have the crab either.
  getShared(guest.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!).setPlayerObjectOwnership(3);
  players.push(await openPlayer('Player 3'));
  play(10_000);
  expect(guest.scene.getObjects('Crab')).toHaveLength(1);
});

test('a player keeps the variable that they take when a scene starts', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  host!.variables.takeVariableOwnership(host!.scene, host!.turn);
  play(5000);
  // As each scene does.
  guest!.peers.send('whole state', null);
  // The host's answer to the request may still name the host as owner, since it can leave before
  // this claim arrives. The claim has to outlast it.
  guest!.variables.takeVariableOwnership(guest!.scene, guest!.turn);
  play(500);
  guest!.turn.setNumber(7);
  play(500);
  expect([host!.turn.getAsNumber(), guest!.turn.getAsNumber()]).toEqual([7, 7]);
});

test('a player who claims what no game has keeps nobody from the news of the host', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  // The original is kept because the spy takes its place. Each request is measured and then passed
  // on unchanged.
  const { ask } = host!.peers.connection!;
  let longest = 0;
  vi.spyOn(host!.peers.connection!, 'ask').mockImplementation(function (this: LobbyConnection, request) {
    longest = Math.max(longest, JSON.stringify(request).length);
    return ask.call(this, request);
  });
  // Told in one request, these keys alone would make over 600,000 characters. They are given to
  // the host directly, as if player 2 had sent them.
  for (let i = 0; i < 6000; i++) {
    const content = { key: `game/${i}${'x'.repeat(100)}`, owner: 2 };
    host!.peers.onMessage(2, { kind: 'variable owner', content });
  }
  play(5000);
  expect(longest).toBeLessThan(50_000);

  // An honest claim still has to work after the flood.
  guest!.variables.takeVariableOwnership(guest!.scene, guest!.turn);
  guest!.turn.setNumber(7);
  play(500);
  expect(host!.turn.getAsNumber()).toBe(7);
});

test('a player who asks again and again gets a value once a second, and only from the host', async () => {
  const { players, play } = await playTogether(3);
  const [host, guest, other] = players;
  guest!.variables.takeVariableOwnership(guest!.scene, guest!.turn);
  play(500);
  // These spies only count: the messages still go out.
  const sent = [host!, other!].map(({ peers }) => vi.spyOn(peers, 'send'));
  // That makes 19 requests over 1900 ms, each naming the variable twice. One answer at the start
  // and one a second later are two, and the third player gives none.
  for (let time = 0; time < 1900; time += 100) {
    for (const { peers } of [host!, other!])
      peers.onMessage(2, { kind: 'promised variables', content: ['game/Turn', 'game/Turn'] });
    play(100);
  }
  const answers = sent.map(({ mock }) => mock.calls.filter(([kind]) => kind === 'variable owner').length);
  expect(answers).toEqual([2, 0]);
});

test('a large grid arrives together with what changes in the same frame', async () => {
  const { players, pass } = await playTogether(2);
  const [host, guest] = players;
  const seen = new Set<string>();
  for (let turn = 1; turn <= 5; turn++) {
    host!.turn.setNumber(turn);
    // A grid of 40,000 numbers, all of them changed in each turn, next to one small number that
    // would easily overtake it.
    host!.score.fromObject(Array.from({ length: 200 }, () => Array.from({ length: 200 }, () => 100 + turn)));
    // The length grows by 10 ms a turn, so the changes start at different points of a frame. The
    // set keeps each pair once, in the order in which it first appeared.
    for (const end = pass() + 400 + 10 * turn; pass() < end; )
      seen.add(`${guest!.turn.getAsNumber()} ${guest!.score.getChildAt(0).getChildAt(0).getAsNumber()}`);
  }
  // The first pair is from before the first turn. A pair such as "2 101" would mean that the
  // number came before its grid.
  expect([...seen].slice(1)).toEqual(['1 101', '2 102', '3 103', '4 104', '5 105']);
});

test('a newcomer has all that the host tells, also when it is too long for one message', async () => {
  const { players, play } = await playTogether(1);
  const [host] = players;
  // With twelve notes of 90,000 characters, the whole state comes to just over two million
  // characters.
  const texts = ['a', 'b'].map((letter) => letter.repeat(500_000));
  host!.score.setString(texts[0]!);
  host!.turn.setString(texts[1]!);
  for (let x = 1; x <= 12; x++) {
    const crab = host!.scene.createObject('Crab', { x, y: 0, layer: '' })!;
    crab.getVariables().get('Note').setString('c'.repeat(90_000));
  }
  // The newcomer's page places this crab by itself, so they also have to hear that it is gone:
  // twelve are expected, not thirteen.
  host!.crab.deleteFromScene();
  play(2000);
  const guest = await openPlayer('Player 2');
  players.push(guest);
  play(3000);
  const { scene, score, turn, variables } = guest;
  // Comparing to true or false keeps half a million characters out of the report when it fails.
  expect([score, turn].map((variable, i) => variable.getAsString() === texts[i])).toEqual([true, true]);
  expect(scene.getObjects('Crab').length).toBe(12);

  // What rests takes little of the network from then on, and nothing waits long for its turn when all of it changes.
  play(3000);
  // Ten seconds of rest may cost 2,500,000 characters at most, which is little more than sending
  // the whole state once.
  const send = vi.spyOn(getSocket(host!), 'send');
  play(10_000);
  expect(send.mock.calls.reduce((sum, [data]) => sum + String(data).length, 0)).toBeLessThan(2_500_000);
  const long = [host!, guest].map((player) => [
    player.score,
    player.turn,
    ...player.scene.getObjects('Crab').map((crab) => crab.getVariables().get('Note')),
  ]);
  // One character is added to each text, so every long value has to travel again in full or in
  // part, and the last character shows that it has.
  for (const variable of long[0]!) variable.setString(`${variable.getAsString()}!`);
  play(1500);
  expect(long[1]!.map((variable) => variable.getAsString().at(-1))).toEqual(long[0]!.map(() => '!'));

  // Others can't fill the memory of the host, who still hears of short values.
  const names = ['First', 'Second'];
  const seen = names.map((name) => host!.scene.getVariables().get(name));
  const own = names.map((name) => scene.getVariables().get(name));
  for (const variable of own) {
    variables.takeVariableOwnership(scene, variable);
    // The two add up to 1,800,000 characters. The host keeps the first and has nothing of the
    // second, until that becomes short.
    variable.setString('d'.repeat(900_000));
  }
  play(3000);
  expect(seen.map((variable) => variable.getAsString().length)).toEqual([900_000, 0]);
  own[1]!.setNumber(5);
  play(500);
  expect(seen[1]!.getAsNumber()).toBe(5);
});

test('a player keeps a variable that the events of the host have not used yet', async () => {
  const { players, play } = await playTogether(2);
  const { variables, scene } = players[1]!;
  // Asking for a variable that isn't declared makes it, here in the guest's scene alone. The host
  // has nothing by that name to confirm the claim with.
  const made = scene.getVariables().get('Made');
  variables.takeVariableOwnership(scene, made);
  play(10_000);
  expect(variables.getPlayerVariableOwnership(scene, made)).toBe(2);
});

test('a player keeps the object that they take while the host is still in the scene before', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  // The host's scene gives another name for half a second, so the guest's claim comes from a scene
  // in which the host isn't yet.
  const earlier = vi.spyOn(host!.scene, 'getName').mockReturnValue('Menu');
  getShared(guest!.crab).takeObjectOwnership();
  play(500);
  earlier.mockRestore();
  play(8000);
  guest!.crab.setX(7);
  play(500);
  expect([host!.crab.getX(), guest!.crab.getX()]).toEqual([7, 7]);
});

test('players have what the host sets up for them, also before they come', async () => {
  const { players, play } = await playTogether(1);
  const [host] = players;
  const made = host!.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
  const pieces = addPieces(host!.crab, 100);
  // Given first and set afterwards: the host still decides the values, as player 2 isn't there to
  // do it.
  for (const crab of [host!.crab, made]) {
    getShared(crab).setPlayerObjectOwnership(2);
    crab.setX(66);
  }
  const { variables, scene: hostScene, score, turn } = host!;
  variables.setPlayerVariableOwnership(hostScene, score, 2);
  score.setNumber(66);
  play(1500);
  players.push(await openPlayer('Player 2'));
  // An empty store, which fills as pieces arrive.
  const received = addPieces(players[1]!.crab);
  play(3000);
  expect(received).toEqual(pieces);
  // Now in the other order: the ball and Turn get their value before they are given away, with the
  // guest already in the game.
  host!.ball.setX(77);
  getShared(host!.ball).setPlayerObjectOwnership(2);
  turn.setNumber(77);
  variables.setPlayerVariableOwnership(hostScene, turn, 2);
  play(1000);
  for (const { scene, crab, ball, ...player } of players) {
    // What was placed is never created anew: that would run events, and lose what only the editor knows.
    expect(scene.getObjects('Crab')[0] === crab).toBe(true);
    expect([...scene.getObjects('Crab'), ball].map((each) => each.getX())).toEqual([66, 66, 77]);
    expect([player.score, player.turn].map((variable) => variable.getAsNumber())).toEqual([66, 77]);
  }
});

test('players have what was kept for them, also when the host has told of it before it hears of them', async () => {
  // The host's own connection is 100 ms slower, so it hears of newcomers later than the other
  // players do.
  const { players, play } = await playTogether(2, 0, 100);
  const { crab, peers, scene: hostScene, score, variables } = players[0]!;
  getShared(crab).setPlayerObjectOwnership(3);
  crab.setX(66);
  variables.setPlayerVariableOwnership(hostScene, score, 3);
  score.setNumber(66);
  play(5000);
  // Player 2 asks for everything just before the newcomers arrive, so the host's answer is under
  // way before it knows of them.
  peers.onMessage(2, { kind: 'whole state' });
  play(50);
  players.push(await openPlayer('Player 3'), await openPlayer('Player 4'));
  for (let time = 0; time < 5000; time += 100) {
    play(100);
    // This is looked at all along, because an object that is deleted and created again would have
    // the right position at the end.
    expect(players.every((player) => player.scene.getObjects('Crab')[0] === player.crab)).toBe(true);
    expect(score.getAsNumber()).toBe(66);
  }
  for (const player of players) expect([player.crab.getX(), player.score.getAsNumber()]).toEqual([66, 66]);
  expect(getShared(players[2]!.crab).isObjectOwnedByCurrentPlayer()).toBe(true);
});

test('players have what was kept for them, also when the host leaves before it hears of them', async () => {
  const { players, play } = await playTogether(2);
  const host = players[0]!;
  getShared(host.crab).setPlayerObjectOwnership(3);
  host.crab.setX(66);
  host.variables.setPlayerVariableOwnership(host.scene, host.score, 3);
  host.score.setNumber(66);
  play(5000);
  // The host can still send but hears nothing more, so it never learns of player 3.
  getSocket(host).onmessage = () => {};
  // The departing host gets no more frames and isn't compared at the end. What player 3 has must
  // come from what player 2 was told before.
  players.shift();
  players.push(await openPlayer('Player 3'));
  play(200);
  host.multiplayer.leaveGameLobby();
  play(6000);
  for (const { crab, score } of players) expect([crab.getX(), score.getAsNumber()]).toEqual([66, 66]);
});

test('players who come from another scene soon have what the host has set up for them', async () => {
  const { players, play } = await playTogether(2);
  const [host, second] = players;
  // The `scene` of a player is the one that was opened first, so after a change the current one
  // has to come from the stack.
  const getScene = ({ scene }: typeof host & {}) => scene.getGame().getSceneStack().getCurrentScene()!;
  const getWind = (player: typeof host & {}) => getScene(player).getVariables().get('Wind');
  play(500);
  // The request is carried out in the step that follows, so the new scene exists on the next line,
  // while the others have yet to hear of it.
  host!.scene.request = { kind: 'replace', sceneName: 'Level', stopsOthers: true };
  host!.step();
  const level = getScene(host!);
  getShared(level.createObject('Hero', { x: 5, y: 0, layer: '' })!).setPlayerObjectOwnership(3);
  getWind(host!).setNumber(5);
  host!.variables.setPlayerVariableOwnership(level, getWind(host!), 2);
  const third = await openPlayer('Player 3');
  players.push(third);
  // The players follow at different times. The 600 ms count from the moment at which the last of
  // them is there.
  while (getScene(second!).getName() !== 'Level' || getScene(third).getName() !== 'Level') play(1);
  play(600);
  expect(getScene(third).getObjects('Hero')).toHaveLength(1);
  expect(players.map((player) => getWind(player).getAsNumber())).toEqual([5, 5, 5]);
  // Player 2 was made the owner of Wind, so this change has to reach the host too.
  getWind(second!).setNumber(6);
  play(500);
  expect(players.map((player) => getWind(player).getAsNumber())).toEqual([6, 6, 6]);
});

test('players own what was given to them in another scene, although an earlier version of the game never says its value', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  // With this handler the host leaves such requests unanswered.
  host!.peers.on('promised variables', () => {});
  const getScene = ({ scene }: typeof host & {}) => scene.getGame().getSceneStack().getCurrentScene()!;
  const getWind = (player: typeof host & {}) => getScene(player).getVariables().get('Wind');
  play(500);
  host!.scene.request = { kind: 'replace', sceneName: 'Level', stopsOthers: true };
  host!.step();
  host!.variables.setPlayerVariableOwnership(getScene(host!), getWind(host!), 2);
  while (getScene(guest!).getName() !== 'Level') play(1);
  // Long enough for the guest to stop waiting for a value that nobody will tell.
  play(7000);
  getWind(guest!).setNumber(6);
  play(500);
  expect(players.map((player) => getWind(player).getAsNumber())).toEqual([6, 6]);
});

test('who has played longest is the next host', async () => {
  const { players, play } = await playTogether(3);
  const [first, second, third] = players;
  first!.multiplayer.leaveGameLobby();
  play(500);
  // The newcomer takes number 1, which is free again.
  players.push(await openPlayer('Player 4'));
  second!.multiplayer.leaveGameLobby();
  play(500);
  // Player 3 is the host although the newcomer has the lower number: the time in the game decides.
  expect(players[3]!.peers.lobby).toMatchObject({ own: 1, host: 3 });
  expect(third!.multiplayer.isCurrentPlayerHost()).toBe(true);
});

test('what players leave behind stays, although its new owner has just told what it had until then', async () => {
  const { players, play } = await playTogether(4);
  const [first, second, third, last] = players;
  for (const { boat } of players) getShared(boat).properties.actionOnPlayerDisconnect = 'GiveOwnershipToHost';
  getShared(third!.boat).takeObjectOwnership();
  play(3000);
  // The boat goes from player 3 to the host, and then from that host to the next one, who is
  // player 2.
  for (const [leaver, heir] of [
    [third, first],
    [first, second],
  ]) {
    // Player 4 asks for everything 50 ms before the owner leaves, so the heir's latest full answer
    // still has the boat with the one who goes.
    heir!.peers.onMessage(4, { kind: 'whole state' });
    play(50);
    leaver!.multiplayer.leaveGameLobby();
    play(3000);
    const { scene, boat, crab } = last!;
    expect(scene.getObjects('Boat')[0] === boat && scene.getObjects('Crab')[0] === crab).toBe(true);
  }
});

test.each([0, 60_000])(
  'players soon get what the host has for them from the editor or a saved game, after %d ms alone',
  async (alone) => {
    const { players, play } = await playTogether(3);
    const time = players[0]!.scene.getTimeManager();
    // Bound to its object and fetched before the spy, which would otherwise call itself.
    const getTime = time.getTimeFromStart.bind(time);
    vi.spyOn(time, 'getTimeFromStart').mockImplementation(() => getTime() + alone);
    const made = players[0]!.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
    // The property is written directly, as loaded data would have it, with no call that announces
    // a new owner.
    getShared(made).properties.playerNumber = 2;
    play(4000);
    // Player 2 moves their own copy. If the others follow, the crab is really theirs.
    players[1]!.scene.getObjects('Crab')[1]!.setX(50);
    play(500);
    expect(players.map(({ scene }) => scene.getObjects('Crab').map((crab) => crab.getX()))).toEqual(
      players.map(() => [0, 50]),
    );
  },
);

test('players get what the host creates for them as its events set it up after that', async () => {
  const { players, play } = await playTogether(3);
  const made = players[0]!.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
  // Two owners within one frame: the later one counts, and the position that is set after both
  // still has to arrive.
  for (const player of [3, 2]) getShared(made).setPlayerObjectOwnership(player);
  made.setX(50);
  play(500);
  const list = players.map(({ scene }) =>
    scene.getObjects('Crab').map((crab) => [crab.getX(), getShared(crab).getPlayerObjectOwnership()]),
  );
  expect(list).toEqual(
    players.map(() => [
      [0, 0],
      [50, 2],
    ]),
  );
});

test('nobody sees twice what all events create for a player', async () => {
  const { players, pass } = await playTogether(3);
  // Every page runs the same events, so there are three crabs that have to become one.
  for (const { scene } of players)
    getShared(scene.createObject('Crab', { x: 5, y: 0, layer: '' })!).setPlayerObjectOwnership(2);
  for (let time = 0; time < 1000; time++) {
    pass();
    // Checked in each millisecond: two are the placed crab and the shared one, with no moment of a
    // double or of a gap.
    expect(players.map(({ scene }) => scene.getObjects('Crab').length)).toEqual([2, 2, 2]);
  }
});

test('an object that is given to a player stays, although they create another one before they hear of it', async () => {
  const { players, play } = await playTogether(3);
  const [host, guest, other] = players;
  const made = host!.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
  play(300);
  const copy = other!.scene.getObjects('Crab')[1]!;
  getShared(made).setPlayerObjectOwnership(2);
  // Half of the network's delay, so the guest creates a crab before knowing that the other one is
  // theirs.
  play(50);
  getShared(guest!.scene.createObject('Crab', { x: 7, y: 0, layer: '' })!).takeObjectOwnership();
  play(400);
  for (let time = 0; time < 5000; time += 10) {
    play(10);
    for (const { scene } of players)
      expect(scene.getObjects('Crab').map((crab) => crab.getX())).toEqual([0, 5, 7]);
  }
  expect([host, other].map((player) => player!.scene.getObjects('Crab')[1])).toEqual([made, copy]);
});

test('what all events create for a player stays one thing, also if that player has the scene later', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  const create = ({ scene }: (typeof players)[number]) => {
    // Sets the owner without announcing it, as a value from the editor would.
    getShared(scene.createObject('Crab', { x: 5, y: 0, layer: '' })!).properties.playerNumber = 2;
  };
  create(host!);
  // Their page is still loading it.
  players.pop();
  // Without frames the guest's scene stands still, but the host goes on for six seconds with a
  // crab that its owner doesn't have.
  play(6000);
  players.push(guest!);
  play(2500);
  create(guest!);
  play(10_000);
  expect(players.map(({ scene }) => scene.getObjects('Crab').length)).toEqual([2, 2]);
});

test('what all events create for a player stays one thing, however late the host enters the scene', async () => {
  const { players, play } = await playTogether(2);
  const [host, guest] = players;
  // To their scenes no time passes, so a rule that depends on how long ago the scene began sees
  // them as just started.
  for (const { scene } of players) vi.spyOn(scene.getTimeManager(), 'getTimeFromStart').mockReturnValue(0);
  const create = ({ scene }: (typeof players)[number]) =>
    getShared(scene.createObject('Crab', { x: 5, y: 0, layer: '' })!).setPlayerObjectOwnership(2);
  const earlier = vi.spyOn(host!.scene, 'getName').mockReturnValue('Menu');
  create(guest!);
  play(3000);
  earlier.mockRestore();
  create(host!);
  play(8000);
  expect(players.map(({ scene }) => scene.getObjects('Crab').length)).toEqual([2, 2]);
});

describe('players who come back', () => {
  async function start() {
    const { players, pass, network } = await playTogether(2);
    const [host, guest] = players;
    // A clock step of 0 after each millisecond lets promises settle. Joining and reconnecting wait
    // for those, and would otherwise stand still until the end of the loop.
    const play = async (time: number) => {
      for (let left = time; left > 0; left--) {
        pass();
        await vi.advanceTimersByTimeAsync(0);
      }
    };
    return { host: host!, guest: guest!, players, network, play };
  }

  test('learn what the host has taken meanwhile', async () => {
    const { host, guest, play } = await start();
    getShared(guest.crab).takeObjectOwnership();
    await play(500);
    // A network that is gone closes nothing, and the service doesn't know it at once.
    getSocket(guest).onmessage = () => {};
    // The guest hears none of this, and has to learn it after noticing the silence and connecting
    // again.
    getShared(host.crab).takeObjectOwnership();
    await play(8000);
    host.crab.setX(77);
    await play(500);
    expect([guest.crab.getX(), getShared(guest.crab).isObjectOwnedByCurrentPlayer()]).toEqual([77, false]);
  });

  test('agree with the others about who owns a variable that they have taken in vain', async () => {
    const { host, guest, players, play } = await start();
    // Nobody notices at once that the network is gone.
    getSocket(guest).send = () => {};
    // The claim is lost, so for now the guest alone believes in it.
    guest.variables.takeVariableOwnership(guest.scene, guest.turn);
    await play(12_000);
    host.turn.setNumber(7);
    await play(500);
    expect(players.map(({ turn }) => turn.getAsNumber())).toEqual([7, 7]);
  });

  test('learn what the host has taken and deleted meanwhile', async () => {
    const { host, guest, network, play } = await start();
    getShared(guest.crab).takeObjectOwnership();
    await play(500);
    // The guest's present socket keeps its speed. The one that they open within the next 100 ms is
    // slow, and later ones are quick again, which gives the host time to act while they are away.
    network.delay = 1500;
    getSocket(guest).close(4000);
    await play(100);
    network.delay = 0;
    getShared(host.crab).takeObjectOwnership();
    host.crab.deleteFromScene();
    await play(12_000);
    expect(guest.scene.getObjects('Crab')).toHaveLength(0);
  });

  test('keep what they have given to others meanwhile', async () => {
    const { host, guest, play } = await start();
    getSocket(host).close(4000);
    const made = host.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
    // The host gives both crabs away while it is cut off. It has to keep them on its return, and
    // the guest has to get the new one as well.
    for (const crab of [host.crab, made]) getShared(crab).setPlayerObjectOwnership(2);
    await play(6000);
    expect(host.scene.getObjects('Crab')).toEqual([host.crab, made]);
    expect(guest.scene.getObjects('Crab').map((crab) => crab.getX())).toEqual([0, 5]);
  });

  test('forget who owned what in an earlier game', async () => {
    const { host, guest, players, play } = await start();
    getShared(guest.crab).takeObjectOwnership();
    await play(500);
    for (const { multiplayer } of [host, guest]) multiplayer.leaveGameLobby();
    await play(500);
    const other = await openPlayer('Player 3');
    players.push(other);
    // Player 3 came first this time, so the guest is number 2 again. Their claim from the last
    // game, under the same number, must not keep the new host's moves away.
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    await play(3000);
    other.crab.setX(77);
    await play(500);
    expect([guest.peers.lobby?.own, guest.crab.getX()]).toEqual([2, 77]);
  });

  test('are seen at once with what they had created', async () => {
    const { host, guest, play } = await start();
    getShared(guest.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!).takeObjectOwnership();
    // The first pass asks to join while already in the game, the second leaves and takes the crab
    // along, and the third brings it back.
    for (const count of [2, 1, 2]) {
      if (count === 1) guest.multiplayer.leaveGameLobby();
      else void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
      await play(500);
      expect(host.scene.getObjects('Crab')).toHaveLength(count);
    }
  });

  test('are seen with what the host had created for them', async () => {
    const { host, guest, play } = await start();
    host.scene.createObject('Crab', { x: 5, y: 0, layer: '' });
    await play(500);
    const made = guest.scene.getObjects('Crab')[1]!;
    // The guest becomes the owner of something that the host made, so it leaves the host's scene
    // together with them.
    getShared(made).takeObjectOwnership();
    await play(500);
    guest.multiplayer.leaveGameLobby();
    await play(500);
    expect(host.scene.getObjects('Crab')).toHaveLength(1);
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    await play(3000);
    made.setX(50);
    await play(500);
    expect(host.scene.getObjects('Crab').map((crab) => crab.getX())).toEqual([0, 50]);
  });

  test('are seen by a new host with what they take when the game starts for them', async () => {
    const { host, guest, players, play } = await start();
    const made = guest.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
    getShared(made).takeObjectOwnership();
    await play(500);
    guest.multiplayer.leaveGameLobby();
    await play(500);
    const other = await openPlayer('Player 3');
    players.push(other);
    host.multiplayer.leaveGameLobby();
    await play(500);
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    // Waits for the first moment at which the lobby is known, to take the crab as early as the
    // events of a game could.
    while (!guest.peers.lobby) await play(1);
    getShared(made).takeObjectOwnership();
    await play(3000);
    expect(other.scene.getObjects('Crab').map((crab) => crab.getX())).toEqual([0, 5]);
  });

  test('keep what they had left when the host leaves as they come, and they are cut off as the next host', async () => {
    const { host, guest, players, network, play } = await start();
    const other = await openPlayer('Player 3');
    players.push(other);
    // Each player sets this in their own copy, as any of them may be the host when somebody
    // leaves.
    for (const { crab } of players) getShared(crab).properties.actionOnPlayerDisconnect = 'DoNothing';
    getShared(guest.crab).takeObjectOwnership();
    await play(3000);
    guest.multiplayer.leaveGameLobby();
    await play(500);
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    while (!guest.peers.lobby) await play(1);
    // Both others go before the guest could hear what was kept, which leaves the guest as host
    // with just their own knowledge.
    host.multiplayer.leaveGameLobby();
    other.multiplayer.leaveGameLobby();
    await play(100);
    void other.multiplayer.authenticateAndQuickJoinLobby(other.scene, false, false);
    await play(5000);
    expect(guest.multiplayer.isCurrentPlayerHost()).toBe(true);
    network.delay = 1000;
    getSocket(guest).close(4000);
    await play(100);
    network.delay = 0;
    // The crab must neither vanish nor be replaced while the new host is away, so each millisecond
    // is looked at.
    for (let time = 0; time < 8000; time++) {
      await play(1);
      expect(other.scene.getObjects('Crab')).toEqual([other.crab]);
    }
    guest.crab.setX(70);
    await play(3000);
    expect(other.crab.getX()).toBe(70);
  });

  test('have again what they had left, as does whoever takes their number', async () => {
    const { host, guest, players, play } = await start();
    const made = guest.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
    for (const crab of [guest.crab, made]) getShared(crab).takeObjectOwnership();
    await play(500);
    const list = ({ scene }: typeof host) => scene.getObjects('Crab');
    for (const crab of list(host)) getShared(crab).properties.actionOnPlayerDisconnect = 'DoNothing';
    guest.multiplayer.leaveGameLobby();
    await play(500);
    // Moved while its owner is away. On their return 40 has to win over the position that the
    // guest remembers.
    host.crab.setX(40);
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    await play(3000);
    expect([host.crab.getX(), guest.crab.getX()]).toEqual([40, 40]);
    guest.crab.setX(50);
    made.setX(60);
    await play(500);
    guest.multiplayer.leaveGameLobby();
    // This time they don't return, and the next player to join gets number 2 and the crabs with
    // it.
    players.pop();
    await play(500);
    players.push(await openPlayer('Player 3'));
    await play(3000);
    for (const player of players)
      expect(list(player).map((crab) => [crab.getX(), getShared(crab).getPlayerObjectOwnership()])).toEqual([
        [50, 2],
        [60, 2],
      ]);
  });

  test('have what is theirs from the editor as their events set it up, and later what became of it', async () => {
    const { host, guest, play } = await start();
    guest.car.setX(5);
    await play(3000);
    expect([host.car.getX(), guest.car.getX()]).toEqual([5, 5]);
    host.multiplayer.endLobbyGame();
    await play(500);
    guest.multiplayer.leaveGameLobby();
    await play(500);
    host.car.setX(7);
    // The host waits in the lobby: this starts the game for both.
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    // The car is placed on both pages, so a second one could appear for a moment as the game
    // starts. The end alone wouldn't show it.
    for (let time = 0; time < 3000; time++) {
      await play(1);
      expect(host.scene.getObjects('Car')).toHaveLength(1);
    }
    expect([host.car.getX(), guest.car.getX()]).toEqual([7, 7]);
  });

  test('find what the host had created and given to them still there', async () => {
    const { host, guest, play } = await start();
    const made = host.scene.createObject('Crab', { x: 5, y: 0, layer: '' })!;
    getShared(made).properties.actionOnPlayerDisconnect = 'DoNothing';
    getShared(made).setPlayerObjectOwnership(2);
    await play(3000);
    guest.multiplayer.leaveGameLobby();
    await play(3000);
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    await play(3000);
    guest.scene.getObjects('Crab')[1]!.setX(50);
    await play(500);
    // The index shows that it is still the very object that the host had created, and the position
    // that the guest steers it.
    expect([host.scene.getObjects('Crab').indexOf(made), made.getX()]).toEqual([1, 50]);
  });

  test('leave to others what all events create for their number', async () => {
    const { host, guest, players, play } = await start();
    const create = ({ scene }: typeof host) => {
      const made = getShared(scene.createObject('Crab', { x: 5, y: 0, layer: '' })!);
      made.properties.actionOnPlayerDisconnect = 'DoNothing';
      made.setPlayerObjectOwnership(2);
    };
    for (const player of players) create(player);
    await play(6000);
    guest.multiplayer.leaveGameLobby();
    players.pop();
    await play(500);
    const other = await openPlayer('Player 3');
    players.push(other);
    // To the newcomer's scene a minute has passed, so its crab can't be matched to the host's by
    // having been created at the start.
    vi.spyOn(other.scene.getTimeManager(), 'getTimeFromStart').mockReturnValue(60_000);
    create(other);
    await play(3000);
    other.scene.getObjects('Crab')[1]!.setX(50);
    await play(500);
    expect(host.scene.getObjects('Crab').map((crab) => crab.getX())).toEqual([0, 50]);
  });

  test('hear all that was said meanwhile', async () => {
    const { host, guest, network, play } = await start();
    // The next connection would take 20 seconds to carry anything, so nothing is heard during the
    // 160 messages and the 8 seconds after them.
    network.delay = 20_000;
    getSocket(guest).close(4000);
    for (let i = 1; i <= 160; i++) {
      host.messages.sendCustomMessage('Chat', String(i));
      await play(50);
    }
    await play(8000);
    network.delay = 0;
    // The game gives just the latest message, so it is read in each millisecond, and the set
    // collects what was there even briefly.
    const heard = new Set<string>();
    for (let time = 0; time < 10_000; time++) {
      await play(1);
      heard.add(guest.messages.getCustomMessageData('Chat'));
    }
    // This is the value before the first message.
    heard.delete('');
    expect(heard.size).toBe(160);
  });

  test.each(['host', 'guest'] as const)(
    'hear what was said in its order, whoever was cut off: %s',
    async (who) => {
      const players = await start();
      const heard: number[] = [];
      for (let sent = 1; sent <= 60; sent++) {
        players.host.messages.sendCustomMessage('Door', String(sent));
        // Nothing gets through any more, and nobody says so.
        if (sent === 5) Object.assign(getSocket(players[who]), { send() {}, onmessage() {} });
        for (let time = 0; time < 200; time++) {
          await players.play(1);
          const latest = Number(players.guest.messages.getCustomMessageData('Door'));
          // Changes are recorded, not distinct values, so a step back to an older message would
          // show up in the list.
          if (heard.at(-1) !== latest) heard.push(latest);
        }
      }
      // The empty text from before the first message becomes 0 and is dropped. What is left has to
      // be 1, 2, 3 and so on, without a gap or a repetition.
      expect(heard.filter(Boolean)).toEqual(Array.from({ length: heard.at(-1)! }, (_, i) => i + 1));
      // The last few of the 60 may still be on their way when the loop ends.
      expect(heard.at(-1)).toBeGreaterThan(50);
    },
  );

  test('keep their place when the first attempt takes too long', async () => {
    const { guest, network, play } = await start();
    network.delay = 2600;
    getSocket(guest).close(4000);
    await play(100);
    network.delay = 0;
    await play(6000);
    // The list has to hold exactly these two: the slow attempt must not leave a third entry
    // behind.
    expect(guest.peers.lobby).toMatchObject({ own: 2, players: [{ number: 1 }, { number: 2 }] });
  });

  test('leave at once, and play the next game although they ask for it in the same moment', async () => {
    const { guest, play } = await start();
    guest.multiplayer.leaveGameLobby();
    // There is no wait before this: the game is over for the player as soon as they leave.
    expect(guest.multiplayer.isLobbyGameRunning()).toBe(false);
    void guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    await play(1000);
    expect(guest.multiplayer.isLobbyGameRunning()).toBe(true);
  });

  test('can search again after they have left during a search', async () => {
    const { guest, play } = await start();
    const join = () => guest.multiplayer.authenticateAndQuickJoinLobby(guest.scene, false, false);
    guest.multiplayer.leaveGameLobby();
    await play(500);
    // The socket exists already, so `network` wouldn't reach it. With 100 ms each way, leaving
    // after 50 ms falls into the middle of the search.
    Object.assign(getSocket(guest), { delay: 100 });
    void join();
    await play(50);
    guest.multiplayer.leaveGameLobby();
    await play(500);
    void join();
    await play(500);
    expect(guest.multiplayer.isLobbyGameRunning()).toBe(true);
  });

  test.each(['leaveGameLobby', 'endLobbyGame'] as const)('are heard after an outage: %s', async (action) => {
    const { host, guest, play } = await start();
    const socket = getSocket(guest);
    // Nobody notices at once that the network is gone.
    socket.send = socket.onmessage = () => {};
    // The message goes nowhere at first, so it has to be told again over the next connection.
    guest.multiplayer[action]();
    await play(6000);
    const isHeard =
      action === 'endLobbyGame'
        ? !host.multiplayer.isLobbyGameRunning()
        : host.multiplayer.getPlayersInLobbyCount() === 1;
    expect(isHeard).toBe(true);
  });

  test('go on without a host who is away for a moment, and end with one who leaves', async () => {
    const { host, guest, network, play } = await start();
    host.multiplayer.endLobbyWhenHostLeaves(true);
    await play(500);
    network.delay = 1000;
    getSocket(host).close(4000);
    await play(100);
    network.delay = 0;
    await play(5000);
    // The guest has become the host, and the first player is back in a game that goes on. So it
    // ends when the guest leaves, as they are the host by then.
    expect([guest.peers.lobby?.host, host.multiplayer.isLobbyGameRunning()]).toEqual([2, true]);
    guest.multiplayer.leaveGameLobby();
    await play(4000);
    expect(host.multiplayer.isLobbyGameRunning()).toBe(false);
  });

  test('have the first of them as host', async () => {
    const { host, guest, network, play } = await start();
    // The old host's next connection is far slower than the guest's, so the guest is back first
    // and takes over.
    network.delay = 20_000;
    getSocket(host).close(4000);
    await play(100);
    network.delay = 0;
    getSocket(guest).close(4000);
    await play(1000);
    expect(guest.peers.lobby?.host).toBe(2);
  });
});
