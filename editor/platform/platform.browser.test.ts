/*
 * Runs the web editor, the desktop editor and the phone's wallet page in real browsers against a
 * platform started for each test. A `TestWallet` is added to a browser context to play the user's
 * wallet, and the assertions read both the pages and the platform's own `state`. Whatever a test
 * starts is closed through `onTestFinished` or by the test itself, so a failure halfway still
 * releases the platform.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { launchBrowser } from '@core/testing/launchBrowser';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { openEditorPage, openEditorSite } from '@foundation/testing/openEditorPage';
import { expect, onTestFinished, test } from 'vitest';
import { startPlatform } from '../../services/platform/startPlatform';
import { signInDesktop } from './testing/signInDesktop';
import { TestWallet } from './testing/TestWallet';

async function open() {
  const platform = await startPlatform();
  onTestFinished(() => platform.close());
  return { platform, wallet: new TestWallet() };
}

test('a wallet signs in to the web editor, and chooses a nickname', async () => {
  const { platform, wallet } = await open();
  const site = await openEditorSite();
  onTestFinished(() => site.close());
  await wallet.addTo(site.context);
  const page = await openEditorPage(site, { platformUrl: platform.url });
  await page.locator('#header-wallet-connect').click();
  await page.locator('.kelvaro-wallet').click();
  const dialog = page.locator('#nickname-dialog');
  // Escape must not dismiss the dialog: the next line still fills in its field.
  await page.keyboard.press('Escape');
  // The spaces around the name are there to be trimmed; the platform has to store `Ada`.
  await dialog.getByLabel('Nickname').fill(' Ada ');
  await dialog.locator('#nickname-save').click();
  await page.getByText('@Ada').waitFor();
  expect([...platform.state.nicknames]).toEqual([[wallet.address, 'Ada']]);
  await page.locator('#header-wallet-sign-out').click();
  await page.locator('#header-wallet-connect').waitFor();
  // Polled, since the connect button can be back before the platform has dropped the session.
  await expect.poll(() => platform.state.sessions.size).toBe(0);
});

test('the desktop is signed in from a browser, remembers it, and survives an outage', async () => {
  const { platform, wallet } = await open();
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-platform-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  // Both starts share one folder, which is how the second editor can find the sign-in of the
  // first.
  const start = async () => {
    const editor = await openDesktopEditor({ folder, platformUrl: platform.url });
    return { ...editor, gate: editor.page.locator('#desktop-auth-gate') };
  };
  const first = await start();
  await signInDesktop(first.page, platform, wallet, 'Ada');
  await first.close();

  const second = await start();
  await second.page.locator('#home-page-toolbar, .main-frame').first().waitFor();
  await second.gate.waitFor({ state: 'detached' });
  await platform.close();
  // The event stands for a network change, after which the editor has to notice that the platform
  // is gone.
  await second.page.evaluate("dispatchEvent(new Event('online'))");
  const offline = second.page.locator('#desktop-offline-gate');
  await offline.waitFor();
  const { state, url } = platform;
  // The new platform takes over the old state and port. The running editor still uses the old URL,
  // and its session must still be known there.
  const again = await startPlatform({ state, port: Number(new URL(url).port) });
  onTestFinished(() => again.close());
  await offline.locator('#desktop-offline-retry').click();
  await offline.waitFor({ state: 'detached' });
  await second.close();
});

test('a phone signs the web editor in with its wallet', async () => {
  const { platform, wallet } = await open();
  const browser = await launchBrowser();
  onTestFinished(() => browser.close());
  // Only the first `//` is replaced, so the editor's address is the platform's with `editor.`
  // before the host.
  const editorUrl = platform.url.replace('//', '//editor.');
  const page = await browser.newPage();
  await page.goto(`${editorUrl}/?signIn=1`);
  await page.locator('#login-use-phone').click();
  const link = (await page.locator('#phone-login-link').getAttribute('href'))!;

  const phone = await browser.newContext();
  await wallet.addTo(phone);
  const walletPage = await phone.newPage();
  const refusal = walletPage.getByText('Request a new sign-in code from the Kelvaro editor.');
  // The greedy pattern replaces everything up to the `#` with the proper address, which leaves
  // just the fragment in upper case. `isSignInCode` takes lowercase hex only, and the page has to
  // refuse such a link.
  await walletPage.goto(link.toUpperCase().replace(/.*#/, `${editorUrl}/wallet.html#`));
  await refusal.waitFor();
  const framing = await phone.newPage();
  // Even the correct link is refused inside a frame of another page.
  await framing.setContent(`<iframe src="${link}"></iframe>`);
  await framing.frameLocator('iframe').getByText('Request a new sign-in code').waitFor();

  await walletPage.goto(link);
  // The selector waits until the code has been filled in. The same code must then appear in the
  // editor, where the user compares the two.
  const code = (await walletPage.locator('#code:not(:empty)').textContent())!;
  await page.getByText(code).waitFor();
  await walletPage.getByRole('button', { name: 'Connect Test Wallet' }).click();
  // Only the first approval is cut off, so the second click shows that the user can retry on the
  // same page.
  await walletPage.route('**/desktop/complete', (route) => route.abort(), { times: 1 });
  await walletPage.locator('#approve').click();
  await walletPage.getByText('The platform cannot be reached.').waitFor();
  await walletPage.locator('#approve').click();
  await walletPage.getByText('Sign-in approved. Return to Kelvaro to finish.').waitFor();
  await page.locator('#nickname-dialog').waitFor();
  // The phone keeps no session.
  await expect.poll(() => [...platform.state.sessions.values()]).toEqual([wallet.address]);
});
