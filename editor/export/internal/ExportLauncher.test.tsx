// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import {
  EventsFunctionsExtensionsContext,
  type EventsFunctionsExtensionsState,
} from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { GameRegistrationState } from '@editor/games/useGameRegistration';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { act, renderHook, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import type { ExportPipeline } from '../ExportPipeline';
import { ExportLauncher } from './ExportLauncher';
import { useExportRun } from './useExportRun';

// The code under test uses the core library as the global "vn", so it has to exist before a
// project is created.
vi.stubGlobal('vn', createCoreLibrary());

it('registers the game that it exports once that is confirmed, and needs no answer for that', async () => {
  // A pipeline whose steps do nothing. Its packageNameWarningType matters: without one, the
  // launcher would not ask confirmPackaging at all.
  const pipeline = {
    name: 'test',
    packageNameWarningType: 'desktop',
    getInitialExportState: () => null,
    canLaunchBuild: () => true,
    isNavigationDisabled: () => false,
    renderHeader: () => null,
    renderExportFlow: ({ launchExport }) => (
      <button type="button" onClick={launchExport}>
        Export
      </button>
    ),
    async prepareExporter() {},
    async launchExport() {},
    async launchResourcesDownload() {},
    launchCompression: async () => 'game.zip',
    renderDoneFooter: ({ compressionOutput }) => String(compressionOutput),
  } satisfies ExportPipeline;
  // The launcher reads only this member of the context, so the rest is left out behind a cast.
  const extensions = { async ensureLoadSucceeded() {} } as EventsFunctionsExtensionsState;
  // Never settles, like a service that doesn't answer. An export that waited for it would never
  // reach its footer, and the poll below would time out.
  const registerGameIfNeeded = vi.fn(() => new Promise<void>(() => {}));
  // Says no to the first launch and yes to every later one.
  const confirmPackaging = vi.fn(async () => true).mockResolvedValueOnce(false);
  const { user } = renderWidget(
    <EventsFunctionsExtensionsContext value={extensions}>
      <ExportLauncher
        project={vn.ProjectHelper.createNewVNRTProject()}
        exportPipeline={pipeline}
        confirmPackaging={confirmPackaging}
        registration={{ registerGameIfNeeded } as unknown as GameRegistrationState}
        setIsNavigationDisabled={() => {}}
      />
    </EventsFunctionsExtensionsContext>,
  );
  // Found before any export and kept: the same element has to receive the footer later, since
  // screen readers announce only what changes inside a status that is already there.
  const status = screen.getByRole('status');
  await user.click(screen.getByText('Export'));
  expect(confirmPackaging).toHaveBeenCalledOnce();
  // Refusing has to stop everything, the registration included.
  expect(registerGameIfNeeded).not.toHaveBeenCalled();
  await user.click(screen.getByText('Export'));
  await expect.poll(() => status.textContent).toBe('game.zip');
  expect(registerGameIfNeeded).toHaveBeenCalledOnce();
});

it.each([
  [new TypeError('Failed to fetch'), 'The service could not be reached.'],
  [new Error('Could not download 1 files:\n Failed to fetch'), 'The service could not be reached.'],
  [new Error('The disk is full.'), 'The disk is full.'],
])('says why it failed in words for the user: %s', async (error, text) => {
  // The failures are intended, so what is logged about them stays out of the test output.
  vi.spyOn(console, 'error').mockReturnValue();
  const showMessageBox = vi.spyOn(EditorWindow, 'showMessageBox').mockReturnValue();
  const { result } = renderHook(() => useExportRun('test'));
  const project = vn.ProjectHelper.createNewVNRTProject();
  // The rejection has to be handled inside launch: if it came through, this line would fail the
  // test before the message is checked.
  await act(() => result.current.launch(project, () => Promise.reject(error)));
  // The first two rows show that "Failed to fetch" is replaced by the friendlier sentence even
  // inside a longer message. The third shows that another message reaches the user as it is, after
  // a blank line.
  expect(showMessageBox).toHaveBeenCalledWith(expect.stringContaining(`exported.\n\n${text}`), 'error');
  // Puts the real methods back, so that each row sets up its own spies.
  vi.restoreAllMocks();
});
