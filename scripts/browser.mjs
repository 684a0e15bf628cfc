/** Finds the Chromium-family browser of this computer, and installs one where that needs no interaction. */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { accessSync, constants, existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

/** The best first: the Chromium of some systems is a snap, which can't read and write everywhere. */
const names = [
  'google-chrome',
  'google-chrome-stable',
  'chromium',
  'chromium-browser',
  'microsoft-edge',
  'brave-browser',
];
/** @type {Partial<Record<NodeJS.Platform, string[]>>} */
const places = {
  darwin: [
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
    '/Applications/Chromium.app/Contents/MacOS/Chromium',
    '/Applications/Microsoft Edge.app/Contents/MacOS/Microsoft Edge',
  ],
  win32: [process.env.ProgramFiles, process.env['ProgramFiles(x86)'], process.env.LOCALAPPDATA]
    .filter((folder) => folder !== undefined)
    .flatMap((folder) => [
      join(folder, 'Google/Chrome/Application/chrome.exe'),
      join(folder, 'Microsoft/Edge/Application/msedge.exe'),
    ]),
};

/** @param {string} path */
const isExecutable = (path) => {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

/** The browser's path, or null. `KELVARO_BROWSER` names one that is elsewhere. */
export function findBrowser() {
  const chosen = process.env.KELVARO_BROWSER;
  if (chosen) return existsSync(chosen) ? chosen : null;
  const folders = (process.env.PATH ?? '').split(delimiter);
  const onPath = names.flatMap((name) => folders.map((folder) => join(folder, name)));
  return [...(places[process.platform] ?? []), ...onPath].find(isExecutable) ?? null;
}

/** Ends this process when there is no way without the user. */
export async function installBrowser() {
  if (process.platform === 'linux' && process.getuid?.() === 0 && existsSync('/usr/bin/apt-get')) {
    console.log('Installing the Chromium browser...');
    for (const args of [['update'], ['install', '-y', 'chromium', 'fonts-noto-core']])
      await once(
        spawn('apt-get', ['-qq', ...args], {
          stdio: 'ignore',
          env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
        }),
        'exit',
      );
    if (findBrowser()) return;
  }
  const chosen = process.env.KELVARO_BROWSER;
  console.error(
    chosen
      ? `There is no browser at ${chosen}: correct KELVARO_BROWSER, or remove it.`
      : 'Kelvaro shows its windows with Chromium, Chrome or Edge: please install one of them. If it is in an unusual place, set KELVARO_BROWSER to its path.',
  );
  process.exit(1);
}
