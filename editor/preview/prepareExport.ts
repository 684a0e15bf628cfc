import type { ExportCache, PreparedGame, Project } from '@core/library';
import { subscribeToEdits } from '@editor/project/edits/edit';
import { findOutdatedLists } from '@editor/project/edits/outdatedByEdit';
import { makePauses } from '@foundation/async/timeSlices';

const caches = new WeakMap<Project, ExportCache>();

subscribeToEdits((edit) => {
  const cache = caches.get(edit.target.place.project);
  const lists = findOutdatedLists(edit);
  if (lists === 'all') cache?.forgetAllLists();
  else for (const list of lists) cache?.forgetList(list);
});

/** Edits that come while an export is prepared make it start over, but not forever: the last time, the page waits. */
const mostStarts = 5;

/**
 * Prepares an export without blocking the page, from what former ones have made. Nothing may be awaited between this and the
 * export: an edit could outdate the game again.
 *
 * @param updateCode resolves when the code of extensions is that of the project
 */
export async function prepareExport(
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
      const steps = vn.prepareGame(project, { cache: getCache(project), isInGameEdition });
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

/**
 * Serializes a project to JSON without blocking the page, and without copying the scenes that have not changed since the last
 * time: the browser keeps them outside of the page.
 */
export async function serializeChanges(project: Project): Promise<Blob> {
  const pause = makePauses();
  const steps = vn.saveInPieces(project, getCache(project), (text) => new Blob([text]));
  for (;;) {
    const { done, value } = steps.next();
    if (done) return new Blob(value);
    await pause();
  }
}

function getCache(project: Project): ExportCache {
  const cache = caches.get(project) ?? new vn.ExportCache();
  caches.set(project, cache);
  return cache;
}
