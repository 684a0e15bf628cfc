import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { bench } from 'vitest';
import { makeDiskFiles } from '../testing/diskFiles';
import { makeSmallPlatformer } from '../testing/smallPlatformer';
import { Exporter } from './Exporter';
import { PreviewExportOptions } from './PreviewExportOptions';

const project = makeSmallPlatformer();
const folder = mkdtempSync(join(tmpdir(), 'kelvaro-preview-'));

bench('export a preview of a small platformer to the disk', () => {
  new Exporter(makeDiskFiles(), 'dist').exportProjectForPreview(new PreviewExportOptions(project, folder));
});
