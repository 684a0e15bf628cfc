// @vitest-environment happy-dom
import {
  AuthenticatedUserContext,
  signedOutState,
  signedOutUser,
} from '@editor/account/AuthenticatedUserContext';
import { msg } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { SaveProjectAsDialog } from './SaveProjectAsDialog';
import type { StorageProvider, StorageProviderOperations } from './StorageProvider';
import type { StorageProvidersAccess } from './StorageProvidersHost';
import { StorageProvidersHost } from './StorageProvidersHost';

// Unmounts what each test rendered, since `screen` searches the whole document and would otherwise
// find leftovers of the test before.
afterEach(cleanup);

/**
 * A fake whose `operations` come first in the spread, so the auto-save and picker below replace
 * any that a test passes in.
 */
const makeProvider = (internalName: string, operations: StorageProviderOperations): StorageProvider => ({
  internalName,
  name: msg(internalName),
  // Matches by prefix, which lets two providers claim one argument: "diskette/game.json" starts
  // with both "disk" and "diskette". Without arguments `project` is undefined and the result is
  // null.
  getFileMetadataFromAppArguments: ({ _: [project] }) =>
    project?.startsWith(internalName) ? { fileIdentifier: project } : null,
  createOperations: ({ setDialog, closeDialog, authenticatedUser }) => ({
    ...operations,
    // Reads the store when it is called, not when the operations are created, so a sign-in that
    // happens in between still counts. Asking for the header is the trace that the test looks for.
    onAutoSaveProject: async () => void authenticatedUser.store.getState().session?.getAuthorizationHeader(),
    // Resolves with null as soon as the dialog is set, without waiting for an answer; the dialog
    // stays until its button calls `closeDialog`.
    onOpenWithPicker: async () => {
      setDialog(() => (
        <button type="button" onClick={closeDialog}>
          Close
        </button>
      ));
      return null;
    },
  }),
});
const onOpen = async () => ({ content: {} });
const disk = makeProvider('disk', { onOpen });
const diskette = makeProvider('diskette', { onOpen });
/**
 * Has no `onOpen`, which tells its operations apart from those of the default provider.
 */
const download = makeProvider('download', {});

/**
 * Hands out getters because the child function gets the access anew on each render; a value copied
 * here would miss later ones.
 */
function openHost(projects: string[], user = signedOutUser) {
  let access = {} as StorageProvidersAccess;
  let renders = 0;
  render(
    <AuthenticatedUserContext.Provider value={user}>
      <StorageProvidersHost
        appArguments={{ _: projects }}
        storageProviders={[disk, diskette, download]}
        defaultStorageProvider={disk}
      >
        {(given) => {
          access = given;
          renders++;
          return null;
        }}
      </StorageProvidersHost>
    </AuthenticatedUserContext.Provider>,
  );
  return { get: () => access, getRenders: () => renders };
}

it('starts with the provider that understands the arguments, the first of several', () => {
  expect(openHost([]).get().initialFileMetadataToOpen).toBeNull();

  // Silences the expected warning and counts it.
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const access = openHost(['diskette/game.json']).get();
  expect(access.initialFileMetadataToOpen).toEqual({ fileIdentifier: 'diskette/game.json' });
  // "disk" is listed before "diskette", so it wins. It is also the default, so it's the metadata
  // above that shows a choice by argument.
  expect(access.getStorageProvider()).toBe(disk);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

it('lets operations know who signed in, and shows the dialogs of providers', async () => {
  const store = new Store(signedOutState);
  // A store of its own, so that signing in doesn't reach the shared `signedOutUser`.
  const host = openHost([], { ...signedOutUser, store });
  const getAuthorizationHeader = vi.fn(async () => 'Bearer');
  act(() =>
    store.update({ session: { userId: 'ada', email: '', emailVerified: true, getAuthorizationHeader } }),
  );
  // Signing in changes the store but not the user object in the context, so the host doesn't
  // render again.
  expect(host.getRenders()).toBe(1);
  expect(host.get().getStorageProviderOperations(download).onOpen).toBeUndefined();
  const operations = host.get().getStorageProviderOperations();
  await operations.onAutoSaveProject!({} as never, { fileIdentifier: '' });
  expect(getAuthorizationHeader).toHaveBeenCalled();

  await operations.onOpenWithPicker!();
  fireEvent.click(await screen.findByText('Close'));
  expect(screen.queryByText('Close')).toBeNull();
});

it('asks for the name of a copy until there is one', async () => {
  const onSave = vi.fn();
  render(
    <SaveProjectAsDialog
      nameSuggestion=" "
      displayOptionToGenerateNewProjectUuid
      onSave={onSave}
      onCancel={() => {}}
    />,
  );
  // The suggestion is a single space, which counts as empty: the click shows the message in place
  // of saving.
  fireEvent.click(screen.getByRole('button', { name: 'Save' }));
  expect(screen.getByText('Project name cannot be empty.')).toBeTruthy();
  fireEvent.click(screen.getByLabelText('Start a new game from this project'));
  // Typing adds to the space that is already there: " " and "My game " give " My game ", so the
  // name arrives untrimmed. The single call also proves that the first click saved nothing.
  await userEvent.type(screen.getByRole('textbox'), 'My game {Enter}');
  expect(onSave).toHaveBeenCalledExactlyOnceWith({ name: ' My game ', generateNewProjectUuid: true });
});
