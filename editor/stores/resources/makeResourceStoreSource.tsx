import type { ResourceSource } from '@editor/resources/ResourceSource';
import type { ResourceKindMetadata } from '@editor/resources/resourceKinds';
import { safeDecodeUriComponent } from '@foundation/files/urlPaths';
import { msg, t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { hasService } from '@foundation/services/serviceUrls';
import { DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { setStoreOrigin } from '../install/addAssetToProject';

const ResourceStore = loadLater(async () => (await import('./ResourceStore')).ResourceStore);

/** Without the hash by which the store tells equal names apart. */
const getFileName = (url: string): string =>
  safeDecodeUriComponent(new URL(url).pathname.replace(/^.*\//, '').replace(/^[a-z\d]{64}_/, ''));

/** For the kinds of resources that the store has by themselves. */
export function makeResourceStoreSource({
  kind,
  createNewResource,
}: ResourceKindMetadata): ResourceSource | null {
  if (kind !== 'audio' && kind !== 'font') return null;
  const name = `resource-store-${kind}`;
  return {
    name,
    kind,
    displayName: msg('Choose from asset store'),
    displayTab: 'standalone',
    shouldCreateResource: true,
    shouldGuessAnimationsFromName: false,
    isAvailable: () => hasService('asset'),
    renderComponent: ({ onSelectUrl }) =>
      onSelectUrl && <ResourceStore resourceKind={kind} onSelect={onSelectUrl} />,
    renderPrimaryAction: ({ selectedUrl, onChooseResources }) => (
      <DialogPrimaryButton
        key="add"
        id="add-store-resource-button"
        primary
        label={kind === 'font' ? t('Install font') : t('Add to project')}
        disabled={!selectedUrl}
        onClick={() => {
          if (!selectedUrl) return;
          const resource = createNewResource();
          resource.setName(getFileName(selectedUrl));
          resource.setFile(selectedUrl);
          setStoreOrigin(resource, selectedUrl);
          onChooseResources({ selectedResources: [resource], selectedSourceName: name });
        }}
      />
    ),
  };
}
