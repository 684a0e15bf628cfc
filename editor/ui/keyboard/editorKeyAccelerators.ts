import { type EditorKey, editorKeyRecords } from '@foundation/preferences/editorKeys';
import { getNativeMenuAccelerator } from '@foundation/preferences/shortcuts';

/** How menus and tooltips write the keys of all editors. */
export const editorKeyAccelerators = Object.fromEntries(
  editorKeyRecords.map(([key, { shortcuts }]) => [key, getNativeMenuAccelerator(shortcuts[0] ?? '')]),
) as Record<EditorKey, string>;
