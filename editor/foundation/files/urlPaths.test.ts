import { expect, it } from 'vitest';
import { escapeRelativeUrlPath, safeDecodeUriComponent } from './urlPaths';

it.each([
  ['assets/level #1?.png', 'assets/level %231%3F.png'],
  ['100%.png', '100%25.png'],
  ['HTTPS://host.example/a#b', 'HTTPS://host.example/a#b'],
])('the path %s is in a URL as %s', (path, escaped) => {
  expect(escapeRelativeUrlPath(path)).toBe(escaped);
});

it.each([
  ['hero%20run.png', 'hero run.png'],
  ['a%2Fb.png', 'a%2Fb.png'],
  ['100%', '100%'],
  ['%2e%2e', '%2e%2e'],
  ['..', '%2E%2E'],
])('%s of a URL becomes the file name %s', (component, name) => {
  expect(safeDecodeUriComponent(component)).toBe(name);
});
