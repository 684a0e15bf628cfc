import { t } from '@foundation/i18n';
import { type CatalogueEntry, getSwitchableTypeIdentifier, groupSeparator } from './CatalogueEntry';

export interface InstructionsGroup<Entry> {
  groupName: string;
  children: InstructionsTree<Entry>;
}

/** Groups and entries side by side, in the order in which they were first met. */
export type InstructionsTree<Entry> = (Entry | InstructionsGroup<Entry>)[];

export const isGroup = <Entry extends CatalogueEntry>(
  node: Entry | InstructionsGroup<Entry>,
): node is InstructionsGroup<Entry> => 'groupName' in node;

/** Other groups follow these alphabetically, and "Advanced" comes last of all. */
const getCategoryOrder = () => [
  t('General'),
  t('Input'),
  t('Audio'),
  t('Text'),
  t('Camera'),
  t('User interface'),
  t('Game mechanic'),
  t('Movement'),
  t('Players'),
  t('Visual effect'),
  t('Ads'),
  t('Network'),
  t('Third-party'),
];

/** The first level holds only groups: entries without one go into a group with an empty name. */
export function buildInstructionsTree<Entry extends CatalogueEntry>(
  entries: readonly Entry[],
): InstructionsGroup<Entry>[] {
  const roots: InstructionsGroup<Entry>[] = [];
  const groupsByPath = new Map<string, InstructionsGroup<Entry>>();
  for (const entry of entries) {
    const names = entry.fullGroupName.split(groupSeparator).filter(Boolean);
    let level: InstructionsTree<Entry> = roots;
    let path = '';
    for (const groupName of names.length > 0 ? names : ['']) {
      path += groupSeparator + groupName;
      let group = groupsByPath.get(path);
      if (!group) {
        group = { groupName, children: [] };
        groupsByPath.set(path, group);
        level.push(group);
      }
      level = group.children;
    }
    level.push(entry);
  }

  const order = getCategoryOrder();
  const advanced = t('Advanced');
  const getRank = (name: string) =>
    order.includes(name) ? order.indexOf(name) : order.length + (name === advanced ? 1 : 0);
  return roots.sort(
    (a, b) => getRank(a.groupName) - getRank(b.groupName) || a.groupName.localeCompare(b.groupName),
  );
}

/** Returns the names of the groups that lead to a type, or null. */
export function findInstructionPathInTree(
  tree: InstructionsTree<CatalogueEntry>,
  type: string,
): string[] | null {
  const listedType = getSwitchableTypeIdentifier(type);
  for (const node of tree) {
    if (!isGroup(node)) {
      if (node.type === listedType) return [];
      continue;
    }
    const path = findInstructionPathInTree(node.children, type);
    if (path) return [node.groupName, ...path];
  }
  return null;
}
