import { expect, test } from 'vitest';
import { buildTheme } from './buildTheme';
import { makePalette } from './makePalette';
import { vacuum } from './vacuum';

const identity = {
  rootClassNameIdentifier: 'T',
  paletteType: 'dark',
  varnothIconsCSSFilter: 'none',
} as const;

test('a palette without shades gives the kit two groups, shaded by computation', () => {
  const styles = { ...makePalette(vacuum), ThemePrimaryDark: '', ThemePrimaryColor: '#646464' };
  const palette = buildTheme({ styles, ...identity }).controlsThemeOptions.palette;
  expect(palette?.primary).toMatchObject({ light: '#6c6c6c', main: '#646464', dark: '#5f5f5f' });
  expect(palette).toHaveProperty('secondary');
  expect(palette).not.toHaveProperty('success');
});

test("a theme's own overrides win key by key", () => {
  const controlsOverrides = { typography: { h1: { fontWeight: 300 } } };
  const { typography } = buildTheme({
    styles: makePalette(vacuum),
    ...identity,
    controlsOverrides,
  }).controlsThemeOptions;
  expect(typography).toMatchObject({ h1: { fontWeight: 300, fontSize: '44px' } });
});
