import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { Text } from '@ui/text/Text';
import { type ReactNode, useContext } from 'react';
import { AuthenticatedUserContext } from './AuthenticatedUserContext';

/** Stands where something needs an account, and the user isn't logged in. */
export function CreateAccountOrLoginPrompt({ message }: { message: ReactNode }) {
  const { onOpenCreateAccountDialog, onOpenLoginDialog } = useContext(AuthenticatedUserContext);
  return (
    <div style={{ maxWidth: 480, margin: '0 auto' }}>
      <ColumnStack noMargin>
        <Text align="center" noMargin>
          {message}
        </Text>
        <ResponsiveRowStack justifyContent="center">
          <RaisedButton
            primary
            id="create-account-button"
            label={t('Create my account')}
            onClick={onOpenCreateAccountDialog}
          />
          <FlatButton label={t('Login')} onClick={onOpenLoginDialog} />
        </ResponsiveRowStack>
      </ColumnStack>
    </div>
  );
}
