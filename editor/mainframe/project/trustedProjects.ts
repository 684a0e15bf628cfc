/**
 * The code of a project from elsewhere only runs once the user has agreed. Projects that were created here are trusted
 * from the start. The answers are preferences of this computer, by the file and the id of the project, and are never
 * stored in the project.
 *
 * Code that is imported later needs an answer of its own. Its extension is marked until then, also in the file: the
 * mark follows the project wherever it is saved, and goes with the extension.
 */
import type { EventsFunctionsExtension, Project } from '@core/library';
import { copyPublications } from '@editor/export/publication/publishedGames';
import { platformApi } from '@editor/platform/PlatformAuthContext';
import { hasWallet } from '@editor/platform/wallets/hasWallet';
import { edit } from '@editor/project/edits/edit';
import { bringsCode } from '@editor/project/extensions';
import { toBulletList } from '@editor/project/lists/pasteNamedItems';
import { storagePreferences } from '@editor/storage/preferences';
import type { FileMetadata } from '@editor/storage/StorageProvider';
import { i18n, msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import type { Preferences } from '@foundation/preferences/PreferencesStore';
import { hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import type { Frame } from '../state/Frame';
import { framePreferences, type ProjectTrust } from '../state/preferences';
import { getTrustKey, getUnsavedFile } from './getTrustKey';
import { isInTrustedFolder, rememberTrustedFolder } from './trustedFolders';

const { trustedProjects } = framePreferences;

export const getProjectTrust = ({ get }: Preferences, fileMetadata: FileMetadata): ProjectTrust | null =>
  get(trustedProjects)?.[getTrustKey(fileMetadata)] ?? null;

/** Never takes a right away. */
export function trustProject(
  { get, set }: Preferences,
  fileMetadata: FileMetadata,
  trust: ProjectTrust,
): void {
  const trusted = get(trustedProjects);
  const key = getTrustKey(fileMetadata);
  if (trust === 'game' && trusted?.[key]) return;
  set(trustedProjects, { ...trusted, [key]: trust });
  void rememberTrustedFolder(fileMetadata);
}

/** To be called before a project opens: it may have been trusted in another window, or before it was moved. */
export async function recognizeProject(preferences: Preferences, fileMetadata: FileMetadata): Promise<void> {
  if (getProjectTrust(preferences, fileMetadata)) await rememberTrustedFolder(fileMetadata);
  else if (await isInTrustedFolder(fileMetadata)) trustProject(preferences, fileMetadata, 'game');
}

/** Earlier versions ran every project that was opened: what was opened with them isn't asked about. */
export function trustEarlierProjects({ get, set }: Preferences): void {
  if (get(trustedProjects)) return;
  const recentFiles = get(storagePreferences.recentProjectFiles);
  set(
    trustedProjects,
    Object.fromEntries(recentFiles.map(({ fileMetadata }) => [getTrustKey(fileMetadata), 'game'])),
  );
}

const isTrusted = ({ getServices }: Frame, fileMetadata: FileMetadata | null): boolean =>
  // What was never saved was created in this window.
  !fileMetadata || getProjectTrust(getServices().preferences, fileMetadata) !== null;

/** Whether what is copied from the extension may run elsewhere without a question. */
export const isExtensionTrusted = (frame: Frame, { isUntrusted }: EventsFunctionsExtension): boolean =>
  !isUntrusted && isTrusted(frame, frame.store.getState().currentFileMetadata);

/** Without those whose code was deleted again. */
const getUntrustedExtensions = (project: Project | null): EventsFunctionsExtension[] =>
  project?.extensions.filter((extension) => extension.isUntrusted && bringsCode(extension)) ?? [];

/**
 * Whether previews of the open project may act for the signed-in user, as a player or for the game that has the project's
 * id. That matters in a browser too, where nobody is asked: a project from elsewhere can have the id of any game.
 */
export function mayActForUser(frame: Frame): boolean {
  const { currentProject, currentFileMetadata } = frame.store.getState();
  return isTrusted(frame, currentFileMetadata) && getUntrustedExtensions(currentProject).length === 0;
}

/** Previews in a browser have the address of the editor, which is how a wallet knows who asks for a signature. */
const canReachWallet = (): boolean => !isDesktop && platformApi !== null && hasWallet();

/**
 * Whether the open project may run without a question. In a browser games can't reach anything else: there, a signed-in
 * user is only asked about what was imported into a game of their own, which could no longer act for them.
 */
export function isProjectTrusted(frame: Frame): boolean {
  if (isDesktop || mayActForUser(frame)) return mayActForUser(frame);
  if (canReachWallet()) return false;
  const { session } = frame.getServices().authenticatedUser.store.getState();
  return !session || !isTrusted(frame, frame.store.getState().currentFileMetadata);
}

/**
 * Whether the open project may be exported for tools that package games. They install what its extensions depend on, and
 * that runs outside of the game, also for projects of which no preview was ever started.
 */
export async function confirmPackaging(frame: Frame): Promise<boolean> {
  const { currentProject } = frame.store.getState();
  const hasPackages = currentProject?.extensions.some(({ dependencies }) => dependencies.items.length > 0);
  return !hasPackages || mayActForUser(frame) || askToTrustProject(frame);
}

/** A copy is trusted as its original is, and may replace the games that its original has published. */
export function trustCopy(frame: Frame, original: FileMetadata | null, copy: FileMetadata | null): void {
  if (!copy) return;
  const { preferences } = frame.getServices();
  if (isTrusted(frame, original)) trustProject(preferences, copy, 'game');
  copyPublications(preferences, getTrustKey(original ?? getUnsavedFile(copy.gameId)), getTrustKey(copy));
}

const openQuestions = new WeakMap<Project, Promise<boolean>>();
/** Those whose game a command has asked for, while nobody is there to answer. */
const ranByCommand = new WeakSet<Project>();

/**
 * Asks whether the open project may run. `startsByItself` says that nobody has asked for its game: it starts because a
 * scene is shown in 3D.
 */
export async function askToTrustProject(frame: Frame, { startsByItself = false } = {}): Promise<boolean> {
  const project = frame.store.getState().currentProject;
  if (!project) return false;
  // Nobody is there to answer, but whoever gives a command that runs the game has named the project.
  if (EditorWindow.isRunningCommandFromCli()) {
    if (!startsByItself) ranByCommand.add(project);
    return ranByCommand.has(project);
  }
  const question =
    openQuestions.get(project) ?? ask(frame, project).finally(() => openQuestions.delete(project));
  openQuestions.set(project, question);
  // The answer says nothing about a project that was opened meanwhile.
  return (await question) && frame.store.getState().currentProject === project;
}

/** For what tests and tools run, which asks for the game as a click on Preview does. Rejects if the user doesn't agree. */
export async function requireTrust(frame: Frame): Promise<void> {
  if (!isProjectTrusted(frame) && !(await askToTrustProject(frame)))
    throw new Error(t('The project has code from elsewhere, and the user has not agreed to run it.'));
}

async function ask(frame: Frame, project: Project): Promise<boolean> {
  const { store, getServices } = frame;
  const { currentFileMetadata } = store.getState();
  // The project's scripts may lead to the same question.
  await store.waitFor(({ projectSettings }) => projectSettings !== null);
  if (store.getState().pendingNpmScripts) {
    await store.waitFor(({ pendingNpmScripts }) => !pendingNpmScripts);
    // That answer says nothing about what was imported.
    const isFileTrusted = isTrusted(frame, currentFileMetadata);
    if (!isFileTrusted || getUntrustedExtensions(project).length === 0) return isFileTrusted;
  }
  const { dialogs, preferences, authenticatedUser } = getServices();
  const playsOnline = hasService('play') && authenticatedUser.store.getState().session !== null;
  const untrustedExtensions = getUntrustedExtensions(project);
  const extensionNames = untrustedExtensions.map(({ name }) => name);
  const reason = isTrusted(frame, currentFileMetadata)
    ? msg(
        'These extensions were imported into this project, and contain JavaScript or need packages that do:{0}Such code can do all that your game can, also online, and packages can run programs on your computer when you package the game: only run it if you know who made it.',
        { 0: toBulletList(extensionNames) },
      )
    : playsOnline
      ? msg(
          'This project comes from elsewhere. Its game is a program, and can play online with your account: only run it if you know who made it.',
        )
      : msg('This project comes from elsewhere. Its game is a program: only run it if you know who made it.');
  const isConfirmed = await dialogs.showConfirmation({
    level: 'warning',
    title: msg('Do you trust this project?'),
    message: canReachWallet()
      ? msg(
          '{reason} If your wallet asks you to sign something while the game runs, refuse: the wallet cannot tell the game from this editor.',
          { reason: i18n._(reason) },
        )
      : reason,
    confirmButtonLabel: msg('I trust this project'),
    dismissButtonLabel: msg("Don't allow"),
    makeDismissButtonPrimary: true,
  });
  if (isConfirmed && currentFileMetadata) trustProject(preferences, currentFileMetadata, 'game');
  if (isConfirmed && extensionNames.length > 0)
    edit({ kind: 'extensions', place: { project }, extensionNames }, () => {
      for (const extension of untrustedExtensions) extension.isUntrusted = false;
    });
  return isConfirmed;
}
