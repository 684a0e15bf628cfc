import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { list, record } from './answers';
import { shape } from './endpoints';
import { learningEndpoints } from './learning';
import { makeServiceClient } from './makeServiceClient';

export interface AssetShortHeader {
  id: string;
  name: string;
  shortDescription: string;
  objectType: string;
  tags: string[];
  previewImageUrls: string[];
  license: string;
  width?: number;
  height?: number;
  maxFramesCount: number;
  animationsCount: number;
  /** As 0xRRGGBB. */
  dominantColors?: number[];
  /** How many there are of each kind. */
  content?: Record<string, number>;
  effectTargets?: string[];
  /** Only of assets that must be bought. */
  assetPackId?: string;
}

/** What a screen needs to install an asset. */
export interface Asset {
  id: string;
  name: string;
  objectType: string;
  description: string;
  license: string;
  /** Their names. */
  authors: string[];
  authorIds?: string[];
  tags: string[];
  /** As in a pack file: whoever installs them reads them with `readObjectAssets`. */
  objectAssets?: object[];
  effectAssets?: { effect: object; resources: object[] }[];
}

/** A pack that is free. */
export interface AssetStorePack {
  name: string;
  /** The first tag of its assets. */
  tag: string;
  thumbnailUrl: string;
  assetsCount: number;
  /** Only packs that are sold elsewhere have it. */
  userFriendlyPrice?: string;
  externalWebLink?: string;
  authors?: { name: string }[];
  licenses?: { name: string }[];
  categories?: string[];
  /** How many assets there are of each kind. */
  content?: Record<string, number>;
}

export interface TagsTreeNode {
  name: string;
  children: TagsTreeNode[];
  /** Every tag below the node. */
  allChildrenTags: string[];
}

/** The tags that a catalogue offers as filters. */
export interface StoreFilters {
  allTags: string[];
  defaultTags: string[];
  tagsTree: TagsTreeNode[];
}

/** An author, or a license, and where to read more. */
export interface CreditedName {
  name: string;
  website: string;
}

/** A file that users can take without an object around it. */
export interface StoreResource {
  /** Tells it from others, too. */
  url: string;
  name: string;
  type: 'audio' | 'font' | 'svg';
  license: string;
  authors: string[];
  tags: string[];
  /** What a font looks like. */
  previewImageUrl?: string;
  metadata?: {
    /** In seconds. */
    duration?: number;
    type?: 'music' | 'sound';
    /** Codes of languages. Those of which it has only a part end with "_limited". */
    supportedAlphabets?: string[];
  };
}

/** The catalogue that the store shows, or the one that is being prepared. */
export type StoreEnvironment = 'live' | 'staging';
type OfEnvironment = { environment: StoreEnvironment };

/** Where the lists of the assets are. */
export interface AssetLists {
  assetShortHeadersUrl: string;
  effectShortHeadersUrl?: string;
  filtersUrl: string;
  assetPacksUrl: string;
  /** Where the assets themselves are. */
  assetCdn?: { baseUrl?: Partial<Record<StoreEnvironment, string>> };
}

/** A pack that must be bought. */
export interface PrivateAssetPack {
  id: string;
  name: string;
  tag: string;
  longDescription: string;
  previewImageUrls: string[];
  previewSoundUrls?: string[];
  /** How many assets there are of each kind. */
  content: Record<string, number>;
  includedPackIds?: string[];
  createdAt: string;
  updatedAt: string;
}

export interface PrivateGameTemplate {
  id: string;
  name: string;
  tag: string;
  longDescription: string;
  previewImageUrls: string[];
  gamePreviewLink: string;
  showcasedGameId?: string;
  includedTemplateIds?: string[];
}

export interface Bundle {
  id: string;
  name: string;
  tag: string;
  nameByLocale: LocalizedText;
  longDescription: string;
  longDescriptionByLocale: LocalizedText;
  previewImageUrls: string[];
  includedProducts?: { productId: string; productType: string; usageType: string }[];
  includedRedemptionCodes?: object[];
}

/** A game that new ones can start from. */
export interface ExampleShortHeader {
  id: string;
  slug: string;
  name: string;
  shortDescription: string;
  description: string;
  license: string;
  tags: string[];
  authorIds: string[];
  authors?: { id: string; username: string }[];
  previewImageUrls: string[];
  /** A range of versions of the editor. */
  varnothVersion: string;
  codeSizeLevel: string;
  difficultyLevel: string;
  /** The same game with other pictures. */
  linkedExampleShortHeaders?: { slug: string; relation: 'pixel-art-version' | 'non-pixel-art-version' }[];
}

export interface Example extends ExampleShortHeader {
  projectFileUrl: string;
}

/** An extension of the store, as its author sees it. */
export interface ContributedExtension {
  name: string;
  fullName: string;
  shortDescription: string;
  previewIconUrl: string;
}

/** Where `extensionRegistry.ts` finds the extensions, behaviors or objects. */
const registry = {
  isPublic: true,
  query: shape<OfEnvironment>(),
  answer: record<{ databaseUrl: string }>('databaseUrl'),
} as const;

export const assetShortHeaders = list<AssetShortHeader>(
  'id',
  'name',
  'objectType',
  'tags[]',
  'previewImageUrls[]',
  '?dominantColors#[]',
  '?effectTargets[]',
);

export const assetApi = makeServiceClient('asset', {
  /** The answers of these four say where the lists are: `loadStoreFile` loads them. */
  'GET /asset': {
    isPublic: true,
    query: shape<OfEnvironment>(),
    answer: record<AssetLists>('assetShortHeadersUrl', 'filtersUrl', 'assetPacksUrl'),
  },
  'GET /resource': {
    isPublic: true,
    query: shape<OfEnvironment>(),
    answer: record<{ resourcesUrl: string; resourcesV2Url: string }>('resourcesUrl', 'resourcesV2Url'),
  },
  'GET /author': {
    isPublic: true,
    query: shape<OfEnvironment>(),
    answer: record<{ authorsUrl: string }>('authorsUrl'),
  },
  'GET /license': {
    isPublic: true,
    query: shape<OfEnvironment>(),
    answer: record<{ licensesUrl: string }>('licensesUrl'),
  },
  'GET /extension': registry,
  'GET /behavior': registry,
  'GET /object': registry,
  /** Where the list of the examples is. */
  'GET /example': {
    isPublic: true,
    query: shape<OfEnvironment>(),
    answer: record<{ exampleShortHeadersUrl: string }>('exampleShortHeadersUrl'),
  },
  'GET /example-v2/:id': { isPublic: true, answer: record<Example>('id', 'projectFileUrl') },
  /** What somebody has contributed. */
  'GET /example-short-header': {
    isPublic: true,
    query: shape<{ authorId: string }>(),
    answer: list<ExampleShortHeader>('id', 'name'),
  },
  'GET /extension-short-header': {
    isPublic: true,
    query: shape<{ authorId: string; environment: 'live' }>(),
    answer: list<ContributedExtension>('name', 'fullName'),
  },
  ...learningEndpoints,
  /** What is in a product that can be bought. */
  'GET /asset-pack/:id': { isPublic: true, answer: record<PrivateAssetPack>('id', 'name', 'tag') },
  'GET /game-template/:id': { isPublic: true, answer: record<PrivateGameTemplate>('id', 'name') },
  'GET /bundle/:id': { isPublic: true, answer: record<Bundle>('id', 'name') },
  /** These four list what the user owns. */
  'GET /asset-pack': {
    answer: list<PrivateAssetPack>('id', 'name', 'previewImageUrls[]', '?includedPackIds[]'),
  },
  'GET /asset-short-header': { isWhole: true, answer: assetShortHeaders },
  'GET /game-template': {
    answer: list<PrivateGameTemplate>('id', 'name', 'previewImageUrls[]', '?includedTemplateIds[]'),
  },
  'GET /bundle': { answer: list<Bundle>('id', 'name', 'previewImageUrls[]', '?includedProducts{}[]') },
});
