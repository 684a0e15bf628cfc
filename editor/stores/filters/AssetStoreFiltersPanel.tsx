/*
 * Shows the filters of the asset store and writes each change back to the shared filter state. The
 * sections hold no values of their own here: they read from that state, and a change makes a new
 * filter object, stores it and opens the search results. The subscription then renders the panel
 * again with the new values.
 */
import { t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { HexColorField } from '@ui/fields/HexColorField';
import { memo } from 'react';
import type { AssetFilterChoices } from '../assets/AssetFilterChoices';
import {
  AnimatedFilter,
  ColorFilter,
  DimensionFilter,
  effectObjectTypeFilterValue,
  LicenseFilter,
  ObjectTypeFilter,
  ViewpointFilter,
} from '../assets/searchFilters';
import { stores } from '../stores';
import {
  CheckboxFilterSection,
  FilterSection,
  FiltersPanel,
  RangeFilterSection,
  SetFilterSection,
} from './filterSections';

/**
 * A function, so that the labels are translated at each render and not once when the module loads.
 * The keys are the tags that the viewpoint filter receives.
 */
const getViewpoints = () => ({
  'top-down': t('Top-down'),
  'side view': t('Side view'),
  isometric: t('Isometric'),
});

/**
 * The keys are the values that the filter receives, so they must stay as they are when a label
 * changes. The one for effects comes from a constant that is shared with the filters.
 */
const getObjectTypes = () => ({
  sprite: t('Sprite'),
  tiled: t('Tiled sprite'),
  '9patch': t('Panel sprite'),
  'Scene3D::Model3DObject': t('3D model'),
  'TileMap::SimpleTileMap': t('Tilemap'),
  [effectObjectTypeFilterValue]: t('Effect'),
});

interface AssetStoreFiltersPanelProps {
  /** While an object is swapped, its type and the packs are of no concern. */
  isSwapping: boolean;
  /**
   * Affects the object types alone. The pack types stay, unless an object is being swapped.
   */
  hideObjectTypeFilter: boolean;
}

/** Each change leads to the results. */
export const AssetStoreFiltersPanel = memo(function AssetStoreFiltersPanel({
  isSwapping,
  hideObjectTypeFilter,
}: AssetStoreFiltersPanelProps) {
  // Shared by the whole module and not passed as props, so memo doesn't hold back a change of the
  // filters: the subscription below renders the panel anyway.
  const { assetFilters, navigator } = stores;
  const filters = useStoreValue(assetFilters, (state) => state);
  const { packTypes, animatedFilter, viewpointFilter, dimensionFilter, objectTypeFilter } = filters;
  // Takes just the filters that change. They are stored before the result page is opened.
  const set = (changes: Partial<ReturnType<AssetFilterChoices['getState']>>) => {
    assetFilters.update(changes);
    navigator.openSearchResultPage();
  };
  // The pixel size slider moves on a base 2 logarithm, so that each whole step doubles the size:
  // position 5 is 32 pixels and 5.5 is about 45.25, which scale rounds to 45. The filter itself
  // gets the unrounded power. The bounds must be above zero, as the logarithm of zero is minus
  // infinity.
  return (
    <FiltersPanel
      title={t('Object filters')}
      onClearAll={() => {
        // Doesn't go through set, since clearing isn't a change of single filters, but it leads to
        // the results all the same.
        assetFilters.clearAllFilters();
        navigator.openSearchResultPage();
      }}
    >
      {!isSwapping && (
        <CheckboxFilterSection
          title={t('Pack type')}
          choices={{ isFree: t('Free'), isPremium: t('Premium'), isOwned: t('Owned') }}
          isChecked={(type) => packTypes[type]}
          onCheck={(type, isChecked) => set({ packTypes: { ...packTypes, [type]: isChecked } })}
        />
      )}
      <CheckboxFilterSection
        title={t('Animation')}
        choices={{ mustBeAnimated: t('Multiple frames'), mustHaveSeveralState: t('Multiple states') }}
        isChecked={(choice) => animatedFilter[choice]}
        onCheck={(choice, isChecked) => {
          // Starts from both current values, and the computed key then overwrites the one that was
          // clicked. With mustBeAnimated on, checking mustHaveSeveralState gives true and true;
          // without the first step the other box would be lost.
          const { mustBeAnimated, mustHaveSeveralState } = animatedFilter;
          const choices = { mustBeAnimated, mustHaveSeveralState, [choice]: isChecked };
          // The constructor takes the two flags by position, so their order matters.
          set({ animatedFilter: new AnimatedFilter(choices.mustBeAnimated, choices.mustHaveSeveralState) });
        }}
      />
      <SetFilterSection
        title={t('Viewpoint')}
        choices={getViewpoints()}
        values={viewpointFilter.tags}
        onChange={(tags) => set({ viewpointFilter: new ViewpointFilter(tags) })}
      />
      <RangeFilterSection
        title={t('Pixel size')}
        min={Math.log2(DimensionFilter.boundMin)}
        max={Math.log2(DimensionFilter.boundMax)}
        step={0.5}
        scale={(position) => Math.round(2 ** position)}
        range={[Math.log2(dimensionFilter.dimensionMin), Math.log2(dimensionFilter.dimensionMax)]}
        setRange={([low, high]) => set({ dimensionFilter: new DimensionFilter(2 ** low, 2 ** high) })}
      />
      {!isSwapping && !hideObjectTypeFilter && (
        <SetFilterSection
          title={t('Type of objects')}
          choices={getObjectTypes()}
          values={objectTypeFilter.objectTypes}
          onChange={(types) => set({ objectTypeFilter: new ObjectTypeFilter(types) })}
        />
      )}
      <FilterSection title={t('Color')}>
        <HexColorField
          aria-label={t('Color')}
          color={filters.colorFilter.color}
          onChange={(color) => set({ colorFilter: new ColorFilter(color) })}
        />
      </FilterSection>
      <CheckboxFilterSection
        title={t('License')}
        choices={{ attributionFreeOnly: t('Exclude attribution requirements') }}
        isChecked={(choice) => filters.licenseFilter[choice]}
        onCheck={(_choice, isChecked) => set({ licenseFilter: new LicenseFilter(isChecked) })}
      />
    </FiltersPanel>
  );
});
