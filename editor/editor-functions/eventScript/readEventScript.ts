/** Chooses which events to show an agent, and how deep, so that their EventScript fits a budget of characters. */

import type { EventsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { makeTextFinder } from '@core/tables/textSearch';
import { getJsCodeEventExcerpt, type JsCodeExcerpt } from './codeExcerpts';
import {
  collectEventsByPath,
  type EventsByPath,
  findEventPathsByIdOrGroupName,
  getAncestorPaths,
  isDescendantEventPath,
  joinEventPath,
  toEventId,
} from './eventPaths';
import { closesCode, codeOpening } from './syntax';
import {
  attempt,
  describeHowToRead,
  type EventScriptRenderingError,
  getEventScriptEventParts,
  noEventScriptFormMarker,
  renderEventAsEventScript,
  renderEventScriptHeaderLine,
  renderSingleEventAsEventScript,
  unlimitedDepth,
} from './writeEventScript';

interface ReadOptions {
  eventsList: EventsList;
  /** Ids or group names. */
  eventIds?: readonly string[];
  /**
   * Blank text counts as no filter.
   */
  searchText?: string;
  objectNames?: readonly string[];
  /**
   * When left out, there is no limit if ids or filters are given; otherwise the depth is 1.
   */
  subEventsDepth?: number;
  maxChars: number;
  /**
   * Matters only when the first selected event is a `js` event too large to be shown, and an
   * excerpt of its code is returned instead.
   */
  jsFromLine?: number;
}

interface ReadResult {
  text: string;
  /**
   * The events that the text shows, at least in part. Those left out for lack of room are named in
   * the notes instead.
   */
  selectedEventIds: string[];
  jsCodeExcerpt?: JsCodeExcerpt;
  truncated: boolean;
  notes: string[];
  renderingErrors: EventScriptRenderingError[];
}

/**
 * The characters that may stand next to a whole word. Any other, such as a letter, a digit or `_`,
 * makes it part of a longer word.
 */
const separators = ' \n\r,."()[]{}+-<>?^=:!/*~%#|&$;@\\\'`';

/**
 * Finds "Coin" in "Delete(Coin)" but not in "CoinBox". An empty word is never found.
 */
function containsWholeWord(text: string, word: string): boolean {
  if (!word) return false;
  // Beyond the ends of the text, charAt returns '', which every string includes.
  const isSeparator = (at: number) => separators.includes(text.charAt(at));
  // Goes on after an occurrence inside a longer word, since a later one may stand alone, as in
  // "CoinBox, Coin".
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1))
    if (isSeparator(at - 1) && isSeparator(at + word.length)) return true;
  return false;
}

const listIds = (paths: readonly string[], max: number) =>
  paths.slice(0, max).map(toEventId).join(', ') + (paths.length > max ? ', ...' : '');

/** Selected events are written in full, their ancestors as one line, and each run of other events as a comment. */
function renderSelectedEventsAsEventScript(
  root: EventsList,
  paths: readonly string[],
  subEventsDepth: number,
  renderingErrors: EventScriptRenderingError[],
  maxChars: number,
): string {
  const selected = new Set(paths);
  // The events on the way down to a selected one. `renderList` goes into these only, so a selected
  // event missing from this chain would never be reached.
  const ancestors = new Set(paths.flatMap(getAncestorPaths));
  let text = '';
  const write = (lines: string) => {
    text += text ? `\n${lines}` : lines;
  };
  const renderList = ({ events }: EventsList, parentPath: string, indent: string) => {
    // Neighbours in this list that are neither selected nor ancestors. They must be flushed before
    // another event is written, or the comment would stand in the wrong place. With only event 3
    // of 0 to 4 selected, a comment for 3 events comes before it and one for 1 event after it.
    let run: string[] = [];
    const flushRun = () => {
      if (run.length > 0) write(`${indent}# ... ${run.length} other event(s) here (${listIds(run, 3)})`);
      run = [];
    };
    for (const [index, event] of events.entries()) {
      // A text that is already too long is of no use but for being cut.
      if (text.length > maxChars) return;
      const eventPath = joinEventPath(parentPath, index);
      if (selected.has(eventPath)) {
        flushRun();
        write(
          renderEventAsEventScript({ event, eventPath, indent, subEventsDepth, renderingErrors }).join('\n'),
        );
      } else if (ancestors.has(eventPath)) {
        flushRun();
        const parts = attempt(toEventId(eventPath), renderingErrors, () => getEventScriptEventParts(event));
        write(renderEventScriptHeaderLine({ event, parts, eventPath, indent }));
        // The first line is dropped because the header was written just above. The remaining lines
        // are only counted, and `pass` is left out of the count as it stands for no content.
        const ownLines = renderSingleEventAsEventScript(event, eventPath).split('\n').slice(1);
        const count = ownLines.filter((line) => line.trim() !== 'pass').length;
        if (count > 0)
          write(
            `${indent}  # ... ${count} line(s) of this parent event (shown only as context) not displayed: ${describeHowToRead(eventPath)}`,
          );
        renderList(event.subEvents, eventPath, `${indent}  `);
      } else run.push(eventPath);
    }
    flushRun();
  };
  renderList(root, '', '');
  return text;
}

/** Keeps whole lines, and the lines of a `js` event all or none. */
function cutLines(text: string, maxChars: number): string[] {
  const lines = text.split('\n');
  let keptCount = 0;
  // Starts at -1 because a line break stands between lines but not after the last: lines of 3 and
  // 4 characters count as 8.
  let length = -1;
  let isInCode = false;
  for (const [index, line] of lines.entries()) {
    length += line.length + 1;
    if (length > maxChars) break;
    isInCode = isInCode ? !closesCode(line) : codeOpening.test(line);
    // Moves on only outside of code. When the budget ends within a `js` block, the result
    // therefore stops before the line that opens it; a block that fits is kept from its closing
    // line on.
    if (!isInCode) keptCount = index + 1;
  }
  return lines.slice(0, keptCount);
}

/**
 * Ids and filters narrow each other: an event must be a named one or lie below one, and also match
 * the filters. With neither, the top-level events are selected, and these bring their sub-events
 * along. Relies on `eventsByPath` being in document order.
 */
function selectPaths(
  eventsByPath: EventsByPath,
  { eventIds = [], searchText = '', objectNames = [] }: ReadOptions,
  hasFilters: boolean,
  notes: string[],
): string[] {
  // An id that is not found only adds a note, and the others still count. If none is found, the
  // set is empty and nothing gets selected.
  const named = new Set(
    eventIds.flatMap((id) => {
      const paths = findEventPathsByIdOrGroupName(id, eventsByPath);
      if (paths.length === 0)
        notes.push(
          `No event found for id or group name "${id}" (ids look like "event-2" or "event-2.1.0", as annotated in the source).`,
        );
      return paths;
    }),
  );
  const isFoundIn = makeTextFinder(searchText);
  const passesFilters = (text: string) =>
    isFoundIn(text) &&
    (objectNames.length === 0 || objectNames.some((name) => containsWholeWord(text, name)));

  const selected: string[] = [];
  for (const [path, event] of eventsByPath) {
    // A selected event is shown with its sub-events, which follow it directly in the map.
    if (selected.length > 0 && isDescendantEventPath(path, selected.at(-1)!)) continue;
    // Ancestors count too, so that naming group "2" along with a search text can select just "2.1"
    // inside it.
    if (eventIds.length > 0 && ![path, ...getAncestorPaths(path)].some((each) => named.has(each))) continue;
    if (!hasFilters || passesFilters(renderSingleEventAsEventScript(event, path))) selected.push(path);
  }
  return selected;
}

/** The largest count below `tooMany` that fits, and at least 1. */
function findLargestCount(tooMany: number, fits: (count: number) => boolean): number {
  // Halves the range between `low`, which fits, and `high`, which doesn't. This needs `fits` to
  // stay false once it is false. With `tooMany` 10 and room for 6, it tries 5, 7 and 6, and
  // returns 6. A count of 1 is never tried, so the caller has to check that one itself.
  let [low, high] = [1, tooMany];
  while (high - low > 1) {
    const middle = Math.floor((low + high) / 2);
    if (fits(middle)) low = middle;
    else high = middle;
  }
  return low;
}

/**
 * Selects the candidates, then gives up detail in steps until the text fits `maxChars`: first the
 * depth of sub-events, then the number of events, and last the lines of the first event. The notes
 * tell the reader what was left out and how to get it.
 */
export function readEventsAsEventScript(options: ReadOptions): ReadResult {
  const { eventsList, eventIds = [], searchText, objectNames = [], maxChars, jsFromLine = 1 } = options;
  const eventsByPath = collectEventsByPath(eventsList);
  const hasFilters = !!searchText?.trim() || objectNames.length > 0;
  const notes: string[] = [];
  const candidates = selectPaths(eventsByPath, options, hasFilters, notes);
  if (candidates.length === 0) {
    const reason = hasFilters
      ? 'No event matches the given filters'
      : 'None of the given `event_ids` matches an event';
    notes.push(
      eventsList.isEmpty() ? 'The events sheet is empty.' : `${reason} (the events sheet is NOT empty).`,
    );
    return { text: '', selectedEventIds: [], truncated: false, notes, renderingErrors: [] };
  }

  let renderingErrors: EventScriptRenderingError[] = [];
  const render = (count: number, depth: number) => {
    // Each attempt starts a new list, so the result holds the errors of the latest render only.
    // The text that is returned must therefore come from the last call.
    renderingErrors = [];
    const paths = candidates.slice(0, count);
    return renderSelectedEventsAsEventScript(eventsList, paths, depth, renderingErrors, maxChars);
  };
  const finish = (text: string, shown: string[], rest: Pick<ReadResult, 'truncated' | 'jsCodeExcerpt'>) => {
    const elsePaths = shown.filter((path) => eventsByPath.get(path)?.type === eventTypes.else);
    const elseNotes = elsePaths.map(
      (path) =>
        `${toEventId(path)} is an \`else\` event: it runs when the conditions of the event just before it (at the same level) were not met. Resending it alone is not valid EventScript - rework it together with its \`if\`, or keep it in place.`,
    );
    // Puts these after the notes on unknown ids, but before those on lack of room, which may have
    // been added by now.
    notes.splice(lookupNotesCount, 0, ...elseNotes);
    // Looks at the final text, after any cut, so the warning appears only when such an event is
    // really visible.
    if (text.includes(noEventScriptFormMarker))
      notes.push(
        'This selection contains event(s) that cannot be expressed as EventScript (shown as `#` comments). Do not use `replace_entire_event_and_sub_events` on a subtree containing them (they would be lost): use `replace_event_but_keep_existing_sub_events`, or edit around them.',
      );
    return { text, selectedEventIds: shown.map(toEventId), ...rest, notes, renderingErrors };
  };
  // Must be taken before any note on lack of room is added. `finish` reads it only when called,
  // which is further down.
  const lookupNotesCount = notes.length;

  const requestedDepth = options.subEventsDepth ?? (hasFilters || eventIds.length > 0 ? unlimitedDepth : 1);
  // From deep to shallow, with all candidates kept: a requested depth of 3 tries 3, 2, 1 and 0,
  // and a requested 0 tries only itself.
  for (const depth of [requestedDepth, ...[4, 2, 1, 0].filter((each) => each < requestedDepth)]) {
    const text = render(candidates.length, depth);
    if (text.length > maxChars) continue;
    if (depth < requestedDepth)
      notes.push(
        'Some sub-events were collapsed to keep the output small: read them with `event_ids` if needed.',
      );
    return finish(text, candidates, { truncated: false });
  }

  // All candidates are known to be too long even at depth 0, which is what `findLargestCount`
  // expects of its first argument.
  const count = findLargestCount(candidates.length, (each) => render(each, 0).length <= maxChars);
  let shown = candidates.slice(0, count);
  // The search may have ended on another count, so this renders again to get both the text and the
  // errors of the chosen one.
  let text = render(count, 0);
  let jsCodeExcerpt: JsCodeExcerpt | undefined;
  // Only possible with a count of 1: the first candidate is too long by itself.
  if (text.length > maxChars) {
    const path = candidates[0]!;
    const event = eventsByPath.get(path)!;
    const kept = cutLines(text, maxChars);
    text = [...kept, '# (output truncated)'].join('\n');
    // The header line of an event ends in its id. If that line was kept, part of the event can be
    // seen; otherwise at most its surroundings are left, and it must not be reported as shown.
    if (kept.some((line) => line.endsWith(`# ${toEventId(path)}`)))
      notes.push(
        'Output too large: the source of the last event shown is cut short. Read it alone with `event_ids` (or raise `max_chars`) to get it in full.',
      );
    else {
      shown = [];
      // The excerpt gets the room that the kept lines leave, but at least 1000 characters.
      const budget = Math.max(1000, maxChars - text.length);
      const excerpt =
        event.type === eventTypes.jsCode
          ? getJsCodeEventExcerpt({ event, path, fromLine: jsFromLine, searchText, maxChars: budget })
          : undefined;
      jsCodeExcerpt = excerpt?.jsCodeExcerpt;
      notes.push(
        excerpt?.note ??
          `Output too large: ${toEventId(path)} is not shown at all (its source is larger than \`max_chars\`). Raise \`max_chars\` to read it.`,
      );
    }
  }
  // When not even the first candidate could be shown, it is not listed here, as it has its own
  // note.
  const dropped = candidates.slice(count);
  if (dropped.length > 0)
    notes.push(
      `Output too large: ${dropped.length} selected event(s) not shown (${listIds(dropped, 10)}). Call again with \`event_ids\` (or a narrower filter) to read them.`,
    );
  return finish(text, shown, { truncated: true, jsCodeExcerpt });
}
