import { msg } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { useAlertDialogs } from '../dialogs/useAlertDialogs';
import { type NoticeKind, NoticeMessage } from './NoticeMessage';
import { useDismissal } from './useDismissal';

interface DismissableNoticeMessageProps {
  /** The key under which the preferences store that the hint was dismissed. */
  identifier: string;
  kind?: NoticeKind;
  children: ReactNode;
}

/** A hint that can be hidden permanently. */
export function DismissableNoticeMessage({
  identifier,
  kind = 'info',
  children,
}: DismissableNoticeMessageProps) {
  const [isDismissed, dismiss] = useDismissal(identifier);
  const { showConfirmation } = useAlertDialogs();
  if (isDismissed) return null;

  const hide = async () => {
    const isConfirmed = await showConfirmation({
      title: msg('Hide this hint?'),
      message: msg(
        "Are you sure you want to hide this hint? You won't see it again, unless you re-activate it from the preferences.",
      ),
    });
    if (isConfirmed) dismiss();
  };
  return (
    <NoticeMessage kind={kind} onHide={hide}>
      {children}
    </NoticeMessage>
  );
}
