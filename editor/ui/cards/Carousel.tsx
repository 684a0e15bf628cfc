import { msg } from '@foundation/i18n';
import { styled } from '@mui/material/styles';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { Children, type ReactNode, useEffect, useRef, useState } from 'react';
import { IconButton } from '../buttons/IconButton';
import { Records } from '../errors/RecordBoundary';
import { cardWidgetMaxWidth } from '../layout/CardWidget';
import { useWindowSize } from '../window/useWindowSize';
import { cardGap, getCarouselColumns, widestCardGrid } from './cardColumns';

const Frame = styled('div')({
  position: 'relative',
  maxWidth: widestCardGrid,
  '& > button': {
    position: 'absolute',
    top: '50%',
    translate: '0 -50%',
    zIndex: 12,
    opacity: 0,
    transition: 'opacity 0.2s',
    backgroundColor: 'var(--theme-surface-toolbar-background-color)',
  },
  '&:hover > button, & > button:focus-visible': { opacity: 1 },
});

/** One line of cards, which scrolls. */
export function Carousel({ children }: { children: ReactNode }) {
  const windowSize = useWindowSize();
  const items = Children.toArray(children);
  const { whole, shown } = getCarouselColumns(windowSize, items.length);
  const strip = useRef<HTMLDivElement>(null);
  const [canScroll, setCanScroll] = useState({ left: false, right: false });

  const measure = () => {
    const { scrollLeft = 0, clientWidth = 0, scrollWidth = 0 } = strip.current ?? {};
    const [left, right] = [scrollLeft > 0, scrollLeft + clientWidth < scrollWidth - 10];
    setCanScroll((old) => (old.left === left && old.right === right ? old : { left, right }));
  };
  useEffect(measure);
  const scroll = (direction: number) => () => {
    const { width = 0 } = strip.current?.firstElementChild?.getBoundingClientRect() ?? {};
    strip.current?.scrollBy({ left: direction * whole * (width + cardGap), behavior: 'smooth' });
  };

  return (
    <Frame>
      <div
        ref={strip}
        className="almost-invisible-scrollbar"
        onScroll={measure}
        style={{
          display: 'grid',
          gridAutoFlow: 'column',
          gridAutoColumns: `min(${cardWidgetMaxWidth}px, (100% - ${(Math.ceil(shown) - 1) * cardGap}px) / ${shown})`,
          gap: cardGap,
          overflowX: 'auto',
          overflowY: 'hidden',
        }}
      >
        <Records>{items}</Records>
      </div>
      {!windowSize.isMobile && canScroll.left && (
        <IconButton tooltip={msg('Previous')} onClick={scroll(-1)} style={{ left: 4 }}>
          <ChevronLeft />
        </IconButton>
      )}
      {!windowSize.isMobile && canScroll.right && (
        <IconButton tooltip={msg('Next')} onClick={scroll(1)} style={{ right: 4 }}>
          <ChevronRight />
        </IconButton>
      )}
    </Frame>
  );
}
