/*
 * Runs the folder and archive export steps on real files in temporary folders, with the parts that
 * would generate a game replaced. Tests of prepareExporter rely on a finder that rejects with
 * "Accepted", so this message means that the checks before it have passed. Tests of launchExport
 * skip preparation: they build the prepared object by hand, and the LocalFileSystem in it reports
 * or holds just the files that the test is about. Projects are stubs with getProjectFile alone,
 * which decides where relative paths start and which folder is trusted.
 */
import { mkdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { localModules, makeFolder } from '@editor/app-desktop/testing/localModules';
import { i18n } from '@foundation/i18n';
import { expect, it, onTestFinished, vi } from 'vitest';
import { LocalFileSystem } from './LocalFileSystem';
import { makeArchiveExportSteps, makeFolderExportSteps } from './localExportSteps';

vi.mock('@foundation/optionalRequire', () => ({
  isDesktop: true,
  // The null comes after the spread, so it wins over an entry of the same name in localModules.
  optionalRequire: (name: string) => ({ ...localModules, info: null })[name],
}));
// Both kinds of prepareExporter look for VNRT right after their own checks, and before they
// prepare resources or make a temporary folder. Rejecting here ends the test at that point.
vi.mock('@editor/preview/findVNRT', () => ({ findVNRT: () => Promise.reject(new Error('Accepted')) }));
// The other exports stay real, because refuseFiles and getExportFailureText make the messages that
// the tests expect.
vi.mock(import('../internal/exportWholeGame'), async (importOriginal) => ({
  ...(await importOriginal()),
  // The rest of planExport still runs after this, including holdExtensionsCode and the refusals.
  exportWholeGame() {},
}));

// The first row is caught by comparing paths, the second only by comparing the real paths of
// game.json. The copy has a game.json too, but its real path differs, so a file of the same name
// isn't enough to refuse a folder. The last folder doesn't exist yet.
it.each([
  ['.', 'folder of its project'],
  ['../link', 'folder of its project'],
  ['../copy', 'Accepted'],
  ['build', 'Accepted'],
])('checks the export folder "%s" against the folder of the project', async (outputDir, message) => {
  const root = makeFolder();
  onTestFinished(() => rmSync(root, { recursive: true }));
  for (const name of ['game', 'copy']) {
    mkdirSync(join(root, name));
    writeFileSync(join(root, name, 'game.json'), '{}');
  }
  // Node ignores the type except on Windows, where a junction needs no special rights, unlike a
  // symbolic link.
  symlinkSync(join(root, 'game'), join(root, 'link'), 'junction');
  const project = { getProjectFile: () => join(root, 'game', 'game.json') } as Project;
  const context = { project, i18n, exportState: { outputDir }, updateStepProgress() {} };
  await expect(makeFolderExportSteps().prepareExporter(context)).rejects.toThrow(message);
});

// The fourth value lists the answers of the user, and its length is the number of questions
// expected. Rows with an empty list must get through without asking: no file has the name, or
// mayReplaceFile is already true.
it.each([
  ['is new', 'new.zip', false, [], 'Accepted'],
  ['was chosen in the save dialog', 'old.zip', true, [], 'Accepted'],
  ['may be replaced', 'old.zip', false, [true], 'Accepted'],
  ['must stay', 'old.zip', false, [false], 'would replace a file'],
])(
  'asks before it replaces a file with an archive: one that %s',
  async (_, name, isChosen, answers, message) => {
    const folder = makeFolder();
    onTestFinished(() => rmSync(folder, { recursive: true }));
    writeFileSync(join(folder, 'old.zip'), 'mine');
    // Undefined in the rows without answers, where a call would already fail the count below.
    const showConfirmation = vi.fn(async () => answers[0]!);
    // The name is relative, so it is resolved against the folder of game.json, where old.zip lies.
    const exportState = { archiveOutputFilename: name, mayReplaceFile: isChosen };
    const project = { getProjectFile: () => join(folder, 'game.json') } as Project;
    const context = { project, i18n, exportState, updateStepProgress() {}, showConfirmation };
    const steps = makeArchiveExportSteps('facebookInstantGames', 'Archive');
    await expect(steps.prepareExporter(context)).rejects.toThrow(message);
    expect(showConfirmation).toHaveBeenCalledTimes(answers.length);
  },
);

// claimFiles looks for obstacles twice, before and after the question. The link is made between
// the two, so only the second look can find it.
it('follows no link that appears while the user is asked', async () => {
  const [outputDir, elsewhere] = [makeFolder(), makeFolder()];
  onTestFinished(() => {
    for (const folder of [outputDir, elsewhere]) rmSync(folder, { recursive: true });
  });
  // No export has written this file, so claimFiles has to ask. Without it there would be no
  // question, and no link.
  writeFileSync(join(outputDir, 'index.html'), 'mine');
  const files = new LocalFileSystem();
  // The second path runs through "assets", which doesn't exist during the first claim and is a
  // link during the second.
  files.getDestinations = () => ['index.html', 'assets/a.png'].map((name) => join(outputDir, name));
  const showConfirmation = async () => {
    symlinkSync(elsewhere, join(outputDir, 'assets'), 'junction');
    return true;
  };
  const project = { getProjectFile: () => '' } as Project;
  const context = { project, i18n, exportState: { outputDir }, updateStepProgress() {}, showConfirmation };
  const exporting = makeFolderExportSteps().launchExport(context, { files, vnrtRoot: '', outputDir }, null);
  await expect(exporting).rejects.toThrow('through links');
});

// planExport calls holdExtensionsCode before claimFiles asks anything. If the source were read
// only when the changes are applied, the copy would contain "new code".
it('exports the code of extensions as it was when the game was made, however late the user answers', async () => {
  vi.stubGlobal('vn', createCoreLibrary());
  const [outputDir, codeFolder] = [makeFolder(), makeFolder()];
  onTestFinished(() => {
    vi.unstubAllGlobals();
    for (const folder of [outputDir, codeFolder]) rmSync(folder, { recursive: true });
  });
  const code = join(codeFolder, 'jump.js');
  writeFileSync(code, 'old code');
  writeFileSync(join(outputDir, 'index.html'), 'mine');
  // With holdChanges, the two operations below wait for applyChanges, so index.html still reads
  // "mine" when claimFiles looks at it.
  const files = new LocalFileSystem({ holdChanges: true });
  const fileSystem = files.makeAbstractFileSystem();
  fileSystem.writeToFile(join(outputDir, 'index.html'), 'old game');
  fileSystem.copyFile(code, join(outputDir, 'code', 'jump.js'));
  // Stands for an extension that is edited while the question is open. Agreeing lets the export go
  // on to write.
  const showConfirmation = async () => {
    writeFileSync(code, 'new code');
    return true;
  };
  const project = { getProjectFile: () => '' } as Project;
  const context = { project, i18n, exportState: { outputDir }, updateStepProgress() {}, showConfirmation };
  await makeFolderExportSteps().launchExport(context, { files, vnrtRoot: '', outputDir }, null);
  expect(readFileSync(join(outputDir, 'index.html'), 'utf8')).toBe('old game');
  expect(readFileSync(join(outputDir, 'code', 'jump.js'), 'utf8')).toBe('old code');
});

// A row with content has the file in place before the export, and keepFilesOnPages must leave it
// alone. Otherwise the export makes it. No target is passed to makeFolderExportSteps, as the file
// is only added for exports without one.
it.each(['', 'mine'])('has GitHub Pages publish all files of a game: "%s"', async (content) => {
  const outputDir = makeFolder();
  onTestFinished(() => rmSync(outputDir, { recursive: true }));
  const file = join(outputDir, '.nojekyll');
  if (content) writeFileSync(file, content);
  const project = { getProjectFile: () => '' } as Project;
  const context = { project, i18n, exportState: { outputDir }, updateStepProgress() {} };
  const files = new LocalFileSystem({ holdChanges: true });
  await makeFolderExportSteps().launchExport(context, { files, vnrtRoot: '', outputDir }, null);
  expect(readFileSync(file, 'utf8')).toBe(content);
});

it('follows the links on the way to the chosen folder when the project has none', async () => {
  // As in the page of the desktop application.
  vi.spyOn(process, 'cwd').mockReturnValue('/');
  const root = makeFolder();
  onTestFinished(() => {
    vi.restoreAllMocks();
    rmSync(root, { recursive: true });
  });
  mkdirSync(join(root, 'disk', 'game'), { recursive: true });
  // The link lies above the chosen folder, not inside it. For a project without a file, claimFiles
  // passes outputDir itself as the trusted folder, so links on the way there are no obstacle.
  symlinkSync(join(root, 'disk'), join(root, 'link'), 'junction');
  const outputDir = join(root, 'link', 'game');
  const files = new LocalFileSystem();
  files.getDestinations = () => [join(outputDir, 'index.html')];
  // Changes are applied only after claimFiles has let the export pass. explainFailure appends the
  // message of the cause to its own text, so "Accepted" can still be found in the error.
  files.applyChanges = () => Promise.reject(new Error('Accepted'));
  const project = { getProjectFile: () => '' } as Project;
  const context = { project, i18n, exportState: { outputDir }, updateStepProgress() {} };
  const exporting = makeFolderExportSteps().launchExport(context, { files, vnrtRoot: '', outputDir }, null);
  await expect(exporting).rejects.toThrow('Accepted');
});

it('says when the disk is full', async () => {
  const outputDir = makeFolder();
  onTestFinished(() => rmSync(outputDir, { recursive: true }));
  const files = new LocalFileSystem();
  // explainFailure chooses its text by the code, not by the message. The expected words are in
  // that text, not in this error.
  files.applyChanges = () => Promise.reject(Object.assign(new Error('no space left'), { code: 'ENOSPC' }));
  const project = { getProjectFile: () => '' } as Project;
  const context = { project, i18n, exportState: { outputDir }, updateStepProgress() {} };
  const exporting = makeFolderExportSteps().launchExport(context, { files, vnrtRoot: '', outputDir }, null);
  await expect(exporting).rejects.toThrow('the disk is full');
});
