export interface Size {
  width: number;
  height: number;
}

/** A tiny window would give an unbounded resolution. */
const longestSide = 8192;

/** How large the game is on a window of a given size, by the mode that its project chose. */
export function adaptResolution(mode: string, game: Size, window: Size): Size {
  if (!(window.width > 0 && window.height > 0 && game.width > 0 && game.height > 0)) return game;
  const ratio = window.width / window.height;
  const wider = { width: Math.min(longestSide, Math.round(game.height * ratio)), height: game.height };
  const higher = { width: game.width, height: Math.min(longestSide, Math.round(game.width / ratio)) };
  if (mode === 'adaptWidth') return wider;
  if (mode === 'adaptHeight') return higher;
  if (mode === 'scaleOuter') return ratio > game.width / game.height ? wider : higher;
  return game;
}

/** The largest size of the same aspect ratio that fits in the window. */
export function fitInside(game: Size, window: Size): Size {
  const scale = Math.min(window.width / game.width, window.height / game.height);
  return { width: game.width * scale, height: game.height * scale };
}
