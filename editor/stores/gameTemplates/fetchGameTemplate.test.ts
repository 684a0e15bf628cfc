/*
 * Runs fetchGameTemplate against a faked shop and a stubbed fetch. One test looks at the metadata
 * in the resulting project, the other at what is still requested and kept once a file fails.
 */
import type { Session } from '@editor/services/makeServiceClient';
import { ProductConfig } from '@foundation/ProductConfig';
import { expect, it, vi } from 'vitest';
import { fetchGameTemplate } from './fetchGameTemplate';

vi.mock('@editor/services/shop', () => ({ shopApi: vi.fn(async () => 'token') }));
const session = {} as Session;

it('lets no template choose the files of this computer that its own replace', async () => {
  ProductConfig.servicesUrl = 'https://store.example';
  const metadata = JSON.stringify({ localFilePath: '.profile', note: 1 });
  // In turn: a name that already has the extension, one that lacks it, a file outside the
  // template, which is not fetched but has its metadata cleaned too, and metadata that can't be
  // parsed and ends up empty.
  const resources = [
    { name: 'a.png', file: 'a.png', metadata },
    { name: 'b', file: 'b.png', metadata },
    { name: 'c', file: 'blob:elsewhere', metadata },
    { name: 'd.png', file: 'd.png', metadata: 'damaged' },
  ];
  vi.stubGlobal('fetch', async () => Response.json({ resources: { resources } }));
  const projectUrl = await fetchGameTemplate(session, 'race', new AbortController().signal);
  // The result is a blob URL, which only the real fetch can read.
  vi.unstubAllGlobals();
  const project = await (await fetch(projectUrl)).json();
  expect(project.resources.resources.map((each: { metadata: string }) => JSON.parse(each.metadata))).toEqual([
    { note: 1 },
    { note: 1, extension: '.png' },
    { note: 1 },
    {},
  ]);
});

it.each(['cancelled', 'broken'])('keeps and loads nothing more of a template that is %s', async (fault) => {
  ProductConfig.servicesUrl = 'https://store.example';
  const makeUrl = vi.spyOn(URL, 'createObjectURL');
  const cancellation = new AbortController();
  const resources = Array.from({ length: 50 }, (_, index) => ({ name: `${index}`, file: `${index}.png` }));
  const load = vi.fn(async (address: string, { signal }: RequestInit) => {
    // Does what the real fetch does with an aborted signal.
    signal?.throwIfAborted();
    if (address.includes('game.json')) return Response.json({ resources: { resources } });
    if (!address.includes('/9.png')) return new Response('x');
    if (fault === 'cancelled') cancellation.abort();
    return new Response(null, { status: 404 });
  });
  vi.stubGlobal('fetch', load);
  await expect(fetchGameTemplate(session, 'race', cancellation.signal)).rejects.toThrow();
  // Gives downloads that wrongly went on after the rejection time to be counted.
  await new Promise((resolve) => setTimeout(resolve, 20));
  vi.unstubAllGlobals();
  // The tenth of 50 files fails while at most 6 load at once, so a pool that stops stays far below
  // 30.
  expect(load.mock.calls.length).toBeLessThan(30);
  expect(makeUrl).not.toHaveBeenCalled();
});
