import clsx from 'clsx';

/** A background: React sets the source of an image element twice, and handles its events. */
export const ImageIcon = ({ src, className }: { src: string; className?: string | false }) => (
  <span
    className={clsx('icon image-icon', className)}
    style={{ backgroundImage: `url(${JSON.stringify(src)})` }}
  />
);
