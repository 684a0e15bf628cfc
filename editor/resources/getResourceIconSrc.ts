/*
 * Builds the icon of a resource as an SVG data URL, with an outline chosen by its kind, or a page
 * for kinds that have none.
 */
import type { Resource } from '@core/library';

const page = 'M14 3H7a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V8zM14 3v5h5';
/**
 * A closed square with round corners, which several outlines begin with. What is appended must
 * start with an absolute M, so that it is drawn as a separate shape.
 */
const frame = 'M6 4h12a2 2 0 0 1 2 2v12a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z';
const letter = 'M8 8h8M12 8v8';

/** Outlines on a canvas of 24 by 24. */
const outlines: Record<string, string> = {
  audio: 'M4 9v6h4l5 4V5L8 9zM16 9a4 4 0 0 1 0 6M18.5 6.5a8 8 0 0 1 0 11',
  image: `${frame}M4 17l5-5 4 4 2-2 5 5M15 9h.01`,
  font: 'M5 7V5h14v2M12 5v14M9 19h6',
  video: `${frame}M10 9l5 3-5 3z`,
  tilemap: 'M4 7l5-2 6 2 5-2v12l-5 2-6-2-5 2zM9 5v12M15 7v12',
  tileset: `${frame}M4 12h16M12 4v16`,
  bitmapFont: frame + letter,
  model3D: 'M12 3l8 4.5v9L12 21l-8-4.5v-9zM4 7.5l8 4.5 8-4.5M12 12v9',
  atlas: `${frame}M4 10h16M10 10v10M15 4v6M10 15h10`,
  spine: 'M12 3a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM12 7v7l-4 7M12 14l4 7M6 12l6-3 6 3',
  javascript: 'M8 7l-5 5 5 5M16 7l5 5-5 5M13.5 5l-3 14',
};

/** Black: `ListIcon` inverts it on dark themes. */
export function getResourceIconSrc(resource: Resource): string {
  const outline = outlines[resource.getKind()] ?? page;
  // The 24 units are shown at 96 pixels, four times as large, so the stroke of 1.5 becomes 6
  // pixels wide.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="96" height="96" viewBox="0 0 24 24" fill="none" stroke="#333" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"><path d="${outline}"/></svg>`;
  // Without the encoding, the # of the stroke colour would begin a URL fragment and cut the image
  // off.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
