/*
 * Lets the user enter a name on a network and claim the credits for following the maker there. The
 * text belongs to the parent, while badges and achievements come from the context of the
 * authenticated user. A claim runs the parent's update, has `follow` turn the returned code into a
 * message, and shows that in an alert. No state is kept here: the button locks once the badge is
 * among the user's badges.
 */
import type { FollowCheck } from '@editor/services/user';
import { i18n, msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { TextField } from '@ui/fields/TextField';
import { TextFieldWithButtonRow } from '@ui/fields/TextFieldWithButtonRow';
import { CoinIcon } from '@ui/icons/icons';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { CommunityFieldRow, renderPrefix } from './CommunityLinkField';
import { type CommunityFollow, communityLinkFields, getRewardText } from './communityLinkFields';

interface SocialFollowFieldProps {
  follow: CommunityFollow;
  value: string;
  onChange(text: string): void;
  /** Saves the name, and asks the service whether that user follows the maker. */
  onUpdateFollow(): Promise<FollowCheck>;
  disabled: boolean;
}

/** The user's name on a network, with the credits that there are for following the maker there. */
export function SocialFollowField({
  follow,
  value,
  onChange,
  onUpdateFollow,
  disabled,
}: SocialFollowFieldProps) {
  const { achievementId, name } = follow;
  const { showAlert } = useAlertDialogs();
  // Badges that are null or undefined count as not owned.
  const isOwned = useAuthenticatedUser(
    ({ badges }) => !!badges?.some((badge) => badge.achievementId === achievementId),
  );
  const achievements = useAuthenticatedUser((state) => state.achievements);
  const { Icon, prefix, maxLength, getFormattingError } = communityLinkFields[name];
  const error = getFormattingError?.(value);

  // A rejected update ends in the alert of the catch block, so the click handler doesn't wait for
  // the promise.
  const claim = async () => {
    try {
      const { code } = await onUpdateFollow();
      const result = follow.getMessageFromUpdate(code);
      // Null means that the code is of another achievement or has an unknown result. Throwing
      // takes it to the catch block, so the user gets an alert in this case, too.
      if (!result) throw new Error(`Error while updating the social follow: ${code}.`);
      await showAlert(result);
    } catch (error) {
      console.error('Error while updating social follow:', error);
      await showAlert(failureAlert(msg('Something went wrong'), error));
    }
  };
  return (
    <CommunityFieldRow Icon={Icon}>
      <TextFieldWithButtonRow
        noFloatingLabelText
        renderTextField={() => (
          <TextField
            fullWidth
            aria-label={prefix}
            value={value}
            onChange={(_, text) => onChange(text)}
            translatableHintText={msg('username')}
            maxLength={maxLength}
            startAdornment={renderPrefix(prefix)}
            disabled={disabled}
            errorText={error && i18n._(error)}
            helperMarkdownText={i18n._(
              follow.getRewardMessage(isOwned, getRewardText(achievements, achievementId)),
            )}
          />
        )}
        renderButton={(style) => (
          <RaisedButton
            primary
            style={style}
            icon={<CoinIcon fontSize="small" />}
            label={isOwned ? t('Credits given') : t('Claim')}
            disabled={isOwned || disabled || !!error}
            onClick={() => claim()}
          />
        )}
      />
    </CommunityFieldRow>
  );
}
