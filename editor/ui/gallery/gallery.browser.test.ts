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

const sections = await readSectionNames();

/** The list itself would load every widget here. */
async function readSectionNames() {
  const source = await readFile(new URL('./sections.ts', import.meta.url), 'utf8');
  return [...source.matchAll(/^ {2}'?([\w-]+)'?: \w+,$/gm)].map(([, name]) => name!);
}

/** What the checker finds in all sections, and what goes wrong while they are drawn. */
async function findProblems(theme: string, options: RunOptions) {
  const problems: Record<string, string[]> = {};
  for (const section of sections) {
    const found: string[] = [];
    const page = await gallery.open({ theme, section });
    page.on('console', (message) => message.type() === 'error' && found.push(message.text()));
    page.on('pageerror', (error) => found.push(String(error)));
    await page.evaluate(axe);
    const { violations } = await page.evaluate((options) => window.axe.run('main', options), options);
    for (const { id, nodes } of violations)
      for (const { html, failureSummary } of nodes) found.push(`${id}: ${html} ${failureSummary}`);
    if (found.length > 0) problems[section] = found;
    await page.context().close();
  }
  return problems;
}

test('screen readers get a name and a role for everything', async () => {
  // The gallery is no page of its own.
  const rules = { region: { enabled: false }, 'heading-order': { enabled: false } };
  expect(await findProblems('Vacuum', { rules })).toEqual({});
});

test.concurrent.each([...builtInThemes.keys()])('everything can be read in %s', async (theme) => {
  const problems = await findProblems(theme, { runOnly: ['color-contrast'] });
  expect(problems).toEqual({});
});
