import { outlineIcon } from '@ui/icons/outlineIcon';
import { Wallet } from 'lucide-react';
import { useState } from 'react';

const GeneralIcon = outlineIcon(Wallet);
const longestIcon = 512_000;
const isShown = (icon: string) =>
  icon.length <= longestIcon && /^data:image\/(png|webp|gif|jpeg|svg\+xml);base64,./i.test(icon);

/** The wallet's own icon, if it is an image that can be shown safely. */
export function WalletIcon({ icon = '', size = 20 }: { icon?: string; size?: number }) {
  const [brokenIcon, setBrokenIcon] = useState('');
  if (!isShown(icon) || icon === brokenIcon) return <GeneralIcon style={{ fontSize: size }} />;
  return (
    <img
      src={icon}
      alt=""
      width={size}
      height={size}
      style={{ objectFit: 'contain', borderRadius: 7 }}
      onError={() => setBrokenIcon(icon)}
    />
  );
}
