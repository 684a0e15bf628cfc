import { expect, it } from 'vitest';
import { i18n, msg, t } from '../i18n';

it.each([
  ['Welcome to Varnoth!', 'Welcome to Kelvaro!'],
  ['Varnoth 5 is ready', 'Kelvaro is ready'],
  ['Varnoth 5.2 and Varnoth 4-bit', 'Kelvaro 5.2 and Kelvaro 4-bit'],
  ['Restart Varnoth.', 'Restart Kelvaro.'],
])('names the product in %j', (text, expected) => {
  expect(t(text)).toBe(expected);
});

it('leaves identifiers, paths and URLs alone', () => {
  const text = 'MyVarnoth Varnoth-extension Varnoth.txt Varnoth.io Varnoth_Runtime /Varnoth/ @Varnoth';
  expect(t(text)).toBe(text);
});

it('fills the placeholders of messages that no catalog has', () => {
  expect(i18n._(msg('Hello {name}, from Varnoth', { name: 'Bob' }))).toBe('Hello Bob, from Kelvaro');
});
