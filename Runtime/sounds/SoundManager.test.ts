import { afterEach, expect, test, vi } from 'vitest';
import { evtTools } from '../engine';
import { tryAgain } from '../input/gestures';
import { LostFileError } from '../resources/loadFile';
import { playScene } from '../testing/playScene';

const bytes = Uint8Array.from('OggS0000', (letter) => letter.charCodeAt(0)).buffer;
vi.mock('../resources/loadFile', async (load) => ({
  ...(await load<object>()),
  loadFile: async () => bytes,
}));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  vi.useRealTimers();
});

class SilentAudio {
  play = async () => {};
  pause() {}
  removeAttribute() {}
  load() {}
}

test('music that goes on in the next scene keeps its file until it ends', async () => {
  vi.stubGlobal('Audio', SilentAudio);
  const free = vi.spyOn(URL, 'revokeObjectURL');
  const song = { kind: 'audio', name: 'song', file: 'song.wav' };
  const { game } = await playScene([], [], { data: { resources: { resources: [song] } } });
  await game.sounds.load(song, song.file);
  game.sounds.playMusic('song', true, 100, 1, 1);
  game.sounds.unload(song);
  expect(free).not.toHaveBeenCalled();
  game.sounds.stopAll();
  expect(free).toHaveBeenCalledOnce();
});

test('music and loops that events start in each frame play once, and follow the volume and pitch', async () => {
  imitateIPhone().isInGesture = true;
  const song = { kind: 'audio', name: 'song', file: 'song.wav' };
  const { game, scene, run } = await playScene([], [], {
    data: { resources: { resources: [song] } },
    code: (scene) => () => {
      for (const volume of [100, 30]) evtTools.sound.playMusic(scene, 'song', true, volume, 1);
      evtTools.sound.playMusicOnChannel(scene, 'song', 1, true, 100, 1);
      evtTools.sound.playSoundOnChannel(scene, 'song', 1, true, 100, scene.getFrameNumber());
    },
  });
  run(1);
  const started = (['music', 'sound'] as const).map((kind) => game.sounds.getOnChannel(kind, 1));
  evtTools.sound.setMusicVolume(scene, 1, 20);
  run(60);
  expect(game.sounds.getPlaybacks()).toMatchObject([
    { volume: 0.3, pitch: 1 },
    { volume: 0.2, pitch: 1 },
    { volume: 1, pitch: scene.getFrameNumber() },
  ]);
  expect(game.sounds.getOnChannel('music', 1)).toBe(started[0]);
  expect(game.sounds.getOnChannel('sound', 1)).toBe(started[1]);
});

test('music waits for its paused scene, unless events stop it there, also in a saved game', async () => {
  vi.stubGlobal(
    'Audio',
    class extends SilentAudio {
      constructor(public src: string) {
        super();
        songs.push(this);
      }
      paused = true;
      override play = async () => {
        this.paused = false;
      };
      override pause() {
        this.paused = true;
      }
    },
  );
  const songs: { src: string; paused: boolean }[] = [];
  vi.spyOn(URL, 'createObjectURL').mockReturnValueOnce('level').mockReturnValueOnce('menu');
  const resources = ['level', 'menu'].map((name) => ({ kind: 'audio', name, file: name }));
  const layouts = ['Pause', 'Title'].map((name) => ({ name, layers: [{ name: '' }] }));
  const { game } = await playScene([], [], { data: { resources: { resources }, layouts } });
  const { sounds } = game;
  const stack = game.getSceneStack();
  const hear = () => songs.filter(({ paused }) => !paused).map(({ src }) => src);

  sounds.playMusic('level', true, 100, 1, 1);
  stack.push('Pause');
  expect([hear(), sounds.getOnChannel('music', 1)!.isPlaying()]).toEqual([[], false]);
  expect(evtTools.sound.isMusicStopped(stack.getCurrentScene()!, 1)).toBe(true);
  const saved = sounds.getPlaybacks(stack._stack);
  // On the same channel as the music that waits.
  sounds.playMusic('menu', true, 100, 1, 1);
  expect(hear()).toEqual(['menu']);
  stack.pop();
  expect(hear()).toEqual(['level']);

  stack.push('Pause');
  sounds.getOnChannel('music', 1)!.stop();
  stack.pop();
  expect(hear()).toEqual([]);

  stack.push('Pause');
  sounds.restorePlaybacks(saved, stack._stack);
  expect(hear()).toEqual([]);
  stack.pop();
  expect(hear()).toEqual(['level']);

  stack.push('Pause');
  stack.replace('Title', true);
  expect([hear(), sounds.getPlaybacks()]).toEqual([[], []]);
});

test('music and loops are there once, also when events start them again as their scene is resumed', async () => {
  const phone = imitateIPhone();
  const files = ['song', 'rain', 'wind', 'shot'].map((name) => ({
    kind: 'audio',
    name,
    file: `${name}.wav`,
  }));
  const { game, scene, run } = await playScene([], [], {
    data: { resources: { resources: files }, layouts: [{ name: 'Pause' }] },
    code: (scene) => () => {
      if (!scene.hasJustBegun() && !scene.hasJustResumed()) return;
      evtTools.sound.playMusic(scene, 'song', false, 100, 1);
      evtTools.sound.playSound(scene, 'rain.wav', true, 100, 1);
      if (scene.hasJustBegun()) evtTools.sound.playSound(scene, 'wind', true, 100, 1);
    },
  });
  const getNames = () => game.sounds.getPlaybacks().map(({ name }) => name);
  run(5);
  game.getSceneStack().push('Pause');
  game.getSceneStack().pop();
  run(5);
  expect(getNames()).toEqual(['wind', 'song', 'rain']);
  phone.context.change('running');
  evtTools.sound.playSound(scene, 'rain', true, 50, 1);
  for (let shots = 0; shots < 2; shots++) evtTools.sound.playSound(scene, 'shot', false, 100, 1);
  expect(getNames()).toEqual(['wind', 'song', 'rain', 'shot', 'shot']);
  evtTools.sound.playSound(scene, 'shot', true, 100, 1);
  expect(game.sounds.getPlaybacks().at(-1)).toMatchObject({ name: 'shot', isLooping: true });
});

test.each([
  ['a fanfare', undefined, undefined, false],
  ['music on another channel', 1, 2, true],
])('%s leaves the music of a resumed scene', async (_, channel, otherChannel, isLooping) => {
  vi.stubGlobal('Audio', SilentAudio);
  const files = ['song', 'other'].map((name) => ({ kind: 'audio', name, file: `${name}.wav` }));
  const { game, run } = await playScene([], [], {
    data: { resources: { resources: files }, layouts: [{ name: 'Battle' }] },
    code: (scene) => () => {
      if (scene.hasJustBegun()) evtTools.sound.playMusic(scene, 'song', true, 100, 1, channel);
      if (scene.hasJustResumed()) evtTools.sound.playMusic(scene, 'other', isLooping, 100, 1, otherChannel);
    },
  });
  run(1);
  game.getSceneStack().push('Battle');
  game.getSceneStack().pop();
  run(1);
  expect(game.sounds.getPlaybacks().map(({ name }) => name)).toEqual(['song', 'other']);
});

test('a file that was changed while it plays is heard the next time', async () => {
  const urls: string[] = [];
  vi.stubGlobal(
    'Audio',
    class extends SilentAudio {
      constructor(url: string) {
        super();
        urls.push(url);
      }
    },
  );
  const song = { kind: 'audio', name: 'song', file: 'song.wav' };
  const { game } = await playScene([], [], { data: { resources: { resources: [song] } } });
  await game.resources.load('song');
  game.sounds.playMusic('song', true, 100, 1, 1);
  await game.resources.reload('song');
  game.sounds.playMusic('song', true, 100, 1, 1);
  expect(new Set(urls).size).toBe(2);
});

/** Grants nothing outside of a gesture, and takes back the volume that a page has given to an element. */
function imitateIPhone() {
  const phone = { isInGesture: false, playing: 0, started: 0, gains: [] as { gain: { value: number } }[] };
  const makeNode = (more: object) => ({ connect: (next: object) => next, disconnect() {}, ...more });
  class Audio extends SilentAudio {
    volume = 1;
    constructor(public src: string) {
      super();
    }
    override play = async () => {
      if (!phone.isInGesture) throw new DOMException('', 'NotAllowedError');
      if (!this.src.startsWith('blob:')) throw new DOMException('', 'NotSupportedError');
      phone.playing++;
    };
  }
  class AudioContext {
    state = 'suspended';
    currentTime = 0;
    onstatechange = () => {};
    constructor() {
      Object.assign(phone, { context: this });
    }
    change(state: string) {
      this.state = state;
      this.onstatechange();
    }
    resume() {
      if (phone.isInGesture) this.change('running');
      return phone.isInGesture ? Promise.resolve() : new Promise(() => {});
    }
    createGain() {
      const node = makeNode({ gain: { value: 1 }, context: this }) as unknown as { gain: { value: number } };
      phone.gains.push(node);
      return node;
    }
    createMediaElementSource = () => makeNode({});
    createBufferSource = () => makeNode({ playbackRate: {}, stop() {}, start: () => void phone.started++ });
    decodeAudioData = async () => ({ duration: 1 });
  }
  vi.stubGlobal('Audio', Audio);
  vi.stubGlobal('AudioContext', AudioContext);
  vi.stubGlobal('navigator', { vendor: 'Apple Computer, Inc.', maxTouchPoints: 5 });
  const touch = async () => {
    phone.isInGesture = true;
    tryAgain(new Event('touchend'));
    phone.isInGesture = false;
    await new Promise((resolve) => setTimeout(resolve));
  };
  return Object.assign(phone, { touch }) as typeof phone & { touch(): Promise<void>; context: AudioContext };
}

test('an iPhone plays music from the next touch on, as loud as the game wants, and sounds again after a call', async () => {
  const phone = imitateIPhone();
  const song = { kind: 'audio', name: 'song', file: 'song' };
  const { game } = await playScene([], [], { data: { resources: { resources: [song] } } });
  const { sounds } = game;
  const makeUrl = vi.spyOn(URL, 'createObjectURL');
  await sounds.load(song, song.file);
  sounds.playMusic('song', false, 50, 1, 1);
  expect((makeUrl.mock.calls[0]![0] as Blob).type).toBe('audio/ogg');
  expect(phone.playing).toBe(0);
  await phone.touch();
  await phone.touch();
  expect(phone.playing).toBe(1);

  sounds.setGlobalVolume(50);
  expect(phone.gains.at(-1)!.gain.value).toBe(0.25);
  sounds.setGlobalVolume(0);
  expect(phone.gains.at(-1)!.gain.value).toBe(0);

  const play = () => sounds.playSound('song', false, 100, 1);
  play();
  phone.context.change('interrupted');
  for (let missed = 0; missed < 3; missed++) play();
  expect(phone.started).toBe(1);
  await phone.touch();
  play();
  expect(phone.started).toBe(2);
});

test('one short piece of music after the other needs no more players than two at once', async () => {
  const phone = imitateIPhone();
  phone.isInGesture = true;
  const players: { ended: boolean; currentTime: number; onended(): void }[] = [];
  const { Audio } = globalThis;
  vi.stubGlobal(
    'Audio',
    class extends Audio {
      constructor(url: string) {
        super(url);
        players.push(Object.assign(this, { ended: false }) as unknown as (typeof players)[number]);
      }
    },
  );
  const song = { kind: 'audio', name: 'song', file: 'song' };
  const { game } = await playScene([], [], { data: { resources: { resources: [song] } } });
  const { sounds } = game;
  await sounds.load(song, song.file);
  const play = (channel: number) => sounds.playMusic('song', false, 100, 1, channel);
  for (let piece = 0; piece < 5; piece++) play(1);
  play(2);
  const [first, second] = players;
  // Events that were on their way when the elements got something else to play.
  first!.onended();
  second!.onended();
  expect([1, 2].map((channel) => sounds.getOnChannel('music', channel)!.isPlaying())).toEqual([true, true]);
  for (const player of [first!, second!]) {
    Object.assign(player, { ended: true, currentTime: 7 });
    player.onended();
  }
  expect([1, 2].map((channel) => sounds.getOnChannel('music', channel)!.getOffset())).toEqual([7, 7]);
  play(1);
  play(2);
  expect([players.length, phone.gains.length]).toEqual([2, 3]);
});

test('events that run on in a hidden page make no noise, and what they pause there stays paused', async () => {
  const phone = imitateIPhone();
  const elements: { isHeard: boolean }[] = [];
  vi.stubGlobal(
    'Audio',
    class extends SilentAudio {
      isHeard = false;
      constructor() {
        super();
        elements.push(this);
      }
      override play = async () => {
        this.isHeard = true;
      };
      override pause() {
        this.isHeard = false;
      }
    },
  );
  const song = { kind: 'audio', name: 'song', file: 'song' };
  const { game, scene } = await playScene([], [], { data: { resources: { resources: [song] } } });
  await game.sounds.load(song, song.file);
  await phone.touch();
  const { sound } = evtTools;
  const play = (channel: number) => sound.playMusicOnChannel(scene, 'song', channel, false, 100, 1);
  const playShot = () => sound.playSound(scene, 'song', false, 100, 1);
  play(1);
  play(2);

  game.onVisibilityChanged(true);
  expect([1, 2].map((channel) => sound.isMusicPlaying(scene, channel))).toEqual([true, true]);
  sound.pauseMusicOnChannel(scene, 2);
  play(3);
  playShot();
  expect(game.sounds.getPlaybacks().map(({ isPaused }) => isPaused)).toEqual([false, true, false]);
  expect(elements.map(({ isHeard }) => isHeard)).toEqual([false, false, false]);

  game.onVisibilityChanged(false);
  expect(elements.map(({ isHeard }) => isHeard)).toEqual([true, false, true]);
  expect(phone.started).toBe(0);
  playShot();
  expect(phone.started).toBe(1);
  sound.resumeMusicOnChannel(scene, 2);
  expect(elements[1]!.isHeard).toBe(true);
});

test('what loops starts once its lost file has arrived, unless it was stopped or paused meanwhile', async () => {
  const phone = imitateIPhone();
  phone.isInGesture = true;
  const resources = ['song', 'rain'].map((name) => ({ kind: 'audio', name, file: name }));
  const { game } = await playScene([], [], {
    data: { resources: { resources } },
    scene: { usedResources: [] },
  });
  const { sounds } = game;
  vi.useFakeTimers();
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  const load = vi.spyOn(sounds, 'load').mockRejectedValue(new LostFileError('offline'));
  for (const channel of [1, 2, 3]) {
    sounds.playMusic('song', true, 100, 1, channel);
    sounds.playSound('rain', true, 100, 1, channel);
  }
  await vi.advanceTimersByTimeAsync(4000);
  for (const kind of ['music', 'sound'] as const) {
    sounds.getOnChannel(kind, 2)!.stop();
    sounds.getOnChannel(kind, 3)!.pause();
  }
  // As while the page is hidden.
  sounds.pauseAll();
  sounds.resumeAll();
  await vi.advanceTimersByTimeAsync(4000);
  expect([phone.playing, phone.started]).toEqual([0, 0]);
  load.mockRestore();
  await vi.advanceTimersByTimeAsync(4000);
  expect([phone.playing, phone.started]).toEqual([1, 1]);
  for (const kind of ['music', 'sound'] as const) sounds.getOnChannel(kind, 3)!.resume();
  await vi.advanceTimersByTimeAsync(0);
  expect([phone.playing, phone.started]).toEqual([2, 2]);
  expect(report.mock.calls.join()).not.toContain("can't be played");
});
