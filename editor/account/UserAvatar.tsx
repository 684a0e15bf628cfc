import { PersonIcon } from '@ui/icons/icons';
import { useState } from 'react';

/** The picture of a user. Without the service that has it, there is an icon in its place. */
export function UserAvatar({ iconUrl, size = 20 }: { iconUrl?: string; size?: number }) {
  const [failedUrl, setFailedUrl] = useState<string>();
  if (!iconUrl || iconUrl === failedUrl) return <PersonIcon style={{ fontSize: size }} />;
  return (
    <img
      src={iconUrl}
      alt=""
      width={size}
      height={size}
      style={{ flexShrink: 0, borderRadius: '50%', objectFit: 'cover' }}
      onError={() => setFailedUrl(iconUrl)}
    />
  );
}
