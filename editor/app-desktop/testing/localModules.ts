import { mkdtempSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { FilesChange } from '@app/channels';
import { fileService } from '@app/pageServices/fileService';
import * as path from 'pathe';
import { vi } from 'vitest';

type Functions = Record<string, (event: object, ...args: unknown[]) => unknown>;

const event = { window: {} };

/** The main process's own functions, for code that calls them from the page. Synchronous calls have no stand-in. */
const promises = Object.fromEntries(
  Object.entries(fileService as unknown as Functions).map(([name, run]) => [
    name,
    async (...args: unknown[]) => run(event, ...args),
  ]),
);

/** The wire turns blobs into bytes. */
const { replaceTogether } = promises;
promises['replaceTogether'] = async (mainFile, change) => {
  const { files, removed } = change as FilesChange<Uint8Array | Blob>;
  const received = files.map(async ({ path, content }) => ({
    path,
    content: content instanceof Blob ? new Uint8Array(await content.arrayBuffer()) : content,
  }));
  return replaceTogether!(mainFile, { files: await Promise.all(received), removed });
};

/** What `optionalRequire` returns in tests: real files, and mocked dialogs. */
export const localModules = {
  fs: { promises },
  path,
  info: { executablePath: '/program/kelvaro' },
  dialog: { promises: { showSaveDialog: vi.fn(), showOpenDialog: vi.fn() } },
};

export const makeFolder = (): string => mkdtempSync(join(tmpdir(), 'local-project-'));

/** Pages fetch large files. */
export const fetchLocalFile = async (address: string): Promise<Response> =>
  readFile(address).then(
    (content) => new Response(content),
    () => new Response(null, { status: 404 }),
  );
