// @vitest-environment happy-dom

import { serviceDomains } from '@foundation/services/serviceDomains';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { fireEvent, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { getUsageTaggedUrl, transparentImage } from '../media/UsageTaggedImage';
import { renderWidget } from '../testing/renderWidget';
import { MarkdownText } from './MarkdownText';

// Undoes the spy on the window, so that its mocked method doesn't reach the next test.
afterEach(() => vi.restoreAllMocks());

/**
 * Holds marks for emphasis, HTML, a link, code, an escape, an entity, a heading, a list, a table
 * and struck text; escaped, they must all come out literally.
 */
const oddName = '*A* _b_ <i>c</i> [d](e) `g` \\* &amp; # 1. | ~~h~~';
/**
 * An address on the main service domain, which the tests below expect to be refused as a link and
 * as a picture.
 */
const blocked = `https://www.${serviceDomains.main}/a.png`;

// Each row has a title, a source and the text expected. The four huge sources each pass a limit of
// the renderer: 10,000 nested quotes against 1000 blocks, 7001 stars against 7000, 200,000
// characters against 100,000, and a table of about a million cells against 20,000. The long answer
// stays below them all, with 6000 stars, and so loses its stars.
test.each([
  [
    'HTML stays text',
    '<img src=x onerror="alert()"> <b>bold</b>',
    '<img src=x onerror="alert()"> <b>bold</b>',
  ],
  [
    'a link that could run something is none',
    '[a](javascript:alert) [b](file:///etc/passwd) [c](vbscript:x)',
    'a b c',
  ],
  ['names are shown as they are', `a ${escapeMarkdown(oddName)}`, `a ${oddName}`],
  ['nor is one to a service that is off', `[a](${blocked})`, 'a'],
  ['whose pictures are left out', `![a](${blocked})b`, 'b'],
  ...[
    ['quotes', '>'.repeat(10_000)],
    ['cells', `${'|a'.repeat(1000)}\n${'|-'.repeat(1000)}\n${'|\n'.repeat(1000)}`],
    ['emphasis', '*a'.repeat(7001)],
    ['brackets', '['.repeat(200_000)],
  ].map(([what, source = '']) => [`what would take minutes to render stays text: ${what}`, source, source]),
  ['a long answer does not', 'A *long* answer.\n'.repeat(3000), 'A long answer.\n'.repeat(3000).trim()],
])('%s', (_title, source, expected) => {
  const { container } = renderWidget(<MarkdownText source={source} />);
  expect(container.textContent).toBe(expected);
  // The text alone would not prove it: a working link has the same text as a refused one.
  expect(container.querySelector('a, img, script, b')).toBeNull();
});

test('links open in the browser, not in the editor', () => {
  const open = vi.spyOn(EditorWindow, 'openExternalURL').mockReturnValue();
  renderWidget(<MarkdownText source="[page](https://example.com/a)" />);
  // `fireEvent` returns false when a handler has prevented the default action, here the
  // navigation.
  expect(fireEvent.click(screen.getByRole('link', { name: 'page' }))).toBe(false);
  expect(open).toHaveBeenCalledWith('https://example.com/a');
});

test('with an ellipsis, only the beginning of a text is shown', () => {
  const { container } = renderWidget(<MarkdownText source={'One\n\nTwo\n\nThree'} withTextEllipsis />);
  // The paragraphs left out leave the line breaks between them behind, hence the trimming.
  expect(container.textContent?.trim()).toBe('One');
});

// The parameter joins an existing query with '&', or else starts one with '?'; data URLs stay
// unchanged.
test.each([
  ['https://example.com/a.png', 'https://example.com/a.png?vnUsage=img'],
  ['https://example.com/a.png?v=2', 'https://example.com/a.png?v=2&vnUsage=img'],
  ['data:image/png;base64,AA', 'data:image/png;base64,AA'],
  [blocked, transparentImage],
])('the image %s is requested as %s', (src, expected) => {
  expect(getUsageTaggedUrl(src)).toBe(expected);
});
