/*
 * Zips a project's JSON as a single entry and hands the archive out only after the text read back
 * from it equals the input.
 */
import { archiveFilesToZipBlob, listZipEntries, openZipBlobReader } from '@foundation/files/zipArchives';

export async function unzipFirstEntryAsText(archiveBlob: Blob): Promise<string> {
  const [name = ''] = await listZipEntries({ archiveBlob });
  const reader = await openZipBlobReader(archiveBlob);
  try {
    return await (await reader.getFileBlob(name, 'text/plain')).text();
  } finally {
    // Runs after a failed read too, so the reader never stays open.
    await reader.close();
  }
}

/** Returns the archive of a project. It was read again, so that a damaged one never becomes a version. */
export async function packVersion(json: Blob): Promise<Blob> {
  const archive = await archiveFilesToZipBlob({
    blobFiles: [{ filePath: 'game.json', blob: json }],
    textFiles: [],
    basePath: '/',
    onProgress() {},
  });
  try {
    const [unpacked, packed] = await Promise.all([unzipFirstEntryAsText(archive), json.text()]);
    if (unpacked !== packed) throw new Error('The archive holds something else.');
    // Matching text can still be broken JSON; parsing is done just for its throw, and the result
    // is dropped.
    JSON.parse(unpacked);
  } catch (cause) {
    throw new Error('Project compression failed before saving the project.', { cause });
  }
  return archive;
}
