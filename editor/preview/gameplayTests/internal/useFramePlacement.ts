/*
 * Holds the position and zoom of the frame as React state, and changes them by pointer gestures.
 * Pointer down stores the current placement and the measured sizes, each move computes a new
 * placement from that start, and pointer up writes the outcome to the preferences. The caller has
 * to attach container and gameArea to the elements of the frame, as measure reads the sizes of
 * both.
 */
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { getPageWidth } from '@foundation/window/pageWidth';
import { type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import { previewPreferences } from '../../preferences';
import type { GameResolution } from '../frameState';
import {
  assumedChrome,
  clampPosition,
  defaultGameAreaWidth,
  defaultPosition,
  type FramePlacement,
  type FrameSurroundings,
  fitZoom,
  getGameAreaSize,
  type ResizeDirection,
  resizeFrame,
} from './frameGeometry';

/**
 * Moves are counted from the start and not from the previous move, so rounding and clamping don't
 * add up: a pointer that returns brings the frame back.
 */
interface Gesture {
  /** Null for a drag. */
  direction: ResizeDirection | null;
  pointerId: number;
  clientX: number;
  clientY: number;
  start: FramePlacement;
  surroundings: FrameSurroundings;
}

const getWindowSize = () => ({ width: getPageWidth(), height: window.innerHeight });

/** Lets the user drag and resize the frame, keeps it inside of the window, and remembers it in the preferences. */
export function useFramePlacement(resolution: GameResolution, isMinimized: boolean) {
  const lastPosition = usePreference(previewPreferences.gameplayTestFramePosition);
  const lastZoomFactor = usePreference(previewPreferences.gameplayTestFrameZoomFactor);
  const { set: setPreference } = usePreferences();
  const container = useRef<HTMLElement>(null);
  const gameArea = useRef<HTMLDivElement>(null);
  const [gesture, setGesture] = useState<Gesture | null>(null);
  const [placement, setPlacement] = useState((): FramePlacement => {
    // Without a stored zoom, a game 1280 pixels wide asks for 320 / 1280 = 0.25.
    const zoomFactor = lastZoomFactor ?? defaultGameAreaWidth / resolution.width;
    return {
      position: lastPosition ?? defaultPosition,
      zoomFactor: fitZoom(zoomFactor, { resolution, window: getWindowSize(), chrome: assumedChrome }),
    };
  });

  function measure(): FrameSurroundings {
    const [outer, inner] = [container.current!, gameArea.current!];
    const chrome = {
      width: outer.offsetWidth - inner.offsetWidth,
      height: outer.offsetHeight - inner.offsetHeight,
    };
    return { resolution, window: getWindowSize(), chrome };
  }
  function keepInWindow({ position, zoomFactor }: FramePlacement, { chrome, window }: FrameSurroundings) {
    // A minimized frame only needs room for its chrome.
    const game = isMinimized ? { width: 0, height: 0 } : getGameAreaSize(resolution, zoomFactor);
    const size = { width: game.width + chrome.width, height: game.height + chrome.height };
    setPlacement({ zoomFactor, position: clampPosition(position, size, window) });
  }

  const refit = useStableCallback(() => {
    const surroundings = measure();
    // The zoom is left alone while minimized; the effect below runs again on restoring and fits it
    // then.
    const zoomFactor = isMinimized ? placement.zoomFactor : fitZoom(placement.zoomFactor, surroundings);
    keepInWindow({ ...placement, zoomFactor }, surroundings);
  });
  // Runs before the browser paints, so a placement based on assumedChrome is corrected unseen. The
  // resolution is compared by identity: the caller must keep the same object between renders, as
  // each refit sets a new placement and renders again.
  useLayoutEffect(() => {
    refit();
    window.addEventListener('resize', refit);
    return () => window.removeEventListener('resize', refit);
  }, [isMinimized, resolution]);

  function onPointerMove({ pointerId, clientX, clientY }: PointerEvent) {
    if (gesture?.pointerId !== pointerId) return;
    const { direction, start, surroundings } = gesture;
    const [dx, dy] = [clientX - gesture.clientX, clientY - gesture.clientY];
    // resizeFrame limits the zoom by the room itself, so this doesn't go through keepInWindow.
    if (direction) return setPlacement(resizeFrame(start, direction, dx, dy, surroundings));
    // clientY grows downwards but bottom grows upwards, hence the minus.
    const position = { left: start.position.left + dx, bottom: start.position.bottom - dy };
    keepInWindow({ ...start, position }, surroundings);
  }
  function onPointerUp({ pointerId }: PointerEvent) {
    if (gesture?.pointerId !== pointerId) return;
    setGesture(null);
    setPreference(previewPreferences.gameplayTestFramePosition, placement.position);
    // A drag doesn't store the zoom, which a small window may have reduced without any resize by
    // the user.
    if (gesture.direction)
      setPreference(previewPreferences.gameplayTestFrameZoomFactor, placement.zoomFactor);
  }
  const getHandleProps = (direction: ResizeDirection | null) => ({
    onPointerDown({ button, pointerId, clientX, clientY, currentTarget }: PointerEvent) {
      // A second pointer can't take over a gesture that is going on.
      if (button !== 0 || gesture) return;
      // Keeps the events of this pointer coming to the handle when it moves off it.
      currentTarget.setPointerCapture(pointerId);
      setGesture({ direction, pointerId, clientX, clientY, start: placement, surroundings: measure() });
    },
    onPointerMove,
    onPointerUp,
    onPointerCancel: onPointerUp,
  });

  const gestureName = gesture && (gesture.direction ? 'resizing' : 'dragging');
  return { ...placement, container, gameArea, gestureName, getHandleProps };
}
