/*
 * Checks how a message's Markdown decides whether it is clickable and where it leads, from a plain
 * link to an image linked into the editor.
 */
import { expect, it } from 'vitest';
import { parseAnnouncementMarkdown } from './announcements';

const editorUrl = 'https://editor.example.org';
const image = '![A jam](https://example.org/jam.png)';
const place = { route: 'play', routeArguments: { game: 'a b' } };

it.each([
  ['A [link](https://example.org).', { isClickable: false, target: null }],
  [`[${image}](https://example.org/jam)`, { isClickable: true, target: null }],
  [`[${image}](${editorUrl}/?game=1)`, { isClickable: true, target: null }],
  [
    `Join: [${image}](${editorUrl}/?initial-dialog=play&game=a+b)`,
    { isClickable: true, target: place, markdown: `Join: ${image}` },
  ],
])('reads %s', (markdown, expected) => {
  // `expected` is spread last, so the final case can replace the Markdown; the others must get
  // theirs back unchanged. The `+` in that case's link is decoded to a space.
  expect(parseAnnouncementMarkdown(markdown, editorUrl)).toEqual({ markdown, ...expected });
});
