/*
 * Shows the account's data with the buttons that change it, and a notice while the email isn't
 * verified. The editing itself happens in dialogs that the authenticated user context opens. Each
 * piece of data is a labelled Detail that falls back to a placeholder, often a hint on how to fill
 * it in. The link to the public profile ends in the encoded username, so that "a b" becomes
 * "a%20b", or in user/ and the id for an account without a username.
 */
import { AuthenticatedUserContext, useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import type { SignedInIdentity } from '@editor/account/Authentication';
import { getGravatarUrl } from '@editor/account/collaborators/getGravatarUrl';
import {
  areSocialsHidden,
  communityFollows,
  communityLinkFields,
  communityLinkNames,
  getRewardText,
  readCommunityLink,
} from '@editor/account/community/communityLinkFields';
import type { UserAccount } from '@editor/services/user';
import { i18n, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { getServiceUrl, hasService } from '@foundation/services/serviceUrls';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { OpenInNewIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { MarkdownText } from '@ui/text/MarkdownText';
import { Text } from '@ui/text/Text';
import { type ReactNode, useContext } from 'react';
import { DiscordSyncButton, ForumSyncButton } from './CommunitySyncButton';

/** On the games website. */
const getUserPublicProfileUrl = ({ id, username }: UserAccount): string =>
  `${getServiceUrl('gamesWebsite')}/${username ? encodeURIComponent(username) : `user/${encodeURIComponent(id)}`}`;

/**
 * The profile holds what the user can edit, the session who is signed in. Email and its
 * verification are read from the session, not from the profile.
 */
interface ProfileDetailsProps {
  profile: UserAccount;
  session: SignedInIdentity;
}

/** What the account says about the user, with the ways to change it. */
export function ProfileDetails({ profile, session }: ProfileDetailsProps) {
  // Used for the dialogs it can open, while the hook below reads a single value from the state.
  const user = useContext(AuthenticatedUserContext);
  // Switches off everything about communities together: Discord, forum, socials and the donate
  // link. Email and bio stay.
  const withSocials = useAuthenticatedUser(({ limits }) => !areSocialsHidden(limits));
  const { email } = session;
  // Decides between two ways forward: with a name there is a button to sync the role, without one
  // a hint to fill it in.
  const { discordUsername } = profile;
  return (
    <ColumnStack noMargin>
      {!session.emailVerified && (
        <NoticeMessage
          kind="info"
          renderRightButton={() => (
            <RaisedButton
              primary
              label={t('Send it again')}
              onClick={() =>
                user.onOpenEmailVerificationDialog({
                  sendEmailAutomatically: true,
                  showSendEmailButton: false,
                })
              }
            />
          )}
        >
          {t(
            "You are missing out on asset store discounts and other benefits! Verify your email address. Didn't receive it?",
          )}
        </NoticeMessage>
      )}
      <ResponsiveRowStack noMargin>
        <img
          src={getGravatarUrl(email, { size: 40 })}
          alt=""
          width={40}
          height={40}
          style={{ borderRadius: 20 }}
          // Without the avatar service, the name is enough.
          onError={({ currentTarget }) => {
            // Changes the element directly, without any state. React leaves this alone on later
            // renders, since display isn't among the styles it sets here.
            currentTarget.style.display = 'none';
          }}
        />
        <div style={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
          {profile.username ? (
            <Text size="block-title" allowBrowserAutoTranslate={false}>
              {profile.username}
            </Text>
          ) : (
            <Text size="block-title" color="secondary">
              {t('Edit your profile to pick a username!')}
            </Text>
          )}
          {email && <Detail label={t('Email')}>{email}</Detail>}
          {withSocials && (
            <>
              <Detail
                label={t('Discord username')}
                action={discordUsername && <DiscordSyncButton session={session} />}
                placeholder={
                  <MarkdownText
                    source={t(
                      'Edit your profile and fill your discord username to claim your role on the [Varnoth Discord]({url}).',
                      { url: ProductConfig.communityUrls.discord },
                    )}
                  />
                }
              >
                {discordUsername}
              </Detail>
              <Detail
                label={t('Forum access')}
                action={<ForumSyncButton session={session} />}
                placeholder={t(
                  "The forum account with the email {email} has your account's level. The button updates it at once.",
                  { email },
                )}
              />
            </>
          )}
          <Detail label={t('Bio')} placeholder={t('No bio defined.')}>
            {profile.description}
          </Detail>
          {withSocials && (
            <>
              <Detail label={t('Socials')}>
                <CommunityLinks profile={profile} />
              </Detail>
              <Detail label={t('Donate link')} placeholder={t('No link defined.')}>
                {profile.donateLink}
              </Detail>
            </>
          )}
        </div>
      </ResponsiveRowStack>
      <ResponsiveRowStack noMargin>
        <RaisedButton primary label={t('Edit my profile')} onClick={user.onOpenEditProfileDialog} />
        <FlatButton
          label={t('Change my email')}
          disabled={profile.isEmailAutogenerated}
          onClick={user.onOpenChangeEmailDialog}
        />
        {hasService('gamesWebsite') && (
          <FlatButton
            label={t('Access public profile')}
            rightIcon={<OpenInNewIcon fontSize="small" />}
            onClick={() => EditorWindow.openExternalURL(getUserPublicProfileUrl(profile))}
          />
        )}
      </ResponsiveRowStack>
    </ColumnStack>
  );
}

/**
 * One labelled line of the profile.
 */
interface DetailProps {
  label: string;
  /**
   * Sits beside the label, whether or not there is a value.
   */
  action?: ReactNode;
  /** Shown while there is no value. */
  placeholder?: ReactNode;
  /**
   * The value. Anything falsy, an empty text included, counts as no value.
   */
  children?: ReactNode;
}

/**
 * The same test on children picks both the content and the colour, so a placeholder is always in
 * the secondary colour. The forum line passes no children and thus always shows its placeholder.
 * An element counts as a value even if it renders nothing, so the line with the socials can end up
 * empty. Line breaks in a bio are kept by pre-line.
 */
const Detail = ({ label, action, placeholder, children }: DetailProps) => (
  <div style={{ marginBottom: 8 }}>
    <div style={{ display: 'flex', alignItems: 'center', gap: 4 }}>
      <Text noMargin size="body-small" color="secondary">
        {label}
      </Text>
      {action}
    </div>
    <Text
      noMargin
      displayAsBlockContainer
      color={children ? 'primary' : 'secondary'}
      style={{ whiteSpace: 'pre-line' }}
    >
      {children || placeholder}
    </Text>
  </div>
);

/** Without a name on a network, the credits that there are for following the maker on it. */
function CommunityLinks({ profile }: { profile: UserAccount }) {
  // Only needed for the text of the reward; badges decide whether there is still one to earn.
  const achievements = useAuthenticatedUser((state) => state.achievements);
  const badges = useAuthenticatedUser((state) => state.badges);
  // One entry for each known network, in the order of communityLinkNames. A null entry renders
  // nothing.
  return communityLinkNames.map((name) => {
    // Not every network defines a prefix, so it defaults to an empty text that can be put before
    // the value.
    const { Icon, prefix = '' } = communityLinkFields[name];
    const value = readCommunityLink(profile, name);
    // Undefined for networks where following brings no reward.
    const follow = communityFollows.find((each) => each.name === name);
    // While the badges aren't loaded this is undefined, which counts as not owned, so a reward
    // already earned may be offered until they arrive.
    const isOwned = badges?.some(({ achievementId }) => achievementId === follow?.achievementId);
    // A name is shown in any case. Without one, the row remains only if there is a reward that the
    // user hasn't earned: no follow entry gives null, and so does an owned badge.
    if (!value && (!follow || isOwned)) return null;
    return (
      <div key={name} style={{ display: 'flex', gap: 8, padding: '2px 0' }}>
        <Icon fontSize="small" />
        <Text noMargin displayAsBlockContainer color={value ? 'primary' : 'secondary'}>
          {value
            ? prefix + value
            : follow && (
                <MarkdownText
                  source={i18n._(
                    follow.getRewardMessage(false, getRewardText(achievements, follow.achievementId)),
                  )}
                />
              )}
        </Text>
      </div>
    );
  });
}
