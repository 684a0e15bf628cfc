/** The ways to the screens of the online services and of the games platform, in the project of `openRichProject`. */
import type { Page } from 'playwright-core';
import { runPaletteCommand, type Visit } from './visitEditors';

const visit = (name: string, shows: string, ...steps: ((page: Page) => Promise<unknown>)[]): Visit => ({
  name,
  shows,
  async open(page) {
    for (const step of steps) await step(page);
  },
});
const click = (selector: string) => (page: Page) =>
  page.locator(selector).filter({ visible: true }).first().click();
const press = (name: string) => (page: Page) =>
  page.getByRole('button', { name, exact: true }).filter({ visible: true }).first().click();
const goHome = click('#tab-start-page-button');
const openProperties = runPaletteCommand('Open project properties');

/** Without this, the game has no economy. */
export async function registerOnPlatform(page: Page): Promise<void> {
  await openProperties(page);
  await page.click('#project-properties-blockchain-tab');
  await page.click('#blockchain-register');
  await page.locator('#blockchain-game-id').waitFor();
  await page.click('#apply-button');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

/** A page of the dashboard of Ada's first game. */
const gamePage = (name: string, shows: string, ...steps: ((page: Page) => Promise<unknown>)[]): Visit =>
  visit(
    name,
    shows,
    goHome,
    click('#home-create-tab'),
    async (page) => {
      const card = page.locator('.MuiPaper-root', { hasText: 'Rooftop Robots' });
      const manage = card.getByRole('button', { name: 'Manage', exact: true }).last();
      const back = page.getByRole('button', { name: /^Back/ }).first();
      // The section shows the page of a game that was looked at last.
      for (let pages = 0; pages < 3; pages++) {
        await manage.or(back).first().waitFor();
        if (await manage.isVisible()) break;
        await back.click();
      }
      await manage.click();
    },
    ...steps,
  );
const openService = (index: number) => (page: Page) =>
  page.locator('[data-widget-name=services]').getByRole('button', { name: 'See more' }).nth(index).click();

export const serviceVisits: Visit[] = [
  visit('Learn', '#home-learn-tab', goHome, click('#home-learn-tab')),
  visit('Games', '#home-create-project-button', goHome, click('#home-create-tab')),
  visit('Play', '#games-platform-frame', goHome, click('#home-play-tab')),
  visit('Shop', '[id^=asset-pack-category]', goHome, click('#home-shop-tab')),
  visit('Teach', '#team-view-tab', goHome, click('#team-view-tab')),
  gamePage('Dashboard', '[data-widget-name=analytics]'),
  gamePage('Analytics', 'select', (page) =>
    page.locator('[data-widget-name=analytics]').getByRole('button', { name: 'See all' }).click(),
  ),
  gamePage('Feedback', 'button', (page) =>
    page.locator('[data-widget-name=feedback]').getByRole('button', { name: 'See more' }).click(),
  ),
  gamePage('Leaderboards', '#leaderboard-administration-panel', openService(0)),
  gamePage('Lobbies', 'select', openService(1)),
  visit('Assistant', '[data-active]', click('#ask-ai-button')),
];

const dialog = '[role="dialog"][aria-labelledby]';

export const serviceDialogVisits: Visit[] = [
  visit('Profile', '#profile-dialog, #login-dialog', runPaletteCommand('Open My Profile')),
  visit('Blockchain', dialog, openProperties, click('#project-properties-blockchain-tab')),
  visit('Economy', '#economy-add-value', openProperties, click('#project-properties-economy-tab')),
  visit('Asset store', '#asset-store-search-bar', click('#add-new-object-button'), click('#asset-store-tab')),
  visit('Share', '#export-dialog', runPaletteCommand('Export game')),
  visit('Notifications', '[role=dialog]', goHome, press('Notifications')),
];

/** The saves of the project, which this puts into the cloud first. */
export const historyVisit = visit(
  'File history',
  '[data-version]',
  runPaletteCommand('Save project as...'),
  (page) => page.getByRole('dialog').getByRole('button', { name: 'Varnoth Cloud' }).click(),
  (page) => page.getByRole('dialog').getByRole('button', { name: 'Save', exact: true }).click(),
  // Its missing files.
  press('Ignore and continue'),
  (page) => page.getByText('Project properly saved').waitFor(),
  click('#toolbar-history-button'),
);

/** Whether it looks different to those who aren't logged in. */
export const isForLoggedOut = ({ name }: Visit): boolean =>
  ['Learn', 'Games', 'Profile', 'Share'].includes(name);

/** It opens beside the editors, and closes when it is visited again. */
export const panelVisit = visit('Creator panel', 'iframe[src*="/creator/"]', click('#project-game-chat'));
