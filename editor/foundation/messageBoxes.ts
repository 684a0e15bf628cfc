import { t } from './i18n';
import { usageAnalytics } from './services/usageAnalytics';
import { getFailureText } from './services/WebApiError';
import { EditorWindow } from './window/EditorWindow';

export const showInfoBox = (message: string): void => EditorWindow.showMessageBox(message, 'info');

export function showWarningBox(
  message: string,
  /** With `delayToNextTick` the box, which blocks the page, waits until the current task has finished. */
  { delayToNextTick = false }: { delayToNextTick?: boolean } = {},
): void {
  const show = () => EditorWindow.showMessageBox(message, 'warning');
  if (delayToNextTick) setTimeout(show, 0);
  else show();
}

/** For a paste that fails: other programs can change what the editor has copied. */
export function reportDamagedClipboard(error: unknown): void {
  console.warn("The content of the clipboard can't be read.", error);
  showWarningBox(t('The content of the clipboard is damaged. Copy it again.'), { delayToNextTick: true });
}

/** For a paste that left out what doesn't fit there: names, or kinds of things. The hint says what helps. */
export function reportLeftOut(names: readonly string[], hint?: string | null): void {
  if (names.length === 0) return;
  const message = t("This doesn't fit here, and was not pasted: {names}", { names: names.join(', ') });
  showWarningBox([message, hint].filter(Boolean).join('\n\n'), { delayToNextTick: true });
}

/** The box ends with the reason: callers only say what failed. */
export function showErrorBox({
  message,
  rawError,
  errorId,
  doNotReport = false,
}: {
  message: string;
  rawError?: unknown;
  /** Names the kind of failure in logs and reports. */
  errorId: string;
  doNotReport?: boolean;
}): void {
  EditorWindow.showMessageBox([message, getFailureText(rawError)].filter(Boolean).join('\n\n'), 'error');
  if (!doNotReport) usageAnalytics.reportError({ message, kind: 'error', rawError, errorId });
  console.error(`${errorId}: "${message}". Raw error:`, rawError);
}
