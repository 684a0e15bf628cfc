import type { Project } from '@core/library';
import { platformApi } from './PlatformAuthContext';
import { isValidPlatformApiUrl } from './platformNames';
import { getProjectGame } from './projectGame';

/** The games platform of a project: its own, or this build's. Empty when there is none. */
export function getProjectPlatformApiUrl(project: Project): string {
  const { apiUrl } = getProjectGame(project);
  return isValidPlatformApiUrl(apiUrl) ? apiUrl : (platformApi?.baseUrl ?? '');
}

/**
 * A platform that only the project names could pass on the text of another one, to sign in there as the user. So its
 * texts must say its own name.
 */
export function checkSignedText(text: string, apiUrl: string): void {
  if (apiUrl === platformApi?.baseUrl) return;
  const namesItself = text.includes(new URL(apiUrl).host);
  const namesOther = platformApi !== null && text.includes(new URL(platformApi.baseUrl).host);
  if (!namesItself || namesOther)
    throw new Error('The platform does not say its own name in what you would sign. Nothing was signed.');
}
