import type { BaseEvent } from '@core/library';
import type { Sheet } from '../model/Sheet';
import { emptyEventsSelection, eventsSelectionOf } from '../model/selection';

export const selectAllEvents = (sheet: Sheet): void => sheet.select(eventsSelectionOf(sheet.events.events));

export const deselectAll = (sheet: Sheet): void => sheet.select(emptyEventsSelection);

export function setFolded(sheet: Sheet, event: BaseEvent, isFolded: boolean): void {
  event.setFolded(isFolded);
  sheet.refresh([event]);
}

export function collapseAll(sheet: Sheet): void {
  vn.EventsListUnfolder.foldAll(sheet.events);
  sheet.refresh();
}

/** Levels count from 0; -1 is every level. */
export function expandToLevel(sheet: Sheet, level: number): void {
  vn.EventsListUnfolder.unfoldToLevel(sheet.events, level);
  sheet.refresh();
}
