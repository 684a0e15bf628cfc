/** "Full name (username)", or the one that there is. Empty when there is neither. */
export const getFullName = ({
  fullName,
  username,
}: {
  fullName?: string | null;
  username?: string | null;
}): string => (fullName && username ? `${fullName} (${username})` : fullName || username || '');
