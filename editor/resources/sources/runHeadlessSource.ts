import type { Resource } from '@core/library';
import { t } from '@foundation/i18n';
import { showErrorBox } from '@foundation/messageBoxes';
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
    showErrorBox({
      message: t('The files could not be added.'),
      rawError: error,
      errorId: 'resource-source-error',
    });
  }
  props.onChooseResources({ selectedResources, selectedSourceName: source.name });
}
