/*
 * Draws the card that all tiles of the shop share: a picture with an optional price and ribbon on
 * top, and a name and a note below. It knows nothing about products, and callers pass finished
 * texts and nodes. The styles give the picture a fixed ratio and each text a single line, which
 * keeps the cards of a grid aligned.
 */
import { styled } from '@mui/material/styles';
import { CardWidget } from '@ui/layout/CardWidget';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import type { ReactNode } from 'react';

/**
 * The zoom is tied to a button that is the direct parent of this element, so hovering or focusing
 * any part of the card starts it; an element in between would break the selector. The picture
 * hides its overflow, so the enlarged image stays in its frame. The minimum height of the note
 * keeps its line free when there is no text.
 */
const Content = styled('div')({
  '& > .picture': { position: 'relative', aspectRatio: '16 / 9', overflow: 'hidden' },
  '& img': { display: 'block', transition: 'scale 0.2s ease-out' },
  'button:hover > & img, button:focus-visible > & img': { scale: '1.04' },
  '& .price, & .ribbon': { position: 'absolute', fontSize: 13, lineHeight: 1.4 },
  '& .price': { top: 8, left: 8, padding: '2px 8px', borderRadius: 999 },
  '& .price, & .ribbon > span': { color: 'white', backgroundColor: 'rgb(0 0 0 / 75%)' },
  '& .ribbon': { inset: 'auto 0 0', textAlign: 'center' },
  '& .ribbon > span': { display: 'block', padding: '4px 8px' },
  '& .texts': { padding: '8px 12px 10px', fontSize: 14, lineHeight: 1.4 },
  '& .texts > div': textEllipsisStyle,
  '& .name': { fontWeight: 600 },
  '& .note': { minHeight: '1.4em', fontSize: 13, color: 'var(--theme-text-secondary-color)' },
});

interface ShopTileProps {
  /**
   * Whitespace in it becomes hyphens, since an HTML id must not contain any: "asset-pack-space
   * ships" turns into "asset-pack-space-ships".
   */
  id: string;
  imageUrl: string | undefined;
  name: string;
  /** In a line below the name. */
  note?: string;
  /** In a corner of the picture. */
  price?: ReactNode;
  /**
   * Runs along the bottom edge of the picture, over its full width.
   */
  ribbon?: ReactNode;
  /** Without it, the tile can't be clicked. */
  onSelect?(): void;
}

/** What the shop sells or gives away, in a grid. Its height only depends on its width. */
export const ShopTile = ({ id, imageUrl, name, note, price, ribbon, onSelect }: ShopTileProps) => (
  <CardWidget id={id.replace(/\s/g, '-')} size="large" disabled={!onSelect} onClick={onSelect}>
    <Content>
      <div className="picture">
        <ImageWithFallback
          src={imageUrl}
          alt=""
          loading="lazy"
          style={{ width: '100%', height: '100%', objectFit: 'cover', border: 'none', borderRadius: 0 }}
        />
        {price && <span className="price">{price}</span>}
        {ribbon && (
          <span className="ribbon">
            <span>{ribbon}</span>
          </span>
        )}
      </div>
      <div className="texts">
        <div className="name" title={name}>
          {name}
        </div>
        <div className="note" title={note}>
          {note}
        </div>
      </div>
    </Content>
  </CardWidget>
);
