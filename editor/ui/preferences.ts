import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';
import type { EditorMosaicNode } from './mosaic/internal/layout';

/** True under the identifier of what the user has dismissed. */
export type HiddenNotices = Readonly<Record<string, boolean>>;

export const uiPreferences = definePreferences({
  backdropClickBehavior: preference<'cancel' | 'apply' | 'nothing'>('nothing', {
    section: 'dialogs',
    id: 'backdrop-click-behavior',
    label: msg('Dialog backdrop click behavior'),
    choices: [
      ['cancel', msg('Cancel changes')],
      ['apply', msg('Apply changes')],
      ['nothing', msg('Do nothing')],
    ],
  }),
  hiddenAlertMessages: preference<HiddenNotices>({}),
  hiddenTutorialHints: preference<HiddenNotices>({}),
  /** The layouts of docked panes that the user has changed. */
  defaultEditorMosaicNodes: preference<Readonly<Record<string, EditorMosaicNode | null>>>({}),
});
