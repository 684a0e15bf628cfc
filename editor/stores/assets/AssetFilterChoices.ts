import { Store } from '@foundation/Store';
import {
  AnimatedFilter,
  AssetSwappingFilter,
  ColorFilter,
  DimensionFilter,
  LicenseFilter,
  ObjectTypeFilter,
  type PackTypes,
  ViewpointFilter,
} from './searchFilters';

const makeAssetFilters = () => ({
  animatedFilter: new AnimatedFilter(),
  viewpointFilter: new ViewpointFilter(),
  dimensionFilter: new DimensionFilter(),
  objectTypeFilter: new ObjectTypeFilter(),
  colorFilter: new ColorFilter(),
  licenseFilter: new LicenseFilter(),
  packTypes: { isFree: false, isPremium: false, isOwned: false } as PackTypes,
});
type AssetFilters = ReturnType<typeof makeAssetFilters>;

/** What the user has chosen in the filters panel. It survives closing the store. */
export class AssetFilterChoices extends Store<AssetFilters & { assetSwappingFilter: AssetSwappingFilter }> {
  constructor() {
    super({ ...makeAssetFilters(), assetSwappingFilter: new AssetSwappingFilter() });
  }
  /** What is being swapped stays. */
  clearAllFilters = (): void => this.update(makeAssetFilters());
}
