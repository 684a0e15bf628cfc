/** What users filter the assets by. Assets with a greater pertinence come first; 0 leaves them out. */
import type { vnObject } from '@core/library';
import type { AssetShortHeader, AssetStorePack } from '@editor/services/asset';
import type { ProductListingData } from '@editor/services/shop';
import { hexNumberToRgbColor, type RgbColor, rgbToHsl } from '@foundation/colors';
import { type SearchFilter, TagFilter } from '@ui/search/TagFilter';
import { isEffectAsset } from './assetKinds';

type AssetFilter = SearchFilter<AssetShortHeader>;

const noAttributionLicenses = [
  'CC0 (public domain)',
  'Apache 2.0',
  'Trademark of Varnoth Ltd (fair use authorised in Varnoth games)',
  'SIL Open Font License 1.1 (OFL)',
];

export class ViewpointFilter extends TagFilter<AssetShortHeader> {}

export class AnimatedFilter implements AssetFilter {
  constructor(
    readonly mustBeAnimated = false,
    readonly mustHaveSeveralState = false,
  ) {}

  getPertinence({ maxFramesCount, animationsCount }: AssetShortHeader): number {
    return (this.mustBeAnimated && maxFramesCount <= 1) || (this.mustHaveSeveralState && animationsCount <= 1)
      ? 0
      : 1;
  }
  hasFilters(): boolean {
    return this.mustBeAnimated || this.mustHaveSeveralState;
  }
}

/** In pixels. At its bounds, the range is open. */
export class DimensionFilter implements AssetFilter {
  static readonly boundMin = 8;
  static readonly boundMax = 2048;

  constructor(
    readonly dimensionMin = DimensionFilter.boundMin,
    readonly dimensionMax = DimensionFilter.boundMax,
  ) {}

  getPertinence({ width, height }: AssetShortHeader): number {
    return !width || !height || this.#isInRange(width) || this.#isInRange(height) ? 1 : 0;
  }
  #isInRange(size: number): boolean {
    const { boundMin, boundMax } = DimensionFilter;
    return (
      (this.dimensionMin === boundMin || this.dimensionMin <= size) &&
      (this.dimensionMax === boundMax || size <= this.dimensionMax)
    );
  }
  hasFilters(): boolean {
    return this.dimensionMin !== DimensionFilter.boundMin || this.dimensionMax !== DimensionFilter.boundMax;
  }
}

/** Stands for all types of effects. */
export const effectObjectTypeFilterValue = 'effect';

export class ObjectTypeFilter implements AssetFilter {
  constructor(readonly objectTypes: ReadonlySet<string> = new Set()) {}

  getPertinence(asset: AssetShortHeader): number {
    return this.objectTypes.size === 0 ||
      this.objectTypes.has(asset.objectType) ||
      (this.objectTypes.has(effectObjectTypeFilterValue) && isEffectAsset(asset))
      ? 1
      : 0;
  }
  hasFilters(): boolean {
    return this.objectTypes.size > 0;
  }
}

/** From 0 to 1. Two greys are compared without their hue. */
function getColorSimilarity(assetColor: RgbColor, other: RgbColor): number {
  const [assetHue, assetSaturation, assetLightness] = rgbToHsl(assetColor.r, assetColor.g, assetColor.b);
  const [otherHue, otherSaturation, otherLightness] = rgbToHsl(other.r, other.g, other.b);
  const differences = (otherSaturation - assetSaturation) ** 2 + (otherLightness - assetLightness) ** 2;
  if (assetSaturation === 0) return 1 - differences / 2;
  const turned = (((otherHue - assetHue + 0.5) % 1) + 1) % 1;
  const hueDistance = otherSaturation === 0 ? 1 : 2 * Math.abs(turned - 0.5);
  return 1 - (4 * hueDistance ** 2 + differences) / 6;
}

export class ColorFilter implements AssetFilter {
  constructor(readonly color: RgbColor | null = null) {}

  getPertinence({ dominantColors = [] }: AssetShortHeader): number {
    const { color } = this;
    if (!color) return 1;
    // Assets without a picture come last.
    return Math.max(
      Number.MIN_VALUE,
      ...dominantColors.map((each) => getColorSimilarity(hexNumberToRgbColor(each), color)),
    );
  }
  hasFilters(): boolean {
    return this.color !== null;
  }
}

export class LicenseFilter implements AssetFilter {
  constructor(readonly attributionFreeOnly = false) {}

  getPertinence({ license }: AssetShortHeader): number {
    return !this.attributionFreeOnly || noAttributionLicenses.includes(license) ? 1 : 0;
  }
  hasFilters(): boolean {
    return this.attributionFreeOnly;
  }
}

export interface PackTypes {
  isFree: boolean;
  isPremium: boolean;
  isOwned: boolean;
}

/** For packs, and for bundles. Only what the shop sells has prices. */
export class AssetPackTypeFilter implements SearchFilter<AssetStorePack | ProductListingData> {
  constructor(
    readonly types: PackTypes = { isFree: false, isPremium: false, isOwned: false },
    /** What the user has now. */
    private readonly received: readonly { id: string }[] = [],
  ) {}

  getPertinence(pack: AssetStorePack | ProductListingData): number {
    const { isFree, isPremium, isOwned } = this.types;
    const isSold = 'prices' in pack;
    const isReceived = isSold && this.received.some(({ id }) => id === pack.id);
    return !this.hasFilters() || (isOwned && isReceived) || (isPremium && isSold) || (isFree && !isSold)
      ? 1
      : 0;
  }
  hasFilters(): boolean {
    return Object.values(this.types).some(Boolean);
  }
}

const viewpoints = ['top-down', 'isometric', 'side view'];
const haveSameViewpoint = (a: readonly string[], b: readonly string[]): boolean => {
  const shared = viewpoints.some((tag) => a.includes(tag) && b.includes(tag));
  return shared || !viewpoints.some((tag) => a.includes(tag) || b.includes(tag));
};
const areBothAnimated = (a: AssetShortHeader, b: AssetShortHeader): boolean =>
  a.maxFramesCount > 1 === b.maxFramesCount > 1 && a.animationsCount > 1 === b.animationsCount > 1;
/** How much smaller the smaller number is: 1 when they are equal, or one of them isn't known. */
const getRatio = (a: number, b: number): number => (a > 0 && b > 0 ? Math.min(a, b) / Math.max(a, b) : 1);
const getArea = ({ width = 0, height = 0 }: AssetShortHeader): number => width * height;
const getProportion = ({ width = 0, height = 0 }: AssetShortHeader): number => (height ? width / height : 0);

/** Keeps what could stand beside another asset. */
export class SimilarAssetFilter implements AssetFilter {
  constructor(private readonly other: AssetShortHeader) {}

  getPertinence(asset: AssetShortHeader): number {
    const { other } = this;
    const isSimilar =
      asset.id !== other.id &&
      asset.objectType === other.objectType &&
      areBothAnimated(asset, other) &&
      haveSameViewpoint(asset.tags, other.tags) &&
      getRatio(getArea(asset), getArea(other)) >= 1 / 2 &&
      getRatio(getProportion(asset), getProportion(other)) >= 1 / 1.5;
    if (!isSimilar) return 0;
    const colors = (other.dominantColors ?? []).map(hexNumberToRgbColor);
    return Math.max(
      0,
      ...(asset.dominantColors ?? []).flatMap((color) =>
        colors.map((each) => getColorSimilarity(hexNumberToRgbColor(color), each)),
      ),
    );
  }
  hasFilters(): boolean {
    return true;
  }
}

/** The store has names of its own for the most used types. */
const storeObjectTypes: Record<string, string> = {
  Sprite: 'sprite',
  'TiledSpriteObject::TiledSprite': 'tiled',
  'PanelSpriteObject::PanelSprite': '9patch',
};
export const getAssetStoreObjectType = (objectType: string): string =>
  Object.hasOwn(storeObjectTypes, objectType) ? storeObjectTypes[objectType]! : objectType;

/** Too many assets have these to say that two of them are alike. */
const assetSwappingIgnoredTags = [
  ...viewpoints,
  ...['pixel art', 'pirate', 'space', 'sea', 'city', 'medieval', 'nature', 'forest'],
];

/** Ranks the assets by which an object could be replaced. Without an object, it does nothing. */
export class AssetSwappingFilter implements AssetFilter {
  readonly #objectType: string | null;
  readonly #hasAnimation: boolean;
  readonly #tags: string[];

  constructor(
    object: vnObject | null = null,
    /** The asset from which the object was made. */
    private readonly original: AssetShortHeader | null = null,
  ) {
    this.#objectType = object && (original?.objectType ?? getAssetStoreObjectType(object.getType()));
    this.#hasAnimation = !!object && object.getConfiguration().getAnimationsCount() > 0;
    this.#tags = (original?.tags ?? []).slice(1).filter((tag) => !assetSwappingIgnoredTags.includes(tag));
  }

  getPertinence(asset: AssetShortHeader): number {
    const { original } = this;
    if (this.#objectType === null) return 1;
    if (asset.objectType !== this.#objectType) return 0;
    if (!original) return this.#hasAnimation && asset.animationsCount <= 1 ? 0.8 : 1;
    const sharedTags = this.#tags.filter((tag) => asset.tags.includes(tag));
    const similarity =
      (haveSameViewpoint(asset.tags, original.tags) ? 1 : 0.8) *
      (this.#tags.length > 0 ? 0.8 + (0.2 * sharedTags.length) / this.#tags.length : 1) *
      (0.95 + 0.05 * getRatio(getArea(asset), getArea(original))) *
      (0.95 + 0.05 * getRatio(getProportion(asset), getProportion(original)));
    const isAnimated = original.maxFramesCount > 1 || original.animationsCount > 1;
    return isAnimated && areBothAnimated(asset, original)
      ? 0.76 + 2 * (Math.max(0.5, similarity) - 0.5) * 0.24
      : similarity;
  }
  hasFilters(): boolean {
    return this.#objectType !== null;
  }
}
