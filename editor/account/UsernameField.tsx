import { userApi } from '@editor/services/user';
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { i18n, msg, t } from '@foundation/i18n';
import { TextField } from '@ui/fields/TextField';
import { CircularProgress } from '@ui/status/CircularProgress';
import { useEffect, useState } from 'react';

export const isUsernameValid = (username: string, { allowEmpty }: { allowEmpty: boolean }): boolean =>
  username === '' ? allowEmpty : /^[a-zA-Z0-9_-]{1,30}$/.test(username);

export const malformedUsernameText = msg(
  'Please pick a short username with only alphanumeric characters as well as _ and -',
);
export const usedUsernameText = msg('This username is already used, please pick another one.');

/** A name whose availability is unknown counts as free: the service checks it again. */
export type UsernameStatus = 'checking' | 'taken' | 'free';

interface UsernameFieldProps {
  value: string;
  onChange(username: string): void;
  /** Tells whether the name can be had. Don't save it before. */
  onStatusChange(status: UsernameStatus): void;
  /** The user's present name, which is theirs to keep. */
  initialUsername?: string;
  allowEmpty?: boolean;
  disabled?: boolean;
  /** Shown when the field has no error of its own. */
  errorText?: string;
}

const checkDelayMs = 500;

async function isTaken(username: string): Promise<boolean> {
  try {
    return !(await userApi('GET /username-availability/:username', { path: { username } })).isAvailable;
  } catch (error) {
    console.error('Unable to check username availability.', error);
    return false;
  }
}

/** A field for a username, which says while typing whether somebody has it. */
export function UsernameField({ value, allowEmpty = false, initialUsername, ...props }: UsernameFieldProps) {
  const [status, setStatus] = useState<UsernameStatus>('free');
  const onStatusChange = useLatestRef(props.onStatusChange);
  const isValid = isUsernameValid(value, { allowEmpty });
  const needsCheck = isValid && value !== '' && value.toLowerCase() !== initialUsername?.toLowerCase();

  useEffect(() => {
    let isCurrent = true;
    const report = (newStatus: UsernameStatus) => {
      if (!isCurrent) return;
      setStatus(newStatus);
      onStatusChange.current(newStatus);
    };
    report(needsCheck ? 'checking' : 'free');
    const timer = needsCheck
      ? setTimeout(async () => report((await isTaken(value)) ? 'taken' : 'free'), checkDelayMs)
      : undefined;
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [value, needsCheck, onStatusChange]);

  const getErrorText = (): string | undefined => {
    if (!isValid) return i18n._(malformedUsernameText);
    if (status === 'taken') return i18n._(usedUsernameText);
    return props.errorText;
  };
  return (
    <TextField
      fullWidth
      floatingLabelText={t('Username')}
      name="username"
      autoComplete="nickname"
      maxLength={50}
      value={value}
      onChange={(_, text) => props.onChange(text)}
      disabled={props.disabled}
      errorText={getErrorText()}
      endAdornment={status === 'checking' && <CircularProgress size={20} />}
    />
  );
}
