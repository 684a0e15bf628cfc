/** An open project is only replaced by what the user has decided, however long that takes. */
import { chmodSync, cpSync, existsSync, mkdirSync, mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { answer, createCloudGame, openAs, readScenes, save } from '@editor/storage/cloud/testing/cloudPeople';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';
import { connectToWindow } from './testing/connectAgent';
import { waitForShortcuts } from './testing/visitEditors';

let services: LocalServices;
let folder: string;
beforeEach(async () => {
  services = await startServices();
  folder = mkdtempSync(join(tmpdir(), 'kelvaro-opening-'));
  cpSync('app/www/templates/cloud-hopper', join(folder, 'hopper'), { recursive: true });
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await services.close();
});

/** Stands in for the system's file chooser, which shows nothing of itself to the program before the user has chosen. */
function installChooser() {
  const [programs, choosing, chosen] = ['programs', 'choosing', 'chosen'].map((name) =>
    join(folder, name),
  ) as [string, string, string];
  mkdirSync(programs);
  writeFileSync(
    join(programs, 'zenity'),
    `#!/bin/sh\ntouch '${choosing}'\nwhile [ ! -e '${chosen}' ]; do sleep 0.1; done\ncat '${chosen}'\nrm '${choosing}' '${chosen}'\n`,
  );
  chmodSync(join(programs, 'zenity'), 0o755);
  vi.stubEnv('PATH', `${programs}:${process.env['PATH']}`);
  vi.stubEnv('KELVARO_DIALOGS', 'system');
  return {
    isOpen: () => existsSync(choosing),
    choose: (file: string) => {
      writeFileSync(`${chosen}.part`, file);
      cpSync(`${chosen}.part`, chosen);
    },
  };
}

test('while a file is being chosen, the open game stays in the cloud, and its window takes no input', async () => {
  const chooser = installChooser();
  const { page } = await openAs(services, people.ada, folder);
  await createCloudGame(page, 'Storm');
  const agent = await connectToWindow(page);
  await waitForShortcuts(page);
  await page.keyboard.press('Control+O');
  await expect.poll(chooser.isOpen).toBe(true);

  // An agent needs no window.
  await agent.call('create_scene', { scene_name: 'Early' });
  await agent.call('save_project');
  expect(readScenes(services, 'Storm')).toContain('Early');
  await agent.call('create_scene', { scene_name: 'Late' });
  await page.keyboard.press('Control+S');
  await page.mouse.click(600, 500);
  chooser.choose(join(folder, 'hopper', 'cloud-hopper.json'));
  await page.getByText('Save the changes before closing?').waitFor();
  expect(readScenes(services, 'Storm')).not.toContain('Late');
  await answer(page, 'Save');
  await expect.poll(() => page.title()).toContain('cloud-hopper.json');
  expect(readScenes(services, 'Storm')).toContain('Late');
});

test('a game that is deleted while another one opens does not take that one with it', async () => {
  const chooser = installChooser();
  const { page } = await openAs(services, people.ada, folder);
  await createCloudGame(page, 'Storm');
  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Game Dashboard' }).click();
  let deleteNow = () => {};
  const isWanted = new Promise<void>((resolve) => {
    deleteNow = resolve;
  });
  await page.route(/\/project\/[^/]+$/, async (route) => {
    if (route.request().method() === 'DELETE') await isWanted;
    await route.fallback();
  });
  await page.getByRole('button', { name: 'menu' }).last().click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await answer(page, 'Continue');
  await page.getByRole('dialog').getByRole('textbox').fill('delete');
  await answer(page, 'Delete project');

  await waitForShortcuts(page);
  await page.keyboard.press('Control+O');
  await expect.poll(chooser.isOpen).toBe(true);
  chooser.choose(join(folder, 'hopper', 'cloud-hopper.json'));
  await expect.poll(() => page.title()).toContain('cloud-hopper.json');
  deleteNow();
  await expect.poll(() => [...services.state.projects.values()][0]).toHaveProperty('deletedAt');
  await save(page);
  await page.getByText('Project properly saved').waitFor();
  expect(await page.title()).toContain('cloud-hopper.json');
});
