import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { getFailureText } from '@foundation/services/WebApiError';
import { escapeMarkdown } from '@foundation/text/escapeMarkdown';
import type { AlertOptions } from './AlertDialogContext';

/** An alert about something that failed. It ends with the reason, so that callers only say what failed. */
export function failureAlert(
  title: MessageDescriptor,
  error: unknown,
  message?: MessageDescriptor,
): AlertOptions {
  const reason = escapeMarkdown(getFailureText(error));
  const texts = [message && i18n._(message), reason].filter(Boolean);
  return { title, message: msg('{text}', { text: texts.join('\n\n') }) };
}
