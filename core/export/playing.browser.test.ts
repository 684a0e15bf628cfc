import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { afterAll, expect, test } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import { SerializerElement } from '../serialization/SerializerElement';
import { makeDiskFiles } from '../testing/diskFiles';
import { closeBrowser } from '../testing/openPage';
import { playFolder, playProject } from '../testing/playProject';
import { makeSmallPlatformer } from '../testing/smallPlatformer';
import { action, always, event, once, when } from '../testing/writeEvents';
import { Exporter } from './Exporter';
import { ExportOptions } from './ExportOptions';
import { PreviewExportOptions } from './PreviewExportOptions';

afterAll(closeBrowser);

/** Runs to the right until the level has ended, and returns the text of the last scene. */
async function playLevel(wantsToJump: string): Promise<string> {
  const game = await playProject(makeSmallPlatformer());
  const message = await game.page.evaluate<string>(`(async () => {
    const press = (kind, code) =>
      window.dispatchEvent(new KeyboardEvent(kind, { code, keyCode: { ArrowRight: 39, Space: 32 }[code] }));
    const { game } = gamePage;
    await game.resources.preloadScenes(game.data, game.data.layouts);
    const getScene = () => game.getSceneStack().getCurrentScene();
    const getX = (name) => getScene().getObjects(name)[0]?.getX() ?? -1;
    press('keydown', 'ArrowRight');
    for (let frame = 0; frame < 1500 && getScene().getName() === 'Level'; frame++) {
      const [hero, slime] = [getX('Hero'), getX('Slime')];
      press(${wantsToJump} ? 'keydown' : 'keyup', 'Space');
      gamePage.runFrame(1000 / 60, false);
    }
    gamePage.runFrame(1000 / 60);
    return getScene().getObjects('Message')[0].getText();
  })()`);
  expect(game.messages).toEqual([]);
  await game.close();
  return message;
}

test('a platformer made of events is won: the hero runs, jumps, collects and stomps', async () => {
  // A short press for a low jump, which ends on the slime.
  const isSlimeAhead = 'hero > 485 && hero < 495';
  const isGapAhead = 'hero > 1230 && hero < 1400';
  expect(await playLevel(`(${isSlimeAhead}) || (${isGapAhead})`)).toMatch(/^You won! {2}Coins: (9|1\d)$/);
});

test('it is lost without jumping', async () => {
  expect(await playLevel('false')).toBe('Game over');
});

test('a whole game plays from its folder, and is small', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-export-'));
  const options = new ExportOptions(makeSmallPlatformer(), folder);
  expect(new Exporter(makeDiskFiles(), 'dist').exportWholeProject(options)).toBe(true);
  const files = readdirSync(folder, { recursive: true, withFileTypes: true }).filter((file) => file.isFile());
  const sizes = files.map(({ parentPath, name }) => gzipSync(readFileSync(join(parentPath, name))).length);
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(1_500_000);
  expect(files.map(({ name }) => name)).not.toContain('vnrt-3d.js');

  const game = await playFolder(folder);
  await game.run(5);
  expect(await game.look(['Hero.x'])).toEqual({ 'Hero.x': [80] });
  expect(game.messages).toEqual([]);
  await game.close();
  rmSync(folder, { recursive: true });
});

test('the events of a scene are loaded when the game goes there, with those that scenes share', async () => {
  const project = ProjectHelper.createNewVNRTProject();
  const scene = (name: string) => ({
    name,
    layers: [{ name: '' }],
    variables: [{ name: 'Answer', type: 'number', value: 0 }],
    events: [
      event('link', [], [], { target: 'Shared' }),
      always(action('SetNumberVariable', 'Answer', '+', '1')),
    ],
  });
  project.load({
    properties: { sceneResourcesPreloading: 'never' },
    externalEvents: [
      { name: 'Shared', events: [when([once()], [action('SetNumberVariable', 'Answer', '+', '10')])] },
    ],
    layouts: [scene('Start'), scene('End')],
  });
  const game = await playProject(project);
  const getScripts = () =>
    game.page.evaluate(`[...document.scripts].flatMap(({ src }) => /scenes\\/(\\w+)/.exec(src)?.[1] ?? [])`);
  expect(await getScripts()).toEqual(['Shared', 'Start']);
  expect(await game.playScene('End', 3, ['Answer'])).toEqual({ Answer: 13 });
  expect(await getScripts()).toEqual(['Shared', 'Start', 'End']);
  expect(game.messages).toEqual([]);
  await game.close();
});

test('a running game loads the events and data that have changed, and keeps them after a page reload', async () => {
  const project = ProjectHelper.createNewVNRTProject();
  const loadWith = (value: string, title: string) =>
    project.load({
      layouts: [
        {
          name: 'Main',
          layers: [{ name: '' }],
          title,
          variables: [{ name: 'Answer', type: 'number', value: 0 }],
          events: [always(action('SetNumberVariable', 'Answer', '=', value))],
        },
        { name: 'Other', layers: [{ name: '' }] },
      ],
    });
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-reload-'));
  const exporter = new Exporter(makeDiskFiles(), 'dist');
  const write = (isNew: boolean) => {
    const options = new PreviewExportOptions(project, folder);
    options.useWindowMessageDebuggerClient();
    options.setShouldClearExportFolder(isNew);
    exporter.exportProjectForPreview(options);
    return options;
  };
  loadWith('1', 'One');
  write(true);
  const game = await playFolder(folder);
  const find = (expression: string) => game.page.evaluate(expression);
  const expectState = async (value: number, title: string) => {
    await expect
      .poll(async () => {
        await game.run(1);
        return game.look(['Answer']);
      })
      .toEqual({ Answer: value });
    await expect.poll(() => find('gamePage.game.getSceneStack().getCurrentScene().data.title')).toBe(title);
    expect(await find('gamePage.game.data.layouts.map(({ name }) => name)')).toEqual(['Main', 'Other']);
  };
  /** Returns what the game has loaded again. */
  const reload = async () => {
    const runtimeGameOptions = new SerializerElement();
    exporter.serializeRuntimeGameOptions(write(false), runtimeGameOptions);
    const payload = { shouldReloadResources: false, runtimeGameOptions: runtimeGameOptions.toPlain() };
    const message = JSON.stringify({ command: 'hotReload', payload });
    await find(`document.querySelectorAll('script[src*="reloaded="]').forEach((script) => script.remove())`);
    await find(`dispatchEvent(new MessageEvent('message', { data: ${message} }))`);
    return () =>
      find(`[...document.scripts].flatMap(({ src }) => /(\\w+\\/\\w+).js\\?reloaded/.exec(src)?.[1] ?? [])`);
  };

  await expectState(1, 'One');
  loadWith('2', 'One');
  await reload();
  await expectState(2, 'One');
  loadWith('2', 'Two');
  const getLoaded = await reload();
  await expectState(2, 'Two');
  expect(await getLoaded()).toEqual(['data/Main']);
  await game.page.reload();
  await game.page.waitForFunction('window.gamePage?.game.getSceneStack().getCurrentScene()');
  await expectState(2, 'Two');
  loadWith('3', 'Three');
  await reload();
  await expectState(3, 'Three');
  expect(game.messages).toEqual([]);
  await game.close();
  rmSync(folder, { recursive: true });
});
