/*
 * Loads the saves of one cloud project page by page, keeps them merged in a store that views
 * subscribe to, and renames them. Both loaders go through load, which merges the page into the
 * list and then fetches the profiles of authors not known yet. A failed load ends up as a message
 * in the store, while a failed rename is left to the caller. The stored nextPage is what lets
 * loadOlder continue, so the first page has to come first.
 */
import type { AuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { getUserPublicProfilesByIds } from '@editor/account/users/publicProfiles';
import { reloadIfFailed } from '@editor/services/lostAnswers';
import { type CloudProjectVersion, projectApi } from '@editor/services/project';
import type { UserPublicProfile } from '@editor/services/user';
import { getSession } from '@editor/storage/cloud/openCloudProject';
import { type MessageDescriptor, msg } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { extractWebApiError } from '@foundation/services/WebApiError';

const versionsPerPage = 15;
export const projectVersionLabelMaxLength = 50;

interface VersionHistoryState {
  /** Newest first. Null until the first page has arrived. */
  versions: CloudProjectVersion[] | null;
  nextPage: string | null;
  error: MessageDescriptor | null;
  /** Who saved them, by id. Unknown users are missing. */
  authors: Record<string, UserPublicProfile>;
}

/**
 * An entry of the page replaces the listed one with the same id, which is how a name changed
 * elsewhere gets in. The result is a new array, and the inputs stay as they are.
 */
export function mergeVersions(
  listed: readonly CloudProjectVersion[],
  page: readonly CloudProjectVersion[],
): CloudProjectVersion[] {
  const ids = new Set(page.map(({ id }) => id));
  return [...listed.filter(({ id }) => !ids.has(id)), ...page].sort(
    (a, b) => Date.parse(b.createdAt) - Date.parse(a.createdAt),
  );
}

/** By the user's own days, newest first. */
export function groupByDay(
  versions: readonly CloudProjectVersion[],
): { day: number; versions: CloudProjectVersion[] }[] {
  const groups = new Map<number, CloudProjectVersion[]>();
  for (const version of versions) {
    // setHours returns the timestamp of local midnight, which serves as the key: 00:01 and 23:59
    // of 2 March both give 2 March 00:00.
    const day = new Date(version.createdAt).setHours(0, 0, 0, 0);
    groups.set(day, [...(groups.get(day) ?? []), version]);
  }
  // A Map keeps insertion order, so the days come newest first only because the versions were
  // passed that way. Nothing is sorted here.
  return [...groups].map(([day, ofDay]) => ({ day, versions: ofDay }));
}

/** The saves of one cloud project, as far as they were loaded. */
export class VersionHistory {
  readonly store = new Store<VersionHistoryState>({
    versions: null,
    nextPage: null,
    error: null,
    authors: {},
  });

  constructor(
    private readonly user: AuthenticatedUser,
    readonly projectId: string,
  ) {}

  /** Loads what is new. */
  loadLatest = (): Promise<void> => this.load(null);
  /**
   * While nextPage is null, this asks for the first page again, as loadLatest does.
   */
  loadOlder = (): Promise<void> => this.load(this.store.getState().nextPage);

  private async load(nextPage: string | null): Promise<void> {
    this.store.update({ error: null });
    try {
      const page = await projectApi('GET /project/:id/version', {
        path: { id: this.projectId },
        query: { goal: 'history', perPage: versionsPerPage },
        session: await getSession(this.user),
        ...(nextPage && { nextPage }),
      });
      // Merges into the state at the time of the answer, not of the request. With two pages listed
      // and the third one next, reloading the first page leaves the third one next.
      this.store.update(({ versions, nextPage: known }) => ({
        versions: mergeVersions(versions ?? [], page.items),
        // After a save, the first page comes again: the older ones are still listed.
        nextPage: versions && !nextPage ? known : page.nextPage,
      }));
      await this.loadAuthors();
    } catch (error) {
      console.error('An error occurred while fetching project versions:', error);
      // A refusal for lack of rights gets its own message, since trying again with the same
      // account would not help.
      const isForbidden = extractWebApiError(error)?.status === 403;
      this.store.update({
        error: isForbidden
          ? msg(
              "You don't have the rights to access the version history of this project. Are you connected with the right account?",
            )
          : msg('Could not load the project versions. Verify your internet connection or try again later.'),
      });
    }
  }

  /** The history is also of use without their names. */
  private async loadAuthors(): Promise<void> {
    const { versions, authors } = this.store.getState();
    // The set asks once for an author of several versions. An id without a profile stays out of
    // authors, so the next load asks for it again.
    const ids = new Set(versions?.flatMap(({ userId }) => (userId && !authors[userId] ? [userId] : [])));
    if (ids.size === 0) return;
    try {
      const found = await getUserPublicProfilesByIds([...ids]);
      this.store.update((state) => ({ authors: { ...state.authors, ...found } }));
    } catch (error) {
      console.error('Unable to load who saved the versions:', error);
    }
  }

  /** Rejects when the service refuses. */
  async rename({ id }: CloudProjectVersion, label: string): Promise<void> {
    const call = { path: { id: this.projectId, versionId: id }, session: await getSession(this.user) };
    // Trimmed before it is cut, so that leading spaces don't use up the 50 characters.
    const body = { label: label.trim().slice(0, projectVersionLabelMaxLength) };
    // Takes over only the label. With null, or an id that isn't listed, the entries stay as they
    // are.
    const show = (renamed: CloudProjectVersion | null) =>
      this.store.update(({ versions }) => ({
        versions: versions?.map((version) =>
          version.id === renamed?.id ? { ...version, label: renamed.label } : version,
        ),
      }));
    const renaming = projectApi('PATCH /project/:id/version/:versionId', { ...call, body });
    // A function, so the version is not read back unless the helper calls it. It shares the path
    // and the session with the renaming.
    const reload = async () => show(await projectApi('GET /project/:id/version/:versionId', call));
    show(await reloadIfFailed(renaming, reload));
  }
}
