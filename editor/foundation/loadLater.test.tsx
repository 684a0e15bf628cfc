// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react';
import { Component, type ReactNode, Suspense } from 'react';
import { expect, test, vi } from 'vitest';
import { loadAllLater, loadAllWhenIdle, loadLater } from './loadLater';

class Boundary extends Component<{ children: ReactNode }> {
  override state = { error: null as Error | null };
  static getDerivedStateFromError = (error: Error) => ({ error });
  override render = () => this.state.error?.message ?? this.props.children;
}

test('code that fails to load is an error, and is loaded again when it is next shown', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const load = vi
    .fn()
    .mockRejectedValueOnce(new Error('404'))
    .mockResolvedValue(() => 'About');
  const About = loadLater<object>(load);
  const show = () =>
    render(
      <Boundary>
        <Suspense>
          <About />
        </Suspense>
      </Boundary>,
    );
  show().unmount();
  show();
  await screen.findByText('404');
  // Both renders got the same promise: after a failure it is kept for another second, so that the
  // waiting render fails instead of loading again.
  expect(load).toHaveBeenCalledTimes(1);
  await expect
    .poll(() => {
      // A boundary that has caught an error keeps showing it, so each poll renders a new one until
      // the failure is forgotten.
      show();
      return screen.queryByText('About');
    })
    .not.toBeNull();
});

test('what opens a project is preloaded first, and nothing while the user works', async () => {
  vi.useFakeTimers();
  const loaded: string[] = [];
  const note = (name: string) => async () => {
    loaded.push(name);
    return () => name;
  };
  // Registered first but loaded last: `isNeededSoon` moves the other one ahead.
  loadLater(note('about'));
  loadLater(note('scene'), { isNeededSoon: true });
  void loadAllWhenIdle();
  await vi.advanceTimersByTimeAsync(300);
  expect(loaded).toEqual(['scene']);
  // Holds back further loads for 1000 ms: 900 ms later there is nothing new, after 1800 ms there
  // is.
  document.body.click();
  await vi.advanceTimersByTimeAsync(900);
  expect(loaded).toEqual(['scene']);
  await vi.advanceTimersByTimeAsync(900);
  expect(loaded).toEqual(['scene', 'about']);
  vi.useRealTimers();
});

test('without a connection, the user is told, and code is waited for', async () => {
  const alert = vi.fn();
  vi.stubGlobal('alert', alert);
  const lost = new TypeError('Failed to fetch dynamically imported module: https://site.example/About.js');
  const load = vi.fn().mockResolvedValue(() => 'About');
  for (let attempt = 1; attempt <= 3; attempt++) load.mockRejectedValueOnce(lost);
  const About = loadLater<object>(load);
  // Nothing shows the component yet, so the first failure ends this load at once, and the render
  // below starts another.
  await loadAllLater();
  render(
    <Boundary>
      <Suspense fallback="Loading">
        <About />
      </Suspense>
    </Boundary>,
  );
  // The render meets the two remaining failures and waits 1000 and then 2000 ms, so the text takes
  // about three seconds, longer than the query waits by default.
  await screen.findByText('About', {}, { timeout: 5000 });
  expect(alert).toHaveBeenCalledTimes(1);
});
