/*
 * Takes orders to package exported games and plays through their progress without any packaging
 * tools. "POST /build" uses up an uploaded archive, takes the payment and stores a pending build
 * with its order. No timer runs: each "GET /build/:id" counts the order down, and the last one
 * calls finish, which checks the archive and stores logs and downloads in the shared state. Every
 * route that names a build goes through getBuild, which checks its owner, and answers leave
 * through toBuild, which removes what the editor shouldn't get.
 */
import { randomUUID } from 'node:crypto';
import type { Build, BuildArtifacts, BuildType, buildApi } from '@editor/services/build';
import { unzipSync } from 'fflate';
import { type Handlers, refuse } from '../handlers';
import { type BuildFilesState, seedBuildFiles } from '../hosts/buildFiles';
import { people } from '../people';
import type { State } from '../state';
import { checkSigning, type SigningState, seedSigning, signingHandlers } from './signing';
import { payBuild } from './usage';

/**
 * A build as it is kept here. Fields added to it must also be left out in toBuild, unless the
 * editor should see them.
 */
interface StoredBuild extends Build {
  userId: string;
  /** While it is pending. */
  order?: {
    /**
     * Held in memory until finish deletes the order.
     */
    archive: Uint8Array;
    fileName: string;
    /** How often the editor still has to ask. */
    remainingPolls: number;
  };
}

interface BuildsState extends BuildFilesState, SigningState {
  /** Newest first. */
  builds: StoredBuild[];
  /** How often the editor asks until a build is done. */
  pollsUntilBuilt: number;
  /** The types whose tools don't work. */
  brokenBuildTools: Set<BuildType>;
}

const dayInMs = 24 * 3600 * 1000;

/**
 * The given fields are spread last, so they win over the defaults. With 7 days, the build was made
 * and last changed a week before the seeding.
 */
const makeOldBuild = (
  days: number,
  build: Omit<StoredBuild, 'gameId' | 'status' | 'userId'>,
): StoredBuild => ({
  gameId: 'ada-game-1',
  status: 'complete',
  createdAt: Date.now() - days * dayInMs,
  updatedAt: Date.now() - days * dayInMs,
  userId: people.ada.id,
  ...build,
});

/**
 * The order matters, as new builds are put in front: 7 days ago comes before 9. The seeded games
 * and comments refer to "ada-build-1" by its id.
 */
export const seedBuilds = (): BuildsState => ({
  builds: [
    makeOldBuild(7, { id: 'ada-build-1', type: 'web-build', s3Key: 'ada-build-1' }),
    makeOldBuild(9, { id: 'ada-build-2', type: 'cordova-build', name: 'For the fair' }),
  ],
  pollsUntilBuilt: 3,
  brokenBuildTools: new Set(),
  ...seedBuildFiles(),
  ...seedSigning(),
});

/** The file of an exported game without which its package can't be made. */
const mainFiles: Record<BuildType, string> = {
  'web-build': 'index.html',
  'cordova-build': 'config.xml',
  'cordova-ios-build': 'config.xml',
  'electron-build': 'package.json',
};

/**
 * By target, as the editor names it: the field of the build that gets the key of the download, and
 * the extension of its file.
 */
const packages: Record<string, { artifact: keyof BuildArtifacts; extension: string }> = {
  androidApk: { artifact: 'apkKey', extension: 'apk' },
  androidAppBundle: { artifact: 'aabKey', extension: 'aab' },
  winZip: { artifact: 'windowsZipKey', extension: 'zip' },
  winExe: { artifact: 'windowsExeKey', extension: 'exe' },
  macZip: { artifact: 'macosZipKey', extension: 'zip' },
  iosDevelopment: { artifact: 'iosDevelopmentIpaKey', extension: 'ipa' },
  iosAppStore: { artifact: 'iosAppStoreIpaKey', extension: 'ipa' },
  linuxAppImage: { artifact: 'linuxAppImageKey', extension: 'AppImage' },
};

/**
 * Returns null for a damaged archive, so that finish can report it as a failed build instead of
 * failing the request.
 */
function unpack(archive: Uint8Array): Record<string, Uint8Array> | null {
  try {
    return unzipSync(archive);
  } catch {
    return null;
  }
}

/** The beginning of a PNG image holds its width and height. */
const isSquare = (image: Uint8Array): boolean => {
  // The image can be a part of a larger buffer, so reading has to start at its own offset.
  const { buffer, byteOffset } = image;
  const header = new DataView(buffer, byteOffset);
  // 8 bytes of signature, 4 of length and 4 of chunk type come first, so the width is at 16 and
  // the height at 20. Both are big-endian, which is what DataView reads by default.
  return header.getUint32(16) === header.getUint32(20);
};

/** There are no tools to make packages with: what can be downloaded is the exported game, under the package's name. */
function finish(state: State, build: StoredBuild, { archive, fileName }: NonNullable<StoredBuild['order']>) {
  // Without its order, the build isn't finished again by later requests.
  delete build.order;
  // Stores the content and writes its key into the build. The key has to begin with the build's id
  // and a slash, because deleting a build finds its files by that.
  const addArtifact = (artifact: keyof BuildArtifacts, fileName: string, content: Uint8Array) => {
    build[artifact] = `${build.id}/${fileName}`;
    state.buildArtifacts.set(build[artifact], content);
  };
  const files = unpack(archive);
  const mainFile = mainFiles[build.type];
  const icon = Object.entries(files ?? {}).find(([path]) => path.endsWith('ios/icon-1024.png'))?.[1];
  // An archive without this icon passes: only one that is there and isn't square makes the build
  // fail.
  const hasWrongIcon = build.type === 'cordova-ios-build' && icon !== undefined && !isSquare(icon);
  if (hasWrongIcon) build.detectedErrors = [{ code: 'ios-app-icon-wrong-size' }];
  // The first problem wins: an unreadable archive, then a missing main file, then the tool. This
  // is false when there is none.
  const problem = !files
    ? 'The archive of the game is damaged.'
    : !files[mainFile]
      ? `The archive of the game has no ${mainFile}.`
      : (hasWrongIcon || state.brokenBuildTools.has(build.type)) && 'The packaging tool ended with code 1.';
  build.status = problem ? 'error' : 'complete';
  build.updatedAt = Date.now();
  const logs = [`${build.type} of ${build.gameId}`, `${Object.keys(files ?? {}).length} files`];
  // Written before the return below, so that a failed build has logs that tell why.
  addArtifact('logsKey', 'logs.txt', Buffer.from([...logs, problem || 'Done.'].join('\n')));
  if (problem) return;
  if (build.type === 'web-build') {
    // The files are there: without them, there would have been a problem.
    state.instantBuilds.set(build.id, files!);
    build.s3Key = build.id;
  }
  // For the target "androidApk" and the file name "game", the key ends with
  // "/androidApk/game.apk". Targets that packages doesn't know are skipped.
  for (const target of build.targets ?? []) {
    const made = packages[target];
    if (made) addArtifact(made.artifact, `${target}/${fileName}.${made.extension}`, archive);
  }
}

/**
 * Returns a copy, so the stored build keeps its owner and its order.
 */
const toBuild = ({ userId: _, order: __, ...build }: StoredBuild): Build => build;

function getBuild({ state, userId, path }: { state: State; userId: string; path: { id: string } }) {
  const build = state.builds.find(({ id }) => id === path.id) ?? refuse(404);
  return build.userId === userId ? build : refuse(403);
}

export const buildHandlers: Handlers<typeof buildApi> = {
  ...signingHandlers,
  'POST /build'({ query, body, userId, state }) {
    const { key = '', type, gameId = '', targets = '', filename = 'game', payWithCredits } = query;
    // Asks for own keys only: "toString", which every object inherits, is no type of build.
    if (!type || !Object.hasOwn(mainFiles, type)) refuse(400);
    // Each archive is built once.
    const archive = state.gameArchives.get(key) ?? refuse(404);
    // Checked before the payment, so that a refused signing costs nothing.
    if (type === 'cordova-ios-build') checkSigning(state, userId, body?.signing);
    payBuild(state, userId, type as BuildType, payWithCredits === 'true');
    // Only after the payment: if that is refused, the archive is still there for another try.
    state.gameArchives.delete(key);
    const build: StoredBuild = {
      id: randomUUID(),
      gameId,
      type: type as BuildType,
      status: 'pending',
      createdAt: Date.now(),
      updatedAt: Date.now(),
      targets: targets.split(','),
      userId,
      order: { archive, fileName: filename, remainingPolls: state.pollsUntilBuilt },
    };
    state.builds.unshift(build);
    return toBuild(build);
  },
  'GET /build': ({ query, userId, state }) =>
    state.builds.filter((build) => build.userId === userId && build.gameId === query.gameId).map(toBuild),
  'GET /build/:id'(call) {
    const build = getBuild(call);
    const { order } = build;
    // With 3 polls, the first two answers say "pending", and the third finishes the build and
    // already shows the result.
    if (order && --order.remainingPolls <= 0) finish(call.state, build, order);
    return toBuild(build);
  },
  'PATCH /build/:id'(call) {
    // Only these two can be changed, and one that isn't sent keeps its value.
    const { name, description } = call.body;
    return toBuild(
      Object.assign(getBuild(call), {
        ...(name !== undefined && { name }),
        ...(description !== undefined && { description }),
      }),
    );
  },
  'DELETE /build/:id'(call) {
    const { state } = call;
    // Checks the owner before anything is removed.
    const { id } = getBuild(call);
    state.builds = state.builds.filter((build) => build.id !== id);
    state.instantBuilds.delete(id);
    // A game that was published with this build is no longer published.
    for (const game of state.games.values()) if (game.publicWebBuildId === id) game.publicWebBuildId = null;
    // A Map allows deleting while its keys are walked through. The slash keeps "build-1" from
    // matching the files of "build-10".
    for (const key of state.buildArtifacts.keys())
      if (key.startsWith(`${id}/`)) state.buildArtifacts.delete(key);
  },
};
