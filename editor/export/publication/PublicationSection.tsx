import { platformApi, usePlatformAuth } from '@editor/platform/PlatformAuthContext';
import { WalletSignInButton } from '@editor/platform/signIn/WalletSignInButton';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { hasService } from '@foundation/services/serviceUrls';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { useEffect } from 'react';
import { PublicationCard, type PublicationCardProps } from './PublicationCard';

/** Null when this run of the editor has no games platform. */
const api = ProductConfig.websiteUrl ? platformApi : null;

/** Whether the user must sign in before anything else. With accounts of the online services, exports need no wallet. */
export function usePublicationGate(): { asksForSignIn: boolean; blocksExports: boolean } {
  const { available, session } = usePlatformAuth();
  const asksForSignIn = api !== null && available && !session?.nickname;
  return { asksForSignIn, blocksExports: asksForSignIn && !hasService('user') };
}

/** What the games platform adds to the Share dialog: the way to publish there, once the user has signed in. */
export function PublicationSection({
  onClose,
  ...props
}: Omit<PublicationCardProps, 'api'> & { onClose(): void }) {
  const { mode, session, openNicknameDialog } = usePlatformAuth();
  const { asksForSignIn, blocksExports } = usePublicationGate();
  // On the desktop, users sign in at the gate, which this dialog would cover.
  const isGateCovered = asksForSignIn && mode === 'desktop-browser';
  const close = useStableCallback(onClose);
  useEffect(() => {
    if (isGateCovered) close();
  }, [isGateCovered, close]);
  if (!api) return null;
  if (!asksForSignIn) return <PublicationCard {...props} api={api} />;
  // It would look as if the other ways to publish needed a wallet. The home page offers the sign-in, too.
  if (!blocksExports) return null;
  return (
    <ColumnStack noMargin alignItems="center">
      <Text size="block-title" align="center">
        {t('Sign in to publish your game')}
      </Text>
      <Text noMargin align="center">
        {t(
          'You can create, edit, and preview games without signing in. Connect your wallet and choose a nickname to export or publish your game.',
        )}
      </Text>
      <div id="share-auth-gate" style={{ marginTop: 20 }}>
        {session ? (
          <RaisedButton
            primary
            size="large"
            id="share-choose-nickname"
            label={t('Choose nickname')}
            onClick={openNicknameDialog}
          />
        ) : (
          <WalletSignInButton id="share-sign-in" size="large" />
        )}
      </div>
    </ColumnStack>
  );
}
