/** The steps of an import that leave the project as it is. */
import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import { type ObjectAsset, readObjectAssets } from '@editor/stores/install/objectAssets';
import { TooLargeError } from '@foundation/files/readResponse';
import { listZipEntries, openZipBlobReader, type ZipBlobReader } from '@foundation/files/zipArchives';
import gt from 'semver/functions/gt';
import valid from 'semver/functions/valid';
import {
  getExtensionArchivePath,
  getResourceArchivePath,
  listObjectFiles,
  type ObjectFile,
} from './packFormat';

/**
 * A snapshot of how far an import has got. The two reading steps below build theirs with
 * `getReadProgress`, and `useImportSteps` turns the latest one into a dialog.
 */
export interface AssetImportProgress {
  step:
    | 'opening-pack'
    | 'reading-pack-objects'
    | 'reading-selected-objects'
    | 'importing-resources'
    | 'installing-extensions'
    | 'adding-objects';
  loadedCount: number;
  totalCount: number;
  /** From 0 to 100. */
  progress: number;
  /**
   * While this is false, the dialog is given no cancel callback.
   */
  isCancelable: boolean;
}

/** Throws to cancel, which it may only do for progress that `isCancelable`. */
export type ReportProgress = (progress: AssetImportProgress) => void;

export interface AssetPack {
  blob: Blob;
  entries: ReadonlySet<string>;
  objectFiles: ObjectFile[];
  /** The entries that its objects need and it lacks, and the object files that can't be read. */
  missingFiles: string[];
}

/**
 * Lends a reader to `read` and closes it once the promise settles, also when `read` throws, as it
 * does on a cancel. Work that needs the reader has to be awaited inside the callback, because the
 * reader is closed before the result reaches the caller.
 */
export async function withReader<Result>(
  blob: Blob,
  read: (reader: ZipBlobReader) => Promise<Result>,
): Promise<Result> {
  const reader = await openZipBlobReader(blob);
  try {
    return await read(reader);
  } finally {
    await reader.close();
  }
}

export const readJsonEntry = async (reader: ZipBlobReader, name: string): Promise<unknown> =>
  JSON.parse(await reader.getFileText(name));

/**
 * Counts the object about to be read as loaded: index 1 of 4 gives a `loadedCount` of 2 and a
 * progress of 100 * 2 / 4 = 50, so the last object shows 100 while it is still being read. The
 * division never meets a zero, as the callers loop over the very list that they count.
 */
const getReadProgress = (
  step: AssetImportProgress['step'],
  index: number,
  totalCount: number,
): AssetImportProgress => ({
  step,
  loadedCount: index + 1,
  totalCount,
  progress: (100 * (index + 1)) / totalCount,
  isCancelable: true,
});

export async function openAssetPack(
  project: Project,
  blob: Blob,
  report: ReportProgress,
): Promise<AssetPack> {
  const names = await listZipEntries({ archiveBlob: blob });
  const entries = new Set(names);
  const objectFiles = listObjectFiles(names);
  const missing = new Set<string>();
  // Lists only what has to be in the zip: a resource given by a URL is left out, and so is an
  // extension that the project already has. The same pack can therefore miss files for one project
  // and none for another.
  const getNeededEntries = ({ resources, requiredExtensions }: ObjectAsset) => [
    ...resources.filter(({ file }) => !isURL(file)).map(({ file }) => getResourceArchivePath(file)),
    ...requiredExtensions
      .filter(({ extensionName }) => !project.hasEventsFunctionsExtensionNamed(extensionName))
      .map(({ extensionName }) => getExtensionArchivePath(extensionName)),
  ];
  await withReader(blob, async (reader) => {
    for (const [index, { filePath }] of objectFiles.entries()) {
      // This stays outside the `try`. The error that it throws on a cancel would otherwise be
      // logged, the file would be listed as missing and the loop would go on.
      report(getReadProgress('reading-pack-objects', index, objectFiles.length));
      try {
        // The whole list is built before the first `add`, so a file that fails to parse adds its
        // own path and none of its needs.
        for (const name of readObjectAssets(await readJsonEntry(reader, filePath)).flatMap(getNeededEntries))
          if (!entries.has(name)) missing.add(name);
      } catch (error) {
        // Exceeding the size limit ends the opening, whereas another error costs just this one
        // file.
        if (error instanceof TooLargeError) throw error;
        console.error(`Unable to read the asset "${filePath}":`, error);
        missing.add(filePath);
      }
    }
  });
  return { blob, entries, objectFiles, missingFiles: [...missing] };
}

export type VariantRecord = ObjectAsset['variants'][number];

export interface ExtensionConflict {
  name: string;
  label: string;
  /** The pack has a later version. */
  isUpdate: boolean;
}

export interface AssetImportAnalysis {
  objectAssets: { objectAsset: ObjectAsset; folderPathElements: string[] }[];
  /**
   * Named variants that the project lacks for their object type.
   */
  newVariants: VariantRecord[];
  /** The project has variants of these names, which the user made. */
  conflictedVariants: VariantRecord[];
  newExtensionNames: string[];
  conflictedExtensions: ExtensionConflict[];
}

/** Null when the project's extension stays without a question: the pack's is older, or can't be compared. */
function findExtensionConflict(project: Project, name: string, version: string): ExtensionConflict | null {
  // The extension has to be installed, which the caller checks first.
  const extension = project.getEventsFunctionsExtension(name);
  const installed = extension.getVersion();
  const label = extension.getFullName() || name;
  // Versions are compared as semver, not as text: with 1.2.0 installed, a pack's 1.10.0 is later
  // and gives an update, while 1.1.0 falls through to null. `valid` keeps a malformed version away
  // from `gt`, which would throw on it.
  if (valid(version) && valid(installed) && gt(version, installed))
    return { name, label: `${label} (${installed} → ${version})`, isUpdate: true };
  return version === installed ? { name, label, isUpdate: false } : null;
}

export async function analyzeSelectedAssets(
  project: Project,
  pack: AssetPack,
  selected: readonly ObjectFile[],
  report: ReportProgress,
): Promise<AssetImportAnalysis> {
  const objectAssets: AssetImportAnalysis['objectAssets'] = [];
  await withReader(pack.blob, async (reader) => {
    // There is no `catch` here, unlike in `openAssetPack`: one selected file that can't be read
    // rejects the whole analysis, so the caller never gets part of a selection.
    for (const [index, { filePath, folderPathElements }] of selected.entries()) {
      report(getReadProgress('reading-selected-objects', index, selected.length));
      for (const objectAsset of readObjectAssets(await readJsonEntry(reader, filePath)))
        objectAssets.push({ objectAsset, folderPathElements });
    }
  });

  // Several objects can carry the same variant, which is kept once, as the record read last. The
  // object type is in the key because two types may each have a variant called "Blue".
  const variantsByKey = new Map<string, VariantRecord>();
  // One version for each extension name; if the assets disagree, the last one read wins.
  const versions = new Map<string, string>();
  for (const { objectAsset } of objectAssets) {
    for (const record of objectAsset.variants)
      if (record.variant.name) variantsByKey.set(`${record.objectType} ${record.variant.name}`, record);
    for (const { extensionName, extensionVersion } of objectAsset.requiredExtensions)
      versions.set(extensionName, extensionVersion);
  }
  const variants = [...variantsByKey.values()];
  // Gives undefined also when the project lacks the object type itself, which makes the variant a
  // new one.
  const findExisting = ({ objectType, variant }: VariantRecord) =>
    project.findEventsBasedObject(objectType)?.variants.variants.find(({ name }) => name === variant.name);
  const isInstalled = (name: string) => project.hasEventsFunctionsExtensionNamed(name);
  return {
    objectAssets,
    newVariants: variants.filter((record) => !findExisting(record)),
    conflictedVariants: variants.filter((record) => findExisting(record)?.getAssetStoreAssetId() === ''),
    newExtensionNames: [...versions.keys()].filter((name) => !isInstalled(name)),
    conflictedExtensions: [...versions].flatMap(
      ([name, version]) => (isInstalled(name) && findExtensionConflict(project, name, version)) || [],
    ),
  };
}
