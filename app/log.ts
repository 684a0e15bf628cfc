import { appendFileSync, mkdirSync, renameSync, statSync } from 'node:fs';
import { dirname } from 'node:path';
import { inspect } from 'node:util';

export interface Log {
  /** Only in the file. */
  verbose(...values: unknown[]): void;
  info(...values: unknown[]): void;
  warn(...values: unknown[]): void;
  error(...values: unknown[]): void;
}

const largestSize = 1024 * 1024;

/**
 * Shortens URLs to what doesn't give access to anything. Queries hold the signatures of downloads, and the pages of this
 * program have random names.
 */
export const hideSecretsOfUrls = (text: string): string =>
  // The length of the scheme is bounded: games can cause long texts, on which the search would take hours.
  text.replace(/\b([a-z][a-z\d+.-]{0,30}:\/\/)([^\s"'`<>]+)/gi, (_, scheme: string, rest: string) => {
    const address = rest.replace(/[?#].*/s, '?…').replace(/^[^/@]*@/, '');
    return scheme + address.replace(/(?<=\/)[\w-]{32,}(?=\/|$)/g, '…');
  });

const format = (values: unknown[]): string =>
  hideSecretsOfUrls(
    values.map((value) => (typeof value === 'string' ? value : inspect(value, { depth: 4 }))).join(' '),
  );

/** Writes to the console and to a file, which is rotated once it has grown large. */
export function openLog(path: string, { consoleToStandardError = false } = {}): Log {
  // The first start creates the folder of all the user's data here: other users have no business in it.
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
  const rotate = (): void => {
    try {
      if (statSync(path).size > largestSize) renameSync(path, `${path}.old`);
    } catch {
      // There is none yet, or another program has it open: it grows until that closes it.
    }
  };

  const write = (level: string, stream: NodeJS.WriteStream | null, values: unknown[]): void => {
    const text = format(values);
    stream?.write(`${text}\n`);
    rotate();
    try {
      appendFileSync(path, `${new Date().toISOString()} [${level}] ${text}\n`);
    } catch {
      // A full disk must not stop the editor; the console already got the message.
    }
  };
  const output = consoleToStandardError ? process.stderr : process.stdout;
  return {
    verbose: (...values) => write('verbose', null, values),
    info: (...values) => write('info', output, values),
    warn: (...values) => write('warn', process.stderr, values),
    error: (...values) => write('error', process.stderr, values),
  };
}
