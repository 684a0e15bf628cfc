/** An open project is only replaced by what the user has decided, however long that takes. */
import { chmodSync, cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import {
  answer,
  createCloudGame,
  readScenes,
  save,
  shareComputer,
} from '@editor/storage/cloud/testing/cloudPeople';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';
import { connectToWindow } from './testing/connectAgent';
import { openDesktopEditor } from './testing/openDesktopEditor';
import { runPaletteCommand, waitForShortcuts } from './testing/visitEditors';

let services: LocalServices;
let folder: string;
let hopper: string;
let chooser: ReturnType<typeof installChooser>;
beforeAll(async () => {
  services = await startServices();
  folder = mkdtempSync(join(tmpdir(), 'kelvaro-opening-'));
  hopper = join(folder, 'hopper', 'cloud-hopper.json');
  cpSync('app/www/templates/cloud-hopper', dirname(hopper), { recursive: true });
  chooser = installChooser();
});
afterAll(async () => {
  vi.unstubAllEnvs();
  await services.close();
});

const sitDownAs = shareComputer(() => services);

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
  const { page } = await sitDownAs(people.ada);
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
  chooser.choose(hopper);
  await page.getByText('Save the changes before closing?').waitFor();
  expect(readScenes(services, 'Storm')).not.toContain('Late');
  await answer(page, 'Save');
  await expect.poll(() => page.title()).toContain('cloud-hopper.json');
  expect(readScenes(services, 'Storm')).toContain('Late');
});

/** Holds requests back until the returned function is called. */
async function holdBack(page: Page, url: RegExp, method: string): Promise<() => void> {
  let goOn = () => {};
  const isWanted = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  await page.route(url, async (route) => {
    if (route.request().method() === method) await isWanted;
    await route.fallback();
  });
  return goOn;
}

test('what an agent changes while a template is read is not lost without a question', async () => {
  const { page, close } = await openDesktopEditor(folder, hopper);
  onTestFinished(close);
  const agent = await connectToWindow(page);
  const readTemplate = await holdBack(page, /cloud-hopper\.json/, 'GET');
  await runPaletteCommand('Create a new project')(page);
  await page.locator('#project-pre-creation-dialog').getByText('Cloud Hopper').click();
  await page.click('#create-project-button');
  await page.getByText('Creating the game...').waitFor();
  await agent.call('create_scene', { scene_name: 'Meanwhile' });
  readTemplate();
  await page.getByText('Save the changes before closing?').waitFor();
  await answer(page, 'Save');
  await expect.poll(() => page.title()).toContain('My project');
  expect(readFileSync(hopper, 'utf8')).toContain('"Meanwhile"');
});

test('a game that is deleted while another one opens does not take that one with it', async () => {
  const { page } = await sitDownAs(people.ada);
  await createCloudGame(page, 'Calm');
  await page.click('#main-toolbar-project-manager-button');
  await page.getByRole('treeitem', { name: 'Game Dashboard' }).click();
  const deleteNow = await holdBack(page, /\/project\/[^/]+$/, 'DELETE');
  await page.getByRole('button', { name: 'menu', exact: true }).click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await answer(page, 'Continue');
  await page.getByRole('dialog').getByRole('textbox').fill('delete');
  await answer(page, 'Delete project');

  await waitForShortcuts(page);
  await page.keyboard.press('Control+O');
  await expect.poll(chooser.isOpen).toBe(true);
  chooser.choose(hopper);
  await expect.poll(() => page.title()).toContain('cloud-hopper.json');
  deleteNow();
  await expect.poll(() => [...services.state.projects.values()].at(-1)).toHaveProperty('deletedAt');
  await save(page);
  await page.getByText('Project properly saved').waitFor();
  expect(await page.title()).toContain('cloud-hopper.json');
});
