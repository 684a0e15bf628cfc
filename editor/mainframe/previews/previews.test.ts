/*
 * Checks what reaches the launcher when a preview or the 3D view is started, and how the messages
 * of running games are turned into reports. Launches go through a fake launcher that records its
 * options, so most expectations compare the recorded list with the order of the calls. Questions
 * to the user are answered from a queue and collected in another list. Each test gets its own
 * frame from start(), but the embedded game frame and the mocked modules are shared by the whole
 * module, so tests that set the former put it back.
 */
import { createCoreLibrary } from '@core/initialize';
import { buildRichProject } from '@core/testing/richProject';
import { getCallChainFromStack } from '@editor/preview/extensionErrors';
import { gameFrames } from '@editor/preview/gameFrames';
import type { InGameEdition, InGameEditionLaunch } from '@editor/preview/inGameEdition/InGameEdition';
import type { PreviewLauncher, PreviewLaunchOptions } from '@editor/preview/PreviewLauncher';
import { edit } from '@editor/project/edits/edit';
import { notifyResourceExternallyChanged } from '@editor/resources/resourcesWatcher';
import { msg } from '@foundation/i18n';
import { beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { makeProvider, makeTestFrame } from '../project/testing/makeTestFrame';
import { trustProject } from '../project/trustedProjects';
import { setPreviewedLayout, setPreviewOverride } from '../state/PreviewState';
import {
  followMessage,
  forgetPreview,
  getNonEditionPreviewsCount,
  noPreviewReports,
  type PreviewReports,
} from '../state/previewReports';
import { launchInGameEdition, launchPreviewWithOptions } from './launchPreview';

const player = { playerId: 'ada', playerUsername: 'Ada', playerToken: 'token' };
// The mock is hoisted above the declaration of player. That works because player is read when
// signInPlayer is called, not when the factory runs.
vi.mock('./signInPlayer', () => ({ signInPlayer: async () => player }));
/**
 * Unlike player, this function is read as soon as the factory below runs, which can be before
 * ordinary constants have their value. Hence vi.hoisted.
 */
const confirmOutsideFiles = vi.hoisted(() => vi.fn());
vi.mock('@editor/resources/outsideFiles', () => ({ confirmOutsideFiles }));

beforeAll(() => {
  globalThis.vn = createCoreLibrary();
});
// Failed launches and closed connections write to the console. The spies keep that out of the test
// output.
beforeEach(() => {
  for (const level of ['info', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

/**
 * Builds a new frame, project and launcher for each call, so scenes that a test removes or flags
 * it sets on the project don't reach the next test.
 */
const start = () => {
  const test = makeTestFrame([makeProvider('Disk', {})]);
  const launched: PreviewLaunchOptions[] = [];
  // Only this default implementation fills launched. A call that a test replaces with
  // mockImplementationOnce, mockRejectedValueOnce or mockResolvedValueOnce counts as a call of
  // launchPreview but leaves no entry in launched.
  const launchPreview = vi.fn<PreviewLauncher['launchPreview']>(async (options) => {
    launched.push(options);
    return true;
  });
  const previewLauncher: PreviewLauncher = {
    launchPreview,
    canDoNetworkPreview: () => false,
    closeAllPreviews: vi.fn(),
    getPreviewDebuggerServer: () => null,
  };
  test.frame.store.update({ currentProject: buildRichProject(), previewLauncher });
  return { ...test, launched, launchPreview, previewLauncher };
};

describe('A preview', () => {
  const shownScene = { layoutName: 'Shore', externalLayoutName: null };

  it('starts with the first scene, the one that is shown, or the one that is set as override', async () => {
    const { frame, launched } = start();
    await launchPreviewWithOptions(frame);
    setPreviewedLayout(frame, shownScene);
    await launchPreviewWithOptions(frame);
    const override = { overridenPreviewLayoutName: 'Menu', overridenPreviewExternalLayoutName: null };
    setPreviewOverride(frame, { ...override, isPreviewOverriden: true });
    await launchPreviewWithOptions(frame);
    // The override still names the removed scene. The fourth launch must then fall back to the
    // scene that is shown, 'Shore', and not fail or take the first one.
    frame.store.getState().currentProject!.removeLayout('Menu');
    await launchPreviewWithOptions(frame);
    expect(launched.map(({ sceneName }) => sceneName)).toEqual(['Menu', 'Shore', 'Menu', 'Shore']);
  });

  it('leaves out an external layout that is gone', async () => {
    const { frame, launched } = start();
    setPreviewedLayout(frame, { layoutName: 'Shore', externalLayoutName: 'Storm' });
    await launchPreviewWithOptions(frame);
    // Only the external layout goes. The scene 'Shore' still exists, so the preview starts all the
    // same, with null in place of 'Storm'.
    frame.store.getState().currentProject!.removeExternalLayout('Storm');
    await launchPreviewWithOptions(frame);
    expect(launched.map(({ externalLayoutName }) => externalLayoutName)).toEqual(['Storm', null]);
  });

  it('is remembered by the project when it always starts with the same scene', () => {
    const { frame } = start();
    const project = frame.store.getState().currentProject!;
    const override = { overridenPreviewLayoutName: 'Menu', overridenPreviewExternalLayoutName: null };
    setPreviewOverride(frame, { ...override, isPreviewOverriden: true });
    expect(project.getPreviewLayout()).toBe('Menu');
    setPreviewOverride(frame, { ...override, isPreviewOverriden: false });
    expect(project.getPreviewLayout()).toBe('');
    // Setting the override and taking it back each change the project, so each counts as an
    // unsaved change: 1 + 1 = 2.
    expect(frame.getServices().unsavedChanges.getChangesCount()).toBe(2);
  });

  it('neither knows the user nor plays as one when its project comes from elsewhere, which no browser asks about', async () => {
    const { frame, launched } = start();
    const profile = { id: 'ada', username: 'Ada' };
    frame.getServices().authenticatedUser.store.update({ profile: profile as never });
    const fileMetadata = {
      fileIdentifier: 'https://elsewhere.example/game.json',
      gameId: 'game-of-the-user',
    };
    frame.store.update({ currentFileMetadata: fileMetadata });
    await launchPreviewWithOptions(frame);
    // From here on the same file is trusted, so the launches before and after this line differ in
    // nothing else.
    trustProject(frame.getServices().preferences, fileMetadata, 'game');
    await launchPreviewWithOptions(frame);
    await launchPreviewWithOptions(frame, { networkPreview: true });
    frame.getServices().authenticatedUser.store.update({ profile: null });
    // The three launches are: not trusted, trusted, and trusted over the network. The last one has
    // no signed-in player either, though it still gets the author.
    expect(launched.map(({ authenticatedPlayer }) => authenticatedPlayer)).toEqual([null, player, null]);
    expect(launched.map(({ fallbackAuthor }) => fallbackAuthor)).toEqual([null, profile, profile]);
  });

  it('plays as nobody before a user who is signed in has agreed to imported JavaScript, also in a browser', async () => {
    const { frame, launched, asked, answers } = start();
    const { store } = frame.getServices().authenticatedUser;
    frame.store.getState().currentProject!.getEventsFunctionsExtension('Harbor').isUntrusted = true;
    // Without a session there is no account to protect, so this launch goes ahead without a
    // question and with a null player.
    await launchPreviewWithOptions(frame);
    store.update({ session: {} as never });
    // The answers are used in order: the first launch with a session is refused, the next one is
    // agreed to.
    answers.push(false, true);
    await launchPreviewWithOptions(frame);
    // One launch from before the session and one question. The refused preview never reached the
    // launcher, and it wasn't started without a player instead.
    expect([launched.length, asked.length]).toEqual([1, 1]);
    await launchPreviewWithOptions(frame);
    store.update({ session: null });
    expect(launched.map(({ authenticatedPlayer }) => authenticatedPlayer)).toEqual([null, player]);
  });

  it('closes again when its project was closed meanwhile, and shows nothing over what is open then', async () => {
    const { frame, launchPreview, previewLauncher, asked } = start();
    const project = frame.store.getState().currentProject!;
    // Makes the report have issues for the whole test, so that each launch has a reason to open
    // the dialog.
    vi.spyOn(project.getWholeProjectDiagnosticReport(), 'hasAnyIssue').mockReturnValue(true);
    await launchPreviewWithOptions(frame);
    // Issues alone don't stop the preview here: it stays open and the report is shown beside it.
    expect(previewLauncher.closeAllPreviews).not.toHaveBeenCalled();
    expect(frame.store.getState().openedDialog).toEqual({ name: 'diagnostic report' });
    // Closed by hand, so that the null expected at the end proves that neither of the later
    // launches opened the report again.
    frame.store.update({ openedDialog: null });
    // The project goes away while the launcher is still at work, which is why the check for it has
    // to come after the launch and not just before.
    launchPreview.mockImplementationOnce(async () => {
      frame.store.update({ currentProject: null });
      return true;
    });
    await launchPreviewWithOptions(frame);
    expect(previewLauncher.closeAllPreviews).toHaveBeenCalledExactlyOnceWith({ ofThisWindow: true });
    // The launch above took the project away. Without it, the next launch would have nothing to
    // start.
    frame.store.update({ currentProject: project });
    // Here the launcher fails because the project was closed. That is no news to the user, so
    // asked must stay empty, unlike with a failure while the project is open.
    launchPreview.mockImplementationOnce(async () => {
      frame.store.update({ currentProject: null });
      throw new Error('No EmbeddedGameFrame registered.');
    });
    await launchPreviewWithOptions(frame);
    expect([frame.store.getState().openedDialog, asked]).toEqual([null, []]);
  });

  it('is prepared one at a time, and reports failures', async () => {
    const { frame, launchPreview, asked } = start();
    launchPreview.mockRejectedValueOnce(new Error('disk full'));
    // The second call comes while the first is being prepared. It is dropped rather than queued,
    // so there is one call of the launcher and one message about its failure.
    await Promise.all([launchPreviewWithOptions(frame), launchPreviewWithOptions(frame)]);
    expect(launchPreview).toHaveBeenCalledTimes(1);
    expect(asked).toEqual(['Unable to start the preview']);
    // A failed launch has to give up its hold on launching, or this call would be dropped as well.
    await launchPreviewWithOptions(frame, { hotReload: true });
    expect(launchPreview).toHaveBeenCalledTimes(2);
  });

  it('loads files again that have changed since it started, once', async () => {
    const { frame, launched, launchPreview } = start();
    const { store } = frame;
    const change = () => notifyResourceExternallyChanged({ identifier: 'assets/hero.png' });
    // This change comes before the first launch, which reads the files anyway, so it must not
    // cause a reload later.
    change();
    await launchPreviewWithOptions(frame);
    // The status makes game '1' count as running, so there is a preview that a hot reload can
    // update.
    store.update({
      previewReports: followMessage(noPreviewReports, '1', { command: 'status', payload: {} }),
    });
    const update = () => launchPreviewWithOptions(frame, { hotReload: true });
    await update();
    change();
    // A second window leaves the first one as it is.
    await launchPreviewWithOptions(frame);
    // An attempt that throws must not use up the change: the files still have to be loaded again
    // by the next one that works.
    launchPreview.mockRejectedValueOnce(new Error('disk full'));
    await update();
    // The launcher of browsers tells the user itself.
    launchPreview.mockResolvedValueOnce(false);
    expect(await update()).toBe(false);
    await update();
    await update();
    // Seven launches, five entries: the one that throws and the one that answers false aren't
    // recorded. The entries are the first start, an update without changes, the second window, the
    // first update that succeeds after the change, and one more with nothing left to reload.
    expect(launched.map((options) => options.shouldReloadResources)).toEqual([
      false,
      false,
      false,
      true,
      false,
    ]);
  });

  it('has to start again after a JavaScript file of an extension has changed', async () => {
    const { frame, launched } = start();
    const notifyChanges = vi.fn();
    gameFrames.embeddedGameFrame = { notifyChanges } as Partial<InGameEdition> as InGameEdition;
    // Runs even when an expectation fails. Otherwise later tests would find this fake frame in the
    // shared gameFrames.
    onTestFinished(() => {
      gameFrames.embeddedGameFrame = null;
    });
    const project = frame.store.getState().currentProject!;
    // Makes the change, updates the preview, and returns two flags: whether the launched game must
    // restart, and whether the 3D view was last told to reload fully. Both must agree for each
    // kind of file.
    const restartsAfter = async (change: () => void) => {
      change();
      await launchPreviewWithOptions(frame, { hotReload: true });
      return [launched.at(-1)?.isRestartNeeded, notifyChanges.mock.lastCall?.[0].shouldHardReload];
    };
    // Returns a function, so that the change happens inside restartsAfter and not while its
    // argument is evaluated.
    const save = (identifier: string) => () => notifyResourceExternallyChanged({ identifier });
    expect(await restartsAfter(save('assets/image.file'))).toEqual([false, false]);
    expect(await restartsAfter(save('assets/javascript.file'))).toEqual([true, true]);
    // The need to restart ends with the launch that met it. An image saved afterwards gives false
    // again.
    expect(await restartsAfter(save('assets/image.file'))).toEqual([false, false]);
    // Choosing another file for the resource inside the editor counts like a change on disk,
    // though no file watcher reports it.
    const replace = () => edit({ kind: 'resources', place: { project }, resourceNames: ['javascript'] });
    expect(await restartsAfter(replace)).toEqual([true, true]);
  });

  it('is loaded again in the 3D view when a file of a resource has changed', () => {
    // Called for its effects alone: the 3D view is told about files of the project that this frame
    // has open.
    start();
    const notifyChanges = vi.fn();
    gameFrames.embeddedGameFrame = { notifyChanges } as Partial<InGameEdition> as InGameEdition;
    onTestFinished(() => {
      gameFrames.embeddedGameFrame = null;
    });
    // No resource of the project uses this file, so the 3D view isn't disturbed.
    notifyResourceExternallyChanged({ identifier: 'notes.txt' });
    expect(notifyChanges).not.toHaveBeenCalled();
    // The path has a backslash, as on Windows, and must still match the resource whose file is
    // written with a forward slash.
    notifyResourceExternallyChanged({ identifier: 'assets\\image.file' });
    expect(notifyChanges).toHaveBeenCalledWith(expect.objectContaining({ shouldReloadResources: true }));
  });

  it('waits while the 3D view updates itself', async () => {
    const { frame, launchPreview } = start();
    frame.store.update({ loadingPreview: 'hot-reload-for-in-game-edition' });
    // Both calls wait for the same update. When it ends, one of them starts and the other finds a
    // launch under way, so the launcher is called once.
    const isLaunched = Promise.all([launchPreviewWithOptions(frame), launchPreviewWithOptions(frame)]);
    expect(launchPreview).not.toHaveBeenCalled();
    frame.store.update({ loadingPreview: null });
    await isLaunched;
    expect(launchPreview).toHaveBeenCalledTimes(1);

    frame.store.update({ loadingPreview: 'hot-reload-for-in-game-edition' });
    const isDone = launchPreviewWithOptions(frame);
    // The user opens another project meanwhile.
    frame.store.update({ currentProject: buildRichProject() });
    // The wait ends with a different project than it began with. The request was meant for the old
    // one, so it is given up and the count stays at 1.
    frame.store.update({ loadingPreview: null });
    await isDone;
    expect(launchPreview).toHaveBeenCalledTimes(1);
  });

  it('also waits for what the 3D view has begun while a question about files was open', async () => {
    const { frame, launched, launchPreview, answers } = start();
    // The promise below puts its resolve function here as soon as it is created. The empty
    // function only gives the variable a value until then.
    let answer = (_isConfirmed: boolean) => {};
    // A promise in place of an answer keeps the question open until the test calls answer.
    answers.push(new Promise((resolve) => (answer = resolve)));
    confirmOutsideFiles.mockImplementationOnce((_project, ask) => ask({ title: msg('Include the files?') }));
    const isPreviewLaunched = launchPreviewWithOptions(frame);
    let finishEdition = (_isLaunched: boolean) => {};
    // Replaces just the next call of the launcher, which is the one for the 3D view because the
    // preview still waits for its answer. The preview then gets the default implementation and is
    // recorded.
    launchPreview.mockImplementationOnce(() => new Promise((resolve) => (finishEdition = resolve)));
    const isEditionLaunched = launchInGameEdition(frame, { sceneName: 'Shore' } as InGameEditionLaunch);
    await vi.waitFor(() => expect(launchPreview).toHaveBeenCalledTimes(1));
    answer(true);
    // A timer fires after all promise callbacks that are ready have run. If the preview didn't
    // wait for the 3D view, it would have been launched by now, so the empty list means something.
    await new Promise((resolve) => setTimeout(resolve));
    expect(launched).toEqual([]);
    finishEdition(true);
    expect(await Promise.all([isEditionLaunched, isPreviewLaunched])).toEqual([true, true]);
    expect(launched).toHaveLength(1);
  });
});

describe('The 3D view', () => {
  const request = { sceneName: 'Shore', editorId: 'Shore', reasons: [] } as Partial<InGameEditionLaunch>;

  it('starts after other launches, and gives way to 2D when the user does not trust the project', async () => {
    const { frame, launched, answers } = start();
    const { store } = frame;
    store.update({ gameEditorMode: 'embedded-game', loadingPreview: 'preview' });
    const isLaunched = launchInGameEdition(frame, request as InGameEditionLaunch);
    // Gives the launch a turn to go on, so that it would show up here if it ignored the preview
    // that is loading.
    await Promise.resolve();
    expect(launched).toEqual([]);
    store.update({ loadingPreview: null });
    expect(await isLaunched).toBe(true);
    expect(launched).toMatchObject([{ sceneName: 'Shore', editorId: 'Shore', isForInGameEdition: true }]);

    store.getState().currentProject!.getEventsFunctionsExtension('Harbor').isUntrusted = true;
    const account = frame.getServices().authenticatedUser.store;
    account.update({ session: {} as never });
    // Refusing must have three effects: the call answers false, the launcher isn't called a second
    // time, and the editor leaves 'embedded-game' for 'instances-editor'.
    answers.push(false);
    expect(await launchInGameEdition(frame, request as InGameEditionLaunch)).toBe(false);
    account.update({ session: null });
    expect([launched.length, store.getState().gameEditorMode]).toEqual([1, 'instances-editor']);
  });
});

describe('What games tell', () => {
  // Feeds the messages one by one into followMessage, beginning with noPreviewReports. Each step
  // returns new reports and leaves the old ones alone, so each call of hear starts from nothing.
  const hear = (...messages: [id: string, command: string, payload: unknown][]): PreviewReports =>
    messages.reduce(
      (reports, [id, command, payload]) => followMessage(reports, id, { command, payload }),
      noPreviewReports,
    );

  it('says how many are played', () => {
    const reports = hear(
      ['1', 'status', { isPaused: true, sceneName: 'Menu' }],
      ['2', 'status', {}],
      ['embedded-game-frame', 'status', { isInGameEdition: false }],
      ['gameplay-test-frame', 'status', {}],
      ['3', 'nonsense', 3],
    );
    expect(getNonEditionPreviewsCount(reports)).toBe(2);
    // The payload doesn't say whether the game is being edited. A missing flag is read as false.
    expect(reports.statuses['1']).toEqual({ isPaused: true, isInGameEdition: false, sceneName: 'Menu' });
    expect(getNonEditionPreviewsCount(forgetPreview(reports, '1'))).toBe(1);
  });

  it('counts errors of extensions, until the game is changed', () => {
    // 25 errors with the keys '0' to '24', five more than are kept. The first 20 stay and later
    // new keys are ignored, so '3' is found at index 3.
    const errors = Array.from({ length: 25 }, (_, key): [string, string, unknown] => [
      '1',
      'inGameEditor.extensionError',
      { key: `${key}`, message: 'no', count: 1 },
    ]);
    // Comes when the list is full, but its key is known, so it still gets through. It has no
    // message: the entry keeps 'no' and takes over only the count, which is replaced by 8 and not
    // added up to 9.
    const again: [string, string, unknown] = ['1', 'inGameEditor.extensionError', { key: '3', count: 8 }];
    const { inGameEditorExtensionErrors } = hear(...errors, again);
    expect(inGameEditorExtensionErrors).toHaveLength(20);
    expect(inGameEditorExtensionErrors[3]).toMatchObject({ key: '3', message: 'no', count: 8 });
    // The flag decides where the logs go: with true they are those of the editor, and the errors
    // are emptied because the code that threw them may have changed. The logs of played games stay
    // as they were.
    const logs = { isInGameEdition: true, logs: [{ kind: 'info', message: 'done' }] };
    expect(hear(...errors, ['1', 'hotReloader.logs', logs])).toMatchObject({
      inGameEditorExtensionErrors: [],
      editorHotReloadLogs: [{ kind: 'info', message: 'done' }],
      gameHotReloadLogs: [],
    });
  });

  it('keeps the first crash', () => {
    // Without isInGameEdition the crash would be ignored, as only those of the editor inside the
    // game are kept.
    const crash = (message: string) => ({ isInGameEdition: true, exception: { message } });
    const reports = hear(['1', 'game.crashed', crash('first')], ['1', 'game.crashed', crash('second')]);
    expect(reports.editorUncaughtError).toEqual({ message: 'first' });
  });
});

describe('The way of an error', () => {
  // Builds a stack line as an extension's function leaves it: the extension and the function are
  // joined by two underscores.
  const inExtension = (name: string) => `    at vnrt.evtsExt__Lab__${name}.func (code.js:1:2)`;
  // Each row has a title, the lines of a stack and the expected chain. A stack begins with the
  // innermost call, the chain with the outermost, so the order is reversed. In names, '_95' stands
  // for an underscore: 'Where_95is' becomes 'Where_is'. Of eight functions, the two outermost and
  // three innermost remain, and F5 to F3 become '…'. The last row has a name of 20,000 characters
  // and accepts any string, since what counts is that reading it ends in reasonable time.
  it.each([
    [
      'from the outermost function of an extension to its code',
      [
        '    at userFunc0x2 (code.js:1:2)',
        inExtension('Where_95is'),
        '    at Game.step (game.js:3:4)',
        '    at vnrt.evtsExt__Lab__Health.Behavior.AskContext.func (code.js:9:9)',
      ],
      'Lab::Health.Ask → Lab::Where_is → JavaScript code event',
    ],
    [
      'shortened in the middle',
      Array.from({ length: 8 }, (_, index) => inExtension(`F${index}`)),
      'Lab::F7 → Lab::F6 → … → Lab::F2 → Lab::F1 → Lab::F0',
    ],
    ['of a function that calls itself', [inExtension('F'), inExtension('F')], 'Lab::F'],
    ['with the place where it happened', ['    at async fetch (x.js:1:1)', '    at other'], 'fetch'],
    ['when nothing is known', ['Error: no'], null],
    ['also by a very long name', [inExtension('a__.'.repeat(5000)), '    at other'], expect.any(String)],
  ])('is told %s', (_, lines, chain) => {
    expect(getCallChainFromStack(lines.join('\n'))).toEqual(chain);
  });
});
