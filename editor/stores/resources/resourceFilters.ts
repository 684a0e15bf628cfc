/** What users filter sounds and fonts by. */
import type { StoreResource } from '@editor/services/asset';
import { Store } from '@foundation/Store';
import type { SearchFilter } from '@ui/search/TagFilter';

type ResourceFilter = SearchFilter<StoreResource>;

/** In seconds. */
export class DurationFilter implements ResourceFilter {
  static readonly durationMarks = [0, 2, 5, 20, 60, 300, 1800];

  constructor(
    readonly durationMin = 0,
    readonly durationMax = 1800,
  ) {}
  getPertinence({ metadata }: StoreResource): number {
    const duration = metadata?.duration ?? 0;
    return this.durationMin <= duration && duration <= this.durationMax ? 1 : 0;
  }
  hasFilters(): boolean {
    return this.durationMin !== 0 || this.durationMax !== 1800;
  }
}

export class AudioTypeFilter implements ResourceFilter {
  constructor(readonly type: string | null = null) {}
  getPertinence({ metadata }: StoreResource): number {
    return this.type === null || metadata?.type === this.type ? 1 : 0;
  }
  hasFilters(): boolean {
    return this.type !== null;
  }
}

/** Keeps fonts for all of these languages, also those that have only a part of an alphabet. */
export class AlphabetSupportFilter implements ResourceFilter {
  constructor(readonly alphabets: readonly string[] = []) {}
  getPertinence({ metadata }: StoreResource): number {
    const supported = metadata?.supportedAlphabets?.map((code) => code.replace('_limited', '')) ?? [];
    return this.alphabets.every((code) => supported.includes(code)) ? 1 : 0;
  }
  hasFilters(): boolean {
    return this.alphabets.length > 0;
  }
}

const makeResourceFilters = () => ({
  durationFilter: new DurationFilter(),
  audioTypeFilter: new AudioTypeFilter(),
  alphabetSupportFilter: new AlphabetSupportFilter(),
});

/** What the user has chosen. It survives closing the store. */
export class ResourceFilterChoices extends Store<ReturnType<typeof makeResourceFilters>> {
  constructor() {
    super(makeResourceFilters());
  }
  clearAllFilters = (): void => this.update(makeResourceFilters());
}
