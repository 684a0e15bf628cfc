/** Uses the creator panel of an editor window as its user does. */
import type { FrameLocator, Page } from 'playwright-core';
import type { TestProvider } from '../../aiProviders/testing/startTestProvider';

export const getPanel = (page: Page): FrameLocator => page.frameLocator('iframe[src*="/creator/"]');

/** Connects the program to an AI provider, in a panel that has none yet. */
export async function connectWithKey(
  panel: FrameLocator,
  { url, key }: Pick<TestProvider, 'url' | 'key'>,
): Promise<void> {
  await panel.getByRole('button', { name: 'Use an API key' }).click();
  await panel.locator('#service').selectOption('custom');
  await panel.locator('#endpoint').fill(url);
  await panel.locator('#key').fill(key);
  await panel.getByRole('button', { name: 'Load models' }).click();
  await panel.getByRole('button', { name: 'Continue to chat' }).click();
}

export async function sendIdea(panel: FrameLocator, idea: string): Promise<void> {
  // A dialog that is closing still takes the keyboard back from a panel that the user hasn't pressed.
  await panel.locator('#idea').click();
  await panel.locator('#idea').fill(idea);
  await panel.locator('#idea').press('Enter');
}
