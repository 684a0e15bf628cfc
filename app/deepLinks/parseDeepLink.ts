import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { ProductConfig } from '../ProductConfig';

const scheme = ProductConfig.deepLinkScheme;
const longestSlug = 64;
const slugPattern = /^[a-z0-9]+(-[a-z0-9]+)*$/;

const isTemplate = (slug: string, templatesFolder: string): boolean =>
  slug.length <= longestSlug &&
  slugPattern.test(slug) &&
  existsSync(join(templatesFolder, slug, `${slug}.json`));

/**
 * Parses "kelvaro://open" and "kelvaro://open?template=<slug>". Returns null for every other link: they come from
 * outside, and a slug becomes a part of a path.
 */
export function parseDeepLink(url: string, templatesFolder: string): { templateSlug: string | null } | null {
  if (!URL.canParse(url)) return null;
  const { protocol, host, pathname, searchParams } = new URL(url);
  const action = (host || pathname).replace(/^\/+|\/+$/g, '').toLowerCase();
  if (protocol !== `${scheme}:` || action !== 'open') return null;
  const templateSlug = searchParams.get('template');
  return templateSlug === null || isTemplate(templateSlug, templatesFolder) ? { templateSlug } : null;
}

export const isDeepLinkArgument = (value: unknown): value is string =>
  typeof value === 'string' && value.toLowerCase().startsWith(`${scheme}:`);

/** Extracts the deep links from the positional values. */
export function extractDeepLinksFromArgs(args: { _?: string[] } | null | undefined): string[] {
  const links = args?._?.filter(isDeepLinkArgument) ?? [];
  if (args?._ && links.length > 0) args._ = args._.filter((value) => !isDeepLinkArgument(value));
  return links;
}
