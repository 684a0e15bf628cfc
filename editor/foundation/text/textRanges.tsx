/** Text with styled ranges. A list of ranges covers its text from end to end, in order, without gaps or overlaps. */
import { makeSearchPattern } from '@core/tables/textSearch';
import type { CSSProperties, ReactNode } from 'react';

export interface TextRange {
  startIndex: number;
  /** Exclusive. */
  endIndex: number;
  /** The attributes of its span: none for plain string. */
  props: { className?: string; style?: CSSProperties };
  key: string;
  children?: TextRange[];
}

type StyledStretch = Pick<TextRange, 'startIndex' | 'endIndex' | 'props'>;

export interface HighlightOptions {
  matchCase?: boolean;
  className?: string;
  style?: CSSProperties;
}

/** Puts plain ranges between and around the styled ranges of a text. */
export function coverText(text: string, stretches: Iterable<StyledStretch>, keyPrefix: string): TextRange[] {
  const ranges: TextRange[] = [];
  const add = (stretch: StyledStretch) => ranges.push({ ...stretch, key: `${keyPrefix}-${ranges.length}` });
  let end = 0;
  for (const stretch of stretches) {
    if (stretch.startIndex > end) add({ startIndex: end, endIndex: stretch.startIndex, props: {} });
    add(stretch);
    end = stretch.endIndex;
  }
  if (end < text.length) add({ startIndex: end, endIndex: text.length, props: {} });
  return ranges;
}

/** The ranges of a text with the matches of a search styled. Empty without a search text. */
export function getTextMatchRanges(
  text: string,
  searchText: string,
  { matchCase = false, ...style }: HighlightOptions = {},
): TextRange[] {
  const search = searchText.trim();
  if (!search) return [];
  const props = style.className || style.style ? style : { className: 'global-search-text-match' };
  const matches = Array.from(text.matchAll(makeSearchPattern(search, matchCase)), (match) => ({
    startIndex: match.index,
    endIndex: match.index + match[0].length,
    props,
  }));
  return coverText(text, matches, search);
}

/** The text with the matches of a search highlighted. */
export const highlightSearchMatches = (
  text: string,
  searchText: string,
  options?: HighlightOptions,
): ReactNode => renderTextRanges(text, getTextMatchRanges(text, searchText, options));

/** Nests inner ranges in outer ones, cut where they cross a boundary: search matches in a coloured expression. */
export function mergeTextRanges(outerRanges: TextRange[], innerRanges: TextRange[]): TextRange[] {
  if (outerRanges.length === 0) return innerRanges;
  if (innerRanges.length === 0) return outerRanges;
  let next = 0;
  return outerRanges.map((outer) => {
    if (outer.children) throw new Error('Unimplemented');
    const children: TextRange[] = [];
    while (next < innerRanges.length && innerRanges[next]!.startIndex < outer.endIndex) {
      const inner = innerRanges[next]!;
      children.push({
        ...inner,
        startIndex: Math.max(inner.startIndex, outer.startIndex),
        endIndex: Math.min(inner.endIndex, outer.endIndex),
      });
      // What reaches into the next outer range is taken up again there.
      if (inner.endIndex > outer.endIndex) break;
      next++;
    }
    return { ...outer, children };
  });
}

export const renderTextRanges = (text: string, ranges: TextRange[]): ReactNode =>
  ranges.length === 0
    ? text
    : ranges.map(({ key, props, children, startIndex, endIndex }) => {
        const content = children ? renderTextRanges(text, children) : text.slice(startIndex, endIndex);
        // Expressions have many plain pieces, which are much cheaper without an element.
        if (typeof content === 'string' && !props.className && !props.style) return content;
        return (
          <span key={key} {...props}>
            {content}
          </span>
        );
      });
