/*
 * Lets the user pick a new effect, either from the asset store or from the list of types the
 * project's platform declares. Both tabs are limited to the types allowed for the target and the
 * layer's rendering type. The two ways end differently: a type goes to the host, which closes the
 * dialog, whereas an asset is installed here first and the dialog then closes itself. The opened
 * store page lives in the shared `navigator`, so it can outlast this dialog and is checked before
 * use. The chosen tab is kept in the preferences.
 */
import type { EffectsContainer, Project } from '@core/library';
import { makeTextFinder } from '@core/tables/textSearch';
import type { Asset } from '@editor/services/asset';
import { AssetStore } from '@editor/stores/assets/AssetStore';
import { CatalogueBar, moveWithArrows } from '@editor/stores/extensions/TypeCatalogue';
import { TypeListItem } from '@editor/stores/extensions/TypeListItem';
import { useInstallEffectAsset } from '@editor/stores/install/useInstallEffectAsset';
import { stores } from '@editor/stores/stores';
import { msg, t } from '@foundation/i18n';
import { usePreferences } from '@foundation/preferences/usePreference';
import { useStoreValue } from '@foundation/Store';
import { hasService } from '@foundation/services/serviceUrls';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { LoaderModal } from '@ui/dialogs/LoaderModal';
import { ErrorBoundary } from '@ui/errors/ErrorBoundary';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ScrollView } from '@ui/layout/ScrollView';
import { Tabs } from '@ui/layout/Tabs';
import { SearchBar } from '@ui/search/SearchBar';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { EmptyStatePlaceholder } from '@ui/status/EmptyStatePlaceholder';
import { useMemo, useState } from 'react';
import { type NewEffectTab, objectPreferences } from '../preferences';
import {
  type EffectTarget,
  type EnumeratedEffectMetadata,
  effectsHelpPagePaths,
  enumerateEffectsMetadata,
  getEffects,
  isEffectAllowedForTarget,
  worksInDimension,
} from './effectsCatalogue';

interface NewEffectDialogProps {
  project: Project;
  effectsContainer: EffectsContainer;
  target: EffectTarget;
  /**
   * For an object the allowed types don't depend on it, since they are tested as "2d" in any case.
   */
  layerRenderingType: string;
  onClose(): void;
  /** The host closes the dialog and adds the effect. */
  onChooseEffectType(type: string): void;
  /** Adds an effect of the store, or replaces the one of that name. The dialog closes then. */
  onAddEffectAsset(asset: Asset, effectName: string): void;
}

/**
 * The boundary encloses the whole chooser, so an error while it renders is caught here, and the
 * user can still close the dialog through `onClose`.
 */
export const NewEffectDialog = (props: NewEffectDialogProps) => (
  <ErrorBoundary
    componentTitle={t('New effect dialog')}
    scope="new-effect-dialog"
    onClose={props.onClose}
    showOnTop
  >
    <EffectChooser {...props} />
  </ErrorBoundary>
);

function EffectChooser(props: NewEffectDialogProps) {
  const { project, target, layerRenderingType, onClose } = props;
  const { navigator } = stores;
  // Without the asset service the tabs are hidden and the dialog starts on the list of types,
  // whatever tab the preferences hold.
  const hasStore = hasService('asset');
  const preferences = usePreferences();
  // The function runs at the first render only. A later change of the preference doesn't switch
  // the tab of an open dialog.
  const [tab, setTab] = useState(() =>
    hasStore ? preferences.get(objectPreferences.newEffectDialogDefaultTab) : 'from-scratch',
  );
  const { install, isInstalling, cancel } = useInstallEffectAsset();
  // The last page of the navigator is the one on show. The assertion relies on the navigator
  // holding at least one page.
  const openedAsset = useStoreValue(navigator.store, ({ pages }) => pages.at(-1)!.openedAssetShortHeader);
  const allowed = useMemo(
    () =>
      enumerateEffectsMetadata(project).filter((each) =>
        isEffectAllowedForTarget(each, target, layerRenderingType),
      ),
    [project, target, layerRenderingType],
  );
  // Memoized so that the store gets the same array from render to render, as long as the project,
  // the target and the rendering type stay the same.
  const allowedTypes = useMemo(() => allowed.map(({ type }) => type), [allowed]);
  // Another dialog may have left the page of an object open.
  const asset =
    tab === 'asset-store' && openedAsset && allowedTypes.includes(openedAsset.objectType)
      ? openedAsset
      : null;

  // Also the way from the store's "no results" placeholder to the list of types. Either way the
  // tab becomes the one the next dialog opens on.
  function changeTab(value: NewEffectTab): void {
    preferences.set(objectPreferences.newEffectDialogDefaultTab, value);
    setTab(value);
  }

  // Installs the opened asset into the container, then leaves its page and closes the dialog. The
  // buttons and the dismissal are disabled while this runs, and `cancel` is offered by the loader.
  async function addAsset(): Promise<void> {
    // `onApply` of the dialog stays connected during an install, so this test is what keeps a
    // second one from starting.
    if (!asset || isInstalling) return;
    const { effectsContainer, onAddEffectAsset } = props;
    const isAdded = await install({ project, asset, effectsContainer, add: onAddEffectAsset });
    // When nothing was added, the dialog stays open on the asset's page, so the user can try again
    // or pick another.
    if (!isAdded) return;
    // The navigator is shared with other dialogs. Without this step the asset's page would still
    // be open in the next one that shows the store.
    navigator.backToPreviousPage();
    onClose();
  }

  return (
    <Dialog
      open
      id="new-effect-dialog"
      title={t('Add an effect')}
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
            key="add"
            id="add-effect-from-store-button"
            primary
            label={
              isInstalling
                ? t('Adding...')
                : target === 'object'
                  ? t('Add to the object')
                  : t('Add to the layer')
            }
            disabled={isInstalling}
            onClick={() => addAsset()}
          />
        ),
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath={effectsHelpPagePaths[target]} />]}
      fixedContent={
        hasStore && (
          <Tabs
            value={tab}
            onChange={changeTab}
            options={[
              { value: 'asset-store', label: t('Effect store'), id: 'effect-store-tab' },
              {
                value: 'from-scratch',
                label: t('New effect from scratch'),
                id: 'new-effect-from-scratch-tab',
              },
            ]}
          />
        )
      }
    >
      {tab === 'asset-store' ? (
        <AssetStore
          fixedObjectTypes={allowedTypes}
          fixedEffectTarget={target}
          noResultsPlaceholder={
            <EmptyStatePlaceholder
              title={getNoEffectTitle(target, layerRenderingType)}
              description={t('Try other words, or create an effect from scratch.')}
              actionLabel={t('New effect from scratch')}
              onAction={() => changeTab('from-scratch')}
            />
          }
        />
      ) : (
        <EffectTypeChooser {...props} allowed={allowed} />
      )}
      <LoaderModal showImmediately={isInstalling} onCancel={cancel} />
    </Dialog>
  );
}

/**
 * The target is tested first because an object also has the rendering type "2d", and would
 * otherwise get the title meant for 2D layers. The last title serves layers that render both
 * dimensions.
 */
function getNoEffectTitle(target: EffectTarget, layerRenderingType: string): string {
  if (target === 'object') return t('No effect found for objects');
  if (layerRenderingType === '3d') return t('No effect found for 3D layers');
  if (layerRenderingType === '2d') return t('No effect found for 2D layers');
  return t('No effect found for this layer');
}

/**
 * Lists the allowed types, narrowed by the search text and the dimension, and reports the one
 * chosen. It adds nothing itself and keeps no selection: choosing an item is already the final
 * step.
 */
function EffectTypeChooser({
  allowed,
  ...props
}: NewEffectDialogProps & { allowed: EnumeratedEffectMetadata[] }) {
  const [searchText, setSearchText] = useState('');
  // Goes to `worksInDimension` as if it were a rendering type, so any value but "2d" and "3d" lets
  // all types through.
  const [dimension, setDimension] = useState('');
  // The filter and the dimension chips help only when the list has types of both kinds. For an
  // object they don't appear, because types that work only in 3D were already left out.
  const hasBothDimensions =
    allowed.some((each) => each.isMarkedAsOnlyWorkingFor2D) &&
    allowed.some((each) => each.isMarkedAsOnlyWorkingFor3D);
  const query = searchText.trim();
  const isFoundIn = makeTextFinder(query);
  // Compares the whole name without regard to case or outer spaces: " sky " names "Sky", but "sk"
  // doesn't.
  const isNamed = ({ fullName }: EnumeratedEffectMetadata) => fullName.toLowerCase() === query.toLowerCase();
  // The text may be found in the name, the description or the type, so a match need not be visible
  // in the name.
  const found = allowed.filter(
    (each) =>
      worksInDimension(each, dimension) && [each.fullName, each.description, each.type].some(isFoundIn),
  );
  // "Sky" means the effect of that name before all others that speak of a sky.
  const shown = [...found.filter(isNamed), ...found.filter((each) => !isNamed(each))];
  // Compared by type and not by name, as effects can be renamed. The chip is a hint: a type
  // already added can still be chosen.
  const addedTypes = getEffects(props.effectsContainer).map((effect) => effect.getEffectType());
  // A condition that fails leaves `false` in the array, and `flatMap` drops it, so that real
  // labels alone become chips.
  const getChips = (each: EnumeratedEffectMetadata) =>
    [
      hasBothDimensions && each.isMarkedAsOnlyWorkingFor2D && t('2D'),
      hasBothDimensions && each.isMarkedAsOnlyWorkingFor3D && t('3D'),
      addedTypes.includes(each.type) && t('Already added'),
    ].flatMap((label) => (label ? [{ label }] : []));

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys of the search and of the types
    <div style={{ display: 'contents' }} onKeyDown={(event) => moveWithArrows(event, 'effect')}>
      <ColumnStack expand noMargin useFullHeight>
        <CatalogueBar
          filter={
            hasBothDimensions && (
              <SelectField
                value={dimension}
                fullWidth
                onChange={(_event, _index, value) => setDimension(value)}
              >
                <SelectOption value="" label={msg('All categories')} />
                <SelectOption value="2d" label={msg('2D')} />
                <SelectOption value="3d" label={msg('3D')} />
              </SelectField>
            )
          }
        >
          <SearchBar
            id="effect-type-search-bar"
            value={searchText}
            noDebounce
            autoFocus="desktop"
            placeholder={msg('Search effects')}
            onChange={setSearchText}
            onRequestSearch={() => {
              // A search request chooses a type only when there is no doubt: one result is left,
              // or the first one bears exactly the searched name. With "Sky" and "Night sky" in
              // the list, "sky" chooses "Sky", while "sk" finds both and chooses nothing.
              if (shown[0] && (shown.length === 1 || isNamed(shown[0])))
                props.onChooseEffectType(shown[0].type);
            }}
          />
        </CatalogueBar>
        {shown.length === 0 ? (
          <CenteredEmptyMessage>{t('No effect found for your search.')}</CenteredEmptyMessage>
        ) : (
          <ScrollView>
            {shown.map((each) => (
              <TypeListItem
                key={each.type}
                kind="effect"
                type={each.type}
                fullName={each.fullName}
                description={each.description}
                chips={getChips(each)}
                onChoose={() => props.onChooseEffectType(each.type)}
              />
            ))}
          </ScrollView>
        )}
      </ColumnStack>
    </div>
  );
}
