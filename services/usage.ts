/*
 * Answers the usage requests from maps keyed by user id, which the handlers read and never change.
 * Each call of seedUsage builds new maps, so states made by separate calls share no counts. A user
 * without an entry counts as having zero credits, usage and earnings, so new users need no
 * seeding.
 */
import type { Limits, Quota, UserEarningsBalance, usageApi } from '@editor/services/usage';
import type { Handlers } from './handlers';
import { people } from './people';

interface UsageState {
  credits: Map<string, number>;
  /** Messages to the AI, by user. */
  usedAiCredits: Map<string, number>;
  /** How many messages are free. */
  aiQuota: number;
  /** What the others cost, in credits. */
  aiPrice: number;
  earnings: Map<string, UserEarningsBalance>;
}

/**
 * The two earnings amounts agree at 10 milli-USD per credit: 3150 credits make 31,500.
 */
export const seedUsage = (): UsageState => ({
  credits: new Map([[people.ada.id, 2500]]),
  usedAiCredits: new Map(),
  aiQuota: 50,
  aiPrice: 20,
  earnings: new Map([
    [
      people.ada.id,
      { amountInMilliUSDs: 31_500, amountInCredits: 3150, minAmountToCashoutInMilliUSDs: 20_000 },
    ],
  ]),
});

const capabilities: Limits['capabilities'] = {
  cloudProjects: {
    maximumCount: 10,
    canMaximumCountBeIncreased: true,
    maximumGuestCollaboratorsPerProject: 1,
    deletedProjectRetentionInDays: 30,
    projectRestorationTimeWindowInSeconds: -1,
  },
  leaderboards: {
    maximumCountPerGame: 3,
    themeCustomizationCapabilities: 'BASIC',
    canUseCustomCss: false,
    canDisableLoginInLeaderboard: false,
  },
  multiplayer: { maxPlayersPerLobby: 4 },
  versionHistory: { enabled: true, retentionDays: 30 },
  ai: {
    availablePresets: [
      { id: 'default', mode: 'orchestrator' },
      { id: 'thorough', mode: 'orchestrator' },
    ],
  },
};

/**
 * The spread is shallow: both objects share the nested records, so changing one in place would
 * change it for everybody.
 */
const studentCapabilities: Limits['capabilities'] = {
  ...capabilities,
  classrooms: {
    showClassroomTab: true,
    hideSocials: true,
    hidePremiumProducts: true,
    hideAskAi: true,
    hidePlayTab: true,
    hideAnnouncements: true,
  },
};

/**
 * The limit counts as reached at the maximum itself: with a max of 50, 49 used messages leave it
 * false and 50 make it true.
 */
const getAiQuota = (current: number, max: number): Quota => {
  const tomorrow = Date.now() + 24 * 3600 * 1000;
  return { current, max, limitReached: current >= max, period: '30days', resetsAt: tomorrow };
};

export const getCapabilities = (userId: string): Limits['capabilities'] =>
  userId === people.dan.id ? studentCapabilities : capabilities;

/**
 * The cash-out minimum of the fallback repeats the seeded one, so a user without earnings sees the
 * same threshold.
 */
export const usageHandlers: Handlers<typeof usageApi> = {
  'GET /usage': () => [],
  'GET /user-earnings-balance': ({ userId, state }) => [
    state.earnings.get(userId) ?? {
      amountInMilliUSDs: 0,
      amountInCredits: 0,
      minAmountToCashoutInMilliUSDs: 20_000,
    },
  ],
  'GET /limits': ({ userId, state }) => ({
    capabilities: getCapabilities(userId),
    quotas: { 'consumed-ai-credits': getAiQuota(state.usedAiCredits.get(userId) ?? 0, state.aiQuota) },
    credits: {
      userBalance: { amount: state.credits.get(userId) ?? 0 },
      prices: { 'ai-request': { priceInCredits: state.aiPrice } },
    },
  }),
};
