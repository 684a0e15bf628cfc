/*
 * Plays a published game in a real browser before and after its project changes, and checks that
 * the save from the first visit still loads in the second. The test starts a platform and a
 * browser, publishes the shop and waits for the page title to report a finished save. It then
 * changes the same project, publishes it again under the same game id and reads the title once
 * more. One page serves both visits, so what the browser stored during the first is at hand in the
 * second.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Exporter } from '@core/export/Exporter';
import { ExportOptions } from '@core/export/ExportOptions';
import type { Project } from '@core/project/Project';
import { makeDiskFiles } from '@core/testing/diskFiles';
import { launchBrowser } from '@core/testing/launchBrowser';
import { action, awaited, condition, once, when } from '@core/testing/writeEvents';
import { uploadPublication } from '@editor/export/publication/uploadPublication';
import { createPlatformApiClient } from '@editor/platform/PlatformApiClient';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { zipSync } from 'fflate';
import { expect, onTestFinished, test } from 'vitest';
import { saveRevision } from '../../../app/creatorPanel/games/revisions';
import { startPlatform } from '../../../services/platform/startPlatform';
import { loadExtensions } from '../../testing/playCases';
import * as extension from './JsExtension';

loadExtensions(extension);

const number = (name: string, value: number) => ({ name, type: 'number', value });
/**
 * The value is the text of an expression, which is why the number 7 is passed as '7'.
 */
const set = (name: string, value: string) => action('SetNumberVariable', name, '=', value);

/** Loads the player's game when it starts, or else begins one and saves it. The title tells how it stands. */
function makeShop(): Project {
  const project = vn.ProjectHelper.createNewVNRTProject() as Project;
  // Coins and the position of the sign are changed before the save, from 0 to 7 and from 5 to 40,
  // so that later on these numbers can only come from the save. Price and the text keep their
  // first values, so the save holds nothing the player did to them.
  project.load({
    properties: { name: 'Shop', projectUuid: 'shop' },
    layouts: [
      {
        name: 'Shop',
        variables: [number('Price', 10), number('Coins', 0)],
        objects: [{ name: 'Sign', type: 'TextObject::Text', content: { text: 'Hello' } }],
        instances: [{ name: 'Sign', x: 5, y: 5, layer: '' }],
        events: [
          when([once()], [awaited(action('SaveState::RestoreGameSaveStateFromStorage', '"slot"'))]),
          when(
            [condition('SaveState::LoadJustFailed')],
            [
              set('Coins', '7'),
              action('SetX', 'Sign', '=', '40'),
              awaited(action('SaveState::CreateGameSaveStateInStorage', '"slot"')),
              action('SetWindowTitle', '"saved"'),
            ],
          ),
          when(
            [condition('SaveState::LoadJustSucceeded')],
            [
              action(
                'SetWindowTitle',
                'ToString(Price) + " " + ToString(Coins) + " " + ToString(Sign.X()) + " " + Sign.Text::Value()',
              ),
            ],
          ),
        ],
      },
    ],
  });
  return project;
}

test('a player goes on after the game was changed by hand, by the creator panel and by a rename', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-saves-'));
  const platform = await startPlatform();
  const browser = await launchBrowser();
  onTestFinished(async () => {
    await browser.close();
    await platform.close();
    rmSync(folder, { recursive: true });
  });
  const api = createPlatformApiClient({ baseUrl: platform.url });
  const { token, wallet } = await new TestWallet().signIn(api);
  const { id: gameId } = await api.registerGame(token, { name: 'Shop', projectUuid: 'shop' });
  async function publish(project: Project): Promise<string> {
    const target = mkdtempSync(join(folder, 'game-'));
    expect(new Exporter(makeDiskFiles(), 'dist').exportWholeProject(new ExportOptions(project, target))).toBe(
      true,
    );
    // The recursive listing names folders too, and reading one as a file would throw, so only
    // files go into the archive.
    const files = readdirSync(target, { recursive: true, encoding: 'utf8' })
      .filter((name) => statSync(join(target, name)).isFile())
      .map((name) => [name, new Uint8Array(readFileSync(join(target, name)))]);
    const { website } = await uploadPublication({
      gameId,
      session: { token, wallet, nickname: null, apiUrl: platform.url },
      archive: new Blob([zipSync(Object.fromEntries(files))]),
      onProgress() {},
      onFinish() {},
    });
    return website;
  }

  const project = makeShop();
  const page = await browser.newPage();
  await page.goto(await publish(project));
  // The title changes only after the awaited save, so leaving the page before this could lose the
  // slot.
  await expect.poll(() => page.title()).toBe('saved');

  const scene = project.getLayout('Shop');
  scene.getVariables().get('Price').setValue(12);
  vn.WholeProjectRefactorer.objectOrGroupRenamedInScene(project, scene, 'Sign', 'Board', false);
  // The refactorer renames what refers to the object; the object itself is still found as "Sign"
  // here and gets its new name last.
  scene.getObjects().getObject('Sign').setName('Board');
  const source = join(folder, 'shop.json');
  writeFileSync(source, JSON.stringify(project.save()));
  const changes = [{ op: 'text', object: 'Board', value: 'Welcome' }];
  const revision = await saveRevision({
    project: JSON.parse(readFileSync(source, 'utf8')),
    source,
    edit: { changes, notes: [] },
  } as never);
  project.load(JSON.parse(readFileSync(revision, 'utf8')));
  // The revision carries another UUID than the one the game was registered with, so the save has
  // to be found without relying on it.
  expect(project.getProjectUuid()).not.toBe('shop');

  await page.goto(await publish(project));
  // 12 and "Welcome" come from the changed project, 7 and 40 from the save, the 40 although its
  // object now has another name.
  await expect.poll(() => page.title()).toBe('12 7 40 Welcome');
});
