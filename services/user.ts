/*
 * Answers the requests about accounts, badges, achievements and notifications from maps in the
 * shared state. Requests that read or change an account first pass an ownership check, and those
 * that set a username then check its form and uniqueness, before anything is written. Handlers
 * marked public take no user id.
 */
import type {
  Achievement,
  Badge,
  Recommendation,
  UserAccount,
  UserNotification,
  userApi,
} from '@editor/services/user';
import { type Handlers, refuse } from './handlers';
import { people } from './people';
import type { State } from './state';

interface AccountsState {
  accounts: Map<string, UserAccount>;
  badges: Map<string, Badge[]>;
  achievements: Achievement[];
  /** Newest first. */
  notifications: Map<string, UserNotification[]>;
  recommendations: Recommendation[];
}

/**
 * The given fields are spread last, so they win over the defaults.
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
  badges: new Map([[people.ada.id, [{ achievementId: 'trivial_first-event', seen: true }]]]),
  achievements: [
    {
      id: 'trivial_first-event',
      nameByLocale: { en: 'First event' },
      descriptionByLocale: { en: 'Added a first event to a game.' },
      shortDescriptionByLocale: { en: 'Add an event' },
    },
    {
      id: 'github-star',
      nameByLocale: { en: 'Star on GitHub' },
      descriptionByLocale: { en: 'Gave the repository a star.' },
      shortDescriptionByLocale: { en: 'Star the repository' },
      rewardValueInCredits: 50,
    },
  ],
  notifications: new Map(),
  recommendations: [],
});

/**
 * Ignores case: if one user is "Ada", "ada" is taken for everybody else, but free for that user
 * when their id is passed. Accounts without a username never match.
 */
export function isUsernameTaken({ accounts }: State, username: string, userId?: string | null): boolean {
  const taken = [...accounts.values()].find(
    (other) => other.username?.toLowerCase() === username.toLowerCase(),
  );
  return !!taken && taken.id !== userId;
}

function checkUsername(state: State, username: string | null | undefined, userId: string): void {
  // An absent or empty name means that none is being set, so there is nothing to check.
  if (!username) return;
  if (!/^[\w-]{1,30}$/.test(username)) refuse(400, 'auth/malformed-username');
  if (isUsernameTaken(state, username, userId)) refuse(409, 'auth/username-used');
}

/** Returns the account that somebody may change: their own. */
function getOwnAccount(state: State, id: string, userId: string): UserAccount {
  // Ownership is checked first, so a foreign id gets 403 whether or not such an account exists.
  if (id !== userId) refuse(403);
  return state.accounts.get(id) ?? refuse(404);
}

export const userHandlers: Handlers<typeof userApi> = {
  'POST /user'({ body, userId, state }) {
    if (body.id !== userId) refuse(403);
    checkUsername(state, body.username, userId);
    // checkUsername lets an empty name pass; it is stored as null, the one form for having no
    // username.
    state.accounts.set(userId, makeAccount({ ...body, username: body.username || null }));
  },
  'GET /user/:id': ({ path, userId, state }) => getOwnAccount(state, path.id, userId),
  'PATCH /user/:id'({ path, body, userId, state }) {
    const account = getOwnAccount(state, path.id, userId);
    checkUsername(state, body.username, userId);
    // Changes the stored object in place, so the map needs no new entry.
    return Object.assign(account, body);
  },
  'DELETE /user/:id'({ path, userId, state }) {
    const { id } = getOwnAccount(state, path.id, userId);
    state.accounts.delete(id);
    // The identity goes with the account, under the same id.
    state.identities.delete(id);
  },
  'GET /user/:id/badge': { public: ({ path, state }) => state.badges.get(path.id) ?? [] },
  'GET /achievement': { public: ({ state }) => state.achievements },
  'GET /notification': ({ userId, state }) => state.notifications.get(userId) ?? [],
  'GET /recommendation': { public: ({ state }) => state.recommendations },
  'GET /username-availability/:username': {
    // Without a user id, the caller's own current name is reported as unavailable too.
    public: ({ path: { username }, state }) => ({ username, isAvailable: !isUsernameTaken(state, username) }),
  },
};
