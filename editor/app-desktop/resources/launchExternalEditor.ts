/*
 * Sends resources to an external editor over a channel call and writes what comes back into the
 * project. The input is built first: readResource turns the resources into data URLs, and the
 * metadata stored under the editor's key is read. Only an output from the call leads to changes in
 * the project. Their order matters from there: resources are created or updated, their names go
 * into the metadata, the metadata is stored, and the watcher is notified last.
 */
import type { ExternalEditorInput } from '@app/channels';
import type { Project } from '@core/library';
import { isURL } from '@editor/project/resourceUrls';
import {
  createOrUpdateResources,
  saveExternalEditorMetadataInResources,
  setResourceNamesInExternalEditorMetadata,
} from '@editor/resources/externalEditors/externalEditorResults';
import { getLocalResourceFullPath } from '@editor/resources/localResourceFiles';
import type {
  ExternalEditorEditResult,
  ExternalEditorOptions,
} from '@editor/resources/ResourceManagementProps';
import { editResources } from '@editor/resources/resourceEdits';
import { readExternalEditorMetadata } from '@editor/resources/resourceMetadata';
import { notifyResourceExternallyChanged } from '@editor/resources/resourcesWatcher';
import { readBlobAsDataUrl } from '@foundation/files/blobs';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { optionalRequire } from '@foundation/optionalRequire';
import { usageAnalytics } from '@foundation/services/usageAnalytics';

export interface LocalExternalEditor {
  name: 'tessel' | 'chirp' | 'parley';
  kind: string;
  /** The name of a resource that is made with it. */
  defaultName: string;
  /** Where projects store its data, in the metadata of resources and animations. */
  metadataKey: string;
}

async function download(url: string): Promise<Blob> {
  const [result] = await downloadUrlsToBlobs({ urlContainers: [{ url }], onProgress() {} });
  // A download without a blob becomes a rejection, so the catch in readResource treats it like a
  // file that can't be read from disk.
  if (!result?.blob) throw result?.error;
  return result.blob;
}

/** What can't be read has an empty data URL. */
async function readResource(
  project: Project,
  name: string,
): Promise<ExternalEditorInput['resources'][number]> {
  const file = project.getResourcesManager().getResource(name).getFile();
  if (!file) return { name, dataUrl: '' };
  try {
    if (isURL(file)) return { name, dataUrl: await readBlobAsDataUrl(await download(file)) };
    const bytes = await optionalRequire('fs')!.promises.readBytes(getLocalResourceFullPath(project, name));
    // The type is the same for local files of every kind, so it tells the receiver nothing about
    // the content.
    const blob = new Blob([bytes as Uint8Array<ArrayBuffer>], { type: 'text/plain' });
    // Only resources read from disk get a localFilePath, and it is the path as the project stores
    // it, not the full path that was read.
    return { name, dataUrl: await readBlobAsDataUrl(blob), localFilePath: file };
  } catch (error) {
    // Rethrowing here would reject the Promise.all in launchExternalEditor, and one unreadable
    // resource would keep the editor from opening with the others.
    console.error(`Unable to read data from resource "${name}" - ignoring it.`, error);
    return { name, dataUrl: '' };
  }
}

/** Opens resources in a modal window, and stores what is saved there. Closing that window is the way to cancel. */
export async function launchExternalEditor(
  { name: editorName, kind, defaultName, metadataKey }: LocalExternalEditor,
  { project, resourceNames, extraOptions, resourceManagementProps }: ExternalEditorOptions,
): Promise<ExternalEditorEditResult | null> {
  const { singleFrame, fps, isLooping, existingMetadata = '' } = extraOptions;
  usageAnalytics.reportUsage('open-external-editor', { editorName });
  const output = await optionalRequire('channels')!.invoke(`${editorName}-load`, {
    singleFrame,
    fps,
    isLooping,
    name: extraOptions.name || resourceNames[0] || defaultName,
    externalEditorData: readExternalEditorMetadata(metadataKey, existingMetadata),
    resources: await Promise.all(resourceNames.map((name) => readResource(project, name))),
  });
  if (!output) return null;

  const { baseNameForNewResources, externalEditorData } = output;
  const modifiedResources = createOrUpdateResources({ ...output, project, resourceKind: kind });
  try {
    await resourceManagementProps.onFetchNewlyAddedResources();
  } catch (error) {
    // The resources already exist in the project at this point, so a failed fetch is only logged.
    // Stopping here would leave them without their metadata and the caller without their names.
    console.error('An error happened while fetching the newly added resources:', error);
  }

  const names = modifiedResources.map(({ resource }) => resource.getName());
  // The return value isn't used: the names are written into externalEditorData itself. This has to
  // come before that object is stored below and returned to the caller.
  setResourceNamesInExternalEditorMetadata(names, externalEditorData);
  // The data of an animation is stored with the animation, by the caller.
  const metadata = singleFrame ? externalEditorData : null;
  editResources(project, () =>
    saveExternalEditorMetadataInResources({ modifiedResources, metadataKey, metadata }),
  );
  for (const { resource } of modifiedResources)
    notifyResourceExternallyChanged({ identifier: resource.getFile() });

  // The metadata is returned for single frames too, although it was already stored with their
  // resources.
  return {
    resources: modifiedResources.map(({ resource, originalIndex }) => ({
      name: resource.getName(),
      originalIndex,
    })),
    newName: baseNameForNewResources,
    newMetadata: { [metadataKey]: externalEditorData },
  };
}
