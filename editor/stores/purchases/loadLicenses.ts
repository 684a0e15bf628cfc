import { type ProductLicense, shopApi } from '@editor/services/shop';

/** Loads the licences under which packs and game templates are sold, in the order of the shop. */
export async function loadLicenses(): Promise<Record<'assetPack' | 'gameTemplate', ProductLicense[]>> {
  const [assetPack, gameTemplate] = await Promise.all([
    shopApi('GET /product-license', { query: { productType: 'asset-pack' } }),
    shopApi('GET /product-license', { query: { productType: 'game-template' } }),
  ]);
  return { assetPack, gameTemplate };
}
