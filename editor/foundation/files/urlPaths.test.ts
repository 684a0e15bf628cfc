/*
 * Shows when a URL component is decoded, when it stays as it is, and that literal dots are
 * escaped.
 */
import { expect, it } from 'vitest';
import { safeDecodeUriComponent } from './urlPaths';

it.each([
  ['hero%20run.png', 'hero run.png'],
  ['a%2Fb.png', 'a%2Fb.png'],
  ['100%', '100%'],
  ['%2e%2e', '%2e%2e'],
  ['..', '%2E%2E'],
])('%s of a URL becomes the file name %s', (component, name) => {
  expect(safeDecodeUriComponent(component)).toBe(name);
});
