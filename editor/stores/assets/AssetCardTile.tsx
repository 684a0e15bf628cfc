import type { AssetShortHeader } from '@editor/services/asset';
import { styled } from '@mui/material/styles';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { memo } from 'react';
import { AssetPreviewImage } from './AssetPreviewImage';

/** Has the style of all cards inside: each of them would take longer to render with a style of its own. */
export const AssetCards = styled('div')({
  display: 'contents',
  '& .asset-card': {
    position: 'relative',
    width: '100%',
    height: '100%',
    padding: 0,
    overflow: 'hidden',
    border: 'none',
    borderRadius: 8,
    font: 'inherit',
    background: 'none',
    cursor: 'default',
    '&:hover, &:focus-visible': { outline: '2px solid var(--theme-secondary-color)' },
    '& > .fitted-picture': {
      inset: '8px 8px 42px',
      width: 'calc(100% - 16px)',
      height: 'calc(100% - 50px)',
    },
    '& > .band': {
      position: 'absolute',
      inset: 'auto 0 0',
      padding: '3px 8px 4px',
      fontSize: 13,
      lineHeight: 1.25,
      textAlign: 'center',
      color: 'white',
      backgroundColor: 'rgb(0 0 0 / 75%)',
      '& > div': textEllipsisStyle,
      '& > .description': { fontSize: 11 },
    },
    '&.short > .fitted-picture': { bottom: 28, height: 'calc(100% - 36px)' },
  },
});

interface AssetCardTileProps {
  assetShortHeader: AssetShortHeader;
  /** The same function for all tiles, so that they are only rendered again when their asset changes. */
  onOpenDetails(asset: AssetShortHeader): void;
}

/** An asset in a grid of squares. */
export const AssetCardTile = memo(function AssetCardTile({
  assetShortHeader,
  onOpenDetails,
}: AssetCardTileProps) {
  const { name, shortDescription } = assetShortHeader;
  return (
    <button
      type="button"
      id={`asset-card-${name.replace(/\s/g, '-')}`}
      className={shortDescription ? 'asset-card checkered' : 'asset-card checkered short'}
      onClick={() => onOpenDetails(assetShortHeader)}
    >
      <AssetPreviewImage assetShortHeader={assetShortHeader} loading="lazy" />
      <span className="band">
        <div>{name}</div>
        {shortDescription && <div className="description">{shortDescription}</div>}
      </span>
    </button>
  );
});
