/*
 * Narrows resources to those whose names match a search text; an empty text returns the same
 * array, not a copy.
 */
import type { Resource } from '@core/library';
import { makeTextFinder } from '@core/tables/textSearch';

export function filterResourcesByName(resources: Resource[], searchText: string): Resource[] {
  if (!searchText) return resources;
  const isFoundIn = makeTextFinder(searchText);
  return resources.filter(({ name }) => isFoundIn(name));
}
