/*
 * Stands between a panel and the platform its project points to. `PlatformPanel` calls its render
 * function only for the editor's own platform or for one whose address the user has agreed to.
 * Otherwise it shows a question, and the button stores the address in a preference that this
 * component also reads, which lets the panel through. `PanelSignIn` is the sign-in step that a
 * panel shows once it has been let through.
 */
import type { Project } from '@core/library';
import { platformApi } from '@editor/platform/PlatformAuthContext';
import { platformPreferences } from '@editor/platform/preferences';
import { WalletChoiceDialog } from '@editor/platform/signIn/WalletChoiceDialog';
import { WalletSignInButton } from '@editor/platform/signIn/WalletSignInButton';
import { t } from '@foundation/i18n';
import { usePreference, usePreferences } from '@foundation/preferences/usePreference';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { Stack } from './PanelSection';
import { type ProjectPlatform, useProjectPlatform } from './useProjectPlatform';

interface PlatformPanelProps {
  project: Project;
  /** For a build and a project without a platform. */
  notConnected: string;
  /**
   * A function rather than ready nodes: nothing of the panel is created, and so none of its
   * requests start, before the platform is accepted.
   */
  children(platform: ProjectPlatform): ReactNode;
}

/** Gives a panel the project's platform. One that only the project names gets nothing before the user has agreed to it. */
export function PlatformPanel({ project, notConnected, children }: PlatformPanelProps) {
  const platform = useProjectPlatform(project);
  const agreed = usePreference(platformPreferences.agreedPlatforms);
  const { set } = usePreferences();
  if (!platform) return <NoticeMessage kind="info">{notConnected}</NoticeMessage>;
  const { baseUrl } = platform.api;
  // Agreement is to the whole base address, so a changed address asks again even on the same host.
  // In an editor without a platform of its own, the left side compares with undefined and only the
  // agreed list counts.
  if (baseUrl === platformApi?.baseUrl || agreed.includes(baseUrl))
    return (
      <>
        {!platformApi && <WalletChoiceDialog />}
        {children(platform)}
      </>
    );
  return (
    <Stack>
      <NoticeMessage kind="warning">
        <span id="project-platform-host">
          {t(
            'This project names a games platform that is not the one of this editor: {host}. It would ask your wallet to sign texts and transactions.',
            { host: new URL(baseUrl).host },
          )}
        </span>
      </NoticeMessage>
      <Text noMargin>
        {t(
          'Use it only if you know who runs it. Until then, nothing is sent there. You can remove its address in the properties of the project, under Blockchain.',
        )}
      </Text>
      <div>
        <RaisedButton
          id="project-platform-agree"
          label={t('Use this platform')}
          onClick={() => set(platformPreferences.agreedPlatforms, [...agreed, baseUrl])}
        />
      </div>
    </Stack>
  );
}

interface PanelSignInProps {
  id: string;
  /**
   * True shows the editor's shared sign-in button, which doesn't use `onSignIn`. False shows a
   * button of the panel's own that calls it.
   */
  isShared: boolean;
  /**
   * The name of the running action, or null. Any action disables the button, but only 'sign-in'
   * shows the loader.
   */
  busy: string | null;
  onSignIn(): void;
}

/** Signs in to the panel's platform: like everywhere in the editor, or with a button of its own. */
export const PanelSignIn = ({ id, isShared, busy, onSignIn }: PanelSignInProps) => (
  <Stack>
    <Text noMargin>
      {t(
        "Sign in with the wallet you use as this game's creator. Signing in is a signature only: nothing is sent and nothing is spent.",
      )}
    </Text>
    <div>
      {isShared ? (
        <WalletSignInButton id={id} disabled={busy !== null} />
      ) : (
        <InlineLoader isLoading={busy === 'sign-in'}>
          <RaisedButton
            primary
            id={id}
            label={t('Connect wallet and sign in')}
            disabled={busy !== null}
            onClick={onSignIn}
          />
        </InlineLoader>
      )}
    </div>
  </Stack>
);
