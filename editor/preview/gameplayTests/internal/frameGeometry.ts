/** Where the floating frame is and how large it shows the game. */
import { clamp } from '@foundation/numbers';
import type { GameResolution as Size } from '../frameState';

export interface FramePosition {
  left: number;
  /**
   * Distance from the bottom edge of the window, so it grows upwards while pointer coordinates
   * grow downwards.
   */
  bottom: number;
}

export interface FramePlacement {
  position: FramePosition;
  /** From pixels of the game to pixels of the screen. */
  zoomFactor: number;
}

export interface FrameSurroundings {
  resolution: Size;
  window: Size;
  /** What the frame adds around the game. */
  chrome: Size;
}

export const resizeDirections = [
  'left',
  'right',
  'top',
  'bottom',
  'top-left',
  'top-right',
  'bottom-left',
  'bottom-right',
] as const;
export type ResizeDirection = (typeof resizeDirections)[number];

const margin = 12;
/** Keeps the frame off the title bar. */
const topMargin = 36;
const smallestGameArea = { width: 240, height: 135 };
export const defaultPosition: FramePosition = { left: margin, bottom: margin };
export const defaultGameAreaWidth = 320;
/**
 * Used for the first placement, before the real frame can be measured.
 */
export const assumedChrome: Size = { width: 0, height: 70 };

export const getGameAreaSize = ({ width, height }: Size, zoomFactor: number): Size => ({
  width: Math.round(width * zoomFactor),
  height: Math.round(height * zoomFactor),
});

function clampZoom(zoomFactor: number, { width, height }: Size, room: Size): number {
  // The larger ratio makes both sides reach their minimum: for 1000 by 500 it is 135 / 500 = 0.27,
  // not 240 / 1000 = 0.24.
  const smallest = Math.max(smallestGameArea.width / width, smallestGameArea.height / height);
  // The upper limit is never below the smallest zoom, so the range can't be reversed when the room
  // is tiny or negative. The game then takes more than its room.
  return clamp(
    zoomFactor,
    smallest,
    Math.max(smallest, Math.min(1, room.width / width, room.height / height)),
  );
}

/**
 * The room is for the game alone: a window of 1200 by 900 with a chrome 70 high leaves 1176 by
 * 782.
 */
export const fitZoom = (zoomFactor: number, { resolution, window, chrome }: FrameSurroundings): number =>
  clampZoom(zoomFactor, resolution, {
    width: window.width - 2 * margin - chrome.width,
    height: window.height - margin - topMargin - chrome.height,
  });

/**
 * When the frame is larger than the window, the upper limit falls back to the margin, so the frame
 * sticks out at the right or the top.
 */
export const clampPosition = ({ left, bottom }: FramePosition, frame: Size, window: Size): FramePosition => ({
  left: clamp(left, margin, Math.max(margin, window.width - frame.width - margin)),
  bottom: clamp(bottom, margin, Math.max(margin, window.height - frame.height - topMargin)),
});

/** The game keeps its aspect ratio, and the edges opposite to the handle stay in place. */
export function resizeFrame(
  start: FramePlacement,
  direction: ResizeDirection,
  dx: number,
  dy: number,
  { resolution, window, chrome }: FrameSurroundings,
): FramePlacement {
  const { left, bottom } = start.position;
  const isLeft = direction.includes('left');
  const isBottom = direction.includes('bottom');
  // A left handle enlarges the game when dx is negative, hence the sign. Handles without a
  // horizontal part give 0.
  const zoomByX = (isLeft ? -dx : direction.includes('right') ? dx : 0) / resolution.width;
  const zoomByY = (isBottom ? dy : direction.includes('top') ? -dy : 0) / resolution.height;
  const before = getGameAreaSize(resolution, start.zoomFactor);
  // The axis with the larger change decides: 10 of 1000 pixels and 50 of 500 give 0.01 and 0.1,
  // and 0.1 is added. The room reaches from the edge that stays to the margin on the side that
  // moves.
  const zoomFactor = clampZoom(
    start.zoomFactor + (Math.abs(zoomByX) >= Math.abs(zoomByY) ? zoomByX : zoomByY),
    resolution,
    {
      width: isLeft ? before.width + left - margin : window.width - margin - left - chrome.width,
      height: isBottom ? before.height + bottom - margin : window.height - topMargin - bottom - chrome.height,
    },
  );
  // The edge moves by the difference of the rounded sizes, so the opposite edge stays on its exact
  // pixel.
  const after = getGameAreaSize(resolution, zoomFactor);
  return {
    zoomFactor,
    position: {
      left: isLeft ? left + before.width - after.width : left,
      bottom: isBottom ? bottom + before.height - after.height : bottom,
    },
  };
}
