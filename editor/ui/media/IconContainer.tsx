import { useIconFilter } from '../lists/ListIcon';
import { UsageTaggedImage } from './UsageTaggedImage';

const iconContainerStyle = {
  background: 'linear-gradient(45deg, #FFFFFF33, #FFFFFF)',
  borderRadius: 4,
};

interface IconContainerProps {
  src: string;
  alt: string;
  size: number;
  /** Without the gradient, in which colorful icons drown. */
  isFlat?: boolean;
}

/** An image on a small badge. Dark ones can be seen on dark themes: the badge is light, or a flat one shows them inverted. */
export function IconContainer({ src, alt, size, isFlat }: IconContainerProps) {
  const padding = size > 24 ? 4 : 2;
  const imageSize = size - 2 * padding;
  const filter = useIconFilter(src);
  return (
    <span
      style={{
        ...iconContainerStyle,
        ...(isFlat && { background: 'var(--theme-surface-alternate-canvas-light-background-color)' }),
        display: 'inline-flex',
        alignItems: 'center',
        justifyContent: 'center',
        flexShrink: 0,
        padding,
      }}
    >
      <UsageTaggedImage
        src={src}
        alt={alt}
        style={{ width: imageSize, height: imageSize, ...(isFlat && { filter }) }}
      />
    </span>
  );
}
