/*
 * Draws the pointer of a lesson in one of two forms. Given no hidden place, it frames the element
 * with a halo; given one, it shows a small bouncing "Scroll" sign at the edge of the container
 * towards which the user has to scroll. Positions are measured from the page during rendering and
 * kept nowhere, so the parent has to render again whenever things move.
 */
import { t } from '@foundation/i18n';
import { keyframes, styled } from '@mui/material/styles';
import { getHaloRect, Halo } from '@ui/pointing/Halo';
import { ArrowDown, ArrowLeft, ArrowRight, ArrowUp } from 'lucide-react';
import { tutorialLayerZIndex } from './TutorialLayer';
import type { Direction, HiddenPlace } from './visibility';

/** The colour of everything with which a lesson points. */
export const pointingColor = '#FF8629';

const arrows = { left: ArrowLeft, right: ArrowRight, top: ArrowUp, bottom: ArrowDown };
/**
 * There is no starting frame, so the motion begins at the sign's own place. The "alternate" in the
 * animation below brings it back.
 */
const moveUpAndDown = keyframes({ to: { transform: 'translateY(8px)' } });
const moveSideways = keyframes({ to: { transform: 'translateX(8px)' } });

const ScrollIndicator = styled('div')({
  position: 'fixed',
  display: 'flex',
  alignItems: 'center',
  gap: 4,
  padding: '4px 10px',
  borderRadius: 999,
  background: pointingColor,
  boxShadow: `0 0 8px 3px ${pointingColor}`,
  color: '#1D1D26',
  pointerEvents: 'none',
  '@media (prefers-reduced-motion: reduce)': { animation: 'none !important' },
});

/**
 * Keeps the sign level with the element on one axis and pins it to the container's edge on the
 * other. With direction "bottom", a container ending at 600 and an element spanning 100 to 300
 * across, it lands at top 550 and left 165.
 */
function placeIndicator({ direction, container }: HiddenPlace, element: DOMRect) {
  const center = {
    top: (element.top + element.bottom) / 2 - 15,
    left: (element.left + element.right) / 2 - 35,
  };
  const places: Record<Direction, { top: number; left: number }> = {
    top: { ...center, top: container.top + 15 },
    bottom: { ...center, top: container.bottom - 50 },
    left: { ...center, left: container.left + 15 },
    right: { ...center, left: container.right - 80 },
  };
  return places[direction];
}

interface ElementHighlighterProps {
  element: Element;
  /** Where to scroll, while the element is out of view. */
  hiddenPlace: HiddenPlace | null;
}

/** Frames what the user needs next, or says where to scroll for it. */
export function ElementHighlighter({ element, hiddenPlace }: ElementHighlighterProps) {
  if (!hiddenPlace)
    return (
      <Halo
        id="in-app-tutorial-element-highlighter"
        aria-hidden
        style={{ ...getHaloRect(element), zIndex: tutorialLayerZIndex, color: pointingColor }}
      />
    );
  const { direction } = hiddenPlace;
  const Arrow = arrows[direction];
  const movement = direction === 'top' || direction === 'bottom' ? moveUpAndDown : moveSideways;
  return (
    <ScrollIndicator
      id="in-app-tutorial-scroll-indicator"
      sx={{ animation: `${movement} 0.5s ease-in-out infinite alternate` }}
      style={{
        ...placeIndicator(hiddenPlace, element.getBoundingClientRect()),
        zIndex: tutorialLayerZIndex,
      }}
    >
      <Arrow size={18} aria-hidden />
      {t('Scroll')}
    </ScrollIndicator>
  );
}
