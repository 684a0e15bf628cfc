export type GuideTargetQuery =
  | string
  | { selector: string; preferLast: boolean }
  /** The row, tab or button with this text, ignoring case. */
  | { within: string; text: string; exact?: boolean; maxHeight?: number };

export type GuideActionId = 'project-manager' | 'events' | 'preview' | 'share';

export interface CopyChip {
  label: string;
  value: string;
}

/** One highlight. */
export interface GuideStep {
  id: string;
  title: string;
  calloutText: string;
  /** The first one that is on the screen is highlighted. */
  targetQueries: readonly GuideTargetQuery[];
  action?: { id: GuideActionId; label: string };
  /** Offers to type this into the search field of the open dialog. */
  searchFillValue?: string;
  copyChips?: readonly CopyChip[];
}

export const sceneEventsTab = '[data-type="layout-events"]';
