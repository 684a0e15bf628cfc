/*
 * Shows a problem text in a notice, with a "Try again" button only when the caller passes
 * `onRetry`.
 */
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { NoticeMessage } from '@ui/status/NoticeMessage';

interface ProblemNoticeProps {
  kind?: 'warning' | 'error';
  /**
   * Put on the text itself, not on the notice around it.
   */
  id?: string;
  problem: string;
  onRetry?(): void;
}

/** Why something of the platform isn't shown, or wasn't done. */
export const ProblemNotice = ({ kind = 'error', id, problem, onRetry }: ProblemNoticeProps) => (
  <NoticeMessage
    kind={kind}
    renderRightButton={onRetry && (() => <FlatButton label={t('Try again')} onClick={onRetry} />)}
  >
    <span id={id}>{problem}</span>
  </NoticeMessage>
);
