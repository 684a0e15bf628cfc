import type { Resource } from '@core/library';
import type { ResourceSource, ResourceSourceComponentProps } from '../ResourceSource';

/** Always answers, with no resources when the source fails: somebody is waiting. */
export async function runHeadlessSource(
  source: ResourceSource,
  props: ResourceSourceComponentProps,
): Promise<void> {
  let selectedResources: Resource[] = [];
  try {
    selectedResources = (await source.selectResourcesHeadless?.(props)) ?? [];
  } catch (error) {
    console.error('Unexpected error from a resource source:', error);
  }
  props.onChooseResources({ selectedResources, selectedSourceName: source.name });
}
