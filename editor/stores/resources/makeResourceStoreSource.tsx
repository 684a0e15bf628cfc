import type { Project } from '@core/library';
import type { ResourceSource } from '@editor/resources/ResourceSource';
import type { ResourceKindMetadata } from '@editor/resources/resourceKinds';
import { safeDecodeUriComponent } from '@foundation/files/urlPaths';
import { useIsMounted } from '@foundation/hooks/useIsMounted';
import { msg, t } from '@foundation/i18n';
import { loadLater } from '@foundation/loadLater';
import { hasService } from '@foundation/services/serviceUrls';
import { DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useState } from 'react';
import { disownChangedStoreFiles, setStoreOrigin } from '../install/addAssetToProject';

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
    renderPrimaryAction: ({ project, selectedUrl, onChooseResources }) => (
      <AddButton
        key="add"
        project={project}
        label={kind === 'font' ? t('Install font') : t('Add to project')}
        selectedUrl={selectedUrl}
        onAdd={(url) => {
          const resource = createNewResource();
          resource.setName(getFileName(url));
          resource.setFile(url);
          setStoreOrigin(resource, url);
          onChooseResources({ selectedResources: [resource], selectedSourceName: name });
        }}
      />
    ),
  };
}

interface AddButtonProps {
  project: Project;
  label: string;
  selectedUrl: string | null;
  onAdd(url: string): void;
}

function AddButton({ project, label, selectedUrl, onAdd }: AddButtonProps) {
  const [isAdding, setIsAdding] = useState(false);
  const isMounted = useIsMounted();
  const add = async (url: string) => {
    setIsAdding(true);
    // The store stays open until then, so that the user can't apply a dialog below it without the new file.
    await disownChangedStoreFiles(project, [url]);
    // The project may have been closed meanwhile.
    if (isMounted.current) onAdd(url);
  };
  return (
    <DialogPrimaryButton
      id="add-store-resource-button"
      primary
      label={isAdding ? t('Adding...') : label}
      disabled={!selectedUrl || isAdding}
      onClick={() => selectedUrl && add(selectedUrl)}
    />
  );
}
