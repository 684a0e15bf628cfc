import type { Project, Resource } from '@core/library';
import { readModelDescription } from '@core/tables/modelFiles';
import { isURL } from '@editor/project/resourceUrls';
import { fetchResourceFile, fetchResourceText } from '@editor/resources/fetchResourceFile';
import { getLocalResourceFullPath, isPathInProjectFolder } from '@editor/resources/localResourceFiles';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { t } from '@foundation/i18n';
import { optionalRequire } from '@foundation/optionalRequire';
import { isDamagedImage } from '@runtime/drawing/isDamagedImage';

export interface ResourceProblem {
  kind: 'error' | 'warning';
  message: string;
}

/** Larger files aren't read only to be checked. */
const maxCheckedSize = 20_000_000;

export const getFileStatusMessage = (status: ResourceProblem['kind']): string =>
  status === 'error'
    ? t('The file of this resource is missing.')
    : t('The file of this resource is outside the project folder.');

const parseJson = async (url: string) => JSON.parse(await fetchResourceText(url));

async function checkModel(url: string): Promise<void> {
  if (!readModelDescription(new Uint8Array(await fetchResourceFile(url)))) throw new Error('Not a glTF file');
}

/** Their previews show that other images can't be read. */
async function checkImage(url: string): Promise<void> {
  if (isDamagedImage(await fetchResourceFile(url))) throw new Error('Parts of the image are missing');
}

/** By kind: rejects when the content is not of that kind. Sounds are tried by their previews. */
const contentChecks: Record<string, (url: string) => Promise<unknown>> = {
  image: checkImage,
  json: parseJson,
  tilemap: parseJson,
  tileset: parseJson,
  model3D: checkModel,
};
/** These are loaded as canvases do, which gives the reason of a failure. */
const kindsToLoad = ['bitmapFont', 'font', 'spine', 'video'];

export const getUnreadableMessage = (file: string): string =>
  isURL(file)
    ? t("The file of this resource can't be loaded from its URL.")
    : t("The file of this resource is damaged, or isn't of the expected kind.");

/** What is wrong with the file of a resource on this computer, if anything. */
export async function findResourceProblem(
  project: Project,
  resource: Resource,
): Promise<ResourceProblem | null> {
  const fs = optionalRequire('fs')?.promises;
  if (!fs || isURL(resource.getFile())) return null;
  // Read before anything is awaited: the resource may be removed meanwhile.
  const { name, kind } = resource;
  const file = getLocalResourceFullPath(project, name);
  const url = ResourcesLoader.getResourceFullUrl(project, name);
  const isOutside = !isPathInProjectFolder(project, file);
  const checkContent = contentChecks[kind];

  const stats = await fs.stat(file).catch(() => null);
  if (!stats?.isFile) return { kind: 'error', message: getFileStatusMessage('error') };
  if (stats.size === 0) return { kind: 'error', message: t('The file of this resource is empty.') };
  try {
    if (stats.size <= maxCheckedSize) await checkContent?.(url);
  } catch {
    return { kind: 'error', message: getUnreadableMessage(file) };
  }
  if (kindsToLoad.includes(kind)) {
    const { CanvasResourcesLoader } = await import('@editor/rendering/CanvasResourcesLoader');
    const message = await CanvasResourcesLoader.findLoadingProblem(project, name);
    if (message) return { kind: 'error', message };
  }
  return isOutside ? { kind: 'warning', message: getFileStatusMessage('warning') } : null;
}
