import type { Limits, UserEarningsBalance, usageApi } from '@editor/services/usage';
import type { Handlers } from './handlers';
import { people } from './people';

interface UsageState {
  credits: Map<string, number>;
  earnings: Map<string, UserEarningsBalance>;
}

export const seedUsage = (): UsageState => ({
  credits: new Map([[people.ada.id, 2500]]),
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
  ai: { availablePresets: [] },
};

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
    capabilities: userId === people.dan.id ? studentCapabilities : capabilities,
    quotas: {},
    credits: { userBalance: { amount: state.credits.get(userId) ?? 0 }, prices: {} },
  }),
};
