import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { Exporter } from '../export/Exporter';
import { PreviewExportOptions } from '../export/PreviewExportOptions';
import type { Project } from '../project/Project';
import { makeDiskFiles } from './diskFiles';
import { generateExtensions } from './generateExtensions';
import { openPage } from './openPage';

/** A game running in a page, with a manual clock. */
export interface PlayedGame {
  readonly page: Page;
  /** What the page logged to its console. */
  readonly messages: readonly string[];
  /** Steps frames of a 60th of a second. The last one is rendered unless that is turned off. */
  run(frames: number, isDrawn?: boolean): Promise<void>;
  /** What is in the running scene: the values of variables, and fields of all instances of an object (`Coin.x`). */
  look(keys: readonly string[]): Promise<Record<string, unknown>>;
  /** Starts a scene, steps frames and reads its state. */
  playScene(name: string, frames: number, keys: readonly string[]): Promise<Record<string, unknown>>;
  /** Resizes the window, and waits until the game has handled it. */
  resize(width: number, height: number): Promise<void>;
  close(): Promise<void>;
}

/** Stops the game's clock before it starts, and seeds its random numbers. */
const stopClock = `<script>
  let seed = 7;
  Math.random = () => (seed = (seed * 16807) % 2147483647) / 2147483647;
  vnrt.addGameCompanion((page) => {
    // The first time, the game has started: before, it would forget what a test presses.
    page.requestFrame = () => {
      window.gamePage = page;
    };
  });
</script>`;

/** Serves an exported folder, and opens its page. */
export async function playFolder(folder: string, { isManual = true } = {}): Promise<PlayedGame> {
  const { page, messages, close } = await openPage((path) => {
    const content = readFileSync(join(folder, path));
    return isManual && path === '/index.html'
      ? content.toString().replace(/<script>(?=\s*vnrt\.startGame)/, `${stopClock}<script>`)
      : content;
  });
  if (isManual)
    await page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()').catch((error) => {
      throw new Error(`The game doesn't start: ${messages.join('\n')}`, { cause: error });
    });

  const run = (frames: number, isDrawn = true) =>
    page.evaluate<void>(
      `for (let left = ${frames}; left > 0; left--) gamePage.runFrame(1000 / 60, ${isDrawn} && left === 1);`,
    );
  const look = (keys: readonly string[]) =>
    page.evaluate<Record<string, unknown>>(`(() => {
      const scene = gamePage.game.getSceneStack().getCurrentScene();
      return Object.fromEntries(${JSON.stringify(keys)}.map((key) => {
        const [name, field] = key.split('.');
        const find = () => scene.getObjects(name).map((instance) => instance[field]);
        return [key, field ? find() : scene.getVariables().get(name).toObject()];
      }));
    })()`);
  return {
    page,
    messages,
    run,
    look,
    playScene: async (name, frames, keys) => {
      const text = JSON.stringify(name);
      await page.evaluate(`gamePage.game.getSceneStack().replace(${text}, true)`);
      await page.waitForFunction(`gamePage.game.getSceneStack().getCurrentScene()?.getName() === ${text}`);
      await run(frames);
      return look(keys);
    },
    resize: async (width, height) => {
      await page.setViewportSize({ width, height });
      await page.waitForFunction(`innerWidth === ${width} && innerHeight === ${height}`);
      // The browser fires the resize event with its next frame, and a test may have moved on by then.
      await page.evaluate(`window.dispatchEvent(new Event('resize'))`);
    },
    close,
  };
}

/** Exports a preview of a project with the built runtime, and plays it. */
export async function playProject(
  project: Project,
  configure: (options: PreviewExportOptions) => void = () => {},
): Promise<PlayedGame> {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-game-'));
  generateExtensions(project, join(folder, 'functions'));
  const options = new PreviewExportOptions(project, join(folder, 'preview'));
  configure(options);
  new Exporter(makeDiskFiles(), join(process.cwd(), 'dist')).exportProjectForPreview(options);
  const game = await playFolder(options.folder);
  const close = async () => {
    await game.close();
    rmSync(folder, { recursive: true });
  };
  return { ...game, close };
}
