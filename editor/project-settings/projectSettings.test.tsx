// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import { declareWorkshop } from '@core/testing/declareWorkshop';
import * as publicProfiles from '@editor/account/users/publicProfiles';
import { UsersAutocomplete } from '@editor/account/users/UsersAutocomplete';
import { edit } from '@editor/project/edits/edit';
import { ResourceManagementContext } from '@editor/resources/ResourceManagementContext';
import type { ResourceManagementProps } from '@editor/resources/ResourceManagementProps';
import { type PreviewsState, PreviewsStateContext } from '@editor/workbench/usePreviews';
import { showErrorBox } from '@foundation/messageBoxes';
import { act, cleanup, screen } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, test, vi } from 'vitest';
import { projectIcons, storeIcons } from './icons/projectIcons';
import { ProjectPropertiesDialog } from './ProjectPropertiesDialog';
import { ScenePropertiesDialog } from './ScenePropertiesDialog';

// Replaces the message boxes with mocks, so no box opens and a test can count the calls to
// `showErrorBox`. Vitest moves this call above the imports.
vi.mock('@foundation/messageBoxes');
// With `spy`, the real functions keep working until a test overrides one of them, as the last test
// does.
vi.mock('@editor/account/users/publicProfiles', { spy: true });
// The core library is reached through a global, which has to exist before a test creates a
// project.
globalThis.vn = createCoreLibrary();

/**
 * Opens the properties dialog on a new project, with just enough context for it to render and an
 * `onApply` that agrees at once.
 */
function showDialog() {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const [onClose, onPropertiesApplied] = [vi.fn(), vi.fn()];
  const resources = { resourceSources: [], resourceExternalEditors: [], getStorageProvider: () => ({}) };
  const { user } = renderWidget(
    <PreviewsStateContext value={{} as PreviewsState}>
      <ResourceManagementContext value={resources as unknown as ResourceManagementProps}>
        <ProjectPropertiesDialog
          {...{ project, onClose, onPropertiesApplied }}
          initialTab="properties"
          onApply={async () => true}
        />
      </ResourceManagementContext>
    </PreviewsStateContext>,
  );
  // `clear` also focuses the field, and `paste` goes to whatever has the focus, so the order
  // matters.
  const fill = async (label: string, text: string) => {
    await user.clear(screen.getByLabelText(label));
    await user.paste(text);
  };
  // Waits for the element to appear, which lets a test press buttons of a question that opens a
  // moment later.
  const press = async (name: string, role = 'button') => user.click(await screen.findByRole(role, { name }));
  // `original` is saved after the dialog has rendered but before any edit, as the state that
  // Cancel must bring back.
  return { project, original: project.save(), fill, press, onClose, onPropertiesApplied };
}

// Covers a value below the range, a fraction and an overflow: a width of 0 becomes 1, 12.7 becomes
// 12, and "1e999", which JavaScript reads as Infinity, ends as 60. The name loses its spaces.
test('Apply writes the corrected values, and tells a new name', async () => {
  const { project, fill, press, onPropertiesApplied } = showDialog();
  await fill('Game name', ' Moon ');
  await fill('Game resolution width', '0');
  await fill('Minimum FPS', '12.7');
  await fill('Maximum FPS (0 for unlimited)', '1e999');
  await press('Apply');
  expect(onPropertiesApplied).toHaveBeenCalledWith({ newName: 'Moon' });
  expect([project.getGameResolutionWidth(), project.getMinimumFPS(), project.getMaximumFPS()]).toEqual([
    1, 12, 60,
  ]);
});

test('what an agent sets while a dialog is open is shown, and stays', async () => {
  const { project, fill, press } = showDialog();
  // Makes a change the way a tool does, through `edit`, while the dialog stays open. `act` lets
  // React finish the resulting render before the next check.
  const editAsAgent = (change: () => void) =>
    act(() => edit({ kind: 'properties', place: { project } }, change, { origin: 'tool' }));
  // The typed name is still only in the dialog when the version changes, so Apply has to keep
  // both.
  await fill('Game name', 'Moon');
  editAsAgent(() => project.setVersion('2.0.0'));
  expect(screen.getByLabelText('Version number (X.Y.Z)')).toHaveProperty('value', '2.0.0');
  await press('Apply');
  expect([project.getName(), project.getVersion()]).toEqual(['Moon', '2.0.0']);
  // Removes the first dialog, so that the queries below only see the scene dialog.
  cleanup();

  const layout = project.insertNewLayout('Level', 0);
  layout.setWindowDefaultTitle('Sun');
  const ignore = () => {};
  renderWidget(<ScenePropertiesDialog {...{ project, layout }} onClose={ignore} onEditVariables={ignore} />);
  await fill('Window title', 'Moon');
  editAsAgent(() => layout.setStopSoundsOnStartup(false));
  await press('Ok');
  expect([layout.getWindowDefaultTitle(), layout.stopSoundsOnStartup()]).toEqual(['Moon', false]);
});

// Version "1" doesn't have the form X.Y.Z, so Apply shows one error and reports nothing. The
// loading screen is edited in place, which is why its value can be read from the project before
// any Apply.
test('a refused Apply leaves nothing behind, and Cancel restores everything or nothing', async () => {
  const { project, original, fill, press, onClose, onPropertiesApplied } = showDialog();
  await fill('Version number (X.Y.Z)', '1');
  await press('Apply');
  expect(showErrorBox).toHaveBeenCalledOnce();
  expect(onPropertiesApplied).not.toHaveBeenCalled();

  await press('Loading screen', 'tab');
  await fill('Progress bar width', '250');
  await press('Cancel');
  await press('Continue editing');
  // The typed 250 was limited to 100, and it is still there because the user chose to continue
  // editing.
  expect(project.getLoadingScreen().getProgressBarWidthPercent()).toBe(100);
  // The question has to be gone first, or the next press could hit its button and not the
  // dialog's.
  await expect.poll(() => screen.queryByText('Continue editing')).toBeNull();
  // The first press asks the question again and the second one answers it.
  await press('Cancel');
  await press('Cancel');
  expect(onClose).toHaveBeenCalledOnce();
  expect(project.save()).toEqual(original);
});

test('Cancel restores the properties of extensions, also when an agent has changed something meanwhile', async () => {
  declareWorkshop();
  const { project, original, fill, press } = showDialog();
  await fill('Address', 'The pier');
  // Shows that the address has already reached the project, so the last check really tests that
  // Cancel takes it back.
  expect(project.save()).not.toEqual(original);
  // An edit by a tool that changes no data, so the project can still be compared with `original`
  // as a whole.
  act(() => edit({ kind: 'editorSettings', place: { project } }, undefined, { origin: 'tool' }));
  await press('Cancel');
  expect(project.save()).toEqual(original);
});

/**
 * One distinct URL per icon, "blob:0", "blob:1" and so on, so a test can tell which icon ended up
 * where.
 */
const newIcons = projectIcons.map((_icon, index) => `blob:${index}`);
function makeProjectWithIcon(file: string) {
  const project = vn.ProjectHelper.createNewVNRTProject();
  project.load({ resources: { resources: [{ kind: 'image', name: 'desktop-icon-512.png', file }] } });
  return project;
}

// Storing can reject, or resolve without having stored anything. Both must make `storeIcons`
// reject and leave the project as it was.
test.each([
  ['fails', () => Promise.reject(new Error('The disk is full.'))],
  ['is abandoned', async () => {}],
])('when storing new icons %s, the resources are as before', async (_what, storeFiles) => {
  const project = makeProjectWithIcon('assets/old.png');
  const original = project.save();
  await expect(storeIcons(project, newIcons, { keepsPageFiles: false, storeFiles })).rejects.toThrow();
  expect(project.save()).toEqual(original);
});

// Here `storeFiles` does nothing either, yet the call succeeds. What differs from the abandoned
// case is the old file's URL in one row and `keepsPageFiles` in the other.
test.each([
  ['of a template, before the game is saved', 'https://templates.example/icon.png', false],
  ['that are missing beside a game at a URL', 'assets/gone.png', true],
])('new icons take the place of those %s', async (_which, file, keepsPageFiles) => {
  const project = makeProjectWithIcon(file);
  await storeIcons(project, newIcons, { keepsPageFiles, storeFiles: async () => {} });
  expect(project.getResourcesManager().getResource('desktop-icon-512.png').getFile()).toBe(newIcons[0]);
});

// Three kinds of author are told apart: "gone" has no profile and is reported with null,
// "nameless" has a profile without a username and is reported with an empty text and not the label
// shown for it, and "new" is the one picked from the search.
test("authors whose profile can't be loaded are kept, and no label is reported as a username", async () => {
  const onChange = vi.fn();
  vi.spyOn(publicProfiles, 'getUserPublicProfilesByIds').mockResolvedValue({
    nameless: { id: 'nameless', username: null },
  });
  vi.spyOn(publicProfiles, 'searchCreatorPublicProfilesByUsername').mockResolvedValue([
    { id: 'new', username: 'Anna' },
  ]);
  const { user } = renderWidget(<UsersAutocomplete userIds={['gone', 'nameless']} onChange={onChange} />);
  await screen.findByText('Unknown (no username)');
  await user.type(screen.getByRole('combobox'), 'An');
  await user.click(await screen.findByRole('option', { name: 'Anna' }));
  expect(onChange).toHaveBeenCalledWith([
    { userId: 'gone', username: null },
    { userId: 'nameless', username: '' },
    { userId: 'new', username: 'Anna' },
  ]);
});
