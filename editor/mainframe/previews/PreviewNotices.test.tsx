// @vitest-environment happy-dom
import { runnerStore } from '@editor/preview/gameplayTests/runner';
import type { PreviewLauncher } from '@editor/preview/PreviewLauncher';
import { act, fireEvent, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { makeTestFrame } from '../project/testing/makeTestFrame';
import { FrameProvider } from '../providers/FrameProvider';
import { noPreviewReports } from '../state/previewReports';
import { PreviewNotices } from './PreviewNotices';

it('closes games that failed to hot-reload, but no gameplay test and nothing in other windows', () => {
  const { frame } = makeTestFrame([]);
  const closeAllPreviews = vi.fn<NonNullable<PreviewLauncher['closeAllPreviews']>>();
  const previewLauncher = {
    closeAllPreviews,
    getPreviewDebuggerServer: () => null,
  } as Partial<PreviewLauncher> as PreviewLauncher;
  const gameHotReloadLogs = [{ kind: 'fatal', message: 'no' }];
  frame.store.update({ previewLauncher, previewReports: { ...noPreviewReports, gameHotReloadLogs } });
  renderWidget(
    <FrameProvider frame={frame} variant={frame.getServices().variant}>
      <PreviewNotices />
    </FrameProvider>,
  );
  act(() => runnerStore.update({ stopper: new AbortController() }));
  fireEvent.click(screen.getByText('Close and launch a new preview'));
  expect(closeAllPreviews).not.toHaveBeenCalled();
  act(() => runnerStore.update({ stopper: null }));
  fireEvent.click(screen.getByText('Close and launch a new preview'));
  expect(closeAllPreviews).toHaveBeenCalledExactlyOnceWith({ ofThisWindow: true });
  expect(frame.store.getState().previewReports.gameHotReloadLogs).toEqual([]);
});
