import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { AxeResults, RunOptions } from 'axe-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { builtInThemes } from '../builtInThemes';
import { type Gallery, openGallery } from './openGallery';

let gallery: Gallery;
let axe: string;
beforeAll(async () => {
  gallery = await openGallery();
  axe = await readFile(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');
});
afterAll(() => gallery.close());

declare global {
  interface Window {
    axe: { run: (context: string, options: RunOptions) => Promise<AxeResults> };
  }
}

/** What the checker finds in all widgets, and what goes wrong while they are drawn. */
async function findProblems(theme: string, options: RunOptions) {
  const page = await gallery.open({ theme, rows: 20 });
  const problems: string[] = [];
  page.on('console', (message) => message.type() === 'error' && problems.push(message.text()));
  page.on('pageerror', (error) => problems.push(String(error)));
  await page.evaluate(axe);
  const { violations } = await page.evaluate((options) => window.axe.run('main', options), options);
  for (const { id, nodes } of violations)
    for (const { html, failureSummary } of nodes) problems.push(`${id}: ${html} ${failureSummary}`);
  await page.context().close();
  return problems;
}

test('screen readers get a name and a role for everything', async () => {
  const rules = {
    // The gallery is no page of its own.
    region: { enabled: false },
    'heading-order': { enabled: false },
    // The browser lets the keyboard reach what scrolls.
    'scrollable-region-focusable': { enabled: false },
    // Every theme has its own test.
    'color-contrast': { enabled: false },
  };
  expect(await findProblems('Vacuum', { rules })).toEqual([]);
});

test.each([...builtInThemes.keys()])('everything can be read in %s', async (theme) => {
  expect(await findProblems(theme, { runOnly: ['color-contrast'] })).toEqual([]);
});
