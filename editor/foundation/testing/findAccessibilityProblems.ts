import { readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import type { AxeResults, RunOptions } from 'axe-core';
import type { Page } from 'playwright-core';

const checker = createRequire(import.meta.url).resolve('axe-core/axe.min.js');

declare global {
  interface Window {
    axe: { run: (context: string, options: RunOptions) => Promise<AxeResults> };
  }
}

export const accessibilityRules = {
  // Neither the gallery nor the editor is a document to read through.
  region: { enabled: false },
  'landmark-one-main': { enabled: false },
  'page-has-heading-one': { enabled: false },
  'heading-order': { enabled: false },
  // The browser makes scroll containers focusable.
  'scrollable-region-focusable': { enabled: false },
};

/** Lists accessibility problems: contrast, keyboard use and screen readers. */
export async function findAccessibilityProblems(
  page: Page,
  selector: string,
  options: RunOptions = {},
): Promise<string[]> {
  // It is large, and stays until the page is left.
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(await readFile(checker, 'utf8'));
  // Otherwise, half of the time would go into describing what passed.
  const runOptions: RunOptions = { resultTypes: ['violations'], ...options };
  const { violations } = await page.evaluate(([selector, options]) => window.axe.run(selector, options), [
    selector,
    runOptions,
  ] as const);
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html} ${failureSummary}`),
  );
}
