import { readFileSync, statSync } from 'node:fs';
import {
  findAccessibilityProblems,
  accessibilityRules as rules,
} from '@foundation/testing/findAccessibilityProblems';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test, vi } from 'vitest';
import { openRichProjectOnline } from './testing/openOnline';
import { openRichProject, withoutEditorSettings } from './testing/openRichProject';
import {
  dialogVisits,
  editorVisits,
  eventsVisit,
  makeVisit,
  runPaletteCommand,
  sceneVisit,
  type Visit,
} from './testing/visitEditors';
import {
  historyVisit,
  isForLoggedOut,
  panelVisit,
  serviceDialogVisits,
  serviceVisits,
} from './testing/visitServices';

/** What the mouse can't reach, although it can be scrolled to: something covers it, or its window cuts it off. */
const findUnreachable = (page: Page, within: string) =>
  page.locator(`${within} :is(button, input):not([tabindex="-1"])`).evaluateAll((controls) =>
    controls
      .filter((control) => control.checkVisibility({ visibilityProperty: true, opacityProperty: true }))
      .filter((control) => {
        control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' });
        const { x, y, width, height } = control.getBoundingClientRect();
        const there = document.elementFromPoint(x + width / 2, y + height / 2);
        return !there || !(control.parentElement ?? control).contains(there);
      })
      .map((control) => control.outerHTML.slice(0, 200)),
  );

/** Adds what is wrong with a screen to the problems. */
function makeChecks(page: Page, problems: string[]) {
  const check = async (name: string, within = 'body') => {
    const found = await findAccessibilityProblems(page, within, { rules });
    problems.push(...found.map((problem) => `${name}: ${problem}`));
  };
  const checkDialog = async (name: string) => {
    await check(name, '[role="dialog"]');
    const size = page.viewportSize()!;
    // A small laptop at a zoom of 200%.
    await page.setViewportSize({ width: 640, height: 360 });
    let unreachable: string[] = [];
    // Menus follow the new size after a moment.
    await vi
      .waitUntil(async () => {
        unreachable = await findUnreachable(page, '[role="dialog"]');
        return unreachable.length === 0;
      })
      .catch(() => {});
    problems.push(...unreachable.map((control) => `${name}, small: ${control}`));
    await page.setViewportSize(size);
    await page.keyboard.press('Escape');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  };
  return { check, checkDialog };
}

test('every editor and main dialog is accessible, and looking at them changes nothing', async () => {
  const { page, file, problems, readSaved, close } = await openRichProject();
  onTestFinished(close);
  // Whoever needs it asks the system for more contrast: texts that step back for others don't then.
  await page.emulateMedia({ contrast: 'more' });
  const original = readSaved();
  const { check, checkDialog } = makeChecks(page, problems);
  /** Returns the lines of the file. */
  const save = async () => {
    const getTime = () => statSync(file).mtimeMs;
    const lastTime = getTime();
    // Only once: another save could end after the next change, with the project from before it.
    await page.click('#toolbar-save-button');
    await expect.poll(getTime).not.toBe(lastTime);
    return readFileSync(file, 'utf8').split('\n');
  };

  for (const visit of editorVisits) {
    await makeVisit(page, visit);
    await check(visit.name);
  }
  await makeVisit(page, { name: '', open: runPaletteCommand('Show Home'), shows: '#start-blank-2d' });
  await check('Home');
  await makeVisit(page, {
    name: '',
    open: () => page.getByRole('button', { name: 'Preferences' }).click(),
    shows: '[role="dialog"]',
  });
  await checkDialog('Preferences');
  await makeVisit(page, eventsVisit);
  await makeVisit(page, {
    name: '',
    open: () => page.locator('#add-action-button:visible').first().click(),
    shows: '#search-bar',
  });
  await checkDialog('Instruction editor');
  await makeVisit(page, sceneVisit);
  for (const visit of dialogVisits) {
    await makeVisit(page, visit);
    await checkDialog(visit.name);
  }
  for (const panel of ['layers-panel', 'object-groups-panel', 'instances-list-panel'])
    await page.click(`#toolbar-open-${panel}-button`);
  await page
    .getByRole('row', { name: /Keeper/ })
    .first()
    .click();
  await page.locator('#instance-properties-editor').waitFor();
  await check('Panels of the scene');
  const before = await save();
  expect(withoutEditorSettings(readSaved())).toEqual(withoutEditorSettings(original));

  // So that projects can live in version control.
  await page.fill('#instance-properties-editor #X', '1234');
  await page.keyboard.press('Enter');
  const after = await save();
  expect([
    after.length,
    after.filter((line, index) => line !== before[index]).map((line) => line.trim()),
  ]).toEqual([before.length, ['"x": 1234,']]);
  expect(problems).toEqual([]);
});

test('so is every screen of the online services', async () => {
  const { page, problems, logIn, close } = await openRichProjectOnline({ hasPlatform: true });
  onTestFinished(close);
  await page.emulateMedia({ contrast: 'more' });
  const { check, checkDialog } = makeChecks(page, problems);
  const checkAll = async (visits: Visit[], checkOne = check) => {
    for (const visit of visits) {
      await makeVisit(page, visit);
      await checkOne(visit.name);
    }
  };
  await checkAll(serviceVisits.filter(isForLoggedOut));
  await checkAll(serviceDialogVisits.filter(isForLoggedOut), checkDialog);
  await logIn();
  await checkAll(serviceVisits);
  await makeVisit(page, sceneVisit);
  await checkAll(serviceDialogVisits, checkDialog);
  await makeVisit(page, sceneVisit);
  await checkAll([historyVisit]);
  await page.click('#version-history-drawer-close');
  await checkAll([panelVisit]);
  expect(problems).toEqual([]);
});
