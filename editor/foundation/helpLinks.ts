/*
 * Turns a help reference into a full address: absolute URLs pass through unless blocked, and paths
 * go to the wiki or, where that is blocked, to the configured documentation.
 */
import { ProductConfig } from './ProductConfig';
import { isBlockedServiceUrl } from './services/privacyFilter';
import { serviceDomains } from './services/serviceDomains';

const wikiUrl = `https://wiki.${serviceDomains.main}`;

export const isRelativeHelpPath = (text: string): boolean => text.startsWith('/');
export const isAbsoluteHttpUrl = (text: string): boolean => /^https?:\/\//.test(text);

/** The URL of a documentation page ("/objects/sprite#animations"), or an empty string when there is none. */
export function getHelpLink(reference: string, anchor = ''): string {
  const { docsUrl } = ProductConfig;
  if (isAbsoluteHttpUrl(reference)) return isBlockedServiceUrl(reference) ? '' : reference;
  if (!isRelativeHelpPath(reference)) return '';
  const [path, ownAnchor] = reference.split('#');
  // The caller's anchor wins: "/objects/sprite#animations" with "effects" gives "#effects".
  // Without either, no "#" is added.
  const hash = anchor || ownAnchor ? `#${anchor || ownAnchor}` : '';
  // The hash has to come after the query, or the query would become part of the anchor.
  if (!isBlockedServiceUrl(wikiUrl))
    return `${wikiUrl}/varnoth5${path}?utm_source=varnoth&utm_medium=help-link${hash}`;
  return docsUrl && `${docsUrl.replace(/\/+$/, '')}${path}${hash}`;
}
