// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { countSvgElements } from './countSvgElements';

const draw = (content: string): Document =>
  new DOMParser().parseFromString(
    `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink">${content}</svg>`,
    'image/svg+xml',
  );
/** Each level repeats the next one ten times. */
const nest = (repeat: (id: string) => string): string =>
  Array.from({ length: 9 }, (_, level) => `<g id="l${level}">${repeat(`l${level + 1}`).repeat(10)}</g>`).join(
    '',
  );

test.each([
  ['use elements', (id: string) => `<use href="#${id}"/>`],
  ['use elements of the older kind', (id: string) => `<use xlink:href="#${id}"/>`],
  ['references that name the image itself', (id: string) => `<use href="bomb.svg#${id}"/>`],
  ['escaped references', (id: string) => `<use href="#%6C${id.slice(1)}"/>`],
  ['references of animations', (id: string) => `<use><set attributeName="href" to="#${id}"/></use>`],
  ['patterns', (id: string) => `<path fill="url(#${id})"/>`],
  ['masks in a style', (id: string) => `<path style="mask: u\\72l('#${id}')"/>`],
  ['escaped masks', (id: string) => `<path style="mask: url('#\\${id}')"/>`],
])('counts what nested %s unfold to', async (_, repeat) => {
  // The last of the nine levels refers to a missing id. With one element per reference it counts 1
  // + 10 = 11, and the level before it 1 + 10 × (1 + 11) = 121. Growing tenfold each time, the
  // first level passes a billion.
  expect(await countSvgElements(draw(nest(repeat)))).toBeGreaterThan(1e8);
});

test('accepts no content that it can not count', async () => {
  // An imported sheet could style anything, so the result is infinite before any counting starts,
  // and exceeds every limit.
  const style = '<style>@import url(more.css);</style>';
  for (const content of ['<foreignObject/>', style])
    expect(await countSvgElements(draw(content))).toBe(Number.POSITIVE_INFINITY);
});

test('counts a detailed drawing once, and no image that contains itself', async () => {
  // The paths and the `svg` element around them.
  expect(await countSvgElements(draw('<path/>'.repeat(5000)))).toBe(5001);
  // The group is still marked as being counted when the `use` inside leads back to it, so it adds
  // 0 there: 3 in all. Without the mark, the recursion would not end.
  expect(await countSvgElements(draw('<g id="a"><use href="#a"/></g>'))).toBeLessThan(5);
});
