/** Runs the built app as separate processes, and checks what is left when they exit, however that happens. */
import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';

/**
 * Holds the user data of the app under test, and is also the mark by which its processes are
 * found, so each test needs its own.
 */
let folder: string;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelvaro-process-'));
});
afterEach(async () => {
  // Checks after each test that nothing is left running. It must come before the deletion, since a
  // living browser may still write into the folder.
  await expect.poll(listProcesses).toEqual([]);
  rmSync(folder, { recursive: true, force: true });
});

/** The processes of this test's app: every process of its browsers has the folder on its command line. */
const listProcesses = (): number[] =>
  execFileSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8' })
    .split('\n')
    .filter((line) => line.includes(folder) && !line.includes('defunct'))
    .map((line) => Number.parseInt(line, 10));

const readLog = (): string => {
  try {
    return readFileSync(join(folder, 'logs', 'main.log'), 'utf8');
  } catch {
    // Before the app first writes its log there is no file, which counts as an empty log.
    return '';
  }
};

const getSurroundings = (browser: string): NodeJS.ProcessEnv => ({
  ...process.env,
  KELVARO_BROWSER: browser,
  KELVARO_HEADLESS: '1',
  KELVARO_USER_DATA: folder,
  XDG_CONFIG_HOME: folder,
  XDG_DATA_HOME: folder,
});
const installedBrowser = process.env['KELVARO_BROWSER'] ?? '/usr/bin/chromium';

const begin = (browser: string, ...args: string[]): ChildProcess =>
  spawn(process.execPath, ['dist/app/main.js', ...args], {
    stdio: ['pipe', 'pipe', 'pipe'],
    env: getSurroundings(browser),
  });

/**
 * One more than the number of loads, as `split` returns the pieces around the matches: an empty
 * log gives 1, one load gives 2.
 */
const countLoadedWindows = (): number => readLog().split('renderer process PID').length;

/** Starts the app, and waits until its window has loaded. */
async function start(...args: string[]): Promise<ChildProcess> {
  // The log outlives a run, so a second start in the same test has to exceed the count that the
  // first one left, such as 3 after 2.
  const loadedBefore = countLoadedWindows();
  const program = begin(installedBrowser, ...args);
  await expect.poll(countLoadedWindows).toBeGreaterThan(loadedBefore);
  return program;
}

const findBrowser = (): number => {
  // Chromium's child processes carry `--type=`, so the line without it is the browser's main
  // process.
  const line = execFileSync('ps', ['-eo', 'pid=,args='], { encoding: 'utf8' })
    .split('\n')
    .find(
      (one) => one.includes(folder) && one.includes('--remote-debugging-pipe') && !one.includes('--type='),
    );
  // Without a match this is NaN, which `process.kill` refuses with an error.
  return Number.parseInt(line ?? '', 10);
};

test('killing the main process leaves nothing running, and the next start works', async () => {
  const program = await start();
  expect(listProcesses().length).toBeGreaterThan(0);
  // SIGKILL can't be handled, so the app gets no chance to end its browser itself.
  program.kill('SIGKILL');
  await expect.poll(listProcesses).toEqual([]);

  (await start()).kill();
});

test('a browser that dies is reported, fails a command, and ends with everything it started', async () => {
  const program = await start('app/www/templates/blank-2d/blank-2d.json', '--mcp');
  // Listening starts before the kill, or the exit could pass unnoticed.
  const ended = once(program, 'exit');
  process.kill(findBrowser(), 'SIGKILL');
  expect((await ended)[0]).toBe(1);
  expect(readLog()).toContain('The browser has ended unexpectedly: SIGKILL');
  await expect.poll(listProcesses).toEqual([]);
  (await start()).kill();
});

test('an exception in a listener is logged, and ends nothing', async () => {
  // Loaded ahead of the app by `--import`, this adds a listener that throws whenever the test
  // sends SIGUSR2.
  const fault = "process.on('SIGUSR2', () => { throw new Error('A faulty listener'); })";
  const program = spawn(process.execPath, ['--import', `data:text/javascript,${fault}`, 'dist/app/main.js'], {
    stdio: 'ignore',
    env: getSurroundings(installedBrowser),
  });
  await expect.poll(countLoadedWindows).toBeGreaterThan(1);
  // The second round shows that the process outlived the first exception.
  for (const count of [1, 2]) {
    program.kill('SIGUSR2');
    await expect.poll(() => readLog().match(/Error: A faulty listener/g)).toHaveLength(count);
  }
  program.kill();
});

test('ending npm ends the app that it started', async () => {
  const loadedBefore = countLoadedWindows();
  const npm = spawn('npm', ['start'], { stdio: 'ignore', env: getSurroundings(installedBrowser) });
  await expect.poll(countLoadedWindows).toBeGreaterThan(loadedBefore);
  // The signal goes to npm alone; the app has to end as a consequence.
  npm.kill();
  await expect.poll(listProcesses).toEqual([]);
});

test('an MCP server runs beside an open editor, keeps its output clean, and ends with its input', async () => {
  const editor = await start();
  const server = await start('app/www/templates/blank-2d/blank-2d.json', '--mcp');
  let output = '';
  server.stdout?.on('data', (chunk) => {
    output += chunk;
  });
  const ended = once(server, 'exit');
  server.stdin?.end();
  expect((await ended)[0]).toBe(0);
  expect(output).toBe('');
  // `exitCode` is null while a process runs: the editor, which shares the user data folder, must
  // not end with the server.
  expect(editor.exitCode).toBeNull();
  editor.kill();
});

test('a browser that does not start is reported, and counts as a failure', async () => {
  // Node takes the place of the browser: it can be run, but exits over the options meant for a
  // browser. Its own message, `bad option`, has to reach the log, perhaps some lines further down,
  // hence the `s` flag below.
  const program = begin(process.execPath);
  expect((await once(program, 'exit'))[0]).toBe(1);
  expect(readLog()).toMatch(/could not be started\. .*bad option/s);
});
