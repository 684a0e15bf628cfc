import type { LocalizedText } from '@foundation/text/selectLocalizedText';
import { list } from './answers';
import { makeServiceClient, shape } from './makeServiceClient';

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
  dominantColors: number[];
  /** How many there are of each kind. */
  content?: Record<string, number>;
  effectTargets?: string[];
  /** Only of assets that must be bought. */
  assetPackId?: string;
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
  includedProducts: { productId: string; productType: string; usageType: string }[];
  includedRedemptionCodes?: object[];
}

export interface ExampleShortHeader {
  id: string;
  name: string;
  shortDescription: string;
  previewImageUrls?: string[];
}

export interface ExtensionShortHeader {
  name: string;
  fullName: string;
  shortDescription: string;
  previewIconUrl: string;
}

export const assetApi = makeServiceClient('asset', {
  /** What somebody has contributed. */
  'GET /example-short-header': {
    isPublic: true,
    query: shape<{ authorId: string }>(),
    answer: list<ExampleShortHeader>('id', 'name'),
  },
  'GET /extension-short-header': {
    isPublic: true,
    query: shape<{ authorId: string; environment: 'live' }>(),
    answer: list<ExtensionShortHeader>('name', 'fullName'),
  },
  /** These four list what the user owns. */
  'GET /asset-pack': { answer: list<PrivateAssetPack>('id', 'name') },
  'GET /asset-short-header': { answer: list<AssetShortHeader>('id', 'name') },
  'GET /game-template': { answer: list<PrivateGameTemplate>('id', 'name') },
  'GET /bundle': { answer: list<Bundle>('id', 'name') },
});
