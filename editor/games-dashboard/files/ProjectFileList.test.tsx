// @vitest-environment happy-dom
import { type ProjectFileState, ProjectFileStateContext } from '@editor/workbench/useProjectFiles';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { screen, waitFor } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { ProjectFileList } from './ProjectFileList';

/**
 * `vi.mock` is moved above the imports, so the mock it returns has to be created there too,
 * through `vi.hoisted`.
 */
const deleteBrowserProject = vi.hoisted(() => vi.fn());
vi.mock('@editor/storage/browserProjectsDatabase', () => ({ deleteBrowserProject }));

it('never forgets a project of the browser without deleting it', async () => {
  // The files have no name, so each row shows its identifier. Using the provider's name for that
  // lets the test find a row by its provider.
  const recentProjectFiles = ['BrowserIndexedDB', 'LocalFile'].map((storageProviderName) => ({
    storageProviderName,
    fileMetadata: { fileIdentifier: storageProviderName, gameId: 'frog' },
  }));
  const { user } = renderWidget(
    <WorkbenchContext value={{ projectFiles: {} } as Workbench}>
      <ProjectFileStateContext value={{ storageProviders: [] } as unknown as ProjectFileState}>
        <ProjectFileList gameId="frog" disabled={false} onDeleteCloudProject={async () => {}} />
      </ProjectFileStateContext>
    </WorkbenchContext>,
    { preferences: { recentProjectFiles } },
  );
  // The order matters: the local file goes first, so the check at the start of the second round
  // proves that removing it from the list deleted nothing.
  for (const [file, entry, button] of [
    ['LocalFile', 'Remove from list', 'Remove'],
    ['BrowserIndexedDB', 'Delete', 'Delete'],
  ] as const) {
    expect(deleteBrowserProject).not.toHaveBeenCalled();
    await user.pointer({ keys: '[MouseRight]', target: screen.getByText(file) });
    await user.click(await screen.findByRole('menuitem', { name: entry }));
    await user.click(await screen.findByRole('button', { name: button }));
    // The row disappears only once the file has left the recent files, so both ways must end
    // there.
    await waitFor(() => expect(screen.queryByText(file)).toBeNull());
  }
  // Leaving the list is not enough for a browser project; its stored data must have been deleted
  // as well.
  expect(deleteBrowserProject).toHaveBeenCalledWith('BrowserIndexedDB');
});
