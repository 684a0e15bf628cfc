/*
 * Drives the editor in a real browser against local services, through the profile, the e-mail
 * address, the deletion of an account and the activation of purchases. The tests share one site
 * and one set of services, and the state they leave behind carries over: the second begins with
 * the login of the first, so they have to run in this order. Failures are queued in the services
 * before the click that should meet them, and results are checked both on the page and in the
 * state of the services.
 */
import { readFileSync } from 'node:fs';
import { runPaletteCommand } from '@editor/app-desktop/testing/visitEditors';
import { type EditorSite, openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { type LocalServices, startServices } from '../../services/startServices';
import { logIn } from '../account/testing/logIn';

let services: LocalServices;
let site: EditorSite;
beforeAll(async () => {
  services = await startServices();
  site = await openEditorSite();
});
// The site goes first, so that no open page is left talking to services that have stopped.
afterAll(async () => {
  await site.close();
  await services.close();
});

const openProfile = runPaletteCommand('Open My Profile');
/**
 * Takes the last dialog with the text, since an alert opens above others. Waiting until it is
 * detached keeps it from covering the next click and from being mistaken for a later alert.
 */
const closeAlert = async (page: Page, text: string) => {
  const alert = page.getByRole('dialog').filter({ hasText: text }).last();
  await alert.getByRole('button', { name: 'OK' }).click();
  await alert.waitFor({ state: 'detached' });
};

test('a user edits the profile and gets credits for a star', async () => {
  const page = await openEditorPage(site, { servicesUrl: services.url });
  // Opened while signed out, the dialog has no profile to show, so the command is run again after
  // the login.
  await openProfile(page);
  await logIn(page, people.ada);
  await openProfile(page);
  const profile = page.locator('#profile-dialog');
  // The starting value for the check at the end, where the credits for the star have been added.
  await profile.getByText('Credits available: 2,500').waitFor();
  await profile.getByRole('button', { name: 'Edit my profile' }).click();
  const editor = page.locator('#edit-profile-dialog');
  const save = editor.getByRole('button', { name: 'Save' });

  await editor.getByLabel('Bio').fill('Makes games about the sea.');
  // An address with http is refused and blocks Save; the same address with https is accepted
  // below.
  await editor.getByLabel('Another website or page').fill('http://ada.example');
  await editor.getByText('Please enter a valid URL, starting with https://').waitFor();
  expect(await save.isDisabled()).toBe(true);
  await editor.getByLabel('Another website or page').fill('https://ada.example');

  const claim = editor.getByRole('button', { name: 'Claim' }).first();
  // The first name is refused and the second accepted, so both answers to a claim are seen. The
  // button changes only after the second.
  await editor.getByLabel('github.com/').fill('ben');
  await claim.click();
  await closeAlert(page, 'Make sure you star the repository');
  await editor.getByLabel('github.com/').fill('ada');
  await claim.click();
  await closeAlert(page, "You're awesome!");
  await editor.getByRole('button', { name: 'Credits given' }).waitFor();

  // Queued in order for the next two saves: the first meets the name that is taken, the second a
  // failing service, and the third goes through.
  services.failNext('user PATCH /user/:id', new Refusal(409, 'auth/username-used'), new Refusal(503));
  await save.click();
  const refusal = editor.getByText('This username is already used');
  await refusal.waitFor();
  // Any change of the name must take the refusal away, as it was about the old one. The original
  // name is then put back, so the account ends up unchanged in this respect.
  await editor.getByLabel('Username', { exact: true }).fill('Ada2');
  await refusal.waitFor({ state: 'detached' });
  await editor.getByLabel('Username', { exact: true }).fill('Ada');
  await save.click();
  await editor.getByText('The service has a problem at the moment.').waitFor();
  // Nothing is typed again before this save, so the bio that appears below shows that the form
  // kept its contents through both failures.
  await save.click();
  await editor.waitFor({ state: 'detached' });
  await profile.getByText('Makes games about the sea.').waitFor();
  // The 2,500 from the beginning plus 50 for the star.
  await profile.getByText('Credits available: 2,550').waitFor();

  // After a reload the page holds nothing from the editing, so what appears now was stored by the
  // service.
  await page.reload();
  await openProfile(page);
  await profile.getByText('https://ada.example').waitFor();
  await profile.getByText('2/6 achievements').waitFor();
  await page.close();
});

test('a user changes and verifies the e-mail address, and deletes the account', async () => {
  // The parameter opens the profile at the start. The logout below needs a session, which is the
  // one left by the test before.
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'profile' });
  const profile = page.locator('#profile-dialog');
  await profile.getByRole('button', { name: 'Logout' }).click();
  await profile.waitFor({ state: 'detached' });
  await openProfile(page);
  await logIn(page, people.dan);
  await openProfile(page);
  // Nothing of the user before is left.
  await profile.getByText('No bio defined.').waitFor();
  // Searches the entire text of the dialog, so a leftover in any section is noticed, in upper or
  // lower case.
  expect(await profile.textContent()).not.toMatch(/ada/i);

  await profile.getByRole('button', { name: 'Change my email' }).click();
  const change = page.locator('#change-email-dialog');
  // Used for three addresses in turn: a malformed one, one that belongs to another account, and
  // one that is free.
  const saveAddress = async (address: string) => {
    await change.getByLabel('Email').fill(address);
    await change.getByRole('button', { name: 'Save' }).click();
  };
  await saveAddress('nowhere');
  await change.getByText('Invalid email address').waitFor();
  await saveAddress(people.ben.email);
  const refusal = change.getByText('This email was already used for another account.');
  await refusal.waitFor();
  // Typing alone must remove the refusal, even though this text isn't a complete address yet.
  await change.getByLabel('Email').fill('daniel');
  await refusal.waitFor({ state: 'detached' });
  await saveAddress('daniel@example.org');
  const verification = page.locator('#email-verification-dialog');
  await verification.getByRole('button', { name: 'Send it again' }).click();
  await verification.getByText('Email sent to daniel@example.org').waitFor();
  // Opening the link of the newest mail stands in for the user who clicks it. The wait above is
  // needed: before it, the mail sent again may not be the last one yet.
  await fetch(services.state.mails.at(-1)!.link);
  await verification.getByRole('button', { name: 'Done!' }).click();
  await profile.getByText('daniel@example.org', { exact: true }).waitFor();

  await profile.getByRole('button', { name: 'Edit my profile' }).click();
  await page.getByText('Creator profile').waitFor();
  // Dan is a student.
  expect(await page.getByText('Socials').count()).toBe(0);
  await page.getByRole('button', { name: 'Delete my account' }).click();
  const confirmation = page.getByRole('dialog', { name: 'Delete account' });
  // The confirmation asks for the current address, so the new one has to be known here already.
  await confirmation.getByLabel('Type your email to confirm').fill('daniel@example.org');
  await confirmation.getByRole('button', { name: 'Delete account' }).click();
  await page.getByText('Your account has been deleted!').waitFor();
  // Checked in the services themselves, since the message on the page alone doesn't prove that the
  // account is gone.
  expect(services.state.accounts.has(people.dan.id)).toBe(false);
  await page.close();
});

test('a purchase is activated for whoever follows its link, and its invoice is a PDF', async () => {
  // The parameters of an activation link. Both purchases used below are of the same product, which
  // matters for the first refusal.
  const claim = (purchase: string, token: string) => ({
    'initial-dialog': 'signup',
    'purchase-id': purchase,
    'claimable-token': token,
    'product-id': 'sea-pack',
  });
  const servers = { servicesUrl: services.url };
  const page = await openEditorPage(site, servers, claim('purchase-1', 'token-1'));
  const signUp = page.locator('#create-account-dialog');
  // Nobody is signed in after the deletion in the test before, so the claim has to wait for a new
  // account.
  await signUp.getByText('Create an account to activate your purchase!').waitFor();
  await signUp.getByLabel('Email').fill('fay@example.org');
  await signUp.locator('input[type=password]').fill('fay-password');
  await signUp.locator('#create-account-button').click();
  const dialog = page.locator('#purchase-claim-dialog');
  // Appears without a click on Activate, because the claim was already there while the user was
  // signed out.
  await dialog.getByText('Sea pack has been activated!').waitFor();
  await dialog.getByRole('button', { name: 'Close' }).last().click();

  // Otherwise there would be reminders.
  await fetch(services.state.mails.at(-1)!.link);
  await page.reload();
  await openProfile(page);
  await page.getByRole('button', { name: 'See purchases' }).click();
  // The wait for the download starts before the click; started afterwards, it could miss the
  // event.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Download invoice' }).click(),
  ]);
  expect(download.suggestedFilename()).toBe('Varnoth-invoice-purchase-1.pdf');
  // Reading as latin1 turns each byte into one character, so the binary file can be searched as
  // text. The flag s lets the pattern run across line breaks.
  expect(readFileSync(await download.path(), 'latin1')).toMatch(/^%PDF.*Sea pack/s);

  // Each reason for a refusal has its own text.
  const endpoint = 'shop POST /purchase/:id/action/claim';
  // Null means that no failure is queued: the service itself refuses purchase-2, as the account
  // got the same product with purchase-1. The last code is in no table, so it leads to the general
  // text.
  const refusals: [Refusal | null, string][] = [
    [null, 'This account already owns this product.'],
    [new Refusal(400, 'purchase/already-claimed'), 'This purchase has already been activated.'],
    [new Refusal(400, 'purchase/cancelled'), 'This purchase was cancelled'],
    [new Refusal(403, 'purchase/cannot-claim'), 'This purchase cannot be claimed.'],
    [new Refusal(403, 'purchase/invalid-token'), 'The token used to claim this purchase is invalid.'],
    [new Refusal(404), 'This purchase could not be found.'],
    [new Refusal(500), 'The server is currently unavailable.'],
    [new Refusal(400, 'else'), 'An error occurred while activating your purchase.'],
  ];
  for (const [refusal, text] of refusals) {
    // Applies to one request, so it has to be queued again for each round.
    if (refusal) services.failNext(endpoint, refusal);
    // A failure closes the dialog and with it the claim, so each round opens the link anew.
    await page.goto(`${site.url}?${new URLSearchParams(claim('purchase-2', 'token-2'))}`);
    // This time the user is signed in from the start, so the dialog asks first and the click is
    // needed.
    await dialog.getByRole('button', { name: 'Activate' }).click();
    await page.getByText(text).waitFor();
  }
  await page.close();
});
