/*
 * Checks the texts and bar lengths that the profiler shows, with small measures whose figures can
 * be worked out by hand.
 */
import { expect, test } from 'vitest';
import { buildMeasuresRows, buildProfilerSummary } from './profilerFigures';

test('the summary only has cards for what was measured', () => {
  const summarize = (time: number) =>
    buildProfilerSummary({
      framesAverageMeasures: { time },
      stats: { framesCount: 9, texturesCount: 4, shaderProgramsCount: null },
    }).map(({ value }) => value);
  // The missing geometry count reads as 0 beside the 4 textures, while the null shader count gets
  // no card.
  expect(summarize(20)).toEqual(['9', '20 ms', '0 / 4']);
  expect(summarize(0)).toEqual(['9', '0 / 4']);
});

test('sections of the same name collapse separately, and bars stop at the whole', () => {
  const group = (time: number) => ({
    time,
    subsections: { Inner: { time: 0, subsections: { Leaf: { time: 1 } } } },
  });
  // The path contains the parent's name, so the Inner below A is collapsed while the one below B
  // still shows its Leaf.
  const rows = buildMeasuresRows({ time: 10, subsections: { A: group(5), B: group(12) } }, ['>0.A>1.Inner']);
  expect(
    rows.map((row) => [row.name, row.time, row.percentOfParent, row.percentOfTotal, row.share].join(' ')),
  ).toEqual([
    'All 10.00ms 100.0% 100.0% 100',
    'A 5.00ms 50.0% 50.0% 50',
    'Inner ? - - 0',
    'B 12.00ms 120.0% 120.0% 100',
    'Inner ? - - 0',
    'Leaf 1.00ms 100.0% 10.0% 10',
  ]);
});
