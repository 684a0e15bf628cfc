import type { CommunityLinks, FollowCheck, UserAccount } from '@editor/services/user';
import { i18n, type MessageDescriptor, msg, t } from '@foundation/i18n';
import { ProductConfig } from '@foundation/ProductConfig';
import { extractWebApiError, getServiceErrorText } from '@foundation/services/WebApiError';
import { FlatButton } from '@ui/buttons/FlatButton';
import { TextButton } from '@ui/buttons/TextButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Checkbox } from '@ui/fields/Checkbox';
import { Form } from '@ui/fields/Form';
import { TextField } from '@ui/fields/TextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { InlineLoader } from '@ui/status/InlineLoader';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { CommunityLinkField } from '../community/CommunityLinkField';
import {
  areSocialsHidden,
  type CommunityFollow,
  type CommunityLinkName,
  communityFollows,
  communityLinkFields,
  communityLinkNames,
  discordUsernameField,
  donateLinkField,
  readCommunityLink,
} from '../community/communityLinkFields';
import { SocialFollowField } from '../community/SocialFollowField';
import {
  isUsernameValid,
  malformedUsernameText,
  UsernameField,
  type UsernameStatus,
  usedUsernameText,
} from '../UsernameField';

/** What the dialog edits. Texts that are missing in the profile are empty. */
export interface ProfileForm {
  username: string;
  description: string;
  donateLink: string;
  discordUsername: string;
  githubUsername: string;
  communityLinks: Required<CommunityLinks>;
  getGameStatsEmail: boolean;
  getNewsletterEmail: boolean;
}

const linkNames = communityLinkNames.filter((name) => name !== 'githubUsername');

const makeForm = (profile: UserAccount): ProfileForm => ({
  username: profile.username ?? '',
  description: profile.description ?? '',
  donateLink: profile.donateLink ?? '',
  discordUsername: profile.discordUsername ?? '',
  githubUsername: profile.githubUsername ?? '',
  communityLinks: Object.fromEntries(
    linkNames.map((name) => [name, readCommunityLink(profile, name)]),
  ) as ProfileForm['communityLinks'],
  getGameStatsEmail: !!profile.getGameStatsEmail,
  getNewsletterEmail: !!profile.getNewsletterEmail,
});

/** All else may have been changed on another computer since. */
const getChanges = (form: ProfileForm, initial: ProfileForm): Partial<ProfileForm> =>
  Object.fromEntries(
    Object.entries(form).filter(
      ([name, value]) => JSON.stringify(value) !== JSON.stringify(initial[name as keyof ProfileForm]),
    ),
  );

const readLink = (form: ProfileForm, name: CommunityLinkName): string =>
  name === 'githubUsername' ? form.githubUsername : form.communityLinks[name];
const changeLink = (form: ProfileForm, name: CommunityLinkName, value: string): ProfileForm =>
  name === 'githubUsername'
    ? { ...form, githubUsername: value }
    : { ...form, communityLinks: { ...form.communityLinks, [name]: value } };

const username = msg('username');
/** The links without credits, with their hints. */
const linkHints: Partial<Record<CommunityLinkName, MessageDescriptor>> = {
  personalWebsiteLink: msg('Your website, or your page on a game store'),
  personalWebsite2Link: msg('Another website or page'),
  facebookUsername: username,
  blueskyUsername: msg('username.bsky.social'),
  instagramUsername: username,
  redditUsername: username,
  snapchatUsername: username,
  discordServerLink: msg('https://discord.gg/invitation'),
};

const usernameErrorTexts: Record<string, MessageDescriptor> = {
  'auth/username-used': usedUsernameText,
  'auth/malformed-username': malformedUsernameText,
};

interface EditProfileDialogProps {
  profile: UserAccount;
  onClose(): void;
  onEdit(changes: Partial<ProfileForm>): Promise<void>;
  onUpdateFollow(follow: CommunityFollow, form: ProfileForm): Promise<FollowCheck>;
  onDelete(): Promise<void>;
  actionInProgress: boolean;
  error: unknown;
  onForgetError(): void;
}

export function EditProfileDialog({ profile, actionInProgress, error, ...props }: EditProfileDialogProps) {
  const { showDeleteConfirmation } = useAlertDialogs();
  const [initialForm] = useState(() => makeForm(profile));
  const [form, setForm] = useState(initialForm);
  const [usernameStatus, setUsernameStatus] = useState<UsernameStatus>('free');
  const withSocials = useAuthenticatedUser(({ limits }) => !areSocialsHidden(limits));
  const change = (changes: Partial<ProfileForm>) => setForm((current) => ({ ...current, ...changes }));

  const donateLinkError = donateLinkField.getFormattingError?.(form.donateLink);
  const hasSocialsError =
    !!donateLinkError ||
    communityLinkNames.some((name) => communityLinkFields[name].getFormattingError?.(readLink(form, name)));
  const canSave =
    !actionInProgress &&
    usernameStatus === 'free' &&
    isUsernameValid(form.username, { allowEmpty: false }) &&
    // Nobody can correct what isn't shown.
    !(withSocials && hasSocialsError);
  const save = () => {
    if (canSave) void props.onEdit(getChanges(form, initialForm));
  };

  const deleteAccount = async () => {
    const isConfirmed = await showDeleteConfirmation({
      title: msg('Delete account'),
      message: msg(
        "Before you go, make sure that you've unpublished all your games on the games website. Otherwise they will stay visible to the community. Are you sure you want to permanently delete your account? This action cannot be undone.",
      ),
      confirmButtonLabel: msg('Delete account'),
      confirmText: profile.email,
      fieldMessage: msg('Type your email to confirm'),
    });
    if (isConfirmed) await props.onDelete();
  };

  const usernameErrorText = usernameErrorTexts[extractWebApiError(error)?.code ?? ''];
  return (
    <Dialog
      open
      id="edit-profile-dialog"
      title={t('Edit your Varnoth profile')}
      maxWidth="sm"
      cannotBeDismissed={actionInProgress}
      onRequestClose={props.onClose}
      onApply={save}
      actions={[
        <FlatButton key="back" label={t('Back')} disabled={actionInProgress} onClick={props.onClose} />,
        <InlineLoader key="save" isLoading={actionInProgress}>
          <DialogPrimaryButton primary label={t('Save')} disabled={!canSave} onClick={save} />
        </InlineLoader>,
      ]}
      secondaryActions={[
        <TextButton
          key="delete"
          label={t('Delete my account')}
          disabled={actionInProgress}
          onClick={() => deleteAccount()}
        />,
      ]}
      fixedContent={
        !!error &&
        !usernameErrorText && <NoticeMessage kind="error">{getServiceErrorText(error)}</NoticeMessage>
      }
    >
      <Form name="editProfile" autoComplete="on" fullWidth onSubmit={save}>
        <ColumnStack noMargin>
          <UsernameField
            value={form.username}
            initialUsername={profile.username ?? ''}
            onChange={(username) => {
              change({ username });
              props.onForgetError();
            }}
            onStatusChange={setUsernameStatus}
            disabled={actionInProgress}
            errorText={usernameErrorText && i18n._(usernameErrorText)}
          />
          <Text size="sub-title" noMargin>
            {t('Creator profile')}
          </Text>
          {withSocials && (
            <TextField
              fullWidth
              floatingLabelText={t('Discord username')}
              translatableHintText={msg('Your Discord username')}
              value={form.discordUsername}
              onChange={(_, discordUsername) => change({ discordUsername })}
              maxLength={discordUsernameField.maxLength}
              disabled={actionInProgress}
              helperMarkdownText={t(
                'Add your Discord username to get a role on the [Varnoth Discord server]({url}).',
                { url: ProductConfig.communityUrls.discord },
              )}
            />
          )}
          <TextField
            fullWidth
            multiline
            rows={3}
            rowsMax={5}
            floatingLabelText={t('Bio')}
            floatingLabelFixed
            translatableHintText={msg('What are you using Varnoth for?')}
            value={form.description}
            onChange={(_, description) => change({ description })}
            maxLength={10_000}
            disabled={actionInProgress}
          />
          {withSocials && (
            <ColumnStack noMargin>
              <Text size="sub-title" noMargin>
                {t('Socials')}
              </Text>
              {communityFollows.map((follow) => (
                <SocialFollowField
                  key={follow.name}
                  follow={follow}
                  value={readLink(form, follow.name)}
                  onChange={(value) => setForm((current) => changeLink(current, follow.name, value))}
                  onUpdateFollow={() => props.onUpdateFollow(follow, form)}
                  disabled={actionInProgress}
                />
              ))}
              {communityLinkNames.map((name) => {
                const hint = linkHints[name];
                return (
                  hint && (
                    <CommunityLinkField
                      key={name}
                      id={name}
                      value={readLink(form, name)}
                      onChange={(value) => setForm((current) => changeLink(current, name, value))}
                      translatableHintText={hint}
                      disabled={actionInProgress}
                    />
                  )
                );
              })}
              <TextField
                fullWidth
                floatingLabelText={t('Donate link')}
                floatingLabelFixed
                translatableHintText={msg('Do you have a Patreon? Ko-fi? Paypal?')}
                value={form.donateLink}
                onChange={(_, donateLink) => change({ donateLink })}
                maxLength={donateLinkField.maxLength}
                disabled={actionInProgress}
                errorText={donateLinkError && i18n._(donateLinkError)}
                helperMarkdownText={t('Shown on your profile and on the pages of your games.')}
              />
            </ColumnStack>
          )}
          <Text size="sub-title" noMargin>
            {t('Notifications')}
          </Text>
          <Checkbox
            label={t('I want to receive the Varnoth Newsletter')}
            checked={form.getNewsletterEmail}
            onCheck={(_, getNewsletterEmail) => change({ getNewsletterEmail })}
            disabled={actionInProgress}
          />
          <Checkbox
            label={t('I want to receive weekly stats about my games')}
            checked={form.getGameStatsEmail}
            onCheck={(_, getGameStatsEmail) => change({ getGameStatsEmail })}
            disabled={actionInProgress}
          />
        </ColumnStack>
      </Form>
    </Dialog>
  );
}
