/** Colours as six-digit hexadecimal strings. */
const channels = (color: string) =>
  [1, 3, 5].map((start) => Number.parseInt(color.slice(start, start + 2), 16));

const fromChannels = (values: number[]) =>
  `#${values.map((value) => Math.round(value).toString(16).padStart(2, '0')).join('')}`;

/** Lightens a colour: moves every channel by the given fraction towards white. */
export const lighten = (color: string, part: number) =>
  fromChannels(channels(color).map((value) => value + (255 - value) * part));

/** Darkens a colour: reduces every channel by the given fraction. */
export const darken = (color: string, part: number) =>
  fromChannels(channels(color).map((value) => value * (1 - part)));

/** `#ece8df` at 6 % gives `rgba(236, 232, 223, 0.06)`. */
export const translucent = (color: string, alpha: number) => `rgba(${channels(color).join(', ')}, ${alpha})`;
