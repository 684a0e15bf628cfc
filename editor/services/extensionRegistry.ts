/** What the store says about extensions, and about the behaviors and objects in them. */

import { UnexpectedAnswer } from '@foundation/services/WebApiError';
import { type Check, list, record } from './answers';
import { assetApi } from './asset';
import { loadStoreFile } from './loadStoreFile';

export interface RequiredExtension {
  extensionName: string;
  /** Only for messages: the store always installs its current version. */
  extensionVersion: string;
}

interface ShortHeader {
  name: string;
  fullName: string;
  version: string;
  /** The range of editor versions that it supports. */
  varnothVersion?: string;
  /** "reviewed" or "experimental", mostly. */
  tier: string;
  /** In lower case. */
  tags: string[];
  category: string;
  previewIconUrl: string;
  requiredExtensions?: RequiredExtension[];
  changelog?: { version: string; breaking?: string }[];
  authors?: { id: string; username: string }[];
  /** The whole extension. */
  url: string;
  /** The extension's description. */
  headerUrl: string;
}

/** What an extension offers, in a few words. */
export interface ExtensionContent {
  name: string;
  fullName: string;
  description: string;
  /** Only behaviors and objects have them. */
  eventsFunctions?: ExtensionContent[];
}

export interface ExtensionShortHeader extends ShortHeader {
  shortDescription: string;
  helpPath?: string;
  eventsFunctions?: ExtensionContent[];
  eventsBasedBehaviors?: ExtensionContent[];
  eventsBasedObjects?: ExtensionContent[];
}

/** Its texts, for those who think of installing it. */
export interface ExtensionHeader extends ExtensionShortHeader {
  /** In Markdown. */
  description: string;
}

interface PartShortHeader extends ShortHeader {
  description: string;
  extensionName: string;
  extensionNamespace?: string;
  /** With the name of the extension. */
  type: string;
}

export interface BehaviorShortHeader extends PartShortHeader {
  /** Empty when any object can have it. */
  objectType: string;
  allRequiredBehaviorTypes?: string[];
}

export interface ObjectShortHeader extends PartShortHeader {
  /** The tag of the assets that are such objects. */
  assetStoreTag: string;
}

export interface Registry<Header> {
  headers: Header[];
  /** The names, or the types, of what comes first in a list that isn't searched, and last in one of objects. */
  firstIds: string[];
  secondIds: string[];
}

type PartId = { extensionName: string; behaviorName?: string; objectName?: string };
interface RegistryFile {
  headers?: unknown;
  extensionShortHeaders?: unknown;
  views?: { default?: Record<string, (string | PartId)[] | undefined> };
}

/** Older files have their tags in one text, and a former name of a tier. */
const normalize = <Header extends ShortHeader>(header: Header): Header => ({
  ...header,
  tier: header.tier === 'community' ? 'experimental' : header.tier,
  tags: Array.isArray(header.tags)
    ? header.tags
    : String(header.tags ?? '')
        .split(',')
        .map((tag) => tag.trim().toLowerCase())
        .filter(Boolean),
});

const readRegistry =
  <Header extends ShortHeader>(
    checkHeaders: Check<Header[]>,
    getId: (id: PartId) => string,
  ): Check<Registry<Header>> =>
  (data) => {
    if (typeof data !== 'object' || data === null) throw new UnexpectedAnswer('a registry');
    const { headers, extensionShortHeaders, views } = data as RegistryFile;
    const { firstIds, firstExtensionIds, secondIds } = views?.default ?? {};
    const readIds = (ids: (string | PartId)[] = []) =>
      ids.map((id) => (typeof id === 'string' ? id : getId(id)));
    return {
      headers: checkHeaders(headers ?? extensionShortHeaders, null).map(normalize),
      firstIds: readIds(firstIds ?? firstExtensionIds),
      secondIds: readIds(secondIds),
    };
  };

export async function listAllExtensions(): Promise<Registry<ExtensionShortHeader>> {
  const { databaseUrl } = await assetApi('GET /extension', { query: { environment: 'live' } });
  const headers = list<ExtensionShortHeader>('name', 'fullName', 'version', 'url');
  return loadStoreFile(
    databaseUrl,
    readRegistry(headers, ({ extensionName }) => extensionName),
  );
}

const partHeaders = list<PartShortHeader>('name', 'fullName', 'version', 'url', 'extensionName');

const listParts =
  <Header extends PartShortHeader>(
    getType: (extensionName: string, name: string) => string,
  ): Check<Header[]> =>
  (data) =>
    partHeaders(data, null).map((header) => ({
      ...(header as Header),
      type: getType(header.extensionNamespace || header.extensionName, header.name),
    }));

export async function listAllBehaviors(): Promise<Registry<BehaviorShortHeader>> {
  const { databaseUrl } = await assetApi('GET /behavior', { query: { environment: 'live' } });
  const getType = vn.PlatformExtension.getBehaviorFullType;
  return loadStoreFile(
    databaseUrl,
    readRegistry(listParts<BehaviorShortHeader>(getType), (id) =>
      getType(id.extensionName, id.behaviorName ?? ''),
    ),
  );
}

export async function listAllObjects(): Promise<Registry<ObjectShortHeader>> {
  const { databaseUrl } = await assetApi('GET /object', { query: { environment: 'live' } });
  const getType = vn.PlatformExtension.getObjectFullType;
  return loadStoreFile(
    databaseUrl,
    readRegistry(listParts<ObjectShortHeader>(getType), (id) =>
      getType(id.extensionName, id.objectName ?? ''),
    ),
  );
}

export const getExtensionHeader = async ({ headerUrl }: { headerUrl: string }): Promise<ExtensionHeader> =>
  normalize(await loadStoreFile(headerUrl, record<ExtensionHeader>('name')));
