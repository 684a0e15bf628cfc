import { t } from '@foundation/i18n';
import type { ReactNode } from 'react';
import { MessageSnackbar } from './MessageSnackbar';
import { useDismissal } from './useDismissal';

interface DismissableInfoBarProps {
  /** The key under which the preferences store that the hint was dismissed. */
  identifier: string;
  message: ReactNode;
  hide(): void;
}

/** A hint at the edge of the window. "Got it" hides it permanently. */
export function DismissableInfoBar({ identifier, message, hide }: DismissableInfoBarProps) {
  const [isDismissed, dismiss] = useDismissal(identifier);
  return (
    <MessageSnackbar
      visible={!isDismissed}
      duration={10_000}
      message={message}
      hide={hide}
      actionLabel={t('Got it')}
      onActionClick={() => {
        dismiss();
        hide();
      }}
    />
  );
}
