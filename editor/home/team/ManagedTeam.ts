import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { keepWithUser, UserStore } from '@editor/account/UserStore';
import { createOnce, reloadIfFailed } from '@editor/services/lostAnswers';
import type { Session } from '@editor/services/makeServiceClient';
import { type CloudProject, projectApi } from '@editor/services/project';
import type { Team, TeamGroup, TeamMember, TeamMemberChanges } from '@editor/services/teams';
import { userApi } from '@editor/services/user';
import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { runInPool } from '@foundation/async/runInPool';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
import { ProductConfig } from '@foundation/ProductConfig';
import { extractWebApiError, isRefused } from '@foundation/services/WebApiError';
import { makePassword } from './makePassword';
import { sortByAge, type TeamLists } from './teamMembers';

interface TeamState extends TeamLists {
  /** The teams that the user administers. The first one is managed here. */
  teams: Team[] | null;
}

/** What a student logs in with. */
export interface NewStudent {
  email: string;
  /** Null when the service hasn't taken it. */
  password: string | null;
}

const passwordRequestsAtOnce = 4;
/** For all tries together: the teacher can't go on meanwhile. */
const longestWaitForPasswordMs = 30_000;

interface TeamCall {
  session: Session;
  path: { id: string };
}

const listTeams = async (session: Session | null): Promise<Team[]> =>
  session ? userApi('GET /team', { query: { role: 'admin' }, session }) : [];

export const getManagedTeam = ({ teams }: Pick<TeamState, 'teams'>): Team | null => teams?.[0] ?? null;

/**
 * The team of a teacher. Changes reject when the service refuses them, and do nothing while there is no team; loading
 * never rejects: the reasons are in the store.
 */
export class ManagedTeam {
  readonly store: UserStore<TeamState>;
  /** The latest moves that haven't ended, by student. */
  private readonly moves = new Map<string, Promise<unknown>>();

  constructor(user: AuthenticatedUser) {
    this.store = new UserStore<TeamState>(user, {
      teams: null,
      members: null,
      admins: null,
      memberships: null,
      groups: null,
      invitations: null,
    });
  }

  /** Returns what calls about the team have in common. */
  private getCall(): TeamCall | null {
    const session = this.store.getSession();
    const team = getManagedTeam(this.store.getState());
    return session && team && { session, path: { id: team.id } };
  }

  private change<Result>(change: Promise<Result>): Promise<Result> {
    return reloadIfFailed(change, this.refreshMembers);
  }

  /** Shows what a call has changed, unless somebody else is signed in by now. */
  private show({ session }: TeamCall, change: (state: TeamState) => Partial<TeamState>): void {
    if (this.store.getSession()?.userId === session.userId) this.store.change(change);
  }

  load = async (): Promise<void> => {
    await this.store.load('teams', listTeams);
    await Promise.all([this.refreshMembers(), this.refreshInvitations()]);
  };

  private listStudents({ session, path }: TeamCall): Promise<TeamMember[]> {
    return userApi('GET /user', { query: { teamId: path.id, memberType: 'basic' }, session });
  }

  /** Other teachers may have changed the rooms, too. */
  refreshMembers = async (): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const { session, path } = call;
    const query = { teamId: path.id };
    await Promise.all([
      this.store.reload('members', () => this.listStudents(call)),
      this.refreshAdmins(),
      this.store.reload('memberships', () => userApi('GET /team-membership', { query, session })),
      this.store.reload('groups', () => userApi('GET /team/:id/group', call)),
    ]);
  };

  refreshAdmins = async (): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const { session, path } = call;
    await this.store.reload('admins', async () =>
      sortByAge(await userApi('GET /user', { query: { teamId: path.id, memberType: 'admin' }, session })),
    );
  };

  refreshInvitations = async (): Promise<void> => {
    const call = this.getCall();
    if (call) await this.store.reload('invitations', () => userApi('GET /team/:id/invitation', call));
  };

  updateTeam = async (changes: Partial<Omit<Team, 'id'>>): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const change = userApi('PATCH /team/:id', { ...call, body: changes });
    const team = await reloadIfFailed(change, () => this.store.reload('teams', listTeams));
    this.show(call, ({ teams }) => ({ teams: teams && [team, ...teams.slice(1)] }));
  };

  createTeamGroup = async (name: string): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const knownIds = new Set(this.store.getState().groups?.map(({ id }) => id));
    const creation = createOnce(userApi('POST /team/:id/group', { ...call, body: { name } }), async () => {
      const groups = await userApi('GET /team/:id/group', call);
      return groups.find((each) => each.name === name && !knownIds.has(each.id));
    });
    const group = await this.change(creation);
    this.show(call, ({ groups }) => ({
      groups: groups && [...groups.filter(({ id }) => id !== group.id), group],
    }));
  };

  updateTeamGroup = async ({ id: groupId }: TeamGroup, name: string): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const path = { ...call.path, groupId };
    const group = await this.change(
      userApi('PATCH /team/:id/group/:groupId', { ...call, path, body: { name } }),
    );
    this.show(call, ({ groups }) => ({
      groups: groups?.map((each) => (each.id === groupId ? group : each)) ?? null,
    }));
  };

  deleteTeamGroup = async ({ id: groupId }: TeamGroup): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    await this.change(
      userApi('DELETE /team/:id/group/:groupId', { ...call, path: { ...call.path, groupId } }),
    );
    this.show(call, ({ groups }) => ({ groups: groups?.filter(({ id }) => id !== groupId) ?? null }));
  };

  /** Moves a student to a room. Quick moves wait for each other, or the slowest one would decide. */
  updateTeamMemberGroup = async ({ id: userId }: TeamMember, { id: groupId }: TeamGroup): Promise<void> => {
    const call = this.getCall();
    const { memberships } = this.store.getState();
    if (!call || !memberships) return;
    const earlier = this.moves.get(userId);
    const isThere = memberships.some((each) => each.userId === userId && each.groups?.[0] === groupId);
    if (isThere && !earlier) return;
    const request = () =>
      userApi('POST /team/:id/action/update-members', { ...call, body: [{ groupId, userId }] });
    const move = earlier ? earlier.then(request, request) : request();
    this.moves.set(userId, move);
    try {
      await this.change(move);
    } finally {
      if (this.moves.get(userId) === move) this.moves.delete(userId);
    }
    this.show(call, (state) => ({
      memberships:
        state.memberships?.map((each) => (each.userId === userId ? { ...each, groups: [groupId] } : each)) ??
        null,
    }));
  };

  /**
   * Creates accounts, and gives each a password that the teacher can hand out: the service tells nobody those that it
   * makes. Tells the user itself when that fails.
   */
  createTeamMembers = async (quantity: number): Promise<NewStudent[]> => {
    const call = this.getCall();
    if (!call) return [];
    try {
      const students = await this.createAccounts(call, quantity);
      const passwords = new Map<string, string>();
      let isAnswering = true;
      await runInPool(students, passwordRequestsAtOnce, async ({ id }) => {
        if (!isAnswering) return;
        try {
          passwords.set(id, await this.giveFirstPassword(call, id));
        } catch (error) {
          console.error('Unable to give a new student a password:', error);
          // The other students would each wait as long for nothing.
          if (!extractWebApiError(error)) isAnswering = false;
        }
      });
      return students.map(({ id, email }) => ({ email, password: passwords.get(id) ?? null }));
    } catch (error) {
      const { educationSupportEmail: email } = ProductConfig;
      showErrorBox({
        message: [
          t('An error occurred while creating the students of your plan. Please try again later.'),
          email && t('If it happens again, please report it to {email}.', { email }),
        ]
          .filter(Boolean)
          .join(' '),
        rawError: error,
        errorId: 'student-creation-error',
      });
      return [];
    }
  };

  /** When the answer gets lost, the accounts may be there nevertheless: nobody could log in with them. */
  private async createAccounts(call: TeamCall, quantity: number): Promise<TeamMember[]> {
    const before = new Set((await this.listStudents(call)).map(({ id }) => id));
    return userApi('POST /team/:id/action/batch-create-users', { ...call, body: { quantity } }).catch(
      (error) => {
        if (isRefused(error)) throw error;
        return retryIfFailed({ times: 3, backoff: { initialDelay: 1000 } }, async () => {
          const created = (await this.listStudents(call)).filter(
            ({ id, isEmailAutogenerated }) => isEmailAutogenerated && !before.has(id),
          );
          // Others may be those of another teacher, who knows their passwords.
          if (created.length !== quantity) throw error;
          return created;
        });
      },
    );
  }

  private async giveFirstPassword({ session }: TeamCall, userId: string): Promise<string> {
    const newPassword = makePassword();
    const signal = AbortSignal.timeout(longestWaitForPasswordMs);
    // A connection that was lost for a moment is back by the next try.
    await retryIfFailed({ times: 3, backoff: { initialDelay: 1000 } }, () =>
      userApi('POST /user/action/change-password', { session, body: { userId, newPassword }, signal }),
    );
    return newPassword;
  }

  /** Archives or restores accounts that the team created. */
  activateTeamMembers = async (userIds: string[], activate: boolean): Promise<void> => {
    const call = this.getCall();
    if (!call || userIds.length === 0) return;
    const { session, path } = call;
    const body = { userIds, teamId: path.id, activate };
    await this.change(userApi('POST /user/action/activate-users', { session, body }));
  };

  /** Invites an account as a student, or removes the student or the invitation. */
  setTeamMember = async (email: string, activate: boolean): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    await this.change(userApi('POST /team/:id/action/set-member', { ...call, body: { email, activate } }));
  };

  /** Makes an account a teacher of the team, or removes the teacher. */
  setTeamAdmin = async (email: string, activate: boolean): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    await this.change(userApi('POST /team/:id/action/set-admin', { ...call, body: { email, activate } }));
  };

  changeTeamMemberPassword = async (userId: string, newPassword: string): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const { session } = call;
    await userApi('POST /user/action/change-password', { session, body: { userId, newPassword } });
  };

  editUser = async (id: string, changes: TeamMemberChanges): Promise<void> => {
    const call = this.getCall();
    if (!call) return;
    const { session } = call;
    await this.change(userApi('PATCH /user/:id', { path: { id }, session, body: changes }));
  };

  listOtherUserCloudProjects = async ({ id: ownerId }: TeamMember): Promise<CloudProject[]> => {
    const session = this.store.getSession();
    return session ? projectApi('GET /user/:ownerId/project', { path: { ownerId }, session }) : [];
  };
}

export const useManagedTeam = keepWithUser((user) => new ManagedTeam(user));
