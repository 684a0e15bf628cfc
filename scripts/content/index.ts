/** Writes the starter templates into the pages of the app: projects, images and sounds. Also the store's own pictures. */
import { execFileSync } from 'node:child_process';
import { copyFileSync, cpSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, dirname, extname, join } from 'node:path';
import { closeBrowser } from '@core/testing/openPage';
import { chromium } from 'playwright-core';
import { pictures } from './art';
import { exportGame, templates } from './exportGame';
import { findMistakes } from './findMistakes';
import { games } from './games';
import type { Game } from './games/Game';
import { makeProject } from './makeProject';
import { models } from './models';
import { writeModel } from './models/Model';
import { renderPictures } from './renderPictures';
import { shopCategories } from './shopCategories';
import { paintSky } from './skies';
import { effects } from './sounds/effects';
import { music } from './sounds/music';
import type { Recording } from './sounds/synthesizer';
import { takePicture } from './takePicture';

/**
 * Every game gets both licences in one file beside its assets.
 */
const licences = ['LICENSES.md', 'fonts/fredoka-license.txt']
  .map((file) => readFileSync(join('scripts/content', file), 'utf8'))
  .join('\n');
/**
 * Games are put together in this folder first. It is removed at the end, also after an error.
 */
const scratch = mkdtempSync(join(tmpdir(), 'kelvaro-content-'));
/**
 * Chromium refuses to start as root with its sandbox on. Where getuid doesn't exist, as on
 * Windows, the sandbox stays.
 */
const browser = await chromium.launch({
  executablePath: process.env['KELVARO_BROWSER'],
  args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
});

/** Mono: the mean of both channels, as their sum would clip. */
const shortSound = ['-af', 'pan=mono|c0=0.5*c0+0.5*c1', '-c:a', 'libvorbis', '-q:a', '4'];

/**
 * The options choose the codec, and the ending of the file name chooses the container.
 */
function encode(recording: Recording, loudest: number, file: string, ...options: string[]): void {
  const wave = join(scratch, 'sound.wav');
  writeFileSync(wave, recording.toWav(loudest));
  // Without the encoder version in it, an unchanged sound gives an identical file.
  const plain = ['-map_metadata', '-1', '-fflags', '+bitexact', '-flags:a', '+bitexact'];
  // A missing or failing ffmpeg throws here, which stops writeGame before it touches the old
  // assets.
  execFileSync('ffmpeg', ['-loglevel', 'error', '-y', '-i', wave, ...options, ...plain, file]);
}

/**
 * Checks the project first, then stages the assets, swaps them in, saves the project and exports
 * it. The preview comes last, because takePicture plays the exported game.
 */
async function writeGame(game: Game): Promise<void> {
  const folder = join(templates, game.slug);
  const project = makeProject(game);
  const mistakes = findMistakes(project);
  if (mistakes.length > 0) throw new Error(`${game.name}:\n${mistakes.join('\n')}`);

  // The old assets are only replaced once all new ones exist: an encoder may be missing.
  const staged = join(scratch, game.slug);
  // Drawn pictures are collected and rendered together after the loop.
  const drawn = new Map();
  // The sky folder is tested before the .png ending, so that a sky stored as .png is painted and
  // not looked up in pictures. Whatever matches no ending is taken for a font.
  for (const { file } of project.resources.resources) {
    const path = join(staged, file);
    const name = basename(file, extname(file));
    mkdirSync(dirname(path), { recursive: true });
    if (file.endsWith('.glb')) writeFileSync(path, await writeModel(models[name]!));
    else if (file.startsWith('assets/sky/')) writeFileSync(path, paintSky(name));
    else if (file.endsWith('.png')) drawn.set(path, pictures[name]);
    else if (file.endsWith('.ogg')) encode(effects[name]!, 0.85, path, ...shortSound);
    else if (file.endsWith('.m4a')) encode(music[name]!(), 0.7, path, '-c:a', 'aac', '-b:a', '80k');
    else copyFileSync(join('scripts/content/fonts', basename(file)), path);
  }
  // This has to finish before the copy below, or the pictures would be missing from it.
  await renderPictures(browser, drawn);
  writeFileSync(join(staged, 'assets/LICENSES.md'), licences);
  // Copying alone would leave behind assets that the project no longer uses.
  rmSync(join(folder, 'assets'), { recursive: true, force: true });
  cpSync(staged, folder, { recursive: true });
  writeFileSync(join(folder, `${game.slug}.json`), `${JSON.stringify(project.save(), null, 2)}\n`);
  const preview = join(folder, 'preview.png');
  const played = exportGame(game.slug);
  if (game.picture) await renderPictures(browser, new Map([[preview, game.picture]]));
  else await takePicture(played, game.played, preview);
  console.log(`${game.name}: ${project.resources.resources.length} files`);
}

const writeShopCategories = () =>
  renderPictures(
    browser,
    new Map(
      Object.entries(shopCategories).map(([name, picture]) => [
        `app/www/res/shop-categories/${name}.jpeg`,
        picture,
      ]),
    ),
  );

try {
  // Without an argument everything is written; otherwise just the game with that slug, or the shop
  // categories.
  const [wanted] = process.argv.slice(2);
  if (!wanted || wanted === 'shop-categories') await writeShopCategories();
  for (const game of games) if (!wanted || game.slug === wanted) await writeGame(game);
} finally {
  // The testing helpers have a browser of their own besides the one started above, and both have
  // to be closed.
  await closeBrowser();
  await browser.close();
  rmSync(scratch, { recursive: true });
}
