import type { Page } from 'playwright-core';

/** Logs in as the user does: in the login dialog, which must be open. `people` in `services/` lists who can. */
export async function logIn(
  page: Page,
  { email, password }: { email: string; password: string },
): Promise<void> {
  const dialog = page.locator('#login-dialog');
  await dialog.getByLabel('Email').fill(email);
  await dialog.locator('input[type=password]').fill(password);
  await dialog.locator('#login-button').click();
  await dialog.waitFor({ state: 'detached' });
}
