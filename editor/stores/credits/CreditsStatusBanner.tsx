/*
 * Shows the credit balance found in the signed-in user's limits. The limits are requested again on
 * mount, so a balance already loaded appears first and the fresh one replaces it.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { i18n, t } from '@foundation/i18n';
import { CoinIcon } from '@ui/icons/icons';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { useContext, useEffect } from 'react';

/** How many credits the user has now. */
export function CreditsStatusBanner() {
  const user = useContext(AuthenticatedUserContext);
  const credits = useAuthenticatedUser(({ limits }) => limits?.credits.userBalance.amount);
  // React takes what an effect returns for its cleanup, so void drops the promise.
  useEffect(() => void user.refresh('limits'), [user]);
  // A balance of 0 is still shown.
  if (credits === undefined) return null;
  return (
    <Surface
      variant="outlined"
      background="light"
      style={{ display: 'flex', alignItems: 'center', gap: 8, padding: 8, borderRadius: 8 }}
    >
      <CoinIcon />
      <Text noMargin>{t('Credits available: {0}', { 0: i18n.number(credits) })}</Text>
    </Surface>
  );
}
