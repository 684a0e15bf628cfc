import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { logIn } from '@editor/account/testing/logIn';
import { type DesktopEditor, openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { openRestartable, rememberStorage, shareProgram } from '@editor/app-desktop/testing/shareProgram';
import { runPaletteCommand, waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { unzipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { onTestFinished } from 'vitest';
import { getVersionPath } from '../../../../services/hosts/projectFiles';
import type { LocalServices } from '../../../../services/startServices';

type Person = Parameters<typeof logIn>[1];

const makeComputer = (): string => mkdtempSync(join(tmpdir(), 'kelvaro-cloud-'));

async function leaveComputer(close: DesktopEditor['close'], folder: string): Promise<void> {
  await close().catch(() => {});
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
}

async function waitForHome(page: Page): Promise<void> {
  // All scenes are in view.
  await page.setViewportSize({ width: 1200, height: 1000 });
  await page.waitForSelector('#home-create-tab');
}

/** Somebody at a computer of their own, which is a folder with all data of the program. */
export async function openAs(
  services: LocalServices,
  person: Person,
  folder = makeComputer(),
): Promise<DesktopEditor & { folder: string }> {
  const editor = await openDesktopEditor({ folder, servicesUrl: services.url });
  onTestFinished(() => leaveComputer(editor.close, folder));
  await waitForHome(editor.page);
  await logInFromPalette(editor.page, person);
  return { ...editor, folder };
}

/** Removes the changes that a failed test has left on the computer: before a logout, the program would ask about them. */
const forgetKeptChanges = (page: Page): Promise<void> =>
  page.evaluate(
    () =>
      new Promise((resolve, reject) => {
        const request = indexedDB.deleteDatabase('varnoth-cloud-project-autosave');
        request.onsuccess = () => resolve();
        request.onerror = () => reject(request.error);
      }),
  );

/** Lets tests of a file take turns at one computer, where the program stays open. Each logs in as somebody else. */
export const shareComputer = (getServices: () => LocalServices) =>
  shareProgram(async (person: Person) => {
    const folder = makeComputer();
    const editor = await openRestartable(async () => {
      const opened = await openDesktopEditor({ folder, servicesUrl: getServices().url });
      await waitForHome(opened.page);
      return opened;
    });
    const loadAgain = await rememberStorage(editor);
    await logInFromPalette(editor.page, person);
    const { close } = editor;
    return Object.assign(editor, {
      folder,
      close: () => leaveComputer(close, folder),
      rememberStart: async () => async (next: Person) => {
        const { page } = editor;
        getServices().workAgain();
        await loadAgain();
        await waitForHome(page);
        await forgetKeptChanges(page);
        await runPaletteCommand('Open My Profile')(page);
        await page.click('#logout-button');
        await page.locator('#profile-dialog').waitFor({ state: 'detached' });
        await logInFromPalette(page, next);
      },
    });
  });

/** Logs in, wherever the program is. Whoever was logged in at the last start still is. */
export async function logInFromPalette(page: Page, person: Person): Promise<void> {
  await runPaletteCommand('Open My Profile')(page);
  await page.locator('#login-dialog, #logout-button').waitFor();
  if (await page.locator('#login-dialog').count()) await logIn(page, person);
  else await page.locator('#profile-dialog').getByText('Close', { exact: true }).click();
}

/** Opens the dialog that makes a game of a template. */
export async function chooseTemplate(page: Page): Promise<void> {
  await page.click('#home-create-tab');
  await page.click('#home-create-project-button');
  await page.locator('#project-pre-creation-dialog').getByText('Cloud Hopper').click();
}

export async function createCloudGame(page: Page, name: string): Promise<void> {
  await chooseTemplate(page);
  await page.getByLabel('Project name').fill(name);
  await page.click('#create-project-button');
  await page.waitForSelector('#toolbar-preview-button');
}

export async function openCloudGame(page: Page, name: string): Promise<void> {
  await page.click('#home-create-tab');
  const open = page.getByRole('button', { name: 'Open', exact: true });
  const rows = page.locator('div').filter({ has: page.getByText(name, { exact: true }) });
  await rows.filter({ has: open }).last().getByRole('button', { name: 'Open', exact: true }).click();
}

export async function addScene(page: Page, name: string): Promise<void> {
  // A message that closes gives the focus back, which would end the naming.
  await waitForShortcuts(page);
  await page.click('#main-toolbar-project-manager-button');
  // So does the drawer, until it has got the focus.
  await page.waitForFunction(() => document.activeElement?.closest('[data-open=true]'));
  // In a scrolled list, a copy of the row stays in view: Playwright's own click would scroll to the covered one.
  await page.locator('#add-new-scene-button').first().dispatchEvent('click');
  await page.getByLabel('New name').fill(name);
  await page.getByLabel('New name').press('Enter');
  await page.click('#project-manager-drawer-close');
}

/** Starts a new object with a picture of this computer. */
export async function addPicture(page: Page, objectName: string): Promise<void> {
  await page.click('#add-new-object-button');
  await page.click('#new-object-from-scratch-tab');
  await page.getByText('Tiled sprite', { exact: true }).click();
  // The dialog first offers those of the store, if it knows them by now.
  const skip = page.locator('#skip-and-create-button');
  await skip.or(page.locator('#object-name')).waitFor();
  if (await skip.count()) await skip.click();
  await page.fill('#object-name', objectName);
  await page.getByRole('button', { name: 'Choose a file', exact: true }).last().click();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByText('File(s) from your device').click(),
  ]);
  await chooser.setFiles('app/www/kelvaro.png');
}

export async function save(page: Page): Promise<void> {
  await waitForShortcuts(page);
  await page.keyboard.press('Control+S');
}

export const answer = (page: Page, button: string): Promise<void> =>
  page.getByRole('dialog').getByRole('button', { name: button, exact: true }).click();

/** The content of a version that was uploaded: by default, of the current one. */
export function readGame({ state }: LocalServices, projectName: string, versionId?: string): string {
  const project = [...state.projects.values()].find(({ name }) => name === projectName)!;
  const path = getVersionPath(project.id, versionId ?? project.currentVersion!);
  return Buffer.from(unzipSync(state.projectFiles.get(path)!.content)['game.json']!).toString();
}

export const readScenes = (...version: Parameters<typeof readGame>): string[] =>
  JSON.parse(readGame(...version)).layouts.map((scene: { name: string }) => scene.name);
