import type { AssetShortHeader } from '@editor/services/asset';
import { styled } from '@mui/material/styles';
import { CardWidget } from '@ui/layout/CardWidget';
import { AssetPreviewImage } from './AssetPreviewImage';

const Band = styled('div')({
  position: 'absolute',
  bottom: 0,
  width: '100%',
  boxSizing: 'border-box',
  padding: '2px 6px',
  textAlign: 'center',
  fontSize: 13,
  color: 'white',
  backgroundColor: 'rgb(0 0 0 / 60%)',
  '& > div': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
});

interface AssetCardTileProps {
  assetShortHeader: AssetShortHeader;
  onOpenDetails(asset: AssetShortHeader): void;
}

/** An asset in a grid. */
export const AssetCardTile = ({ assetShortHeader, onOpenDetails }: AssetCardTileProps) => (
  <CardWidget
    id={`asset-card-${assetShortHeader.name.replace(/\s/g, '-')}`}
    size="large"
    onClick={() => onOpenDetails(assetShortHeader)}
  >
    <div style={{ position: 'relative', aspectRatio: '1', width: '100%' }}>
      <div style={{ position: 'absolute', inset: '4px 4px 26px' }}>
        <AssetPreviewImage assetShortHeader={assetShortHeader} loading="lazy" />
      </div>
      <Band>
        <div>{assetShortHeader.name}</div>
      </Band>
    </div>
  </CardWidget>
);
