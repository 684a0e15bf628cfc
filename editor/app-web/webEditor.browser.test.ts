/** The life of a game in a plain browser, with the built site on a static server. */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { launchBrowser } from '@core/testing/launchBrowser';
import { openDesktopEditor } from '@editor/app-desktop/testing/openDesktopEditor';
import { waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { playExportedGame, serveBelowSubPath, unzipInto } from '@editor/export/testing/playExportedGame';
import { listen } from '@foundation/testing/openRefusingProxy';
import { withoutPreloading } from '@foundation/testing/withoutPreloading';
import type { Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';

/**
 * Takes the last match, which is the button of the topmost dialog when one with the same name lies
 * behind it.
 */
const click = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
const getRow = (page: Page, name: string) => page.locator(`[data-object-name="${name}"]`);

async function createGame(page: Page, startButton: string, name: string): Promise<void> {
  await page.click(startButton);
  await page.getByLabel('Project name').fill(name);
  await page.click('#create-project-button');
  await page.waitForSelector('#add-new-object-button');
  // The guide's callouts would cover the panels.
  await page.click('#kelvaro-guide-close');
}

async function chooseInSceneMenu(page: Page, name: string): Promise<void> {
  // Closes the section, so that the one below is in view.
  await page.click('#global-objects');
  // The menu belongs to the section of the scene's objects and opens with a right click.
  await page.click('#scene-objects', { button: 'right' });
  await page.getByRole('menuitem', { name }).click();
}

/**
 * Returns the path of a temporary file that Playwright deletes with the browser context, so it has
 * to be used before the browser is closed.
 */
async function download(page: Page, button: string): Promise<string> {
  // Listens before the click can start the download, as a quick one would be missed otherwise.
  const [file] = await Promise.all([page.waitForEvent('download'), click(page, button)]);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  return file.path();
}

/** Opens a preview, and keeps it small: it is rendered in software. */
async function openPreview(page: Page): Promise<Page> {
  await waitForShortcuts(page);
  // The preview opens as a page of the whole context, so it is awaited there and not as a pop-up
  // of the given page.
  const [game] = await Promise.all([page.context().waitForEvent('page'), page.keyboard.press('F4')]);
  await game.setViewportSize({ width: 160, height: 90 });
  // The optional calls let this wait while the runtime is still loading. It ends when the game has
  // a current scene.
  await game.waitForFunction('window.vnrt?.getDebuggerClient?.()?.game.getSceneStack().getCurrentScene()');
  return game;
}

/**
 * Gives an assertion on the address of the thumbnail, or on false while the picture hasn't loaded,
 * so a broken image doesn't match.
 */
const expectThumbnail = (page: Page, objectName: string) =>
  expect.poll(() =>
    getRow(page, objectName)
      .locator('img')
      .first()
      .evaluate(({ naturalWidth, src }: HTMLImageElement) => naturalWidth > 0 && src),
  );

/** The JSON of all projects that the browser has stored. */
const readStored = (page: Page, storeName: 'projects' | 'autosaves') =>
  page.evaluate(
    (name) =>
      new Promise<string[]>((resolve) => {
        const opening = indexedDB.open('game-engine-browser-projects');
        opening.onsuccess = () => {
          const reading = opening.result.transaction(name).objectStore(name).getAll();
          reading.onsuccess = () => resolve(reading.result.map(({ json }) => json));
          // Closing waits for the transaction that is already running, and leaves no connection
          // behind that would block a later upgrade of the database.
          opening.result.close();
        };
      }),
    storeName,
  );

// One long path through the editor, in which later steps rely on earlier ones: the pack of "Donor"
// fills "Mine", and the copy made of "Mine" is opened by a link and on the desktop at the end.
test('a game is made, kept, copied and exported in a browser', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'kelvaro-web-'));
  const site = await serveBelowSubPath('dist/www');
  // Serves one picture of the app and, below other paths, whatever has been unpacked into the
  // folder so far. It has an origin of its own, hence the header that allows other sites to read
  // it.
  const pictureServer = createServer(({ url }, response) => {
    const { pathname } = new URL(url!, 'http://host');
    // A path without a file, like "/typo.png", gives 404, which the check of the resource URL
    // needs further down.
    const file = pathname === '/logo.png' ? 'app/www/kelvaro.png' : join(folder, pathname);
    const isThere = existsSync(file);
    response.writeHead(isThere ? 200 : 404, { 'Access-Control-Allow-Origin': '*' });
    response.end(isThere ? readFileSync(file) : '');
  });
  const pictureHost = await listen(pictureServer);
  const browser = await launchBrowser();
  onTestFinished(async () => {
    await browser.close();
    for (const server of [site.server, pictureServer]) server.close();
    // Tries again while the system still holds a file after the browser has closed.
    rmSync(folder, { recursive: true, force: true, maxRetries: 10, retryDelay: 200 });
  });
  const context = await withoutPreloading(
    await browser.newContext({ viewport: { width: 1000, height: 640 }, reducedMotion: 'reduce' }),
  );
  const errors: string[] = [];
  // Gathers uncaught errors from the pages of this context, and the list has to be empty near the
  // end.
  context.on('weberror', (error) => errors.push(error.error().message));
  // Two tabs of one context share their storage, so each project is visible to both.
  const [page, otherTab] = [await context.newPage(), await context.newPage()];
  for (const tab of [page, otherTab]) await tab.goto(site.url);

  // Another tab has a game of its own, from which a pack is made. The site may have other templates later.
  await createGame(otherTab, '#start-template-cloud-hopper', 'Donor');
  const donor = JSON.parse((await readStored(otherTab, 'projects'))[0]!);
  // The pictures of the template must have become files of this page. Otherwise the game would
  // still depend on the site.
  expect(donor.resources.resources.filter(({ file }: { file: string }) => !file.startsWith('blob:'))).toEqual(
    [],
  );
  await chooseInSceneMenu(otherTab, 'Export as assets');
  const pack = await download(otherTab, 'Export as a pack');
  // Behind the home page, its scene isn't drawn.
  await otherTab.click('#tab-start-page-button');

  await createGame(page, '#start-blank-2d', 'Mine');
  // The file chooser opens in answer to the menu item, so both are awaited together.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    chooseInSceneMenu(page, 'Import assets'),
  ]);
  await chooser.setFiles(pack);
  await click(page, 'Next');
  await click(page, 'Import');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // Puts the first "Ground" into the scene; the previews count these instances.
  await getRow(page, 'Ground').dragTo(page.locator('#instances-editor-canvas'), { steps: 5 });
  // As when the user goes to another app of a phone. Here, all pages stay visible.
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true, configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
    // Removes the property that covered the getter of the prototype, so the page counts as visible
    // again.
    Reflect.deleteProperty(document, 'hidden');
  });
  // One autosave, containing the object just imported: "Mine" was written when the page was
  // reported as hidden.
  await expect.poll(() => readStored(page, 'autosaves')).toEqual([expect.stringContaining('Ground')]);

  await page.click('#add-new-object-button');
  await page.getByText('Tiled sprite', { exact: true }).click();
  await page.fill('#object-name', 'Logo');
  await click(page, 'Choose a file');
  await page.getByText('Use a public URL').click();
  // First an address that answers 404, to see the failed check, then the right one, which must be
  // accepted after it.
  await page.getByLabel('Resource URL').fill(`${pictureHost}/typo.png`);
  await page.getByText('Unable to verify URLs #1').waitFor();
  await page.getByLabel('Resource URL').fill(`${pictureHost}/logo.png`);
  await click(page, 'Choose');
  await click(page, 'Apply');

  // A preview that was started from a pop-out belongs to the main window, and outlives the pop-out.
  await page.getByRole('tab', { name: /Events/ }).click({ button: 'right' });
  const [popOut] = await Promise.all([page.waitForEvent('popup'), page.getByText(/^Pop out/).click()]);
  await popOut.getByRole('button', { name: /^Add a comment/ }).click();
  await popOut.locator('#comment-title').fill('Made in a browser');
  await popOut.keyboard.press('Escape');
  // Opened from the pop-out, which is closed next; the checks that follow use this same preview.
  const game = await openPreview(popOut);
  await popOut.close();

  const countGrounds =
    'vnrt.getDebuggerClient().game.getSceneStack().getCurrentScene().getObjects("Ground").length';
  // One instance so far. The second is added while the game runs, and must reach this window
  // without a new one.
  expect(await game.evaluate(countGrounds)).toBe(1);
  await getRow(page, 'Ground').dragTo(page.locator('#instances-editor-canvas'), { steps: 5 });
  await page.click('#toolbar-preview-button');
  // Waits on the page that is already open, so the change has to arrive there.
  await game.waitForFunction(`${countGrounds} === 2`);
  const gameUrl = game.url();
  await game.close();

  const otherGame = await openPreview(otherTab);
  await expect.poll(() => otherGame.title()).toBe('Preview of Donor');
  // The address of a preview leads to its own game, even in the window that showed another one.
  await otherGame.goto(gameUrl);
  expect(await otherGame.title()).toBe('Mine');
  await otherGame.close();
  // Closed before "Mine" is saved, so that a single tab is left for the steps that reload and
  // delete.
  await otherTab.close();

  await waitForShortcuts(page);
  await page.keyboard.press('Control+s');
  await page.getByText('Project properly saved').waitFor();
  await page.reload();
  // "Donor" and "Mine" are both listed after the reload.
  await expect.poll(() => page.getByText('Saved in this browser').count()).toBe(2);
  await page.getByRole('button', { name: 'Open', exact: true }).first().click();
  // Imported files come back from the browser's storage with new blob URLs, while the public
  // picture in the next line keeps its address.
  await expectThumbnail(page, 'Ground').toMatch(/^blob:/);
  await expectThumbnail(page, 'Logo').toContain(pictureHost);

  await waitForShortcuts(page);
  await page.keyboard.press('Control+Shift+s');
  await click(page, 'Download a copy');
  unzipInto(await download(page, 'Download the compressed game and resources'), join(folder, 'copy'));
  const copy = readFileSync(join(folder, 'copy', 'game.json'), 'utf8');
  expect(copy).toContain('Made in a browser');
  const files: string[] = JSON.parse(copy).resources.resources.map(({ file }: { file: string }) => file);
  // Lists the resources whose file isn't in the archive. Only the public picture may be missing,
  // as it keeps its URL in a copy.
  expect(files.filter((file) => !existsSync(join(folder, 'copy', file)))).toEqual([
    `${pictureHost}/logo.png`,
  ]);

  // Opened by a link, the copy has the files beside it.
  const linked = await browser.newPage();
  // A page of the browser itself gets a new context, without the projects stored by the others, so
  // the files can only come from the link.
  await linked.goto(`${site.url}?project=${pictureHost}/copy/game.json`);
  await expectThumbnail(linked, 'Ground').toContain(`${pictureHost}/copy/assets/`);
  await linked.close();

  await click(page, 'Share');
  for (const id of ['publish-browser', 'publish-external-websites', 'launch-export-browser-html5-button'])
    await page.click(`#${id}`);
  unzipInto(await download(page, 'Download the exported game'), join(folder, 'export'));
  // Unlike the copy, an exported game takes the public picture along.
  expect(existsSync(join(folder, 'export', 'assets', 'logo.png'))).toBe(true);

  // The site is gone, and the editor still starts and previews.
  await expect
    .poll(() =>
      page.evaluate(async () => {
        const { version } = await (await fetch('VNRT/index.json')).json();
        // The runtime has to be in the cache before the server goes away, or the reload below
        // would have nothing to preview with.
        return !!(await caches.match(`VNRT/${version}/Runtime/vnrt.js`));
      }),
    )
    .toBe(true);
  // It keeps its port: the server of another test would answer there.
  site.server.on('connection', (socket) => socket.destroy());
  // Ends connections that were kept open; the listener above destroys new ones at once.
  site.server.closeAllConnections();
  await page.reload();
  // The last entry is "Donor", as the text of the confirmation in the next step shows.
  await page.getByRole('button', { name: 'Delete' }).last().click();
  await page.getByText('"Donor" will be deleted from this browser.').waitFor();
  await click(page, 'Delete');
  await expect.poll(() => page.getByText('Saved in this browser').count()).toBe(1);
  await click(page, 'Open');
  await expectThumbnail(page, 'Ground').toMatch(/^blob:/);
  // Both instances of "Ground" come back from the saved project, and the preview runs without the
  // site.
  expect(await (await openPreview(page)).evaluate(countGrounds)).toBe(2);
  expect(errors).toEqual([]);
  // The exported game and the desktop editor that follow no longer need this browser.
  await browser.close();

  await playExportedGame(join(folder, 'export'));
  // The desktop app opens the unpacked copy, whose pictures must load from the paths written into
  // "game.json".
  const desktop = await openDesktopEditor(join(folder, 'home'), join(folder, 'copy', 'game.json'));
  try {
    await expectThumbnail(desktop.page, 'Ground').toContain('assets/image/');
  } finally {
    // Closed even when the check fails, because the cleanup of the test doesn't know about this
    // window.
    await desktop.close();
  }
});
