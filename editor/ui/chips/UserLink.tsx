import { useContext } from 'react';
import { Link } from '../text/Link';
import { PublicProfileContext } from './PublicProfileContext';

/** A name that leads to the user's public profile. */
export function UserLink({ user }: { user: { id: string; username: string | null } }) {
  const { openUserPublicProfile } = useContext(PublicProfileContext);
  return (
    <Link href="#" onClick={() => openUserPublicProfile({ userId: user.id })}>
      {user.username}
    </Link>
  );
}
