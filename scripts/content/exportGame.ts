import './loadExtensions';
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { Exporter } from '@core/export/Exporter';
import { ExportOptions } from '@core/export/ExportOptions';
import { ProjectHelper } from '@core/project/ProjectHelper';
import { makeDiskFiles } from '@core/testing/diskFiles';
import { generateExtensions } from '@core/testing/generateExtensions';

/** Where the projects of the starter templates are, and where their games go: beside the copies of the projects. */
export const templates = 'app/www/templates';
const target = 'dist/www/templates';

/** A build that runs at the same time empties each script before it writes it, and that moment could be copied. */
function refuseEmptyFiles(folder: string): void {
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' }))
    if (statSync(join(folder, name)).size === 0)
      throw new Error(`${name} was empty when it was copied. Does another build run? Start again after it.`);
}

/** Writes a starter template as a game that plays, with the runtime as it is built. Returns the game's folder. */
export function exportGame(slug: string): string {
  const file = resolve(templates, slug, `${slug}.json`);
  const project = ProjectHelper.createNewVNRTProject();
  project.load(JSON.parse(readFileSync(file, 'utf8')));
  project.setProjectFile(file);
  const folder = join(target, slug, 'game/export');
  // A game that is running meanwhile still finds its files.
  const newFolder = `${folder}-${process.pid}`;
  const code = mkdtempSync(join(tmpdir(), 'kelvaro-code-'));
  try {
    generateExtensions(project, code);
    const options = new ExportOptions(project, newFolder);
    if (!new Exporter(makeDiskFiles(), 'dist').exportWholeProject(options))
      throw new Error(`The game "${slug}" could not be exported: see above.`);
    refuseEmptyFiles(newFolder);
    rmSync(folder, { recursive: true, force: true });
    renameSync(newFolder, folder);
  } finally {
    rmSync(newFolder, { recursive: true, force: true });
    rmSync(code, { recursive: true });
  }
  return folder;
}
