import { msg } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { definePreferences, preference } from '@foundation/preferences/preference';
import { hasService } from '@foundation/services/serviceUrls';

const section = 'previews';
const isOnDesktop = () => isDesktop;

export const previewPreferences = definePreferences({
  autosaveOnPreview: preference(true, {
    section,
    id: 'autosave-on-preview',
    label: msg('Auto-save project on preview'),
  }),
  fetchPlayerTokenForPreviewAutomatically: preference(true, {
    section,
    id: 'fetch-player-token-for-preview',
    label: msg('Automatically log in as a player in preview'),
    isShown: () => hasService('play'),
  }),
  openDiagnosticReportAutomatically: preference(true, {
    section,
    id: 'open-diagnostic-report-automatically',
    label: msg('Automatically open the diagnostic report at preview'),
  }),
  blockPreviewAndExportOnDiagnosticErrors: preference(false, {
    section,
    id: 'block-preview-on-diagnostic-errors',
    label: msg('Block preview and export when diagnostic errors are found'),
  }),
  previewCrashReportUploadLevel: preference<'exclude-javascript-code-events' | 'none'>(
    'exclude-javascript-code-events',
    {
      section,
      id: 'preview-crash-reports',
      label: msg('Send crash reports during previews to {productName}', {
        productName: ProductConfig.productName,
      }),
      note: msg('No effect in this version: nothing is sent.'),
      toggledValues: ['none', 'exclude-javascript-code-events'],
      isShown: () => hasService('analytics'),
    },
  ),
  takeScreenshotOnPreview: preference(true, {
    section,
    id: 'take-screenshot-on-preview',
    label: msg('Take a screenshot during previews, for the game dashboard and the games website'),
    isShown: () => hasService('game'),
  }),
  isMenuBarHiddenInPreview: preference(true, {
    section,
    id: 'hide-menu-bar-in-preview',
    label: msg('Hide the menu bar in the preview window'),
    note: msg('No effect in this version: preview windows have no menu bar.'),
    isShown: isOnDesktop,
  }),
  isAlwaysOnTopInPreview: preference(false, {
    section,
    id: 'always-on-top-in-preview',
    label: msg('Always display the preview window on top of the editor'),
    note: msg("No effect in this version: it can't keep a window on top."),
    isShown: isOnDesktop,
  }),
  /** Its label names the shortcut, so the preferences dialog writes it. */
  useShortcutToClosePreviewWindow: preference(true),
  /** In pixels from the left and bottom edges of the window. */
  gameplayTestFramePosition: preference<{ left: number; bottom: number } | null>(null),
  gameplayTestFrameZoomFactor: preference<number | null>(null),
});
