import { useContext } from 'react';
import { PersonIcon } from '../icons/icons';
import { Chip } from './Chip';
import { PublicProfileContext } from './PublicProfileContext';

interface UserChipProps {
  user: { id: string; username: string | null };
  /** Opens the user's public profile. */
  isClickable?: boolean;
  variant?: 'filled' | 'outlined';
}

export function UserChip({ user, isClickable = false, variant }: UserChipProps) {
  const { openUserPublicProfile } = useContext(PublicProfileContext);
  return (
    <Chip
      key={user.username}
      size="small"
      icon={<PersonIcon />}
      variant={variant}
      label={user.username}
      disableAutoTranslate
      style={{ marginLeft: 2, marginRight: 2, marginBottom: 2 }}
      onClick={isClickable ? () => openUserPublicProfile({ userId: user.id }) : undefined}
    />
  );
}
