/** The rows of the property list. */
import type { PropertyFolderOrProperty } from '@core/library';
import type { PropertyList } from '@editor/extensions/edits/properties';
import { t } from '@foundation/i18n';
import type { TreeViewItem } from '@ui/tree/TreeViewItem';

/**
 * A row with `children` is a folder and one without is a property, the configuration entry or a
 * placeholder. An empty sub folder still has an empty array.
 */
export interface PropertyRow extends TreeViewItem {
  id: string;
  name: string;
  icon?: string;
  children?: PropertyRow[];
  /** What it stands for: a root row has the root folder. The configuration entry and placeholders have none. */
  target?: RowTarget;
}

export interface RowTarget {
  list: PropertyList;
  node: PropertyFolderOrProperty;
}

/**
 * The one row id that does not come from `getRowId`, as this row stands for no node of a list.
 */
export const configurationRowId = 'events-based-entity-configuration';

/**
 * Types that are missing here get the text icon in `makeRow`: Color, for instance, ends up as
 * string_black.svg.
 */
const iconNames: Record<string, string | undefined> = {
  Number: 'number',
  NumberWithChoices: 'number',
  Boolean: 'boolean',
  Behavior: 'behavior',
  Resource: 'resource',
};

/**
 * Sharing is tested first, so a shared list gets the scene title whatever its scope holds.
 */
export function getPropertyListTitle({ scope, isShared }: PropertyList): string {
  if (isShared) return t('Scene properties');
  return scope.eventsBasedBehavior ? t('Behavior properties') : t('Object properties');
}

/**
 * The root is tested before other folders because it is a folder too. Its id is fixed,
 * 'properties' or 'shared-properties', so the two lists can stand in one tree. The other ids are
 * built on `ptr` and not on the name, so a rename leaves them as they are.
 */
export function getRowId({ list, node }: RowTarget): string {
  const prefix = list.isShared ? 'shared-' : '';
  if (node.isRootFolder()) return `${prefix}properties`;
  return node.isFolder() ? `property-folder-${node.ptr}` : `${prefix}property-${node.getProperty().ptr}`;
}

/**
 * Calls itself for the nodes inside a folder and hands the same list down, so that each target can
 * be edited without looking up its list.
 */
function makeRow(target: RowTarget): PropertyRow {
  const { list, node } = target;
  const id = getRowId(target);
  if (!node.isFolder()) {
    const property = node.getProperty();
    return {
      id,
      target,
      name: property.getName(),
      icon: `res/functions/${iconNames[property.getType()] ?? 'string'}_black.svg`,
    };
  }
  const children = node.children.map((child) => makeRow({ list, node: child }));
  if (!node.isRootFolder()) return { id, target, name: node.getFolderName(), icon: 'FOLDER', children };
  // Only an empty root gets a placeholder. It has no target, so code that handles rows must allow
  // for that.
  if (children.length === 0)
    children.push({
      id: `${id}-placeholder`,
      name: t('Start by adding a new property.'),
      isPlaceholder: true,
    });
  return { id, target, name: getPropertyListTitle(list), isRoot: true, children };
}

export const makePropertyRows = (lists: readonly PropertyList[]): PropertyRow[] => [
  { id: configurationRowId, name: t('Configuration'), icon: 'res/icons_default/properties_black.svg' },
  ...lists.map((list) => makeRow({ list, node: list.properties.getRootFolder() })),
];

/**
 * Depth first: a row comes right before its own descendants, in the order in which a fully opened
 * tree shows them.
 */
export const flattenRows = (rows: readonly PropertyRow[]): PropertyRow[] =>
  rows.flatMap((row) => [row, ...flattenRows(row.children ?? [])]);
