// @vitest-environment happy-dom
/**
 * Uses the clients of the online services while answers come late, get lost or are errors. Afterwards, the editor must show
 * what the services have. `KELVARO_WALKS=100-199` searches for new faults.
 */
import { isDeepStrictEqual } from 'node:util';
import { createCoreLibrary } from '@core/initialize';
import type { AuthenticatedUserState } from '@editor/account/AuthenticatedUserContext';
import { Authentication } from '@editor/account/Authentication';
import { SignedInUser } from '@editor/account/internal/SignedInUser';
import { makeUser } from '@editor/account/testing/makeUser';
import { setAccess } from '@editor/ai/AiChats';
import { followChats } from '@editor/ai/followChats';
import { makeOnlineService } from '@editor/ai/onlineService/makeOnlineService';
import { getSendingState } from '@editor/ai/operations/aiRequestStorage';
import { sendChatMessage } from '@editor/ai/operations/sendChatMessage';
import { startChatRequest } from '@editor/ai/operations/startChatRequest';
import { makeTestChats, reply } from '@editor/ai/testing/makeTestChats';
import { orderBuild } from '@editor/export/online/orderBuild';
import { Leaderboards } from '@editor/games/leaderboards/Leaderboards';
import { UserGames } from '@editor/games/UserGames';
import { Courses } from '@editor/home/learn/Courses';
import { getManagedTeam, ManagedTeam } from '@editor/home/team/ManagedTeam';
import type { AiRequest } from '@editor/services/generation';
import { startTestServices } from '@editor/services/testing/startTestServices';
import type { UserAccount } from '@editor/services/user';
import { cloudAutosaves } from '@editor/storage/cloud/CloudProjectAutosaveCache';
import { authorizeCloudProjectResources } from '@editor/storage/cloud/cloudFiles';
import { saveAsCloudProject, saveCloudProject } from '@editor/storage/cloud/saveCloudProject';
import type { SaveAsLocation, StorageQuestions } from '@editor/storage/StorageProvider';
import { PreferencesStore } from '@foundation/preferences/PreferencesStore';
import { strFromU8, unzipSync } from 'fflate';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { Refusal } from '../../services/handlers';
import { getVersionPath } from '../../services/hosts/projectFiles';
import { people } from '../../services/people';
import type { Fault } from '../../services/server';
import { makeState } from '../../services/state';
import { signIn } from '../../services/testing/signIn';
import { getSeeds } from './testing/RandomWalk';

// Neither the requests of browsers with their cookies, nor their database.
vi.mock('@foundation/files/uploads', () => ({
  // `services` is declared further down. This function reads it only when an upload runs, so the
  // mock can be set up before the services have started.
  sendBlob: async (body: Blob, url: string, { method, contentType }: Record<string, string>) => {
    // The last entry in iteration order is used, and its first element is the token. With no entry
    // at all, the destructuring throws and the upload rejects.
    const [token] = [...services.state.fileTokens].at(-1)!;
    const opened = new URL(url);
    opened.searchParams.set('vn_resource_token', token);
    return (await fetch(opened, { method, body, headers: { 'Content-Type': contentType! } })).status;
  },
}));
// The cloud area creates its project through this global, so it has to be set before a walk
// begins.
globalThis.vn = createCoreLibrary();
vi.spyOn(cloudAutosaves, 'get').mockResolvedValue(undefined);
vi.spyOn(cloudAutosaves, 'put').mockResolvedValue();
vi.spyOn(cloudAutosaves, 'remove').mockResolvedValue();
const services = await startTestServices();
/**
 * The real timer is kept here because each test replaces the global one. The replacement calls
 * `wait`, which would otherwise lead back to itself, and `pause(30)` would be cut to 20 ms.
 */
const { setTimeout: wait } = globalThis;
const pause = (ms: number) => new Promise((resolve) => wait(resolve, ms));

/** The same numbers for the same seed. */
function makeRandom(seed: number) {
  // The state stays a 32-bit integer: `| 0` wraps the sum, and `>>> 0` reads it as unsigned. The
  // largest result is (2 ** 32 - 1) / 2 ** 32, so `next` stays below 1.
  let state = seed + 1;
  const next = () => {
    state = (Math.imul(state ^ (state >>> 15), 0x2c1b3c6d) + 0x9e3779b9) | 0;
    state ^= state >>> 12;
    return (state >>> 0) / 2 ** 32;
  };
  // Neighbouring seeds start from neighbouring states. These discarded rounds mix them before a
  // number is used.
  for (let round = 0; round < 8; round++) next();
  // Gives an integer from 0 to count - 1. For an empty list, `pick` therefore reads index 0 and
  // returns undefined in spite of its type, which is why callers write `?.id ?? 'none'` or `room
  // && …`.
  const below = (count: number) => Math.floor(next() * count);
  return { next, below, pick: <Item>(items: readonly Item[]) => items[below(items.length)]! };
}
type Random = ReturnType<typeof makeRandom>;

interface Area {
  /** What users can do there. Rejects when they are told that it failed. */
  actions: Record<string, () => unknown>;
  /**
   * Compared with `getStored` by deep equality, so both must return the same shape in the same
   * order. Both are called again and again while the walk settles, so they must not change
   * anything.
   */
  getShown(): unknown;
  getStored(): unknown;
  /** Screens that couldn't load something say so, with a button to retry. */
  retry?(): Promise<unknown>;
  /** The screen lets users go on before an answer has come. */
  canOverlap?: true;
}

/** What must never happen, also on the way. */
const problems: string[] = [];

/**
 * Sorts a copy, since the lists come straight from the stores of the models. It makes the
 * comparison independent of the order in which either side keeps its items.
 */
const byId = <Item extends { id: string }>(items: readonly Item[]): Item[] =>
  [...items].sort((a, b) => (a.id < b.id ? -1 : 1));

const areas: Record<string, (random: Random) => Promise<Area>> = {
  async leaderboards({ pick, below }) {
    const model = new Leaderboards('ada-game-1', await signIn(services, people.ada));
    await model.listLeaderboards();
    // Once everything has been deleted, the id is 'none', so the walk also asks for something that
    // doesn't exist.
    const pickId = () => pick(model.getState().leaderboards!)?.id ?? 'none';
    return {
      actions: {
        create: () => model.createLeaderboard({ name: `New ${below(1e6)}`, sort: 'ASC' }),
        rename: () => model.updateLeaderboard(pickId(), { name: `Renamed ${below(1e6)}` }),
        delete: () => model.deleteLeaderboard(pickId()),
      },
      getShown: () => byId(model.getState().leaderboards!).map(({ id, name }) => [id, name]),
      // Takes the leaderboards of the whole state without filtering by game, so the comparison
      // relies on all of them belonging to 'ada-game-1'.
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
      canOverlap: true,
      // Loads again only if the last load left an error. Otherwise the walk just waits, and a
      // wrong list without an error stays wrong and fails the test.
      retry: async () => model.store.getState().loadErrors.games && model.fetchGamesAgain(),
      actions: {
        register: () =>
          model.register({ id: `game ${below(1e6)}`, name: 'New', author: 'Ada', savedStatus: 'saved' }),
        rename: () => model.update(pickId(), { gameName: `Renamed ${below(1e6)}` }),
        reload: () => model.fetchGamesAgain(),
      },
      getShown: () => byId(model.store.getState().games!).map(({ id, gameName }) => [id, gameName]),
      // The service holds the games of everyone, while the model shows those of the signed-in
      // user, hence the filter by owner.
      getStored: () =>
        byId([...services.state.games.values()])
          .filter(({ ownerIds }) => ownerIds.includes(people.ada.id))
          .map(({ id, gameName }) => [id, gameName]),
    };
  },
  async team({ pick, below }) {
    const model = new ManagedTeam(makeUser({ session: await signIn(services, people.cleo) }));
    await model.load();
    // This object belongs to the state of the current test, so it must be looked up after the
    // state was replaced. It is read again at each comparison.
    const team = services.state.teams.get('cleo-class')!;
    return {
      canOverlap: true,
      retry: async () =>
        Object.values(model.store.getState().loadErrors).some(Boolean) && model.refreshMembers(),
      actions: {
        'add a room': () => model.createTeamGroup(`Room ${below(1e6)}`),
        'rename a room': () => {
          // The room is picked from the list as shown at this moment. With overlapping actions, an
          // earlier request may already be deleting it. Without any room, the action does nothing
          // and counts as done.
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
        // A membership may still name a room that is no longer in the list. With groups ['r1'] and
        // r1 deleted, the student counts as having no room, as `ids?.find(isThere)` gives
        // undefined.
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
    // Flattens progress into one text per completed task: chapter 'intro' with tasks [0, 2]
    // becomes 'intro 0' and 'intro 2'. A user without any progress yields an empty list, and
    // sorting afterwards removes the order of ticking.
    const getTasks = (progress: { chapterId: string; completedTasks: number[] }[] = []) =>
      progress.flatMap(({ chapterId, completedTasks }) =>
        completedTasks.map((task) => `${chapterId} ${task}`),
      );
    // Read from the store at each use, because a reload can put another object there.
    const getContent = () => model.store.getState().contents['first-game']!;
    return {
      canOverlap: true,
      actions: {
        // Two out of three times the task is ticked, otherwise it is unticked. With only five task
        // indexes, the same task is often hit again, also while an earlier request for it is still
        // under way.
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
  async account({ below }) {
    const user = new SignedInUser(new Authentication(), async () => {});
    // `start` returns the function that ends it, which runs when this test is over.
    onTestFinished(user.start());
    await user.onLogin(people.ada);
    const getTexts = ({ description, donateLink }: Partial<UserAccount>) => [description, donateLink];
    return {
      actions: {
        'edit the description': () => user.onEditProfile({ description: `Text ${below(1e6)}` }),
        'edit the link': () => user.onEditProfile({ donateLink: `https://example.org/${below(1e6)}` }),
        reload: () => user.onRefreshUserProfile(),
      },
      getShown: () => getTexts(user.store.getState().profile ?? {}),
      getStored: () => getTexts(services.state.accounts.get(people.ada.id)!),
    };
  },
  async builds({ below }) {
    const session = await signIn(services, people.ada);
    const order = { gameId: 'ada-game-1', gameName: 'Game', gameVersion: '1', payWithCredits: true };
    services.state.credits.set(people.ada.id, 1e6);
    const known = new Set(services.state.builds.map(({ id }) => id));
    const ordered = new Set<string>();
    return {
      actions: {
        async order() {
          const key = `archive ${below(1e6)}`;
          // Each order has an archive of its own, so two orders are never meant to yield the same
          // build.
          services.state.gameArchives.set(key, Buffer.from(''));
          const build = await orderBuild(session, { type: 'web-build' }, { ...order, key });
          // If the answer to an order was lost, the client has to find out which build came of it.
          // Getting an id for the second time means that it picked the build of an earlier order.
          if (ordered.has(build.id)) problems.push('An older build is taken for the ordered one.');
          ordered.add(build.id);
        },
      },
      // Lists the ordered builds that the service doesn't know. `getStored` gives an empty list
      // whatever `known` holds, so the two agree when the service has every ordered build.
      getShown: () => [...ordered].filter((id) => !services.state.builds.some((build) => build.id === id)),
      getStored: () => [...known].filter(() => false),
    };
  },
  async cloud({ below }) {
    const session = (await signIn(services, people.ada)) as AuthenticatedUserState['session'];
    const user = makeUser({ session, loginState: 'done' });
    const project = vn.ProjectHelper.createNewVNRTProject();
    const place = { name: 'Moon' } as SaveAsLocation;
    const copying = { onStartSaving() {}, onMoveResources: async () => {}, mustBeFree: true };
    // Each successful save returns new metadata, which the next save has to start from. After a
    // failed one, the former metadata is used again.
    let { fileMetadata: file } = await saveAsCloudProject(user, project, place, copying);
    await authorizeCloudProjectResources(session!, file!.fileIdentifier);
    const questions = {
      // Nobody else saves this project. A question means that the client took its own save, whose
      // answer was lost, for that of another person. Answering true lets the walk go on, and the
      // test fails at its end.
      showConfirmation: async () => {
        problems.push('The user is asked about their own save.');
        return true;
      },
    } as unknown as StorageQuestions;
    // Follows the service's current version to its zip file, and reads the description from the
    // first entry in it.
    const readStored = () => {
      const { id, currentVersion } = services.state.projects.get(file!.fileIdentifier)!;
      const { content } = services.state.projectFiles.get(getVersionPath(id, currentVersion!))!;
      return JSON.parse(strFromU8(Object.values(unzipSync(content))[0]!)).properties.description;
    };
    return {
      actions: {
        async save() {
          // The description changes before the save, so after a failure the project is ahead of
          // the service until `retry` saves it.
          project.setDescription(`Text ${below(1e6)}`);
          const saved = await saveCloudProject(user, project, file!, {}, questions);
          // Checked as soon as the save resolves, since a later save would hide that this one had
          // stored something else.
          if (readStored() !== project.getDescription()) problems.push('What is said to be saved is not.');
          file = saved.fileMetadata;
        },
      },
      retry: async () => {
        file = (await saveCloudProject(user, project, file!, {}, questions)).fileMetadata;
      },
      getShown: () => project.getDescription(),
      getStored: readStored,
    };
  },
  async chats({ below }) {
    const { chats, stop } = makeTestChats(() => reply('Nobody asks this model.'));
    stop();
    const session = await signIn(services, people.ada);
    const service = makeOnlineService(session);
    // The requests of these chats go to the simulated online service instead of the test model, so
    // that they meet its faults.
    chats.getService = async () => service;
    setAccess(chats, 'online service', session.userId);
    onTestFinished(followChats(chats));
    const aiRequestId = (await startChatRequest(chats, { userRequest: 'Hello' }))!;
    const getShown = () => chats.store.getState().aiRequests.get(aiRequestId)!;
    const getStored = () => services.state.chats.get(aiRequestId)!.request;
    const isWorking = () => getShown().status === 'working';
    let userMessage = '';
    // Reads `userMessage` when it is called, so a retry sends the text of the last attempt again.
    const send = () => sendChatMessage(chats, { aiRequestId, userMessage });
    const getTexts = ({ output }: AiRequest) => output.map((item) => JSON.stringify(item));
    return {
      actions: {
        async send() {
          // The field is disabled meanwhile.
          for (let tries = 0; tries < 100 && isWorking(); tries++) await pause(10);
          userMessage = `Text ${below(1e6)}`;
          await send();
          // The quotes belong to the search: without them, 'Text 12' would also be found in 'Text
          // 123'. This is skipped if `send` rejects.
          const sent = getTexts(getStored()).filter((text) => text.includes(`"${userMessage}"`));
          if (sent.length > 1) problems.push('A message was sent twice.');
        },
      },
      // What couldn't be sent stays in the field.
      retry: async () => getSendingState(chats.store.getState(), aiRequestId).lastSendError && send(),
      getShown: () => getTexts(getShown()),
      getStored: () => getTexts(getStored()),
    };
  },
};

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockReturnValue();
  // The simulated browser reports each failed request there.
  for (const stream of [process.stdout, process.stderr]) vi.spyOn(stream, 'write').mockReturnValue(true);
  // Emptied in place, because the areas push to this same array.
  problems.length = 0;
  // Clients wait for up to minutes until they try again.
  vi.stubGlobal('setTimeout', (act: () => void, ms = 0) => wait(act, Math.min(ms, 20)));
});
afterEach(() => {
  // Needed for tests that fail before they switch the faults off themselves: the next test sets up
  // its area with the same services.
  services.workAgain();
  vi.unstubAllGlobals();
});

/**
 * By default this makes seeds 1 and 2 for each of the eight areas, so 16 walks. With
 * `KELVARO_WALKS=100-199` it makes 800.
 */
const cases = Object.keys(areas).flatMap((name) => getSeeds(2).map((seed) => [name, seed] as const));
test.each(cases)('%s: walk %i ends with what the service has', async (name, seed) => {
  // The page knows what it has uploaded for chats.
  const { aiUserContents } = services.state;
  // Copies into the existing object instead of replacing it, so whatever holds a reference to the
  // state sees the fresh content.
  Object.assign(services.state, makeState(), { aiUserContents });
  const random = makeRandom(seed);
  // Must come after the state is renewed, as areas keep references into it, and before the faults
  // begin, so that signing in and the first load succeed.
  const area = await areas[name]!(random);
  const log: string[] = [];
  const running: Promise<unknown>[] = [];
  services.disturb(async (path): Promise<Fault | undefined> => {
    await pause(random.below(30));
    // Of all requests, 30% get a fault: 15% lose their answer, as it is listed twice, and 7.5%
    // each get a cut connection or a 503. Actions draw from the same random numbers, so the order
    // in which requests arrive also affects the walk.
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
    // A rejection is a legitimate outcome here and is only logged, so `Promise.all` below never
    // rejects. An action that throws before returning a promise does fail the test.
    const work = Promise.resolve(area.actions[action]!()).then(
      () => log.push(`${action}: done`),
      (error) => log.push(`${action}: ${error.message}`),
    );
    running.push(work);
    // Where actions may overlap, the walk goes on without waiting in 30% of the steps. Elsewhere
    // it waits for each action, and no random number is drawn.
    if (!area.canOverlap || random.next() < 0.7) await Promise.all(running);
  }
  await Promise.all(running);
  // From here on the services answer without faults or delays, so a client that recovers properly
  // has every chance to catch up.
  services.disturb(async () => undefined);
  const isSettled = () => isDeepStrictEqual(area.getShown(), area.getStored());
  // Gives background retries at least 3 seconds in all, and presses the area's retry button after
  // each pause. A retry that rejects now fails the test.
  for (let tries = 0; tries < 100 && !isSettled(); tries++) {
    await pause(30);
    await area.retry?.();
  }
  // `toEqual` ignores properties that are undefined, unlike `isDeepStrictEqual`. A difference of
  // that kind uses up all the tries above but still passes.
  expect(area.getShown(), log.join('\n')).toEqual(area.getStored());
  expect(problems, log.join('\n')).toEqual([]);
});
