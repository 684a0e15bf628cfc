import ReactMarkdown, { type Components, defaultUrlTransform } from 'react-markdown';
import remarkGfm from 'remark-gfm';

const plugins = [remarkGfm];

/** The quotes and entries of lists in a text, also those within others. */
const countBlocks = (source: string): number =>
  [...source.matchAll(/^(?:[ \t]*(?:>|(?:[-+*]|\d{1,9}[.)])[ \t]))+/gm)].reduce(
    (count, [marks]) => count + marks.match(/[^\s\d]/g)!.length,
    0,
  );

/** At most: each row of a table is filled up to the width of its head. An empty line ends the table. */
const countCells = (source: string): number =>
  source.split(/\n\s*\n/).reduce((count, paragraph) => {
    const lines = paragraph.split('\n');
    return count + lines.length * Math.max(...lines.map((line) => line.split('|').length));
  }, 0);

/** Everything that could have a meaning in Markdown, also the ends of lines. */
const countMarks = (source: string): number => source.replace(/[\p{L}\p{M}\p{N} ]+/gu, '').length;

/** They are emphasis, or not: each is compared with all before it. */
const countEmphasis = (source: string): number => source.match(/[*_~]/g)?.length ?? 0;

/**
 * Strangers and models write Markdown, too. The renderer's time grows with the square of what it has to tell apart, so
 * that a few pages could keep the editor busy for minutes, or use up its memory. Long texts of people stay far below.
 */
const isTooMuch = (source: string): boolean =>
  source.length > 100_000 ||
  countMarks(source) > 15_000 ||
  countEmphasis(source) > 7000 ||
  countBlocks(source) > 1000 ||
  countCells(source) > 20_000;

interface MarkdownProps {
  source?: string;
  components: Components;
  /** Keeps links of a scheme that the renderer would refuse, for the components that handle them. */
  isOwnLink?: (url: string) => boolean;
}

/** The Markdown renderer, with tables and task lists. It is larger than most screens that use it. */
export const Markdown = ({ source = '', components, isOwnLink }: MarkdownProps) =>
  isTooMuch(source) ? (
    <span style={{ whiteSpace: 'pre-wrap' }}>{source}</span>
  ) : (
    <ReactMarkdown
      remarkPlugins={plugins}
      components={components}
      urlTransform={(url) => (isOwnLink?.(url) ? url : defaultUrlTransform(url))}
    >
      {source}
    </ReactMarkdown>
  );
