/** Exact-text replacements in the EventScript of an event, or in the code of a `js` event. */
import type { BaseEvent, EventsList } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { contextLinesCount, numberLines } from './codeExcerpts';
import { findEventByIdOrGroupName, toEventId } from './eventPaths';
import { codeDelimiter, splitLines } from './syntax';
import { renderEventAsEventScript, renderSingleEventAsEventScript, unlimitedDepth } from './writeEventScript';

export interface SourceEdit {
  /**
   * An empty or omitted text is refused. Otherwise it must occur exactly once, unless
   * `replace_all` is set.
   */
  old_string?: string;
  /**
   * When omitted, it counts as the empty string, so the edit deletes `old_string`.
   */
  new_string?: string;
  replace_all?: boolean;
}

interface EditsBatch {
  edits?: readonly SourceEdit[];
  event_script?: string;
  placement_relation?: string;
  placement_target_event_id?: string;
}

/** Where a new text stands in the edited one. */
interface EditedRange {
  /**
   * An offset in the text as it stands after the latest edit. `applyEdit` shifts the earlier
   * ranges whenever a later edit changes the text above them.
   */
  start: number;
  length: number;
  editIndex: number;
}

export interface PreparedEdits {
  success: true;
  eventId: string;
  isJsCode: boolean;
  /** The whole edited event. */
  eventScript: string;
  /**
   * For a `js` event this is the bare code, without the header line and the closing delimiter that
   * `eventScript` has. For other events the two are the same.
   */
  editedText: string;
  editedRanges: EditedRange[];
  replacementsSummary: string;
  includeSubEvents: boolean;
}

interface SourceOptions {
  eventsList: EventsList;
  eventIdOrGroupName: string;
  includeSubEvents: boolean;
}

/**
 * Checked for events that are not `js` only: the code of a `js` event can be written directly with
 * `applyJsCodeEdits`.
 */
const maxEventScriptLength = 100_000;
const maxSnippetLines = 60;

/** Whether the relation replaces the sub-events too; undefined for one that replaces no event. */
export function replacesSubEvents(relation: string | undefined): boolean | undefined {
  if (relation === 'replace_entire_event_and_sub_events') return true;
  return relation === 'replace_event_but_keep_existing_sub_events' ? false : undefined;
}

/**
 * Both forms start at no indentation and throw their rendering errors away, so a failure shows
 * only as a comment line in the text.
 */
export const renderEventSource = (event: BaseEvent, eventPath: string, includeSubEvents: boolean): string =>
  includeSubEvents
    ? renderEventAsEventScript({
        event,
        eventPath,
        indent: '',
        subEventsDepth: unlimitedDepth,
        renderingErrors: [],
      }).join('\n')
    : renderSingleEventAsEventScript(event, eventPath);

export function getEventSourceText(options: SourceOptions): string | null {
  const found = findEventByIdOrGroupName(options);
  return found && renderEventSource(found.event, found.path, options.includeSubEvents);
}

/**
 * Gives the text that edits are matched against. For a `js` event that is its code alone, with
 * line breaks normalized to `\n`, so an edit can't touch the header or the delimiters.
 */
function getEditableEventSource(options: SourceOptions) {
  const found = findEventByIdOrGroupName(options);
  if (!found) return null;
  const { event, path, indentation } = found;
  const source = renderEventSource(event, path, options.includeSubEvents);
  const isJsCode = event.type === eventTypes.jsCode;
  return {
    eventId: toEventId(path),
    text: isJsCode ? splitLines(vn.asJsCodeEvent(event).inlineCode).join('\n') : source,
    indentation,
    isJsCode,
    // Puts the header line and the closing delimiter back around edited code. `filter(Boolean)`
    // drops an empty text, so that code edited down to nothing leaves no blank line between the
    // two.
    toEventScript: (text: string) =>
      isJsCode ? [source.split('\n', 1)[0], text, codeDelimiter].filter(Boolean).join('\n') : text,
  };
}

function findOccurrences(text: string, wanted: string): number[] {
  const offsets: number[] = [];
  // Matches don't overlap: "aa" in "aaaa" is found at 0 and 2, the same places where `split` cuts
  // in `applyEdit`. An empty `wanted` must be stopped here, because `indexOf` would find it at the
  // same offset forever.
  for (let at = wanted ? text.indexOf(wanted) : -1; at >= 0; at = text.indexOf(wanted, at + wanted.length))
    offsets.push(at);
  return offsets;
}

/** From 0. */
const getLineIndex = (text: string, offset: number) => findOccurrences(text.slice(0, offset), '\n').length;

/**
 * Line numbers from 1, for at most five offsets. Two matches on one line give its number twice.
 */
const listLines = (text: string, offsets: readonly number[]) =>
  offsets
    .slice(0, 5)
    .map((offset) => getLineIndex(text, offset) + 1)
    .join(', ') + (offsets.length > 5 ? ', ...' : '');

/**
 * Lines that lack the indentation stay as they are. It goes into the pattern unescaped, so it must
 * hold nothing but whitespace.
 */
const removeIndentation = (text: string, indentation: string) =>
  text.replace(new RegExp(`^${indentation}`, 'gm'), '');

function describeMissingText(text: string, oldText: string): string {
  const lineNumber = /^\d+\t/;
  const firstLine = oldText
    .split('\n')
    .map((line) => line.replace(lineNumber, '').trim())
    .find(Boolean);
  // Looks for the first line that isn't blank, without its line number and outer spaces, to tell a
  // wrong start from a difference further down. A blank `oldText` finds nothing and gives no such
  // hint.
  const offsets = findOccurrences(text, firstLine ?? '');
  const sentences = [
    '`old_string` is not in its current source.',
    lineNumber.test(oldText) && 'Remove the line numbers and tabs copied from a numbered excerpt.',
    offsets.length > 0 &&
      `Its first line is found at line(s) ${listLines(text, offsets)}: what follows differs.`,
    'Read the event again with `read_events_source` (`event_ids`, and `search` or `js_from_line` for a large `js` event) and copy the text exactly.',
  ];
  return sentences.filter(Boolean).join(' ');
}

interface EditedText {
  text: string;
  ranges: EditedRange[];
}

/** Returns the problem when the edit can't be applied. */
function applyEdit(
  { text, ranges }: EditedText,
  { old_string: givenText = '', new_string = '', replace_all }: SourceEdit,
  editIndex: number,
  indentation: string,
): EditedText | string {
  if (!givenText) return '`old_string` is empty. Give the exact text to replace.';
  // A text copied from a listing of the whole sheet has the event's indentation, which its own source lacks.
  const places = findOccurrences(text, givenText).map((offset) => getLineIndex(text, offset));
  // The text as given has priority. Only when it is not found do both texts lose the indentation,
  // together, so that the new lines fit the event's own source like the old ones did.
  const [oldText = '', newText = ''] = [givenText, new_string].map((each) =>
    places.length > 0 ? each : removeIndentation(each, indentation),
  );
  // A line of a sub-event can be indented here as one of the event itself is in the listing.
  const others = findOccurrences(text, removeIndentation(givenText, indentation)).filter(
    (offset) => !places.includes(getLineIndex(text, offset)),
  );
  if (places.length === 1 && others.length > 0)
    return `\`old_string\` can mean line ${(places[0] ?? 0) + 1}, or with the indentation of the whole sheet line(s) ${listLines(text, others)} of the event's own source. Add lines around it to make it unique.`;
  // Stripping can leave `oldText` empty. It then has no occurrences and ends as missing text, so
  // `split` below gets a text that isn't empty.
  const offsets = findOccurrences(text, oldText);
  if (offsets.length === 0) return describeMissingText(text, givenText);
  if (offsets.length > 1 && !replace_all)
    return `\`old_string\` is found ${offsets.length} times (at lines ${listLines(text, offsets)}). Add lines around it to make it unique, or set \`replace_all\`.`;

  const growth = newText.length - oldText.length;
  // Each replacement before a range moves it by `growth`. The floor of 0 is for a replacement that
  // swallows the start of an earlier range: deleting ten characters at offset 0 would put a range
  // that started at 3 at -7.
  const moved = ranges.map((range) => ({
    ...range,
    start: Math.max(0, range.start + growth * offsets.filter((offset) => offset < range.start).length),
  }));
  // The offsets are those of the text before this edit, so each one moves by the growth of the
  // replacements ahead of it: offsets 5 and 20 with a growth of 3 become 5 and 23.
  const added = offsets.map((offset, at) => ({
    start: offset + growth * at,
    length: newText.length,
    editIndex,
  }));
  // Several occurrences get here only with `replace_all`. Joining inserts the new text literally,
  // whereas `replace` would interpret sequences such as `$&`. The ranges are left unsorted.
  return { text: text.split(oldText).join(newText), ranges: [...moved, ...added] };
}

/**
 * Takes the result of the whole batch, so the reported lines are those of the final text and not
 * of the moment of the edit.
 */
function summarizeEdit({ text, ranges }: EditedText, index: number): string {
  const starts = ranges.flatMap(({ editIndex, start }) => (editIndex === index ? start : []));
  const count = starts.length === 1 ? '1 occurrence (line' : `${starts.length} occurrences (lines`;
  starts.sort((one, other) => one - other);
  return `Edit ${index + 1} replaced ${count} ${listLines(text, starts)}).`;
}

/** Changes nothing. Returns null for a batch without edits. */
export function prepareEventSourceEdits({
  eventsList,
  batch: { edits = [], event_script, placement_relation, placement_target_event_id: target = '' },
  batchLabel,
}: {
  eventsList: EventsList;
  batch: EditsBatch;
  batchLabel: string;
}): PreparedEdits | { success: false; message: string } | null {
  if (edits.length === 0) return null;
  const fail = (message: string) => ({ success: false as const, message: batchLabel + message });
  if (event_script)
    return fail(
      'Give either `edits` or `event_script`, not both: `edits` change the current source of the event, `event_script` replaces it.',
    );
  // False is a valid answer here, so the test below must be for undefined and not for a falsy
  // value.
  const includeSubEvents = replacesSubEvents(placement_relation);
  if (includeSubEvents === undefined)
    return fail(
      '`edits` change an existing event: use them with `replace_event_but_keep_existing_sub_events` (the event without its sub-events) or `replace_entire_event_and_sub_events` (the event with its sub-events).',
    );
  const source = getEditableEventSource({ eventsList, eventIdOrGroupName: target, includeSubEvents });
  if (!source) return fail(`No event found for "${target}" (\`placement_target_event_id\`).`);

  const { eventId, isJsCode } = source;
  let edited: EditedText = { text: source.text, ranges: [] };
  // Each edit works on the result of the one before, so a later `old_string` has to match text
  // that earlier edits wrote. The first failure drops the whole batch, and the event is still
  // untouched by then.
  for (const [index, edit] of edits.entries()) {
    const outcome = applyEdit(edited, edit, index, source.indentation);
    if (typeof outcome === 'string') return fail(`Edit ${index + 1} of ${eventId}: ${outcome}`);
    edited = outcome;
  }
  const eventScript = source.toEventScript(edited.text);
  if (!isJsCode && eventScript.length > maxEventScriptLength)
    return fail(
      `The edited ${eventId} is too large to be sent (${eventScript.length} characters, at most ${maxEventScriptLength}).`,
    );
  return {
    success: true,
    eventId,
    isJsCode,
    eventScript,
    editedText: edited.text,
    editedRanges: edited.ranges,
    replacementsSummary: edits.map((_, index) => summarizeEdit(edited, index)).join(' '),
    includeSubEvents,
  };
}

/**
 * Call it only when `isJsCode` is true, which isn't checked here, and before other changes move
 * events, because `eventId` stands for a place in the sheet. Does nothing when no event is found.
 */
export function applyJsCodeEdits({
  eventsList,
  preparedEdits,
}: {
  eventsList: EventsList;
  preparedEdits: PreparedEdits;
}): void {
  const found = findEventByIdOrGroupName({ eventsList, eventIdOrGroupName: preparedEdits.eventId });
  if (found) vn.asJsCodeEvent(found.event).setInlineCode(preparedEdits.editedText);
}

/** Numbered lines around the edits: as the event reads now, or without a list, as it was edited. */
export function renderEditedEventSnippet({
  eventsList,
  preparedEdits,
}: {
  eventsList: EventsList | null;
  preparedEdits: PreparedEdits;
}): string {
  const { eventId, includeSubEvents, editedText, editedRanges } = preparedEdits;
  // Without a list, or when the event is no longer found, the lines come from `editedText`. The
  // positions come from `editedText` in either case, so they fit the current event as long as the
  // lines above the edits are the same in both.
  const source =
    eventsList && getEditableEventSource({ eventsList, eventIdOrGroupName: eventId, includeSubEvents });
  const lines = (source?.text ?? editedText).split('\n');
  const written: string[] = [];
  let last = -1;
  for (const { start, length } of editedRanges.toSorted((one, other) => one.start - other.start)) {
    // Starts below the last line already shown, so that nearby edits share their context: after a
    // window that ended at index 13, one that would start at 11 starts at 14.
    const first = Math.max(getLineIndex(editedText, start) - contextLinesCount, last + 1);
    const window = numberLines(lines, first, getLineIndex(editedText, start + length) + contextLinesCount);
    if (window.length === 0) continue;
    // A window is shown whole or not at all. The separators count towards the limit, too.
    if (written.length + window.length > maxSnippetLines) {
      written.push('-- (the lines around the next edits are not shown)');
      break;
    }
    // Marks a gap only. A window that continues right after the last one gets no separator.
    if (written.length > 0 && first > last + 1) written.push('--');
    written.push(...window);
    last = first + window.length - 1;
  }
  return written.join('\n');
}

/**
 * Shows the edit as it was given, before any indentation is removed. `^` matches in an empty
 * string as well, so a deletion still has one `+ ` line.
 */
export const renderEditAsDiff = ({ old_string = '', new_string = '', replace_all }: SourceEdit): string =>
  [
    old_string.replace(/^/gm, '- '),
    new_string.replace(/^/gm, '+ '),
    ...(replace_all ? ['(every occurrence)'] : []),
  ].join('\n');
