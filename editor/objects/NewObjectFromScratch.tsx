import type { EditPlace } from '@editor/project/edits/EditTarget';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import { wouldContainItself } from '@editor/project/objects/insertObjects';
import { useCatalogue, useCatalogueStatus } from '@editor/services/Catalogue';
import type { ShownExtension } from '@editor/stores/extensions/ExtensionDetails';
import { ExtensionInstallDialog } from '@editor/stores/extensions/ExtensionInstallDialog';
import { mergeStoreEntries } from '@editor/stores/extensions/storeEntries';
import {
  type CatalogueEntry,
  type CatalogueSearch,
  TypeCatalogue,
} from '@editor/stores/extensions/TypeCatalogue';
import { useStores } from '@editor/stores/StoresContext';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg, t } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { useMemo, useState } from 'react';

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

/** What the project can use. */
function listObjectTypes(place: EditPlace): CatalogueEntry[] {
  const types = enumerateObjectTypes(place.project, place.eventsFunctionsExtension ?? null);
  const noCycle = {
    label: t('No cycle'),
    tooltip: t(
      "This object can't be used here because it would create a circular dependency with the object being edited.",
    ),
  };
  return types
    .filter(({ type }) => type)
    .map(({ type, name, fullName, description, iconFilename, category, tags, assetStoreTag }) => {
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

const search: CatalogueSearch = new Store({ searchText: '', category: '' });

/** By category, with the most used types first. What the store doesn't recommend comes last. */
export function orderObjectTypes(
  installed: readonly CatalogueEntry[],
  others: readonly CatalogueEntry[],
  recommendedTypes: readonly string[] = [],
): CatalogueEntry[] {
  const first = [...firstObjectTypes, ...recommendedTypes];
  const getRank = ({ type }: CatalogueEntry) => (first.includes(type) ? first.indexOf(type) : first.length);
  const main = [...installed, ...others.filter(({ type }) => recommendedTypes.includes(type))].sort(
    (a, b) => getRank(a) - getRank(b),
  );
  const categories = new Set([...objectCategoriesOrder, ...main.map(({ category }) => category)]);
  return [
    ...[...categories].flatMap((each) => main.filter(({ category }) => category === each)),
    ...others.filter((entry) => !main.includes(entry)).map((entry) => ({ ...entry, group: t('Explore') })),
  ];
}

interface NewObjectFromScratchProps {
  place: EditPlace;
  onChoose(entry: CatalogueEntry): void;
}

/** The types of objects: those that the project has, and those in extensions of the store. */
export function NewObjectFromScratch({ place, onChoose }: NewObjectFromScratchProps) {
  const catalogue = useStores().objects;
  const registry = useCatalogue(catalogue);
  // The dialog is modal: the extensions don't change while it is open.
  const installedTypes = useLazyValue(() => listObjectTypes(place));
  const entries = useMemo(() => {
    const { installed, others } = mergeStoreEntries(installedTypes, registry?.headers ?? []);
    return orderObjectTypes(installed, others, registry?.firstIds);
  }, [installedTypes, registry]);
  const [shownExtension, setShownExtension] = useState<ShownExtension | null>(null);
  return (
    <>
      <TypeCatalogue
        kind="object"
        entries={entries}
        {...useCatalogueStatus(catalogue)}
        search={search}
        searchBarId="object-type-search-bar"
        searchPlaceholder={msg('Search objects')}
        tutorialId="intro-object-types"
        showCategoryHeaders
        onShowDetails={setShownExtension}
        onChoose={(type) => {
          usageAnalytics.reportUsage('new-object', { name: type });
          search.update({ searchText: '' });
          onChoose(entries.find((entry) => entry.type === type)!);
        }}
      />
      {shownExtension && (
        <ExtensionInstallDialog
          project={place.project}
          extension={shownExtension}
          isReadOnly
          onClose={() => setShownExtension(null)}
        />
      )}
    </>
  );
}
