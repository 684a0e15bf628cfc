import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { assertDrawable } from '@foundation/images/assertDrawable';
import { decodeEscapes } from '@foundation/images/countSvgElements';
import { isPublishedFile } from '@foundation/services/serviceUrls';
import { useEffect, useState } from 'react';

/** As many as the largest texture that canvases take. */
const mostPixels = 8192 * 8192;

/**
 * How far it is known that the browser can draw an image without freezing the page. An unread one may be an SVG that
 * repeats its parts without end. An unmeasured one may load, but not be painted.
 */
export type ImageState = 'unread' | 'unmeasured' | 'drawable' | 'refused';

/** By the URL of images from outside: what is known of them. */
const knownStates = new Map<string, ImageState>();

function getFirstState(src: string): ImageState {
  if (/^data:/i.test(src)) {
    if (!/^data:[^,]*svg/i.test(src)) return 'unmeasured';
    // Reading the editor's own icons, which are simple, would take longer than showing them.
    return /base64|href|url|style|[&\\]/i.test(decodeEscapes(src)) ? 'unread' : 'drawable';
  }
  if (/^blob:/i.test(src)) return 'unread';
  // A URL that no browser can load may be half typed.
  if (!/^https?:/i.test(src) || !URL.canParse(src)) return 'drawable';
  const { origin, pathname } = new URL(src);
  if (origin === location.origin || isPublishedFile(src)) return 'drawable';
  // The page's server tells images apart by their names.
  return origin.endsWith('.localhost') && !/\.svgz?$/i.test(pathname) ? 'unmeasured' : 'unread';
}

export function getImageState(src: string): ImageState {
  const state = knownStates.get(src) ?? getFirstState(src);
  knownStates.set(src, state);
  return state;
}

export function useDrawableImage(src = ''): {
  state: ImageState;
  /** To call once the image has loaded. */
  measure(image: HTMLImageElement): void;
} {
  // Not remembered for longer: a server may only have been out of reach.
  const [refusedSrc, setRefusedSrc] = useState<string | null>(null);
  const [, setLatest] = useState('');
  const state = src && src === refusedSrc ? 'refused' : getImageState(src);
  const remember = (known: ImageState): void => {
    knownStates.set(src, known);
    setLatest(`${known} ${src}`);
  };
  const refuse = (reason: unknown): void => {
    // The rest of a local file's URL holds a secret.
    const name = src.replace(/^[^?#]*\/|[?#].*$/gs, '').slice(0, 100);
    console.error(`The image ${name} isn't shown:`, reason);
    setRefusedSrc(src);
  };
  const read = useStableCallback(() => assertDrawable(src).then(() => remember('unmeasured'), refuse));
  useEffect(() => {
    if (src && state === 'unread') void read();
  }, [src, state, read]);
  return {
    state,
    measure({ naturalWidth: width, naturalHeight: height }) {
      if (width * height > mostPixels) refuse(`it has ${width} × ${height} pixels`);
      else if (state === 'unmeasured') remember('drawable');
    },
  };
}
