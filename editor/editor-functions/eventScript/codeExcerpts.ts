/** Numbered lines out of a `js` event that is too large to be read whole. */

import type { BaseEvent } from '@core/library';
import { makeTextFinder } from '@core/tables/textSearch';
import { toEventId } from './eventPaths';
import { splitLines } from './syntax';

export interface JsCodeExcerpt {
  eventId: string;
  /** From 1, inclusive. */
  fromLine: number;
  toLine: number;
  totalLines: number;
  /**
   * Each row is a line number, a tab and the text. Search results can also hold `--` rows where
   * lines were skipped, so the row count need not match `fromLine` to `toLine`.
   */
  code: string;
}

/** Indexes of lines, inclusive. */
interface Excerpt {
  first: number;
  last: number;
  written: string[];
  /** The first one continues the note's prefix. */
  sentences: (string | false)[];
}

export const contextLinesCount = 3;
const maxMatchLineLength = 500;

const numberingNote =
  'Its lines are numbered: the number and the tab before each line are not part of the code (never copy them into `old_string`).';

/**
 * Takes inclusive zero-based indexes but writes numbers from 1: index 4 becomes `5`, a tab and the
 * line.
 */
export const numberLines = (lines: readonly string[], first: number, last: number): string[] =>
  lines.slice(first, last + 1).map((line, offset) => `${first + offset + 1}\t${line}`);

function getRangeExcerpt(lines: string[], first: number, maxChars: number): Excerpt {
  const written: string[] = [];
  let length = 0;
  for (const line of numberLines(lines, first, lines.length - 1)) {
    // The extra 1 pays for the line break that joins the rows later.
    length += line.length + 1;
    if (length > maxChars) break;
    written.push(line);
  }
  // Nothing fits when the first line alone exceeds the limit. Its start is still returned, so that
  // reading on from `toLine + 1` always advances.
  const isCut = written.length === 0;
  if (isCut) written.push(`${first + 1}\t${lines[first]!.slice(0, maxChars)}`);
  const toLine = first + written.length;
  const sentences = [
    `lines ${first + 1}-${toLine} of its code are in \`jsCodeExcerpt\` (read-only, not EventScript).`,
    numberingNote,
    isCut && `Line ${toLine} is longer than \`max_chars\`: only its start is shown.`,
    toLine < lines.length && `Call again with \`js_from_line: ${toLine + 1}\` to read the next lines.`,
  ];
  return { first, last: toLine - 1, written, sentences };
}

function getSearchExcerpt(lines: string[], from: number, maxChars: number, search: string): Excerpt {
  const isFoundIn = makeTextFinder(search);
  const matches = lines.flatMap((line, at) => (at >= from && isFoundIn(line) ? at : []));
  if (matches.length === 0) {
    const excerpt = getRangeExcerpt(lines, from, maxChars);
    excerpt.sentences[0] = `no line of its code from line ${from + 1} contains "${search}", ${excerpt.sentences[0]}`;
    return excerpt;
  }

  // Matches were found in the full lines; only the display is shortened, so one long line can't
  // use up the space.
  const shortLines = lines.map((line) =>
    line.length > maxMatchLineLength ? `${line.slice(0, maxMatchLineLength)}…` : line,
  );
  const written: string[] = [];
  // Starting just before `from` keeps the context of the first match from reaching back past it.
  let last = from - 1;
  let length = 0;
  let stoppedMatch: number | undefined;
  for (const match of matches) {
    // An earlier window already shows this match. With matches at indexes 10, 12 and 15, the first
    // window is 7-13, 12 is skipped, and 15 starts at 14 rather than 12, so no line is repeated
    // and no `--` is needed.
    if (match <= last) continue;
    const start = Math.max(match - contextLinesCount, last + 1);
    const end = Math.min(match + contextLinesCount, lines.length - 1);
    const window = numberLines(shortLines, start, end);
    if (written.length > 0 && start > last + 1) window.unshift('--');
    length += window.join('\n').length + 1;
    // The first window is written even when it is over the limit, so that each call shows at least
    // one match.
    if (written.length > 0 && length > maxChars) {
      stoppedMatch = match;
      break;
    }
    written.push(...window);
    last = end;
  }
  const sentences = [
    `${matches.length} line(s) of its code from line ${from + 1} contain "${search}": they are in \`jsCodeExcerpt\` with up to 3 lines around them (read-only, not EventScript).`,
    numberingNote,
    stoppedMatch !== undefined &&
      `Not all of them fit: call again with \`js_from_line: ${stoppedMatch + 1}\` (and the same \`search\`) for the next ones.`,
    'Read a range of lines with `js_from_line` and no `search`.',
  ];
  return { first: Math.max(from, matches[0]! - contextLinesCount), last, written, sentences };
}

export function getJsCodeEventExcerpt({
  event,
  path,
  fromLine,
  maxChars,
  searchText,
}: {
  event: BaseEvent;
  path: string;
  fromLine: number;
  maxChars: number;
  searchText?: string;
}): { jsCodeExcerpt: JsCodeExcerpt; note: string } {
  const lines = splitLines(vn.asJsCodeEvent(event).inlineCode);
  // Clamps to the existing lines and turns the number into an index: for 40 lines, 0 gives 0 and
  // 99 gives 39.
  const from = Math.min(Math.max(fromLine, 1), lines.length) - 1;
  // A search of only spaces becomes empty, and so reads a plain range.
  const search = searchText?.trim();
  const { first, last, written, sentences } = search
    ? getSearchExcerpt(lines, from, maxChars, search)
    : getRangeExcerpt(lines, from, maxChars);
  const eventId = toEventId(path);
  return {
    jsCodeExcerpt: {
      eventId,
      fromLine: first + 1,
      toLine: last + 1,
      totalLines: lines.length,
      code: written.join('\n'),
    },
    note: `Output too large: ${eventId} is a \`js\` event larger than \`max_chars\` (${lines.length} lines): ${sentences.filter(Boolean).join(' ')}`,
  };
}
