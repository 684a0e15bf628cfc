import { box, flat, ink, line, type Picture, picture } from './draw';

/** A bar that fills up: what is in it is as long as the game wants, and is behind the frame. */
export const gauges: Readonly<Record<string, Picture>> = {
  gauge_frame: picture(
    320,
    36,
    line(box(4, 4, 312, 28, 14), ink, 8),
    line(box(4, 4, 312, 28, 14), '#ffffff', 3),
  ),
  gauge_yellow: picture(
    16,
    24,
    flat(box(0, 0, 16, 24), '#ffc52e'),
    flat(box(0, 0, 16, 9), '#ffe27a'),
    flat(box(0, 19, 16, 5), '#f09a1c'),
  ),
};
