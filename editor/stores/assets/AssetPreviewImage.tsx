import type { AssetShortHeader } from '@editor/services/asset';
import { AuthorizedAssetImage } from './AuthorizedAssetImage';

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
    style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'contain' }}
  />
);
