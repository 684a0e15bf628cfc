import type { EditPlace } from '@editor/project/edits/EditTarget';
import { enumerateObjectTypes } from '@editor/project/objects/enumerateObjects';
import { wouldContainItself } from '@editor/project/objects/insertObjects';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg, t } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { type CatalogueEntry, type CatalogueSearch, TypeCatalogue } from './internal/TypeCatalogue';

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
  place: EditPlace;
  onClose(): void;
  onCreateNewObject(type: string): void;
}

/** Chooses a type of object. The host creates it. */
export function NewObjectDialog({ place, onClose, onCreateNewObject }: NewObjectDialogProps) {
  // The dialog is modal: the extensions don't change while it is open.
  const entries = useLazyValue(() => listObjectTypes(place));

  function choose(type: string): void {
    usageAnalytics.reportUsage('new-object', { name: type });
    search.update({ searchText: '' });
    onCreateNewObject(type);
  }

  return (
    <Dialog
      open
      id="new-object-dialog"
      title={t('New object')}
      fullHeight
      flexBody
      onRequestClose={onClose}
      actions={[<FlatButton key="close" id="close-button" label={t('Close')} onClick={onClose} />]}
      secondaryActions={[<HelpButton key="help" helpPagePath="/objects" />]}
    >
      <TypeCatalogue
        kind="object"
        entries={entries}
        search={search}
        searchBarId="object-type-search-bar"
        searchPlaceholder={msg('Search objects')}
        tutorialId="intro-object-types"
        showCategoryHeaders
        onChoose={choose}
      />
    </Dialog>
  );
}
