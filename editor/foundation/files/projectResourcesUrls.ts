import { projectResourcesUrls } from '../services/serviceDomains';

const origins = projectResourcesUrls.map((url) => new URL(url).origin);

/** Whether the URL is that of a cloud project's resource. */
export const isProjectResourcesUrl = (url: string): boolean =>
  URL.canParse(url) && origins.includes(new URL(url).origin);

/** Only requests for the resources of cloud projects carry credentials. */
export const shouldFetchResourceWithCredentials = (url: string): boolean => isProjectResourcesUrl(url);

/** A native mobile application would need other URLs. This editor never is one. */
export const adaptResourceUrlForNativeMobileApp = (url: string): string => url;
