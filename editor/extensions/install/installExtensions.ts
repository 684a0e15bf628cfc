/** Every extension that comes into a project from outside passes through here: from the store, a file or a pack. */
import type { Project } from '@core/library';
import { distrustCode, isExtensionNameTaken, storeOriginName } from '@editor/project/extensions';
import { formatExtensionsBreakingChanges, getBreakingChanges } from '@editor/project/extensionVersions';
import { toBulletList } from '@editor/project/lists/pasteNamedItems';
import { mapVector } from '@editor/project/mapFor';
import { addMissingRequiredBehaviors } from '@editor/project/objects/objectEdits';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { untilAborted } from '@foundation/async/untilAborted';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { SafeExtractor } from '@foundation/SafeExtractor';
import type { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import type { EventsFunctionsExtensionsState } from '../EventsFunctionsExtensionsContext';
import type { ExtensionShortHeader, ExtensionSource, SerializedExtension } from './ExtensionStoreContext';
import { getInstalledVersion, type RequiredExtensionInstallation } from './requiredExtensions';

/**
 * What an installation needs from its surroundings. The options carry what differs from one
 * installation to the next.
 */
export interface InstallServices {
  extensions: EventsFunctionsExtensionsState;
  dialogs: ReturnType<typeof useAlertDialogs>;
  store: ExtensionSource;
  isTutorialRunning: boolean;
}

export interface InstallCallbacks {
  /** Editors must let go of the extensions that are about to be replaced. */
  onWillInstallExtension(extensionNames: string[]): void;
  /** Reports the edit. */
  onExtensionInstalled(extensionNames: string[]): void;
}

/**
 * Enough for an installation without questions; InstallOptions adds what is needed to choose the
 * updates and to word the questions.
 */
interface Installation extends InstallCallbacks {
  project: Project;
  requiredExtensionInstallation: RequiredExtensionInstallation;
  /** From files: inserted as they are. */
  importedSerializedExtensions: readonly SerializedExtension[];
  /** Ends the downloads, before the project has changed. */
  signal?: AbortSignal;
}

/**
 * With "all", every update that this editor supports is proposed; with "safeOnly", those that the
 * check of the requirements listed as safeToUpdateExtensions.
 */
export type UpdateMode = 'all' | 'safeOnly';
/**
 * Selects the wording of the questions about updates and has no effect on what is installed.
 */
export type InstallReason = 'asset' | 'behavior' | 'extension';

export interface InstallOptions extends Installation {
  updateMode: UpdateMode;
  reason: InstallReason;
}

/** The name becomes part of type names and of the names of generated files. */
function assertExtensionName(record: unknown): void {
  const name = SafeExtractor.extractStringProperty(record, 'name');
  if (!name) throw new Error('Malformed extension (missing name).');
  if (!vn.Project.isNameSafe(name)) throw new Error('Malformed extension (invalid name).');
}

/**
 * One of these keys is enough, but each one that is present must hold an array.
 */
const contentKeys = ['eventsFunctions', 'eventsBasedBehaviors', 'eventsBasedObjects'];

/** Loading is lenient: any JSON file with a name would become an empty extension, and could replace a real one. */
export function toSerializedExtension(content: object): SerializedExtension {
  assertExtensionName(content);
  const lists = Object.entries(content).filter(([key]) => contentKeys.includes(key));
  if (lists.length === 0 || !lists.every(([, list]) => Array.isArray(list)))
    throw new Error('Malformed extension (no list of functions, behaviors or objects).');
  // Entries without a usable name are dropped, and a missing version becomes an empty string, so
  // later code can rely on both being strings.
  const requiredExtensions = (SafeExtractor.extractArrayProperty(content, 'requiredExtensions') ?? [])
    .map((entry) => ({
      extensionName: SafeExtractor.extractStringProperty(entry, 'extensionName') ?? '',
      extensionVersion: SafeExtractor.extractStringProperty(entry, 'extensionVersion') ?? '',
    }))
    .filter(({ extensionName }) => extensionName);
  // A copy with all other fields as they were, because the core library loads the whole record
  // later. The type names just a few of them.
  return { ...(content as SerializedExtension), requiredExtensions };
}

/**
 * A name that one of the project's own extensions has is no clash but a replacement, hence the
 * first condition.
 */
export const isBuiltInExtensionName = (name: string, project: Project): boolean =>
  !project.hasEventsFunctionsExtensionNamed(name) && isExtensionNameTaken(name, project);

/** Replaces extensions of the same names. Throws before it changes anything. The caller reports the edit. */
export function addSerializedExtensionsToProject(
  extensions: Pick<EventsFunctionsExtensionsState, 'reloadProjectEventsFunctionsExtensions'>,
  project: Project,
  serializedExtensions: readonly SerializedExtension[],
  storeExtensionNames: readonly string[] = [],
): void {
  // Checks all the records in a loop of its own: were each one inserted right after its check, a
  // bad third record would leave the first two in the project.
  for (const record of serializedExtensions) {
    assertExtensionName(record);
    if (isBuiltInExtensionName(record.name, project))
      throw new Error(
        'The extension cannot be imported because it has the same name as a built-in extension.',
      );
  }
  unserializeFromJSObject(project, serializedExtensions, 'unserializeAndInsertExtensionsFrom');
  // Origin and mark belong to the project's extensions, so they can be set only after the
  // insertion. Whatever isn't listed as coming from the store goes through distrustCode, which is
  // also what happens when a caller omits the list.
  for (const { name } of serializedExtensions) {
    const extension = project.getEventsFunctionsExtension(name);
    if (storeExtensionNames.includes(name)) extension.setOrigin(storeOriginName, name);
    else distrustCode(extension);
  }
  // The reload has to come before the next step, which gives objects the behaviors that the new
  // versions require and so depends on their new declarations.
  extensions.reloadProjectEventsFunctionsExtensions(project);
  addMissingRequiredBehaviors(project);
}

/** Asks about updates, then installs. Returns false when the editor is too old or the user aborts. */
export async function installExtension(services: InstallServices, options: InstallOptions): Promise<boolean> {
  // The first two steps, the editor's version and the questions, can end the installation while
  // the project is still unchanged.
  const { requiredExtensionInstallation: installation, updateMode } = options;
  if (installation.isVarnothUpdateNeeded) {
    await services.dialogs.showAlert({
      title: msg('Could not install the extension'),
      message: msg('Please upgrade the editor to the latest version.'),
    });
    return false;
  }
  const updates =
    updateMode === 'all' ? getSupportedUpdates(installation) : installation.safeToUpdateExtensions;
  const decision = await confirmExtensionUpdates(services, options, updates);
  if (decision === 'abort') return false;
  // Skipping drops the updates alone: missing extensions and those from files are installed all
  // the same.
  await installRequiredExtensions(services, options, decision === 'update' ? updates : []);
  return true;
}

/** An extension that needs a newer editor stays at the version that works. */
export const getSupportedUpdates = (installation: RequiredExtensionInstallation): ExtensionShortHeader[] =>
  installation.outOfDateExtensionShortHeaders.filter(
    (header) => !installation.incompatibleWithIdeExtensionShortHeaders.includes(header),
  );

/**
 * In each text, {0} sits between two sentences without any space, so the value put there has to
 * bring its own line breaks.
 */
const questions: Record<InstallReason, Record<'breaking' | 'recommended', MessageDescriptor>> = {
  asset: {
    breaking: msg(
      'This asset requires updates to extensions that have breaking changes{0}Do you want to update them now?',
    ),
    recommended: msg(
      "Before installing this asset, it's strongly recommended to update these extensions{0}Do you want to update them now?",
    ),
  },
  behavior: {
    breaking: msg(
      'This behavior requires updates to extensions that have breaking changes{0}Do you want to update them now?',
    ),
    recommended: msg(
      "Before installing this behavior, it's strongly recommended to update these extensions{0}Do you want to update them now?",
    ),
  },
  extension: {
    breaking: msg(
      'This extension requires updates to extensions that have breaking changes{0}Do you want to update them now?',
    ),
    recommended: msg(
      "Before installing this extension, it's strongly recommended to update these extensions{0}Do you want to update them now?",
    ),
  },
};

async function confirmExtensionUpdates(
  { dialogs, isTutorialRunning }: InstallServices,
  { project, reason }: InstallOptions,
  updates: readonly ExtensionShortHeader[],
): Promise<'update' | 'skip' | 'abort'> {
  // During a tutorial the updates are left out without a question, and what is missing still gets
  // installed.
  if (isTutorialRunning || updates.length === 0) return 'skip';
  // Keeps just the updates that break something between the installed version and the new one.
  // With 1.0.0 installed and 2.0.0 offered, a breaking entry for 2.0.0 in the changelog puts the
  // header in this map.
  const breakingChanges = new Map(
    updates
      .map((header) => [header, getBreakingChanges(getInstalledVersion(project, header), header)] as const)
      .filter(([, changes]) => changes.length > 0),
  );
  // A single breaking update is enough for the sterner question. It lists the breaking ones only,
  // but the answer covers all the updates.
  if (breakingChanges.size > 0) {
    const isConfirmed = await dialogs.showDeleteConfirmation({
      title: msg('Breaking changes'),
      message: {
        ...questions[reason].breaking,
        values: { 0: `\n\n${formatExtensionsBreakingChanges(breakingChanges)}\n` },
      },
      confirmButtonLabel: msg('Update the extension'),
      dismissButtonLabel: msg('Abort'),
    });
    // Declining aborts here, whereas declining the recommended updates below goes on without them.
    return isConfirmed ? 'update' : 'abort';
  }
  const isConfirmed = await dialogs.showConfirmation({
    title: msg('Extension update'),
    message: {
      ...questions[reason].recommended,
      values: { 0: toBulletList(updates.map(({ fullName }) => fullName)) },
    },
    confirmButtonLabel: msg('Update the extension'),
    dismissButtonLabel: msg('Skip the update'),
  });
  return isConfirmed ? 'update' : 'skip';
}

/**
 * The content is checked before the name is compared, so an answer that is no extension is
 * reported as malformed.
 */
async function download(store: ExtensionSource, header: ExtensionShortHeader): Promise<SerializedExtension> {
  const record = toSerializedExtension(await store.getExtension(header));
  // Under another name it would replace an extension that the user didn't choose.
  if (record.name !== header.name)
    throw new Error(`The store sent the extension ${record.name} instead of ${header.name}.`);
  return record;
}

/** Asks nothing. A failed download leaves the project as it is. */
export async function installRequiredExtensions(
  { extensions, store }: Pick<InstallServices, 'extensions' | 'store'>,
  installation: Installation,
  updates: readonly ExtensionShortHeader[],
): Promise<void> {
  const { project, importedSerializedExtensions: imported } = installation;
  const missing = installation.requiredExtensionInstallation.missingExtensionShortHeaders;
  // One download per name, even when an extension is listed twice; an update then takes the place
  // of a missing header.
  const headers = new Map([...missing, ...updates].map((header) => [header.name, header]));
  // A file wins over the store's extension of the same name. This also keeps its name out of the
  // list passed on below, so content from a file doesn't get the store's origin.
  for (const { name } of imported) headers.delete(name);
  const downloads = Promise.all([...headers.values()].map((header) => download(store, header)));
  // The downloads start together, and the first failure or the signal ends the wait before the
  // project is touched. The imported records come first, which also sets the order in which they
  // are handed over for insertion.
  const records = [...imported, ...(await untilAborted(downloads, installation.signal))];
  // With nothing to install, the editors aren't disturbed and no edit is reported.
  if (records.length === 0) return;

  const names = records.map(({ name }) => name);
  // Called after the downloads, so editors keep their extensions while these run. Nothing is
  // awaited from here to onExtensionInstalled, so no other task can step in between letting go and
  // the report.
  installation.onWillInstallExtension(names);
  addSerializedExtensionsToProject(extensions, project, records, [...headers.keys()]);
  installation.onExtensionInstalled(names);

  // Asks the platform, not the project: an extension can be in the project and still be absent
  // from what the platform has loaded.
  const loadedNames = mapVector(project.getCurrentPlatform().getAllPlatformExtensions(), (each) =>
    each.getName(),
  );
  // Covers the extensions that were missing before, not the updates or the files. The project has
  // changed and the edit is reported by now, so this error doesn't mean that nothing was
  // installed.
  const notLoaded = missing.filter(({ name }) => !loadedNames.includes(name));
  if (notLoaded.length > 0)
    throw new Error(
      `These extensions could not be installed: ${notLoaded.map(({ name }) => name).join(', ')}`,
    );
}
