import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { appendFileSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { patience, wastefulFeatures } from '@core/testing/launchBrowser';
import type { LocalServers } from '@foundation/testing/openEditorPage';
import { withoutPreloading } from '@foundation/testing/withoutPreloading';
import { type Browser, type ConnectOverCDPTransport, chromium, type Page } from 'playwright-core';
import { WebSocket } from 'ws';

/** Polls until there is a result. Unlike `expect.poll`, it also works in benchmarks. */
export async function waitFor<Answer>(
  find: () => Promise<Answer | undefined> | Answer | undefined,
): Promise<Answer> {
  const end = Date.now() + patience;
  let cause: unknown;
  for (;;) {
    const answer = await Promise.resolve(find()).catch((error) => {
      cause = error;
      return undefined;
    });
    if (answer !== undefined) return answer;
    if (Date.now() > end) throw new Error('It took too long.', { cause });
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
}

/** Whether a process is left that was started with the folder on its command line. */
const isRunning = (folder: string): boolean =>
  execFileSync('ps', ['-eo', 'args='], { encoding: 'utf8' })
    .split('\n')
    .some((line) => line.includes(folder) && !line.includes('defunct'));

/** The app shows no window, and keeps all its data in `folder`. */
export const getTestEnvironment = (folder: string): Record<string, string> => ({
  KELVARO_BROWSER: '/usr/bin/chromium',
  ...process.env,
  KELVARO_HEADLESS: '1',
  KELVARO_USER_DATA: join(folder, 'data'),
  KELVARO_SERVICES_URL: '',
  KELVARO_PLATFORM_URL: '',
  HOME: folder,
  XDG_CONFIG_HOME: join(folder, 'config'),
  XDG_DATA_HOME: join(folder, 'share'),
});

export interface DesktopEditor {
  program: ChildProcess;
  page: Page;
  /** All windows: editors, previews, dialogs. */
  getPages(): Page[];
  /** Waits for another window, by a part of its URL or its title. */
  waitForPage(isMeant: (page: Page) => boolean | Promise<boolean>): Promise<Page>;
  /** The log of the main process. */
  readLog(): string;
  close(): Promise<void>;
}

/** A browser that tests can drive. */
const makeBrowserScript = (browser: string): string => `#!/bin/sh
for argument; do
  shift
  case "$argument" in
    --disable-features=*) argument="${['$argument', ...wastefulFeatures].join()}";;
  esac
  set -- "$@" "$argument"
done
exec "${browser}" --remote-debugging-port=0 "$@"
`;

/** Written by the browser once it has chosen a port. One that is reserved here could be taken before it starts. */
const getPortFile = (folder: string, partition: string): string =>
  join(folder, 'data', 'partitions', partition, 'DevToolsActivePort');

/** Connects without compression, which Playwright would ask for: it takes more time than the browser's messages. */
async function connect(url: string): Promise<Browser> {
  // Playwright expects each message in a task of its own.
  const socket = new WebSocket(url, { perMessageDeflate: false, allowSynchronousEvents: false });
  await once(socket, 'open');
  const transport: ConnectOverCDPTransport = {
    send: (message) => socket.send(JSON.stringify(message)),
    close: () => socket.close(),
  };
  socket.on('message', (data) => transport.onmessage?.(JSON.parse(String(data))));
  socket.on('close', () => transport.onclose?.());
  // It closes then.
  socket.on('error', () => {});
  return chromium.connectOverCDP(transport);
}

/** Waits for the browser of a storage partition, by default of the first window. */
export const connectToBrowser = (folder: string, partition = 'default'): Promise<Browser> =>
  waitFor(async () => {
    const [port, path] = readFileSync(getPortFile(folder, partition), 'utf8').split('\n');
    return connect(`ws://127.0.0.1:${port}${path}`);
  });

/**
 * Waits until the browser's storage process has got what pages have stored. The browser ends without waiting for it, and
 * only an answer shows that it isn't late. Nobody has data of this origin.
 */
async function endStoring(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const nobody = { origin: 'http://nobody.localhost', storageTypes: 'local_storage' };
  await session.send('Storage.clearDataForOrigin', nobody);
}

/** The id that a project file holds, if it can be read. */
function readProjectUuid(file: string): string | undefined {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).properties.projectUuid;
  } catch {
    return undefined;
  }
}

/**
 * Enters projects in the list of `trustedFolders.ts`, before the app reads it: a 3D scene asks as soon as it is open, and
 * its question would cover everything.
 */
export function trustProjects(userData: string, files: string[]): void {
  const lines = files.map((file) => {
    const { ino, birthtimeNs } = statSync(dirname(file), { bigint: true });
    return `${JSON.stringify([`${ino}-${birthtimeNs}`, basename(file), readProjectUuid(file) ?? ''])}\n`;
  });
  mkdirSync(userData, { recursive: true });
  appendFileSync(join(userData, 'trusted-folders.txt'), lines.join(''));
}

/**
 * Starts the built app with windows that a test can drive. All its data, including the documents folder, is in
 * `folder`. To run it with online services, pass the folder in an object with their URLs. Unless the object says that
 * the projects are from elsewhere, they are trusted.
 */
export async function openDesktopEditor(
  place: string | ({ folder: string; isFromElsewhere?: boolean } & LocalServers),
  ...args: string[]
): Promise<DesktopEditor> {
  const {
    folder,
    servicesUrl = '',
    platformUrl = '',
    isFromElsewhere = false,
  } = typeof place === 'string' ? { folder: place } : place;
  mkdirSync(folder, { recursive: true });
  const browser = join(folder, 'browser.sh');
  const realBrowser = process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium';
  writeFileSync(browser, makeBrowserScript(realBrowser), { mode: 0o755 });
  // That of the last start.
  rmSync(getPortFile(folder, 'default'), { force: true });
  if (!isFromElsewhere)
    trustProjects(
      join(folder, 'data'),
      args.filter((argument) => argument.endsWith('.json')),
    );
  const program = spawn(process.execPath, ['dist/app/main.js', ...args], {
    stdio: 'ignore',
    env: {
      ...getTestEnvironment(folder),
      KELVARO_BROWSER: browser,
      KELVARO_SERVICES_URL: servicesUrl,
      KELVARO_PLATFORM_URL: platformUrl,
    },
  });
  const connection = await connectToBrowser(folder);
  for (const context of connection.contexts()) {
    context.setDefaultTimeout(patience);
    await withoutPreloading(context);
  }
  const getPages = (): Page[] => connection.contexts().flatMap((context) => context.pages());
  const waitForPage = (isMeant: (page: Page) => boolean | Promise<boolean>): Promise<Page> =>
    waitFor(async () => {
      for (const page of getPages()) if (await isMeant(page)) return page;
      return undefined;
    });
  const page = await withoutPreloading(await waitForPage((each) => each.url().endsWith('/index.html')));
  // Endless animations keep a browser that renders in software busy.
  await page.emulateMedia({ reducedMotion: 'reduce' });
  return {
    program,
    page,
    getPages,
    waitForPage,
    readLog: () => readFileSync(join(folder, 'data', 'logs', 'main.log'), 'utf8'),
    async close() {
      // The program may have been killed.
      await endStoring(page).catch(() => {});
      await connection.close();
      program.kill();
      // To look for processes is expensive.
      await waitFor(() => program.exitCode !== null || program.signalCode !== null || undefined);
      // Its browser may still be flushing its storage.
      await waitFor(() => (isRunning(folder) ? undefined : true));
    },
  };
}
