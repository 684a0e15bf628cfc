import type { i18n } from '@foundation/i18n';

/** One entry of every context menu, and of every menu of a button. */
export interface MenuItemTemplate {
  /** Identifies the item, for callers that change a template. */
  id?: string;
  label?: string;
  click?: () => unknown;
  /** Choosing a radio button closes the menu, which stays open for further checkboxes. */
  type?: 'separator' | 'checkbox' | 'radio';
  checked?: boolean;
  enabled?: boolean;
  visible?: boolean;
  /** Display only: the menu doesn't handle the shortcut. */
  accelerator?: string;
  submenu?: MenuItemTemplate[];
}

/** Called whenever the menu opens and after each checkbox toggle, so that the items are up to date. */
export type MenuBuilder<Options = unknown> = (
  translation: typeof i18n,
  options: Options,
) => MenuItemTemplate[];
