import { retryIfFailed } from '@foundation/async/retryIfFailed';
import { isRefused } from '@foundation/services/WebApiError';

/** Creates something once. When the answer gets lost, the service may have it nevertheless: `find` looks for it. */
export async function createOnce<Item>(
  creation: Promise<Item>,
  find: () => Promise<Item | undefined>,
): Promise<Item> {
  try {
    return await creation;
  } catch (error) {
    const created = isRefused(error) ? undefined : await find().catch(() => undefined);
    if (!created) throw error;
    return created;
  }
}

/**
 * Waits for a change. When it fails, what is shown may be outdated: only the answer may have been lost, or somebody else
 * was faster. `reload` loads it again.
 */
export async function reloadIfFailed<Result>(
  change: Promise<Result>,
  reload: () => Promise<unknown>,
): Promise<Result> {
  try {
    return await change;
  } catch (error) {
    retryIfFailed({ times: 3, backoff: { initialDelay: 1000 } }, reload).catch((cause) =>
      console.error('Unable to load what was changed:', cause),
    );
    throw error;
  }
}
