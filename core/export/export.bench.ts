import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { bench } from 'vitest';
import { ProjectHelper } from '../project/ProjectHelper';
import { makeDiskFiles } from '../testing/diskFiles';
import { manyEvents } from '../testing/manyEvents';
import { makeSmallPlatformer } from '../testing/smallPlatformer';
import { event } from '../testing/writeEvents';
import { Exporter } from './Exporter';
import { PreviewExportOptions } from './PreviewExportOptions';

const project = makeSmallPlatformer();
const folder = mkdtempSync(join(tmpdir(), 'kelvaro-preview-'));

bench('export a preview of a small platformer to the disk', () => {
  new Exporter(makeDiskFiles(), 'dist').exportProjectForPreview(new PreviewExportOptions(project, folder));
});

const manyScenes = ProjectHelper.createNewVNRTProject();
manyScenes.load({
  externalEvents: [{ name: 'Rules', events: manyEvents(200) }],
  layouts: Array.from({ length: 100 }, (_, index) => ({
    name: `Level ${index}`,
    events: [event('link', [], [], { target: 'Rules' }), ...manyEvents(20)],
  })),
});

bench('export a preview of 100 scenes that share 200 events', () => {
  new Exporter(makeDiskFiles(), 'dist').exportProjectForPreview(new PreviewExportOptions(manyScenes, folder));
});
