/*
 * Checks with real files on disk that attachments are copied into memory at once, and that only
 * unreadable ones are downloaded.
 */
import { openAsBlob } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { makeFolder } from '@editor/app-desktop/testing/localModules';
import { keepAiAttachmentFile } from '@editor/generation-api/attachments';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { ChatService } from '../ChatService';
import { getAttachedFiles } from './getAttachedFiles';

it('gives copies of picked files, which outlive a change on disk, and downloads what has changed before', async () => {
  const folder = makeFolder();
  onTestFinished(() => rm(folder, { recursive: true }));
  const change = (name: string, text: string) => writeFile(join(folder, name), text);
  // `openAsBlob` leaves the content on disk, and reading it fails once the file has been modified.
  // A `File` made from a string would never get to the download.
  for (const name of ['hero.png', 'coin.png']) {
    await change(name, 'picked');
    keepAiAttachmentFile(name, new File([await openAsBlob(join(folder, name))], name));
  }
  await change('coin.png', 'changed early');

  // The data URL lets the real `fetch` run without a network.
  const createAiAttachmentDownloads = vi.fn(async () => [
    { attachmentId: 'coin.png', url: 'data:,uploaded', name: 'coin.png' },
  ]);
  const service = { createAiAttachmentDownloads } as unknown as ChatService;
  const files = await getAttachedFiles({ getService: async () => service }, ['hero.png', 'coin.png']);
  // This comes after the call has returned, so only a copy in memory can still give "picked".
  await change('hero.png', 'changed late');
  expect(await files.get('hero.png')!.text()).toBe('picked');
  expect(await files.get('coin.png')!.text()).toBe('uploaded');
  expect(createAiAttachmentDownloads.mock.calls).toEqual([[['coin.png']]]);
});
