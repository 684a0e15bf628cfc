import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';

const section = 'events-sheet';

export type DeprecatedInstructionWarning = 'no' | 'icon' | 'icon-and-deprecated-warning-text';

function readWarning(stored: unknown): DeprecatedInstructionWarning {
  if (stored === 'icon' || stored === 'icon-and-deprecated-warning-text') return stored;
  // Earlier versions stored whether there is an icon.
  return stored === true ? 'icon' : 'no';
}

/** How conditions and actions are shown, in events sheets and dialogs. */
export const instructionPreferences = definePreferences({
  eventsSheetShowObjectThumbnails: preference(true, {
    section,
    id: 'events-sheet-object-thumbnails',
    label: msg('Display object thumbnails in Events Sheets'),
  }),
  eventsSheetUseAssignmentOperators: preference(false, {
    section,
    id: 'events-sheet-assignment-operators',
    label: msg('Display assignment operators in Events Sheets'),
  }),
  /** From 1 (100 %) to 8. */
  eventsSheetIndentScale: preference(1, {
    section,
    id: 'events-sheet-indent-scale',
    label: msg('Indent Scale in Events Sheet'),
    choices: [
      [1, msg('100% (Default)')],
      ...[2, 3, 4, 5, 6, 7, 8].map((scale) => [scale, msg('{0}%', { 0: scale * 100 })] as const),
    ],
  }),
  eventsSheetCancelInlineParameter: preference<'cancel' | 'apply'>('apply', {
    section,
    id: 'events-sheet-escape-key-behavior',
    label: msg('Escape key behavior when editing an parameter inline'),
    choices: [
      ['cancel', msg('Cancel changes')],
      ['apply', msg('Apply changes')],
    ],
  }),
  showDeprecatedInstructionWarning: preference<DeprecatedInstructionWarning>(
    'no',
    {
      section,
      id: 'deprecated-instruction-warning',
      label: msg('Deprecated actions and conditions warning'),
      choices: [
        ['no', msg('No warning')],
        ['icon', msg('Icon only')],
        ['icon-and-deprecated-warning-text', msg('Icon and [DEPRECATED] text')],
      ],
    },
    readWarning,
  ),
});
