/*
 * Checks when a project counts as trusted, and when the user is asked about it. Trust comes from
 * three sides here: what the preferences remember for a file, marks on single extensions, and
 * commands that the window is running. The tests watch the titles in `asked` as closely as the
 * results, since a needless question is as wrong as a missing one. Each test makes its own frame
 * with new preferences, so trust from one doesn't reach the next.
 */
import { createCoreLibrary } from '@core/initialize';
import { insertRecentProjectFile } from '@editor/storage/preferences';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { expect, it, vi } from 'vitest';
import { ensureProjectSettingsApplied } from '../settingsFile/followProjectSettings';
import { confirmNpmScripts } from '../settingsFile/npmScripts';
import { makeProvider, makeTestFrame } from './testing/makeTestFrame';
import {
  askToTrustProject,
  confirmPackaging,
  getProjectTrust,
  isExtensionTrusted,
  isProjectTrusted,
  requireTrust,
  trustCopy,
  trustEarlierProjects,
} from './trustedProjects';

vi.mock('@foundation/optionalRequire', () => ({ isDesktop: true, optionalRequire: () => null }));
globalThis.vn = createCoreLibrary();
/**
 * Shared by all tests. The last one switches it to true and nothing here switches it back, so
 * tests that expect questions belong before it.
 */
const isCommand = vi.spyOn(EditorWindow, 'isRunningCommandFromCli').mockReturnValue(false);

const open = (fileIdentifier: string) => {
  const test = makeTestFrame([makeProvider('Disk', {})]);
  test.frame.store.update({ currentProject: new vn.Project(), currentFileMetadata: { fileIdentifier } });
  return test;
};

it('trusts the projects that were opened before there was a question, and no later ones', () => {
  const preferences = new PreferencesStore();
  // Hides the outer `open`: this one only puts the file on the list of recent projects. It returns
  // a function, so that the trust is read after both calls of `trustEarlierProjects`.
  const open = (fileIdentifier: string) => {
    const fileMetadata = { fileIdentifier, gameId: 'id' };
    insertRecentProjectFile(preferences, { fileMetadata, storageProviderName: 'LocalFile' });
    return () => getProjectTrust(preferences, fileMetadata);
  };
  const getOldTrust = open('/old.json');
  trustEarlierProjects(preferences);
  const getNewTrust = open('/new.json');
  // The second call must not take in `/new.json`, although that is on the list by now: only the
  // first call trusts what it finds.
  trustEarlierProjects(preferences);
  expect([getOldTrust(), getNewTrust()]).toEqual(['game', null]);
});

it('trusts a copy as much as its original', () => {
  const { frame } = open('/copy.json');
  const extension = frame.store.getState().currentProject!.insertNewEventsFunctionsExtension('Kit', 0);
  // The original was never trusted, so the copy gains nothing, and neither does its extension.
  trustCopy(frame, { fileIdentifier: '/downloaded.json' }, { fileIdentifier: '/copy.json' });
  expect([isProjectTrusted(frame), isExtensionTrusted(frame, extension)]).toEqual([false, false]);
  // Null stands for a project that had no file before. Saving it makes its first file trusted, and
  // the next line passes that on to the copy.
  trustCopy(frame, null, { fileIdentifier: '/new.json' });
  trustCopy(frame, { fileIdentifier: '/new.json' }, { fileIdentifier: '/copy.json' });
  expect([isProjectTrusted(frame), isExtensionTrusted(frame, extension)]).toEqual([true, true]);
  // The mark on an extension outweighs the trust in its project.
  extension.isUntrusted = true;
  expect(isExtensionTrusted(frame, extension)).toBe(false);
});

it('asks all who wait with one question, and again after a refusal', async () => {
  const { frame, asked, answers } = open('/game.json');
  // The second answer reveals a second dialog: if each caller had its own, one of them would get
  // true.
  answers.push(false, true);
  expect(await Promise.all([askToTrustProject(frame), askToTrustProject(frame)])).toEqual([false, false]);
  expect([asked.length, isProjectTrusted(frame)]).toEqual([1, false]);
  // A refusal isn't remembered, so this call asks again and takes the answer that is left.
  expect(await askToTrustProject(frame)).toBe(true);
  expect([asked.length, isProjectTrusted(frame)]).toEqual([2, true]);
});

it('asks about JavaScript that was imported into a trusted one, also after a restart, until it is gone or agreed to', async () => {
  const { frame, messages, answers } = open('/game.json');
  trustCopy(frame, null, { fileIdentifier: '/game.json' });
  // Goes through the saved data, as a restart does, while the file and its trust stay the same.
  // Marks survive only if they are saved with the project.
  const reopen = () => {
    const project = new vn.Project();
    project.load(frame.store.getState().currentProject!.save());
    frame.store.update({ currentProject: project });
    return project;
  };
  const importCode = () => {
    const extension = frame.store.getState().currentProject!.insertNewEventsFunctionsExtension('Boss', 0);
    extension.addSourceFile();
    extension.isUntrusted = true;
    return extension;
  };
  importCode();
  reopen().removeEventsFunctionsExtension('Boss');
  expect(isProjectTrusted(frame)).toBe(true);

  const extension = importCode();
  // The extension is still marked, but without a source file it has no JavaScript to ask about.
  extension.removeSourceFileAt(0);
  expect(isProjectTrusted(frame)).toBe(true);
  // As an undo does.
  extension.addSourceFile();
  reopen();
  answers.push(false, true);
  expect([await askToTrustProject(frame), isProjectTrusted(frame)]).toEqual([false, false]);
  expect([await askToTrustProject(frame), isProjectTrusted(frame)]).toEqual([true, true]);
  expect(messages[1]).toContain('- Boss');
  // Agreeing changes the project, since the marks are part of its data. It has to be saved for the
  // answer to last, which the reopening below confirms.
  expect(frame.getServices().unsavedChanges.hasUnsavedChanges).toBe(true);
  reopen();
  expect(isProjectTrusted(frame)).toBe(true);
});

it('asks before packages of a project from elsewhere are installed, but not about those that users chose', async () => {
  const { frame, asked, answers } = open('/game.json');
  const extension = frame.store.getState().currentProject!.insertNewEventsFunctionsExtension('Kit', 0);
  // The project isn't trusted, but without packages there is nothing to ask about, so packaging
  // goes on.
  expect([await confirmPackaging(frame), asked.length]).toEqual([true, 0]);
  extension.addDependency();
  answers.push(false);
  expect([await confirmPackaging(frame), asked.length]).toEqual([false, 1]);
  trustCopy(frame, null, { fileIdentifier: '/game.json' });
  expect([await confirmPackaging(frame), asked.length]).toEqual([true, 1]);
  // The mark brings the question back even though the project is trusted by now.
  extension.isUntrusted = true;
  answers.push(false);
  expect([await confirmPackaging(frame), asked.length]).toEqual([false, 2]);
});

it.each([true, false])('takes the answer to the question about npm scripts: %s', async (isConfirmed) => {
  const { frame, asked } = open('/game.json');
  frame.store.update({ pendingNpmScripts: { fileMetadata: { fileIdentifier: '/game.json' }, requests: [] } });
  // Not awaited yet: the promise waits for the pending question about npm scripts, which is only
  // answered below. Awaiting it here would never end.
  const answer = askToTrustProject(frame);
  await ensureProjectSettingsApplied(frame);
  if (isConfirmed) confirmNpmScripts(frame, false);
  else frame.store.update({ pendingNpmScripts: null });
  expect([await answer, asked]).toEqual([isConfirmed, []]);
});

it('runs what a command asks for, and the 3D view only after such a command', async () => {
  const { frame, asked } = open('/game.json');
  isCommand.mockReturnValue(true);
  // A command alone doesn't let things run that start by themselves. They may do so once
  // `requireTrust` has passed for something that the command asked for.
  expect(await askToTrustProject(frame, { startsByItself: true })).toBe(false);
  await requireTrust(frame);
  expect(await askToTrustProject(frame, { startsByItself: true })).toBe(true);
  // The command was enough without a question, but it leaves no lasting trust in the project.
  expect([asked, isProjectTrusted(frame)]).toEqual([[], false]);
});
