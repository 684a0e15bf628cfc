/*
 * Turns the profiler's measures into texts ready for display: cards for a summary, and rows for a
 * table of nested sections. Both builders leave their input unchanged and keep no state, so the
 * caller passes in which rows are collapsed. Missing figures are accepted and either left out or
 * shown as a placeholder.
 */
import { t } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';

export interface ProfilerMeasures {
  /** In milliseconds, per frame on average. */
  time?: number;
  /**
   * Sections by name, nested to whatever depth. The names become part of the rows' paths.
   */
  subsections?: Record<string, ProfilerMeasures>;
}

export interface ProfilerOutput {
  framesAverageMeasures?: ProfilerMeasures;
  stats?: {
    framesCount: number;
    averageDrawCallsCount?: number | null;
    averageTrianglesCount?: number | null;
    geometriesCount?: number | null;
    texturesCount?: number | null;
    shaderProgramsCount?: number | null;
    shaderProgramCompilationsCount?: number | null;
    framesWithShaderCompilationCount?: number | null;
  };
}

export interface ProfilerCard {
  label: string;
  value: string;
  note?: string;
}

/**
 * Rounds to one decimal, so 16.67 reads 16.7 in an English locale. A missing or non-finite value
 * gives a dash.
 */
const formatProfilerNumber = (value: number | null | undefined): string =>
  Number.isFinite(value) ? (Math.round(value! * 10) / 10).toLocaleString() : '—';

export function buildProfilerSummary({ framesAverageMeasures, stats }: ProfilerOutput): ProfilerCard[] {
  const format = formatProfilerNumber;
  const cards: ProfilerCard[] = [{ label: t('Frames collected'), value: format(stats?.framesCount) }];
  // A count of 0 is a measurement and gets a card; null and undefined get none.
  const addCount = (label: string, count: number | null | undefined, note?: string) => {
    if (typeof count === 'number') cards.push({ label, value: format(count), note });
  };

  const time = framesAverageMeasures?.time;
  // Skips a time of 0 as well as a missing one, which keeps 1000 / time finite. A time of 20 gives
  // 50 frames per second.
  if (time)
    cards.push({
      label: t('Average frame'),
      value: t('{0} ms', { 0: format(time) }),
      note: t('{0} frames per second', { 0: format(1000 / time) }),
    });
  if (!stats) return cards;
  const { geometriesCount, texturesCount, shaderProgramCompilationsCount } = stats;
  addCount(t('3D draw calls'), stats.averageDrawCallsCount, t('per frame, on average'));
  addCount(t('3D triangles'), stats.averageTrianglesCount, t('per frame, on average'));
  // One of the two counts is enough for the card; the other then shows as 0.
  if (typeof (geometriesCount ?? texturesCount) === 'number')
    cards.push({
      label: t('3D geometries / textures'),
      value: `${format(geometriesCount ?? 0)} / ${format(texturesCount ?? 0)}`,
      note: t('held by the renderer'),
    });
  addCount(t('Shader programs'), stats.shaderProgramsCount);
  addCount(
    t('Shaders compiled during the run'),
    shaderProgramCompilationsCount,
    shaderProgramCompilationsCount
      ? t('on {0} dropped frame(s) - see the console for what differed', {
          0: format(stats.framesWithShaderCompilationCount ?? 0),
        })
      : t('none, so no frame was spent compiling'),
  );
  return cards;
}

export interface MeasuresRow {
  /**
   * Tells apart sections of the same name, and is what collapsedPaths refers to.
   */
  path: string;
  name: string;
  depth: number;
  hasSubsections: boolean;
  time: string;
  percentOfParent: string;
  percentOfTotal: string;
  /** The length of the row's bar, from 0 to 100. */
  share: number;
}

/** Depth first, without the descendants of collapsed rows. */
export function buildMeasuresRows(root: ProfilerMeasures, collapsedPaths: readonly string[]): MeasuresRow[] {
  // Gives the row of a section, then the rows below it. A child's path adds its parent's depth and
  // its own name: Inner inside A becomes >0.A>1.Inner.
  function buildRows(
    name: string,
    measures: ProfilerMeasures,
    parent: ProfilerMeasures | null,
    depth: number,
    path: string,
  ): MeasuresRow[] {
    const time = Number(measures.time) || 0;
    // Falls back to 100 when there is nothing to compare with: the root has no parent, and a
    // parent may have no time.
    const percentOf = (whole: ProfilerMeasures | null) => (whole?.time ? (100 * time) / whole.time : 100);
    const formatPercentOf = (whole: ProfilerMeasures | null) =>
      time ? `${percentOf(whole).toFixed(1)}%` : '-';
    const subsections = Object.entries(measures.subsections ?? {});
    // A section can exceed the root: 12 ms out of 10 reads 120.0%, but its bar is clamped to 100.
    // Without a time, the row shows a question mark and dashes, and has no bar.
    return [
      {
        path,
        name,
        depth,
        hasSubsections: subsections.length > 0,
        time: time ? `${time.toFixed(2)}ms` : '?',
        percentOfParent: formatPercentOf(parent),
        percentOfTotal: formatPercentOf(root),
        share: time ? clamp(percentOf(root), 0, 100) : 0,
      },
      ...(collapsedPaths.includes(path) ? [] : subsections).flatMap(([childName, child]) =>
        buildRows(childName, child, measures, depth + 1, `${path}>${depth}.${childName}`),
      ),
    ];
  }
  return buildRows(t('All'), root, null, 0, '');
}
