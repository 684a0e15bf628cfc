import { ProductConfig } from '@foundation/ProductConfig';
import { expect, it, vi } from 'vitest';
import { fetchGameTemplate } from './fetchGameTemplate';

vi.mock('@editor/services/shop', () => ({ shopApi: vi.fn(async () => 'token') }));

it('lets no template choose the files of this computer that its own replace', async () => {
  ProductConfig.servicesUrl = 'https://store.example';
  const metadata = JSON.stringify({ localFilePath: '.profile', note: 1 });
  const resources = [
    { name: 'a.png', file: 'a.png', metadata },
    { name: 'b', file: 'b.png', metadata },
    { name: 'c', file: 'blob:elsewhere', metadata },
    { name: 'd.png', file: 'd.png', metadata: 'damaged' },
  ];
  vi.stubGlobal('fetch', async () => Response.json({ resources: { resources } }));
  const projectUrl = await fetchGameTemplate({} as Parameters<typeof fetchGameTemplate>[0], 'race');
  vi.unstubAllGlobals();
  const project = await (await fetch(projectUrl)).json();
  expect(project.resources.resources.map((each: { metadata: string }) => JSON.parse(each.metadata))).toEqual([
    { note: 1 },
    { note: 1, extension: '.png' },
    { note: 1 },
    {},
  ]);
});
