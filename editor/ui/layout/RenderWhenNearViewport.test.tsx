// @vitest-environment happy-dom

import { act, render, screen } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { RenderWhenNearViewport } from './RenderWhenNearViewport';

test('content stays although its placeholder is reported to have gone', () => {
  let report = (_entries: { isIntersecting: boolean }[]) => {};
  const Observer = class {
    constructor(callback: typeof report) {
      report = callback;
    }
    observe() {}
    disconnect() {}
  };
  vi.stubGlobal('IntersectionObserver', Observer);
  onTestFinished(() => void vi.unstubAllGlobals());
  render(<RenderWhenNearViewport placeholderHeight={10}>Content</RenderWhenNearViewport>);
  expect(screen.queryByText('Content')).toBeNull();
  for (const isIntersecting of [true, false]) act(() => report([{ isIntersecting }]));
  screen.getByText('Content');
});
