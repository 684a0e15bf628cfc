// @vitest-environment happy-dom

import { AuthenticatedUserContext } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { projectApi } from '@editor/services/project';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { cloudAutosaves } from '@editor/storage/cloud/CloudProjectAutosaveCache';
import {
  type ProjectFileState,
  ProjectFileStateContext,
  type ProjectFiles,
} from '@editor/workbench/useProjectFiles';
import { type Workbench, WorkbenchContext } from '@editor/workbench/Workbench';
import { screen, waitFor } from '@testing-library/react';
import { renderWidget } from '@ui/testing/renderWidget';
import { expect, it, vi } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import { signIn } from '../../services/testing/signIn';
import { useGameOperations } from './useGameOperations';

const services = await startTestServices();

/**
 * A hook can only run inside a component, so this button gives the test a way to call it. Skipping
 * the confirmation leaves out the word to be typed, but not the question about a project that is
 * open.
 */
function DeleteButton() {
  const { deleteCloudProject } = useGameOperations();
  // The identifier equals the one in the file state rendered below, which makes the hook treat the
  // project as open. With another provider name than that of the cloud, the deletion would end at
  // once.
  const file = { storageProviderName: 'Cloud', fileMetadata: { fileIdentifier: 'comet', name: 'Comet' } };
  return (
    <button type="button" onClick={() => void deleteCloudProject(file, { skipConfirmation: true })}>
      Delete
    </button>
  );
}

it('keeps a project open that the service refuses to delete, and forgets its changes once it is deleted', async () => {
  // The hook logs the refusal that this test provokes, which would clutter the output.
  vi.spyOn(console, 'error').mockReturnValue();
  const session = await signIn(services, people.ada);
  const onCloudProjectsChanged = vi.fn();
  const authenticatedUser = { ...makeUser({ session }), onCloudProjectsChanged };
  const closeDeletedProject = vi.fn();
  // Holds just the one method that the hook takes from the project files.
  const workbench = { projectFiles: { closeDeletedProject } as Partial<ProjectFiles> } as Workbench;
  const { user } = renderWidget(
    <AuthenticatedUserContext value={authenticatedUser}>
      <WorkbenchContext value={workbench}>
        <ProjectFileStateContext value={{ fileMetadata: { fileIdentifier: 'comet' } } as ProjectFileState}>
          <DeleteButton />
        </ProjectFileStateContext>
      </WorkbenchContext>
    </AuthenticatedUserContext>,
  );
  // Refuses one request only. The second click reaches the ordinary handler of the test services.
  services.failNext('project DELETE /project/:id', new Refusal(403));
  await user.click(screen.getByRole('button', { name: 'Delete' }));
  await user.click(await screen.findByRole('button', { name: 'Continue' }));
  await screen.findByText("You don't have permissions to delete this project.");
  // Closing would throw away unsaved changes of a project that still exists.
  expect(closeDeletedProject).not.toHaveBeenCalled();
  // It may be deleted all the same.
  expect(onCloudProjectsChanged).toHaveBeenCalledOnce();

  await user.click(screen.getByRole('button', { name: 'OK' }));
  // The service gives the new project an id of its own, while the button deletes a fixed one. The
  // project is therefore also stored under that id, or the second deletion wouldn't find it.
  const { id } = await projectApi('POST /project', { body: { name: 'Comet', gameId: 'comet' }, session });
  services.state.projects.set('comet', services.state.projects.get(id)!);
  // Replaced so that the test only sees which autosave is to be removed, without touching a real
  // store.
  const remove = vi.spyOn(cloudAutosaves, 'remove').mockResolvedValue();
  await user.click(screen.getByRole('button', { name: 'Delete' }));
  await user.click(await screen.findByRole('button', { name: 'Continue' }));
  // The autosave is removed after the project is closed, so once this call is seen, the check
  // below needs no waiting.
  await waitFor(() =>
    expect(remove).toHaveBeenCalledWith({ userId: people.ada.id, cloudProjectId: 'comet' }),
  );
  expect(closeDeletedProject).toHaveBeenCalledOnce();
});
