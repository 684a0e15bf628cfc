/*
 * Renders the form for a game's public details without storing anything itself: values come in as
 * props and edits leave through the setters. Authors are two parallel lists, ids and usernames,
 * and a new selection replaces both together. The authors field is shown only when there is a
 * "user" service.
 */
import { UsersAutocomplete } from '@editor/account/users/UsersAutocomplete';
import { ChoiceField } from '@editor/properties/valueFields';
import { msg, t } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ResponsiveRowStack } from '@ui/layout/ResponsiveRowStack';
import type { ReactNode } from 'react';

interface PublicGamePropertiesProps {
  name: string;
  setName(name: string): void;
  /** Below the name. */
  nameNote?: string | false;
  description: string;
  setDescription(description: string): void;
  authorIds: readonly string[];
  /** In the order of the ids. */
  authorUsernames: readonly string[];
  setAuthorIds(ids: string[]): void;
  setAuthorUsernames(usernames: string[]): void;
  /**
   * Expected to be `default`, `landscape` or `portrait`, the keys of the choices below; the type
   * doesn't enforce it.
   */
  orientation: string;
  setOrientation(orientation: string): void;
  /** Beside the name. */
  thumbnail?: ReactNode;
  /**
   * Locks the fields, but not `thumbnail`, which is rendered as it was passed.
   */
  disabled?: boolean;
}

/** What players get to know of a game. */
export function PublicGameProperties(props: PublicGamePropertiesProps) {
  const { thumbnail, disabled } = props;
  // With ids `['a', 'b']` and usernames `['Ann', 'Bob']`, "b" gives "Bob". For an unknown id
  // `indexOf` returns -1, nothing is found at that index, and the result is an empty string.
  const getStoredUsername = (userId: string) => props.authorUsernames[props.authorIds.indexOf(userId)] ?? '';
  return (
    <ColumnStack noMargin>
      <ResponsiveRowStack noMargin>
        {thumbnail}
        <div style={{ flex: 1, minWidth: 0 }}>
          <ColumnStack noMargin>
            <SemiControlledTextField
              fullWidth
              disabled={disabled}
              autoFocus="desktop"
              floatingLabelText={t('Game name')}
              value={props.name}
              onChange={props.setName}
              helperMarkdownText={props.nameNote || null}
            />
            <SemiControlledTextField
              fullWidth
              disabled={disabled}
              multiline
              rows={5}
              floatingLabelText={t('Game description')}
              value={props.description}
              onChange={props.setDescription}
            />
          </ColumnStack>
        </div>
      </ResponsiveRowStack>
      {hasService('user') && (
        <UsersAutocomplete
          userIds={props.authorIds}
          disabled={disabled}
          floatingLabelText={t('Authors')}
          helperText={t(
            'Select the usernames of the authors of this project. They will be displayed in the selected order, if you publish this game as an example or in the community.',
          )}
          onChange={(users) => {
            // Both lists are mapped from the same `users`, which keeps their lengths and order
            // equal. Setting only one would pair ids with the wrong names.
            props.setAuthorIds(users.map(({ userId }) => userId));
            // A selected user can come without a username, so the stored one is kept instead of
            // being lost. The lookup uses the props of this render, in which ids and usernames
            // still match.
            props.setAuthorUsernames(
              users.map(({ userId, username }) => username ?? getStoredUsername(userId)),
            );
          }}
        />
      )}
      <ChoiceField
        label={t('Device orientation (for mobile)')}
        disabled={disabled}
        choices={{ default: msg('Platform default'), landscape: msg('Landscape'), portrait: msg('Portrait') }}
        value={props.orientation}
        onChange={props.setOrientation}
      />
    </ColumnStack>
  );
}
