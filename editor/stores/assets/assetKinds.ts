/** What an asset is, as far as its short header tells. */
import type { EffectMetadata } from '@core/library';
import type { AssetShortHeader } from '@editor/services/asset';
import { getServiceUrl } from '@foundation/services/serviceUrls';

type WithContent = { content?: Record<string, number> };

export const isAudioOnlyAsset = ({ content }: WithContent): boolean =>
  Object.keys(content ?? {}).join() === 'audio';
export const hasAudioResources = ({ content }: WithContent): boolean => (content?.['audio'] ?? 0) > 0;

export const isPixelArtAsset = ({ tags }: AssetShortHeader): boolean =>
  tags.some((tag) => tag.toLowerCase() === 'pixel art');

/** Null for assets that are objects. */
export function getEffectMetadataForAsset({ objectType }: AssetShortHeader): EffectMetadata | null {
  const metadata = vn.MetadataProvider.getEffectMetadata(vn.JsPlatform.get(), objectType);
  return vn.MetadataProvider.isBadEffectMetadata(metadata) ? null : metadata;
}
export const isEffectAsset = (asset: AssetShortHeader): boolean => getEffectMetadataForAsset(asset) !== null;

export const doesEffectAssetSupportTarget = ({ effectTargets }: AssetShortHeader, target: string): boolean =>
  !effectTargets || effectTargets.includes(target);

/** Whether only those who bought it can load it. */
export const isPrivateAssetUrl = (url: string): boolean => {
  const privateAssetsUrl = getServiceUrl('privateAssets');
  return privateAssetsUrl !== '' && url.startsWith(`${privateAssetsUrl}/`);
};
export const isPrivateAsset = ({ previewImageUrls: [url] }: AssetShortHeader): boolean =>
  url !== undefined && isPrivateAssetUrl(url);
