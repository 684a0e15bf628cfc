import { i18n, msg } from '@foundation/i18n';
import { editorKeyAccelerators } from '../keyboard/editorKeyAccelerators';
import type { MenuItemTemplate } from '../menus/MenuItemTemplate';

/** What users do with the rows of a `TreePanel` by key, as the menus of the rows show it. */
const rowActions = {
  rename: { label: msg('Rename'), accelerator: editorKeyAccelerators.onRename },
  // Both keys delete. Lists have always shown this one.
  delete: { label: msg('Delete'), accelerator: 'Backspace' },
  duplicate: { label: msg('Duplicate'), accelerator: editorKeyAccelerators.onDuplicate },
  copy: { label: msg('Copy'), accelerator: editorKeyAccelerators.onCopy },
  cut: { label: msg('Cut'), accelerator: editorKeyAccelerators.onCut },
  paste: { label: msg('Paste'), accelerator: editorKeyAccelerators.onPaste },
  groupInFolder: { label: msg('Create new folder...'), accelerator: editorKeyAccelerators.onGroupInFolder },
};

export const makeRowMenuItem = (
  action: keyof typeof rowActions,
  click: MenuItemTemplate['click'],
  options?: Pick<MenuItemTemplate, 'label' | 'enabled' | 'visible'>,
): MenuItemTemplate => {
  const { label, accelerator } = rowActions[action];
  return { label: i18n._(label), accelerator, click, ...options };
};
