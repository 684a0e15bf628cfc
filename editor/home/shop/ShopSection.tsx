/*
 * Renders the asset store as a section of the home page, with a footer that offers to add what the
 * current store page shows. The footer reads the last page of the shared navigator, derives from
 * it the assets that can be added, and on a click copies that list into local state, which opens
 * the install dialog. The dialog turns the chosen scene, or the project itself, into the place and
 * accessor that the installer gets. Without a project the store can still be browsed, but the
 * button stays disabled.
 */
import type { Project } from '@core/library';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { AssetShortHeader } from '@editor/services/asset';
import { UrgentAnnouncements } from '@editor/stores/announcements/UrgentAnnouncements';
import { AssetStore } from '@editor/stores/assets/AssetStore';
import { getAssetShortHeadersToDisplay } from '@editor/stores/assets/assetFolders';
import { isEffectAsset } from '@editor/stores/assets/assetKinds';
import { useAssetSearchResults } from '@editor/stores/assets/useAssetSearch';
import { AssetPackInstallDialog } from '@editor/stores/install/AssetPackInstallDialog';
import { useStoreLinks } from '@editor/stores/navigation/useStoreLinks';
import { stores } from '@editor/stores/stores';
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { EditorWindow } from '@foundation/window/EditorWindow';
import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SectionContainer } from '@ui/layout/SectionContainer';
import { Text } from '@ui/text/Text';
import { useMemo, useState } from 'react';
import type { HomeSectionProps } from '../homeTabs';

/** The whole store, which can add assets to the project that is open. */
export function ShopSection({ project, isActive }: HomeSectionProps) {
  // This hook stands above the early return because React needs the same hooks in the same order
  // at each render, whether the section is active or not.
  useStoreLinks();
  // Other editors show the store, too, and all of them share its pages.
  if (!isActive) return null;
  return (
    <SectionContainer
      flexBody
      noScroll
      notices={<UrgentAnnouncements />}
      footer={<ShopActions project={project} />}
    >
      <AssetStore displayPromotions />
    </SectionContainer>
  );
}

function ShopActions({ project }: { project: Project | null }) {
  const { navigator } = stores;
  // The last entry counts as the current page. The list must not be empty: the destructuring below
  // would throw.
  const page = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!);
  const { openedAssetShortHeader: openedAsset, openedAssetPack, selectedFolders, pageBreakIndex } = page;
  const results = useAssetSearchResults() ?? [];
  // The list as it was at the click, so moving on in the store doesn't change what the open dialog
  // installs. An empty list means that the dialog is closed.
  const [installed, setInstalled] = useState<readonly AssetShortHeader[]>([]);
  // An opened asset wins over an opened pack. With neither, nothing is offered, and the button is
  // not rendered.
  const shown = openedAsset
    ? [openedAsset]
    : openedAssetPack
      ? getAssetShortHeadersToDisplay(results, selectedFolders, pageBreakIndex)
      : [];
  // Effects can't be added from here. A pack that shows five assets, two of them effects, offers
  // three; a single opened effect offers none, and the hint below takes the place of the button.
  const addable = shown.filter((asset) => !isEffectAsset(asset));

  const getLabel = () => {
    if (!project)
      return addable.length === 1
        ? t('Create a project first to add this asset')
        : t('Create a project first to add assets from the asset store');
    return addable.length === 1 ? t('Add this asset to the project') : t('Add these assets to the project');
  };
  return (
    <div style={{ display: 'flex', justifyContent: 'end', alignItems: 'center', gap: 8 }}>
      {EditorWindow.isDev() && !openedAsset && !openedAssetPack && <EnvironmentButton />}
      {openedAsset && isEffectAsset(openedAsset) && (
        <Text>
          {t('An effect of the store is added from a scene: edit the effects of one of its layers.')}
        </Text>
      )}
      {addable.length > 0 && (
        <div style={{ padding: '10px 0' }}>
          <RaisedButton
            primary
            id="add-assets-to-project-button"
            label={getLabel()}
            disabled={!project}
            onClick={() => setInstalled(addable)}
          />
        </div>
      )}
      {project && installed.length > 0 && (
        <InstallDialog
          project={project}
          title={openedAssetPack?.name ?? t('Assets')}
          assetShortHeaders={installed}
          onClose={() => setInstalled([])}
        />
      )}
    </div>
  );
}

/** Shows the catalogue that is being prepared. */
function EnvironmentButton() {
  const { assets, resources } = stores;
  const isStaging = assets.environment === 'staging';
  return (
    <FlatButton
      label={isStaging ? t('Show live assets') : t('Show staging assets')}
      onClick={() => {
        // The environment is switched before the reload starts, and nothing waits for the reload
        // to end.
        assets.setEnvironment(isStaging ? 'live' : 'staging');
        void resources.reload();
      }}
    />
  );
}

interface InstallDialogProps {
  project: Project;
  title: string;
  assetShortHeaders: readonly AssetShortHeader[];
  /**
   * Called when the dialog is closed and also once the assets are added. The footer then empties
   * its list, which unmounts the dialog.
   */
  onClose(): void;
}

/** Asks into which scene the assets go. */
function InstallDialog({ project, onClose, ...props }: InstallDialogProps) {
  const [sceneName, setSceneName] = useState('');
  // Both are built from the same choice, so they can't describe different targets, and they keep
  // their identity until the project or the scene changes.
  const { place, accessor } = useMemo(() => {
    // With a scene, its objects are the target and the project's objects come along as the global
    // ones. Without one, the project's objects are the target themselves, and
    // globalObjectsContainer is null.
    const layout = sceneName === '' ? null : project.getLayout(sceneName);
    return {
      accessor: new ProjectScopedContainersAccessor({ project, ...(layout && { layout }) }),
      place: {
        project,
        layout,
        globalObjectsContainer: layout && project.getObjects(),
        objectsContainer: (layout ?? project).getObjects(),
      },
    };
  }, [project, sceneName]);
  const names = project.layouts.map((layout) => layout.getName());
  return (
    <AssetPackInstallDialog
      {...props}
      assetPlace={{ place, accessor }}
      onClose={onClose}
      onAssetsAdded={onClose}
    >
      <Text>{t('Choose where to add the assets:')}</Text>
      <RadioGroup
        aria-label={t('Associated scene')}
        name="associated-layout"
        value={sceneName}
        onChange={(_event, name) => setSceneName(name)}
      >
        {['', ...names].map((name) => (
          <FormControlLabel
            key={name}
            value={name}
            label={name || t('Global objects in the project')}
            control={<Radio color="secondary" size="small" />}
          />
        ))}
      </RadioGroup>
    </AssetPackInstallDialog>
  );
}
