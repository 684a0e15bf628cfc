import { fillIn, list, nothing, record } from './answers';
import { shape } from './endpoints';
import { makeServiceClient } from './makeServiceClient';

/** What a user may do, and how much of it is left. */
export interface Limits {
  capabilities: {
    cloudProjects: {
      maximumCount: number;
      canMaximumCountBeIncreased: boolean;
      maximumGuestCollaboratorsPerProject: number;
      deletedProjectRetentionInDays: number;
      /** -1 for no limit. */
      projectRestorationTimeWindowInSeconds: number;
    };
    leaderboards: {
      /** 0 for no limit. */
      maximumCountPerGame: number;
      themeCustomizationCapabilities: 'NONE' | 'BASIC' | 'FULL';
      canUseCustomCss: boolean;
      canDisableLoginInLeaderboard: boolean;
    };
    multiplayer: { maxPlayersPerLobby: number };
    versionHistory: { enabled: boolean; retentionDays: number };
    ai: {
      versionHistory?: { retentionDays: number };
      availablePresets: { id: string; mode: string; disabled?: boolean }[];
    };
    classrooms?: {
      showClassroomTab: boolean;
      hideSocials: boolean;
      hidePremiumProducts: boolean;
      hideAskAi: boolean;
      hidePlayTab: boolean;
      hideAnnouncements: boolean;
    };
  };
  quotas: Partial<Record<UsageType, Quota>>;
  credits: {
    userBalance: { amount: number };
    /** By usage type, which may also be a marketing plan. */
    prices: Partial<Record<string, { priceInCredits: number }>>;
  };
  /** How the offer of credits is shown, by the screen that opens it. */
  creditsPackageDialogDisplayConfig?: {
    placements?: Partial<Record<string, { variants?: CreditsDialogVariantChoice[] }>>;
  };
}

export interface CreditsDialogVariantChoice {
  /** Versions of the editor may not know all of them. */
  type: string;
  /** How often it is shown, compared with the others. */
  weight: number;
}

export type UsageType =
  | 'web-build'
  | 'cordova-build'
  | 'cordova-ios-build'
  | 'electron-build'
  | 'consumed-ai-credits'
  | 'ai-request';

export interface Quota {
  current: number;
  max: number;
  limitReached: boolean;
  period: string;
  /** In milliseconds, as all of these times. */
  resetsAt?: number;
  availableAgainAt?: number;
  nextCreditsBackAt?: number;
  fullyRestoredAt?: number;
}

export const hasNoneLeft = (quota: Quota | undefined): boolean =>
  !!quota && (quota.limitReached || quota.current >= quota.max);

/** What the user earned with games. */
export interface UserEarningsBalance {
  /** Thousandths of a dollar. */
  amountInMilliUSDs: number;
  amountInCredits: number;
  minAmountToCashoutInMilliUSDs: number;
}

/** For what a service doesn't say. It refuses by itself what the user may not do. */
const defaultLimits: Limits = {
  capabilities: {
    cloudProjects: {
      maximumCount: 0,
      canMaximumCountBeIncreased: false,
      maximumGuestCollaboratorsPerProject: 1,
      deletedProjectRetentionInDays: 0,
      projectRestorationTimeWindowInSeconds: -1,
    },
    leaderboards: {
      maximumCountPerGame: 0,
      themeCustomizationCapabilities: 'NONE',
      canUseCustomCss: false,
      canDisableLoginInLeaderboard: false,
    },
    multiplayer: { maxPlayersPerLobby: 4 },
    versionHistory: { enabled: false, retentionDays: 0 },
    ai: { availablePresets: [] },
  },
  quotas: {},
  credits: { userBalance: { amount: 0 }, prices: {} },
};

export const usageApi = makeServiceClient('usage', {
  /** Uses of services that are counted. */
  'GET /usage': { answer: list<object>() },
  'GET /limits': {
    answer: (data): Limits => fillIn(defaultLimits, record<Limits>('capabilities{}')(data, null)),
  },
  /** The first one counts. */
  'GET /user-earnings-balance': {
    answer: list<UserEarningsBalance>(
      'amountInMilliUSDs#',
      'amountInCredits#',
      'minAmountToCashoutInMilliUSDs#',
    ),
  },
  /** Empties the balance: the earnings are paid out, or become credits. Never send it twice. */
  'POST /user-earnings-balance/action/cash-out': {
    body: shape<{ type: 'cash' | 'credits' }>(),
    answer: nothing,
  },
  /** Where to send a file with PUT, or each of the files of a preview. */
  'POST /upload-options/signed-url': {
    isPublic: true,
    body: shape<
      | { uploadType: 'build'; key: string; contentType: string }
      | { uploadType: 'preview'; files: { key: string; contentType: string }[] }
    >(),
    answer: record<{ signedUrl?: string; signedUrls?: string[] }>(),
  },
});
