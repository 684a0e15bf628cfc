import type { AssetShortHeader } from '@editor/services/asset';
import { AuthorizedAssetImage } from './AuthorizedAssetImage';
import { isPixelArtAsset } from './assetKinds';

interface AssetPreviewImageProps {
  assetShortHeader: AssetShortHeader;
  loading?: 'lazy';
}

/** Fills its positioned parent. */
export const AssetPreviewImage = ({ assetShortHeader, loading }: AssetPreviewImageProps) => (
  <AuthorizedAssetImage
    src={assetShortHeader.previewImageUrls[0]}
    alt={assetShortHeader.name}
    loading={loading}
    className={isPixelArtAsset(assetShortHeader) ? 'fitted-picture pixel-art' : 'fitted-picture'}
  />
);
