/*
 * Lists a folder with everything below it, queues the entries in a zip, and writes the zip out
 * chunk by chunk inside the callback of `replaceFile`. Entries are named relative to the folder,
 * so `game/assets/a.txt` in `game` becomes `assets/a.txt`. One entry that fails makes the whole
 * archive fail.
 */
import { readdir } from 'node:fs/promises';
import { join, relative, resolve, sep } from 'node:path';
import type { Readable } from 'node:stream';
import { ZipFile } from 'yazl';
import { partialFilePrefix } from '../files/partialFiles';
import { replaceFile } from '../files/replaceFile';

/**
 * Writes a zip archive of what a folder holds, and returns its size in bytes. The archive itself may be in that folder
 * too.
 */
export async function archiveFolder(folder: string, outputPath: string): Promise<number> {
  let size = 0;
  await replaceFile(outputPath, async (file) => {
    for await (const chunk of await readAsArchive(folder, resolve(outputPath))) {
      size += chunk.length;
      await file.writeFile(chunk);
    }
  });
  return size;
}

async function readAsArchive(folder: string, outputPath: string): Promise<Readable> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const archive = new ZipFile();
  const output = archive.outputStream as Readable;
  // Destroying the output makes the loop in `archiveFolder` throw, so that a failed entry reaches
  // `replaceFile`.
  archive.on('error', (error) => output.destroy(error));
  for (const entry of entries) {
    const path = join(entry.parentPath, entry.name);
    // Both sides are absolute, as the folder may be given as a relative path.
    if (resolve(path) === outputPath || entry.name.startsWith(partialFilePrefix)) continue;
    const name = relative(folder, path).replaceAll(sep, '/');
    if (entry.isDirectory()) archive.addEmptyDirectory(name);
    else archive.addFile(path, name, { compressionLevel: 9 });
  }
  archive.end();
  return output;
}
