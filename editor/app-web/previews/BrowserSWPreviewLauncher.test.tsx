// @vitest-environment happy-dom
import type { PreviewLauncher, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { act, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { createRef } from 'react';
import { expect, it, vi } from 'vitest';
import { BrowserSWPreviewLauncher } from './BrowserSWPreviewLauncher';

// Replaces the module that does the launching, so the component's own error handling runs without
// any export or popup.
vi.mock('./launchBrowserPreview', () => ({
  immediatelyPreparePreviewWindows: () => [],
  launchBrowserPreview: () => Promise.reject(new Error('The disk is full.')),
}));

it('tells why a preview failed, until all are closed', async () => {
  // The component logs the failure it catches; this keeps the expected error out of the test
  // output.
  vi.spyOn(console, 'error').mockReturnValue();
  const launcher = createRef<PreviewLauncher>();
  renderWidget(
    <BrowserSWPreviewLauncher
      ref={launcher}
      crashReportUploadLevel="none"
      updateCode={async () => {}}
      getIncludeFileHashs={() => ({})}
      getStoragePlace={() => ''}
      getResourceAccess={() => null}
      onExport={() => {}}
    />,
  );
  // With empty options there are no windows to close, and this isn't a gameplay test, so the
  // launch resolves to false instead of rejecting.
  await act(() => launcher.current!.launchPreview({} as PreviewLaunchOptions));
  expect(screen.getByText(/The disk is full/)).toBeTruthy();
  act(() => launcher.current!.closeAllPreviews!({ ofThisWindow: true }));
  expect(screen.queryByText(/The disk is full/)).toBeNull();
});
