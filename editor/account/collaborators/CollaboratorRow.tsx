import { i18n, msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { DeleteIcon } from '@ui/icons/icons';
import { RowStack } from '@ui/layout/RowStack';
import { Text } from '@ui/text/Text';
import { getFullName } from '../users/getFullName';
import { type AccessLevel, getAccessLevelLabel } from './getAccessLevelLabel';
import { getGravatarUrl } from './getGravatarUrl';

interface CollaboratorRowProps {
  username?: string | null;
  fullName?: string | null;
  email: string;
  level?: AccessLevel;
  onDelete?: () => void;
  disabled?: boolean;
}

export function CollaboratorRow({
  username,
  fullName,
  email,
  level,
  onDelete,
  disabled,
}: CollaboratorRowProps) {
  const name = getFullName({ fullName, username });
  return (
    <RowStack justifyContent="space-between" alignItems="center">
      <RowStack noMargin alignItems="center">
        <img
          src={getGravatarUrl(email, { size: 40 })}
          alt=""
          width={40}
          height={40}
          style={{ borderRadius: 20 }}
          // Without the avatar service, the names are enough.
          onError={({ currentTarget }) => {
            currentTarget.style.visibility = 'hidden';
          }}
        />
        <div>
          {name && (
            <Text noMargin allowBrowserAutoTranslate={false}>
              {name}
            </Text>
          )}
          <Text noMargin color="secondary" allowBrowserAutoTranslate={false}>
            {email}
          </Text>
        </div>
      </RowStack>
      {level && (
        <Text noMargin color="secondary">
          {i18n._(getAccessLevelLabel(level))}
        </Text>
      )}
      {onDelete && (
        <IconButton size="small" onClick={onDelete} disabled={disabled} tooltip={msg('Remove')}>
          <DeleteIcon fontSize="small" />
        </IconButton>
      )}
    </RowStack>
  );
}
