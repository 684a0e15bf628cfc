/** Where the brushes put instances. */
import { mapFor } from '@editor/project/mapFor';
import { add, type Vector } from '../boxes';

/**
 * The two random brushes share the default case of layOut and differ there in whether the
 * direction may leave the flat plane.
 */
export type PositioningBrush = 'point' | 'line' | 'grid' | 'random_in_circle' | 'random_in_sphere';

export interface Stroke {
  start: Vector;
  end: Vector;
  radius: number;
  /** 0 or absent: as many as suit the stroke. */
  rowCount?: number;
  columnCount?: number;
}

/** The part of `length` at which one of `count` evenly spread items lies. */
const spread = (length: number, index: number, count: number): number =>
  count > 1 ? (length * index) / (count - 1) : 0;

/**
 * Fills row by row from the start corner: index 7 with 6 columns lands in row 1, column 1.
 */
function layOutGrid({ start, end, rowCount, columnCount }: Stroke, count: number): Vector[] {
  const [width = 0, height = 0] = add(end, start, -1);
  // Follows the proportions of the stroke. For 12 instances on 300 by 100, sqrt(12 * 3) gives 6
  // columns, hence 2 rows. A flat stroke would divide by zero, so the next lines replace the
  // result with a single row or column.
  let fittingColumns = Math.max(1, Math.round(Math.sqrt(count * Math.abs(width / height))));
  if (height === 0) fittingColumns = count;
  else if (width === 0) fittingColumns = 1;
  const columns = columnCount || fittingColumns;
  let fittingRows = Math.ceil(count / columns);
  if (height === 0) fittingRows = 1;
  else if (width === 0) fittingRows = count;
  const rows = rowCount || fittingRows;
  return mapFor(0, count, (index) =>
    add(start, [spread(width, index % columns, columns), spread(height, Math.floor(index / columns), rows)]),
  );
}

/**
 * Gives a vector of length 1. Drawing z evenly and shrinking the flat part to match spreads
 * directions evenly over the sphere, without crowding at the poles.
 */
function getRandomDirection(isSpatial: boolean): Vector {
  const azimuth = 2 * Math.PI * Math.random();
  const z = isSpatial ? 2 * Math.random() - 1 : 0;
  const flat = Math.sqrt(1 - z * z);
  return [flat * Math.cos(azimuth), flat * Math.sin(azimuth), z];
}

export function layOut(brush: PositioningBrush, stroke: Stroke, count: number): Vector[] {
  const { start, end, radius } = stroke;
  switch (brush) {
    case 'point':
      return mapFor(0, count, () => start);
    case 'line':
      // Three instances from 0 to 100 land at 0, 50 and 100, while a single one stays at the
      // start.
      return mapFor(0, count, (index) =>
        add(
          start,
          add(end, start, -1).map((length) => spread(length, index, count)),
        ),
      );
    case 'grid':
      return layOutGrid(stroke, count);
    default:
      return mapFor(0, count, () =>
        add(start, getRandomDirection(brush === 'random_in_sphere'), Math.random() * radius),
      );
  }
}
