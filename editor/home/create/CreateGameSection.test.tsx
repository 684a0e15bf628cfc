// @vitest-environment happy-dom
import type { FileMetadataAndStorageProviderName } from '@editor/storage/StorageProvider';
import {
  type ProjectFileState,
  ProjectFileStateContext,
  type ProjectFiles,
} from '@editor/workbench/useProjectFiles';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { PreferencesProvider } from '@foundation/preferences/PreferencesProvider';
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { AlertDialogProvider } from '@ui/dialogs/AlertDialogProvider';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CreateGameSection } from './CreateGameSection';

const platform = vi.hoisted(() => ({ isDesktop: true }));
vi.mock('@foundation/optionalRequire', () => ({
  get isDesktop() {
    return platform.isDesktop;
  },
  optionalRequire: () => null,
}));

const deleteBrowserProject = vi.hoisted(() => vi.fn());
vi.mock('@editor/storage/browserProjectsDatabase', () => ({ deleteBrowserProject }));

const makeGame = (number: number): FileMetadataAndStorageProviderName => ({
  storageProviderName: 'LocalFile',
  fileMetadata: { fileIdentifier: `/games/${number}.json`, ...(number > 0 && { name: `Game ${number}` }) },
});

function openSection(canOpen = true) {
  const onOpenProject = vi.fn();
  const onSelectExampleShortHeader = vi.fn();
  const projectFiles = {
    onOpenRecentFile: onOpenProject,
    onSelectExampleShortHeader,
  } as Partial<ProjectFiles>;
  render(
    <PreferencesProvider>
      <AlertDialogProvider>
        <WorkbenchContext value={{ projectFiles } as Workbench}>
          <ProjectFileStateContext value={{ canOpen } as ProjectFileState}>
            <CreateGameSection />
          </ProjectFileStateContext>
        </WorkbenchContext>
      </AlertDialogProvider>
    </PreferencesProvider>,
  );
  return { onOpenProject, onSelectExampleShortHeader };
}

beforeEach(() => {
  platform.isDesktop = true;
  localStorage.clear();
});
afterEach(cleanup);

it('lists the latest games, and forgets those that the user removes', async () => {
  const games = Array.from({ length: 25 }, (_, index) => makeGame(index));
  // Nothing else leads to it.
  const recentProjectFiles = [...games, { ...makeGame(25), storageProviderName: 'BrowserIndexedDB' }];
  localStorage.setItem('vn-preferences', JSON.stringify({ recentProjectFiles }));
  const { onOpenProject } = openSection();
  expect(screen.getAllByRole('button', { name: 'Open' })).toHaveLength(21);
  screen.getByText('Game 25');
  fireEvent.click(screen.getAllByRole('button', { name: 'Open' })[1]!);
  expect(onOpenProject).toHaveBeenCalledWith(makeGame(1));

  fireEvent.click(screen.getAllByRole('button', { name: 'Delete' })[0]!);
  await screen.findByText(/"\/games\/0.json" will be removed from this list/);
  fireEvent.click(screen.getByRole('button', { name: 'Remove' }));
  await waitFor(() => expect(screen.queryByText('/games/0.json')).toBeNull());
  const stored = JSON.parse(localStorage.getItem('vn-preferences')!);
  expect(stored.recentProjectFiles).toEqual(recentProjectFiles.slice(1));
});

it('tells versions of a game apart by their time', () => {
  const recentProjectFiles = [1, 2, 3].map((second) => ({
    fileMetadata: {
      fileIdentifier: `/${second}.json`,
      name: second < 3 ? 'Frog' : 'Bee',
      lastModifiedDate: new Date(2026, 0, 2, 3, 4, second).getTime(),
    },
    storageProviderName: 'LocalFile',
  }));
  localStorage.setItem('vn-preferences', JSON.stringify({ recentProjectFiles }));
  openSection();
  const times = screen
    .getAllByText(/On this computer/)
    .map(({ textContent }) => /3:04\S*/.exec(textContent)?.[0]);
  expect(times).toEqual(['3:04:01', '3:04:02', '3:04']);
});

it('keeps listing a game of the browser that could not be deleted', async () => {
  const game = { ...makeGame(1), storageProviderName: 'BrowserIndexedDB' };
  localStorage.setItem('vn-preferences', JSON.stringify({ recentProjectFiles: [game] }));
  deleteBrowserProject.mockRejectedValue(new Error('Blocked'));
  openSection();
  fireEvent.click(screen.getByRole('button', { name: 'Delete' }));
  await screen.findByText(/"Game 1" will be deleted from this browser/);
  fireEvent.click(screen.getAllByRole('button', { name: 'Delete' }).at(-1)!);
  await screen.findByText(/"Game 1" is still saved in this browser/);
  expect(localStorage.getItem('vn-preferences')).toContain('Game 1');
});

it('offers what can be edited here', () => {
  const { onSelectExampleShortHeader } = openSection(false);
  expect(screen.queryByText('Your games')).toBeNull();
  expect(screen.queryByText('Open a project file')).toBeNull();
  fireEvent.click(screen.getByText('Start from a blank 2D game'));
  expect(onSelectExampleShortHeader.mock.calls[0]![0].slug).toBe('blank-2d');
  fireEvent.click(screen.getByRole('button', { name: '3D' }));
  expect(screen.getAllByRole('button', { name: 'Edit' })).toHaveLength(2);
  cleanup();

  platform.isDesktop = false;
  openSection();
  expect(screen.getAllByRole('button', { name: 'Edit' })).toHaveLength(2);
  fireEvent.click(screen.getByRole('button', { name: '3D' }));
  expect(screen.queryByRole('button', { name: 'Edit' })).toBeNull();
  expect(screen.getAllByRole('button', { name: 'Open in the desktop app' })).toHaveLength(2);
});

it.each([
  ['3D', 'Start from a blank 3D game', ''],
  ['2d', 'Start from a blank 2D game', ''],
  ['4d', 'Start from a blank 2D game', '?start=4d'],
])('starts with what the window was asked for: %s', (start, button, addressAfterwards) => {
  const scroll = vi.spyOn(HTMLElement.prototype, 'scrollIntoView').mockReturnValue();
  window.history.replaceState(null, '', `/?start=${start}`);
  openSection();
  expect(screen.getByRole('button', { name: button })).toBeTruthy();
  expect(window.location.search).toBe(addressAfterwards);
  expect(scroll).toHaveBeenCalledTimes(addressAfterwards ? 0 : 1);
  scroll.mockRestore();
});
