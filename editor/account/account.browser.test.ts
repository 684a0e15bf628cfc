import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import { makeProxiedBrowser, openRefusingProxy } from '@foundation/testing/openRefusingProxy';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';
import { logIn } from './testing/logIn';

let services: LocalServices;
let site: EditorSite;
beforeAll(async () => {
  services = await startServices();
  site = await openEditorSite();
});
afterAll(async () => {
  await site.close();
  await services.close();
});

test('a user logs in, and still is after a reload', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.ada);
  await page.getByText('👋 Good to see you Ada!').waitFor();
  const { length } = services.calls;
  await page.reload();
  await expect
    .poll(() => services.calls.slice(length))
    .toContainEqual({ endpoint: 'user GET /user/:id', userId: people.ada.id });
  await page.close();
});

test('the desktop application reads where the services are, and contacts nobody else', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-account-'));
  const proxy = await openRefusingProxy();
  vi.stubEnv('KELVARO_BROWSER', makeProxiedBrowser(folder, proxy));
  const editor = await openDesktopEditor({ folder, servicesUrl: services.url });
  const openProfile = async () => {
    await editor.page.keyboard.press('Control+KeyP');
    await editor.page.keyboard.type('Open my profile');
    await editor.page.keyboard.press('Enter');
  };
  await editor.page.waitForSelector('#start-choose-2d');
  await openProfile();
  await logIn(editor.page, people.ben);
  await openProfile();
  await editor.page.locator('#profile-dialog').getByText(people.ben.email).waitFor();
  await editor.page.locator('#logout-button').click();
  await editor.page.getByText("You're now logged out").waitFor();
  expect(proxy.hosts).toEqual([]);

  await editor.close();
  proxy.close();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});
