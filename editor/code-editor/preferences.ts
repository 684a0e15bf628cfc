/*
 * Defines the preferences that the code editor reads for its theme, text size and type errors. The
 * theme is chosen by its themeName, so the default 'vs-dark' has to remain an entry of
 * codeEditorThemes.
 */
import { msg } from '@foundation/i18n';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { codeEditorThemes } from './codeEditorThemes';

export const codeEditorPreferences = definePreferences({
  codeEditorThemeName: preference('vs-dark', {
    section: 'appearance',
    id: 'code-editor-theme',
    label: msg('Code editor Theme'),
    choices: codeEditorThemes.map(({ themeName, name }) => [themeName, msg('{name}', { name })]),
  }),
  /** The size of the texts in pixels, also of events. */
  eventsSheetZoomLevel: preference(14),
  showJsTypeError: preference(false, {
    section: 'events-sheet',
    id: 'show-js-type-error',
    label: msg('Show type errors in JavaScript events (needs a restart)'),
  }),
});
