/*
 * Turns the headers of the store into catalogue entries and joins them with the entries of the
 * project. The merge keeps the two apart: installed entries get the store's translations and
 * extension, and the rest become new entries that name the extension they need. Sorting by given
 * ids is a separate step, which works on any items.
 */
import type { BehaviorShortHeader, ObjectShortHeader } from '@editor/services/extensionRegistry';
import { i18n, t } from '@foundation/i18n';
import { isCompatible, type ShownExtension } from './ExtensionDetails';
import type { CatalogueEntry } from './TypeCatalogue';

type PartHeader = BehaviorShortHeader | ObjectShortHeader;

/** The store's texts are in English. Those that the editor's translators know are shown in the user's language. */
export const translateStoreText = (text: string): string => (text ? i18n._(text) : '');

/**
 * The name has to come after the spread: the header's own name is that of the object or behavior,
 * and here the extension's is needed.
 */
const getExtensionOf = (header: PartHeader): ShownExtension => ({
  ...header,
  name: header.extensionName,
});

function getStoreChips(header: Pick<PartHeader, 'tier' | 'varnothVersion'>): CatalogueEntry['chips'] {
  return [
    ...(isCompatible(header) ? [] : [{ label: t('Need latest Varnoth version') }]),
    ...(header.tier === 'experimental' ? [{ label: t('Experimental'), isFilled: true }] : []),
  ];
}

/**
 * An incompatible entry is still listed, but disabled and with a chip that says why. The asset tag
 * is copied only from headers that have the field.
 */
const toEntry = (header: PartHeader): CatalogueEntry => ({
  type: header.type,
  name: header.name,
  fullName: translateStoreText(header.fullName),
  shortDescription: translateStoreText(header.description),
  previewIconUrl: header.previewIconUrl,
  category: header.category,
  tags: header.tags,
  tier: header.tier,
  storeExtension: getExtensionOf(header),
  neededExtension: header.extensionName,
  ...('assetStoreTag' in header && { assetStoreTag: header.assetStoreTag }),
  chips: getStoreChips(header),
  isDisabled: !isCompatible(header),
});

/** First those that the registry names, in its order. */
export function sortByIds<Item>(
  items: readonly Item[],
  getId: (item: Item) => string,
  firstIds: readonly string[] = [],
): Item[] {
  // If an id is given twice, its last position counts.
  const ranks = new Map(firstIds.map((id, index) => [id, index]));
  // Ids that aren't named share the rank after the last one. With ["b", "a"], the items a, c, b, d
  // get the ranks 1, 2, 0, 2 and end up as b, a, c, d.
  const getRank = (item: Item) => ranks.get(getId(item)) ?? firstIds.length;
  // Sorts a copy, as sort works in place. It is stable, so items of equal rank keep their order.
  return [...items].sort((a, b) => getRank(a) - getRank(b));
}

/** What the project has, as the store knows it, and what only the store has. */
export function mergeStoreEntries(
  installed: readonly CatalogueEntry[],
  headers: readonly PartHeader[],
): { installed: CatalogueEntry[]; others: CatalogueEntry[] } {
  const byType = new Map(headers.map((header) => [header.type, header]));
  const installedTypes = new Set(installed.map(({ type }) => type));
  return {
    installed: installed.map((entry) => {
      const header = byType.get(entry.type);
      // What the store doesn't know is passed on as the same object.
      if (!header) return entry;
      return {
        ...entry,
        // A text that the user has changed stays.
        fullName: entry.fullName === header.fullName ? translateStoreText(header.fullName) : entry.fullName,
        shortDescription:
          entry.shortDescription === header.description
            ? translateStoreText(header.description)
            : entry.shortDescription,
        storeExtension: getExtensionOf(header),
      };
    }),
    others: headers.filter(({ type }) => !installedTypes.has(type)).map(toEntry),
  };
}
