// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react';
import { Component, type ReactNode, Suspense } from 'react';
import { expect, test, vi } from 'vitest';
import { loadLater } from './loadLater';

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
  expect(load).toHaveBeenCalledTimes(1);
  await expect
    .poll(() => {
      show();
      return screen.queryByText('About');
    })
    .not.toBeNull();
});
