/*
 * Keeps what users may use and what they have: credits, quotas for AI and builds, earnings and
 * capabilities. The limits are worked out anew from the shared state at each request, and builds
 * are counted from a log of uses rather than with a counter. Ordering a build goes through
 * payBuild, which checks the quota or the balance and then adds to that log. Earnings can be
 * turned into credits or into a payout.
 */
import type { BuildType } from '@editor/services/build';
import type { Limits, Quota, UserEarningsBalance, usageApi } from '@editor/services/usage';
import { type Handlers, refuse } from '../handlers';
import { permitArchive } from '../hosts/buildFiles';
import { permitPreviewPage } from '../hosts/previewPages';
import { people } from '../people';
import type { State } from '../state';
import { marketingPlanPrices } from './game';
import { findTeamOf, isTeacher } from './teams';

interface UsageState {
  /**
   * The shop, badges, builds and cash-outs all change these balances. A user who is not in the map
   * has 0.
   */
  credits: Map<string, number>;
  /** Messages to the AI, by user. */
  usedAiCredits: Map<string, number>;
  /** How many messages are free. */
  aiQuota: number;
  /** What the others cost, in credits. */
  aiPrice: number;
  /**
   * Each balance holds one sum in two units: the seeded 31_500 thousandths of a dollar are $31.50,
   * or 3150 credits.
   */
  earnings: Map<string, UserEarningsBalance>;
  /** What users are to be paid. */
  payouts: { userId: string; amountInMilliUSDs: number }[];
  /** How many builds of each type are free, in 30 days. */
  buildQuotas: Record<BuildType, number>;
  /** What the others cost, in credits. */
  buildPrice: number;
  /** The builds that were ordered, deleted ones too. */
  buildUses: { userId: string; type: BuildType; createdAt: number; paidCredits: number }[];
}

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
  payouts: [],
  buildQuotas: { 'web-build': 50, 'cordova-build': 5, 'cordova-ios-build': 5, 'electron-build': 5 },
  buildPrice: 100,
  buildUses: [],
});

/**
 * Shared by all users, so getCapabilities spreads it into a new object instead of adding to it.
 */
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

const getAiQuota = (current: number, max: number): Quota => {
  const tomorrow = Date.now() + 24 * 3600 * 1000;
  // The limit is reached at the maximum, not beyond it: with 50 free messages, a count of 50 is
  // already the limit.
  return { current, max, limitReached: current >= max, period: '30days', resetsAt: tomorrow };
};

const monthInMs = 30 * 24 * 3600 * 1000;

function getBuildQuota({ buildUses, buildQuotas }: State, userId: string, type: BuildType): Quota {
  // Counts the free builds of this type in a sliding window: each one stops counting 30 days after
  // it was ordered. Builds paid with credits are left out, so they never use up the quota. With 5
  // free builds, the fifth makes current 5 and the sixth is refused.
  const current = buildUses.filter(
    (use) =>
      use.userId === userId &&
      use.type === type &&
      !use.paidCredits &&
      use.createdAt > Date.now() - monthInMs,
  ).length;
  const max = buildQuotas[type];
  return { current, max, limitReached: current >= max, period: '30days' };
}

/**
 * Quotas and prices are answered for the types in this list. The compiler does not notice a type
 * that is left out.
 */
const buildTypes: BuildType[] = ['web-build', 'cordova-build', 'cordova-ios-build', 'electron-build'];

const mapBuildTypes = <Value>(getValue: (type: BuildType) => Value) =>
  Object.fromEntries(buildTypes.map((type) => [type, getValue(type)]));

/** Takes a build from the user's quota or credits. */
export function payBuild(state: State, userId: string, type: BuildType, payWithCredits: boolean): void {
  // A build from the quota costs 0, so the test of the balance below lets it pass.
  const paidCredits = payWithCredits ? state.buildPrice : 0;
  const credits = state.credits.get(userId) ?? 0;
  if (paidCredits > credits) refuse(403, 'build-creation/not-enough-credits');
  // Looked up just for builds from the quota: paying with credits works after the quota is used
  // up.
  if (!payWithCredits && getBuildQuota(state, userId, type).limitReached)
    refuse(403, 'build-creation/quota-reached');
  // Reached after both refusals, so a refused build changes neither the balance nor the log.
  state.credits.set(userId, credits - paidCredits);
  // Logged for both ways of paying. The paid credits are what later keeps the build out of the
  // quota.
  state.buildUses.push({ userId, type, createdAt: Date.now(), paidCredits });
}

type Classrooms = NonNullable<Limits['capabilities']['classrooms']>;
/**
 * The starting point for teachers and students alike, so each flag has a value even where a team
 * sets just some of them.
 */
const nothingHidden: Classrooms = {
  showClassroomTab: false,
  hideSocials: false,
  hidePremiumProducts: false,
  hideAskAi: false,
  hidePlayTab: false,
  hideAnnouncements: false,
};

/** Teachers have the classrooms, and say what their students don't see. */
export function getCapabilities(state: State, userId: string): Limits['capabilities'] {
  // Comes before the search for a team, so a teacher gets the classroom tab and none of a team's
  // restrictions.
  if (isTeacher(state, userId))
    return { ...capabilities, classrooms: { ...nothingHidden, showClassroomTab: true } };
  const team = findTeamOf(state, userId);
  // The team's own settings are spread last and win. Somebody without a team gets no classrooms
  // entry at all.
  return team ? { ...capabilities, classrooms: { ...nothingHidden, ...team.classrooms } } : capabilities;
}

const getEarnings = ({ earnings }: State, userId: string): UserEarningsBalance =>
  earnings.get(userId) ?? {
    amountInMilliUSDs: 0,
    amountInCredits: 0,
    minAmountToCashoutInMilliUSDs: 20_000,
  };

export const usageHandlers: Handlers<typeof usageApi> = {
  'GET /usage': ({ userId, state }) => state.buildUses.filter((use) => use.userId === userId),
  'GET /user-earnings-balance': ({ userId, state }) => [getEarnings(state, userId)],
  'POST /user-earnings-balance/action/cash-out'({ body: { type }, userId, state }) {
    const balance = getEarnings(state, userId);
    const { amountInMilliUSDs, amountInCredits, minAmountToCashoutInMilliUSDs } = balance;
    if (type === 'credits') {
      // Any amount above zero can become credits, while a payout needs the minimum; exactly the
      // minimum is enough.
      if (amountInCredits === 0) refuse(400);
      // With the seeds, Ada's 2500 credits become 2500 + 3150 = 5650.
      state.credits.set(userId, (state.credits.get(userId) ?? 0) + amountInCredits);
    } else if (amountInMilliUSDs < minAmountToCashoutInMilliUSDs) refuse(400);
    else state.payouts.push({ userId, amountInMilliUSDs });
    // Both amounts go to zero whichever way was chosen, because they are the same earnings;
    // keeping one would let them be cashed out twice. The minimum is kept.
    state.earnings.set(userId, { ...balance, amountInMilliUSDs: 0, amountInCredits: 0 });
  },
  'GET /limits': ({ userId, state }) => ({
    capabilities: getCapabilities(state, userId),
    quotas: {
      'consumed-ai-credits': getAiQuota(state.usedAiCredits.get(userId) ?? 0, state.aiQuota),
      ...mapBuildTypes((type) => getBuildQuota(state, userId, type)),
    },
    credits: {
      userBalance: { amount: state.credits.get(userId) ?? 0 },
      prices: {
        'ai-request': { priceInCredits: state.aiPrice },
        ...mapBuildTypes(() => ({ priceInCredits: state.buildPrice })),
        ...Object.fromEntries(
          Object.entries(marketingPlanPrices).map(([id, priceInCredits]) => [id, { priceInCredits }]),
        ),
      },
    },
  }),
  'POST /upload-options/signed-url': {
    // A build is one archive and gets one URL. Other uploads get a URL for each file, in the order
    // of the files in the request.
    public: ({ body, state, siteUrl }) =>
      body.uploadType === 'build'
        ? { signedUrl: siteUrl + permitArchive(state, body.key) }
        : { signedUrls: body.files.map(({ key }) => siteUrl + permitPreviewPage(state, key)) },
  },
};
