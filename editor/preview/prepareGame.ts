import type { PreparedGame, Project } from '@core/library';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { getExportCache } from '@editor/project/edits/exportCache';
import { makePauses } from '@foundation/async/timeSlices';

/** Edits that come while a game is prepared make it start over, but not forever: the last time, the page waits. */
const mostStarts = 5;

/**
 * Prepares an export without blocking the page, from what former ones have made. Nothing may be awaited between this and the
 * export: an edit could outdate the game again.
 *
 * @param updateCode resolves when the code of extensions is that of the project
 */
export async function prepareGame(
  project: Project,
  updateCode: () => Promise<void>,
  isInGameEdition = false,
): Promise<PreparedGame> {
  const pause = makePauses();
  let isEdited = false;
  const unsubscribe = subscribeToEdits(() => {
    isEdited = true;
  });
  try {
    for (let starts = 1; ; starts++) {
      await updateCode();
      isEdited = false;
      const steps = vn.prepareGame(project, { cache: getExportCache(project), isInGameEdition });
      // Extensions are declared again after their edits, which outdates their code once more.
      const platform = vn.JsPlatform.get();
      const { index: declarations } = platform;
      while (!isEdited && platform.index === declarations) {
        const { done, value } = steps.next();
        if (done) return value;
        if (starts < mostStarts) await pause();
      }
    }
  } finally {
    unsubscribe();
  }
}
