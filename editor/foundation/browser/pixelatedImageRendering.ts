let rendering: 'crisp-edges' | 'pixelated' | undefined;

/** The style that shows pixel art with sharp pixels. */
export function getPixelatedImageRendering(): 'crisp-edges' | 'pixelated' {
  rendering ??= CSS.supports('image-rendering', 'crisp-edges') ? 'crisp-edges' : 'pixelated';
  return rendering;
}
