/*
 * Shows a list of images and sounds in one of two layouts. Wide windows get one large item with a
 * row of thumbnails that select it; mobile windows get a strip that is swiped sideways, with a
 * counter below. Each layout keeps its own state, so the selection or scroll position is lost when
 * the window changes from one to the other. Images go through ImageWithFallback, so a broken one
 * leaves a message in its place.
 */
import { t } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { useState } from 'react';
import { useElementSize } from '../layout/useElementSize';
import { EmptyMessage } from '../status/EmptyMessage';
import { useWindowSize } from '../window/useWindowSize';
import { ImageWithFallback } from './ImageWithFallback';

export interface MediaItem {
  kind: 'image' | 'audio';
  /**
   * Also the React key of the item, so it must be unique within a list.
   */
  url: string;
}

interface MediaGalleryProps {
  mediaItems: MediaItem[];
  /** "{mediaIndex}" in it becomes the number of the item. */
  altTextTemplate: string;
  /** The padding of the screen around the gallery, which it scrolls over on small windows. */
  horizontalOuterMarginToEatOnMobile?: number;
}

/**
 * Shared by images, sounds and thumbnails, so switching between kinds keeps the shape of the area.
 */
const wide = { aspectRatio: '16 / 9' } as const;

/**
 * Turns the zero-based index into a number that starts at 1, in every place where the template has
 * the placeholder: index 0 with "Image {mediaIndex}" gives "Image 1".
 */
const getAltText = (template: string, index: number) =>
  template.replaceAll('{mediaIndex}', String(index + 1));

const Sound = ({ url }: { url: string }) => (
  <div style={{ ...wide, display: 'flex', alignItems: 'center', justifyContent: 'center' }}>
    {/* biome-ignore lint/a11y/useMediaCaption: these are sounds and pieces of music */}
    <audio controls src={url}>
      {t('Audio preview is unsupported.')}
    </audio>
  </div>
);

/** The images and sounds of something in a catalogue. */
export const MediaGallery = (props: MediaGalleryProps) =>
  useWindowSize().isMobile ? <SnappingStrip {...props} /> : <SelectionWithThumbnails {...props} />;

/**
 * The buttons don't shrink, so a long row scrolls sideways instead of squeezing the pictures.
 */
const Thumbnails = styled('div')({
  display: 'flex',
  gap: 8,
  marginTop: 8,
  overflowX: 'auto',
  '& > button': {
    flexShrink: 0,
    padding: 0,
    border: 'none',
    borderRadius: 4,
    background: 'none',
    cursor: 'default',
  },
  '& > button.selected': { outline: '1px solid white', outlineOffset: -1 },
  '& > button:focus-visible': { outline: '2px solid var(--theme-secondary-color)' },
});

/**
 * The height is fixed and the width follows from the ratio: 80 * 16 / 9 is about 142 pixels.
 * Pictures of another shape are cropped to fill it.
 */
const thumbnailStyle = {
  ...wide,
  display: 'block',
  height: 80,
  borderRadius: 4,
  objectFit: 'cover',
} as const;

function SelectionWithThumbnails({ mediaItems, altTextTemplate }: MediaGalleryProps) {
  // Keeps what was clicked even when the list gets shorter; the index in use is limited on each
  // render. With 5 chosen and three items left, item 2 is shown.
  const [chosenIndex, setChosenIndex] = useState(0);
  // Another list may be shorter.
  const selectedIndex = Math.min(chosenIndex, mediaItems.length - 1);
  // For an empty list the index is -1, nothing is found, and the gallery renders nothing.
  const selected = mediaItems[selectedIndex];
  if (!selected) return null;
  return (
    <div>
      {selected.kind === 'audio' ? (
        <Sound url={selected.url} />
      ) : (
        <ImageWithFallback
          src={selected.url}
          alt={getAltText(altTextTemplate, selectedIndex)}
          style={{ ...wide, display: 'block', width: '100%', objectFit: 'cover', borderRadius: 8 }}
        />
      )}
      <Thumbnails>
        {mediaItems.map(({ kind, url }, index) => (
          <button
            key={url}
            type="button"
            className={index === selectedIndex ? 'selected' : undefined}
            aria-pressed={index === selectedIndex}
            onClick={() => setChosenIndex(index)}
          >
            {kind === 'audio' ? (
              <img src="res/audio-placeholder.jpg" alt="sound" style={thumbnailStyle} />
            ) : (
              <ImageWithFallback src={url} alt={getAltText(altTextTemplate, index)} style={thumbnailStyle} />
            )}
          </button>
        ))}
      </Thumbnails>
    </div>
  );
}

/**
 * Mandatory snapping makes a swipe come to rest on an item, not between two. The scroll bar is
 * hidden; the counter tells the position instead.
 */
const Strip = styled('div')({
  display: 'flex',
  gap: 8,
  overflowX: 'auto',
  scrollSnapType: 'x mandatory',
  scrollbarWidth: 'none',
});

function SnappingStrip({
  mediaItems,
  altTextTemplate,
  horizontalOuterMarginToEatOnMobile: margin = 0,
}: MediaGalleryProps) {
  // Measured on the outer element, which negative margins widen on both sides, so the width
  // includes the screen padding that the strip scrolls over.
  const [galleryRef, size] = useElementSize();
  const [offset, setOffset] = useState(0);
  // Keeps 30 pixels free, so that part of the next item shows and hints at scrolling. A width of
  // 380 without a margin gives items of 350.
  const availableWidth = (size?.width ?? 0) - 30 - margin;
  // Before the first measurement the available width is negative, and 320 stands in so that items
  // have a usable size.
  const itemWidth = availableWidth > 0 ? availableWidth : 320;
  // Rounding moves the counter on about halfway between two items. With items of 350 pixels, an
  // offset of 0 gives 1, and 358, one item and its gap, gives round(1.02) + 1 = 2.
  const position = Math.round(offset / (itemWidth + 1)) + 1;
  return (
    <div ref={galleryRef} style={{ margin: `0 ${-margin}px` }}>
      <Strip onScroll={({ currentTarget }) => setOffset(currentTarget.scrollLeft)}>
        {mediaItems.map(({ kind, url }, index) => (
          <div
            key={url}
            style={{
              flexShrink: 0,
              width: itemWidth,
              scrollSnapAlign: margin ? 'center' : 'start',
              paddingLeft: index === 0 ? margin * 2 : undefined,
              paddingRight: index === mediaItems.length - 1 ? margin * 2 : undefined,
            }}
          >
            {kind === 'audio' ? (
              <Sound url={url} />
            ) : (
              <ImageWithFallback
                src={url}
                alt={getAltText(altTextTemplate, index)}
                style={{
                  ...wide,
                  display: 'block',
                  height: (itemWidth * 9) / 16,
                  objectFit: 'cover',
                  borderRadius: 8,
                }}
              />
            )}
          </div>
        ))}
      </Strip>
      <EmptyMessage>
        {position}/{mediaItems.length}
      </EmptyMessage>
    </div>
  );
}
