/** Opening and closing a project 20 times leaves the graphics card and the page's memory where they were. */
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { measureHeap } from '@editor/app-desktop/testing/measureHeap';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import type { CDPSession, Page } from 'playwright-core';
import { afterAll, bench, describe } from 'vitest';

const rounds = 20;
const measuredRounds = [2, 10, rounds];

/** Counts what the page creates on the graphics card, less what it deletes. */
const countAllocations = `
  window.allocations = { Texture: 0, Buffer: 0, Program: 0, VertexArray: 0 };
  const { prototype } = WebGL2RenderingContext;
  for (const kind of Object.keys(allocations)) {
    const alive = new Set();
    const [create, remove] = [prototype['create' + kind], prototype['delete' + kind]];
    prototype['create' + kind] = function () {
      const object = create.call(this);
      allocations[kind] = alive.add(object).size;
      return object;
    };
    prototype['delete' + kind] = function (object) {
      alive.delete(object);
      allocations[kind] = alive.size;
      remove.call(this, object);
    };
  }`;

/** Until the files are loaded and drawn: nothing is allocated for a while. */
async function waitUntilDrawn(page: Page): Promise<void> {
  // Not `waitForSelector`: its handle would keep the editor in memory.
  await page.locator('#instances-editor-canvas canvas').first().waitFor();
  const read = () => page.evaluate<string>('JSON.stringify(allocations)');
  let before: string;
  do {
    before = await read();
    await page.waitForTimeout(700);
  } while ((await read()) !== before);
}

const figures: Record<string, object> = {};
const failures: unknown[] = [];

async function reopen(slug: string): Promise<void> {
  const home = mkdtempSync(join(tmpdir(), 'kelvaro-reopen-'));
  cpSync(join('app/www/templates', slug), join(home, 'game'), { recursive: true });
  const file = join(home, 'game', `${slug}.json`);
  // The 3D editor draws in a page of its own.
  writeFileSync(file, readFileSync(file, 'utf8').replace('embedded-game', 'instances-editor'));
  const editor = await openDesktopEditor(home, file);
  const { page } = editor;
  const record = async (name: string, session: CDPSession) => {
    figures[`${slug}, ${name}`] = {
      ...(await page.evaluate<object>('allocations')),
      ...(await measureHeap(session)),
    };
  };
  try {
    const session = await page.context().newCDPSession(page);
    await page.evaluate(countAllocations);
    for (let round = 1; round <= rounds; round++) {
      await waitUntilDrawn(page);
      if (round === rounds) await record(`${round}, open`, session);

      await page.keyboard.press('ControlOrMeta+K');
      await page.getByRole('dialog').getByRole('combobox').fill('Close project');
      await page.keyboard.press('Enter');
      const openButton = page.getByRole('button', { name: 'Open', exact: true }).last();
      await openButton.hover();
      if (measuredRounds.includes(round)) await record(`${round}, closed`, session);
      if (round < rounds) await openButton.click();
    }
  } finally {
    await editor.close();
    rmSync(home, { recursive: true, force: true, maxRetries: 10 });
  }
}

afterAll(() => {
  console.table(figures);
  if (failures.length > 0) throw failures[0];
});

describe(`A project is opened and closed ${rounds} times`, () => {
  for (const slug of ['cloud-hopper', 'rooftop-robots']) {
    // The runner calls a benchmark several times, and hangs if it throws.
    let run: Promise<void> | undefined;
    const runOnce = () => (run ??= reopen(slug).catch((error) => void failures.push(error)));
    bench(slug, runOnce, { iterations: 1, time: 0, warmupIterations: 0, warmupTime: 0 });
  }
});
