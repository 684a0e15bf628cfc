import { readFileSync } from 'node:fs';
import { closeBrowser, type OpenedPage } from '@core/testing/openPage';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { RuntimeGame } from '../game/RuntimeGame';
import { openGame } from '../testing/openGame';

/** A tone, as a file of 8,000 samples a second. */
function makeTone(seconds: number): string {
  const length = seconds * 8000;
  const file = Buffer.alloc(44 + length);
  file.write('RIFF', 0);
  file.writeUInt32LE(36 + length, 4);
  file.write('WAVEfmt ', 8);
  file.writeUInt32LE(16, 16);
  file.writeUInt16LE(1, 20);
  file.writeUInt16LE(1, 22);
  file.writeUInt32LE(8000, 24);
  file.writeUInt32LE(8000, 28);
  file.writeUInt16LE(1, 32);
  file.writeUInt16LE(8, 34);
  file.write('data', 36);
  file.writeUInt32LE(length, 40);
  for (let i = 0; i < length; i++) file[44 + i] = 128 + 60 * Math.sin(i / 3);
  return `data:audio/wav;base64,${file.toString('base64')}`;
}

let game: OpenedPage;
beforeAll(async () => {
  game = await openGame({
    data: {
      resources: {
        resources: [
          { kind: 'audio', name: 'beep', file: makeTone(20) },
          { kind: 'audio', name: 'song', file: makeTone(2) },
          // So large that it is decoded when first played.
          { kind: 'audio', name: 'story', file: makeTone(30) },
          { kind: 'audio', name: 'tune', file: makeTone(30) },
        ],
      },
      layouts: [{ name: 'Scene' }],
    },
    code: `vnrt.registerSceneCode('Scene', (scene) => () => {
      const { input, sound } = vnrt.evtTools;
      if (input.isKeyJustPressed(scene, 'A')) sound.playSoundOnChannel(scene, 'beep', 1, false, 100, 1);
      if (input.isKeyJustPressed(scene, 'B')) sound.playMusicOnChannel(scene, 'song', 1, true, 80, 1);
    });`,
  });
});
afterAll(async () => {
  await game.close();
  await closeBrowser();
});
const isPlaying = () =>
  game.page.evaluate(`gamePage.game.sounds.getOnChannel('sound', 1)?.isPlaying() ?? false`);

test('the sound of the very first key press is heard, and ends', async () => {
  expect(await isPlaying()).toBe(false);
  await game.page.keyboard.press('a');
  await expect.poll(isPlaying).toBe(true);
  await game.page.evaluate(`gamePage.game.sounds.getOnChannel('sound', 1).setOffset(19.9)`);
  await expect.poll(isPlaying).toBe(false);
});

test('the next piece of music is heard from the player of one that has ended', async () => {
  const ask = (code: string) => game.page.evaluate(`{ const { sounds } = gamePage.game; ${code} }`);
  const getEnd = () => ask("sounds.getOnChannel('music', 5).hasEnded()");
  for (let piece = 0; piece < 2; piece++) {
    // Long enough that it can't end before the test has looked.
    await ask("sounds.playMusic('tune', false, 10, 1, 5)");
    await expect.poll(() => ask("sounds.getOnChannel('music', 5).getOffset()")).toBeGreaterThan(0);
    expect(await getEnd()).toBe(false);
    await ask("sounds.getOnChannel('music', 5).setOffset(29.9)");
    await expect.poll(getEnd).toBe(true);
  }
});

test('a long sound is decoded when first played, and obeys its channel meanwhile', async () => {
  const isDecoded = (name: string) =>
    game.page.evaluate<boolean>(`gamePage.game.sounds.decoded.has('${name}')`);
  expect([await isDecoded('beep'), await isDecoded('story')]).toEqual([true, false]);
  const getOffset = (channel: number) =>
    game.page.evaluate<number>(`gamePage.game.sounds.getOnChannel('sound', ${channel}).getOffset()`);
  const areStopped = await game.page.evaluate(`
    const scene = gamePage.game.getSceneStack().getCurrentScene();
    const { sound } = vnrt.evtTools;
    for (const channel of [2, 3, 4]) sound.playSoundOnChannel(scene, 'story', channel, false, 100, 1);
    sound.pauseSoundOnChannel(scene, 3);
    sound.stopSoundOnChannel(scene, 4);
    [2, 3, 4].map((channel) => sound.isSoundStopped(scene, channel));
  `);
  expect(areStopped).toEqual([false, false, true]);
  await expect.poll(() => getOffset(2)).toBeGreaterThan(0);
  expect([await getOffset(3), await getOffset(4)]).toEqual([0, 0]);
  await game.page.evaluate(`gamePage.game.sounds.getOnChannel('sound', 3).resume()`);
  await expect.poll(() => getOffset(3)).toBeGreaterThan(0);
});

test('music that repeats goes on from memory after its first round, and leaves the memory when it ends', async () => {
  const ask = <Value>(code: string) =>
    game.page.evaluate<Value>(
      `{ const { sounds } = gamePage.game, music = sounds.getOnChannel('music', 6); ${code} }`,
    );
  const isInMemory = () => ask<boolean>(`sounds.decoded.has('tune')`);
  await ask(`sounds.playMusic('tune', true, 50, 1, 6)`);
  await expect.poll(isInMemory).toBe(true);
  await ask('music.setOffset(29.9)');
  await expect.poll(() => ask('Boolean(music.source) && music.getOffset() > 0')).toBe(true);
  expect(await ask('[music.isPlaying(), music.getOffset() < 20, music.getVolume()]')).toEqual([
    true,
    true,
    0.5,
  ]);
  await ask(`music.stop(); sounds.playMusic('song', false, 50, 1, 6)`);
  expect(await isInMemory()).toBe(false);
});

test('music is silent while the page is hidden', async () => {
  const isHeard = () => game.page.evaluate(`Boolean(gamePage.game.sounds.getOnChannel('music', 1)?.source)`);
  await game.page.keyboard.press('b');
  await expect.poll(isHeard).toBe(true);
  const showPage = (isShown: boolean) =>
    game.page.evaluate(`
      Object.defineProperty(document, 'hidden', { value: ${!isShown}, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    `);
  await showPage(false);
  expect(await isHeard()).toBe(false);
  // As a hot reload does.
  await game.page.evaluate('gamePage.game.pause(true); gamePage.game.pause(false)');
  expect(await isHeard()).toBe(false);
  await showPage(true);
  expect(await isHeard()).toBe(true);
  expect(game.messages).toEqual([]);
});

test('an Ogg file is heard in browsers that do not know the format', async () => {
  const file = readFileSync('app/www/templates/cloud-hopper/assets/sfx/lose.ogg', 'base64');
  const duration = await game.page.evaluate(async (url) => {
    BaseAudioContext.prototype.decodeAudioData = () => Promise.reject(new Error('Unknown format'));
    const { game } = (globalThis as unknown as { gamePage: { game: RuntimeGame } }).gamePage;
    await game.sounds.load({ kind: 'audio', name: 'lose', file: url }, url);
    return game.sounds['decoded'].get('lose')!.duration;
  }, `data:audio/ogg;base64,${file}`);
  expect(duration).toBeGreaterThan(1);
});
