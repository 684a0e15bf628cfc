/*
 * The caller owns the chosen ids, while the component keeps what it knows about the users behind
 * them. One effect loads the profiles of ids it hasn't met, another searches once typing pauses,
 * and choosing an option copies the offered profiles into the known ones. Both requests go through
 * a wrapper that turns a rejection into null, which is how the error text is told apart from an
 * empty result.
 */
import type { UserPublicProfile } from '@editor/services/user';
import { msg, t } from '@foundation/i18n';
import { MultiAutocompleteField } from '@ui/fields/MultiAutocompleteField';
import { type ReactNode, useEffect, useState } from 'react';
import { useAuthenticatedUser } from '../AuthenticatedUserContext';
import { getUserPublicProfilesByIds, searchCreatorPublicProfilesByUsername } from './publicProfiles';

export interface UserChoice {
  userId: string;
  /** Empty for a user without one; null when the profile couldn't be loaded. */
  username: string | null;
}

interface UsersAutocompleteProps {
  userIds: readonly string[];
  onChange(users: UserChoice[]): void;
  floatingLabelText?: ReactNode;
  helperText?: ReactNode;
  disabled?: boolean;
}

const searchDelayMs = 500;

/** Searches users by name, and keeps an ordered list of the chosen ones. */
export function UsersAutocomplete({ userIds, onChange, ...field }: UsersAutocompleteProps) {
  const ownProfile = useAuthenticatedUser(({ profile }) => profile);
  /** Null for users who were asked for and not found. */
  const [profiles, setProfiles] = useState<Record<string, UserPublicProfile | null>>({});
  const [filter, setFilter] = useState('');
  /** Null while searching. */
  const [results, setResults] = useState<UserPublicProfile[] | null>([]);
  const [hasFailed, setHasFailed] = useState(false);

  useEffect(() => {
    // An id that was asked for in vain is stored as null, so the test is for the key and not for a
    // value. Otherwise each update of the profiles would ask for it again.
    const missingIds = userIds.filter((id) => !(id in profiles));
    if (missingIds.length === 0) return;
    let isCurrent = true;
    void orNothing(getUserPublicProfilesByIds(missingIds)).then((found) => {
      if (!isCurrent) return;
      setHasFailed(!found);
      // A failed request also gives null to all the ids it asked for, which enables the field
      // again.
      setProfiles({ ...profiles, ...Object.fromEntries(missingIds.map((id) => [id, found?.[id] ?? null])) });
    });
    return () => {
      isCurrent = false;
    };
  }, [userIds, profiles]);

  useEffect(() => {
    // Old results go at the first keystroke. Typing "da" and then "dan" within 500 ms sends one
    // search, for "dan".
    setResults(filter ? null : []);
    if (!filter) return;
    let isCurrent = true;
    const timer = setTimeout(async () => {
      const found = await orNothing(searchCreatorPublicProfilesByUsername(filter));
      if (!isCurrent) return;
      setHasFailed(!found);
      setResults(found ?? []);
    }, searchDelayMs);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [filter]);

  // The user's own profile comes first, even without a username, and is taken out of the results
  // so that it isn't listed twice.
  const offered = [
    ...(ownProfile ? [ownProfile] : []),
    ...(results ?? []).filter(({ id, username }) => username && id !== ownProfile?.id),
  ];
  const toOption = ({ id, username }: UserPublicProfile) => ({
    value: id,
    text: username || (id === ownProfile?.id ? t('Yourself (no username)') : t('Unknown (no username)')),
  });

  return (
    <MultiAutocompleteField
      {...field}
      disabled={field.disabled || userIds.some((id) => !(id in profiles))}
      loading={results === null}
      error={
        hasFailed ? t('The users could not be loaded. Check your internet connection and try again.') : null
      }
      hintText={msg('Start typing a username')}
      disableAutoTranslate
      // Users who can't be shown by name stay in the list, or the next change would drop them.
      value={userIds.map((id) => (profiles[id] ? toOption(profiles[id]) : { value: id, text: t('Unknown') }))}
      dataSource={offered.map(toOption)}
      inputValue={filter}
      onInputChange={setFilter}
      onChange={(options) => {
        // Options carry only an id and a text, so the usernames for the caller are looked up here.
        // Storing the offered profiles also means that a newly chosen id needs no request, which
        // would disable the field meanwhile.
        const known = { ...profiles, ...Object.fromEntries(offered.map((profile) => [profile.id, profile])) };
        setProfiles(known);
        setFilter('');
        onChange(
          options.map(({ value }) => ({
            userId: value,
            username: known[value] ? (known[value].username ?? '') : null,
          })),
        );
      }}
    />
  );
}

const orNothing = <Result,>(request: Promise<Result>): Promise<Result | null> =>
  request.catch((error: unknown) => {
    console.error('Could not load the users: ', error);
    return null;
  });
