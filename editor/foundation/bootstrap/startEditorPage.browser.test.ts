/*
 * Opens the web page in a browser and checks its start: which hosts it contacts, which files it
 * fetches, which marks it records, and what it shows when something is damaged or missing. Each
 * test opens a page of its own, but they share one site and its list `outsideHosts`, where entries
 * stay from one test to the next. Where a file is to be lost, the route is set before the page
 * goes to the site, so that the first load meets it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startServices } from '../../../services/startServices';
import { serviceDomains } from '../services/serviceDomains';
import { type EditorSite, openEditorPage, openEditorSite } from '../testing/openEditorPage';

let site: EditorSite;
beforeAll(async () => {
  site = await openEditorSite();
});
afterAll(() => site.close());

test('the page starts, and contacts no outside host, even when idle', async () => {
  const page = await site.context.newPage();
  // Has to be in place before the page loads, or the page's timers would run on real time, out of
  // reach of `runFor`.
  await page.clock.install();
  await page.goto(site.url);
  await page.waitForSelector('#root > *');
  // Timers of the next two hours: catalogues that are fetched late, checks for updates.
  await page.clock.runFor('02:00:00');
  // The faked clock doesn't speed up the network: requests that the timers set off need real time
  // before the list is read.
  await page.waitForLoadState('networkidle');
  expect(site.outsideHosts).toEqual([]);

  // The same check sees what does leave, and that the filter holds back what belongs to the services.
  const send = (url: string) => page.evaluate((target) => fetch(target).catch(() => {}), url);
  await send(`https://api.${serviceDomains.main}/user`);
  expect(site.outsideHosts).toEqual([]);
  await send('https://elsewhere.example/');
  expect(site.outsideHosts).toEqual(['elsewhere.example:443']);
  await page.close();
});

test('with online services, it contacts these alone', async () => {
  const services = await startServices();
  // The first test has left 'elsewhere.example:443' in the shared list.
  site.outsideHosts.length = 0;
  const page = await openEditorPage(site, { servicesUrl: services.url });
  // The page is already open, so it is reloaded for its timers to start on the faked clock.
  await page.clock.install();
  await page.reload();
  await page.waitForSelector('#root > *');
  await page.clock.runFor('02:00:00');
  await expect.poll(() => services.calls).toContainEqual({ endpoint: 'user GET /achievement', userId: null });
  expect(site.outsideHosts).toEqual([]);
  await page.close();
  await services.close();
});

test('it fetches each file once, and records startup marks', async () => {
  const page = await site.context.newPage();
  const files: string[] = [];
  // The logo is also the tab's icon, which the browser requests apart from the page.
  page.on('request', (request) => !request.url().endsWith('/icon.svg') && files.push(request.url()));
  await page.goto(site.url);
  await page.waitForSelector('#root > *');
  expect(files.filter((url) => url.includes('libVN'))).toHaveLength(2);
  expect(new Set(files).size).toBe(files.length);

  const marks = await page.evaluate(() => globalThis.VN_STARTUP_TIMES ?? []);
  expect(marks.map(([label]) => label).slice(0, 5)).toEqual([
    'indexHtmlFirstScriptStarted',
    'rootRenderCall',
    'bootstrapperComponentDidMount',
    'libVNLoadedTime',
    'libVNInitializationDone',
  ]);
  // Compared with a sorted copy: the marks must have been recorded in the order of their times.
  const times = marks.map(([, time]) => time);
  expect(times).toEqual([...times].sort((a, b) => a - b));
  await page.close();
});

test('a damaged record of preferences does not keep it from starting', async () => {
  const page = await openEditorPage(site);
  // The text breaks off inside a string, so it can't be parsed as JSON. The reload then starts
  // with it in storage.
  await page.evaluate(() => localStorage.setItem('vn-preferences', '{"themeName": "Nor'));
  await page.reload();
  await page.waitForSelector('#root > *');
  await page.evaluate(() => localStorage.clear());
  await page.close();
});

// The cases fail at different steps of `loadCoreLibrary`: loading the script, finding the global
// that it defines, and calling it.
test.each([
  ['is missing', null],
  ['defines nothing', ''],
  ['fails to start', 'initializeVarnothJs = async () => { throw new Error("out of memory"); };'],
])('when the core library %s, the page says so and can try again', async (_, script) => {
  const page = await site.context.newPage();
  const boxes: string[] = [];
  // An open dialog blocks the page until it is answered, so it is accepted once its text is noted.
  page.on('dialog', async (dialog) => {
    boxes.push(dialog.message());
    await dialog.accept();
  });
  const loader = '**/libVN.js*';
  await page.route(loader, (route) =>
    script === null ? route.abort() : route.fulfill({ body: script, contentType: 'text/javascript' }),
  );
  await page.goto(site.url);
  const message =
    'Unable to load Kelvaro. Please check your internet connectivity, close the tab and reopen it.';
  await page.getByText(message).waitFor();
  await expect.poll(() => boxes).toEqual([expect.stringContaining(message)]);

  // The button reloads the page, so the route must be gone before the click for the real file to
  // arrive.
  await page.unroute(loader);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.waitForFunction('globalThis.vn');
  await page.close();
});

test('a page whose first script is lost says so and can try again', async () => {
  const page = await site.context.newPage();
  const script = '**/assets/index-*.js';
  await page.route(script, (route) => route.abort());
  await page.goto(site.url);
  // The message can't depend on the script that was lost.
  await page.getByText('Unable to load Kelvaro.').waitFor();
  await page.unroute(script);
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.waitForFunction('globalThis.vn');
  await page.close();
});

test('a spurious browser error is not reported', async () => {
  const page = await openEditorPage(site);
  const notices: string[] = [];
  page.on('console', (message) => notices.push(message.text()));
  const reported = await page.evaluate(() => {
    const messages: string[] = [];
    addEventListener('error', ({ message }) => messages.push(message));
    const benign = 'ResizeObserver loop completed with undelivered notifications.';
    // Of these four events, only 'real' reaches the listener, and the three benign ones leave a
    // single notice in the console.
    for (const message of [benign, benign, 'real', benign])
      dispatchEvent(new ErrorEvent('error', { message }));
    return messages;
  });
  expect(reported).toEqual(['real']);
  expect(notices.filter((text) => text.startsWith('Silenced benign "ResizeObserver loop'))).toHaveLength(1);
  await page.close();
});
