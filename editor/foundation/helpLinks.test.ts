/*
 * Checks which address a help reference leads to as the configuration changes: none, the
 * configured documentation or the wiki. The tests write to the shared `ProductConfig`, which the
 * code reads on each call.
 */
import { afterEach, expect, it } from 'vitest';
import { getHelpLink } from './helpLinks';
import { ProductConfig } from './ProductConfig';
import { serviceDomains } from './services/serviceDomains';

const { docsUrl } = ProductConfig;
afterEach(() => {
  // Without this, the addresses set by one test would decide the links of the next.
  Object.assign(ProductConfig, { docsUrl, servicesUrl: '' });
});

it('is empty without documentation, and for blocked hosts', () => {
  ProductConfig.docsUrl = '';
  expect(getHelpLink('/objects/sprite')).toBe('');
  expect(getHelpLink(`https://wiki.${serviceDomains.main}/sprite`)).toBe('');
  expect(getHelpLink('https://example.org/sprite')).toBe('https://example.org/sprite');
  expect(getHelpLink('javascript:alert(1)')).toBe('');
});

it('leads to the page and its anchor', () => {
  // The two trailing slashes must not end up in the link, as the path brings its own.
  ProductConfig.docsUrl = 'https://docs.example//';
  expect(getHelpLink('/objects/sprite#animations')).toBe('https://docs.example/objects/sprite#animations');
  expect(getHelpLink('/objects/sprite#animations', 'effects')).toBe(
    'https://docs.example/objects/sprite#effects',
  );
  // With this services URL the wiki is no longer blocked, and it wins over the documentation URL
  // that is still set.
  ProductConfig.servicesUrl = `https://api.${serviceDomains.main}`;
  expect(getHelpLink('/objects/sprite', 'effects')).toBe(
    `https://wiki.${serviceDomains.main}/varnoth5/objects/sprite?utm_source=varnoth&utm_medium=help-link#effects`,
  );
});
