/*
 * Reads the named resources of a project into data URLs, hands them to the window of an external
 * editor and writes back what was saved there. The window opens only once the reads have ended and
 * no unreadable file stands in the way. A null output ends the call without a change. Any other
 * output goes to overwriteFiles, with a callback that creates or updates the resources, stores the
 * editor's own data and announces the changed files. That data is also returned, as the caller has
 * to store it for an animation.
 */
import type { ExternalEditorInput, ExternalEditorOutput } from '@app/channels';
import type { Project, vnObject } from '@core/library';
import { readWithEditedInstructions } from '@editor/project/edits/edit';
import { isURL } from '@editor/project/resourceUrls';
import { readBlobAsDataUrl } from '@foundation/files/blobs';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import { optionalRequire } from '@foundation/optionalRequire';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { truncateText } from '@foundation/text/truncateText';
import { getLocalResourceFullPath } from '../localResourceFiles';
import { overwriteFiles } from '../overwriteFiles';
import type { ExternalEditorEditResult, ExternalEditorOptions } from '../ResourceManagementProps';
import { editResources } from '../resourceEdits';
import { readExternalEditorMetadata } from '../resourceMetadata';
import { notifyResourceExternallyChanged } from '../resourcesWatcher';
import {
  createOrUpdateResources,
  saveExternalEditorMetadataInResources,
  setResourceNamesInExternalEditorMetadata,
} from './externalEditorResults';
import type { ExternalEditor } from './externalEditors';

type InputResource = ExternalEditorInput['resources'][number];

/**
 * The list holds one URL, so only the first result counts. A result without a blob becomes a
 * rejection, which readResource turns into an empty data URL.
 */
async function download(url: string): Promise<Blob> {
  const [result] = await downloadUrlsToBlobs({ urlContainers: [{ url }], onProgress() {} });
  if (!result?.blob) throw result?.error;
  return result.blob;
}

async function readLocalFile(project: Project, name: string): Promise<Blob> {
  const fs = optionalRequire('fs')?.promises;
  if (!fs) throw new Error('Only the desktop application can read local files.');
  const bytes = await fs.readBytes(getLocalResourceFullPath(project, name));
  return new Blob([bytes as Uint8Array<ArrayBuffer>], { type: 'text/plain' });
}

/** Undefined for a URL. */
function getLocalFile(project: Project, resourceName = ''): string | undefined {
  // An unknown name or a resource without a file gives undefined too, so a caller can't tell these
  // cases from a URL.
  const file = project.getResourcesManager().findResource(resourceName)?.getFile();
  return file && !isURL(file) ? file : undefined;
}

/** What can't be read has an empty data URL. */
async function readResource(project: Project, name: string, isImage: boolean): Promise<InputResource> {
  const file = project.getResourcesManager().getResource(name).getFile();
  if (!file) return { name, dataUrl: '' };
  try {
    const blob = await (isURL(file) ? download(file) : readLocalFile(project, name));
    // Decoding proves that the bytes are an image: createImageBitmap rejects when they are
    // damaged, and the resource then counts as unreadable. The bitmap itself isn't needed, and
    // closing it frees its memory at once.
    if (isImage) (await createImageBitmap(blob)).close();
    const dataUrl = await readBlobAsDataUrl(blob);
    return isURL(file) ? { name, dataUrl } : { name, dataUrl, localFilePath: file };
  } catch (error) {
    console.error(`Unable to read data from resource "${name}" - ignoring it.`, error);
    return { name, dataUrl: '' };
  }
}

/**
 * The images of frames that the external editor would leave out, so that the animation would lose them. It has the others
 * from the files, or in the layers that it stored.
 */
export function findMissingFrames(
  resources: readonly InputResource[],
  externalEditorData: unknown,
): string[] {
  // The stored data has no guaranteed shape, so anything but an array counts as no names. The
  // array is copied because the splice below would otherwise change the data that is later passed
  // to the window.
  const { resourceNames } = (externalEditorData ?? {}) as { resourceNames?: unknown };
  const storedNames: unknown[] = Array.isArray(resourceNames) ? [...resourceNames] : [];
  return resources.flatMap(({ name, dataUrl }) => {
    const place = storedNames.indexOf(name);
    // Each stored name covers one frame only. With ["a"] stored and two unreadable frames "a", the
    // first takes the entry and the second is reported as missing.
    if (place >= 0) storedNames.splice(place, 1);
    return place < 0 && !dataUrl ? name : [];
  });
}

/**
 * Copies of an object have its images, and those of a scene its sounds. Who changes one of them must not change the others
 * unknowingly.
 */
export function areSharedInProject(project: Project, resourceNames: readonly string[]): boolean {
  const namesOfOthers = new Set<string>();
  let areShared = false;
  // One call stands for one user. Its names are compared with those of earlier users before they
  // are added, so an object that uses "a.png" twice doesn't share it with itself, while a second
  // object with "a.png" sets areShared.
  const addUser = (names: readonly string[]) => {
    areShared ||= resourceNames.some((name) => names.includes(name) && namesOfOthers.has(name));
    for (const name of names) namesOfOthers.add(name);
  };
  const visitObject = (object: vnObject) => {
    const inUse = new vn.ResourcesInUseHelper(project.getResourcesManager());
    vn.ResourceExposer.exposeObjectResources(object, inUse);
    addUser(inUse.getAllResources().toNewVectorString().toJSArray());
    inUse.delete();
  };
  vn.ProjectBrowserHelper.exposeProjectObjects(project, { visitObject });
  // Returns each name as it came, so that this pass collects names without changing them. Each
  // call counts as a user of its own: a name that comes up twice outside objects is already
  // shared.
  const rename = (_kind: string, name: string) => {
    addUser([name]);
    return name;
  };
  // A new action already counts while its dialog is open.
  readWithEditedInstructions(() => vn.ResourceExposer.exposeResourcesOutsideObjects(project, { rename }));
  return areShared;
}

/** Opens resources in an external editor, and stores what is saved there. */
export async function launchExternalEditor(
  editor: ExternalEditor,
  options: ExternalEditorOptions,
  /** Resolves when its window has closed: with null when nothing was saved. */
  openWindow: (input: ExternalEditorInput) => Promise<ExternalEditorOutput | null>,
): Promise<ExternalEditorEditResult | null> {
  const { name: editorName, kind, defaultName, metadataKey } = editor;
  const { project, resourceNames, extraOptions } = options;
  const { singleFrame, fps, isLooping, existingMetadata = '' } = extraOptions;
  usageAnalytics.reportUsage('open-external-editor', { editorName });
  const storedData = readExternalEditorMetadata(metadataKey, existingMetadata);
  // The results keep the order of resourceNames, and a file that can't be read doesn't reject the
  // whole batch, as readResource catches that.
  const resources = await Promise.all(
    resourceNames.map((name) => readResource(project, name, kind === 'image')),
  );
  // With stored data the editor doesn't depend on the file, so only an edit without it is refused.
  // A resource that has no file at all may open empty, as there is nothing to replace.
  if (singleFrame && !storedData) {
    const unreadable = resources.find(
      ({ name, dataUrl }) => !dataUrl && project.getResourcesManager().getResource(name).getFile(),
    );
    // The editor would show an empty document, and save it in place of the file.
    if (unreadable) throw new Error(t('The file of "{name}" can\'t be read.', { name: unreadable.name }));
  }
  // One frame that is neither readable nor among the stored names stops the edit before a window
  // opens. An image that is missing in several frames is named once in the message.
  const missingFrames = singleFrame ? [] : findMissingFrames(resources, storedData);
  if (missingFrames.length > 0) {
    showWarningBox(
      t(
        "The animation can't be edited, because these images can't be read: {0}. Check your connection and their files, or remove them from the animation.",
        { 0: truncateText([...new Set(missingFrames)].join(', '), 300) },
      ),
      { delayToNextTick: true },
    );
    return null;
  }
  // The name falls back to the first resource and then to the default, and an empty one counts as
  // none at each step. Empty resource names are left out of the search for other users.
  const output = await openWindow({
    singleFrame,
    fps,
    isLooping,
    name: extraOptions.name || resourceNames[0] || defaultName,
    externalEditorData: storedData,
    resources,
    isShared: areSharedInProject(project, resourceNames.filter(Boolean)),
  });
  if (!output) return null;

  // A saved resource without a name overwrites nothing, and the empty array makes flatMap drop it.
  const overwrittenNames = output.resources.flatMap(({ name }) => name ?? []);
  return overwriteFiles(
    project,
    overwrittenNames,
    options.dialog,
    () => storeOutput(editor, options, output),
    ({ resources }) => resources.map(({ name }) => name),
  );
}

async function storeOutput(
  { kind, metadataKey }: ExternalEditor,
  { project, resourceNames, extraOptions, resourceManagementProps }: ExternalEditorOptions,
  output: ExternalEditorOutput,
): Promise<ExternalEditorEditResult> {
  const { baseNameForNewResources, externalEditorData } = output;
  // The path in the output only tells that the resource was a local file. The path itself is
  // looked up again, and is undefined if the resource is gone or has a URL by now.
  const modifiedResources = createOrUpdateResources({
    ...output,
    // The project may have been saved elsewhere since the editor was opened, where the former path can lead to another file.
    resources: output.resources.map((resource) => ({
      ...resource,
      localFilePath: resource.localFilePath && getLocalFile(project, resource.name),
    })),
    project,
    resourceKind: kind,
    openedNames: resourceNames,
  });
  // A failure is only logged, because the resources are already in the project and their metadata
  // must still be stored.
  try {
    await resourceManagementProps.onFetchNewlyAddedResources();
  } catch (error) {
    console.error('An error happened while fetching the newly added resources:', error);
  }

  // The names come from the resources, as new ones can lack a name in the output. They go into the
  // data before it is saved or returned, because findMissingFrames relies on them at the next
  // edit.
  const names = modifiedResources.map(({ resource }) => resource.getName());
  setResourceNamesInExternalEditorMetadata(names, externalEditorData);
  // The data of an animation is stored with the animation, by the caller.
  const metadata = extraOptions.singleFrame ? externalEditorData : null;
  editResources(project, () =>
    saveExternalEditorMetadataInResources({ modifiedResources, metadataKey, metadata }),
  );
  // Sent after the edit, so that whoever reloads a resource finds its new metadata in place.
  for (const { resource } of modifiedResources)
    notifyResourceExternallyChanged({ identifier: resource.getFile() });

  return {
    resources: modifiedResources.map(({ resource, originalIndex }) => ({
      name: resource.getName(),
      originalIndex,
    })),
    newName: baseNameForNewResources,
    newMetadata: { [metadataKey]: externalEditorData },
  };
}
