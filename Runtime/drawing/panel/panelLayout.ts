import type { PanelMargins } from '../../engine';

export interface Piece {
  /** Which part of the image, and where on the panel. */
  readonly from: { x: number; y: number; width: number; height: number };
  readonly to: { x: number; y: number; width: number; height: number };
}

interface Span {
  start: number;
  size: number;
}

/** Start, middle and end of one direction. Margins that don't fit share the space in proportion. */
function split(size: number, startMargin: number, endMargin: number): [Span, Span, Span] {
  const margins = startMargin + endMargin;
  const start = size < margins ? (size * startMargin) / margins : startMargin;
  const end = size < margins ? size - start : endMargin;
  return [
    { start: 0, size: start },
    { start, size: Math.max(0, size - start - end) },
    { start: size - end, size: end },
  ];
}

/** Cuts an image into nine pieces, of which only the middle ones grow with the panel. Row by row. */
export function layOutPanel(
  image: { width: number; height: number },
  panel: { width: number; height: number },
  margins: PanelMargins,
): Piece[] {
  const clamp = (margin: number, most: number) => Math.min(Math.max(0, margin), most);
  const left = clamp(margins.left, image.width);
  const right = clamp(margins.right, image.width - left);
  const top = clamp(margins.top, image.height);
  const bottom = clamp(margins.bottom, image.height - top);
  const columns = split(panel.width, left, right);
  const rows = split(panel.height, top, bottom);
  const imageColumns = split(image.width, left, right);
  const imageRows = split(image.height, top, bottom);
  return rows.flatMap((row, y) =>
    columns.map((column, x) => ({
      from: {
        x: imageColumns[x]!.start,
        y: imageRows[y]!.start,
        width: imageColumns[x]!.size,
        height: imageRows[y]!.size,
      },
      to: { x: column.start, y: row.start, width: column.size, height: row.size },
    })),
  );
}
