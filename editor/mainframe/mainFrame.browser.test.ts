import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { findAccessibilityProblems } from '@foundation/testing/findAccessibilityProblems';
import { openTestPages, type TestPages } from '@foundation/testing/openTestPages';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';

let pages: TestPages;
beforeAll(async () => {
  pages = await openTestPages(new URL('./testing/vite.config.ts', import.meta.url));
});
afterAll(() => pages.close());

async function openProject(query: Record<string, string> = {}): Promise<Page> {
  const page = await pages.open({ project: 'Lighthouse', ...query });
  await page.getByRole('tab', { name: 'Menu', exact: true }).waitFor();
  await waitForShortcuts(page);
  return page;
}

/** Runs a command of the palette, and chooses what to do it with. */
async function run(page: Page, command: string, option?: string): Promise<void> {
  await page.keyboard.press('Control+p');
  for (const text of option ? [command, option] : [command]) {
    await page.getByRole('combobox').fill(text);
    await page.keyboard.press('Enter');
  }
}

const getTabs = (page: Page) =>
  page
    .getByRole('tab')
    .evaluateAll((tabs) =>
      tabs.map((tab) => (tab.dataset['active'] ? `[${tab.textContent}]` : tab.textContent)),
    );
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });

test('tabs open, move and close by mouse and by keyboard', async () => {
  const page = await openProject();
  await run(page, 'open external events', 'Weather');
  await run(page, 'open extension', 'Harbor');
  await expect.poll(() => getTabs(page)).toEqual(['', 'Menu', 'Menu (Events)', 'Weather', '[Harbor]']);

  await tab(page, 'Harbor').hover();
  await page.mouse.down();
  const { x, y } = (await tab(page, 'Menu').boundingBox())!;
  await page.mouse.move(x + 10, y + 10, { steps: 5 });
  await page.mouse.up();
  await expect.poll(() => getTabs(page)).toEqual(['', 'Menu', '[Harbor]', 'Menu (Events)', 'Weather']);

  await tab(page, 'Weather').click({ button: 'middle' });
  await tab(page, 'Harbor').focus();
  await page.keyboard.press('ArrowRight');
  await expect.poll(() => getTabs(page)).toEqual(['', 'Menu', 'Harbor', '[Menu (Events)]']);
  await page.keyboard.press('Delete');
  await expect.poll(() => getTabs(page)).toEqual(['', 'Menu', '[Harbor]']);

  await tab(page, 'Menu').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Close others' }).click();
  await expect.poll(() => getTabs(page)).toEqual(['', '[Menu]']);
});

test('a project is saved, closed and opened again with its tabs', async () => {
  const page = await openProject();
  await run(page, 'open external layout', 'Storm');
  await page.keyboard.press('Control+s');
  await page.getByText('Project properly saved').waitFor();
  await expect.poll(() => page.title()).toBe('Kelvaro - Lighthouse - Memory');
  await page.keyboard.press('Control+w');
  await expect.poll(() => getTabs(page)).toEqual(['[]']);
  await page.keyboard.press('Control+o');
  await expect.poll(() => getTabs(page)).toEqual(['', 'Menu', 'Menu (Events)', '[Storm]']);
});

test('previews start with the scene that is shown, or with one that was chosen for all', async () => {
  const page = await openProject();
  const played: string[] = [];
  page.on('console', (message) => {
    const [, scene] = /^Preview of (.+)/.exec(message.text()) ?? [];
    if (scene) played.push(scene);
  });
  const choose = async (item: string) => {
    await page.click('#toolbar-preview-split-menu-button');
    await page.getByText(item).click();
  };
  const play = async (scene: string) => {
    played.length = 0;
    await page.click('#toolbar-preview-button');
    await expect.poll(() => played).toEqual([scene]);
  };
  await play('Shore');
  await choose('Use this scene to start all previews');
  await play('Menu');
  await run(page, 'open external layout', 'Storm');
  await play('Menu');
  await choose('Start all previews from scene Menu');
  // The menu stays open, and shows what was chosen.
  await page.getByRole('menuitemcheckbox', { checked: false }).waitFor();
  // Previews follow the new tab once its editor has loaded.
  await page.getByText('Use this external layout').waitFor();
  await page.keyboard.press('Escape');
  await play('Shore');
});

test('every tab can be reached when there are many', async () => {
  const page = await openProject({ items: '30' });
  for (let number = 1; number <= 14; number++) await run(page, 'open external events', `Events ${number}`);
  const strip = (await page.getByRole('tablist').boundingBox())!;
  const getLast = async () => (await tab(page, 'Events 14').boundingBox())!;
  // The strip still scrolls to it.
  await expect
    .poll(async () => (await getLast()).x + (await getLast()).width)
    .toBeLessThanOrEqual(strip.x + strip.width);
  expect((await getLast()).width).toBeGreaterThan(50);
});

test('every control has an accessible name and role', async () => {
  const page = await openProject();
  const rules = { region: { enabled: false }, 'page-has-heading-one': { enabled: false } };
  expect(await findAccessibilityProblems(page, '.main-frame', { rules })).toEqual([]);
});

test.each(['Vacuum', 'Classic Light', 'Nord'])('everything has enough contrast in %s', async (theme) => {
  const page = await openProject({ theme });
  expect(await findAccessibilityProblems(page, '.main-frame', { runOnly: ['color-contrast'] })).toEqual([]);
  await page.context().close();
});
