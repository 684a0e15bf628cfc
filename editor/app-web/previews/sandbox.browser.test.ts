/** Games are outside input: whatever plays one in the web variant must not reach the editor or its storage. */
import { launchBrowser } from '@core/testing/launchBrowser';
import { runPaletteCommand, waitForShortcuts } from '@editor/app-desktop/testing/visitEditors';
import { serveBelowSubPath } from '@editor/export/testing/playExportedGame';
import { TestWallet } from '@editor/platform/testing/TestWallet';
import { withoutPreloading } from '@foundation/testing/withoutPreloading';
import type { Frame, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import { startPlatform } from '../../../services/platform/startPlatform';
import { startServices } from '../../../services/startServices';

/**
 * The 'embedded-game' mode makes the editor start the game in a frame by itself, which the first
 * test waits for. The gameplay test loops without end, so its frame is still there when it is
 * examined.
 */
const project = {
  vnVersion: { major: 5, minor: 6, build: 0, revision: 0 },
  firstLayout: 'Level',
  properties: { name: 'Game of a stranger', projectUuid: 'stranger', version: '1.0.0' },
  layouts: [
    {
      name: 'Level',
      layers: [{ name: '', visibility: true }],
      editorSettings: { gameEditorMode: 'embedded-game' },
      objects: [{ name: 'Score', type: 'TextObject::Text' }],
      instances: [{ name: 'Score', x: 10, y: 10 }],
    },
  ],
  tests: [{ name: 'Waits', source: 'while (true) await harness.playFrames();' }],
};

/** Its scene is shown in 2D, so that the editor starts no game by itself. */
const flatProject = {
  ...project,
  layouts: project.layouts.map((scene) => ({ ...scene, editorSettings: {} })),
};

/** Runs like the game's own code, and returns what it has got hold of. */
async function attack(game: Page | Frame): Promise<string[]> {
  // This function runs inside the game's page, so it can't use variables of the test. Only the
  // list of names comes back.
  return game.evaluate(async () => {
    const reached: string[] = [];
    // Only a truthy result counts as reached. An exception, a null item or a length of 0 all leave
    // the list empty, which is what the tests expect.
    const attempt = async (name: string, reach: () => unknown) => {
      try {
        if (await reach()) reached.push(name);
      } catch {
        // Refused.
      }
    };
    // A preview in a popup has an opener, while one in a frame has only a parent.
    const editor: Window = window.opener ?? window.parent;
    await attempt('the page of the editor', () => editor.document.body);
    // The first test stores this item from the editor's page, so finding it would mean that both
    // share one storage.
    await attempt('the storage of the editor', () => localStorage.getItem('secret'));
    await attempt('the projects', async () => (await indexedDB.databases()).length);
    await attempt('the cached files', async () => (await caches.keys()).length);
    await attempt('the service worker', () => navigator.serviceWorker.getRegistration());
    // Returns true whenever the assignment doesn't throw. The first test also checks at its end
    // that the editor's tab still shows its link.
    await attempt('the tab of the editor', () => {
      editor.location.href = 'about:blank#taken';
      return true;
    });
    await attempt('a page with the origin of the editor', async () => {
      const frame = document.createElement('iframe');
      frame.src = new URL('../../../icon.svg', location.href).href;
      // Until the file has loaded, the frame holds a blank document, which would say nothing about
      // access to the file.
      await new Promise((resolve) => {
        frame.onload = resolve;
        document.body.append(frame);
      });
      // This is null for a document of another origin, so the attempt then counts as refused
      // without an exception.
      return frame.contentDocument;
    });
    return reached;
  });
}

/**
 * Encoded twice: once for the data URL, and once more so that this URL survives as a single query
 * parameter. A space in the JSON becomes %20 and then %2520, and reading the parameter gives back
 * %20.
 */
const makeLink = (siteUrl: string, content: object) =>
  `${siteUrl}?project=${encodeURIComponent(`data:,${encodeURIComponent(JSON.stringify(content))}`)}`;

/**
 * Evaluated in the game's page again and again. The optional steps give undefined while the
 * runtime or its debugger client is missing, so waiting goes on until a scene is current.
 */
const isPlaying = 'window.vnrt?.getDebuggerClient?.()?.game.getSceneStack().getCurrentScene()';

test('a project from a link reaches nothing of the editor, wherever its code runs', async () => {
  // Two servers with the same files: the first one is the editor, the second one plays an
  // unrelated website.
  const [site, website] = [await serveBelowSubPath('dist/www'), await serveBelowSubPath('dist/www')];
  const browser = await launchBrowser();
  onTestFinished(async () => {
    await browser.close();
    for (const { server } of [site, website]) server.close();
  });
  const context = await withoutPreloading(
    await browser.newContext({ viewport: { width: 1000, height: 640 }, reducedMotion: 'reduce' }),
  );
  const page = await context.newPage();
  await page.goto(site.url);
  await page.evaluate(() => localStorage.setItem('secret', 'of the user'));
  const link = makeLink(site.url, project);
  await page.goto(link);

  // The frame appears some time after the action that starts it, so its URL is polled for. It is
  // looked up anew after each wait instead of being kept.
  const findFrame = async (folder: string): Promise<Frame> => {
    const find = () => page.frames().find((frame) => frame.url().includes(folder));
    await expect.poll(find).toBeTruthy();
    await find()!.waitForFunction(isPlaying);
    return find()!;
  };
  expect(await attack(await findFrame('in-game-editor-preview'))).toEqual([]);

  const openPreview = async (): Promise<Page> => {
    // Waiting for the new page starts before the click, or the popup could open unnoticed.
    const [game] = await Promise.all([
      context.waitForEvent('page'),
      page.click('#toolbar-preview-button:enabled'),
    ]);
    await game.waitForFunction(isPlaying);
    return game;
  };
  const game = await openPreview();
  expect(await attack(game)).toEqual([]);

  // What it saves stays, in a storage of its own.
  await game.evaluate(`vnrt.evtTools.storage.writeNumber('Progress', 'Level', 7)`);
  // The reload and the second preview window both have to find the value, so it can't live in the
  // page alone.
  await game.reload();
  await game.waitForFunction(isPlaying);
  await game.close();
  const later = await openPreview();
  expect(await later.evaluate('Object.entries(localStorage)')).toEqual([
    ['vnrt-storage-stranger-Progress', '{"Level":7}'],
  ]);

  // A website that a game leads to knows nothing of the editor.
  await later.evaluate(`void setTimeout(() => (location.href = '${website.url}icon.svg'))`);
  // The navigation starts in a timeout, so that the evaluation has returned before its page goes
  // away.
  await later.waitForURL(`${website.url}icon.svg`);
  expect(await later.evaluate('opener')).toBeNull();
  await later.close();

  await waitForShortcuts(page);
  await runPaletteCommand('Run gameplay test...', 'Waits')(page);
  expect(await attack(await findFrame('gameplay-test-preview'))).toEqual([]);

  // Would differ if one of the games had moved the editor's tab.
  expect(page.url()).toBe(link);
  expect(await page.evaluate(() => localStorage.getItem('secret'))).toBe('of the user');

  // Another project that claims the same id gets none of it.
  await page.goto(makeLink(site.url, { ...flatProject, firstLayout: '' }));
  // The projectUuid is still 'stranger' and goes into the storage key seen above, so saves must
  // not be found by that id alone.
  expect(await (await openPreview()).evaluate('Object.entries(localStorage)')).toEqual([]);
});

test('a project from elsewhere finds no wallet, and the user is told what not to sign', async () => {
  const platform = await startPlatform();
  const { url, server } = await serveBelowSubPath('dist/www');
  const browser = await launchBrowser();
  onTestFinished(async () => {
    await browser.close();
    server.close();
    await platform.close();
  });
  const context = await withoutPreloading(
    await browser.newContext({ viewport: { width: 1000, height: 640 } }),
  );
  // Its script runs first in each page, as that of an extension does.
  await new TestWallet().addTo(context);
  // Init scripts run in the game's window as well as in the editor's, so both wallet and phantom
  // object are offered to the game unless its page keeps them out.
  await context.addInitScript((platformUrl) => {
    globalThis.kelvaroServers = { platformUrl };
    Object.assign(window, { phantom: { solana: { connect() {} } } });
  }, platform.url);
  const page = await context.newPage();
  await page.goto(makeLink(url, flatProject));
  await page.click('#toolbar-preview-button:enabled');
  // The first click only brings up this warning. The game's window opens after the button that
  // accepts it.
  await page.getByText('the wallet cannot tell the game from this editor').waitFor();
  const [game] = await Promise.all([
    context.waitForEvent('page'),
    page.getByRole('button', { name: 'I trust this project' }).click(),
  ]);
  await game.waitForFunction(isPlaying);
  const found = await game.evaluate(() => {
    const wallets: object[] = [];
    const detail = { register: (...registered: object[]) => wallets.push(...registered) };
    // Listeners run before dispatchEvent returns, so a wallet that answers has registered by the
    // next line.
    window.dispatchEvent(new CustomEvent('wallet-standard:app-ready', { detail }));
    // One that is slower than the page offers itself.
    window.addEventListener('wallet-standard:register-wallet', () => wallets.push({}));
    // Plays a wallet that announces itself late. The listener above would add an entry, so the
    // empty list shows that the event never got to it.
    window.dispatchEvent(new CustomEvent('wallet-standard:register-wallet'));
    return { wallets, injected: Reflect.get(window, 'phantom') };
  });
  expect(found).toEqual({ wallets: [], injected: undefined });
});

test('a browser without service workers plays previews from a host, with no more rights', async () => {
  const services = await startServices();
  const { url, server } = await serveBelowSubPath('dist/www');
  const browser = await launchBrowser();
  onTestFinished(async () => {
    await browser.close();
    server.close();
    await services.close();
  });
  const context = await withoutPreloading(
    await browser.newContext({ viewport: { width: 1000, height: 640 } }),
  );
  // Without this property on the prototype, no page of the context has navigator.serviceWorker,
  // and the service URL gives the editor a host for its pages.
  await context.addInitScript((servicesUrl) => {
    globalThis.kelvaroServers = { servicesUrl };
    Reflect.deleteProperty(Navigator.prototype, 'serviceWorker');
  }, services.url);
  const page = await context.newPage();
  await page.goto(makeLink(url, flatProject));
  const [game] = await Promise.all([
    context.waitForEvent('page'),
    page.click('#toolbar-preview-button:enabled'),
  ]);
  await game.waitForFunction(isPlaying);
  // Proves that the page came from the host, so that the attempts below examine this way of
  // playing and not the usual one.
  expect(game.url()).toContain(services.url);
  expect(await attack(game)).toEqual([]);
});
