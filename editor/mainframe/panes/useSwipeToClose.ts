import { type TouchEvent, useRef } from 'react';

/** In pixels: how far a finger moves before the drawer follows it, and before releasing closes the drawer. */
const followDistance = 30;
const closeDistance = 80;

interface SwipeToCloseOptions {
  side: 'left' | 'right';
  enabled: boolean;
  onClose: () => void;
}

/** Lets a finger push a drawer out over the edge that it came from. */
export function useSwipeToClose({ side, enabled, onClose }: SwipeToCloseOptions) {
  const startX = useRef<number | null>(null);
  if (!enabled) return {};

  /** Towards the edge. */
  const distanceOf = (x: number) => {
    if (startX.current === null) return 0;
    return side === 'left' ? startX.current - x : x - startX.current;
  };

  return {
    onTouchStart({ touches, currentTarget }: TouchEvent<HTMLElement>) {
      startX.current = touches.length === 1 ? touches[0]!.clientX : null;
      currentTarget.style.transition = 'none';
    },
    onTouchMove({ touches, currentTarget }: TouchEvent<HTMLElement>) {
      const distance = distanceOf(touches[0]!.clientX);
      if (distance <= followDistance) return;
      currentTarget.style.transform = `translateX(${side === 'left' ? -distance : distance}px)`;
    },
    onTouchEnd({ changedTouches, currentTarget }: TouchEvent<HTMLElement>) {
      const distance = distanceOf(changedTouches[0]!.clientX);
      startX.current = null;
      currentTarget.style.transform = '';
      if (distance > closeDistance) {
        currentTarget.style.transition = '';
        onClose();
      } else currentTarget.style.transition = 'transform 0.2s ease-out';
    },
    onTouchCancel({ currentTarget }: TouchEvent<HTMLElement>) {
      startX.current = null;
      currentTarget.style.transform = '';
      currentTarget.style.transition = '';
    },
  };
}
