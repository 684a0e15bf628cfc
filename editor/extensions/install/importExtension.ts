/*
 * Takes extension files from the user or the command line, turns them into checked records and has
 * them installed in the project. Files are read in parallel, then reduced to one record per name,
 * and these are compared with the built-in extensions, the project and the store's registry. The
 * project stays unchanged until all these checks have passed. With skipUserPrompts, a refusal is
 * an exception; otherwise it is a dialog and an empty result.
 */
import type { Project } from '@core/library';
import { runInPool } from '@foundation/async/runInPool';
import { msg, t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { getFailureText } from '@foundation/services/WebApiError';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { ChosenFile, EventsFunctionsExtensionOpener } from '../extensionFiles';
import type { SerializedExtension } from './ExtensionStoreContext';
import {
  getSupportedUpdates,
  type InstallCallbacks,
  type InstallServices,
  installExtension,
  installRequiredExtensions,
  isBuiltInExtensionName,
  toSerializedExtension,
} from './installExtensions';
import {
  checkRequiredExtensionsForUpdate,
  getRequiredExtensionLabel,
  getRequiredExtensions,
} from './requiredExtensions';

export interface ImportOptions extends InstallCallbacks {
  project: Project;
  /** Without any, the user chooses. */
  filePaths?: readonly string[];
  /** For the command line: asks nothing, and throws every failure. */
  skipUserPrompts?: boolean;
}

const maxParallelReads = 6;

/** Imports extension files. Returns the names of the extensions, or none when nothing was imported. */
export async function importExtension(services: InstallServices, options: ImportOptions): Promise<string[]> {
  const opener = services.extensions.getEventsFunctionsExtensionOpener();
  if (!opener) return [];
  // Throws on the command line but returns in the editor, so code after a call must cope with
  // going on without the file.
  const fail = (error: unknown, file?: ChosenFile) => {
    if (options.skipUserPrompts) throw error;
    showLoadingError(error, file);
  };
  try {
    // An empty array counts as no paths and opens the chooser too.
    const files = options.filePaths?.length
      ? options.filePaths
      : await opener.chooseEventsFunctionExtensionFile();
    const records = await readExtensionFiles(opener, files, fail);
    // The project may have been closed while the file chooser was open.
    if (records.length === 0 || !options.project.isAlive) return [];
    return (await importRecords(services, options, records)) ? records.map(({ name }) => name) : [];
  } catch (error) {
    // An unreadable file on the command line passes here a second time, since the pool's rejection
    // lands in this catch; the same error is then thrown on.
    fail(error);
    return [];
  }
}

function showLoadingError(rawError: unknown, file?: ChosenFile): void {
  const message = t(
    'An error happened while loading this extension. Please check that it is a proper extension file and compatible with this version of Varnoth',
  );
  // In a browser the file object has a name, on the desktop the path itself is shown. A failure
  // that belongs to no single file gives an empty string.
  const fileName = (typeof file === 'object' ? file.name : file) ?? '';
  // Every text includes the empty string, so a failure without a file counts as named and gets no
  // blank lines at its end.
  const isNamed = getFailureText(rawError).includes(fileName);
  showErrorBox({
    message: isNamed ? message : `${message}\n\n${fileName}`,
    rawError,
    errorId: 'extension-loading-error',
  });
}

/** When several files hold the same extension, the last one counts. */
async function readExtensionFiles(
  opener: EventsFunctionsExtensionOpener,
  files: readonly ChosenFile[],
  onUnreadable: (error: unknown, file: ChosenFile) => void,
): Promise<SerializedExtension[]> {
  // Written by index, not pushed: reads finish in any order, but the order of the files decides
  // which duplicate counts.
  const records: SerializedExtension[] = [];
  await runInPool([...files.entries()], maxParallelReads, async ([index, file]) => {
    try {
      records[index] = toSerializedExtension(await opener.readEventsFunctionExtensionFile(file));
    } catch (error) {
      onUnreadable(error, file);
    }
  });
  // Object.values skips the holes that unreadable files left. The map keeps the place of the first
  // duplicate and the content of the last: A in version 1, B, A in version 2 gives A in version 2,
  // then B.
  return [...new Map(Object.values(records).map((record) => [record.name, record])).values()];
}

/**
 * Returns false when the import is refused or declined, after the user has been told or asked. A
 * refusal concerns the whole batch: one bad name or dependency keeps the other files out as well.
 */
async function importRecords(
  services: InstallServices,
  options: ImportOptions,
  records: readonly SerializedExtension[],
): Promise<boolean> {
  const { dialogs, store } = services;
  const { project, skipUserPrompts } = options;
  const names = records.map(({ name }) => name);

  // Comes before the question about replacing, so that nobody confirms a replacement that is then
  // refused.
  if (names.some((name) => isBuiltInExtensionName(name, project))) {
    if (skipUserPrompts)
      throw new Error(
        'The extension cannot be imported because it has the same name as a built-in extension.',
      );
    await dialogs.showAlert({
      title: msg('Invalid name'),
      message: msg("The extension can't be imported because it has the same name as a built-in extension."),
    });
    return false;
  }

  // Names of the batch count as provided, so files may require each other. Unknown dependencies
  // are collected here instead of thrown, which lets the code below name all of them in one
  // message.
  const requiredExtensionInstallation = checkRequiredExtensionsForUpdate({
    requiredExtensions: getRequiredExtensions(records),
    project,
    // Files can be imported without a connection, unless they need extensions of the store.
    extensionShortHeadersByName: await store.getRegistry().catch(() => ({})),
    shouldAllowUnknownExtension: true,
    providedNames: names,
  });
  const unknown = requiredExtensionInstallation.unknownExtensionDependencies
    .map(getRequiredExtensionLabel)
    .join(', ');
  if (unknown) {
    if (skipUserPrompts)
      throw new Error(`The extension cannot be imported because it has unknown dependencies: ${unknown}`);
    await dialogs.showAlert({
      title: msg('Missing dependencies'),
      message: msg('The extension cannot be imported because it has unknown dependencies: {0}', {
        0: escapeMarkdown(unknown),
      }),
    });
    return false;
  }

  const installation = { ...options, requiredExtensionInstallation, importedSerializedExtensions: records };
  // The command line goes around installExtension, which would ask about updates and show an alert
  // for an old editor. Both cases are settled here: supported updates are taken without a
  // question, and an old editor is an error.
  if (skipUserPrompts) {
    if (requiredExtensionInstallation.isVarnothUpdateNeeded)
      throw new Error('Could not install the extension: please upgrade the editor to the latest version.');
    await installRequiredExtensions(
      services,
      installation,
      getSupportedUpdates(requiredExtensionInstallation),
    );
    return true;
  }
  // Asked once for the batch, even when several of its extensions exist already.
  if (names.some((name) => project.hasEventsFunctionsExtensionNamed(name))) {
    const shouldReplace = await dialogs.showConfirmation({
      title: msg('Replace existing extension'),
      message: msg(
        'An extension with this name already exists in the project. Importing this extension will replace it.',
      ),
      confirmButtonLabel: msg('Replace'),
    });
    if (!shouldReplace) return false;
  }
  return installExtension(services, { ...installation, updateMode: 'all', reason: 'extension' });
}
