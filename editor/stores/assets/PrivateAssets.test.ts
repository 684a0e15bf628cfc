import type { AssetShortHeader } from '@editor/services/asset';
import type { Session } from '@editor/services/makeServiceClient';
import { getOpenUrl } from '@foundation/files/boughtFiles';
import { ProductConfig } from '@foundation/ProductConfig';
import { afterEach, expect, it, vi } from 'vitest';
import { readObjectAssets } from '../install/objectAssets';
import { PrivateAssets } from './PrivateAssets';

afterEach(() => {
  ProductConfig.servicesUrl = '';
  vi.unstubAllGlobals();
});

it('gives the token to no other host that an asset names', async () => {
  ProductConfig.servicesUrl = 'https://services.example.org';
  const own = 'https://services.example.org/files/private-assets/pack/ship.png';
  const foreign = [
    'https://other.example.org/ship.png',
    'https://services.example.org.other.example.org/files/private-assets/ship.png',
  ];
  const resources = [own, ...foreign].map((file, index) => ({ name: `${index}`, kind: 'image', file }));
  const asset = { id: 'ship', objectAssets: [{ object: { type: 'Sprite' }, resources }] };
  vi.stubGlobal('fetch', async () => Response.json(asset));
  const privateAssets = new PrivateAssets();
  privateAssets.store.update({ authorization: { userId: 'ada', token: 'secret' } });
  const header = { id: 'ship', assetPackId: 'pack' } as AssetShortHeader;
  const fetched = await privateAssets.fetchAsset({ userId: 'ada' } as Session, header);
  const files = readObjectAssets(fetched)[0]!.resources.map(({ file }) => file);
  // The files are stored in projects, which others get.
  expect(files).toEqual([own, ...foreign]);
  expect(files.map(getOpenUrl)).toEqual([`${own}?token=secret`, ...foreign]);
});

it('gives each user a token of their own, and asks for it once', async () => {
  ProductConfig.servicesUrl = 'https://services.example.org';
  const asked = vi.fn(async (_url: unknown, _options?: unknown) =>
    Response.json(`token ${asked.mock.calls.length}`),
  );
  vi.stubGlobal('fetch', asked);
  const privateAssets = new PrivateAssets();
  const makeSession = (userId: string) =>
    ({ userId, getAuthorizationHeader: async () => userId }) as unknown as Session;
  const users = ['ada', 'ada', 'ben'].map(makeSession);
  const [first, second, third] = await Promise.all(users.map(privateAssets.renewToken));
  expect(second).toBe(first);
  expect(third).not.toBe(first);
  expect(asked).toHaveBeenCalledTimes(2);
});
