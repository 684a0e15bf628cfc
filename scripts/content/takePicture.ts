import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { playFolder } from '@core/testing/playProject';
import type { Game } from './games/Game';

/** Plays an exported game for a moment, and takes the screenshot that the home page shows of it. */
export async function takePicture(folder: string, played: Game['played'] = [], file: string): Promise<void> {
  const game = await playFolder(folder);
  await game.resize(1280, 720);
  await game.run(30);
  for (const [keys, frames] of played) {
    for (const key of keys) await game.page.keyboard.down(key);
    await game.run(frames);
    for (const key of keys) await game.page.keyboard.up(key);
  }
  // Without the name of the engine, which games show at first.
  await game.page.screenshot({ path: file, style: 'canvas ~ div { visibility: hidden }' });
  await game.close();
  if (game.messages.length > 0) throw new Error(`The game complains:\n${game.messages.join('\n')}`);
  // Twice as large as cards are at most on most screens would only make the start slower.
  const small = execFileSync('ffmpeg', [
    ...['-loglevel', 'error', '-i', file, '-vf', 'scale=800:-1:flags=lanczos'],
    ...['-f', 'image2pipe', '-c:v', 'png', '-pred', 'mixed', '-'],
  ]);
  writeFileSync(file, small);
}
