import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { addScene, createCloudGame } from '@editor/storage/cloud/testing/cloudPeople';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import { watchNetwork } from '@foundation/testing/watchNetwork';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Refusal } from '../../services/handlers';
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

const openProfile = runPaletteCommand('Open My Profile');

async function logOut(page: Page): Promise<void> {
  await openProfile(page);
  await page.locator('#logout-button').click();
  await page.getByText("You're now logged out").waitFor();
}

test('a user creates an account, is remembered, and logs in again in other ways', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'signup' });
  const dialog = page.locator('#create-account-dialog');
  const create = dialog.locator('#create-account-button');
  await dialog.getByLabel('Email').fill(' eve@example.org ');
  await dialog.locator('input[type=password]').fill('12345');
  await dialog.getByLabel('Username').fill('ada');
  await dialog.getByText('This username is already used').waitFor();
  expect(await create.isDisabled()).toBe(true);
  await dialog.getByLabel('Username').fill('Eve');
  await create.click();
  await dialog.getByText('Use a longer password').waitFor();
  await dialog.locator('input[type=password]').fill('eve-password');
  await create.click();
  await page.getByText('👋 Welcome to Varnoth Eve!').waitFor();
  // Nobody waits for it to be sent.
  await expect
    .poll(() => services.state.mails[0])
    .toMatchObject({ to: 'eve@example.org', subject: 'Verify your e-mail address' });

  await page.reload();
  // The address isn't verified yet: the user is reminded once, and may do it later.
  const reminder = page.locator('#email-verification-dialog');
  await reminder.getByRole('button', { name: "I'll do it later" }).click();
  await reminder.waitFor({ state: 'detached' });
  await openProfile(page);
  await page.locator('#profile-dialog').getByText('eve@example.org', { exact: true }).waitFor();
  await page.keyboard.press('Escape');
  await logOut(page);

  await openProfile(page);
  const login = page.locator('#login-dialog');
  await login.getByLabel('Email').fill('eve@example.org');
  await login.locator('input[type=password]').fill('wrong');
  await login.locator('#login-button').click();
  await login.getByText('The email and the password do not match').waitFor();

  // The page of another service, closed halfway, then used.
  const openProviderPage = async () => {
    const [popup] = await Promise.all([
      page.waitForEvent('popup'),
      login.getByRole('button', { name: 'Continue with Google' }).click(),
    ]);
    await popup.getByRole('button', { name: people.ada.email }).waitFor();
    return popup;
  };
  await openProviderPage();
  await login.getByRole('button', { name: 'Cancel' }).click();
  await login.waitFor({ state: 'detached' });
  await openProfile(page);
  const popup = await openProviderPage();
  await popup.getByRole('button', { name: people.ada.email }).click();
  await page.getByText('👋 Good to see you Ada!').waitFor();
  await logOut(page);
  await page.close();
});

test('what one user has open ends when somebody else logs in in another tab', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.ada);
  const otherTab = await openEditorPage(site, { servicesUrl: services.url });
  const passOnTo = async (next: Parameters<typeof logIn>[1]) => {
    await logOut(otherTab);
    await openProfile(otherTab);
    await logIn(otherTab, next);
  };
  await page.click('#home-create-tab');
  await page.getByRole('button', { name: 'Cash out' }).click();
  const cashOut = page.locator('#cash-out-dialog');
  await cashOut.waitFor();
  await passOnTo(people.ben);
  await cashOut.waitFor({ state: 'detached' });
  await page.getByRole('button', { name: 'Ben', exact: true }).waitFor();

  await createCloudGame(page, 'Moon');
  await addScene(page, 'Unsaved');
  await openProfile(page);
  await page.click('#logout-button');
  const question = page.getByText('Save the changes before closing?');
  await question.waitFor();
  await passOnTo(people.cleo);
  await question.waitFor({ state: 'detached' });
  await openProfile(page);
  await page.locator('#profile-dialog').getByText(people.cleo.email, { exact: true }).waitFor();
  expect(services.state.payouts).toEqual([]);
  await logOut(otherTab);
  await Promise.all([page.close({ runBeforeUnload: false }), otherTab.close()]);
});

test('the login dialog says why the sign-in service refused', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  const dialog = page.locator('#login-dialog');
  await dialog.getByLabel('Email').fill(people.ada.email);
  await dialog.locator('input[type=password]').fill(people.ada.password);
  const texts = {
    USER_DISABLED: 'This account was disabled.',
    TOO_MANY_ATTEMPTS_TRY_LATER: 'There were too many attempts.',
    OPERATION_NOT_ALLOWED: 'The service refused the request (auth/operation-not-allowed).',
  };
  for (const [code, text] of Object.entries(texts)) {
    services.failNext('identity accounts:signInWithPassword', new Refusal(400, code));
    await dialog.locator('#login-button').click();
    await dialog.getByText(text).waitFor();
  }

  const conflict = new Refusal(400, 'ACCOUNT_EXISTS_WITH_DIFFERENT_CREDENTIAL');
  services.failNext('identity accounts:signInWithIdp', conflict);
  const [popup] = await Promise.all([
    page.waitForEvent('popup'),
    dialog.getByRole('button', { name: 'Continue with Google' }).click(),
  ]);
  await popup.getByRole('button', { name: people.ada.email }).click();
  await dialog.getByText('You already have an account for this email address').waitFor();
  expect(await dialog.getByText(/could not be reached|refused/).count()).toBe(0);
  await page.close();
});

test('a link to a purchase leaves no token in the URL, and says when the product is gone', async () => {
  const link = {
    'initial-dialog': 'signup',
    'purchase-id': 'p',
    'claimable-token': 'secret',
    'product-id': '../x',
  };
  const page = await openEditorPage(site, { servicesUrl: services.url }, link);
  await page.getByText('The product you are trying to claim does not exist anymore.').waitFor();
  expect(page.url()).not.toContain('secret');
  await page.close();
});

test('the profile opens at once, and starts the sign-in service again if that could not be loaded', async () => {
  const failure = site.context.waitForEvent('requestfailed', (request) =>
    request.url().includes('identityService'),
  );
  let isBroken = true;
  const code = '**/identityService*.js';
  await site.context.route(code, (route) => (isBroken ? route.abort() : route.continue()));
  const page = await openEditorPage(site, { servicesUrl: services.url });
  await failure;
  await openProfile(page);
  const profile = page.locator('#profile-dialog');
  await profile.getByText('Close', { exact: true }).click();
  await profile.waitFor({ state: 'detached' });
  isBroken = false;
  await openProfile(page);
  await page.locator('#login-dialog').waitFor();
  expect(await profile.count()).toBe(0);
  await site.context.unroute(code);
  await page.close();
});

test('the editor starts while the services are down, and finds them when they are back', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  await logIn(page, people.cleo);
  const { url, state } = services;
  await services.close();
  await page.reload();
  await openProfile(page);
  services = await startServices({ port: Number(new URL(url).port), state });
  await page.locator('#profile-dialog').getByText(people.cleo.email, { exact: true }).waitFor();
  await page.close();
});

test('the desktop application reads where the services are, and contacts nobody else', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-account-'));
  const network = await watchNetwork(folder);
  // In place of the system's browser: it notes what it is to show.
  const shown = join(folder, 'shown');
  writeFileSync(join(folder, 'xdg-open'), `#!/bin/sh\nprintf %s "$1" > "${shown}"\n`, { mode: 0o755 });
  vi.stubEnv('PATH', `${folder}:${process.env['PATH']}`);
  const editor = await openDesktopEditor({ folder, servicesUrl: services.url });
  await editor.page.waitForSelector('#home-create-tab');
  await openProfile(editor.page);
  await logIn(editor.page, people.ben);
  await logOut(editor.page);

  await openProfile(editor.page);
  await editor.page.getByRole('button', { name: 'Continue with Github' }).click();
  await expect.poll(() => existsSync(shown) && readFileSync(shown, 'utf8')).toContain('provider=github');
  await fetch(readFileSync(shown, 'utf8'), {
    method: 'POST',
    body: new URLSearchParams({ email: people.dan.email }),
  });
  await editor.page.getByText('👋 Good to see you Dan!').waitFor();
  expect(network.getOutsideHosts()).toEqual([]);
  expect(editor.readLog()).not.toMatch(/ben-password|Bearer|idToken/);

  await editor.close();
  network.close();
  vi.unstubAllEnvs();
  rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});
