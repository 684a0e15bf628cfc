/*
 * Plays both devices of a desktop sign-in: the page shows the code, while the test wallet signs in
 * through the API and approves it.
 */
import type { Page } from 'playwright-core';
import type { LocalPlatform } from '../../../services/platform/startPlatform';
import { createPlatformApiClient } from '../PlatformApiClient';
import type { TestWallet } from './TestWallet';

/** Signs the desktop in, as its user does in a browser: through the gate that covers the window. */
export async function signInDesktop(
  page: Page,
  platform: LocalPlatform,
  wallet: TestWallet,
  nickname: string,
): Promise<void> {
  const gate = page.locator('#desktop-auth-gate');
  await gate.locator('#desktop-auth-sign-in').click();
  await gate.locator('#desktop-login-reopen').waitFor();
  const api = createPlatformApiClient({ baseUrl: platform.url });
  const { token } = await wallet.signIn(api);
  await api.setNickname(token, nickname);
  // Keys keep the order of insertion, so the last is the request that the click has just made. The
  // gate must show its last six characters before it is approved.
  const code = [...platform.state.signInRequests.keys()].at(-1)!;
  await gate.getByText(code.slice(-6).toUpperCase()).waitFor();
  await api.completeDesktopLogin(token, code);
  await gate.waitFor({ state: 'detached' });
}
