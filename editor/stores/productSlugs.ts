/** Links to products end with readable words and the id of the product, or with words alone for free packs. */
import type { AssetStorePack, PrivateAssetPack } from '@editor/services/asset';
import type { ProductListingData } from '@editor/services/shop';

const idLength = 36;
const replacements: Record<string, string> = {
  ü: 'ue',
  ä: 'ae',
  ö: 'oe',
  ß: 'ss',
  '.': ' ',
  '=': ' ',
  '-': ' ',
};

export const toUserFriendlySlugPart = (text: string): string =>
  text
    .toLowerCase()
    .replace(/[üäöß.=-]/g, (character) => replacements[character]!)
    .trim()
    .replace(/[^\w ]/g, '')
    .replaceAll(' ', '-');

const getUserFriendlySlug = ({ name, tag }: AssetStorePack): string =>
  `${toUserFriendlySlugPart(name)}-${toUserFriendlySlugPart(tag)}`;

/** A pack that the user owns, or a free one. */
export const findAssetPackBySlug = (
  slug: string,
  receivedAssetPacks: readonly PrivateAssetPack[],
  starterPacks: readonly AssetStorePack[],
): PrivateAssetPack | AssetStorePack | undefined =>
  receivedAssetPacks.find(({ id }) => id === slug.slice(-idLength)) ??
  starterPacks.find((pack) => getUserFriendlySlug(pack) === slug);

export const findListingBySlug = (
  slug: string,
  listings: readonly ProductListingData[],
): ProductListingData | undefined => listings.find(({ id }) => id === slug.slice(-idLength));
