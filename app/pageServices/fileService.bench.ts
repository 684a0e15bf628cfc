/*
 * Measures how long the file service takes for one export-sized batch: a cleared folder, 150
 * written texts of 20,000 characters and 150 copies of one 200,000-byte resource. The setup runs
 * once, outside the measured function.
 */
import { mkdtempSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { bench } from 'vitest';
import type { FileOperation } from '../channels';
import { createTestProcess } from '../testing/RecordingShell';
import { fileService } from './fileService';

/** A preview as the exporter writes it: code that it made, and resources that it copies. */
const folder = mkdtempSync(join(tmpdir(), 'kelvaro-export-'));
const resource = join(folder, 'resource.png');
writeFileSync(resource, Buffer.alloc(200_000));
const operations: FileOperation[] = [{ type: 'clearFolder', path: join(folder, 'preview') }];
for (let index = 0; index < 150; index++)
  operations.push(
    { type: 'write', path: join(folder, 'preview', 'code', `${index}.js`), content: 'x'.repeat(20_000) },
    { type: 'copy', source: resource, destination: join(folder, 'preview', 'assets', `${index}.png`) },
  );
/**
 * The service keeps what it knows about files per window, so iterations after the first start with
 * the knowledge of earlier ones.
 */
const window = createTestProcess().shell.windows.create();

bench('write a preview of 300 files', async () => {
  await fileService.apply({ sender: window.webContents, window }, operations);
});
