/*
 * Runs the downloads into blobs, the zip archives, the size-limited response readers and the data
 * URL parser against stubbed requests. A stubbed fetch decides from the URL whether a download
 * succeeds, so every failure is planned. The archives are built in memory and read back. The three
 * readers share one endless stream, which must be canceled once it passes their limit.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { dataUrlToBlob } from './blobs';
import { downloadUrlFilesToBlobs, downloadUrlsToBlobs } from './downloadUrlsToBlobs';
import { fetchBytes, readResponse, readResponseBytes, TooLargeError } from './readResponse';
import { archiveFilesToZipBlob, listZipEntries, openZipBlobReader } from './zipArchives';

afterEach(() => void vi.unstubAllGlobals());

const container = (name: string) => ({ url: `https://host.example/${name}`, filePath: `/game/${name}` });

describe('Downloads', () => {
  beforeEach(() =>
    vi.stubGlobal('window', { location: { href: 'https://site.example/editor/?project=moon' } }),
  );

  // Dot segments count after they are resolved: "templates/../account.json" is
  // /editor/account.json, outside the templates, so it goes without cookies. Null stands for no
  // request at all.
  it.each([
    ['https://site.example/editor/VNRT/engine.js', 'same-origin'],
    ['https://site.example/editor/templates/blank-2d/assets/ship.png', 'same-origin'],
    ['https://site.example/account.json', 'omit'],
    ['https://site.example/editor/templates/../account.json', 'omit'],
    ['/editor/account.json', 'omit'],
    ['https://site.example/editor/templates/../browser_sw_preview/1/preview/index.html', null],
  ])('get no page of the site as the user, and no preview: %s', async (url, credentials) => {
    const request = vi.fn(async () => new Response(''));
    vi.stubGlobal('fetch', request);
    await downloadUrlsToBlobs({ urlContainers: [{ url }], onProgress() {} });
    // The URL is requested as it was given, relative or not, with only the parameter added.
    expect(request.mock.calls).toEqual(
      credentials ? [[`${url}?vnUsage=export`, expect.objectContaining({ credentials })]] : [],
    );
  });

  it('run 20 at a time, and fail one by one', async () => {
    let inFlight = 0;
    let most = 0;
    const requested: string[] = [];
    vi.stubGlobal('fetch', async (url: string) => {
      requested.push(url);
      most = Math.max(most, ++inFlight);
      // Holds each request until a later turn of the event loop. Without it, every request would
      // end before the next one starts, and the highest count would stay at 1.
      await new Promise((resolve) => setTimeout(resolve));
      inFlight--;
      // The slash keeps 17.png, 27.png and 37.png out of the failures.
      if (url.includes('/7.png')) throw new TypeError('offline');
      return new Response('', { status: url.includes('/8.png') ? 404 : 200 });
    });
    // 45 is more than two full pools, so places that become free must be filled again. The query
    // makes the added parameter start with "&" instead of "?".
    const urlContainers = Array.from({ length: 45 }, (_, index) => container(`${index}.png?x=1`));
    const progress: number[] = [];
    const results = await downloadUrlsToBlobs({ urlContainers, onProgress: (done) => progress.push(done) });
    expect(most).toBe(20);
    // Progress counts the files finished before the current one, so it runs from 0 to 44 and
    // doesn't reach 45.
    expect(progress).toEqual(Array.from({ length: 45 }, (_, index) => index));
    expect(requested[0]).toBe('https://host.example/0.png?x=1&vnUsage=export');
    const errors = results.flatMap(({ error }) => error?.message ?? []);
    // Sorting makes the check independent of which download ends first; the capital "E" comes
    // before "offline".
    expect(errors.sort()).toEqual([
      'Error while downloading "https://host.example/8.png?x=1&vnUsage=export" (status: 404)',
      'offline',
    ]);
  });

  it('of a project leave native sources out, and fail together', async () => {
    vi.stubGlobal(
      'fetch',
      async (url: string) => new Response('', { status: url.includes('b') ? 500 : 200 }),
    );
    const onProgress = () => {};
    const files = await downloadUrlFilesToBlobs({
      urlFiles: ['a.js', 'src/Foo.CPP?v=2'].map(container),
      onProgress,
    });
    // The native source is recognized although its extension is in capitals and a query follows
    // it.
    expect(files.map(({ filePath }) => filePath)).toEqual(['/game/a.js']);
    // One failure among two files rejects the whole call. A string given to toThrow only has to
    // occur in the message, so the status after it stays open.
    await expect(
      downloadUrlFilesToBlobs({ urlFiles: ['a.js', 'b.js'].map(container), onProgress }),
    ).rejects.toThrow('Could not download 1 files:\n Error while downloading "https://host.example/b.js');
  });
});

describe('Archives', () => {
  // The base path is cut from the entry names: "/export/assets/a.bin" becomes "assets/a.bin". The
  // "é" takes two bytes in UTF-8, so a wrong encoding would show.
  const archive = (sizeLimit?: number) =>
    archiveFilesToZipBlob({
      blobFiles: [{ filePath: '/export/assets/a.bin', blob: new Blob(['bytes']) }],
      textFiles: [{ filePath: '/export/index.html', text: '<html>é' }],
      basePath: '/export/',
      onProgress: () => {},
      sizeLimit,
    });

  it('round-trip their content, under relative paths', async () => {
    const archiveBlob = await archive();
    expect(archiveBlob.type).toBe('application/zip');
    expect(await listZipEntries({ archiveBlob })).toEqual(['assets/a.bin', 'index.html']);
    const reader = await openZipBlobReader(archiveBlob);
    const page = await reader.getFileBlob('index.html', 'text/html');
    expect([page.type, await page.text()]).toEqual(['text/html', '<html>é']);
    await expect(reader.getFileBlob('b.bin', '')).rejects.toThrow("The archive doesn't contain: b.bin");
    await reader.close();
  });

  it('refuse to exceed their size limit, and to read an invalid file', async () => {
    // The limit is in bytes and the message in decimal megabytes: 10 / 1,000,000 = 0.00001.
    await expect(archive(10)).rejects.toThrow('MB, which is above the limit allowed of 0.00001 MB.');
    const error = vi.spyOn(console, 'error').mockReturnValue();
    await expect(listZipEntries({ archiveBlob: new Blob(['no archive']) })).rejects.toThrow();
    expect(error).toHaveBeenCalledWith('Error while reading zip:', expect.any(Error));
  });
});

const megabyte = new Uint8Array(1024 * 1024);
/**
 * With a limit of 2,000,000 bytes, readResponse fails at the second chunk, since 2 × 1,048,576 =
 * 2,097,152. The other two keep the default of 512 MB and fail at the 513th chunk.
 */
const readers = {
  readResponse: (response: Response) => readResponse(response, new TooLargeError('is larger than'), 2e6),
  readResponseBytes,
  // This reader makes its own request, so the response is handed to it through fetch. It turns
  // other failures into null, but must pass on this error.
  fetchBytes: (response: Response) => {
    vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(response);
    return fetchBytes('https://x.example/endless');
  },
};

it.each(Object.entries(readers))('%s cancels what is too large', async (_name, read) => {
  const canceled = vi.fn();
  const endless = new ReadableStream({
    pull: (controller) => controller.enqueue(megabyte),
    cancel: canceled,
  });
  await expect(read(new Response(endless))).rejects.toThrow('is larger than');
  // Rejecting isn't enough: the source must be told to stop, or it would go on delivering.
  expect(canceled).toHaveBeenCalledOnce();
});

it('reads a response that arrives in pieces', async () => {
  // The empty piece in the middle must not be taken for the end.
  const pieces = [[1, 2], [], [3]].map((bytes) => Uint8Array.from(bytes));
  const body = new ReadableStream({
    pull(controller) {
      const piece = pieces.shift();
      if (piece) controller.enqueue(piece);
      else controller.close();
    },
  });
  expect([...new Uint8Array(await readResponseBytes(new Response(body)))]).toEqual([1, 2, 3]);
  // A response without a body gives zero bytes, not an error.
  expect((await readResponseBytes(new Response(null))).byteLength).toBe(0);
});

it('reads data URLs', async () => {
  const blob = dataUrlToBlob('data:;base64,QUJD');
  expect([blob?.type, await blob?.text()]).toEqual(['application/octet-stream', 'ABC']);
  expect(dataUrlToBlob('no data')).toBeNull();
});
