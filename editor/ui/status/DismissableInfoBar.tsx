import { t } from '@foundation/i18n';
import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { type ReactNode, useContext } from 'react';
import { MessageSnackbar } from './MessageSnackbar';

interface DismissableInfoBarProps {
  /** The key under which the preferences store that the hint was dismissed. */
  identifier: string;
  message: ReactNode;
  hide(): void;
}

/** A hint at the edge of the window. "Got it" hides it permanently. */
export function DismissableInfoBar({ identifier, message, hide }: DismissableInfoBarProps) {
  const { values, showAlertMessage } = useContext(PreferencesContext);
  return (
    <MessageSnackbar
      visible={!values.hiddenAlertMessages[identifier]}
      duration={10_000}
      message={message}
      hide={hide}
      actionLabel={t('Got it')}
      onActionClick={() => {
        showAlertMessage(identifier, false);
        hide();
      }}
    />
  );
}
