/** Packs have folders: the order of their assets' tags makes them. */
import type { AssetShortHeader } from '@editor/services/asset';

export const assetsPageSize = 60;

export const getAssetsInFolder = (
  assets: readonly AssetShortHeader[],
  selectedFolders: readonly string[],
): AssetShortHeader[] =>
  assets.filter(({ tags }) => selectedFolders.every((folder) => tags.includes(folder)));

/** One page of what is in a folder. Whoever adds all shown assets adds these. */
export const getAssetShortHeadersToDisplay = (
  assets: readonly AssetShortHeader[],
  selectedFolders: readonly string[],
  pageBreakIndex = 0,
): AssetShortHeader[] =>
  getAssetsInFolder(assets, selectedFolders).slice(
    assetsPageSize * pageBreakIndex,
    assetsPageSize * (pageBreakIndex + 1),
  );

/** The position of the n-th occurrence, or -1. */
function findOccurrence(tags: readonly string[], tag: string, count: number): number {
  let position = -1;
  for (let found = 0; found < count; found++) {
    position = tags.indexOf(tag, position + 1);
    if (position < 0) return -1;
  }
  return position;
}

/** The folders in the one that is open. A tag that all its assets have makes none. */
export function getAssetSubFolderTags(
  assets: readonly AssetShortHeader[],
  selectedFolders: readonly string[],
): string[] {
  const opened = selectedFolders.at(-1);
  if (opened === undefined) return [];
  // A folder may have the name of one around it.
  const depth = selectedFolders.filter((folder) => folder === opened).length;
  const tails = assets.flatMap(({ tags }) => {
    const position = findOccurrence(tags, opened, depth);
    return position < 0 ? [] : [tags.slice(position + 1)];
  });
  const inside = tails.filter((tail) => tail.length > 0);
  const shared = inside[0]?.filter((tag) => inside.every((tail) => tail.includes(tag))) ?? [];
  return [...new Set(inside.flatMap((tail) => tail.find((tag) => !shared.includes(tag)) ?? []))];
}
