/*
 * Fetches two lists of store files and merges them, taking each type from just one of the two so
 * that nothing appears twice.
 */
import { list } from '@editor/services/answers';
import { assetApi, type StoreEnvironment, type StoreResource } from '@editor/services/asset';
import { loadStoreFile } from '@editor/services/loadStoreFile';

const checkResources = list<StoreResource>('url', 'name', 'type', 'license', 'authors[]', 'tags[]');

/** Sounds and fonts, and icons, which come from an older list. */
export async function listResources(environment: StoreEnvironment): Promise<StoreResource[]> {
  const { resourcesUrl, resourcesV2Url } = await assetApi('GET /resource', {
    query: { environment },
  });
  // Loaded side by side. If either fails, the whole call fails, rather than giving half a
  // catalogue.
  const [older, newer] = await Promise.all([
    loadStoreFile(resourcesUrl, checkResources),
    loadStoreFile(resourcesV2Url, checkResources),
  ]);
  return [...older.filter(({ type }) => type === 'svg'), ...newer.filter(({ type }) => type !== 'svg')];
}
