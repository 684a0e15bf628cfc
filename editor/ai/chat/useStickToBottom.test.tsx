// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { ScrollView } from '@ui/layout/ScrollView';
import { expect, onTestFinished, test, vi } from 'vitest';
import { useStickToBottom } from './useStickToBottom';

function Chat() {
  const { view, content, onScroll } = useStickToBottom('chat');
  return (
    <ScrollView ref={view} onScroll={onScroll} id="view">
      <div ref={content} />
    </ScrollView>
  );
}

test('the end stays in view while answers grow, until the user scrolls up', () => {
  let notifyResize = () => {};
  class FakeObserver {
    constructor(callback: () => void) {
      notifyResize = callback;
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', FakeObserver);
  onTestFinished(() => void vi.unstubAllGlobals());
  const view = render(<Chat />).container.querySelector('#view') ?? expect.fail('Nothing is shown.');
  let height = 0;
  Object.defineProperties(view, { scrollHeight: { get: () => height }, clientHeight: { value: 500 } });
  const grow = (to: number) => {
    height = to;
    notifyResize();
  };
  const getRest = () => height - 500 - view.scrollTop;
  view.scrollTo = (({ top }: { top: number }) => {
    view.scrollTop = top - 500;
  }) as never;

  grow(1000);
  // The answer gets its text before the page tells that it was scrolled.
  height = 1400;
  view.dispatchEvent(new Event('scroll'));
  grow(1400);
  expect(getRest()).toBe(0);
  view.scrollTop = 300;
  view.dispatchEvent(new Event('scroll'));
  grow(1800);
  expect(view.scrollTop).toBe(300);
});
