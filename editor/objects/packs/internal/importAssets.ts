/*
 * Brings the selected assets of an opened pack into a project. `importSelectedAssets` first reads
 * the resources and extensions from the archive into memory, then changes the project in a fixed
 * order: extensions, resources, variants and finally objects. Each stage relies on the one before,
 * as variants and objects may use types that the extensions define. Files travel as object URLs,
 * which `addResources` revokes once the resources have been stored elsewhere.
 */
import type { Project, Resource } from '@core/library';
import type { EventsFunctionsExtensionsState } from '@editor/extensions/EventsFunctionsExtensionsContext';
import type { SerializedExtension } from '@editor/extensions/install/ExtensionStoreContext';
import {
  addSerializedExtensionsToProject,
  type InstallCallbacks,
} from '@editor/extensions/install/installExtensions';
import { edit } from '@editor/project/edits/edit';
import { getInsertionFolderAndPosition, getOrCreateFolderByPath } from '@editor/project/folders';
import { type AddedObjects, editNewObjects, insertObject } from '@editor/project/objects/insertObjects';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import { followDefaultVariant } from '@editor/project/objects/variants';
import { isBlobURL, isURL } from '@editor/project/resourceUrls';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import {
  unserializeFromJSObject,
  unserializeResourceFromJSObject,
} from '@editor/project/serialization/serialization';
import { embedCompanionFiles, writeModelCompanionFiles } from '@editor/resources/modelCompanionFiles';
import { editResources } from '@editor/resources/resourceEdits';
import { createNewResource } from '@editor/resources/resourceKinds';
import {
  parseLocalFilePathFromResourceMetadata,
  updateResourceJsonMetadata,
} from '@editor/resources/resourceMetadata';
import type { ResourceRecord } from '@editor/stores/install/objectAssets';
import type { ZipBlobReader } from '@foundation/files/zipArchives';
import { optionalRequire } from '@foundation/optionalRequire';
import { SafeExtractor } from '@foundation/SafeExtractor';
import { getExtensionArchivePath, getPathBeside, getResourceArchivePath } from './packFormat';
import {
  type AssetImportAnalysis,
  type AssetImportProgress,
  type AssetPack,
  type ReportProgress,
  readJsonEntry,
  type VariantRecord,
  withReader,
} from './readPack';

export interface AssetImport extends InstallCallbacks {
  place: ObjectsPlace;
  accessor: ProjectScopedContainersAccessor;
  pack: AssetPack;
  analysis: AssetImportAnalysis;
  /** The extensions in conflict that the user chose to replace. */
  replacedExtensionNames: string[];
  replacedVariants: VariantRecord[];
  extensions: Pick<EventsFunctionsExtensionsState, 'reloadProjectEventsFunctionsExtensions'>;
  onFetchNewlyAddedResources(): Promise<void>;
}

interface PackResource {
  record: ResourceRecord;
  /** Null when the pack lacks the file. */
  blob: Blob | null;
}

/**
 * True for a path that starts with a slash, a backslash or a scheme or drive such as "C:", and for
 * one with ".." as a whole segment. "a..b.png" passes, while "art/../b.png" is caught even though
 * it would end up inside again.
 */
const leavesProject = (file: string): boolean => /^([/\\]|[a-z]+:)|(^|[/\\])\.\.([/\\]|$)/i.test(file);

/** It belongs to the caller. Null for an unknown kind. */
function makeResource({ record, blob }: PackResource): Resource | null {
  const resource = createNewResource(record.kind);
  if (!resource) {
    console.error(`Resource of kind "${record.kind}" is not supported.`);
    return null;
  }
  // Throws on a damaged record, which is why resources are made before anything in the project
  // changes.
  unserializeResourceFromJSObject(resource, record);
  if (!blob) {
    // Exports would publish whatever file of this computer the pack names.
    if (!isURL(record.file) && leavesProject(record.file)) resource.setFile('');
    return resource;
  }
  resource.setFile(URL.createObjectURL(blob));
  const wanted = parseLocalFilePathFromResourceMetadata(resource);
  // The file is stored under the resource's name. A pack may not choose a file of the project to overwrite instead. Of a
  // "blob:" URL, only the metadata tells the type.
  const fileExtension = /\.\w+(?=$|\?)/.exec(record.file)?.[0] ?? wanted.extension ?? '';
  // Notes the file extension only if the name lacks it: "hull" from "art/hull.png" gets ".png",
  // while "Hull.PNG" needs nothing, as case is ignored. With no extension known, the empty string
  // matches every name and nothing is noted.
  const extension = record.name.toLowerCase().endsWith(fileExtension.toLowerCase())
    ? undefined
    : fileExtension;
  // Also runs when there is only something to clear, so that neither a path nor an extension from
  // the pack's metadata survives unchecked.
  if (extension || wanted.extension || wanted.localFilePath)
    updateResourceJsonMetadata(resource, { localFilePath: undefined, extension });
  return resource;
}

/** Reads what lies beside a model of the pack. */
const readBeside =
  ({ entries }: AssetPack, reader: ZipBlobReader, model: ResourceRecord) =>
  async (file: string): Promise<Blob | null> => {
    // A model at "art/ship.glb" that names "hull.png" leads to the entry "resources/art/hull.png".
    const entry = getResourceArchivePath(getPathBeside(model.file, file));
    return entries.has(entry) ? reader.getFileBlob(entry, '') : null;
  };

async function addResources(
  options: AssetImport,
  reader: ZipBlobReader,
  files: PackResource[],
  made: Resource[],
): Promise<void> {
  const { project } = options.place;
  const resources = project.getResourcesManager();
  if (made.length === 0) return;
  // Taken before the loop below, which deletes the resources; afterwards their names and URLs
  // can't be read from them.
  const urls = new Map(made.map((resource) => [resource.getName(), resource.getFile()]));
  editResources(project, () => {
    for (const resource of made) {
      resources.addResource(resource);
      // The resource made here still belongs to this code after it was added, so it has to be
      // freed by hand.
      resource.delete();
    }
  });
  // At once: a later failure must not leave URLs in the project that die with the page.
  await options.onFetchNewlyAddedResources();
  for (const { record } of files) {
    const url = urls.get(record.name) ?? '';
    const file = resources.getResource(record.name).getFile();
    // Skips resources that came without a file, and those that still point to their object URL:
    // revoking that one would break a resource in use.
    if (!isBlobURL(url) || file === url) continue;
    URL.revokeObjectURL(url);
    // Done only now because the companions are written next to the place where the model was
    // stored, and that is known only after the fetch.
    await writeModelCompanionFiles(project, file, readBeside(options.pack, reader, record));
  }
}

/**
 * Runs while the archive is being read, so an error thrown here leaves the project untouched.
 */
async function readExtension(reader: ZipBlobReader, name: string): Promise<SerializedExtension> {
  const record = await readJsonEntry(reader, getExtensionArchivePath(name));
  // Under another name it would replace an extension that the user wasn't asked about.
  if (SafeExtractor.extractStringProperty(record, 'name') !== name)
    throw new Error(`The file of the extension ${name} holds another one.`);
  return record as SerializedExtension;
}

/** Those that the project has are only replaced where the user chose so. */
function leaveOutPresentVariants(project: Project, extension: SerializedExtension): void {
  for (const object of SafeExtractor.extractArrayProperty(extension, 'eventsBasedObjects') ?? []) {
    const name = SafeExtractor.extractStringProperty(object, 'name') ?? '';
    const type = vn.PlatformExtension.getObjectFullType(extension.name, name);
    const present = project.findEventsBasedObject(type)?.getVariants();
    const variants = SafeExtractor.extractArrayProperty(object, 'variants');
    // A custom object that the project lacks keeps all the variants of its record, since nothing
    // can be overwritten.
    if (!present || !variants) continue;
    const isNew = (variant: unknown) =>
      !present.hasVariantNamed(SafeExtractor.extractStringProperty(variant, 'name') ?? '');
    // Changes the record in place, before it is installed. If the project has Red and Blue and the
    // record lists Red, Blue and Green, only Green is left.
    Object.assign(object as object, { variants: variants.filter(isNew) });
  }
}

function addOrReplaceVariants(project: Project, records: VariantRecord[]): void {
  const extensionNames = new Set<string>();
  for (const { objectType, variant: record } of records) {
    const customObject = project.findEventsBasedObject(objectType);
    // The project may lack the custom object, for instance when the pack has no file for its
    // extension. Its variants are then passed over.
    if (!customObject) continue;
    const variants = customObject.getVariants();
    // An existing variant is overwritten where it is, and a new one goes to the end.
    const variant = variants.hasVariantNamed(record.name)
      ? variants.getVariant(record.name)
      : variants.insertNewVariant(record.name, variants.getVariantsCount());
    unserializeFromJSObject(variant, record, 'unserializeFrom', project);
    // It may have been made for another version of the extension, with other children.
    followDefaultVariant(project, customObject);
    // A set, so that several variants of one extension lead to a single mention in the edit below.
    extensionNames.add(vn.PlatformExtension.getExtensionFromFullObjectType(objectType));
  }
  if (extensionNames.size === 0) return;
  edit({ kind: 'extensions', place: { project }, extensionNames: [...extensionNames] }, undefined, {
    refactors: true,
  });
}

/**
 * Objects without a type are logged and left out, and so are those for which `insertObject` gives
 * nothing; the others are still added.
 */
function addObjects({ place, accessor, analysis }: AssetImport): AddedObjects {
  return editNewObjects(place, () =>
    analysis.objectAssets.flatMap(({ objectAsset: { object }, folderPathElements }) => {
      if (!object.type) {
        console.error('An object has no type specified');
        return [];
      }
      // Works on the container's own folders, so objects with the same path end up together.
      const folder = getOrCreateFolderByPath(place.objectsContainer.getRootFolder(), folderPathElements);
      const newObject = { name: object.name, type: object.type, object };
      return insertObject(place, accessor, newObject, getInsertionFolderAndPosition(folder)) ?? [];
    }),
  );
}

/** Reads all files before it changes the project: until then, a failure or a cancellation leaves no trace. */
export function importSelectedAssets(options: AssetImport, report: ReportProgress): Promise<AddedObjects> {
  const { pack, analysis } = options;
  const { project } = options.place;
  // Resources are matched by name: one that the project already has is kept and the pack's is
  // ignored. If several assets list the same name, it is read once, from the last record.
  const records = new Map(
    analysis.objectAssets
      .flatMap(({ objectAsset }) => objectAsset.resources)
      .filter(({ name }) => name && !project.getResourcesManager().hasResource(name))
      .map((record) => [record.name, record]),
  );
  // An extension that the assets ask for but the archive doesn't hold is dropped here, so that
  // reading can't fail on it.
  const extensionNames = [...analysis.newExtensionNames, ...options.replacedExtensionNames].filter((name) =>
    pack.entries.has(getExtensionArchivePath(name)),
  );
  let done = 0;
  // Counts each resource, each extension and one final step. With 3 resources and 1 extension
  // there are 5 steps, so the calls report 20, 40, 60, 80 and 100. A `report` that throws ends the
  // import, which is harmless to the project until the last step; that one is marked as not
  // cancelable.
  const advance = (step: AssetImportProgress['step'], loadedCount: number, totalCount: number) => {
    const progress = (100 * ++done) / (records.size + extensionNames.length + 1);
    report({ step, loadedCount, totalCount, progress, isCancelable: step !== 'adding-objects' });
  };

  return withReader(pack.blob, async (reader) => {
    const files: PackResource[] = [];
    for (const record of records.values()) {
      advance('importing-resources', files.length + 1, records.size);
      const entry = getResourceArchivePath(record.file);
      const blob = pack.entries.has(entry) ? await reader.getFileBlob(entry, '') : null;
      // Without a folder on this computer, nothing can lie beside the model.
      const isAlone = record.kind === 'model3D' && !(optionalRequire('fs') && project.getProjectFile());
      // The blob stays null if the pack lacks the file; the resource is still made, just without
      // content. For a model that stands alone, the files it names are put into the model itself.
      files.push({
        record,
        blob: blob && isAlone ? await embedCompanionFiles(blob, readBeside(pack, reader, record)) : blob,
      });
    }
    const extensions: SerializedExtension[] = [];
    for (const name of extensionNames) {
      advance('installing-extensions', extensions.length + 1, extensionNames.length);
      extensions.push(await readExtension(reader, name));
    }

    // From here on the import can no longer be canceled.
    advance('adding-objects', 0, analysis.objectAssets.length);
    // First those that change nothing when a record is damaged.
    const resources = files.flatMap((file) => makeResource(file) ?? []);
    // Has to come before the installation, because it compares the records with the variants that
    // the project has now.
    for (const extension of extensions) leaveOutPresentVariants(project, extension);
    if (extensions.length > 0) {
      options.onWillInstallExtension(extensionNames);
      addSerializedExtensionsToProject(options.extensions, project, extensions);
      options.onExtensionInstalled(extensionNames);
    }
    await addResources(options, reader, files, resources);
    // Needs the extensions in place: a variant whose custom object can't be found is skipped. The
    // chosen replacements are written here, after the installation left them alone.
    addOrReplaceVariants(project, [...analysis.newVariants, ...options.replacedVariants]);
    return addObjects(options);
  });
}
