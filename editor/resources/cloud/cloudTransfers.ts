/** Brings the resource files of a project into the cloud. */
import type { Resource } from '@core/library';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { pageFilesTooLargeForCloud } from '@editor/project/pageFiles';
import { replaceResourceFile } from '@editor/project/replaceResourceFile';
import { isBlobURL, isURL } from '@editor/project/resourceUrls';
import {
  authorizeCloudProjectResources,
  cloudProjectResourceMaxSize,
  uploadProjectResourceFiles,
} from '@editor/storage/cloud/cloudFiles';
import { getSession } from '@editor/storage/cloud/openCloudProject';
import {
  type FetchAllProjectResourcesOptions,
  type MoveAllProjectResourcesOptions,
  type ResourceTransferResult,
  reportFailure,
} from '@editor/storage/ResourceTransfers';
import { isLoopbackUrl } from '@foundation/browser/isLoopbackUrl';
import { downloadUrlsToBlobs } from '@foundation/files/downloadUrlsToBlobs';
import { sanitizeFileName } from '@foundation/files/fileNames';
import {
  extractFilenameFromProjectResourceUrl,
  extractProjectIdFromProjectResourceUrl,
  isProjectResourcesUrl,
} from '@foundation/files/projectResourcesUrls';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { getServiceUrl, getTemplatesBaseUrl } from '@foundation/services/serviceUrls';
import { extname } from 'pathe';
import { getAllResources } from '../getAllResources';
import { getNameForFile, updateResourceJsonMetadata } from '../resourceMetadata';

type OnProgress = (done: number, total: number) => void;

const isBelow = (place: string, url: string): boolean => place !== '' && url.startsWith(`${place}/`);

/**
 * The other users of the project can't load them: what only this page has, such as the templates that come with the
 * editor, and what the user has bought.
 */
const isOnlyForUser = (url: string): boolean =>
  isBlobURL(url) ||
  isBelow(window.location.origin, url) ||
  url.startsWith(getTemplatesBaseUrl()) ||
  isBelow(getServiceUrl('privateAssets'), url) ||
  isBelow(getServiceUrl('privateGameTemplates'), url);

/** Whether another server on this computer has the file. */
const isOnThisComputer = (url: string): boolean =>
  isURL(url) && isLoopbackUrl(url) && !isBelow(ProductConfig.servicesUrl, url);

function getFileName(resource: Resource): string {
  const url = resource.getFile();
  if (!isBlobURL(url)) return extractFilenameFromProjectResourceUrl(url) || 'file';
  return sanitizeFileName(getNameForFile(resource));
}

export interface ResourceUpload {
  resource: Resource;
  /** By which the resource names it until it is uploaded. */
  formerFile: string;
  file: File;
}

/**
 * For a file that is still not in the cloud, and that nobody may find again after a restart: each save keeps the files of
 * the page on this computer, and tries to upload them. Returns its new URL, or null if the resource has another file.
 */
export function keepInPage({ resource, formerFile, file }: ResourceUpload): string | null {
  const url = URL.createObjectURL(file);
  if (!replaceResourceFile(resource, formerFile, url)) {
    URL.revokeObjectURL(url);
    return null;
  }
  updateResourceJsonMetadata(resource, { localFilePath: undefined, extension: extname(file.name) });
  return url;
}

function refuseLargeFile({ resource, formerFile, file }: ResourceUpload) {
  pageFilesTooLargeForCloud.add(formerFile);
  const text = t(
    'The file {0} is too large. Use files that are smaller for your game: each must be less than {1} MB.',
    { 0: file.name, 1: cloudProjectResourceMaxSize / 1_000_000 },
  );
  return reportFailure(resource, new Error(text));
}

/** Uploads files, and lets their resources name them there. Reports those that fail. */
export async function uploadResources(
  user: AuthenticatedUser,
  projectId: string,
  given: readonly ResourceUpload[],
  onProgress: OnProgress,
  signal?: AbortSignal,
): Promise<ResourceTransferResult['erroredResources']> {
  const isTooLarge = ({ file }: ResourceUpload): boolean => file.size > cloudProjectResourceMaxSize;
  const uploads = given.filter((upload) => !isTooLarge(upload));
  const results = await uploadProjectResourceFiles(
    await getSession(user),
    projectId,
    uploads.map(({ file }) => file),
    onProgress,
    signal,
  );
  const failed = results.flatMap(({ url, error }, index) => {
    const { resource, formerFile } = uploads[index]!;
    if (!url) return reportFailure(resource, error ?? new Error('Unknown error during upload.'));
    replaceResourceFile(resource, formerFile, url);
    return [];
  });
  return [...given.filter(isTooLarge).flatMap(refuseLargeFile), ...failed];
}

/** The page downloads the files, and uploads them again. Each counts twice in the progress. */
async function copyIntoCloudProject(
  user: AuthenticatedUser,
  projectId: string,
  resources: readonly Resource[],
  onProgress: OnProgress,
  signal?: AbortSignal,
): Promise<ResourceTransferResult['erroredResources']> {
  if (resources.length === 0) return [];
  const downloads = await downloadUrlsToBlobs({
    urlContainers: resources.map((resource) => ({ resource, url: resource.getFile() })),
    onProgress: (done) => onProgress(done, 2 * resources.length),
    signal,
  });
  const missing = downloads.flatMap(({ item, blob, error }) =>
    blob ? [] : reportFailure(item.resource, error),
  );
  const uploads = downloads.flatMap(({ item: { resource, url }, blob }) =>
    blob && resource.isAlive
      ? {
          resource,
          formerFile: url,
          file: new File([blob], getFileName(resource), { type: blob.type }),
        }
      : [],
  );
  try {
    const onUploaded = (done: number) => onProgress(resources.length + done, 2 * resources.length);
    const failed = await uploadResources(user, projectId, uploads, onUploaded, signal);
    return [...missing, ...failed];
  } finally {
    // The server of the desktop app, which has the bundled templates, gets another port at each start.
    for (const upload of uploads.filter(({ formerFile }) => isOnThisComputer(formerFile))) {
      const url = keepInPage(upload);
      if (url && pageFilesTooLargeForCloud.has(upload.formerFile)) pageFilesTooLargeForCloud.add(url);
    }
  }
}

/** For a project that was in the cloud, in the browser or at a URL. Public URLs stay as they are. */
export async function moveResourcesToCloudProject({
  project,
  authenticatedUser,
  oldFileMetadata,
  oldStorageProviderOperations,
  newFileMetadata: { fileIdentifier: projectId },
  onProgress,
}: MoveAllProjectResourcesOptions): Promise<ResourceTransferResult> {
  const resources = getAllResources(project.getResourcesManager()).filter((resource) => resource.getFile());
  const moved = resources.filter((resource) => {
    const url = resource.getFile();
    if (!isProjectResourcesUrl(url)) return isOnlyForUser(url) || isOnThisComputer(url);
    return extractProjectIdFromProjectResourceUrl(url) !== projectId;
  });
  const unsupported = resources
    .filter((resource) => !isURL(resource.getFile()))
    .map((resource) => ({
      resourceName: resource.getName(),
      error: new Error('Unsupported relative file.'),
    }));
  await oldStorageProviderOperations.onEnsureCanAccessResources?.(project, oldFileMetadata);
  await authorizeCloudProjectResources(await getSession(authenticatedUser), projectId);
  const failed = await copyIntoCloudProject(authenticatedUser, projectId, moved, onProgress);
  return { erroredResources: [...unsupported, ...failed] };
}

/**
 * Uploads what the other users of a cloud project couldn't load, such as files that were just added. Files of servers on
 * this computer are left out: another user may have named them in the project, to get them.
 */
export async function fetchCloudProjectResources({
  project,
  fileMetadata: { fileIdentifier: projectId },
  authenticatedUser,
  onProgress,
  signal,
}: FetchAllProjectResourcesOptions): Promise<ResourceTransferResult> {
  const added = getAllResources(project.getResourcesManager()).filter((resource) => {
    const url = resource.getFile();
    return isOnlyForUser(url) && !pageFilesTooLargeForCloud.has(url);
  });
  return {
    erroredResources: await copyIntoCloudProject(authenticatedUser, projectId, added, onProgress, signal),
  };
}
