/** In a plain browser: the game is exported and uploaded in memory there. */
import { logIn } from '@editor/account/testing/logIn';
import { openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import { expect, onTestFinished, test } from 'vitest';
import { people } from '../../../../services/people';
import { startServices } from '../../../../services/startServices';

/**
 * Playwright takes a name, a MIME type and a buffer in place of a path, so none of the uploaded
 * files has to exist on disk.
 */
const makeFile = (name: string, content: string) => ({
  name,
  mimeType: 'application/octet-stream',
  buffer: Buffer.from(content),
});

test('a game is signed with what the user prepares for Apple, and no key is shown or kept on this computer', async () => {
  const services = await startServices();
  const site = await openEditorSite();
  // Registered before the first step on the page, so that both servers are closed even when a
  // later step fails.
  onTestFinished(async () => {
    await site.close();
    await services.close();
  });
  // Set before the launch, since the build has to end within this test: the last expectations need
  // it to be complete.
  services.state.pollsUntilBuilt = 1;
  const page = await openEditorPage(site, { servicesUrl: services.url }, { 'initial-dialog': 'create' });
  const logs: string[] = [];
  // Listens before the first click, so that whatever is logged while the key is handled can be
  // searched at the end.
  page.on('console', (message) => logs.push(message.text()));
  await page.click('#home-create-project-button');
  await page.locator('#project-pre-creation-dialog').getByText('Cloud Hopper').click();
  await page.click('#create-project-button');

  await page.getByRole('button', { name: 'Share', exact: true }).click();
  await page.click('#publish-mobile-ios');
  await page.click('#publish-ios-cloud');
  await page.locator('#export-dialog').getByRole('button', { name: 'Login' }).click();
  await logIn(page, people.ada);
  // The id goes on with a pipeline name that differs between the variants of the app, so only its
  // start is matched. A locator looks the button up anew at each use, and can be kept while
  // dialogs open and close.
  const launch = page.locator('#export-dialog [id^=launch-export-]');
  await page.getByRole('button', { name: 'Add new' }).click();
  // There is no credential yet, hence nothing to sign with, and the launch has to wait.
  expect(await launch.isDisabled()).toBe(true);
  await page.click('#add-signing-credential-button');

  const creation = page.locator('#signing-credential-creation-dialog');
  const certificate = creation.getByLabel('Certificate file');
  expect(await certificate.isDisabled()).toBe(true);
  await creation.getByText('Create a signing request').click();
  const requestButton = creation.getByRole('button', { name: 'Download the request file' });
  // The wait starts before the click, as a download that began earlier would be missed.
  const [request] = await Promise.all([page.waitForEvent('download'), requestButton.click()]);
  expect(request.suggestedFilename()).toBe('request.csr');
  // The certificate that Apple makes would be useless without the request.
  await page.keyboard.press('Escape');
  // Escape only asks. Cancelling keeps the request, without which the certificate uploaded next
  // couldn't be accepted.
  await page.getByText('Forget the signing request?').waitFor();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await certificate.setInputFiles(makeFile('ada.cer', 'Apple Distribution: Ada'));
  await creation.getByText('The certificate was properly generated.').waitFor();
  // Just the two entries that are needed: a name to show, and the UUID by which signing options
  // refer to a profile.
  const profile = '<key>Name</key><string>Store</string><key>UUID</key><string>profile-1</string>';
  await creation
    .getByLabel('Provisioning profile file')
    .setInputFiles(makeFile('a.mobileprovision', profile));
  await creation.getByText('The provisioning profile was properly stored').waitFor();

  await creation.getByRole('tab', { name: 'New Auth Key' }).click();
  await creation.getByLabel('API key given by Apple').fill('ADAKEY1234');
  await creation.getByLabel('API Issuer given by Apple').fill('issuer-1');
  const secret = 'BEGIN PRIVATE KEY of Ada';
  await creation.getByLabel('Auth Key file').setInputFiles(makeFile('AuthKey.p8', secret));
  await creation.getByRole('button', { name: 'Send the Auth Key' }).click();
  await creation.getByText('The auth key ADAKEY1234 was properly stored').waitFor();
  // Playwright refuses to click when several buttons match, hence `last()`.
  await creation.getByRole('button', { name: 'Close', exact: true }).last().click();
  await page
    .locator('#signing-credentials-dialog')
    .getByRole('button', { name: 'Close', exact: true })
    .last()
    .click();

  // The click waits until the button is enabled. As nothing was picked by hand, this also proves
  // that the new credentials were selected on their own.
  await launch.click();
  await page.getByRole('button', { name: 'IPA for App Store' }).waitFor();
  const build = services.state.builds[0]!;
  expect(build).toMatchObject({ type: 'cordova-ios-build', status: 'complete', targets: ['iosAppStore'] });
  expect(build.iosAppStoreIpaKey).toMatch(/\.ipa$/);
  const stored = await page.evaluate(() => JSON.stringify({ ...localStorage, ...sessionStorage }));
  // A leak could also be in base64, the form that `readFileAsBase64` gives, so both forms are
  // sought.
  const encodedSecret = Buffer.from(secret).toString('base64');
  for (const text of [secret, encodedSecret]) expect([...logs, stored].join('\n')).not.toContain(text);
});
