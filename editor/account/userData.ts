import { assetApi } from '@editor/services/asset';
import type { Session } from '@editor/services/makeServiceClient';
import { projectApi } from '@editor/services/project';
import { type ProductTypeInQuery, shopApi } from '@editor/services/shop';
import { usageApi } from '@editor/services/usage';
import { userApi } from '@editor/services/user';
import { hasService, type ServiceName } from '@foundation/services/serviceUrls';
import { extractWebApiError } from '@foundation/services/WebApiError';

const loadPurchases = (productType: ProductTypeInQuery) => (session: Session) =>
  shopApi('GET /purchase', { query: { role: 'receiver', productType }, session });

/**
 * What the editor loads about the signed-in user: a row for each field of `AuthenticatedUserState`. A field is null until
 * its answer has arrived.
 */
const ownDataLoads = {
  /** Quotas, credits, and what the user may do. */
  limits: (session: Session) => usageApi('GET /limits', { session }),
  usages: (session: Session) => usageApi('GET /usage', { session }),
  userEarningsBalance: async (session: Session) => {
    const [balance] = await usageApi('GET /user-earnings-balance', { session });
    return balance ?? null;
  },
  cloudProjects: (session: Session) => projectApi('GET /project', { session }),
  receivedAssetPacks: (session: Session) => assetApi('GET /asset-pack', { session }),
  receivedAssetShortHeaders: (session: Session) => assetApi('GET /asset-short-header', { session }),
  receivedGameTemplates: (session: Session) => assetApi('GET /game-template', { session }),
  receivedBundles: (session: Session) => assetApi('GET /bundle', { session }),
  assetPackPurchases: loadPurchases('asset-pack'),
  gameTemplatePurchases: loadPurchases('game-template'),
  coursePurchases: loadPurchases('course'),
  bundlePurchases: loadPurchases('bundle'),
  badges: ({ userId }: Session) => userApi('GET /user/:id/badge', { path: { id: userId } }),
  notifications: (session: Session) => userApi('GET /notification', { query: { perPage: 25 }, session }),
};

/** These are also loaded while nobody is signed in. */
const publicDataLoads = {
  achievements: () => userApi('GET /achievement'),
  recommendations: async (session: Session | null) => {
    try {
      return await userApi('GET /recommendation', { session });
    } catch (error) {
      // Not before the user has answered the survey.
      if (extractWebApiError(error)?.status === 404) return [];
      throw error;
    }
  },
};

const loads = { ...ownDataLoads, ...publicDataLoads };
export type UserDataField = keyof typeof loads;
export type UserData = { [Field in UserDataField]: Awaited<ReturnType<(typeof loads)[Field]>> | null };

export const publicDataFields = Object.keys(publicDataLoads) as UserDataField[];
export const userDataFields = Object.keys(loads) as UserDataField[];
/** What a purchase changes: a bundle may hold anything, also credits. */
export const purchaseFields: readonly UserDataField[] = [
  'receivedAssetPacks',
  'receivedAssetShortHeaders',
  'receivedGameTemplates',
  'receivedBundles',
  'assetPackPurchases',
  'gameTemplatePurchases',
  'coursePurchases',
  'bundlePurchases',
  'limits',
];

export const unloadedData = Object.fromEntries(userDataFields.map((field) => [field, null])) as UserData;
/** Whoever isn't signed in owns nothing, rather than what is still loading. */
export const signedOutData: UserData = {
  ...unloadedData,
  cloudProjects: [],
  receivedAssetPacks: [],
  receivedAssetShortHeaders: [],
  receivedGameTemplates: [],
  receivedBundles: [],
};

/** From where each field comes. */
const services: Record<UserDataField, ServiceName> = {
  limits: 'usage',
  usages: 'usage',
  userEarningsBalance: 'usage',
  cloudProjects: 'project',
  receivedAssetPacks: 'asset',
  receivedAssetShortHeaders: 'asset',
  receivedGameTemplates: 'asset',
  receivedBundles: 'asset',
  assetPackPurchases: 'shop',
  gameTemplatePurchases: 'shop',
  coursePurchases: 'shop',
  bundlePurchases: 'shop',
  badges: 'user',
  notifications: 'user',
  achievements: 'user',
  recommendations: 'user',
};

/** Whether there is a service to ask, and somebody for whom it answers. */
export const canLoadUserData = (field: UserDataField, session: Session | null): boolean =>
  hasService(services[field]) && (session !== null || publicDataFields.includes(field));

/** Loads one field. */
export const loadUserData = (field: UserDataField, session: Session | null): Promise<unknown> =>
  // Only fields that are public are loaded without a session.
  (loads[field] as (session: Session | null) => Promise<unknown>)(session);
