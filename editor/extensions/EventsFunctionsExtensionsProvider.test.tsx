// @vitest-environment happy-dom
import { createCoreLibrary } from '@core/initialize';
import type { Project } from '@core/library';
import { buildRichProject } from '@core/testing/richProject';
import { i18n } from '@foundation/i18n';
import { cleanup, renderHook, waitFor } from '@testing-library/react';
import { useContext } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { MakeEventsFunctionCodeWriter } from './EventsFunctionCodeWriter';
import { EventsFunctionsExtensionsContext } from './EventsFunctionsExtensionsContext';
import { EventsFunctionsExtensionsProvider } from './EventsFunctionsExtensionsProvider';
import {
  getFreeFunctionType,
  getFunctionNameFromType,
  hasEventsFunctionContextParameter,
} from './functionTypes';

// The loader reads the global `vn` when it runs. One library serves all tests here, and
// `afterEach` doesn't clear what a test has declared in its platform.
vi.stubGlobal('vn', createCoreLibrary());
/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that `vi.hoisted`
 * creates as early.
 */
const showErrorBox = vi.hoisted(() => vi.fn());
vi.mock('@foundation/messageBoxes', () => ({ showErrorBox }));

/** What the code writer was asked for, in its order. */
let written: string[];
/**
 * Runs within each write, after the file was reported and before its name is recorded. Tests
 * replace it to delay a write, to make it fail, or to edit the project in the middle of a load.
 */
let beforeWriting: () => Promise<void>;

const makeWriter: MakeEventsFunctionCodeWriter = ({ onWriteFile }) => {
  const getIncludeFileFor = (codeName: string) => `/code/${codeName}.js`;
  const write = async (codeName: string, content: string) => {
    onWriteFile({ includeFile: getIncludeFileFor(codeName), content });
    await beforeWriting();
    // Reached only if `beforeWriting` resolves, so a failed write leaves no name here although its
    // hash was reported.
    written.push(codeName);
  };
  return { getIncludeFileFor, writeFunctionCode: write, writeBehaviorCode: write, writeObjectCode: write };
};

/**
 * Returns `result` and not its `current`: a changed error makes a new context value, so tests must
 * read `current` again to see it.
 */
const openProvider = () =>
  renderHook(() => useContext(EventsFunctionsExtensionsContext), {
    wrapper: ({ children }) => (
      <EventsFunctionsExtensionsProvider
        i18n={i18n}
        makeEventsFunctionCodeWriter={makeWriter}
        eventsFunctionsExtensionWriter={null}
        eventsFunctionsExtensionOpener={null}
      >
        {children}
      </EventsFunctionsExtensionsProvider>
    ),
  }).result;

const getBehavior = () => vn.MetadataProvider.getBehaviorMetadata(vn.JsPlatform.get(), 'Harbor::Floating');
/**
 * An undeclared type gives metadata with an empty full name instead of null, which is how the
 * tests see that an extension is gone.
 */
const getAction = () => vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), 'Harbor::SoundHorn');

let project: Project;
beforeEach(() => {
  project = buildRichProject();
  written = [];
  beforeWriting = async () => {};
  vi.spyOn(console, 'info').mockImplementation(() => {});
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
  // This mock is shared by the whole file, so its calls are cleared to keep the counts of each
  // test separate.
  showErrorBox.mockClear();
});

describe('The extensions of a project', () => {
  it('are declared with the files of their code, until they are unloaded', async () => {
    const extensions = openProvider();
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    expect(written).toHaveLength(4);
    const functions = ['/code/Harbor__SoundHorn.js', '/code/Harbor__WaterDepth.js'];
    // A behavior's own file is added when it is declared, before the files that its generated code
    // turns out to need, so it comes first.
    expect(getBehavior().includeFiles[0]).toBe('/code/vnrt.evtsExt__Harbor__Floating.Behavior.js');
    // An extension can have thousands of functions, so it lists them once for all that it declares.
    expect(vn.JsPlatform.get().extensions.find(({ name }) => name === 'Harbor')?.includeFiles).toEqual(
      functions,
    );
    expect(getAction().includeFiles).not.toContain(functions[1]);
    expect(hasEventsFunctionContextParameter(getAction())).toBe(true);
    // Hashes are keyed by file, so equal counts also show that no two items were written to the
    // same file.
    expect(Object.keys(extensions.current.getIncludeFileHashs())).toHaveLength(written.length);

    extensions.current.unloadProjectEventsFunctionsExtensions(project);
    expect(getAction().getFullName()).toBe('');
  });

  it('are ignored when a tool edits them after the project was closed', async () => {
    const extensions = openProvider();
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    extensions.current.unloadProjectEventsFunctionsExtensions(project);
    // Both calls must see that the project was unloaded. Otherwise the first would declare its
    // extensions again, and either would mark it for another load.
    extensions.current.reloadProjectEventsFunctionsExtensions(project);
    extensions.current.markCodeAsOutdated(project);
    expect(getAction().getFullName()).toBe('');
    // From here on, a load of this project would work on a deleted object. `ensureLoadSucceeded`
    // must find nothing outdated and end without one.
    project.delete();
    await extensions.current.ensureLoadSucceeded();
    expect(showErrorBox).not.toHaveBeenCalled();
  });

  it('are declared again after an edit, without new code', async () => {
    const extensions = openProvider();
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    const harbor = project.getEventsFunctionsExtension('Harbor');
    harbor.getEventsFunctions().getEventsFunction('SoundHorn').setFullName('Blow the horn');
    // Emptied so that a write caused by the edit would show up below.
    written = [];
    extensions.current.reloadProjectEventsFunctionsExtensionMetadata(project, harbor);
    expect(getAction().getFullName()).toBe('Blow the horn');
    expect(written).toEqual([]);
  });

  it('may lose functions, or be deleted, while they load', async () => {
    const extensions = openProvider();
    for (const name of ['Marsh', 'Cave']) project.insertNewEventsFunctionsExtension(name, 0);
    const functions = project.getEventsFunctionsExtension('Harbor').getEventsFunctions();
    // The code of behaviors comes first.
    beforeWriting = async () => {
      // By the first write, the loader has already listed the functions but not yet declared them.
      // It finds the removed one no longer alive and skips it. The conditions are needed because
      // this runs for every write.
      if (functions.hasEventsFunctionNamed('SoundHorn')) functions.removeEventsFunction('SoundHorn');
      if (project.hasEventsFunctionsExtensionNamed('Marsh')) project.removeEventsFunctionsExtension('Marsh');
    };
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    expect(showErrorBox).not.toHaveBeenCalled();
    expect(written.some((name) => name.includes('SoundHorn'))).toBe(false);
  });

  it('leave nothing behind under their old name when they get another one while they load', async () => {
    const extensions = openProvider();
    beforeWriting = async () => {
      // The loader remembers which declaration it found under "Harbor" when it began to generate
      // code. It finds another state after this unload, so it drops its own declaration instead of
      // bringing the old name back.
      extensions.current.unloadProjectEventsFunctionsExtension(project, 'Harbor');
      project.getEventsFunctionsExtensionAt(0).setName('Port');
    };
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    expect(getAction().getFullName()).toBe('');
  });

  it('keep what is declared while they load, and get its code with the next game', async () => {
    const extensions = openProvider();
    const harbor = project.getEventsFunctionsExtension('Harbor');
    const functions = harbor.getEventsFunctions();
    beforeWriting = async () => {
      // Without this, the load started by `updateCode` would insert and outdate again with each
      // write, and its loop would never end.
      if (functions.hasEventsFunctionNamed('Anchor')) return;
      functions.insertNewEventsFunction('Anchor', 0);
      // This declaration is newer than the one being built by the load, which must not replace it.
      // It also marks the project as outdated, as the running load listed its functions before
      // this one existed.
      extensions.current.reloadProjectEventsFunctionsExtensionMetadata(project, harbor);
    };
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    expect(vn.MetadataProvider.getActionMetadata(vn.JsPlatform.get(), 'Harbor::Anchor').getFullName()).toBe(
      'Anchor',
    );
    await extensions.current.updateCode();
    expect(written).toContain('Harbor__Anchor');
    written = [];
    // The previous call left nothing outdated, so this one must not load.
    await extensions.current.updateCode();
    expect(written).toEqual([]);
  });

  it('load sequentially', async () => {
    const extensions = openProvider();
    // Slow writes would make the two loads overlap if the second didn't wait for the first.
    beforeWriting = () => new Promise((resolve) => setTimeout(resolve, 5));
    void extensions.current.loadProjectEventsFunctionsExtensions(project);
    void extensions.current.loadProjectEventsFunctionsExtensions(project);
    await extensions.current.ensureLoadFinished();
    expect(written).toHaveLength(8);
    // Each load writes the same 4 names, 8 in all. Four distinct names at the start mean that the
    // first load was complete before the second wrote anything; interleaved loads would repeat a
    // name sooner.
    expect(new Set(written.slice(0, 4)).size).toBe(4);
  });

  it('are left alone once a load has failed', async () => {
    const extensions = openProvider();
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const marsh = project.insertNewEventsFunctionsExtension('Marsh', 0);
    for (const name of ['Croak', 'Jump']) marsh.getEventsFunctions().insertNewEventsFunction(name, 0);
    // The behavior of the other extension comes first.
    beforeWriting = vi
      .fn(() => new Promise<void>((resolve) => setTimeout(resolve, 5)))
      .mockImplementationOnce(() => Promise.reject(new Error('The disk is full.')));
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    const writtenUntilThen = [...written];
    // Longer than the 5 ms that a write takes, so a write still running after the load had ended
    // would be recorded by now.
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect([written, showErrorBox.mock.calls.length]).toEqual([writtenUntilThen, 1]);
    // Shows that the other writes went on after the failure, and that the comparison above isn't
    // between two empty lists.
    expect(written.length).toBeGreaterThan(0);
  });

  it('report once that they could not be written, and recover', async () => {
    const extensions = openProvider();
    const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
    beforeWriting = () => Promise.reject(new Error('The disk is full.'));
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    expect(showErrorBox).toHaveBeenCalledOnce();
    // Declaring writes no files, so a full disk first shows in the second phase.
    expect(logged.mock.calls[0]![0]).toContain('"Harbor" (phase=codegen)');
    await waitFor(() =>
      expect(extensions.current.eventsFunctionsExtensionsError?.message).toBe('The disk is full.'),
    );

    beforeWriting = async () => {};
    await extensions.current.loadProjectEventsFunctionsExtensions(project);
    // Unlike a failure, a cleared error isn't flushed to React at once, so it may become visible
    // only after the load has ended.
    await waitFor(() => expect(extensions.current.eventsFunctionsExtensionsError).toBeNull());
  });

  it('stop an export that waits for a failing load, until one succeeds', async () => {
    // These functions can be kept: a changed error makes a new context value but not new
    // operations.
    const { ensureLoadSucceeded, loadProjectEventsFunctionsExtensions } = openProvider().current;
    vi.spyOn(console, 'error').mockImplementation(() => {});
    beforeWriting = () => Promise.reject(new Error('The disk is full.'));
    // Not awaited, because `ensureLoadSucceeded` must itself wait for a load that is under way.
    void loadProjectEventsFunctionsExtensions(project);
    await expect(ensureLoadSucceeded()).rejects.toThrow(/extensions failed to load.*The disk is full/s);
    // A failed load leaves the project outdated, so this call tries once more and fails in the
    // same way.
    await expect(ensureLoadSucceeded()).rejects.toThrow('extensions failed to load');

    beforeWriting = async () => {};
    void loadProjectEventsFunctionsExtensions(project);
    await expect(ensureLoadSucceeded()).resolves.toBeUndefined();
  });
});

it('reads the types of functions', () => {
  expect(getFunctionNameFromType('Shooter::Ammo::Reload')).toEqual({
    name: 'Reload',
    behaviorName: 'Ammo',
    extensionName: 'Shooter',
  });
  expect(getFunctionNameFromType('Shooter::Fire')).toEqual({ name: 'Fire', extensionName: 'Shooter' });
  // Without a separator, the whole type serves as both names.
  expect(getFunctionNameFromType('Create')).toEqual({ name: 'Create', extensionName: 'Create' });
  // `project` comes from the `beforeEach` at the top level, which also runs for this test.
  const horn = project.getEventsFunctionsExtension('Harbor').getEventsFunctions().getEventsFunctionAt(0);
  expect(getFreeFunctionType('Harbor', horn)).toBe('Harbor::SoundHorn');
});
