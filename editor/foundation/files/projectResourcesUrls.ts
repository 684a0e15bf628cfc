/** Where the resources of cloud projects are: "https://host/PROJECT/resources/FOLDERS/PREFIX-FILE". */
import { getPathOnService, getServiceUrl } from '../services/serviceUrls';
import { getUrlFileName, safeDecodeUriComponent } from './urlPaths';

/** The path on the host of cloud projects, or null for all other URLs. */
const getPathInCloud = (url: string): string | null =>
  getPathOnService('projectResources', url)?.replace(/[?#].*/s, '') ?? null;

export const isProjectResourcesUrl = (url: string): boolean => getPathInCloud(url) !== null;

/** Only requests for the resources of cloud projects carry credentials. */
export const shouldFetchResourceWithCredentials = isProjectResourcesUrl;

/** The id of the cloud project to which a resource belongs, or null. */
export const extractProjectIdFromProjectResourceUrl = (url: string): string | null =>
  /^([^/]+)\/resources\//.exec(getPathInCloud(url) ?? '')?.[1] ?? null;

/** The name that the file had before it was uploaded; of other URLs, what follows the last "/". */
export function extractFilenameFromProjectResourceUrl(url: string): string {
  const [, name] = /\/resources\/(?:.*\/)?[a-z\d]+-([^/]+)$/i.exec(getPathInCloud(url) ?? '') ?? [];
  return name ? safeDecodeUriComponent(name) : getUrlFileName(url);
}

/** The tokens that give access to the files of cloud projects, by the id of the project. */
const tokens = new Map<string, string>();

export const setCloudProjectResourceToken = (projectId: string, token: string): void =>
  void tokens.set(projectId, token);
export const forgetCloudProjectResourceTokens = (): void => tokens.clear();

/** What a game needs to load the resources of its cloud project: another page doesn't get the cookie. */
export function getCloudResourceAccess(projectId: string): { token: string; urlPrefix: string } | null {
  const token = tokens.get(projectId);
  return token ? { token, urlPrefix: `${getServiceUrl('projectResources')}/${projectId}/` } : null;
}

/** For requests that carry no cookies. URLs that need no token come back unchanged. */
export function addResourceTokenToUrl(url: string): string {
  const token = tokens.get(/^[^/]+/.exec(getPathInCloud(url) ?? '')?.[0] ?? '');
  return token ? `${url}${url.includes('?') ? '&' : '?'}vn_resource_token=${encodeURIComponent(token)}` : url;
}
