import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { getImageState } from '@ui/media/useDrawableImage';
import clsx from 'clsx';

/** A background: React sets the source of an image element twice, and handles its events. */
export function ImageIcon({ src, className }: { src: string; className?: string | false }) {
  const classes = clsx('icon image-icon', className);
  // Extensions bring icons, too.
  if (getImageState(src) === 'unread') return <UsageTaggedImage className={classes} src={src} />;
  return <span className={classes} style={{ backgroundImage: `url(${JSON.stringify(src)})` }} />;
}
