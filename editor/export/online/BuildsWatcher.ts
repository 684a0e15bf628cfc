/*
 * Polls the build service for pending builds and reports each answer through callbacks. Each build
 * gets its own loop, and all loops share the current watch object as their token: starting another
 * watch or stopping replaces it, and a loop that no longer finds its own object ends.
 */
import { type Build, buildApi } from '@editor/services/build';
import type { Session } from '@editor/services/makeServiceClient';
import { delay } from '@foundation/async/delay';
import { extractWebApiError, NotLoggedInError } from '@foundation/services/WebApiError';
import { getBuildClock } from './buildClock';

const interval = { one: 1500, several: 5000 };
const longestBuildMs = 30 * 60_000;

/**
 * A build created 40 minutes ago still counts if it was updated 5 minutes ago, as the caller
 * accepts either time. A missing time is not recent.
 */
const isRecent = (time: number | undefined): boolean =>
  time !== undefined && time >= getBuildClock() - longestBuildMs;

interface BuildsToWatch {
  builds: readonly Build[];
  /** The watch ends with it. */
  session: Session;
  /**
   * Called after each successful poll, even when nothing has changed.
   */
  onBuildUpdated(build: Build): void;
  /** Somebody has deleted it. */
  onBuildDeleted(build: Build): void;
}

/** Follows pending builds until the service has finished them. */
export class BuildsWatcher {
  private watch: BuildsToWatch | null = null;

  /** Ends an earlier watch. */
  start(watch: BuildsToWatch): void {
    this.watch = watch;
    const intervalMs = watch.builds.length > 1 ? interval.several : interval.one;
    for (const build of watch.builds) {
      if (build.status !== 'pending') continue;
      if (isRecent(build.createdAt) || isRecent(build.updatedAt)) void this.follow(watch, build, intervalMs);
      else console.info("Ignoring a build for polling as it's too old and still pending", build.id);
    }
  }

  stop(): void {
    this.watch = null;
  }

  private async follow(watch: BuildsToWatch, pending: Build, intervalMs: number): Promise<void> {
    for (;;) {
      try {
        const build = await buildApi('GET /build/:id', {
          path: { id: pending.id },
          session: watch.session,
        });
        // Stopping does not cancel a request under way, so its late answer has to be dropped here.
        if (this.watch !== watch) return;
        watch.onBuildUpdated(build);
        if (build.status !== 'pending') return;
      } catch (error) {
        if (extractWebApiError(error)?.status === 404) {
          if (this.watch === watch) watch.onBuildDeleted(pending);
          return;
        }
        // Without a login further polls would fail too. Other errors fall through to the delay and
        // are tried again.
        if (error instanceof NotLoggedInError) return;
        // The connection may come back.
        console.warn('Error while watching build progress:', error);
      }
      await delay(intervalMs);
      if (this.watch !== watch) return;
    }
  }
}
