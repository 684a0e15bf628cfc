/*
 * Images are drawn as SVG and rendered once. What belongs to the foreground has a dark outline and a shade on its lower
 * right side; backgrounds have neither, so that nobody takes them for something to stand on.
 */

/** An image under the name of its file. */
export interface Picture {
  readonly width: number;
  readonly height: number;
  readonly content: string;
}

export const ink = '#2b2a4c';

export const picture = (width: number, height: number, ...content: string[]): Picture => ({
  width,
  height,
  content: content.join(''),
});

/** The outline of an ellipse. */
export const oval = (x: number, y: number, radiusX: number, radiusY = radiusX): string =>
  `M${x - radiusX} ${y}a${radiusX} ${radiusY} 0 1 0 ${2 * radiusX} 0a${radiusX} ${radiusY} 0 1 0 ${-2 * radiusX} 0z`;

/** The outline of a rectangle with round corners. */
export const box = (x: number, y: number, width: number, height: number, radius = 0): string => {
  const corner = (toX: number, toY: number) => `a${radius} ${radius} 0 0 1 ${toX} ${toY}`;
  return [
    `M${x + radius} ${y}h${width - 2 * radius}${corner(radius, radius)}`,
    `v${height - 2 * radius}${corner(-radius, radius)}`,
    `h${2 * radius - width}${corner(-radius, -radius)}`,
    `v${2 * radius - height}${corner(radius, -radius)}z`,
  ].join('');
};

/** Makes a color lighter (above 0) or darker (below 0). */
export function tone(color: string, amount: number): string {
  const target = amount > 0 ? [255, 250, 235] : [30, 24, 70];
  const channels = [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));
  const mixed = channels.map((value, index) =>
    Math.round(value + (target[index]! - value) * Math.abs(amount))
      .toString(16)
      .padStart(2, '0'),
  );
  return `#${mixed.join('')}`;
}

export const flat = (outline: string, color: string, opacity = 1): string =>
  `<path d="${outline}" fill="${color}" opacity="${opacity}"/>`;

export const line = (path: string, color = ink, width = 3): string =>
  `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;

let clips = 0;
/** Clips content to an outline. */
export function inside(outline: string, ...content: string[]): string {
  const id = `clip${++clips}`;
  return `<clipPath id="${id}"><path d="${outline}"/></clipPath><g clip-path="url(#${id})">${content.join('')}</g>`;
}

/** A shape with its shade and outline. What is drawn on it stays inside. */
export function solid(outline: string, color: string, onIt = '', shade = 5): string {
  return [
    inside(
      outline,
      flat(outline, tone(color, -0.28)),
      moved(-shade * 0.7, -shade, flat(outline, color)),
      onIt,
    ),
    line(outline),
  ].join('');
}

export const moved = (x: number, y: number, ...content: string[]): string =>
  `<g transform="translate(${x} ${y})">${content.join('')}</g>`;
export const turned = (angle: number, x: number, y: number, ...content: string[]): string =>
  `<g transform="rotate(${angle} ${x} ${y})">${content.join('')}</g>`;
export const scaled = (x: number, y: number, ...content: string[]): string =>
  `<g transform="scale(${x} ${y})">${content.join('')}</g>`;

/** The same drawing in another size, as sharp as before. */
export const enlarged = ({ width, height, content }: Picture, times: number): Picture =>
  picture(width * times, height * times, scaled(times, times, content));

/** A specular highlight. */
export const shine = (x: number, y: number, radiusX: number, radiusY = radiusX, angle = -30): string =>
  turned(angle, x, y, flat(oval(x, y, radiusX, radiusY), '#ffffff', 0.55));

export const eye = (x: number, y: number, size: number, lookX = 0.25, lookY = 0): string =>
  [
    flat(oval(x, y, size, size * 1.12), '#ffffff'),
    line(oval(x, y, size, size * 1.12), ink, 2),
    flat(oval(x + size * lookX, y + size * lookY, size * 0.55, size * 0.65), ink),
    flat(oval(x + size * lookX - size * 0.15, y + size * lookY - size * 0.25, size * 0.18), '#ffffff'),
  ].join('');

/** Seeded random numbers, so that images only change when their drawing code does. */
export function makeRandom(seed: number): (from: number, to: number) => number {
  let state = seed;
  return (from, to) => {
    state = (state * 1103515245 + 12345) % 2147483648;
    return from + ((to - from) * state) / 2147483648;
  };
}
