/*
 * Changes which events are selected and which are folded. Each function here ends in a new
 * selection given to sheet.select, or passes through deselectHidden to get one. Folding changes
 * the events first, then drops what became hidden from the selection, then refreshes the sheet.
 */
import type { BaseEvent } from '@core/library';
import type { Sheet } from '../model/Sheet';
import { emptyEventsSelection, eventsSelectionOf, filterSelection } from '../model/selection';
import { flattenEventsTree } from '../tree/rows';

export const selectAllEvents = (sheet: Sheet): void => sheet.select(eventsSelectionOf(sheet.events.events));

export const deselectAll = (sheet: Sheet): void => sheet.select(emptyEventsSelection);

/** What a folded event hides isn't selected any more: keys would change it unseen. */
export function deselectHidden(sheet: Sheet): void {
  // Reads the current folding, so callers must fold or unfold before calling this.
  const shown = new Set(flattenEventsTree(sheet.events).map(({ event }) => event));
  const isShown = (event: BaseEvent) => shown.has(event);
  // An instruction stays selected only while the event that holds it is shown.
  sheet.select(filterSelection(sheet.selection, isShown, ({ event }) => isShown(event)));
}

export function setFolded(sheet: Sheet, event: BaseEvent, isFolded: boolean): void {
  event.setFolded(isFolded);
  deselectHidden(sheet);
  sheet.refresh([event]);
}

export function collapseAll(sheet: Sheet): void {
  vn.EventsListUnfolder.foldAll(sheet.events);
  deselectHidden(sheet);
  sheet.refresh();
}

/** Levels count from 0; -1 is every level. */
export function expandToLevel(sheet: Sheet, level: number): void {
  vn.EventsListUnfolder.unfoldToLevel(sheet.events, level);
  deselectHidden(sheet);
  sheet.refresh();
}
