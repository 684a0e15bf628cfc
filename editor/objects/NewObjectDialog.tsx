/*
 * Lets the user add a ready-made asset of the store or an empty object of a chosen type, each in
 * its own tab. A type that may have assets in the store first leads to a list of them, which can
 * be skipped; otherwise the object is created at once, after the extension it needs is installed.
 * Single assets and extensions are installed here, several assets through a dialog of their own,
 * and the host is told through the callbacks. One installation at a time is let through, and the
 * dialog can't be dismissed meanwhile.
 */
import type { LayersContainer, ObjectFolderOrObject } from '@core/library';
import type { AddedObjects } from '@editor/project/objects/insertObjects';
import type { ObjectsPlace } from '@editor/project/objects/objectEdits';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import type { AssetShortHeader } from '@editor/services/asset';
import type { AssetCatalogueContent } from '@editor/stores/assets/AssetCatalogue';
import { AssetStore } from '@editor/stores/assets/AssetStore';
import { getAssetShortHeadersToDisplay } from '@editor/stores/assets/assetFolders';
import { isEffectAsset } from '@editor/stores/assets/assetKinds';
import { ObjectTypeAssetsList } from '@editor/stores/assets/ObjectTypeAssetsList';
import { useAssetSearchResults } from '@editor/stores/assets/useAssetSearch';
import type { CatalogueEntry } from '@editor/stores/extensions/TypeCatalogue';
import { useInstallStoreExtension } from '@editor/stores/extensions/useInstallStoreExtension';
import { AssetPackInstallDialog } from '@editor/stores/install/AssetPackInstallDialog';
import { getAssetStoreIdsInProject } from '@editor/stores/install/addAssetToProject';
import { useInstallAssets } from '@editor/stores/install/useInstallAssets';
import { stores } from '@editor/stores/stores';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { Tabs } from '@ui/layout/Tabs';
import { useEffect, useState } from 'react';
import { AddEffectButton } from './effects/AddEffectButton';
import { NewObjectFromScratch } from './NewObjectFromScratch';
import { objectPreferences } from './preferences';

interface NewObjectDialogProps {
  place: ObjectsPlace;
  accessor: ProjectScopedContainersAccessor;
  /** Where the new objects go: into this folder, or after this object. */
  target: ObjectFolderOrObject;
  /** The layers that can get an effect of the store. */
  layers: LayersContainer;
  onClose(): void;
  /** The host creates the object. */
  onCreateNewObject(type: string): void;
  onObjectsAddedFromAssets(added: AddedObjects): void;
}

/** Adds an object: an empty one of some type, or a ready-made one of the store. */
export const NewObjectDialog = (props: NewObjectDialogProps) => (
  <ErrorBoundary
    componentTitle={t('New Object dialog')}
    scope="new-object-dialog"
    onClose={props.onClose}
    showOnTop
  >
    <ObjectChooser {...props} />
  </ErrorBoundary>
);

/**
 * An entry without a tag counts as having no assets.
 */
const hasAssetsOf = ({ assetShortHeaders }: AssetCatalogueContent, { assetStoreTag }: CatalogueEntry) =>
  !!assetStoreTag && assetShortHeaders.some(({ tags }) => tags.includes(assetStoreTag));

function ObjectChooser({ place, accessor, target, onClose, ...props }: NewObjectDialogProps) {
  const { project, objectsContainer } = place;
  const { navigator, assets } = stores;
  const hasStore = hasService('asset');
  const preferences = usePreferences();
  // Without the asset service there are no tabs to switch with, so the remembered tab is ignored:
  // it could be the store, with no way out of it.
  const [tab, setTab] = useState(() =>
    hasStore ? preferences.get(objectPreferences.newObjectDialogDefaultTab) : 'new-object',
  );
  /** The type that was chosen, while the user is shown what the store has of it. */
  const [typeWithAssets, setTypeWithAssets] = useState<CatalogueEntry | null>(null);
  const { install: installAssets, ...assetInstallation } = useInstallAssets();
  const { install: installExtension, ...extensionInstallation } = useInstallStoreExtension();
  // Both hooks report on their own, but either installation blocks the whole dialog.
  const isInstalling = assetInstallation.isInstalling || extensionInstallation.isInstalling;
  // The loader is shared by both kinds of installation, so its cancel button stops both without
  // asking which one runs.
  const cancelInstallation = () => {
    assetInstallation.cancel();
    extensionInstallation.cancel();
  };
  // Nothing else of the page: the first letter of a search opens another one, and must not render the whole dialog.
  const openedAsset = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!.openedAssetShortHeader);
  // Selects a boolean rather than the folders, so that going from one folder to another gives the
  // same value.
  const isFolderOpen = useStoreValue(
    navigator.store,
    ({ pages }) => pages.at(-1)!.selectedFolders.length > 0,
  );
  // The assets shown when the button was clicked. A filled list opens the pack dialog, and an
  // empty one closes it.
  const [packAssets, setPackAssets] = useState<readonly AssetShortHeader[]>([]);

  // The check is needed although the button is disabled meanwhile: onApply of the dialog and the
  // list of assets also lead here. When nothing was added, the host isn't told and the dialog
  // stays as it is.
  async function addAsset(asset: AssetShortHeader): Promise<void> {
    if (isInstalling) return;
    const added = await installAssets({ place, accessor, target, assetShortHeaders: [asset] });
    if (added) props.onObjectsAddedFromAssets(added);
  }

  async function createObject({ type, neededExtension }: CatalogueEntry): Promise<void> {
    if (isInstalling) return;
    // The empty name only satisfies the type: without a needed extension, the condition below
    // stops before the request is used. If the installation yields nothing, no object is created.
    const request = { project, extensionName: neededExtension ?? '', reason: 'asset' } as const;
    if (!neededExtension || (await installExtension(request))) props.onCreateNewObject(type);
  }

  async function chooseType(entry: CatalogueEntry): Promise<void> {
    // Read once at the click, without subscribing. The list of types doesn't depend on it.
    const { content, error } = assets.store.getState();
    // While the store loads, its list says so, and can be skipped.
    const mayHaveAssets = content ? hasAssetsOf(content, entry) : !error;
    // With a loaded catalogue, its tags decide. While it loads, assets are assumed and the list is
    // shown; if it failed, the object is created right away. The check of the tag also backs the
    // assertion where the list is rendered.
    if (hasStore && entry.assetStoreTag && mayHaveAssets) setTypeWithAssets(entry);
    else await createObject(entry);
  }
  // Becomes true when a type was chosen during the loading and the catalogue then turns out to
  // have nothing for it.
  const hasNoAssets = useStoreValue(
    assets.store,
    ({ content }) => !!content && !!typeWithAssets && !hasAssetsOf(content, typeWithAssets),
  );
  // Goes on as if the user had skipped the empty list. The type is cleared first, which makes
  // hasNoAssets false again, so the object isn't created twice. On the store tab nothing happens,
  // as an object would appear while the user is browsing.
  const stopWaiting = useStableCallback(() => {
    if (!typeWithAssets || tab !== 'new-object') return;
    setTypeWithAssets(null);
    void createObject(typeWithAssets);
  });
  // In an effect because it creates an object through the host, which must not happen during a
  // render.
  useEffect(() => {
    if (hasNoAssets) stopWaiting();
  }, [hasNoAssets, stopWaiting]);

  // Effects are left out, as they go onto a layer or an object through their own button. This
  // value also decides whether the dialog has anything to apply.
  const shownAsset = tab === 'asset-store' && openedAsset && !isEffectAsset(openedAsset) ? openedAsset : null;
  // Only changes the label and the emphasis of the button. The same asset can be added again.
  const isAdded = !!shownAsset && getAssetStoreIdsInProject(project, objectsContainer).has(shownAsset.id);
  const getLabel = (label: string) => (isInstalling ? t('Adding...') : label);

  return (
    <Dialog
      open
      id="new-object-dialog"
      title={t('New object')}
      fullHeight
      flexBody
      cannotBeDismissed={isInstalling}
      onRequestClose={onClose}
      onApply={shownAsset ? () => void addAsset(shownAsset) : undefined}
      actions={[
        <FlatButton
          key="close"
          id="close-button"
          label={t('Close')}
          disabled={isInstalling}
          onClick={onClose}
        />,
        shownAsset && (
          <RaisedButton
            key="add-asset"
            id="add-asset-button"
            primary={!isAdded}
            label={getLabel(isAdded ? t('Add again') : t('Add to the scene'))}
            disabled={isInstalling}
            onClick={() => addAsset(shownAsset)}
          />
        ),
        tab === 'asset-store' && openedAsset && isEffectAsset(openedAsset) && (
          <AddEffectButton
            key="add-effect"
            place={place}
            asset={openedAsset}
            layers={props.layers}
            onAdded={onClose}
          />
        ),
        tab === 'asset-store' && !openedAsset && isFolderOpen && (
          <AddShownAssetsButton key="add-assets" onClick={setPackAssets} />
        ),
        tab === 'new-object' && typeWithAssets && (
          <RaisedButton
            key="skip"
            id="skip-and-create-button"
            primary
            label={getLabel(t('Skip and create from scratch'))}
            disabled={isInstalling}
            onClick={() => createObject(typeWithAssets)}
          />
        ),
      ]}
      secondaryActions={[
        <HelpButton key="help" helpPagePath="/objects" />,
        tab === 'new-object' && typeWithAssets && (
          <FlatButton
            key="back"
            label={t('Back')}
            disabled={isInstalling}
            onClick={() => setTypeWithAssets(null)}
          />
        ),
      ]}
      fixedContent={
        hasStore && (
          <Tabs
            value={tab}
            onChange={(value) => {
              // Remembered for the next time the dialog opens. The chosen type is kept as well, so
              // coming back to this tab shows its assets again.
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
      {tab === 'asset-store' ? (
        <AssetStore onlyShowAssets />
      ) : typeWithAssets ? (
        <ObjectTypeAssetsList
          assetStoreTag={typeWithAssets.assetStoreTag!}
          onChoose={(asset) => void addAsset(asset)}
        />
      ) : (
        <NewObjectFromScratch place={place} onChoose={chooseType} />
      )}
      <LoaderModal showImmediately={isInstalling} onCancel={cancelInstallation} />
      {packAssets.length > 0 && (
        <AssetPackInstallDialog
          title={navigator.getCurrentPage().openedAssetPack?.name ?? t('Assets')}
          assetShortHeaders={packAssets}
          assetPlace={{ place, accessor, target }}
          onClose={() => setPackAssets([])}
          onAssetsAdded={props.onObjectsAddedFromAssets}
        />
      )}
    </Dialog>
  );
}

/** Adds what the store shows of a pack: a folder, or a page of it. */
function AddShownAssetsButton({ onClick }: { onClick(assets: AssetShortHeader[]): void }) {
  // Subscribes to the whole page, which changes while the user searches. Being a component of its
  // own, the button keeps those renders away from the dialog.
  const { selectedFolders, pageBreakIndex } = useStoreValue(
    stores.navigator.store,
    ({ pages }) => pages.at(-1)!,
  );
  // Until there are results, the list counts as empty and the button is absent.
  const results = useAssetSearchResults() ?? [];
  // Effects can't be added as objects, so they are neither counted nor passed on. A folder with
  // three assets, two of them effects, gives the label for one asset; with effects alone there is
  // no button.
  const shown = getAssetShortHeadersToDisplay(results, selectedFolders, pageBreakIndex).filter(
    (asset) => !isEffectAsset(asset),
  );
  if (shown.length === 0) return null;
  return (
    <RaisedButton
      id="add-assets-to-scene-button"
      primary
      label={shown.length === 1 ? t('Add this asset to my scene') : t('Add these assets to my scene')}
      onClick={() => onClick(shown)}
    />
  );
}
