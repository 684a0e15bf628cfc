/*
 * Shows a drawer in one of three heights and turns swipes and taps on its top bar into requests
 * for another height. The caller owns the state: `SwipeableDrawer` calls `setOpeningState` and
 * waits to be rendered with the result. During a touch the container is moved through its style
 * directly, and the offset is taken back when the touch ends or is cancelled.
 */
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type ReactNode, type RefObject, type TouchEvent, useContext, useRef } from 'react';

export type DrawerOpeningState = 'closed' | 'halfOpen' | 'open';

/**
 * With a `maxHeight` of 800, half open is 336 and open is 748. The caller uses the same function
 * to keep the in-game editor above the drawer, so both must agree on it.
 */
export const getDrawerHeight = (state: DrawerOpeningState, maxHeight: number): number =>
  ({ closed: 0, halfOpen: 0.42 * maxHeight, open: maxHeight - 52 })[state];

/** In pixels, and in pixels per second. */
const minSwipe = { distance: 30, speed: 200 };

/** The container follows the finger a little, without a render. */
function useSwipeGesture(
  container: RefObject<HTMLElement | null>,
  onSwipe: (direction: 'up' | 'down') => void,
) {
  // Null between gestures, in which case the distance counts as 0 and no swipe can result.
  const start = useRef<{ time: number; y: number } | null>(null);
  // Positive when the finger went down the screen and negative when it went up, as `clientY` grows
  // downwards.
  const getDistance = ({ changedTouches }: TouchEvent) =>
    start.current && changedTouches[0] ? changedTouches[0].clientY - start.current.y : 0;
  const translate = (offset: number) => container.current?.style.setProperty('translate', `0 ${offset}px`);
  const end = () => {
    start.current = null;
    translate(0);
  };
  return {
    onTouchStart({ touches, timeStamp }: TouchEvent) {
      start.current = touches[0] ? { time: timeStamp, y: touches[0].clientY } : null;
    },
    // The drawer follows by at most 30 pixels either way. The height itself changes only after the
    // finger is lifted.
    onTouchMove: (event: TouchEvent) =>
      translate(Math.max(-minSwipe.distance, Math.min(getDistance(event), minSwipe.distance))),
    onTouchEnd(event: TouchEvent) {
      // Must be read before `end` clears the start, as must the time below.
      const distance = getDistance(event);
      // Event times are in milliseconds. A move of 60 pixels in 0.2 seconds makes 300 pixels per
      // second and counts as a swipe; the same 60 pixels in 0.5 seconds make 120 and don't.
      const seconds = (event.timeStamp - (start.current?.time ?? 0)) / 1000;
      if (Math.abs(distance) > minSwipe.distance && Math.abs(distance) / seconds > minSwipe.speed)
        onSwipe(distance < 0 ? 'up' : 'down');
      end();
    },
    onTouchCancel: end,
  };
}

interface SwipeableDrawerProps {
  maxHeight: number;
  title: ReactNode;
  openingState: DrawerOpeningState;
  setOpeningState(state: DrawerOpeningState): void;
  children: ReactNode;
}

export function SwipeableDrawer({
  maxHeight,
  title,
  openingState,
  setOpeningState,
  children,
}: SwipeableDrawerProps) {
  const { pillColor } = useContext(UiThemeContext).swipeableDrawer.topBar;
  const container = useRef<HTMLDivElement>(null);
  // Swiping up goes straight to fully open, while swiping down goes one step at a time: from open
  // to half open, and from there to closed.
  const swipeHandlers = useSwipeGesture(container, (direction) => {
    if (direction === 'up') setOpeningState('open');
    else setOpeningState(openingState === 'open' ? 'halfOpen' : 'closed');
  });
  return (
    <div
      ref={container}
      style={{
        // The animation plays whenever it is displayed again.
        display: openingState === 'closed' ? 'none' : 'flex',
        animation: 'swipe-up-ending 0.4s ease-out',
        transition: 'translate 0.2s linear',
        flexDirection: 'column',
        overflow: 'hidden',
        height: getDrawerHeight(openingState, maxHeight),
      }}
    >
      <Surface background="light" style={{ flexShrink: 0, borderRadius: '12px 12px 0 0' }}>
        {/* biome-ignore lint/a11y: the button of the panel closes the drawer from the keyboard */}
        <div
          {...swipeHandlers}
          onClick={() => setOpeningState('closed')}
          style={{ padding: '6px 12px', touchAction: 'none' }}
        >
          <div
            style={{
              width: '40%',
              height: 4,
              margin: '0 auto 4px',
              borderRadius: 2,
              backgroundColor: pillColor,
            }}
          />
          <Text size="sub-title" noMargin>
            {title}
          </Text>
        </div>
      </Surface>
      <Surface
        background="medium"
        square
        style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0, overflow: 'hidden auto' }}
      >
        {children}
      </Surface>
    </div>
  );
}
