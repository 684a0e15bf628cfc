// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { Suspense, use } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { useDebouncedCallback } from './useDebouncedCallback';
import { useInterval } from './useInterval';
import { useLoaded } from './useLoaded';
import { useLongTouch } from './useLongTouch';
import { useOnWindowResize } from './useOnWindowResize';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/**
 * Inside `act`, so that state changes caused by timers are rendered before the next check. The
 * async variant also lets promise callbacks run between timers.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

it('useInterval calls the latest callback, until the delay is null', async () => {
  const callbacks = [vi.fn(), vi.fn()];
  const { rerender } = renderHook(
    ({ index, delay }: { index: number; delay: number | null }) => useInterval(callbacks[index]!, delay),
    { initialProps: { index: 0, delay: 100 as number | null } },
  );
  // The first callback runs at 100. The next call is due at 200, and the new callback gets it only
  // if the rerender at 150 doesn't restart the interval.
  await wait(150);
  rerender({ index: 1, delay: 100 });
  await wait(50);
  // From here on nothing may run, though 500 milliseconds would have room for five more calls.
  rerender({ index: 1, delay: null });
  await wait(500);
  expect(callbacks.map((callback) => callback.mock.calls.length)).toEqual([1, 1]);
});

it('useInterval waits for a promise before it calls again', async () => {
  const callback = vi.fn(() => new Promise((resolve) => setTimeout(resolve, 250)));
  renderHook(() => useInterval(callback, 100));
  // The first call starts at 100 and its promise lasts until 350. An interval that didn't wait
  // would have called four times by now: at 100, 200, 300 and 400.
  await wait(450);
  expect(callback).toHaveBeenCalledTimes(2);
});

const DebouncedButton = ({ onClick }: { onClick: () => void }) => (
  <button type="button" onClick={useDebouncedCallback(onClick, 300)} />
);
/**
 * Created once, outside the component: `use` gets the same pending promise on each render, so the
 * part stays suspended.
 */
const endlessLoad = new Promise<never>(() => {});
const LoadingPart = () => use(endlessLoad);

describe('useDebouncedCallback', () => {
  it('calls once, when the calls have stopped, with the last arguments', async () => {
    const callback = vi.fn();
    const { result } = renderHook(() => useDebouncedCallback(callback, 300));
    // The calls come at 0, 100 and 250 milliseconds. Each pause is shorter than the delay of 300,
    // so each call cancels the timer of the one before.
    for (const [pause, value] of [
      [0, 'a'],
      [100, 'b'],
      [150, 'c'],
    ] as const) {
      await wait(pause);
      result.current(value);
    }
    // The last call was at 250, so the callback is due at 550: this stops at 549, and the next
    // wait reaches it.
    await wait(299);
    expect(callback).not.toHaveBeenCalled();
    await wait(1);
    expect(callback.mock.calls).toEqual([['c']]);
  });

  it('calls nothing after the component unmounts', async () => {
    const callback = vi.fn();
    const { result, unmount } = renderHook(() => useDebouncedCallback(callback, 300));
    result.current();
    unmount();
    // Unmounting cleared the first timer, but this call starts a new one. Only the check in the
    // timer's callback, whether the component is still mounted, keeps it from calling.
    result.current();
    await wait(500);
    expect(callback).not.toHaveBeenCalled();
  });

  it('still calls while another part of the screen loads', async () => {
    const callback = vi.fn();
    const renderScreen = (isLoading: boolean) => (
      <Suspense>
        <DebouncedButton onClick={callback} />
        {isLoading && <LoadingPart />}
      </Suspense>
    );
    const { rerender } = render(renderScreen(false));
    fireEvent.click(screen.getByRole('button'));
    // The boundary suspends again and hides the button that it already showed. React keeps the
    // state and the `useEffect` effects of such a hidden part, so the cleanup that cancels the
    // timer doesn't run.
    await act(async () => rerender(renderScreen(true)));
    // The button is still in the document, but role queries skip what isn't displayed.
    expect(screen.queryByRole('button')).toBeNull();
    await wait(300);
    expect(callback).toHaveBeenCalledTimes(1);
  });
});

it('useOnWindowResize is debounced, and ignores on-screen keyboards', async () => {
  const callback = vi.fn();
  renderHook(() => useOnWindowResize(callback));
  fireEvent(window, new Event('resize'));
  await wait(100);
  // This comes before the first event has led to a call, so the two count as one.
  fireEvent(window, new Event('resize'));
  await wait(200);
  expect(callback).toHaveBeenCalledTimes(1);

  // A focused checkbox brings up no keyboard, so a resize still counts.
  render(<input type="checkbox" autoFocus />);
  fireEvent(window, new Event('resize'));
  await wait(200);
  expect(callback).toHaveBeenCalledTimes(2);

  // With a text field focused, a resize at an unchanged width is taken for the keyboard, and the
  // count stays at two.
  render(<input autoFocus />);
  fireEvent(window, new Event('resize'));
  await wait(200);
  expect(callback).toHaveBeenCalledTimes(2);

  // The user makes the window wider.
  vi.stubGlobal('innerWidth', innerWidth + 100);
  // The text field still has the focus, but a keyboard doesn't change the width, so this resize
  // counts.
  fireEvent(window, new Event('resize'));
  await wait(200);
  expect(callback).toHaveBeenCalledTimes(3);
  vi.unstubAllGlobals();
});

function Target({ name, onLongTouch }: { name: string; onLongTouch: () => void }) {
  return (
    <button type="button" {...useLongTouch(onLongTouch, { context: 'list' }).contextMenuProps}>
      {name}
    </button>
  );
}

describe('useLongTouch', () => {
  const at = (clientX: number) => ({ touches: [{ clientX, clientY: 0 }] });

  // Ten pixels are the most that a finger may move: at 11 the touch no longer counts as a long
  // one.
  it.each([
    [10, 1],
    [11, 0],
  ])('a finger that moves %d pixels calls %d times', async (distance, calls) => {
    const onLongTouch = vi.fn();
    render(<Target name="item" onLongTouch={onLongTouch} />);
    const item = screen.getByText('item');
    fireEvent.touchStart(item, at(100));
    fireEvent.touchMove(item, at(100 + distance));
    await wait(600);
    expect(onLongTouch).toHaveBeenCalledTimes(calls);
    // The click that would follow is suppressed.
    expect(fireEvent.touchEnd(item)).toBe(calls === 0);
  });

  it('only one long touch is pending per context', async () => {
    const [first, second] = [vi.fn(), vi.fn()];
    render(<Target name="first" onLongTouch={first} />);
    render(<Target name="second" onLongTouch={second} />);
    fireEvent.touchStart(screen.getByText('first'), at(0));
    fireEvent.touchStart(screen.getByText('second'), at(0));
    // The second touch was ignored while the first was pending, so its end must not cancel the
    // first either.
    fireEvent.touchEnd(screen.getByText('second'));
    await wait(600);
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([1, 0]);
    // Once the first has been reported, the context is free again, even though that finger was
    // never lifted.
    fireEvent.touchStart(screen.getByText('second'), at(0));
    await wait(600);
    expect(second).toHaveBeenCalledTimes(1);
  });
});

describe('useLoaded', () => {
  it('shows what belongs to its dependencies, whenever the answers come', async () => {
    const answers = new Map<string, (text: string | Error) => void>();
    const load = (name: string) =>
      new Promise<string>((resolve, reject) => {
        // A new load of the same name replaces the entry, so `answer` settles the latest one.
        answers.set(name, (answer) => (answer instanceof Error ? reject(answer) : resolve(answer)));
      });
    const answer = (name: string, text: string | Error) => act(async () => answers.get(name)!(text));
    const { result, rerender, unmount } = renderHook(({ name }) => useLoaded(() => load(name), [name]), {
      initialProps: { name: 'Ada' },
    });
    // Kept from the render for Ada, to be called again when the hook already shows Ben.
    const { refresh: refreshAda } = result.current;
    await answer('Ada', 'games of Ada');
    expect(result.current.value).toBe('games of Ada');

    // What is there stays until the new answer comes, and when it doesn't.
    vi.spyOn(console, 'warn').mockImplementation(() => {});
    act(() => void refreshAda());
    await answer('Ada', new Error('offline'));
    expect(result.current).toMatchObject({ value: 'games of Ada', error: { message: 'offline' } });
    // Unlike a refresh, a retry drops the old value together with the error.
    act(() => result.current.retry());
    expect(result.current).toMatchObject({ value: undefined, error: undefined });

    rerender({ name: 'Ben' });
    await answer('Ben', 'games of Ben');
    // This answer arrives after Ben's and must not replace it.
    await answer('Ada', 'late games of Ada');
    // Nobody answers another load of Ada here, so an outdated refresh has to resolve by itself, or
    // the test would hang.
    expect(await refreshAda()).toBeUndefined();
    expect(result.current.value).toBe('games of Ben');

    // This refresh is still pending when the component unmounts. Its promise must resolve all the
    // same, or whoever awaits it would wait forever.
    const refreshed = result.current.refresh();
    unmount();
    await answer('Ben', 'late');
    expect(await refreshed).toBeUndefined();
  });
});
