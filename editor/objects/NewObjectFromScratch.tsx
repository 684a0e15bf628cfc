/*
 * Lists object types to create a new object from, and hands the chosen entry to the host. The
 * types found at the edited place are merged with the headers of the store registry, then ordered
 * into the entries that the catalogue shows. Choosing one reports the usage, clears the search
 * text and passes the full entry to onChoose, whose promise goes back to the catalogue. Asking for
 * details opens a read-only dialog about the extension next to the list.
 */
import type { EditPlace } from '@editor/project/edits/EditTarget';
import { useCatalogue, useCatalogueStatus } from '@editor/services/Catalogue';
import type { ShownExtension } from '@editor/stores/extensions/ExtensionDetails';
import { ExtensionInstallDialog } from '@editor/stores/extensions/ExtensionInstallDialog';
import { mergeStoreEntries } from '@editor/stores/extensions/storeEntries';
import {
  type CatalogueEntry,
  type CatalogueSearch,
  TypeCatalogue,
} from '@editor/stores/extensions/TypeCatalogue';
import { stores } from '@editor/stores/stores';
import { useLazyValue } from '@foundation/hooks/useLazyValue';
import { msg } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { usageAnalytics } from '@foundation/services/usageAnalytics';
import { useMemo, useState } from 'react';
import { listObjectTypes, orderObjectTypes } from './listObjectTypes';

/**
 * Kept at module level, so the search outlives the component and is shared by its instances.
 */
const search: CatalogueSearch = new Store({ searchText: '', category: '' });

interface NewObjectFromScratchProps {
  place: EditPlace;
  onChoose(entry: CatalogueEntry): Promise<void>;
}

/** The types of objects: those that the project has, and those in extensions of the store. */
export function NewObjectFromScratch({ place, onChoose }: NewObjectFromScratchProps) {
  const catalogue = stores.objects;
  const registry = useCatalogue(catalogue);
  // The dialog is modal: the extensions don't change while it is open.
  const installedTypes = useLazyValue(() => listObjectTypes(place));
  // Until the registry is there, the merge gets an empty list of headers, so the types of the
  // project can be shown before those of the store.
  const entries = useMemo(() => {
    const { installed, others } = mergeStoreEntries(installedTypes, registry?.headers ?? []);
    return orderObjectTypes(installed, others, registry?.firstIds, registry?.secondIds);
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
          // The category isn't part of this update, only the text.
          search.update({ searchText: '' });
          // The catalogue hands back a type, not an entry. The assertion holds as long as that
          // type comes from the entries passed above.
          return onChoose(entries.find((entry) => entry.type === type)!);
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
