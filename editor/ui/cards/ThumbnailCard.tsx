import { truncateText } from '@foundation/text/truncateText';
import Skeleton from '@mui/material/Skeleton';
import { Chip } from '../chips/Chip';
import { CardWidget } from '../layout/CardWidget';
import { ImageWithFallback } from '../media/ImageWithFallback';
import { Text } from '../text/Text';
import { useWindowSize } from '../window/useWindowSize';
import { CardGrid } from './CardGrid';
import { getColumnsFromWindowSize } from './cardColumns';

export interface ThumbnailCardItem {
  id: string;
  title: string;
  description?: string;
  imageUrl: string;
  /** In a corner of the picture. */
  overlayText?: string;
  chipText?: string;
  chipColor?: string;
  onClick: () => void;
}

const longestDescription = 115;

/** The picture at the top of a card. */
export const CardPicture = ({ src }: { src: string }) => (
  <ImageWithFallback
    src={src}
    alt=""
    style={{ display: 'block', width: '100%', aspectRatio: '16 / 9', objectFit: 'cover', borderRadius: 0 }}
  />
);

const ThumbnailCard = (item: ThumbnailCardItem) => (
  <CardWidget size="large" onClick={item.onClick}>
    <div style={{ position: 'relative' }}>
      <CardPicture src={item.imageUrl} />
      {item.overlayText && (
        <span
          style={{
            position: 'absolute',
            right: 8,
            bottom: 8,
            padding: '2px 6px',
            borderRadius: 4,
            background: 'rgb(0 0 0 / 70%)',
            color: 'white',
          }}
        >
          {item.overlayText}
        </span>
      )}
    </div>
    <div style={{ display: 'flex', flexDirection: 'column', flex: 1, gap: 4, padding: '8px 16px' }}>
      <Text size="sub-title" noMargin>
        {item.title}
      </Text>
      <Text color="secondary" noMargin style={{ flex: 1 }}>
        {truncateText(item.description ?? '', longestDescription)}
      </Text>
      {item.chipText && (
        <span>
          <Chip
            size="small"
            variant="outlined"
            label={item.chipText}
            style={{ height: 24, borderColor: item.chipColor }}
          />
        </span>
      )}
    </div>
  </CardWidget>
);

interface ThumbnailCardGridProps {
  /** Null while they load. */
  items: ThumbnailCardItem[] | null;
  /** Shows one line. */
  isRow?: boolean;
}

export function ThumbnailCardGrid({ items, isRow }: ThumbnailCardGridProps) {
  const columns = getColumnsFromWindowSize(useWindowSize());
  return (
    <CardGrid>
      {items
        ? items.slice(0, isRow ? columns : undefined).map((item) => <ThumbnailCard key={item.id} {...item} />)
        : Array.from({ length: columns }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
            <Skeleton key={index} variant="rounded" height="auto" style={{ aspectRatio: '16 / 9' }} />
          ))}
    </CardGrid>
  );
}
