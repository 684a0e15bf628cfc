/** The ways to every editor and main dialog, in the project of `openRichProject`. */
import { waitForAnimations } from '@foundation/testing/waitForAnimations';
import type { Locator, Page } from 'playwright-core';
import { waitFor } from './openDesktopEditor';

export interface Visit {
  name: string;
  open(page: Page): Promise<unknown>;
  /** A selector of what is on the screen once it has loaded. */
  shows: string;
}

/** Shortcuts are off while a dialog has the focus, also that of a project which is being opened. */
export const waitForShortcuts = (page: Page): Promise<void> =>
  page.locator('[role=dialog]:visible').first().waitFor({ state: 'detached' });

/** `clearWay` closes what would keep it from opening: a dialog may still be loading. */
export async function openPalette(page: Page, clearWay?: () => Promise<void>): Promise<Locator> {
  const palette = page.getByRole('dialog', { name: 'command-palette' });
  // Text fields and the creator panel keep their keys, and what has just opened may still take the focus.
  await waitFor(async () => {
    await clearWay?.();
    if (await palette.count()) return true;
    await page.evaluate(() => {
      const { activeElement } = document;
      if (activeElement?.matches('.main-frame *, iframe')) (activeElement as HTMLElement).blur();
    });
    await page.keyboard.press('Control+P');
    return (await palette.count()) === 1 || undefined;
  });
  return palette;
}

export const runPaletteCommand = (command: string, option?: string) => async (page: Page) => {
  const palette = await openPalette(page);
  for (const text of option ? [command, option] : [command]) {
    await palette.locator('input').fill(text);
    await page.getByRole('listbox').getByRole('option', { name: text }).first().click();
  }
};

const click = (selector: string) => (page: Page) =>
  page.locator(selector).filter({ visible: true }).last().click();
const visit = (name: string, open: Visit['open'], shows: string): Visit => ({ name, open, shows });
const command = (shows: string, name: string, option?: string) =>
  visit(name, runPaletteCommand(name, option), shows);
/** Chooses an entry of the main menu, which the project manager shows. */
const menuEntry = (shows: string, menu: string, name: string) =>
  visit(
    name,
    async (page) => {
      await page.click('#main-toolbar-project-manager-button');
      await page.getByRole('navigation', { name: 'Main menu' }).getByText(menu, { exact: true }).click();
      await page.getByRole('menuitem', { name }).click();
    },
    shows,
  );
const openCustomObject = async (page: Page) => {
  const row = page.locator('#events-function-list').getByRole('treeitem', { name: 'Boat', exact: true });
  await row.click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Open visual editor' }).click();
};
const canvas = '#instances-editor-canvas canvas';

export const sceneVisit = command(canvas, 'Open scene...', 'Shore');
export const eventsVisit = visit(
  'Events',
  click('[data-type="layout-events"][data-scene="Shore"]'),
  '.event-row',
);

export const editorVisits: Visit[] = [
  sceneVisit,
  eventsVisit,
  command(canvas, 'Open external layout...', 'Storm'),
  command('.event-row', 'Open external events...', 'Weather'),
  command('#events-function-list', 'Open extension...', 'Harbor'),
  visit('Custom object', openCustomObject, canvas),
  command('#gameplay-test-properties', 'Open gameplay test...', 'The light goes on'),
  command('[role="tree"]', 'Open project resources'),
  command('input', 'Global search (search in project)'),
  menuEntry('#debugger-selector', 'View', 'Open Debugger'),
];

const dialog = '[role="dialog"][aria-labelledby]';

/** To open from the scene. */
export const dialogVisits: Visit[] = [
  ...[
    'Open project properties',
    'Edit loading screen',
    'Edit global variables',
    'Open project icons',
    'Search/import extensions',
    'Export game',
    'Show diagnostic report',
    'Open scene properties',
    'Open scene variables',
    'Setup grid',
    'Create a new project',
    'Connect an AI agent',
  ].map((name) => command(dialog, name)),
  command(dialog, 'Edit object...', 'Crab'),
  command(dialog, 'Edit object behaviors...', 'Crab'),
  command(dialog, 'Edit object effects...', 'Crab'),
  command(dialog, 'Edit object variables...', 'Crab'),
  command(dialog, 'Edit object group...', 'Animals'),
  command(dialog, 'Edit layer...', 'Sky'),
  command(dialog, 'Edit layer effects...', 'Sky'),
  menuEntry(dialog, 'Help', 'About Kelvaro'),
  visit('New object', click('#add-new-object-button'), dialog),
];

export async function makeVisit(page: Page, { open, shows }: Visit): Promise<void> {
  await open(page);
  await page.locator(shows).filter({ visible: true }).first().waitFor();
  await waitForAnimations(page);
}
