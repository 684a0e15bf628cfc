/*
 * Keeps accounts with their badges, notifications and public profiles, and answers the requests
 * about them. Handlers that read or change an account go through getOwnAccount, which refuses
 * other people's ids before it looks anything up. Names are checked by the same function at
 * sign-up and at a change, and badges are given through addBadge, which also pays their reward
 * into the shared credits. Course and team handlers are merged into the same table.
 */
import { randomUUID } from 'node:crypto';
import type {
  Achievement,
  Badge,
  FollowCheck,
  Recommendation,
  UserAccount,
  UserNotification,
  UserPublicProfile,
  userApi,
} from '@editor/services/user';
import { type Handlers, refuse } from '../handlers';
import { people } from '../people';
import type { State } from '../state';
import { courseProgressHandlers } from './learning';
import { isTeacherOf, teamHandlers } from './teams';

/**
 * Most of these maps have the user's id as key; communityMembers is the exception, with names or
 * e-mail addresses.
 */
interface AccountsState {
  accounts: Map<string, UserAccount>;
  badges: Map<string, Badge[]>;
  achievements: Achievement[];
  /** Newest first. */
  notifications: Map<string, UserNotification[]>;
  recommendations: Recommendation[];
  /** Who has an account elsewhere, in lower case, and whether they follow the maker there. */
  communityMembers: Record<Community, Map<string, boolean>>;
}

/**
 * These are the keys of communityMembers, so a new community also needs an entry in the seeds.
 */
type Community = 'github' | 'twitter' | 'youtube' | 'tiktok' | 'discord' | 'forum';

/**
 * The given account is spread last, so whatever else the body of a sign-up brings replaces the
 * defaults. The seeds set a fixed creation date on top of this.
 */
const makeAccount = (account: Pick<UserAccount, 'id' | 'email' | 'username'>): UserAccount => ({
  createdAt: Date.now(),
  isCreator: true,
  getGameStatsEmail: false,
  getNewsletterEmail: false,
  ...account,
});

export const seedAccounts = (): AccountsState => ({
  accounts: new Map(
    Object.values(people).map(({ id, email, username }) => [
      id,
      { ...makeAccount({ id, email, username }), createdAt: Date.parse('2024-03-01') },
    ]),
  ),
  badges: new Map([
    [
      people.ada.id,
      [{ achievementId: 'trivial_first-event', seen: true, unlockedAt: '2024-03-02T10:00:00Z' }],
    ],
  ]),
  achievements: [
    {
      id: 'trivial_first-event',
      nameByLocale: { en: 'First event' },
      descriptionByLocale: { en: 'Added a first event to a game.' },
      shortDescriptionByLocale: { en: 'Add an event' },
    },
    {
      id: 'trivial_first-behavior',
      nameByLocale: { en: 'First behavior' },
      descriptionByLocale: { en: 'Added a first behavior to an object.' },
      shortDescriptionByLocale: { en: 'Add a behavior' },
    },
    {
      id: 'github-star',
      nameByLocale: { en: 'Star on GitHub' },
      descriptionByLocale: { en: 'Gave the repository a star.' },
      shortDescriptionByLocale: { en: 'Star the repository' },
      rewardValueInCredits: 50,
    },
    ...['Twitter follow', 'TikTok follow', 'YouTube subscription'].map((name) => ({
      id: name.toLowerCase().replace(' ', '-'),
      nameByLocale: { en: name },
      descriptionByLocale: { en: `Has a ${name}.` },
      shortDescriptionByLocale: { en: `Follow us: ${name}` },
      rewardValueInCredits: 20,
    })),
  ],
  notifications: seedNotifications(),
  recommendations: [],
  communityMembers: {
    github: makeMembers(),
    twitter: makeMembers(),
    youtube: makeMembers(),
    tiktok: makeMembers(),
    discord: makeMembers(),
    // Its accounts go by their e-mail address.
    forum: new Map([[people.ada.email, true]]),
  },
});

function seedNotifications(): AccountsState['notifications'] {
  const [game, hourMs] = [{ gameId: 'ada-game-1', gameName: 'Rooftop Robots' }, 3_600_000];
  // A higher index makes an older notification, 20 hours for each step: index 0 is 20 hours old
  // and index 3 is 80. The lists below go up by index, which keeps them newest first. From index 3
  // on they count as seen.
  const make = (type: string, data: object, index: number): UserNotification => ({
    id: `${type}-${index}`,
    type,
    data: { ...data },
    createdAt: Date.now() - (index + 1) * 20 * hourMs,
    seenAt: index > 2 ? Date.now() : null,
  });
  const comment = 'The jump feels great, but the last level is too hard.';
  return new Map([
    [
      people.ada.id,
      [
        make('one-game-feedback-received', { ...game, playerName: 'Ben', comment }, 0),
        make('multiple-game-feedback-received', { ...game, count: 4 }, 1),
        make('game-sessions-achievement', { ...game, gameCount: 1, sessionsCount: 1000 }, 2),
        make('game-sessions-achievement', { gameCount: 2, allGames: true, sessionsCount: 5000 }, 3),
      ],
    ],
    [people.ben.id, [make('team-invitation', { teamId: 'cleo-class', inviterEmail: people.cleo.email }, 0)]],
  ]);
}

/** Ada follows the maker everywhere; Ben has accounts, but follows nobody. */
const makeMembers = () =>
  new Map([
    ['ada', true],
    ['ben', false],
  ]);

/**
 * Upper and lower case make no difference. The user's own account does not count, so they can keep
 * their name or change just its case; without a userId, any account with the name counts.
 */
function isUsernameTaken({ accounts }: State, username: string, userId?: string | null): boolean {
  const taken = [...accounts.values()].find(
    (other) => other.username?.toLowerCase() === username.toLowerCase(),
  );
  return !!taken && taken.id !== userId;
}

function checkUsername(state: State, username: string | null | undefined, userId: string): void {
  // No name, or an empty one, is accepted without a check. Changes to other fields of an account
  // rely on this, as they bring no username.
  if (!username) return;
  // From 1 to 30 letters, digits, underscores or hyphens. The shape is tested before the search,
  // so a malformed name gets 400 and not 409.
  if (!/^[\w-]{1,30}$/.test(username)) refuse(400, 'auth/malformed-username');
  if (isUsernameTaken(state, username, userId)) refuse(409, 'auth/username-used');
}

/** Returns the account that somebody may change: their own. */
function getOwnAccount(state: State, id: string, userId: string): UserAccount {
  // Comes before the lookup, so another user's id gives 403 whether or not it has an account. A
  // 404 means that the caller has no account yet.
  if (id !== userId) refuse(403);
  return state.accounts.get(id) ?? refuse(404);
}

/**
 * Gives a badge once and pays its reward at the same time. A second try is refused before anything
 * changes, so the reward cannot be paid twice.
 */
function addBadge(state: State, userId: string, achievementId: string): Badge {
  const owned = state.badges.get(userId) ?? [];
  if (owned.some((badge) => badge.achievementId === achievementId)) refuse(409);
  const badge = { achievementId, seen: false, unlockedAt: new Date().toISOString() };
  state.badges.set(userId, [...owned, badge]);
  // "github-star" brings 50 credits. An achievement without a reward, or an id that is not in the
  // list, brings 0 and still becomes a badge.
  const reward = state.achievements.find(({ id }) => id === achievementId)?.rewardValueInCredits ?? 0;
  state.credits.set(userId, (state.credits.get(userId) ?? 0) + reward);
  return badge;
}

/** Gives the badge to whoever follows the maker. */
const checkFollow =
  (
    community: Community,
    achievementId: string,
    missing: string,
    getName: (account: UserAccount) => string | undefined,
  ) =>
  ({ path, userId, state }: { path: { id: string }; userId: string; state: State }): FollowCheck => {
    // Members are stored in lower case, so the name is lowered as well. An account without a name
    // for this community looks up an empty one, which ends as "user-not-found".
    const name = getName(getOwnAccount(state, path.id, userId))?.toLowerCase() ?? '';
    const isFollowing = state.communityMembers[community].get(name);
    // Undefined means that there is no such member, and false that the member does not follow.
    // They get different codes, so this test has to come before the one for falsy values.
    if (isFollowing === undefined) return { code: `${achievementId}/user-not-found` };
    if (!isFollowing) return { code: `${achievementId}/${missing}` };
    // Found out before addBadge runs, for two reasons: addBadge would refuse a second badge with
    // 409, and the answer has to tell a new badge from an old one. The first success gives
    // "github-star/badge-given", the next "github-star/badge-already-given".
    const isOwned = state.badges.get(userId)?.some((badge) => badge.achievementId === achievementId);
    if (!isOwned) addBadge(state, userId, achievementId);
    return { code: `${achievementId}/${isOwned ? 'badge-already-given' : 'badge-given'}` };
  };

/**
 * Picks the two public fields by name, so the e-mail address and whatever else an account holds
 * stay out of public answers.
 */
const toPublicProfile = ({ id, username }: UserAccount): UserPublicProfile => ({ id, username });

export const userHandlers: Handlers<typeof userApi> = {
  'POST /user'({ body, userId, state }) {
    // An account can be made just for the caller's own id, and once.
    if (body.id !== userId) refuse(403);
    if (state.accounts.has(userId)) refuse(409);
    checkUsername(state, body.username, userId);
    // An empty username is stored as null, so that it does not take part in searches for names.
    state.accounts.set(userId, makeAccount({ ...body, username: body.username || null }));
  },
  'GET /user/:id': ({ path, userId, state }) => getOwnAccount(state, path.id, userId),
  'PATCH /user/:id'({ path, body, userId, state }) {
    // Teachers may name their students, and nothing else.
    const isNaming = Object.keys(body).every((field) => field === 'username' || field === 'fullName');
    // A teacher who names a student passes as the student in the next line. In any other case the
    // caller's own id is used, and getOwnAccount refuses an account that is not theirs. One more
    // field in the body is enough to lose the teacher's right.
    const ownerId = isNaming && isTeacherOf(state, userId, path.id) ? path.id : userId;
    const account = getOwnAccount(state, path.id, ownerId);
    // Compares with the account being changed, not with the caller: a teacher can send a student's
    // present name again without a conflict.
    checkUsername(state, body.username, path.id);
    // Changes the stored account itself, so no write back to the map is needed.
    return Object.assign(account, body);
  },
  'DELETE /user/:id'({ path, userId, state }) {
    // The refusals come from this call, before anything is deleted.
    const { id } = getOwnAccount(state, path.id, userId);
    state.accounts.delete(id);
    // The identity goes together with the account.
    state.identities.delete(id);
  },
  'POST /user/:id/action/update-github-star': checkFollow(
    'github',
    'github-star',
    'repository-not-starred',
    ({ githubUsername }) => githubUsername,
  ),
  'POST /user/:id/action/update-twitter-follow': checkFollow(
    'twitter',
    'twitter-follow',
    'account-not-followed',
    ({ communityLinks }) => communityLinks?.twitterUsername,
  ),
  'POST /user/:id/action/update-youtube-subscription': checkFollow(
    'youtube',
    'youtube-subscription',
    'channel-not-subscribed',
    ({ communityLinks }) => communityLinks?.youtubeUsername,
  ),
  'POST /user/:id/action/update-tiktok-follow': checkFollow(
    'tiktok',
    'tiktok-follow',
    'account-not-followed',
    ({ communityLinks }) => communityLinks?.tiktokUsername,
  ),
  'POST /user/:id/action/update-discord-role'({ path, userId, state }) {
    const { discordUsername = '' } = getOwnAccount(state, path.id, userId);
    // Asks whether the member exists, not whether they follow: "ben" is stored with false and
    // still passes. Without a Discord name the empty default is not found.
    if (!state.communityMembers.discord.has(discordUsername.toLowerCase()))
      refuse(400, 'discord-role-update/discord-user-not-found');
  },
  'POST /user/:id/action/update-discourse-group'({ path, userId, state }) {
    const { email } = getOwnAccount(state, path.id, userId);
    // The forum's members go by e-mail address, and the address is compared as it is, without
    // lowering its case.
    if (!state.communityMembers.forum.has(email))
      refuse(400, 'discourse-group-update/discourse-user-not-found');
  },
  'GET /user/:id/badge': { public: ({ path, state }) => state.badges.get(path.id) ?? [] },
  'POST /user/:id/badge'({ path, body, userId, state }) {
    if (path.id !== userId) refuse(403);
    return addBadge(state, userId, body.achievementId);
  },
  'PATCH /user/:id/badge'({ path, body, userId, state }) {
    if (path.id !== userId) refuse(403);
    for (const { achievementId, seen } of body) {
      // Badges that the user does not have are skipped without an error, and the rest of the list
      // is still handled. The badge found is the stored one, so setting its field is enough.
      const badge = state.badges.get(userId)?.find((each) => each.achievementId === achievementId);
      if (badge) badge.seen = seen;
    }
  },
  'GET /achievement': { public: ({ state }) => state.achievements },
  'GET /user-public-profile': {
    public: ({ query, state }) =>
      Object.fromEntries(
        (query.id ?? '').split(',').flatMap((id) => {
          // Ids come separated by commas. One without an account is left out of the answer, so
          // callers may get fewer profiles than they asked for.
          const account = state.accounts.get(id);
          return account ? [[id, toPublicProfile(account)]] : [];
        }),
      ),
  },
  'GET /user-public-profile/search': {
    // Finds the text anywhere in a name, in either case. An empty search matches each account that
    // has a username; accounts without one are not found.
    public: ({ query, state }) =>
      [...state.accounts.values()]
        .filter(({ username }) => username?.toLowerCase().includes((query.username ?? '').toLowerCase()))
        .map(toPublicProfile),
  },
  'GET /notification': ({ userId, state }) => state.notifications.get(userId) ?? [],
  'POST /user/action/generate-custom-auth-token'({ userId, state }) {
    const customAuthToken = randomUUID();
    // The token leads back to the user, and asking again adds another one.
    state.websiteTokens.set(customAuthToken, userId);
    return { customAuthToken };
  },
  'POST /notification/action/mark-as-seen'({ body, userId, state }) {
    const own = state.notifications.get(userId) ?? [];
    // The body has one of two forms: a list of notifications, or the one to start from. This stays
    // null for the list.
    const first = 'afterNotification' in body ? body.afterNotification.notificationId : null;
    // Notifications are newest first, so the slice takes the named one and all older ones: naming
    // the second of four marks the second, third and fourth. Ids from a list are looked for among
    // the user's own, so other people's have no effect.
    const seen =
      'notifications' in body
        ? own.filter(({ id }) => body.notifications.some(({ notificationId }) => notificationId === id))
        : own.slice(own.findIndex(({ id }) => id === first));
    // Keeps the time at which a notification was first seen when it is marked again.
    for (const notification of seen) notification.seenAt ??= Date.now();
  },
  ...courseProgressHandlers,
  ...teamHandlers,
  'GET /recommendation': { public: ({ state }) => state.recommendations },
  'GET /username-availability/:username': {
    // No user is passed, so a name counts as taken even when it belongs to whoever asks.
    public: ({ path: { username }, state }) => ({ username, isAvailable: !isUsernameTaken(state, username) }),
  },
};
