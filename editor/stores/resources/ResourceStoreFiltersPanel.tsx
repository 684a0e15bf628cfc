/*
 * Shows the filter controls for sounds or fonts and writes each change to the shared filter store,
 * as a new filter object in place of the old one. Durations are kept in seconds, but the slider
 * works with their logarithms, so values are converted on the way in and on the way out.
 */
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { formatDurationInSeconds } from '@foundation/text/formatDurationInSeconds';
import {
  ChoiceFilterSection,
  MultipleChoiceFilterSection,
  RangeFilterSection,
} from '../filters/filterSections';
import { stores } from '../stores';
import { fontLanguages } from './fontLanguages';
import { AlphabetSupportFilter, AudioTypeFilter, DurationFilter } from './resourceFilters';

const { durationMarks } = DurationFilter;
/** Short sounds differ by seconds, and long ones by minutes. */
const toPosition = (seconds: number): number => (seconds === 0 ? 0 : Math.log10(seconds));
/**
 * Finds the mark at a position instead of computing a power of ten, which would bring rounding
 * errors. A mark of 60 lies at about 1.78 and is found within 0.01 of it; a position near no mark
 * gives 0. As 0 and 1 second share position 0, only the first of them in the marks can be found.
 */
const toSeconds = (position: number): number =>
  durationMarks.find((seconds) => Math.abs(toPosition(seconds) - position) < 0.01) ?? 0;
const formatDuration = (seconds: number): string =>
  formatDurationInSeconds(seconds, { noNullDuration: false });

export function ResourceStoreFiltersPanel({ resourceKind }: { resourceKind: 'audio' | 'font' }) {
  const { resourceFilters } = stores;
  const { durationFilter, audioTypeFilter, alphabetSupportFilter } = useStoreValue(
    resourceFilters,
    (state) => state,
  );
  if (resourceKind === 'font')
    return (
      <MultipleChoiceFilterSection
        title={t('Alphabet')}
        choices={fontLanguages}
        values={alphabetSupportFilter.alphabets}
        onChange={(codes) =>
          resourceFilters.update({ alphabetSupportFilter: new AlphabetSupportFilter(codes) })
        }
      />
    );
  // The choices are keyed by strings, so the empty key stands for no type and becomes null in the
  // filter. The slider ends at the last mark, which therefore has to be the longest.
  return (
    <>
      <ChoiceFilterSection
        title={t('Audio type')}
        choices={{ '': t('All'), music: t('Music'), sound: t('Sound') }}
        value={audioTypeFilter.type ?? ''}
        onChange={(type) => resourceFilters.update({ audioTypeFilter: new AudioTypeFilter(type || null) })}
      />
      <RangeFilterSection
        title={t('Duration')}
        min={0}
        max={toPosition(durationMarks.at(-1)!)}
        step={null}
        marks={durationMarks.map((seconds) => ({
          value: toPosition(seconds),
          label: seconds < 60 ? String(seconds) : formatDuration(seconds),
        }))}
        valueLabelFormat={(position) => formatDuration(toSeconds(position))}
        range={[toPosition(durationFilter.durationMin), toPosition(durationFilter.durationMax)]}
        setRange={([low, high]) =>
          resourceFilters.update({ durationFilter: new DurationFilter(toSeconds(low), toSeconds(high)) })
        }
      />
    </>
  );
}
