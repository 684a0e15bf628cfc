import { useInterval } from '@foundation/hooks/useInterval';
import { msg, t } from '@foundation/i18n';
import Skeleton from '@mui/material/Skeleton';
import { styled } from '@mui/material/styles';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../buttons/IconButton';
import { ImageWithFallback } from '../media/ImageWithFallback';
import { useScreenType } from '../window/useScreenType';
import { useWindowSize } from '../window/useWindowSize';

export interface SlideshowItem {
  id: string;
  imageUrl: string;
  mobileImageUrl: string;
  onClick?: () => void;
}

interface SlideshowProps {
  /** Null while they load. */
  items: SlideshowItem[] | null;
  /** Width to height. */
  itemDesktopRatio: number;
  itemMobileRatio: number;
}

const Frame = styled('section')({
  position: 'relative',
  overflow: 'hidden',
  borderRadius: 8,
  '& > .slide': {
    position: 'absolute',
    inset: 0,
    padding: 0,
    border: 'none',
    background: 'none',
    cursor: 'default',
    opacity: 0,
    visibility: 'hidden',
    transition: 'opacity 0.5s, visibility 0.5s',
    '&.shown': { opacity: 1, visibility: 'visible' },
    '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: -2 },
    '& > *': { width: '100%', height: '100%', objectFit: 'cover', transition: 'scale 0.3s' },
  },
  '&:hover > .slide > *': { scale: '1.02' },
  '& > .arrow': {
    position: 'absolute',
    top: '50%',
    translate: '0 -50%',
    opacity: 0,
    // Moving over the edge for a moment doesn't hide them.
    transition: 'opacity 0.2s 1s',
    backgroundColor: 'var(--theme-surface-toolbar-background-color)',
  },
  '&:hover > .arrow, &:focus-within > .arrow, &.touch > .arrow': { opacity: 1, transitionDelay: '0s' },
});

const autoAdvanceDelay = 5000;

/** Pictures that take turns. */
export function Slideshow({ items, itemDesktopRatio, itemMobileRatio }: SlideshowProps) {
  const { isMobile, isLandscape } = useWindowSize();
  const isTouched = useScreenType() === 'touch' || isMobile;
  const usesMobileImages = isMobile && !isLandscape;
  const [{ index, turn }, setShown] = useState({ index: 0, turn: 0 });
  /** Whoever looks at a picture, or is about to click it, keeps it. */
  const [isPaused, setIsPaused] = useState(false);
  const aspectRatio = usesMobileImages ? itemMobileRatio : itemDesktopRatio;
  const count = items?.length ?? 0;
  const step = (distance: number) => setShown({ index: (index + distance + count) % count, turn: turn + 1 });

  if (!items) return <Skeleton variant="rounded" height="auto" style={{ aspectRatio }} />;
  if (count === 0) return null;
  return (
    <Frame
      aria-roledescription={t('slideshow')}
      className={isTouched ? 'touch' : undefined}
      style={{ aspectRatio }}
      onPointerEnter={({ pointerType }) => setIsPaused(pointerType === 'mouse')}
      onPointerLeave={() => setIsPaused(false)}
      onFocus={() => setIsPaused(true)}
      onBlur={() => setIsPaused(false)}
      onKeyDown={({ key }) => {
        if (count < 2) return;
        if (key === 'ArrowLeft') step(-1);
        if (key === 'ArrowRight') step(1);
      }}
    >
      {/* Each turn waits anew, also after a click. */}
      {count > 1 && !isPaused && <Timer key={turn} onTimeout={() => step(1)} />}
      {items.map(({ id, imageUrl, mobileImageUrl, onClick }, itemIndex) => (
        <button
          key={id}
          type="button"
          className={itemIndex === index ? 'slide shown' : 'slide'}
          onClick={onClick}
        >
          <ImageWithFallback
            src={usesMobileImages ? mobileImageUrl : imageUrl}
            alt={t('Slideshow item for {0}', { 0: id })}
          />
        </button>
      ))}
      {count > 1 && (
        <>
          <IconButton
            className="arrow"
            size="small"
            tooltip={msg('Previous')}
            style={{ left: 5 }}
            onClick={() => step(-1)}
          >
            <ChevronLeft />
          </IconButton>
          <IconButton
            className="arrow"
            size="small"
            tooltip={msg('Next')}
            style={{ right: 5 }}
            onClick={() => step(1)}
          >
            <ChevronRight />
          </IconButton>
        </>
      )}
    </Frame>
  );
}

function Timer({ onTimeout }: { onTimeout(): void }) {
  useInterval(onTimeout, autoAdvanceDelay);
  return null;
}
