/** Changes that aren't in the cloud yet are kept on this computer, and the user is told so only when that is true. */
import { createCoreLibrary } from '@core/initialize';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { AuthenticationError } from '@editor/account/Authentication';
import { projectApi } from '@editor/services/project';
import { i18n } from '@foundation/i18n';
import { NotLoggedInError, WebApiError } from '@foundation/services/WebApiError';
import { beforeEach, expect, it, vi } from 'vitest';
import type { FileMetadata } from '../StorageProvider';
import { type CloudAutosave, type CloudAutosaveKey, cloudAutosaves } from './CloudProjectAutosaveCache';
import { CloudStorageProvider } from './CloudStorageProvider';
import { cleanUpCloudStorage } from './cleanUpCloudStorage';
import { getCloudWriteErrorMessage } from './cloudErrors';
import { clearCloudProjectResourcesAuthorization, getCloudProjectZip, uploadVersion } from './cloudFiles';
import {
  ensureCanAccess,
  getAutoSaveCreationDate,
  getAutosaveMetadata,
  isAutoSaveMissingOtherSaves,
  openCloudProject,
  unansweredCommits,
} from './openCloudProject';
import {
  autoSaveCloudProject,
  forgetAutosave,
  forgetOwnAutosave,
  saveAsCloudProject,
  saveCloudProject,
} from './saveCloudProject';
import { packVersion } from './versionArchive';

// Mocked without a factory: the functions of these two modules return undefined until `beforeEach`
// or a test gives them an answer.
vi.mock('@editor/services/project');
vi.mock('./cloudFiles');
// The JSON goes to the mocked upload as it is, without being packed.
vi.mock('./packVersionInBackground', () => ({ packVersionInBackground: async (json: Blob) => json }));

/**
 * What the service answers, by endpoint. One that isn't listed, such as the commit, gives
 * undefined. The current version is "bens", so a file opened at "first" is out of date.
 */
const answers: Record<string, unknown> = {
  'POST /project': { id: 'moon' },
  'POST /project/:id/action/create-presigned-urls': ['upload'],
  'GET /project/:id': {
    id: 'moon',
    currentVersion: 'bens',
    committedAt: '2100-01-01',
    lastCommittedBy: null,
  },
};
/**
 * Just the parts of a signed-in user that these tests need, with Ada's session.
 */
const user = {
  store: { waitFor: async () => {}, getState: () => ({ session: { userId: 'ada' } }) },
  onCloudProjectsChanged() {},
} as unknown as AuthenticatedUser;
const isKept = 'your changes are kept on this computer';

/**
 * For saves that have to fail. The message is made from the very object that the save was rejected
 * with, because kept failures are remembered by object.
 */
async function getMessage(save: Promise<unknown>): Promise<string> {
  const error = await save.then(
    () => null,
    (reason: Error) => reason,
  );
  return i18n._(getCloudWriteErrorMessage(error!));
}

// Each test starts with an empty store of autosaves. What the tested modules remember themselves
// isn't reset, such as `unansweredCommits` or who opened a project.
beforeEach(() => {
  globalThis.vn = createCoreLibrary();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(projectApi).mockImplementation(
    (async (endpoint: string) => answers[endpoint]) as typeof projectApi,
  );
  // Takes back the failures that an earlier test has set. Uploads succeed again and give the
  // version "adas".
  vi.mocked(uploadVersion).mockReset().mockResolvedValue('adas');
  const autosaves = new Map<string, CloudAutosave>();
  const toKey = (key: CloudAutosaveKey) => Object.values(key).join();
  vi.spyOn(cloudAutosaves, 'get').mockImplementation(async (key) => autosaves.get(toKey(key)));
  vi.spyOn(cloudAutosaves, 'remove').mockImplementation(async (key) => void autosaves.delete(toKey(key)));
  // The time is always 1, so in the expectations below 1 means that there is an autosave, and null
  // that there is none.
  vi.spyOn(cloudAutosaves, 'put').mockImplementation(
    async (key, autosave) => void autosaves.set(toKey(key), { ...autosave, createdAt: 1 }),
  );
});

it('offers changes that would have replaced a later save of somebody else', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const file = { fileIdentifier: 'moon', version: 'first' };
  // `isConfirmed` is the user's answer to the question whether the later save may be replaced.
  const save = (isConfirmed: boolean) =>
    saveCloudProject(
      user,
      project,
      file,
      { previousVersion: 'first' },
      { showAlert: vi.fn(), showConfirmation: async () => isConfirmed },
    );
  expect(await save(false)).toMatchObject({ wasSaved: false });
  // The refused changes haven't reached the cloud, so they have to be in the autosave.
  expect(await getAutoSaveCreationDate(user, file)).toBe(1);
  // The autosave grew from "first" and lacks what "bens" contains. Whoever opens it has to know
  // that.
  expect(await isAutoSaveMissingOtherSaves(user, file)).toBe(true);
  expect(await save(true)).toMatchObject({ wasSaved: true });
  // Once the changes are in the cloud, the autosave has served its purpose.
  expect(await getAutoSaveCreationDate(user, file)).toBeNull();
});

it('promises to keep the changes of a project, but not a copy that could not be made', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const questions = { showAlert: vi.fn(), showConfirmation: vi.fn() };
  const callbacks = { onStartSaving() {}, onMoveResources: async () => {} };
  vi.mocked(uploadVersion).mockImplementation(async () => {
    throw new Error('offline');
  });
  // Both saves below fail at the same upload. Only the first is of a project that exists already,
  // and only there may the message promise anything.
  const saving = saveCloudProject(user, project, { fileIdentifier: 'moon' }, {}, questions);
  expect(await getMessage(saving)).toContain(isKept);
  const copying = saveAsCloudProject(user, project, { name: 'Moon' }, callbacks);
  expect(await getMessage(copying)).not.toContain(isKept);
});

// Neither error is a refusal with a status. The second has a message of its own, while the text of
// the first comes from the general one, which includes the reason of the failure.
it.each([
  [new AuthenticationError('auth/network-request-failed'), 'Verify your internet connection'],
  [new NotLoggedInError(), 'Log in, then save again'],
])('tells a lost connection from a lost login: %s', (error, text) => {
  expect(i18n._(getCloudWriteErrorMessage(error))).toContain(text);
});

it('keeps the pictures that are only in this page, and asks nothing for those of a saved project', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const drawing = new vn.ImageResource();
  drawing.setName('drawing');
  // A blob URL works only in the page that made it, and only until it is revoked.
  drawing.setFile(URL.createObjectURL(new Blob(['pixels'])));
  project.getResourcesManager().addResource(drawing);
  const file = { fileIdentifier: 'moon' };
  // The stored version names the picture by this blob URL, so opening it later has to find the
  // content elsewhere.
  const saved = new Blob([JSON.stringify(project.save())]);
  // Each opening from the cloud gets this same version, whatever is saved afterwards.
  vi.mocked(getCloudProjectZip).mockResolvedValue(await packVersion(saved));
  // It was too large to be uploaded.
  const save = () =>
    saveCloudProject(user, project, file, {}, { showAlert: vi.fn(), showConfirmation: vi.fn() });
  await save();
  // The picture is kept apart from the autosave by now, so the autosave can go.
  expect(await getAutoSaveCreationDate(user, file)).toBeNull();
  // One write to the store fails. The picture must still be readable afterwards.
  vi.mocked(cloudAutosaves.put).mockRejectedValueOnce(new Error('The storage is full.'));
  await save();
  await autoSaveCloudProject(user, project, file);
  // From here on the first URL is dead: "pixels" can only come from a copy that was kept.
  URL.revokeObjectURL(drawing.getFile());

  // Opens the autosave or the cloud's version, as `chosen` says, and loads its first picture
  // through the URL that the opening gave it.
  const readPicture = async (chosen: FileMetadata) => {
    const { content, onOpened } = await openCloudProject(user, chosen);
    onOpened!();
    const [restored] = (content as { resources: { resources: { file: string }[] } }).resources.resources;
    return (await fetch(restored!.file)).text();
  };
  expect(await readPicture(getAutosaveMetadata(file))).toBe('pixels');
  // The autosave is gone after this, so the next reading depends on the files that were kept for
  // the project.
  await forgetOwnAutosave(user, file);
  expect(await getAutoSaveCreationDate(user, file)).toBeNull();
  expect(await readPicture(file)).toBe('pixels');
  // Deleted projects can be restored.
  await forgetAutosave(user.store.getState().session!, 'moon');
  expect(await readPicture(file)).toBe('pixels');
  // Each opening gives the picture another URL. Earlier versions still have the first one.
  const url = URL.createObjectURL(new Blob(['pixels']));
  // The project now has another URL than the stored version, which must find its picture all the
  // same.
  project.getResourcesManager().getResource('drawing').setFile(url);
  await save();
  expect(await readPicture(file)).toBe('pixels');
  // Also those that the latest version lacks, whether it has others or not.
  const other = new vn.ImageResource();
  other.setName('other');
  other.setFile(URL.createObjectURL(new Blob(['other pixels'])));
  project.getResourcesManager().addResource(other);
  // After the first round "other" is left, and after the second no picture at all. Neither save
  // may drop the file that the stored version still needs.
  for (const name of ['drawing', 'other']) {
    project.getResourcesManager().removeResource(name);
    await save();
    expect(await readPicture(file)).toBe('pixels');
  }
});

// The rejection is what tells the caller that nothing was written. The second call must go
// through, so a failure can't block later autosaves.
it('reports an autosave that could not be written, so that the next one tries again', async () => {
  const dialogs = { setDialog() {}, closeDialog() {} };
  const { onAutoSaveProject } = CloudStorageProvider.createOperations({
    ...dialogs,
    authenticatedUser: user,
  });
  const write = () => onAutoSaveProject!(vn.ProjectHelper.createNewVNRTProject(), { fileIdentifier: 'moon' });
  vi.mocked(cloudAutosaves.put).mockRejectedValueOnce(new Error('The storage is full.'));
  await expect(write()).rejects.toThrow('could not be kept');
  await write();
});

it('removes an autosave only once its files are kept elsewhere', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const film = new vn.VideoResource();
  film.setName('film');
  film.setFile(URL.createObjectURL(new Blob(['frames'])));
  project.getResourcesManager().addResource(film);
  const file = { fileIdentifier: 'moon' };
  const questions = { showAlert: vi.fn(), showConfirmation: vi.fn() };
  // The store from `beforeEach` is remembered, because the next line replaces it and later it has
  // to work again.
  const put = vi.mocked(cloudAutosaves.put).getMockImplementation()!;
  vi.mocked(cloudAutosaves.put).mockImplementation(async (key, autosave) => {
    // The files of a project are stored under an id that ends with `/files`. Only they fail here,
    // while the autosave itself can be written.
    if (key.cloudProjectId.endsWith('/files')) throw new Error('The storage is full.');
    return put(key, autosave);
  });
  await saveCloudProject(user, project, file, {}, questions);
  // The save has reached the cloud, but the film is nowhere else than in the autosave, so it has
  // to stay.
  expect(await getAutoSaveCreationDate(user, file)).toBe(1);
  vi.mocked(cloudAutosaves.put).mockImplementation(put);
  await saveCloudProject(user, project, file, {}, questions);
  // This time the film could be stored with the project's files, which makes the autosave
  // superfluous.
  expect(await getAutoSaveCreationDate(user, file)).toBeNull();
});

it('keeps the changes of whoever was signed out by the service, but no files after a logout', async () => {
  const caches = { delete: vi.fn() };
  vi.stubGlobal('caches', caches);
  const project = vn.ProjectHelper.createNewVNRTProject();
  const file = { fileIdentifier: 'moon' };
  // The service has ended the session, but the page still has the project open.
  const signedOut = {
    store: { waitFor: async () => {}, getState: () => ({ session: null }) },
  } as unknown as AuthenticatedUser;
  const save = () =>
    saveCloudProject(signedOut, project, file, {}, { showAlert: vi.fn(), showConfirmation: vi.fn() });
  // Ada opens the project while she is signed in. Without this, the save below would have nobody
  // to keep the changes for, as its user has no session.
  await ensureCanAccess(user, file);
  expect(await getMessage(save())).toContain(isKept);
  // The autosave is looked up as Ada's, although the save ran without a session.
  expect(await getAutoSaveCreationDate(user, file)).toBe(1);

  vi.spyOn(cloudAutosaves, 'burst').mockResolvedValue();
  // The clean-up calls `catch` on the result, so the mock has to return a promise and not
  // undefined.
  vi.mocked(clearCloudProjectResourcesAuthorization).mockResolvedValue();
  await cleanUpCloudStorage('ada', false);
  // Without a logout, the copies on this computer stay, and so does the memory of the last user.
  expect(caches.delete).not.toHaveBeenCalled();
  await cleanUpCloudStorage('ada', true);
  // The logout has made the editor forget Ada, so the same save can't keep anything any more, and
  // mustn't say that it did.
  expect(await getMessage(save())).not.toContain(isKept);
  expect(caches.delete).toHaveBeenCalledWith('images-v2');
});

it('keeps changes for who opened or saved the project, not for whoever has logged in since', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const file = { fileIdentifier: 'raft' };
  // The same user object with another session, as after a login in the same page.
  const as = (userId: string): AuthenticatedUser => ({
    ...user,
    store: {
      ...user.store,
      getState: () => ({ session: { userId } }),
    } as unknown as AuthenticatedUser['store'],
  });
  const save = (userId: string) =>
    saveCloudProject(as(userId), project, file, {}, { showAlert: vi.fn(), showConfirmation: vi.fn() });
  // The times of the autosaves of Ada and of Ben, in this order.
  const getKept = () =>
    Promise.all(['ada', 'ben'].map((userId) => getAutoSaveCreationDate(as(userId), file)));
  // Ada's save makes the opened project hers.
  await save('ada');
  // Ben has no access to the project, so his save is refused.
  vi.mocked(uploadVersion).mockRejectedValue(new WebApiError('The host', 403, null, null));
  expect(await getMessage(save('ben'))).toContain(isKept);
  // The changes are in Ada's autosave. In Ben's they would pass her work on to another account.
  expect(await getKept()).toEqual([1, null]);
  await autoSaveCloudProject(as('ben'), project, file);
  expect(await getKept()).toEqual([1, null]);

  // Now Ben may save. His success removes Ada's autosave and makes him the one whom later changes
  // are kept for, as the last line shows.
  vi.mocked(uploadVersion).mockResolvedValue('bens');
  await save('ben');
  expect(await getKept()).toEqual([null, null]);
  await autoSaveCloudProject(as('ben'), project, file);
  expect(await getKept()).toEqual([null, 1]);
});

it('knows its own save again after the editor ended before the answer', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const file = { fileIdentifier: 'moon', version: 'first' };
  let currentVersion = 'first';
  let isAnswered = false;
  // The commit takes effect first, and its answer never arrives until `isAnswered` is set. To the
  // editor this looks like a save that is still running.
  vi.mocked(projectApi).mockImplementation((async (endpoint: string) => {
    if (endpoint === 'GET /project/:id') return { ...Object(answers[endpoint]), currentVersion };
    if (endpoint !== 'POST /project/:id/action/commit') return answers[endpoint];
    currentVersion = 'adas';
    if (!isAnswered) await new Promise(() => {});
  }) as typeof projectApi);
  const questions = { showAlert: vi.fn(), showConfirmation: vi.fn(async () => true) };
  // This promise never settles, so it mustn't be awaited.
  void saveCloudProject(user, project, file, {}, questions);
  await expect.poll(() => currentVersion).toBe('adas');

  isAnswered = true;
  // Stands for a restart: what the page remembered is gone, so knowledge of the commit has to come
  // from the stored autosave.
  unansweredCommits.clear();
  const { version, onOpened } = await openCloudProject(user, getAutosaveMetadata(file));
  onOpened!();
  const reopened = { ...file, version: version! };
  expect(await saveCloudProject(user, project, reopened, {}, questions)).toMatchObject({ wasSaved: true });
  // The current version is "adas" and not "first", but it is the user's own save. Asking whether
  // to replace it would be wrong.
  expect(questions.showConfirmation).not.toHaveBeenCalled();
});

it('makes one project of a copy when the first answer is lost', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const gameId = project.getProjectUuid();
  // Three candidates with the same game. "saved" has a version already, and "other" has another
  // name. Only "created" has the right name and no version, as a project has whose creation wasn't
  // answered.
  const listed = [
    { id: 'saved', name: 'Moon', gameId, currentVersion: 'old' },
    { id: 'other', name: 'Sun', gameId },
    { id: 'created', name: 'Moon', gameId },
  ];
  vi.mocked(projectApi).mockImplementation((async (endpoint: string) => {
    // `fetch` rejects with a TypeError when the connection fails. The project may exist
    // nevertheless, so the list has to be searched.
    if (endpoint === 'POST /project') throw new TypeError('Failed to fetch');
    return endpoint === 'GET /project' ? listed : answers[endpoint];
  }) as typeof projectApi);
  const callbacks = { onStartSaving() {}, onMoveResources: async () => {} };
  const { fileMetadata } = await saveAsCloudProject(user, project, { name: 'Moon' }, callbacks);
  expect(fileMetadata?.fileIdentifier).toBe('created');
});

it('asks again when somebody has saved while the question was open', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  // Each look at the project takes the next one. "bens" leads to the first question, and "cleos"
  // to a second, as the user has agreed to replace "bens" only. The third look finds "cleos"
  // again, so the save goes through after two questions.
  const versions = ['bens', 'cleos', 'cleos'];
  vi.mocked(projectApi).mockImplementation((async (endpoint: string) =>
    endpoint === 'GET /project/:id'
      ? { ...Object(answers[endpoint]), currentVersion: versions.shift() }
      : answers[endpoint]) as typeof projectApi);
  const showConfirmation = vi.fn(async () => true);
  const file = { fileIdentifier: 'moon', version: 'first' };
  const saving = saveCloudProject(user, project, file, {}, { showAlert: vi.fn(), showConfirmation });
  expect(await saving).toMatchObject({ wasSaved: true });
  expect(showConfirmation).toHaveBeenCalledTimes(2);
});

it('forgets changes that a copy has, but no others that were kept before the project was opened', async () => {
  const project = vn.ProjectHelper.createNewVNRTProject();
  const file = { fileIdentifier: 'reef' };
  // The clock is set by hand, so that it is certain what came first: an opening or the autosave,
  // which has the time 1.
  const now = vi.spyOn(Date, 'now').mockReturnValue(1);
  vi.mocked(getCloudProjectZip).mockResolvedValue(await packVersion(new Blob(['{}'])));
  // Returns `onOpened` without calling it: reading a project and having it open are separate steps
  // here.
  const read = async (opened: FileMetadata) => (await openCloudProject(user, opened)).onOpened!;
  (await read(file))();
  await autoSaveCloudProject(user, project, file);
  now.mockReturnValue(2);
  // The project is opened at 2 from the cloud, so the autosave of 1 is older and its changes
  // aren't in the page.
  (await read(file))();
  const openAutosave = await read(getAutosaveMetadata(file));
  // The autosave was read, but the user has cancelled.
  await forgetOwnAutosave(user, file);
  expect(await getAutoSaveCreationDate(user, file)).toBe(1);
  now.mockReturnValue(3);
  // Now the autosave itself is open. Its changes are in the page, and a copy made from there has
  // them, so it may be forgotten.
  openAutosave();
  await forgetOwnAutosave(user, file);
  expect(await getAutoSaveCreationDate(user, file)).toBeNull();

  await autoSaveCloudProject(user, project, file);
  // Unlike `forgetOwnAutosave`, this takes a session and an id, and doesn't depend on what was
  // opened when.
  await forgetAutosave(user.store.getState().session!, 'reef');
  expect(await getAutoSaveCreationDate(user, file)).toBeNull();
});
