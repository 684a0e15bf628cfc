/**
 * Uses the clients of the online services while answers come late, get lost or are errors. Afterwards, the editor must show
 * what the services have. `KELVARO_WALKS=100-199` searches for new faults.
 */
import { isDeepStrictEqual } from 'node:util';
import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { makeUser } from '@editor/account/testing/makeUser';
import { orderBuild } from '@editor/export/online/orderBuild';
import { Leaderboards } from '@editor/games/leaderboards/Leaderboards';
import { UserGames } from '@editor/games/UserGames';
import { Courses } from '@editor/home/learn/Courses';
import { getManagedTeam, ManagedTeam } from '@editor/home/team/ManagedTeam';
import { startTestServices } from '@editor/services/testing/startTestServices';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Refusal } from '../../services/handlers';
import { people } from '../../services/people';
import type { Fault } from '../../services/startServices';
import { makeState } from '../../services/state';
import { signIn } from '../../services/testing/signIn';
import { getSeeds } from './testing/RandomWalk';

const services = await startTestServices();
const { setTimeout: wait } = globalThis;
const pause = (ms: number) => new Promise((resolve) => wait(resolve, ms));

/** The same numbers for the same seed. */
function makeRandom(seed: number) {
  let state = seed + 1;
  const next = () => {
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0;
    state ^= state >>> 12;
    return (state >>> 0) / 2 ** 32;
  };
  for (let round = 0; round < 8; round++) next();
  const below = (count: number) => Math.floor(next() * count);
  return { next, below, pick: <Item>(items: readonly Item[]) => items[below(items.length)]! };
}
type Random = ReturnType<typeof makeRandom>;

interface Area {
  /** What users can do there. Rejects when they are told that it failed. */
  actions: Record<string, () => unknown>;
  getShown(): unknown;
  getStored(): unknown;
  /** Screens that couldn't load something say so, with a button to retry. */
  retry?(): Promise<unknown>;
}

const byId = <Item extends { id: string }>(items: readonly Item[]): Item[] =>
  [...items].sort((a, b) => (a.id < b.id ? -1 : 1));

const areas: Record<string, (random: Random) => Promise<Area>> = {
  async leaderboards({ pick, below }) {
    const model = new Leaderboards('ada-game-1', await signIn(services, people.ada));
    await model.listLeaderboards();
    const pickId = () => pick(model.getState().leaderboards!)?.id ?? 'none';
    return {
      actions: {
        create: () => model.createLeaderboard({ name: `New ${below(1e6)}`, sort: 'ASC' }),
        rename: () => model.updateLeaderboard(pickId(), { name: `Renamed ${below(1e6)}` }),
        delete: () => model.deleteLeaderboard(pickId()),
      },
      getShown: () => byId(model.getState().leaderboards!).map(({ id, name }) => [id, name]),
      getStored: () =>
        byId([...services.state.leaderboards.values()].map(({ leaderboard }) => leaderboard)).map(
          ({ id, name }) => [id, name],
        ),
    };
  },
  async games({ pick, below }) {
    const session = await signIn(services, people.ada);
    const model = new UserGames(makeUser({ session, loginState: 'done' }), new PreferencesStore());
    await model.fetchGames();
    const pickId = () => pick(model.store.getState().games!)?.id ?? 'none';
    return {
      retry: async () => model.store.getState().loadErrors.games && model.fetchGamesAgain(),
      actions: {
        register: () =>
          model.register({ id: `game ${below(1e6)}`, name: 'New', author: 'Ada', savedStatus: 'saved' }),
        rename: () => model.update(pickId(), { gameName: `Renamed ${below(1e6)}` }),
        reload: () => model.fetchGamesAgain(),
      },
      getShown: () => byId(model.store.getState().games!).map(({ id, gameName }) => [id, gameName]),
      getStored: () =>
        byId([...services.state.games.values()])
          .filter(({ ownerIds }) => ownerIds.includes(people.ada.id))
          .map(({ id, gameName }) => [id, gameName]),
    };
  },
  async team({ pick, below }) {
    const model = new ManagedTeam(makeUser({ session: await signIn(services, people.cleo) }));
    await model.load();
    const team = services.state.teams.get('cleo-class')!;
    return {
      retry: async () =>
        Object.values(model.store.getState().loadErrors).some(Boolean) && model.refreshMembers(),
      actions: {
        'add a room': () => model.createTeamGroup(`Room ${below(1e6)}`),
        'rename a room': () => {
          const room = pick(model.store.getState().groups!);
          return room && model.updateTeamGroup(room, `Renamed ${below(1e6)}`);
        },
        'delete a room': () => {
          const room = pick(model.store.getState().groups!);
          return room && model.deleteTeamGroup(room);
        },
        'move a student': () => {
          const { groups, members } = model.store.getState();
          const [room, student] = [pick(groups!), pick(members!)];
          return room && student && model.updateTeamMemberGroup(student, room);
        },
        reload: () => model.refreshMembers(),
      },
      getShown: () => {
        const { groups, memberships, teams } = model.store.getState();
        const isThere = (room: string) => groups!.some(({ id }) => id === room);
        const rooms = memberships!.map(({ userId, groups: ids }) => [userId, ids?.find(isThere)]);
        return [getManagedTeam({ teams })!.id, byId(groups!), rooms];
      },
      getStored: () => [
        team.id,
        byId(team.groups),
        [...team.students].map(([userId, { groups }]) => [userId, groups?.[0]]),
      ],
    };
  },
  async courses({ pick, below }) {
    const session = (await signIn(services, people.ada)) as AuthenticatedUserState['session'];
    const model = new Courses(makeUser({ session, loginState: 'done' }), new PreferencesStore());
    await model.fetchContent('first-game');
    const getTasks = (progress: { chapterId: string; completedTasks: number[] }[] = []) =>
      progress.flatMap(({ chapterId, completedTasks }) =>
        completedTasks.map((task) => `${chapterId} ${task}`),
      );
    const getContent = () => model.store.getState().contents['first-game']!;
    return {
      actions: {
        tick: () =>
          model.completeTask('first-game', {
            chapterId: pick(getContent().chapters).id,
            taskIndex: below(5),
            isDone: below(3) > 0,
          }),
        reload: () => model.fetchContent('first-game'),
      },
      getShown: () => getTasks(getContent().progress).sort(),
      getStored: () =>
        getTasks(
          services.state.courseProgress.find(({ userId }) => userId === people.ada.id)?.progress,
        ).sort(),
    };
  },
};

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue();
  // Clients wait for up to minutes until they try again.
  vi.stubGlobal('setTimeout', (act: () => void, ms = 0) => wait(act, Math.min(ms, 20)));
});
afterEach(() => {
  services.workAgain();
  vi.unstubAllGlobals();
});

const cases = Object.keys(areas).flatMap((name) => getSeeds(2).map((seed) => [name, seed] as const));
test.each(cases)('%s: walk %i ends with what the service has', async (name, seed) => {
  Object.assign(services.state, makeState());
  const random = makeRandom(seed);
  const area = await areas[name]!(random);
  const log: string[] = [];
  services.disturb(async (path): Promise<Fault | undefined> => {
    await pause(random.below(30));
    const fault =
      random.next() < 0.3
        ? random.pick<Fault>(['answer is lost', 'answer is lost', 'connection ends', new Refusal(503)])
        : undefined;
    log.push(`  ${path} ${fault instanceof Refusal ? fault.status : (fault ?? 'answers')}`);
    return fault;
  });
  for (let step = 0; step < 25; step++) {
    const action = random.pick(Object.keys(area.actions));
    log.push(action);
    await Promise.resolve(area.actions[action]!()).then(
      () => log.push(`${action}: done`),
      (error) => log.push(`${action}: ${error.message}`),
    );
  }
  services.disturb(async () => undefined);
  await area.retry?.();
  const isSettled = () => isDeepStrictEqual(area.getShown(), area.getStored());
  for (let tries = 0; tries < 100 && !isSettled(); tries++) await pause(30);
  expect(area.getShown(), log.join('\n')).toEqual(area.getStored());
});
void orderBuild;
