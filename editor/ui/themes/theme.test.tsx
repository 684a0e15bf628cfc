// @vitest-environment happy-dom
import { msg } from '@foundation/i18n';
import { act, screen } from '@testing-library/react';
import { useContext } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { IconButton } from '../buttons/IconButton';
import { renderWidget } from '../testing/renderWidget';
import { PortalContainerContext } from '../window/PortalContainerContext';
import { getWindowSizeInfo, useWindowSize } from '../window/useWindowSize';
import { FixedWindowSizeProvider, RealWindowSizeProvider } from '../window/WindowSizeProviders';
import { getSavedThemeBackgroundColor } from './getSavedThemeBackgroundColor';
import { UiThemeContext } from './UiThemeContext';
import { UiThemeProvider } from './UiThemeProvider';

afterEach(() => localStorage.clear());

const ThemeName = () => <p>{useContext(UiThemeContext).uiRootClassName}</p>;

test('the page takes the theme of the preferences, unless another one is forced', () => {
  renderWidget(<ThemeName />, { preferences: { themeName: 'Nord' } });
  screen.getByText('NordTheme');
  expect(document.body.className).toBe('NordTheme');
  renderWidget(
    <UiThemeProvider forcedThemeName="Classic Light">
      <ThemeName />
    </UiThemeProvider>,
  );
  screen.getByText('ClassicLightTheme');
});

test.each([
  [null, '#f0f0f0'],
  ['not JSON', '#f0f0f0'],
  [JSON.stringify({ themeName: 'Vacuum' }), '#0c0c0d'],
])('with the stored preferences %s, the first colour is %s', (stored, expected) => {
  if (stored) localStorage.setItem('vn-preferences', stored);
  expect(getSavedThemeBackgroundColor()).toBe(expected);
});

test.each([
  [599, 800, 'small', false],
  [600, 499, 'small', true],
  [600, 500, 'medium', true],
  [800, 800, 'medium', false],
  [1149, 900, 'medium', true],
  [1150, 900, 'large', true],
  [1800, 1000, 'xlarge', true],
])('%i x %i is %s', (width, height, windowSize, isLandscape) => {
  expect(getWindowSizeInfo(width, height)).toMatchObject({ windowSize, isLandscape });
});

test.each([
  ['the main window', null],
  ['a pop-out window', document.body],
])('in %s, the tooltip of a button lets clicks through to what it covers', async (_, container) => {
  const { user } = renderWidget(
    <PortalContainerContext value={container}>
      <UiThemeProvider>
        <IconButton tooltip={msg('Delete')}>x</IconButton>
      </UiThemeProvider>
    </PortalContainerContext>,
  );
  await user.hover(screen.getByRole('button'));
  expect(getComputedStyle(await screen.findByRole('tooltip')).pointerEvents).toBe('none');
});

const Size = () => <p>{useWindowSize().windowSize}</p>;

test('what is in a pane sees the size of the pane, and a dialog that of the window', () => {
  window.innerWidth = 1200;
  window.innerHeight = 900;
  renderWidget(
    <FixedWindowSizeProvider innerWidth={400} innerHeight={900}>
      <Size />
      <RealWindowSizeProvider>
        <Size />
      </RealWindowSizeProvider>
    </FixedWindowSizeProvider>,
  );
  expect(screen.getAllByText(/small|large/).map(({ textContent }) => textContent)).toEqual([
    'small',
    'large',
  ]);
});

test('the size is measured again once a resize has ended', () => {
  vi.useFakeTimers();
  window.innerWidth = 1000;
  renderWidget(<Size />);
  window.innerWidth = 1200;
  act(() => {
    window.dispatchEvent(new Event('resize'));
    vi.advanceTimersByTime(199);
  });
  screen.getByText('medium');
  act(() => vi.advanceTimersByTime(1));
  screen.getByText('large');
  vi.useRealTimers();
});
