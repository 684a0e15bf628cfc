export interface Size {
  width: number;
  height: number;
}

/** A tiny window would give an unbounded resolution. */
const longestSide = 8192;

/**
 * Rounds up to a size that has as many pixels more on one side as on the other. If it had an odd number more, everything
 * would lie between two pixels, and be blurred.
 */
const extend = (original: number, size: number): number =>
  Math.min(longestSide, original + 2 * Math.ceil((size - original) / 2 - 0.01));

/** How large the game is on a window of a given size, by the mode that its project chose. */
export function adaptResolution(mode: string, game: Size, window: Size): Size {
  if (!(window.width > 0 && window.height > 0 && game.width > 0 && game.height > 0)) return game;
  const ratio = window.width / window.height;
  const wider = { width: extend(game.width, game.height * ratio), height: game.height };
  const higher = { width: game.width, height: extend(game.height, game.width / ratio) };
  if (mode === 'adaptWidth') return wider;
  if (mode === 'adaptHeight') return higher;
  if (mode === 'scaleOuter') return ratio > game.width / game.height ? wider : higher;
  return game;
}

/** The largest size of the same aspect ratio that fits in the window, but for the pixels that were added by rounding. */
export function fitInside(game: Size, window: Size): Size {
  const scales = [window.width / game.width, window.height / game.height];
  const filling = Math.max(...scales);
  const isNearly = Math.max(game.width - window.width / filling, game.height - window.height / filling) < 2;
  const scale = isNearly ? filling : Math.min(...scales);
  return { width: game.width * scale, height: game.height * scale };
}
