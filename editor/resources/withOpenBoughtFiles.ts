import type { Project } from '@core/library';
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { shopApi } from '@editor/services/shop';
import {
  getWaitingBoughtFiles,
  isBoughtFile,
  openBoughtFile,
  setWaitingBoughtFiles,
} from '@foundation/files/boughtFiles';
import { getAllResources } from './getAllResources';

/**
 * Copies files into a project's storage, after opening those again that the user has bought: their token expires, and an
 * earlier try may have failed.
 */
export async function withOpenBoughtFiles<Result>(
  { project, authenticatedUser }: { project: Project; authenticatedUser: AuthenticatedUser },
  transfer: () => Promise<Result>,
): Promise<Result> {
  const waiting = getWaitingBoughtFiles();
  const getUrls = () =>
    new Set(getAllResources(project.getResourcesManager()).map((resource) => resource.getFile()));
  const bought = [...getUrls()].filter((url) => isBoughtFile(url) || waiting.has(url));
  if (bought.length === 0) return transfer();
  setWaitingBoughtFiles(new Set([...waiting, ...bought]));
  try {
    const { getSession } = await import('@editor/storage/cloud/openCloudProject');
    const session = await getSession(authenticatedUser);
    const token = await shopApi('POST /asset-pack/action/authorize', { body: {}, session });
    for (const url of bought) openBoughtFile(url, token);
  } catch (error) {
    console.error('The bought files can only be opened with their former token:', error);
  }
  const result = await transfer();
  const missing = getUrls();
  const done = new Set(bought.filter((url) => !missing.has(url)));
  setWaitingBoughtFiles(new Set([...getWaitingBoughtFiles()].filter((url) => !done.has(url))));
  return result;
}
