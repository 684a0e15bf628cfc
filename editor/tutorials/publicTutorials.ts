import { assetApi } from '@editor/services/asset';
import type { Tutorial } from '@editor/services/learning';
import { Store } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';

/** Pages, videos and files that teach. Null until they are loaded. */
export const publicTutorialsStore = new Store<{ tutorials: Tutorial[] | null; error: Error | null }>({
  tutorials: null,
  error: null,
});

let isLoading = false;

/** Loads the list once. Never rejects: the store has the error. */
export async function fetchTutorials(): Promise<void> {
  if (isLoading || !hasService('asset') || publicTutorialsStore.getState().tutorials) return;
  isLoading = true;
  publicTutorialsStore.update({ error: null });
  try {
    publicTutorialsStore.update({
      tutorials: await assetApi('GET /tutorial', { query: { include: 'upcoming' } }),
    });
  } catch (error) {
    console.error('Unable to load the tutorials:', error);
    publicTutorialsStore.update({ error: error as Error });
  } finally {
    isLoading = false;
  }
}
