import { afterEach, expect, test, vi } from 'vitest';
import { defaultTheme } from './builtInThemes';
import { resolveTheme } from './resolveTheme';

afterEach(() => vi.restoreAllMocks());

const resolve = (choice: Partial<Parameters<typeof resolveTheme>[0]>) =>
  resolveTheme({ themeName: 'Vacuum', language: 'en', isMobile: false, ...choice });

test('a name that is not built in gives the default theme and one warning', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  expect(resolve({ themeName: 'Dark' }).varnothTheme).toBe(defaultTheme.varnothTheme);
  expect(warn.mock.calls).toEqual([["Theme 'Dark' is unavailable; 'Vacuum' is used"]]);
});

test('small windows get smaller titles of the same weight', () => {
  const title = { fontWeight: 900, letterSpacing: '0.01em' };
  expect(resolve({}).controlsTheme.typography.h1).toMatchObject({
    ...title,
    fontSize: '44px',
    lineHeight: '56px',
  });
  expect(resolve({ isMobile: true }).controlsTheme.typography.h1).toMatchObject({
    ...title,
    fontSize: '29px',
    lineHeight: '32px',
  });
});

test('right-to-left languages mirror text and fields', () => {
  const direction = (language: string) =>
    resolve({ language }).controlsTheme.components?.MuiTextField?.styleOverrides?.root;
  expect(direction('en')).toBeUndefined();
  expect(direction('he_IL')).toEqual({ direction: 'rtl' });
});

test('charts of dark themes start with a lighter primary colour', () => {
  expect(resolve({}).varnothTheme.chart.dataColor1).toBe('#f2efe9');
  const { chart, palette } = resolve({ themeName: 'Classic Light' }).varnothTheme;
  expect(chart.dataColor1).toBe(palette.primary);
});
