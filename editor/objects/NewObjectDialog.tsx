import type { ObjectFolderOrObject } from '@core/library';
import type { EditPlace } from '@editor/project/edits/EditTarget';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import { type AddedObjects, wouldContainItself } from '@editor/project/objects/insertObjects';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { AssetStore } from '@editor/stores/assets/AssetStore';
import { getAssetStoreIdsInProject } from '@editor/stores/install/addAssetToProject';
import { useInstallAssets } from '@editor/stores/install/useInstallAssets';
import { useStores } from '@editor/stores/StoresContext';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg, t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { Store, useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Tabs } from '@ui/layout/Tabs';
import { useState } from 'react';
import { type CatalogueEntry, type CatalogueSearch, TypeCatalogue } from './internal/TypeCatalogue';
import { objectPreferences } from './preferences';

const firstObjectTypes = [
  'Sprite',
  'TiledSpriteObject::TiledSprite',
  'PanelSpriteObject::PanelSprite',
  'Scene3D::Cube3DObject',
  'Scene3D::Model3DObject',
  'TextObject::Text',
  'BBText::BBText',
  'BitmapText::BitmapTextObject',
  'TextInput::TextInputObject',
  'Video::VideoObject',
  'Lighting::LightObject',
  'ParticleSystem::ParticleEmitter',
  'TileMap::TileMap',
  'TileMap::CollisionMask',
  'PrimitiveDrawing::Drawer',
];
const objectCategoriesOrder = ['General', 'Input', 'Text', 'User interface', 'Visual effect', 'Advanced'];

/** By category, with the most used types first. */
function listObjectTypes(place: EditPlace): CatalogueEntry[] {
  const types = enumerateObjectTypes(place.project, place.eventsFunctionsExtension ?? null).filter(
    ({ type }) => type,
  );
  const ordered = [
    ...firstObjectTypes.flatMap((first) => types.filter(({ type }) => type === first)),
    ...types.filter(({ type }) => !firstObjectTypes.includes(type)),
  ];
  const categories = new Set([...objectCategoriesOrder, ...ordered.map(({ category }) => category)]);
  const noCycle = {
    label: t('No cycle'),
    tooltip: t(
      "This object can't be used here because it would create a circular dependency with the object being edited.",
    ),
  };
  return [...categories]
    .flatMap((each) => ordered.filter(({ category }) => category === each))
    .map(({ type, name, fullName, description, iconFilename, category, tags }) => {
      const isDisabled = wouldContainItself(place, type);
      return {
        type,
        name,
        fullName,
        shortDescription: description,
        previewIconUrl: iconFilename,
        category,
        tags,
        isDisabled,
        chips: isDisabled ? [noCycle] : [],
      };
    });
}

const search: CatalogueSearch = new Store({ searchText: '', category: '' });

interface NewObjectDialogProps {
  place: ObjectsPlace;
  accessor: ProjectScopedContainersAccessor;
  /** Where the new objects go: into this folder, or after this object. */
  target: ObjectFolderOrObject | undefined;
  onClose(): void;
  /** The host creates the object. */
  onCreateNewObject(type: string): void;
  onObjectsAddedFromAssets(added: AddedObjects): void;
}

/** Adds an object: an empty one of some type, or a ready-made one of the store. */
export function NewObjectDialog(props: NewObjectDialogProps) {
  const { place, accessor, target, onClose } = props;
  const hasStore = hasService('asset');
  const preferences = usePreferences();
  const [tab, setTab] = useState(() =>
    hasStore ? preferences.get(objectPreferences.newObjectDialogDefaultTab) : 'new-object',
  );
  const { install, isInstalling } = useInstallAssets();
  const openedAsset = useStoreValue(
    useStores().navigator.store,
    ({ pages }) => pages.at(-1)!.openedAssetShortHeader,
  );
  const asset = tab === 'asset-store' ? openedAsset : null;
  const isAdded =
    asset !== null && getAssetStoreIdsInProject(place.project, place.objectsContainer).has(asset.id);

  async function addAsset(): Promise<void> {
    if (!asset || isInstalling) return;
    const added = await install({ place, accessor, target, assetShortHeaders: [asset] });
    if (added) props.onObjectsAddedFromAssets(added);
  }

  return (
    <Dialog
      open
      id="new-object-dialog"
      title={t('New object')}
      fullHeight
      flexBody
      cannotBeDismissed={isInstalling}
      onRequestClose={onClose}
      onApply={asset ? () => void addAsset() : undefined}
      actions={[
        <FlatButton
          key="close"
          id="close-button"
          label={t('Close')}
          disabled={isInstalling}
          onClick={onClose}
        />,
        asset && (
          <RaisedButton
            key="add-asset"
            id="add-asset-button"
            primary={!isAdded}
            label={isInstalling ? t('Adding...') : isAdded ? t('Add again') : t('Add to the scene')}
            disabled={isInstalling}
            onClick={() => void addAsset()}
          />
        ),
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/objects" />]}
      fixedContent={
        hasStore && (
          <Tabs
            value={tab}
            onChange={(value) => {
              preferences.set(objectPreferences.newObjectDialogDefaultTab, value);
              setTab(value);
            }}
            options={[
              { value: 'asset-store', label: t('Asset Store'), id: 'asset-store-tab' },
              { value: 'new-object', label: t('New object from scratch'), id: 'new-object-from-scratch-tab' },
            ]}
          />
        )
      }
    >
      {tab === 'asset-store' ? <AssetStore /> : <NewObjectFromScratch {...props} />}
    </Dialog>
  );
}

function NewObjectFromScratch({ place, onCreateNewObject }: NewObjectDialogProps) {
  // The dialog is modal: the extensions don't change while it is open.
  const entries = useLazyValue(() => listObjectTypes(place));
  return (
    <TypeCatalogue
      kind="object"
      entries={entries}
      search={search}
      searchBarId="object-type-search-bar"
      searchPlaceholder={msg('Search objects')}
      tutorialId="intro-object-types"
      showCategoryHeaders
      onChoose={(type) => {
        usageAnalytics.reportUsage('new-object', { name: type });
        search.update({ searchText: '' });
        onCreateNewObject(type);
      }}
    />
  );
}
