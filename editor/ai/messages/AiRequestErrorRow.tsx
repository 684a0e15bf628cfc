/*
 * Explains why an answer failed and offers the ways to go on. The code of the error is first
 * reduced to a kind, which sets the title, the explanation and whether a retry makes sense.
 * Starting a new chat is possible in each case, and becomes the main button when there is no
 * retry.
 */
import type { AiRequestError } from '@editor/services/generation';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { AddIcon, ErrorIcon, ReloadIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { ChatActionButton } from './ChatActionButton';

type AiRequestErrorKind = 'too-large' | 'stuck' | 'unavailable' | 'too-slow' | 'transient';

/**
 * Codes that are not listed here count as 'transient'. Two codes may share a kind, as both do that
 * end in 'too-slow'.
 */
const kindsByCode: Record<string, AiRequestErrorKind> = {
  'context-too-large': 'too-large',
  'repeated-tool-call-loop': 'stuck',
  'provider-unavailable': 'unavailable',
  'model-timeout': 'too-slow',
  'completion-budget-exhausted': 'too-slow',
};

/**
 * Typed by kind, so a new kind does not compile until it has a title.
 */
const titles: Record<AiRequestErrorKind, MessageDescriptor> = {
  'too-large': msg('This chat is too long'),
  stuck: msg('The AI got stuck'),
  unavailable: msg('The AI is unavailable right now'),
  'too-slow': msg('The AI took too long to answer'),
  transient: msg('The AI ran into an error'),
};

/**
 * Looks at own keys only: a code such as 'constructor' would otherwise find what each object
 * inherits, and no title would match it. A null error is 'transient' as well.
 */
const getAiRequestErrorKind = (error: AiRequestError | null): AiRequestErrorKind =>
  error && Object.hasOwn(kindsByCode, error.code) ? kindsByCode[error.code]! : 'transient';

function getAiRequestErrorExplanation(
  errorKind: AiRequestErrorKind,
  canRetry: boolean,
  hasExhaustedRetries: boolean,
): string {
  // Comes first, because a chat that is too long stays so however often it is tried.
  if (errorKind === 'too-large')
    return t('The AI can remember no more of it. What it did for your game stays: go on in a new chat.');
  // Goes before canRetry, so after several failures the text no longer promises that the chat can
  // go on, even while the retry button is still there.
  if (hasExhaustedRetries) return t('It failed several times in a row. Try again later, or in a new chat.');
  return canRetry
    ? t('Nothing is lost: it can go on from where it stopped.')
    : t('What it did for your game stays. Go on in a new chat.');
}

interface AiRequestErrorRowProps {
  error: AiRequestError | null;
  /** Null when the chat can't be retried. */
  onRetry: (() => Promise<void>) | null;
  /**
   * Changes the explanation only, not the buttons.
   */
  hasExhaustedRetries: boolean;
  onStartNewChat: () => void;
}

/** Why the AI stopped, and how to go on. */
export function AiRequestErrorRow({
  error,
  onRetry,
  hasExhaustedRetries,
  onStartNewChat,
}: AiRequestErrorRowProps) {
  const [isRetrying, setIsRetrying] = useState(false);
  const kind = getAiRequestErrorKind(error);
  // Even with onRetry given, a chat that is too long gets no retry button.
  const canRetry = !!onRetry && kind !== 'too-large';
  const retry = async () => {
    // Disables the button, so that a second click cannot start another retry. It is freed in
    // finally, thus also after a failed attempt, and the rejection still reaches the caller of
    // retry().
    setIsRetrying(true);
    await onRetry?.().finally(() => setIsRetrying(false));
  };
  // The message of the error is written out for 'transient' and 'unavailable'. For the other kinds
  // it is only the tooltip of the code.
  return (
    <div role="alert">
      <div style={{ display: 'flex', alignItems: 'center', gap: 8 }}>
        <ErrorIcon style={{ fontSize: 18, color: 'var(--theme-message-error-color)' }} />
        <b>{i18n._(titles[kind])}</b>
        {error && (
          <code title={error.message} style={{ opacity: 0.75, overflowWrap: 'anywhere' }}>
            {error.code}
          </code>
        )}
      </div>
      <Text size="body-small" color="secondary">
        {/* The user's own provider says what to do about it. */}
        {kind === 'transient' || kind === 'unavailable' ? `${error?.message ?? ''} ` : ''}
        {getAiRequestErrorExplanation(kind, canRetry, hasExhaustedRetries)}
      </Text>
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: 8 }}>
        {canRetry && (
          <ChatActionButton
            emphasis="primary"
            icon={<ReloadIcon fontSize="small" />}
            label={isRetrying ? t('Retrying...') : t('Retry')}
            disabled={isRetrying}
            onClick={() => retry()}
          />
        )}
        <ChatActionButton
          emphasis={canRetry ? 'quiet' : 'primary'}
          icon={<AddIcon fontSize="small" />}
          label={t('Start a new chat')}
          onClick={onStartNewChat}
        />
      </div>
    </div>
  );
}
