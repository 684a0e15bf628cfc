/** The types of objects that users can choose, and their order. */
import type { EditPlace } from '@editor/project/edits/EditTarget';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import { wouldContainItself } from '@editor/project/objects/insertObjects';
import { sortByIds } from '@editor/stores/extensions/storeEntries';
import type { CatalogueEntry } from '@editor/stores/extensions/TypeCatalogue';
import { t } from '@foundation/i18n';

/**
 * Goes before the recommended types in the order that `orderObjectTypes` sorts by.
 */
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
/**
 * Categories that aren't named here follow after these, in the order in which they first occur.
 */
const objectCategoriesOrder = ['General', 'Input', 'Text', 'User interface', 'Visual effect', 'Advanced'];

/** What the project can use. */
export function listObjectTypes(place: EditPlace): CatalogueEntry[] {
  const types = enumerateObjectTypes(place.project, place.eventsFunctionsExtension ?? null);
  const noCycle = {
    label: t('No cycle'),
    tooltip: t(
      "This object can't be used here because it would create a circular dependency with the object being edited.",
    ),
  };
  // Entries with an empty `type` are dropped, as there would be nothing to choose them by.
  return types
    .filter(({ type }) => type)
    .map(({ type, name, fullName, description, iconFilename, category, tags, assetStoreTag }) => {
      // Such a type stays in the list, disabled and with a chip that explains why, instead of
      // disappearing without a reason.
      const isDisabled = wouldContainItself(place, type);
      return {
        type,
        name,
        fullName,
        shortDescription: description,
        previewIconUrl: iconFilename,
        category,
        tags,
        assetStoreTag,
        isDisabled,
        chips: isDisabled ? [noCycle] : [],
      };
    });
}

/**
 * By category, with the most used types first. What the store doesn't recommend comes last, and first of that what others
 * explore.
 */
export function orderObjectTypes(
  installed: readonly CatalogueEntry[],
  others: readonly CatalogueEntry[],
  recommendedTypes: readonly string[] = [],
  exploredTypes: readonly string[] = [],
): CatalogueEntry[] {
  const first = [...firstObjectTypes, ...recommendedTypes];
  const getType = ({ type }: CatalogueEntry) => type;
  // Recommended types are listed among the installed ones, although they come from `others`.
  const recommended = others.filter(({ type }) => recommendedTypes.includes(type));
  // Sorted before being split by category, so that the order also holds within each category.
  const main = sortByIds([...installed, ...recommended], getType, first);
  // A set keeps the order of insertion and drops repeats. If `main` has entries in "Text" and
  // "Physics", "Text" keeps its third place and "Physics" comes after "Advanced".
  const categories = new Set([...objectCategoriesOrder, ...main.map(({ category }) => category)]);
  // Going through one category at a time puts its entries next to each other, and a category
  // without entries adds nothing. The remaining entries are copied to get their `group`, which
  // leaves the ones passed in unchanged.
  return [
    ...[...categories].flatMap((each) => main.filter(({ category }) => category === each)),
    ...sortByIds(
      others.filter((entry) => !main.includes(entry)),
      getType,
      exploredTypes,
    ).map((entry) => ({ ...entry, group: t('Explore') })),
  ];
}
