import type { Resource } from '@core/library';

export function filterResourcesByName(resources: Resource[], searchText: string): Resource[] {
  if (!searchText) return resources;
  const wanted = searchText.toLowerCase();
  return resources.filter((resource) => resource.name.toLowerCase().includes(wanted));
}
