import type { AssetShortHeader } from '@editor/services/asset';
import { getPixelatedImageRendering } from '@foundation/browser/pixelatedImageRendering';
import { AuthorizedAssetImage } from './AuthorizedAssetImage';
import { isPixelArtAsset } from './assetKinds';

interface AssetPreviewImageProps {
  assetShortHeader: AssetShortHeader;
  loading?: 'lazy';
}

/** Fills its positioned parent. Only pixel art is enlarged: anything else would be blurred. */
export function AssetPreviewImage({ assetShortHeader, loading }: AssetPreviewImageProps) {
  const isPixelArt = isPixelArtAsset(assetShortHeader);
  return (
    <AuthorizedAssetImage
      src={assetShortHeader.previewImageUrls[0]}
      alt={assetShortHeader.name}
      loading={loading}
      style={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        border: 'none',
        objectFit: isPixelArt ? 'contain' : 'scale-down',
        imageRendering: isPixelArt ? getPixelatedImageRendering() : undefined,
        transition: 'opacity 0.1s',
        pointerEvents: 'none',
      }}
    />
  );
}
