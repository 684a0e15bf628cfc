import type { Project } from '@core/library';
import { ProductConfig } from '@foundation/ProductConfig';
import { platformApi } from './PlatformAuthContext';
import { isValidPlatformApiUrl } from './platformNames';
import { getProjectGame } from './projectGame';

/** The games platform of a project: its own, or this build's. Empty when there is none. */
export function getProjectPlatformApiUrl(project: Project): string {
  const { apiUrl } = getProjectGame(project);
  return isValidPlatformApiUrl(apiUrl) ? apiUrl : (platformApi?.baseUrl ?? '');
}

/** Whether the text names exactly that host: "games.example" isn't named by "mygames.example". */
const namesHost = (text: string, host: string): boolean =>
  text.split(/[^\w.:-]+/).some((word) => word.replace(/[.:]+$/, '') === host);

/**
 * A platform that only the project names could pass on the text of another one, to sign in there as the user. So its
 * texts must say its own name, and no name of this build's platform and sites but the page's, which signs in.
 */
export function checkSignedText(text: string, apiUrl: string): void {
  if (apiUrl === platformApi?.baseUrl) return;
  const { host } = new URL(apiUrl);
  const { websiteUrl, webEditorUrl } = ProductConfig;
  const otherSites = [websiteUrl, webEditorUrl]
    .filter((url) => URL.canParse(url))
    .map((url) => new URL(url).host)
    .filter((site) => site !== host && site !== location.host);
  const namesOther =
    (platformApi !== null && text.includes(new URL(platformApi.baseUrl).host)) ||
    otherSites.some((site) => namesHost(text, site));
  if (!namesHost(text, host) || namesOther)
    throw new Error('The platform does not say its own name in what you would sign. Nothing was signed.');
}
