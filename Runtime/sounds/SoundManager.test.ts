import { afterEach, expect, test, vi } from 'vitest';
import { playScene } from '../testing/playScene';

vi.mock('../resources/loadFile', () => ({ loadFile: async () => new ArrayBuffer(8) }));

afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

test('music that goes on in the next scene keeps its file until it ends', async () => {
  vi.stubGlobal(
    'Audio',
    class {
      play = async () => {};
      pause() {}
    },
  );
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
