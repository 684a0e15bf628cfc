/** A lesson from a file, in the built program without any service. */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chooseFile } from '@editor/app-desktop/testing/chooseFile';
import { connectToWindow } from '@editor/app-desktop/testing/connectAgent';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

const text = (en: string) => ({ messageByLocale: { en } });
const say = (description: string) => ({ tooltip: { description: text(description) } });

const lesson = {
  id: 'boss',
  availableLocales: ['en'],
  initialProjectData: { level: 'Level', enemy: 'Enemy700' },
  editorSwitches: {
    start: { editor: 'Scene', scene: 'level' },
    events: { editor: 'EventsSheet', scene: 'level' },
  },
  endDialog: { content: [text('You have met **the boss**.')] },
  flow: [
    {
      id: 'start',
      elementToHighlightId: 'objectInObjectsList:enemy',
      nextStepTrigger: { presenceOfElement: '#object-editor-dialog' },
      ...say('Open $(enemy).'),
    },
    {
      elementToHighlightId: '#object-editor-dialog #object-name',
      isOnClosableDialog: true,
      nextStepTrigger: { valueEquals: 'Boss' },
      ...say('Call it Boss.'),
    },
    {
      elementToHighlightId: '#object-editor-dialog #apply-button',
      isOnClosableDialog: true,
      nextStepTrigger: { absenceOfElement: '#object-editor-dialog' },
      ...say('Apply it.'),
    },
    {
      elementToHighlightId: 'editorTab:level:EventsSheet',
      nextStepTrigger: { editorIsActive: 'level:EventsSheet' },
      ...say('Open the events of $(level).'),
    },
    {
      id: 'events',
      elementToHighlightId: '#toolbar-add-event-button',
      nextStepTrigger: { clickOnTooltipButton: text('I see') },
      ...say('This button adds events.'),
    },
    {
      elementToHighlightId: '#toolbar-preview-button',
      nextStepTrigger: { previewLaunched: true, inGameMessage: text('Beware of $(enemy) in $(level)') },
      ...say('Play it.'),
    },
  ],
};

let home: string;
let editor: Awaited<ReturnType<typeof openDesktopEditor>>;
let page: Page;
beforeEach(async () => {
  home = mkdtempSync(join(tmpdir(), 'kelvaro-lesson-'));
  cpSync('app/www/templates/cloud-hopper', join(home, 'game'), { recursive: true });
  const file = join(home, 'game', 'cloud-hopper.json');
  const project = JSON.parse(readFileSync(file, 'utf8'));
  const enemies = Array.from({ length: 1000 }, (_, index) => ({ name: `Enemy${index}`, type: 'Sprite' }));
  const level = { ...project.layouts[0], name: 'Level', objects: enemies, objectsFolderStructure: undefined };
  project.layouts = [level, { ...level, name: 'Menu', events: [] }];
  project.firstLayout = 'Level';
  writeFileSync(file, JSON.stringify(project));
  writeFileSync(join(home, 'lesson.json'), JSON.stringify(lesson));

  // The program's own file chooser can be answered.
  vi.stubEnv('KELVARO_DIALOGS', 'windows');
  editor = await openDesktopEditor(home, file);
  page = editor.page;
  await page.setViewportSize({ width: 1400, height: 850 });
  await page.waitForSelector('#instances-editor-canvas canvas');

  await page.click('#tab-start-page-button');
  await page.click('#settings');
  await page.getByPlaceholder('Search a setting, a command or a shortcut').fill('guided lesson');
  await page.getByText('Show button to load guided lesson from file and test it').click();
  await page.keyboard.press('Escape');
  await page.click('#load-local-lesson');
  await chooseFile(editor, join(home, 'lesson.json'));
  await seeStep("You're leaving the game tutorial");
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await editor.close();
  rmSync(home, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
});

const seeStep = (words: string, where = page) =>
  where.locator('#in-app-tutorial-tooltip-displayer', { hasText: words }).waitFor();
const getTab = (name: string) => page.getByRole('tab', { name, exact: true });

test('a lesson is followed by mouse, past a dialog, a second scene, new names and another window', async () => {
  await page.click('#main-toolbar-project-manager-button');
  await page.locator('#project-manager').getByText('Menu', { exact: true }).click();
  await getTab('Menu').waitFor();
  await getTab('Level').click();
  await seeStep('Open Enemy700.');
  await page.locator('#in-app-tutorial-scroll-indicator').waitFor();

  // The dialog is in front of the lesson, and can be used.
  await page.keyboard.press('Control+Shift+S');
  await page.getByRole('dialog', { name: 'Save project as' }).getByRole('button', { name: 'Cancel' }).click();

  await page.locator('#objects-list').filter({ visible: true }).hover();
  const row = page.locator('[data-object-name="Enemy700"]').filter({ visible: true });
  await page.mouse.wheel(0, 22_000);
  await expect
    .poll(async () => {
      // Less than the height of the list: no row is skipped.
      await page.mouse.wheel(0, 100);
      return row.count();
    })
    .toBe(1);
  await row.dblclick();
  await seeStep('Call it Boss.');
  await page.getByRole('button', { name: 'Fill automatically' }).click();
  await seeStep('Apply it.');
  await page.click('#apply-button');
  await seeStep('Open the events of Level.');

  await page.click('#main-toolbar-project-manager-button');
  await page.locator('#project-manager').getByText('Level', { exact: true }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Rename' }).click();
  await page.getByLabel('New name').fill('Cave');
  await page.keyboard.press('Enter');
  await page.click('#project-manager-drawer-close');
  await seeStep('Open the events of Cave.');
  const agent = await connectToWindow(page);
  await agent.call('change_scene_properties_layers_effects_groups', {
    scope: { type: 'scene', scene_name: 'Cave' },
    changed_properties: [{ property_name: 'name', new_value: 'Castle' }],
  });
  await seeStep('Open the events of Castle.');

  await getTab('Castle (Events)').click({ button: 'right' });
  await page.getByText('Pop out in a separate window (beta)').click();
  const popOut = await editor.waitForPage(async (other) => (await other.title()).endsWith('(Events)'));
  await seeStep('This button adds events.', popOut);
  await popOut.getByRole('button', { name: 'I see' }).click();
  await seeStep('Play it.');
  await page.click('#toolbar-preview-button');
  const game = await editor.waitForPage((other) => other.url().startsWith('http://play-'));
  await game.getByText('Beware of Boss in Castle').waitFor();
  await page.getByText('You have met the boss.').waitFor();
  await page.locator('#in-app-tutorial-dialog').getByRole('button', { name: 'Close' }).click();
  await page.waitForSelector('#in-app-tutorial-dialog', { state: 'detached' });
});

test('a lesson is followed by keyboard, and can be left', async () => {
  const press = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
  };
  const getFocused = () => page.evaluate(() => document.activeElement?.textContent);
  const moveTo = (control: string, key: string) =>
    expect
      .poll(async () => {
        await press(key);
        return getFocused();
      })
      .toBe(control);

  await getTab('Level').focus();
  await press('Enter');
  await seeStep('Open Enemy700.');
  await page.getByPlaceholder('Search objects').focus();
  await page.keyboard.type('Enemy700');
  await press('Tab', 'ArrowDown', 'ContextMenu');
  await moveTo('Edit object', 'ArrowDown');
  await press('Enter');
  await seeStep('Call it Boss.');
  await page.keyboard.type('Boss');
  await seeStep('Apply it.');
  await press('Control+Enter');
  await seeStep('Open the events of Level.');
  await getTab('Level').focus();
  await press('ArrowRight');
  await seeStep('This button adds events.');
  await page.locator('#main-toolbar-project-manager-button').focus();
  await moveTo('I see', 'Shift+Tab');
  await press('Enter');
  await seeStep('Play it.');
  await moveTo('Quit tutorial', 'Shift+Tab');
  await press('Enter');
  await page.waitForSelector('#in-app-tutorial-tooltip-displayer', { state: 'detached' });
  await page.waitForSelector('#kelvaro-editor-guide');
});
