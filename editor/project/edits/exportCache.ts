import type { ExportCache, Project } from '@core/library';
import { subscribeToEdits } from './edit';
import { findOutdatedLists } from './outdatedByEdit';

const caches = new WeakMap<Project, ExportCache>();

subscribeToEdits((edit) => {
  const cache = caches.get(edit.target.place.project);
  const lists = findOutdatedLists(edit);
  if (lists === 'all') cache?.forgetAllLists();
  else for (const list of lists) cache?.forgetList(list);
});

/** What previews, exports and autosaves of a project have made, for the next ones. */
export function getExportCache(project: Project): ExportCache {
  const cache = caches.get(project) ?? new vn.ExportCache();
  caches.set(project, cache);
  return cache;
}
