import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { GameData } from '@core/tables/savedFormat';
import { type OpenedPage, openPage } from '@core/testing/openPage';
import type { RuntimeOptions } from '../options';

const built = join(process.cwd(), 'dist/Runtime');

export interface GameToOpen {
  data: GameData;
  options?: RuntimeOptions;
  /** What the exporter would generate: the text of a script. */
  code?: string;
  /** Built scripts beside the engine and the 2D renderer. */
  scripts?: string[];
  /** More files of the game, by path. */
  files?: Record<string, string | Buffer>;
  width?: number;
  height?: number;
}

/** Plays a game with the built runtime in a real browser. */
export async function openGame(game: GameToOpen): Promise<OpenedPage> {
  const { data, options = {}, code = '', scripts = [], files = {}, width = 800, height = 600 } = game;
  const tags = ['vnrt.js', 'vnrt-2d.js', ...scripts, 'game.js'].map(
    (name) => `<script src="${name}"></script>`,
  );
  const start =
    'vnrt.startGame(vnrt.projectData, vnrt.runtimeGameOptions).then((page) => { window.gamePage = page; })';
  const own: Record<string, string | Buffer> = {
    '/index.html': readFileSync(join(built, 'index.html'), 'utf8')
      .replace('<!--SCRIPTS-->', tags.join('\n'))
      .replace(/vnrt\.startGame\(.*\)/, start),
    '/game.js': `vnrt.projectData = ${JSON.stringify(data)};\nvnrt.runtimeGameOptions = ${JSON.stringify(options)};\n${code}`,
    ...Object.fromEntries(Object.entries(files).map(([path, content]) => [`/${path}`, content])),
  };
  const opened = await openPage((path) => own[path] ?? readFileSync(join(built, path)), { width, height });
  await opened.page.waitForFunction('window.gamePage');
  return opened;
}
