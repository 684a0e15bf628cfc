/*
 * Offers the user's purchases within the profile, as a short text with a button that opens the
 * list in a dialog of its own.
 */
import type { Session } from '@editor/services/makeServiceClient';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { PurchasesDialog } from './PurchasesDialog';

export function PurchasesSection({ session }: { session: Session }) {
  // The dialog is mounted only while this is true, so each opening begins with fresh state,
  // without a download or an error from the time before.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <ResponsiveRowStack noMargin alignItems="center" justifyContent="space-between">
      <div>
        <Text size="block-title">{t('Purchases')}</Text>
        <Text noMargin>{t('Download invoices, and find the links of gifts that you bought.')}</Text>
      </div>
      <RaisedButton primary label={t('See purchases')} onClick={() => setIsOpen(true)} />
      {isOpen && <PurchasesDialog session={session} onClose={() => setIsOpen(false)} />}
    </ResponsiveRowStack>
  );
}
