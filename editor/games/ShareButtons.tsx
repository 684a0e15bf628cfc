/*
 * Offers a link for sharing, either through the system's dialog behind one button or through a row
 * of buttons, one for each entry of shareTargets. Which of the two appears is decided at render.
 * Those entries are plain addresses to which the encoded link is added, so a further target needs
 * just another entry.
 */
import { type MessageDescriptor, msg, t } from '@foundation/i18n';
import { isDesktop } from '@foundation/optionalRequire';
import { ProductConfig } from '@foundation/ProductConfig';
import { EditorWindow } from '@foundation/window/EditorWindow';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { ShareIcon, XLogoIcon } from '@ui/icons/icons';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Cloud, Mail, MessagesSquare, Users } from 'lucide-react';
import type { ComponentType } from 'react';

interface ShareTarget {
  name: MessageDescriptor;
  Icon: ComponentType<IconProps>;
  /** The link to share follows. */
  address: string;
}

/**
 * The buttons appear in this order. An address also serves as the React key, so it must not occur
 * twice, and it has to end where the value of its last parameter begins.
 */
const shareTargets: readonly ShareTarget[] = [
  {
    name: msg('Share on Reddit'),
    Icon: outlineIcon(MessagesSquare),
    address: 'https://www.reddit.com/submit?url=',
  },
  { name: msg('Share on X'), Icon: XLogoIcon, address: 'https://x.com/intent/post?url=' },
  {
    name: msg('Share on Bluesky'),
    Icon: outlineIcon(Cloud),
    address: 'https://bsky.app/intent/compose?text=',
  },
  {
    name: msg('Share on Facebook'),
    Icon: outlineIcon(Users),
    address: 'https://www.facebook.com/sharer/sharer.php?u=',
  },
  { name: msg('Share by e-mail'), Icon: outlineIcon(Mail), address: 'mailto:?body=' },
];

/** Systems with a share dialog of their own, mostly phones, know better with whom the user shares. */
const hasShareDialog = (): boolean => !isDesktop && typeof navigator.share === 'function';

export function ShareButtons({ url }: { url: string }) {
  // Browsers allow the share dialog just in answer to a user's action, so share is called straight
  // from the click.
  if (hasShareDialog())
    return (
      <FlatButton
        label={t('Share')}
        leftIcon={<ShareIcon fontSize="small" />}
        onClick={() =>
          void navigator
            .share({
              title: t('My {productName} game', { productName: ProductConfig.productName }),
              text: t('Try the game I just created with #varnoth'),
              url,
            })
            // It also rejects when the user changes their mind.
            .catch(() => {})
        }
      />
    );
  // Encoding keeps the link in one piece: an & in it becomes %26 and doesn't start another
  // parameter of the target's address.
  return (
    <div style={{ display: 'flex', flexShrink: 0 }}>
      {shareTargets.map(({ name, Icon, address }) => (
        <IconButton
          key={address}
          size="small"
          color="default"
          tooltip={name}
          onClick={() => EditorWindow.openExternalURL(address + encodeURIComponent(url))}
        >
          <Icon fontSize="small" />
        </IconButton>
      ))}
    </div>
  );
}
