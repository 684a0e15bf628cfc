// @vitest-environment happy-dom

import { msg } from '@foundation/i18n';
import { act, screen } from '@testing-library/react';
import { createRef } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { renderWidget } from '../testing/renderWidget';
import { EditorPanesMosaic, type EditorPanesMosaicHandle } from './EditorPanesMosaic';

// The layout is persisted after 2 seconds, which the tests step through by hand.
beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

const editors = Object.fromEntries(
  ['canvas', 'objects', 'layers'].map((name) => [
    name,
    { title: msg(name), renderEditor: () => `${name} content` },
  ]),
);

function renderMosaic(props = {}) {
  const mosaic = createRef<EditorPanesMosaicHandle>();
  const onPersistNodes = vi.fn();
  renderWidget(
    <EditorPanesMosaic
      ref={mosaic}
      editors={editors}
      centralNodeId="canvas"
      initialNodes={{ direction: 'row', first: 'canvas', second: 'objects', splitPercentage: 70 }}
      onPersistNodes={onPersistNodes}
      {...props}
    />,
  );
  // The first render persists the layout as well; that call is let through and forgotten, so the
  // tests count only their own changes.
  vi.advanceTimersByTime(2000);
  onPersistNodes.mockReset();
  const toggle = (name: string) => {
    let isAdded: boolean | undefined;
    act(() => {
      isAdded = mosaic.current?.toggleEditor(name, 'bottom');
    });
    return isAdded;
  };
  return { mosaic, onPersistNodes, toggle, names: () => mosaic.current!.getOpenedEditorNames() };
}

test('panes are added, hidden and shown again', () => {
  const { toggle, names } = renderMosaic();
  expect([toggle('layers'), names()]).toEqual([true, ['canvas', 'layers', 'objects']]);
  // Hiding a pane and showing it again both return false, as does an unknown name, which changes
  // nothing; only an added pane gives true.
  expect([toggle('objects'), names()]).toEqual([false, ['canvas', 'layers']]);
  expect([toggle('objects'), names()]).toEqual([false, ['canvas', 'layers', 'objects']]);
  expect([toggle('missing'), names()]).toEqual([false, ['canvas', 'layers', 'objects']]);
});

test('two panes that are hidden at once are both hidden', () => {
  const { mosaic, toggle, names } = renderMosaic();
  toggle('layers');
  // Both calls come before the next render, so the second has to build on the result of the first
  // and not on the rendered layout.
  act(() => {
    mosaic.current?.toggleEditor('layers', 'bottom');
    mosaic.current?.toggleEditor('objects', 'right');
  });
  expect(names()).toEqual(['canvas']);
});

test('closing a pane takes it out of the layout, which is persisted after a delay', () => {
  const { names, onPersistNodes, toggle } = renderMosaic();
  toggle('layers');
  vi.advanceTimersByTime(1000);
  act(() => screen.getAllByRole('button', { name: 'Close' })[2]?.click());
  // The close came 1000 ms after the toggle and restarted the wait, so both changes are persisted
  // in one call, 2000 ms after the second.
  vi.advanceTimersByTime(1999);
  expect(onPersistNodes).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1);
  expect(onPersistNodes).toHaveBeenCalledOnce();
  expect(names()).toHaveLength(2);
});

test('a collapsed pane gets its size back', () => {
  const { mosaic, onPersistNodes } = renderMosaic();
  const shares = [
    () => mosaic.current!.collapseEditor('objects'),
    () => mosaic.current!.uncollapseEditor('objects', 50),
  ].map((change) => {
    act(() => void change());
    vi.advanceTimersByTime(2000);
    return onPersistNodes.mock.lastCall?.[0].splitPercentage;
  });
  // The objects pane has 30 percent beside a split at 70: collapsing it moves the split to 100,
  // and its own 30 come back, not the given 50.
  expect(shares).toEqual([100, 70]);
  // The pane is no longer collapsed, so there is nothing to undo.
  expect(mosaic.current!.uncollapseEditor('objects', 50)).toBe(false);
});

test('a pane without a description is left empty, and the rest is rendered', () => {
  // Silenced, as the error is expected.
  const error = vi.spyOn(console, 'error').mockReturnValue();
  renderMosaic({ initialNodes: { direction: 'row', first: 'canvas', second: 'old-pane' } });
  screen.getByText('canvas content');
  expect(error).toHaveBeenCalledWith('Trying to render un unknown editor: old-pane');
});
