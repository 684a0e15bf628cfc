import { isURL } from '@editor/project/resourceUrls';
import { keepInPage, type ResourceUpload, uploadResources } from '@editor/resources/cloud/cloudTransfers';
import { getAllResources } from '@editor/resources/getAllResources';
import { getLocalResourceFullPath } from '@editor/resources/localResourceFiles';
import { embedCompanionFiles, findModelCompanionFiles } from '@editor/resources/modelCompanionFiles';
import { findUnconfirmedOutsideFiles } from '@editor/resources/outsideFiles';
import {
  type MoveAllProjectResourcesOptions,
  type ResourceTransferResult,
  reportFailure,
} from '@editor/storage/ResourceTransfers';
import { optionalRequire } from '@foundation/optionalRequire';

/** What is in memory at a time. */
const mostFiles = 70;
const mostBytes = 150_000_000;

/** Compared as they are written: a file with another extension is stored as plain bytes. */
const localFileMimeTypes: Record<string, string> = {
  aac: 'audio/aac',
  m4a: 'audio/x-m4a',
  wav: 'audio/wav',
  mp3: 'audio/mp3',
  ogg: 'audio/ogg',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  ttf: 'font/ttf',
  otf: 'font/otf',
  mp4: 'video/mp4',
  webm: 'video/webm',
  json: 'application/json',
  xml: 'application/xml',
  gz: 'application/gzip',
  js: 'application/javascript',
};

async function readLocalFile(filePath: string): Promise<Blob> {
  const type = localFileMimeTypes[optionalRequire('path')!.extname(filePath).slice(1)];
  const bytes = await optionalRequire('fs')!.promises.readBytes(filePath);
  return new Blob([bytes as Uint8Array<ArrayBuffer>], { type: type ?? 'application/octet-stream' });
}

/** Each file gets a name of its own in the cloud, so that a model would find nothing beside it. */
async function readLocalFileAsFile(filePath: string): Promise<File> {
  const { basename, dirname, join } = optionalRequire('path')!;
  const file = await readLocalFile(filePath);
  const companions = await findModelCompanionFiles(filePath);
  const content =
    companions.length === 0
      ? file
      : await embedCompanionFiles(file, async (name) =>
          companions.includes(name) ? readLocalFile(join(dirname(filePath), name)) : null,
        );
  return new File([content], basename(filePath), { type: file.type });
}

/**
 * Files outside of the project's folder that the user hasn't confirmed stay on this computer, as in an export. So do
 * those that can't be uploaded: `fetchCloudProjectResources` tries again afterwards, and reports them.
 */
export async function uploadLocalProjectResourcesToCloud({
  project,
  authenticatedUser,
  newFileMetadata: { fileIdentifier: projectId },
  onProgress,
}: Pick<
  MoveAllProjectResourcesOptions,
  'project' | 'authenticatedUser' | 'newFileMetadata' | 'onProgress'
>): Promise<ResourceTransferResult> {
  const leftOut = new Set(
    (await findUnconfirmedOutsideFiles(project)).map(({ resourceName }) => resourceName),
  );
  const resources = getAllResources(project.getResourcesManager()).filter(
    (resource) => resource.getFile() && !isURL(resource.getFile()) && !leftOut.has(resource.getName()),
  );
  const erroredResources: ResourceTransferResult['erroredResources'] = [];
  let done = 0;
  let chunk: ResourceUpload[] = [];
  let size = 0;
  const uploadChunk = async () => {
    const report = (count: number) => onProgress(done + count, resources.length);
    await uploadResources(authenticatedUser, projectId, chunk, report).catch((error) =>
      console.error('Unable to upload files of the project:', error),
    );
    // Those that were uploaded have a URL by now.
    chunk.forEach(keepInPage);
    done += chunk.length;
    chunk = [];
    size = 0;
  };

  for (const resource of resources) {
    if (!resource.isAlive) continue;
    const formerFile = resource.getFile();
    const path = getLocalResourceFullPath(project, resource.getName());
    const file = await readLocalFileAsFile(path).catch(() => null);
    if (!file) {
      erroredResources.push(...reportFailure(resource, new Error(`Unable to open the file (${path}).`)));
      done++;
      continue;
    }
    if (chunk.length > 0 && (chunk.length === mostFiles || size + file.size > mostBytes)) await uploadChunk();
    chunk.push({ resource, formerFile, file });
    size += file.size;
  }
  await uploadChunk();
  return { erroredResources };
}
