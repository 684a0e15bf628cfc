/*
 * Checks that `RowsLayout` keeps what the user looks at in place while the rows around it change.
 * Each case applies one change to 100 rows and compares where row 52 stands in the viewport before
 * and after.
 */
import type { BaseEvent } from '@core/library';
import { expect, it } from 'vitest';
import { RowsLayout } from './RowsLayout';

/**
 * Each row needs an event object of its own, since rows are matched and measured by event. Without
 * conditions and actions, a row is estimated at 42 pixels.
 */
const makeRows = (count: number) => Array.from({ length: count }, () => ({ event: {} as BaseEvent }));
type Row = ReturnType<typeof makeRows>[number];

it.each<[string, (layout: RowsLayout<Row>, rows: Row[]) => void]>([
  ['rows above it are measured', (layout) => layout.measure(45, [300, 10, 80])],
  ['rows are inserted above it', (layout, rows) => layout.setRows([...makeRows(7), ...rows])],
  ['rows are deleted above it', (layout, rows) => layout.setRows(rows.slice(20))],
  ['the last row moves to the start', (layout, rows) => layout.setRows([rows[99]!, ...rows.slice(0, 99)])],
  [
    'the first row in view moves to the end',
    (layout, rows) => layout.setRows([...rows.toSpliced(50, 1), rows[50]!]),
  ],
])('keeps a row in place when %s', (_title, change) => {
  const [layout, rows] = [new RowsLayout<Row>(), makeRows(100)];
  layout.viewportHeight = 200;
  layout.setRows(rows);
  // Row 50 starts at 50 × 42 = 2100, so the viewport begins at 2105, and row 52 at 2184 is 79
  // pixels below its top.
  layout.top = layout.getOffset(50) + 5;
  const getPosition = () => layout.getOffset(layout.rows.indexOf(rows[52]!)) - layout.top;
  const before = getPosition();
  change(layout, rows);
  expect(getPosition()).toBe(before);
  // Neighbouring offsets differ by the height of a row, so a range that was shifted wrongly shows
  // up as a height nobody gave.
  const heights = layout.rows.map((_, index) => layout.getOffset(index + 1) - layout.getOffset(index));
  expect(heights.filter((height) => ![42, 300, 10, 80].includes(height))).toEqual([]);
});
