// @vitest-environment happy-dom
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test } from 'vitest';
import { LessonItemsList } from './LessonItems';

test('a table has no more cells than its lesson has texts', async () => {
  // The 50 header cells and 2 + 50 × 1 body cells give the expected 50 and 52. Filling each row up
  // to the header's width would make 51 × 50 = 2550 body cells instead.
  const rows = [['a', 'b'], ...Array.from({ length: 50 }, () => ['x'])];
  const header = Array.from({ length: 50 }, () => 'title');
  const { container } = await renderWidget(<LessonItemsList items={[{ type: 'table', header, rows }]} />);
  expect(container.querySelectorAll('th')).toHaveLength(50);
  expect(container.querySelectorAll('td')).toHaveLength(52);
});
