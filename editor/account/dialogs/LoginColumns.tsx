import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useWindowSize } from '@ui/window/useWindowSize';
import { Apple, GitBranch, Globe } from 'lucide-react';
import { type CSSProperties, type ReactNode, useContext } from 'react';
import type { LoginProviderName } from '../AuthenticatedUserContext';
import { wrongProviderCode } from './accountErrorTexts';

const GoogleIcon = outlineIcon(Globe);
const GithubIcon = outlineIcon(GitBranch);
const AppleIcon = outlineIcon(Apple);

const useIsColumn = (): boolean => {
  const { isMobile, isLandscape } = useWindowSize();
  return isMobile && !isLandscape;
};

/** A line with a short text in its middle, between what stands beside each other or, on phones, below. */
function TextSeparator({ text }: { text: string }) {
  const { color } = useContext(UiThemeContext).home.separator;
  const isColumn = useIsColumn();
  const line: CSSProperties = isColumn
    ? { flex: 1, borderTop: `2px solid ${color}` }
    : { flex: 1, borderLeft: `2px solid ${color}` };
  return (
    <div
      style={{
        display: 'flex',
        flexDirection: isColumn ? 'row' : 'column',
        alignItems: 'center',
        gap: 8,
        padding: isColumn ? '8px 0' : '0 8px',
      }}
    >
      <div style={line} />
      <Text size="body2" noMargin>
        {text}
      </Text>
      <div style={line} />
    </div>
  );
}

interface LoginColumnsProps {
  error: unknown;
  disabled: boolean;
  onLoginWithProvider(provider: LoginProviderName): Promise<void>;
  /** The fields for an account with a password. */
  children: ReactNode;
}

const wrongProviderNotice = msg(
  'You already have an account for this email address with a different provider (Google, Apple or GitHub). Please try with one of those.',
);

/** The two ways to log in, beside each other: with the account of another service, or with a password. */
export function LoginColumns({ error, disabled, onLoginWithProvider, children }: LoginColumnsProps) {
  const width = useIsColumn() ? '100%' : '90%';
  const column: CSSProperties = { flex: 1, display: 'flex', justifyContent: 'center', alignItems: 'center' };
  const buttonProps = (provider: LoginProviderName) => ({
    fullWidth: true,
    disabled,
    onClick: () => void onLoginWithProvider(provider),
  });
  return (
    <ColumnStack noMargin>
      {Object(error).code === wrongProviderCode && (
        <NoticeMessage kind="warning">{t(wrongProviderNotice.id)}</NoticeMessage>
      )}
      <ResponsiveRowStack noMargin noResponsiveLandscape alignItems="stretch">
        <div style={column}>
          <div style={{ width }}>
            <ColumnStack noMargin>
              <RaisedButton
                primary
                label={t('Continue with Google')}
                icon={<GoogleIcon fontSize="small" />}
                {...buttonProps('google')}
              />
              <FlatButton
                label={t('Continue with Github')}
                leftIcon={<GithubIcon fontSize="small" />}
                {...buttonProps('github')}
              />
              <FlatButton
                label={t('Continue with Apple')}
                leftIcon={<AppleIcon fontSize="small" />}
                {...buttonProps('apple')}
              />
            </ColumnStack>
          </div>
        </div>
        <TextSeparator text={t('or')} />
        <div style={column}>
          <div style={{ width }}>
            <ColumnStack noMargin>{children}</ColumnStack>
          </div>
        </div>
      </ResponsiveRowStack>
    </ColumnStack>
  );
}
