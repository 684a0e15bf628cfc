import { projectResourcesUrls } from '../services/serviceDomains';

const origins = projectResourcesUrls.map((url) => new URL(url).origin);

/** Whether the address is that of a cloud project's resource. */
export const isProjectResourcesUrl = (url: string): boolean =>
  URL.canParse(url) && origins.includes(new URL(url).origin);

/** Cloud projects' resources are only given to who may see the project; no other host gets credentials. */
export const shouldFetchResourceWithCredentials = (url: string): boolean => isProjectResourcesUrl(url);

/** A native mobile application would need other addresses. This editor never is one. */
export const adaptResourceUrlForNativeMobileApp = (url: string): string => url;
