/** Search and replace in the sheet, and showing what the search in the whole project found. */
import type { BaseEvent, GetShownText, VectorEventsSearchResult } from '@core/library';
import { getEventAtPath } from '@editor/project/events/getEventAtPath';
import { mapVector } from '@editor/project/mapFor';
import type { EventsSearchFilters } from '@editor/workbench/EditorContainer';
import { locateEvents } from '../model/eventContexts';
import type { Sheet } from '../model/Sheet';
import type { SearchForm } from '../model/SheetState';
import { editEvents } from './history';

/**
 * How long, in milliseconds, scrollToEventPath leaves its event marked.
 */
const navigationHighlightMs = 3000;

/**
 * Every change marks the results as outdated, even one that leaves the text alone, so the next
 * searchOrGoToNextResult runs a new search instead of stepping through the old results. The old
 * highlight stays until that search replaces it.
 */
export const changeSearchForm = (sheet: Sheet, changes: Partial<SearchForm>): void =>
  sheet.store.update(({ searchForm }) => ({
    searchForm: { ...searchForm, ...changes },
    areSearchResultsDirty: true,
  }));

/**
 * The vector lives in the memory of the core library, which JavaScript doesn't collect, so it has
 * to be deleted by hand. The events must be read out first: the vector can't be used after
 * delete().
 */
function takeEvents(results: VectorEventsSearchResult): BaseEvent[] {
  const events = mapVector(results, (result) => result.getEvent());
  results.delete();
  return events;
}

/**
 * A null focusOffset means that no result has been visited yet, which lets goToSearchResult start
 * from the selection instead of from the first result.
 */
function showResults(sheet: Sheet, results: BaseEvent[]): void {
  const { searchText: text, matchCase } = sheet.state.searchForm;
  sheet.store.update({
    searchHighlight: { results, focusOffset: null, text, matchCase, isProjectWide: false },
  });
}

/** Searches if the results are outdated, else goes to the next one. */
export function searchOrGoToNextResult(sheet: Sheet, getShownText?: GetShownText): void {
  const { searchForm: form, areSearchResultsDirty } = sheet.state;
  if (!form.searchText) return;
  if (!areSearchResultsDirty) {
    goToSearchResult(sheet, 1);
    return;
  }
  const results = vn.EventsRefactorer.searchInEvents(
    sheet.project.getCurrentPlatform(),
    sheet.events,
    form.searchText,
    form.matchCase,
    form.searchInConditions,
    form.searchInActions,
    form.searchInEventStrings,
    form.tab === 'search-in-event-sentences',
    form.searchInInstructionNames,
    getShownText,
  );
  showResults(sheet, takeEvents(results));
  // From here on, calls with an unchanged form step through these results. The first call
  // highlights, the second goes to the starting result, the third to the one after it.
  sheet.store.update({ areSearchResultsDirty: false });
}

export function replaceInEvents(sheet: Sheet, replaceText: string): void {
  // An empty search text would have nothing to look for, so it leaves both the events and the
  // highlight as they are.
  const form = sheet.state.searchForm;
  if (!form.searchText) return;
  const objects = sheet.project.getObjects();
  const events = takeEvents(
    vn.EventsRefactorer.replaceStringInEvents(
      objects,
      sheet.scope.layout?.getObjects() ?? objects,
      sheet.events,
      form.searchText,
      replaceText,
      form.matchCase,
      form.searchInConditions,
      form.searchInActions,
      form.searchInEventStrings,
    ),
  );
  // Only a replacement that changed something counts as an edit. The highlight is set in both
  // cases, so after no match it holds an empty list.
  if (events.length > 0) editEvents(sheet, { events });
  showResults(sheet, events);
}

/** The first result at or after the first selected event. */
function getStartingOffset(sheet: Sheet, results: readonly BaseEvent[]): number {
  const [selected] = sheet.selection.selectedEvents;
  if (!selected) return 0;
  // The selected event is located along with the results to learn its place among them. With
  // results A and C and a selected B between them, inOrder is A, B, C, so next is C and the offset
  // is 1. With nothing after the selection, next is undefined and the search starts over at 0.
  const inOrder = locateEvents(sheet.events, [selected, ...results]).map(({ event }) => event);
  const next = results.includes(selected) ? selected : inOrder[inOrder.indexOf(selected) + 1];
  return next ? results.indexOf(next) : 0;
}

/**
 * The step doesn't count on the first visit, when focusOffset is null: the selection decides then.
 */
export function goToSearchResult(sheet: Sheet, step: 1 | -1): void {
  const highlight = sheet.state.searchHighlight;
  if (!highlight?.results.length) return;
  // Adding the length before the remainder keeps a step back from going negative. With 5 results,
  // going back from 0 gives (0 - 1 + 5) % 5 = 4, and going on from 4 gives (4 + 1 + 5) % 5 = 0.
  const { results } = highlight;
  const focusOffset =
    highlight.focusOffset === null
      ? getStartingOffset(sheet, results)
      : (highlight.focusOffset + step + results.length) % results.length;
  sheet.store.update({ searchHighlight: { ...highlight, focusOffset } });
  sheet.reveal({ event: results[focusOffset]! });
}

export function toggleSearchPanel(sheet: Sheet): void {
  // Read before anything changes, because closing the panel sets searchHighlight to null and the
  // branch below still needs the old one.
  const { showSearchPanel, searchForm, areSearchResultsDirty, searchHighlight } = sheet.state;
  // An open panel with current results stays open and only gets the focus. It closes when its text
  // is empty or its results are outdated.
  if (!showSearchPanel)
    sheet.store.update({ showSearchPanel: true, searchHighlight: null, areSearchResultsDirty: true });
  else if (searchForm.searchText && !areSearchResultsDirty) sheet.searchFocusRequested.emit();
  else {
    closeSearchPanel(sheet);
    // Results of a project-wide search outlive the panel; clearGlobalSearchResults removes them.
    if (searchHighlight?.isProjectWide) sheet.store.update({ searchHighlight });
  }
}

export function closeSearchPanel(sheet: Sheet): void {
  sheet.focus();
  sheet.store.update({ showSearchPanel: false, searchHighlight: null });
}

export function setGlobalSearchResults(
  sheet: Sheet,
  eventPaths: number[][],
  focusedEventPath: number[],
  searchText: string,
  filters: EventsSearchFilters,
): void {
  // A path that leads to no event is dropped, because flatMap flattens the empty array away. The
  // Set removes events found by several paths and keeps the order of their first appearance.
  const results = [...new Set(eventPaths.flatMap((path) => getEventAtPath(sheet.events, path) ?? []))];
  // indexOf gives -1 when the focused event isn't among the results, which becomes 0, the first
  // result.
  const focusOffset = Math.max(0, results.indexOf(getEventAtPath(sheet.events, focusedEventPath)!));
  // This also marks the results as outdated, so a search started from the panel looks through this
  // sheet again.
  changeSearchForm(sheet, { ...filters, searchText, tab: 'search-in-event-sentences' });
  const { matchCase } = filters;
  sheet.store.update({
    showSearchPanel: true,
    navigationHighlightEvent: null,
    searchHighlight: { results, focusOffset, text: searchText, matchCase, isProjectWide: true },
  });
  // Undefined when none of the paths led to an event; the panel opens all the same.
  const event = results[focusOffset];
  if (event) sheet.reveal({ event });
}

export function clearGlobalSearchResults(sheet: Sheet): void {
  if (sheet.state.searchHighlight?.isProjectWide) sheet.store.update({ searchHighlight: null });
}

export function scrollToEventPath(sheet: Sheet, path: number[]): void {
  const event = getEventAtPath(sheet.events, path);
  if (!event) return;
  sheet.store.update({ navigationHighlightEvent: event });
  sheet.reveal({ event });
  setTimeout(() => {
    // Another call may have marked a different event in the meantime, and this timer must not
    // clear that mark.
    if (sheet.state.navigationHighlightEvent === event)
      sheet.store.update({ navigationHighlightEvent: null });
  }, navigationHighlightMs);
}
