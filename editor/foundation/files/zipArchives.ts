/** Zip archives in memory. */
import { t } from '../i18n';
import { readResponse, TooLargeError } from './readResponse';

export interface BlobFile {
  filePath: string;
  blob: Blob;
}

export interface TextFile {
  filePath: string;
  text: string;
}

/** Loads the zip library when it is first needed. */
async function loadZipLibrary() {
  const library = await import('@zip.js/zip.js/lib/zip-core-native.js');
  // Its worker script isn't shipped: the browser's own compression streams do the work.
  library.configure({ useWebWorkers: false });
  return library;
}

const megabyte = 1_000_000;
/** In megabytes, of all that one reader unpacks: a small archive can unpack to any size. */
const mostUnpacked = { files: 1000, texts: 100 };

/** The name of an archive's entry: archives hold neither absolute paths nor paths that escape their folder. */
function relativePath(basePath: string, filePath: string): string {
  const folder = `${basePath.replace(/\/+$/, '')}/`;
  return (filePath.startsWith(folder) ? filePath.slice(folder.length) : filePath).replace(/^\/+/, '');
}

export async function archiveFilesToZipBlob({
  textFiles,
  blobFiles,
  basePath,
  onProgress,
  sizeLimit,
}: {
  textFiles: readonly TextFile[];
  blobFiles: readonly BlobFile[];
  basePath: string;
  onProgress: (done: number, total: number) => void;
  /** In bytes. */
  sizeLimit?: number;
}): Promise<Blob> {
  const archive = await writeArchive({ textFiles, blobFiles, basePath, onProgress }).catch((error) => {
    console.error('Error while making zip:', error);
    throw error;
  });
  if (sizeLimit && archive.size > sizeLimit) {
    const size = Math.round(archive.size / megabyte);
    throw new Error(
      `Archive is of size ${size} MB, which is above the limit allowed of ${sizeLimit / megabyte} MB.`,
    );
  }
  return archive;
}

async function writeArchive({
  textFiles,
  blobFiles,
  basePath,
  onProgress,
}: Omit<Parameters<typeof archiveFilesToZipBlob>[0], 'sizeLimit'>): Promise<Blob> {
  const { BlobReader, BlobWriter, TextReader, ZipWriter } = await loadZipLibrary();
  const writer = new ZipWriter(new BlobWriter('application/zip'));
  const entries = [
    ...blobFiles.map(({ filePath, blob }) => ({ filePath, reader: new BlobReader(blob) })),
    ...textFiles.map(({ filePath, text }) => ({ filePath, reader: new TextReader(text) })),
  ];
  for (const [index, { filePath, reader }] of entries.entries()) {
    await writer.add(relativePath(basePath, filePath), reader);
    onProgress(index + 1, entries.length);
  }
  return writer.close();
}

async function openArchive(archiveBlob: Blob) {
  const { BlobReader, ZipReader } = await loadZipLibrary();
  const reader = new ZipReader(new BlobReader(archiveBlob));
  return { reader, entries: await reader.getEntries() };
}

function logAndThrow(error: unknown): never {
  console.error('Error while reading zip:', error);
  throw error;
}

/** The names of all entries, in the archive's order. */
export async function listZipEntries({ archiveBlob }: { archiveBlob: Blob }): Promise<string[]> {
  const { reader, entries } = await openArchive(archiveBlob).catch(logAndThrow);
  await reader.close();
  return entries.map(({ filename }) => filename);
}

/** Rejects with a `TooLargeError` when the archive unpacks to more than this page can take. */
export interface ZipBlobReader {
  getFileBlob(name: string, mimeType: string): Promise<Blob>;
  getFileText(name: string): Promise<string>;
  close(): Promise<void>;
}

/** Reads an archive file by file. */
export async function openZipBlobReader(archiveBlob: Blob): Promise<ZipBlobReader> {
  const { reader, entries } = await openArchive(archiveBlob).catch(logAndThrow);
  const entriesByName = new Map(entries.map((entry) => [entry.filename, entry]));
  const unpacked = { files: 0, texts: 0 };

  async function unpack(name: string, mimeType: string, kind: keyof typeof unpacked): Promise<Blob> {
    const entry = entriesByName.get(name);
    if (!entry || entry.directory) throw new Error(`The archive doesn't contain: ${name}`);
    const size = mostUnpacked[kind];
    const tooLarge = new TooLargeError(t('The archive unpacks to more than {size} MB.', { size }));
    const { readable, writable } = new TransformStream<Uint8Array, Uint8Array>();
    const file = new Response(readable, { headers: { 'Content-Type': mimeType } });
    // The sizes that an archive declares can be wrong, so what counts is what comes out.
    const [blob] = await Promise.all([
      readResponse(file, tooLarge, size * megabyte - unpacked[kind]),
      entry.getData({ writable }),
    ]).catch(logAndThrow);
    unpacked[kind] += blob.size;
    return blob;
  }

  return {
    getFileBlob: (name, mimeType) => unpack(name, mimeType, 'files'),
    getFileText: async (name) => (await unpack(name, 'text/plain', 'texts')).text(),
    close: () => reader.close(),
  };
}
