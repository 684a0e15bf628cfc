// @vitest-environment happy-dom
import { act, fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTab } from '../navigation/openProjectItems';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import { FrameProvider } from '../providers/FrameProvider';
import type { Frame } from '../state/Frame';
import { closeItemTabs } from '../tabs/closeEditorTabs';
import { type PanePlace, PanesContainer } from './PanesContainer';

/**
 * Reported as the client width of all elements, so the splitter's upper limit is 1200 - 300 = 900.
 */
const containerWidth = 1200;
let frame: Frame;
/**
 * The place last rendered for each pane, through which a test can call the pane's callbacks. An
 * entry remains after its pane is gone.
 */
const places: Record<string, PanePlace> = {};

/**
 * The width is set before rendering, so that the first render already chooses between drawers and
 * panes side by side.
 */
function openWindow(width: number) {
  vi.stubGlobal('innerWidth', width);
  renderWidget(
    <FrameProvider frame={frame} variant={frame.getServices().variant}>
      <PanesContainer
        renderPane={(place) => {
          places[place.paneIdentifier] = place;
          return null;
        }}
      />
    </FrameProvider>,
  );
}
const openChat = () => act(() => openTab(frame, { kind: 'ask-ai', paneIdentifier: 'right' }));
/**
 * Takes the tabs out of the store directly, without asking the pane to shrink first.
 */
const closeTabs = () =>
  frame.store.update(({ editorTabs }) => ({ editorTabs: closeItemTabs(editorTabs, ['ask-ai'], '') }));
const getPane = () => document.getElementById('pane-right');
/**
 * Within act, so that state set by a timer is rendered before the next assertion.
 */
const wait = (time: number) => act(() => vi.advanceTimersByTime(time));

beforeEach(() => {
  ({ frame } = makeTestFrame([]));
  vi.useFakeTimers();
  vi.stubGlobal('innerHeight', 800);
  // Nothing has a size here.
  const { prototype } = HTMLElement;
  vi.spyOn(prototype, 'clientWidth', 'get').mockReturnValue(containerWidth);
  // Follows the inline width that the splitter writes, and is 400 before there is one. Successive
  // drags therefore build on each other.
  vi.spyOn(prototype, 'offsetWidth', 'get').mockImplementation(function (this: HTMLElement) {
    return Number.parseFloat(this.style.width) || 400;
  });
  // Captures nothing, so the tests fire lostPointerCapture themselves to end a drag.
  prototype.setPointerCapture = () => {};
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

it('a side pane is shown while it has tabs, and collapses before its last one closes', () => {
  openWindow(containerWidth);
  expect(getPane()).toBeNull();
  expect(places['center']).toMatchObject({ isLeftMostPane: true, isRightMostPane: true });
  openChat();
  expect(getPane()).toBeTruthy();
  expect(places['center']).toMatchObject({ isLeftMostPane: true, isRightMostPane: false });

  const removeLastTab = vi.fn(closeTabs);
  act(() => places['right']!.onRequestPaneClose!(removeLastTab));
  // The timer takes 250 ms: after 200 the tab is still there, and 50 later the callback has run
  // and the pane is hidden.
  wait(200);
  expect(removeLastTab).not.toHaveBeenCalled();
  wait(50);
  expect(removeLastTab).toHaveBeenCalledOnce();
  expect(getPane()).toBeNull();

  // A tab that opens meanwhile keeps it.
  openChat();
  act(closeTabs);
  wait(200);
  // 200 of the 250 ms have passed when this tab opens. It must cancel the timer, or the pane would
  // vanish during the next wait.
  openChat();
  wait(1000);
  expect(getPane()?.className).not.toContain('closing');
});

it('its splitter stops at the minimum width of each pane', () => {
  openWindow(containerWidth);
  openChat();
  const line = screen.getByRole('separator');
  const dragBy = (distance: number) => {
    fireEvent.pointerDown(line, { clientX: 500 });
    fireEvent.pointerMove(line, { clientX: 500 + distance });
    fireEvent.lostPointerCapture(line);
    // The drag is over, so this move must change nothing. If it still counted, the first drag
    // would give 900px and not 450px.
    fireEvent.pointerMove(line, { clientX: 0 });
    return getPane()!.style.width;
  };
  // The right pane grows as the pointer goes left: 400 + 50 is 450, then 450 - 1000 stops at 300,
  // then 300 + 5000 stops at 900.
  expect([dragBy(-50), dragBy(1000), dragBy(-5000)]).toEqual(['450px', '300px', '900px']);
});

it('on a small window, a swipe towards its edge closes the drawer', () => {
  openWindow(500);
  openChat();
  const isOpen = () => !getPane()!.className.includes('closedDrawer');
  const swipe = (distance: number) => {
    const pane = getPane()!;
    const at = (clientX: number) => [{ clientX }];
    fireEvent.touchStart(pane, { touches: at(100) });
    fireEvent.touchMove(pane, { touches: at(100 + distance) });
    // Read before the touch ends, because that clears the transform.
    const moved = pane.style.transform;
    fireEvent.touchEnd(pane, { changedTouches: at(100 + distance) });
    return [moved, isOpen()];
  };
  // A swipe away from the edge has a negative distance and moves nothing. 60 is past the 30 pixels
  // for following but not the 80 for closing; 100 is past both.
  expect(swipe(-100)).toEqual(['', true]);
  expect(swipe(60)).toEqual(['translateX(60px)', true]);
  expect(swipe(100)).toEqual(['translateX(100px)', false]);
  openChat();
  expect(isOpen()).toBe(true);
});
