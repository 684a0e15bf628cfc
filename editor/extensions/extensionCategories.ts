import type { I18n } from '@lingui/core';

const translatedCategories = [
  'Ads',
  'Visual effect',
  'Text',
  'Audio',
  'Advanced',
  'Camera',
  'Input',
  'Game mechanic',
  'Movement',
  'Network',
  'Third-party',
  'User interface',
  'General',
];

/** Categories that the editor doesn't know, or can't translate without `i18n`, come back unchanged. */
export const extensionCategoryLabel = (category: string, i18n?: I18n | null): string =>
  i18n && translatedCategories.includes(category) ? i18n._(category) : category;
