import { createCoreLibrary } from '@core/initialize';
import { eventTypes } from '@core/tables/eventTypes';
import { declareExtensions } from '@core/testing/declareExtensions';
import { getExtensions, storeOriginName } from '@editor/project/extensions';
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { afterEach, expect, it, vi } from 'vitest';
import type { ExtensionShortHeader } from './ExtensionStoreContext';
import { importExtension } from './importExtension';
import { type InstallServices, installExtension } from './installExtensions';
import { checkRequiredExtensionsForUpdate } from './requiredExtensions';

vi.mock('@foundation/messageBoxes');
// Must run before the next line and before any project is made, since the code under test reads
// the global vn too.
globalThis.vn = createCoreLibrary();
/**
 * Taken from the platform instead of written out, so the test doesn't depend on which extensions
 * are built in.
 */
const builtInName = vn.JsPlatform.get().getAllPlatformExtensions().at(0).getName();

const requires = (...names: string[]) =>
  names.map((extensionName) => ({ extensionName, extensionVersion: '' }));
/**
 * The empty list of functions is needed: a record without any list of functions, behaviors or
 * objects is refused as malformed.
 */
const extension = (name: string, ...required: string[]) => ({
  name,
  version: '2.0.0',
  eventsFunctions: [],
  requiredExtensions: requires(...required),
});
/**
 * The url is empty by default, which makes the store of setUp answer with an extension of the
 * header's own name.
 */
const header = (name: string, more: Partial<ExtensionShortHeader> = {}) =>
  ({ name, fullName: name, version: '2.0.0', url: '', ...more }) as ExtensionShortHeader;

// Extensions declared by one test would otherwise still be on the platform in the next, where
// their names could pass for built-in ones. A test that declares another name has to add it to
// this list.
afterEach(() => {
  vi.clearAllMocks();
  for (const name of ['Own', 'A', 'B']) vn.JsPlatform.get().removeExtension(name);
});

/** A project with the extension Own, in version 1.0.0. */
function setUp({
  files = [] as object[],
  headers = [] as ExtensionShortHeader[],
  answer = true,
  isFromStore = true,
}) {
  const project = new vn.Project();
  const own = project.insertNewEventsFunctionsExtension('Own', 0);
  own.setVersion('1.0.0');
  if (isFromStore) own.setOrigin(storeOriginName, 'Own');
  declareExtensions(project);
  const asked: string[] = [];
  // push returns the new length, which is at least 1, so the comparison holds and the result is
  // the answer. One function serves alerts and confirmations alike, and every dialog of a test
  // gets the same answer.
  const ask = async ({ title }: { title: MessageDescriptor }) => asked.push(i18n._(title)) > 0 && answer;
  const registry = Object.fromEntries(headers.map((each) => [each.name, each]));
  // isTutorialRunning is left out and so counts as false, which keeps the questions about updates
  // in play.
  const services = {
    dialogs: { showAlert: ask, showConfirmation: ask, showDeleteConfirmation: ask },
    store: {
      getRegistry: async () => registry,
      // A url stands for the name of the extension that gets sent, so a header B with the url Own
      // imitates a store that sends the wrong file.
      getExtension: async ({ name, url }: ExtensionShortHeader) => extension(url || name),
    },
    extensions: {
      reloadProjectEventsFunctionsExtensions: () => declareExtensions(project),
      getEventsFunctionsExtensionOpener: () => ({
        // The keys of the array, "0", "1" and so on, play the part of paths, and the reader below
        // turns them back into indexes.
        chooseEventsFunctionExtensionFile: async () => Object.keys(files),
        readEventsFunctionExtensionFile: async (index: string) => files[Number(index)],
      }),
    },
  } as unknown as InstallServices;
  const options = { project, onWillInstallExtension() {}, onExtensionInstalled() {} };
  const getContent = () =>
    getExtensions(project)
      .map((each) => `${each.getName()} ${each.getVersion()}`)
      .join(', ');
  // Checks the requirements anew at each call, so a second installation in the same test sees what
  // the first one changed. Unknown names are not allowed here and make it reject.
  const install = async (...names: string[]) =>
    installExtension(services, {
      ...options,
      requiredExtensionInstallation: checkRequiredExtensionsForUpdate({
        project,
        requiredExtensions: requires(...names),
        extensionShortHeadersByName: registry,
      }),
      importedSerializedExtensions: [],
      updateMode: 'all',
      reason: 'extension',
    });
  return { services, options, project, asked, getContent, install };
}

// The built-in name stands beside a replacement to show that the refusal comes first and no second
// dialog follows. The dependency "constructor" is a property that every plain object inherits, so
// a careless lookup in the registry would find it.
it.each([
  [
    'files that require each other and the project',
    [extension('A', 'B', 'Own'), extension('B')],
    true,
    [],
    'Own 1.0.0, A 2.0.0, B 2.0.0',
  ],
  ['a replacement', [extension('Own')], true, ['Replace existing extension'], 'Own 2.0.0'],
  [
    'a declined replacement',
    [extension('Own'), extension('A')],
    false,
    ['Replace existing extension'],
    'Own 1.0.0',
  ],
  [
    'a built-in name beside a replacement',
    [extension('Own'), extension(builtInName)],
    true,
    ['Invalid name'],
    'Own 1.0.0',
  ],
  ['an unknown dependency', [extension('A', 'constructor')], true, ['Missing dependencies'], 'Own 1.0.0'],
])('imports %s', async (_what, files, answer, questions, content) => {
  const { services, options, asked, getContent } = setUp({ files, answer });
  await importExtension(services, options);
  expect([asked, getContent()]).toEqual([questions, content]);
});

// In turn: no name, no list, a list that is a number, and a name that isn't safe.
it.each([[[]], [{ name: 'Own' }], [{ name: 'Own', eventsFunctions: 3 }], [extension('../Own')]])(
  'reports the damaged file %j and imports the others, but fails on the command line',
  async (damaged) => {
    // The same project serves both runs. The command line has to leave it untouched although A is
    // readable, then the editor imports A beside the damaged file.
    const { services, options, getContent } = setUp({ files: [damaged, extension('A')] });
    await expect(importExtension(services, { ...options, skipUserPrompts: true })).rejects.toThrow(
      'Malformed extension',
    );
    expect(getContent()).toBe('Own 1.0.0');
    expect(await importExtension(services, options)).toEqual(['A']);
    // One call in all: the run for the command line throws and shows no box.
    expect(showErrorBox).toHaveBeenCalledOnce();
  },
);

/**
 * Own is at 1.0.0 in the project, so an update to 2.0.0 crosses this entry of the changelog.
 */
const breaking = { changelog: [{ version: '2.0.0', breaking: 'All is new.' }] };
// Declining has two meanings: a skipped update still installs A, an aborted breaking one installs
// nothing. Likewise, an update that needs a newer editor is passed over in silence, while a
// missing dependency that needs one stops everything.
it.each([
  ['a recommended update', header('Own'), true, ['Extension update'], 'Own 2.0.0, A 2.0.0'],
  ['a skipped update', header('Own'), false, ['Extension update'], 'Own 1.0.0, A 2.0.0'],
  ['an aborted breaking update', header('Own', breaking), false, ['Breaking changes'], 'Own 1.0.0'],
  [
    'an update for a newer editor',
    header('Own', { varnothVersion: '>=999' }),
    true,
    [],
    'Own 1.0.0, A 2.0.0',
  ],
  [
    'a dependency for a newer editor',
    header('B', { varnothVersion: '>=999' }),
    true,
    ['Could not install the extension'],
    'Own 1.0.0',
  ],
])('installs from the store with %s', async (_what, dependency, answer, questions, content) => {
  // A also requires itself, so following the requirements has to cope with a cycle.
  const headers = [header('A', { requiredExtensions: requires(dependency.name, 'A') }), dependency];
  const { install, asked, getContent } = setUp({ headers, answer });
  await install('A');
  expect([asked, getContent()]).toEqual([questions, content]);
});

// Only the first row, with nothing but a standard event, is expected to stay without a mark when
// it comes from a file.
it.each([
  [{ eventsFunctions: [{ name: 'F', events: [{ type: eventTypes.standard }] }] }, false],
  [{ eventsFunctions: [{ name: 'F', events: [{ type: eventTypes.jsCode }] }] }, true],
  [{ sourceFiles: [{ resourceName: 'script.js' }] }, true],
  [{ tests: [{ name: 'Test' }] }, true],
  [{ dependencies: [{ name: 'Package', type: 'npm', exportName: 'package' }] }, true],
])('distrusts code of files, and none of the store: %j', async (content, isUntrusted) => {
  const file = { ...extension('A'), ...content };
  const { install, services, options, project } = setUp({ files: [file], headers: [header('A')] });
  const isMarked = () => project.getEventsFunctionsExtension('A').isUntrusted;
  // The store sends exactly what the file holds, so the origin alone explains a different mark.
  services.store.getExtension = async () => file;
  await install('A');
  expect(isMarked()).toBe(false);
  // Replaces the A that came from the store, which shows that the mark follows the latest source
  // and not the first one.
  await importExtension(services, options);
  expect(isMarked()).toBe(isUntrusted);
});

// Own is required and the registry has a newer version, but without the store's origin it isn't
// offered as an update. The second import runs without prompts, where a supported update would be
// taken unasked.
it("never updates the user's own extension to the store's of the same name", async () => {
  const headers = [header('A', { requiredExtensions: requires('Own') }), header('Own')];
  const files = [extension('B', 'Own')];
  const { install, services, options, asked, getContent } = setUp({ headers, files, isFromStore: false });
  await install('A');
  await importExtension(services, { ...options, skipUserPrompts: true });
  expect([asked, getContent()]).toEqual([[], 'Own 1.0.0, A 2.0.0, B 2.0.0']);
});

// Swim exists in the project without any properties; the file's version has one that asks for a
// Float behavior. Hero uses only Swim, so the import has to add Float to it, fill in the property,
// and create the shared data in the layout.
it('gives objects the behaviors that those they have need in the new version', async () => {
  const needed = { name: 'Needed', type: 'Behavior', extraInformation: ['Own::Float'] };
  const behaviors = [{ name: 'Swim', propertyDescriptors: [needed] }, { name: 'Float' }];
  const { services, options, project } = setUp({
    files: [{ ...extension('Own'), eventsBasedBehaviors: behaviors }],
  });
  project.getEventsFunctionsExtension('Own').getEventsBasedBehaviors().insertNew('Swim', 0);
  const layout = project.insertNewLayout('Level', 0);
  const hero = layout.getObjects().insertNewObject(project, 'Sprite', 'Hero', 0);
  const swim = hero.addNewBehavior(project, 'Own::Swim', 'Swim');
  await importExtension(services, options);
  expect(swim.getProperties().items.get('Needed')?.value).toBe('Float');
  expect(hero.getBehavior('Float').getTypeName()).toBe('Own::Float');
  expect(layout.hasBehaviorSharedData('Float')).toBe(true);
});

// The answer has the right name but no lists, as an error message in JSON might. Own must keep its
// version, though its update was part of the same installation.
it('refuses a download that is no extension', async () => {
  const { install, services, getContent } = setUp({ headers: [header('A'), header('Own')] });
  services.store.getExtension = async ({ name }) => ({ name, message: 'Not found' });
  await expect(install('A', 'Own')).rejects.toThrow('Malformed extension');
  expect(getContent()).toBe('Own 1.0.0');
});

// C fails while the requirements are checked, B only after its download. In both cases the project
// has to stay as it was, even though Own or A could have been installed.
it('marks what comes from the store, and refuses unknown names and downloads of another name', async () => {
  const { install, project, getContent } = setUp({ headers: [header('A'), header('B', { url: 'Own' })] });
  await expect(install('Own', 'C')).rejects.toThrow('Unable to find extension C in the registry.');
  await expect(install('A', 'B')).rejects.toThrow('Own instead of B');
  expect(getContent()).toBe('Own 1.0.0');
  await install('A');
  expect(project.getEventsFunctionsExtension('A').getOriginName()).toBe('varnoth-extension-store');
});
