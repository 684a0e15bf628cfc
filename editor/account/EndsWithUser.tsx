import { Fragment, type ReactNode, useState } from 'react';
import { useAuthenticatedUser } from './AuthenticatedUserContext';

/**
 * What users have opened, chosen and typed in here is gone when they leave: the next one starts over. Whoever signs in keeps
 * what is there.
 */
export function EndsWithUser({ children }: { children: ReactNode }) {
  const userId = useAuthenticatedUser(({ session }) => session?.userId);
  const [stay, setStay] = useState({ userId, key: 0 });
  if (stay.userId !== userId) setStay({ userId, key: stay.key + (stay.userId ? 1 : 0) });
  return <Fragment key={stay.key}>{children}</Fragment>;
}
