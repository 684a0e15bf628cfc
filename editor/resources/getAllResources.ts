import type { Resource, ResourcesContainer } from '@core/library';

/** In the order of the container, and only those of one kind when it is given. */
export const getAllResources = (container: ResourcesContainer, kind?: string): Resource[] =>
  container.resources.filter((resource) => kind === undefined || resource.kind === kind);
