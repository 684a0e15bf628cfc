import type { i18n } from '@foundation/i18n';

/** One entry of every context menu, and of every menu of a button. */
export interface MenuItemTemplate {
  /** Tells the entry from others, for callers that change a template. */
  id?: string;
  label?: string;
  click?: () => unknown;
  type?: 'separator' | 'checkbox';
  checked?: boolean;
  enabled?: boolean;
  visible?: boolean;
  /** Only shown: the menu listens to no keys. */
  accelerator?: string;
  submenu?: MenuItemTemplate[];
}

/** Called whenever the menu opens, and after each of its check marks: the entries say what is true now. */
export type MenuBuilder<Options = unknown> = (
  translation: typeof i18n,
  options: Options,
) => MenuItemTemplate[];
