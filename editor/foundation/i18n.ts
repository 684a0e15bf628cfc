/**
 * Texts that users read. The English text is the message's id, with values and marked parts in it:
 *
 *     <Trans id="Delete <0>{name}</0>?" values={{ name }} components={[<b />]} />
 *     t('{count, plural, one {# scene} other {# scenes}}', { count })
 */
import { i18n, type MessageDescriptor } from '@lingui/core';
import { compileMessage } from '@lingui/message-utils/compileMessage';
import { wrapTranslateFunction } from './text/wrapTranslateFunction';

// Cached: otherwise a message is parsed again each time it is rendered.
const compiledMessages = new Map<string, ReturnType<typeof compileMessage>>();
i18n.setMessagesCompiler((message) => {
  // Most texts have no placeholder, and the extensions translate thousands of them at startup.
  if (!/[{}]|''/.test(message)) return [message];
  if (!compiledMessages.has(message)) compiledMessages.set(message, compileMessage(message));
  return compiledMessages.get(message)!;
});
i18n.load('en', {});
i18n.activate('en');
wrapTranslateFunction(i18n);

export { Trans } from '@lingui/react';
export { i18n, type MessageDescriptor };

export const t = (id: string, values?: Record<string, unknown>): string => i18n._(id, values);

/** A message that is declared before it is shown: `i18n._(message)` translates it. */
export const msg = (id: string, values?: Record<string, unknown>): MessageDescriptor => ({ id, values });
