import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { run } from '../system/run';

/** How long a browser may take to flush its storage when it is asked to exit. */
export const closingTime = 5000;

const getRecord = (profile: string): string => join(profile, 'browser.pid');

/** Notes which process uses the profile. */
export function recordBrowser(profile: string, processId: number): void {
  try {
    writeFileSync(getRecord(profile), String(processId));
  } catch {
    // Only a start right after a crash needs it.
  }
}

/**
 * When the app is killed, its browser exits by itself, but flushes its storage first. Until then another one can't use
 * the profile: it would fail, or pass its window to the one that is exiting.
 */
export async function waitForFormerBrowser(profile: string): Promise<void> {
  const processId = readRecord(profile);
  if (!processId) return;
  const start = Date.now();
  // Another process may have got its number since.
  while (isAlive(processId) && (await readCommandLine(processId)).includes(profile)) {
    if (Date.now() - start > closingTime) return kill(processId);
    await delay(50);
  }
}

function readRecord(profile: string): number | null {
  try {
    return Number.parseInt(readFileSync(getRecord(profile), 'utf8'), 10) || null;
  } catch {
    // No browser has used it yet.
    return null;
  }
}

function isAlive(processId: number): boolean {
  try {
    return process.kill(processId, 0);
  } catch {
    return false;
  }
}

function kill(processId: number): void {
  try {
    process.kill(processId, 'SIGKILL');
  } catch {
    // It has just exited.
  }
}

/** Empty for a process that has exited. */
async function readCommandLine(processId: number): Promise<string> {
  try {
    if (process.platform === 'linux') return readFileSync(`/proc/${processId}/cmdline`, 'utf8');
    const query = `[Console]::OutputEncoding = [Text.Encoding]::UTF8; (Get-CimInstance Win32_Process -Filter 'ProcessId=${processId}').CommandLine`;
    const { output } = await run(
      process.platform === 'win32'
        ? ['powershell.exe', '-NoProfile', '-Command', query]
        : ['ps', '-ww', '-o', 'args=', '-p', String(processId)],
    );
    return output;
  } catch {
    return '';
  }
}
