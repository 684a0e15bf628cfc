import { t } from '@foundation/i18n';
import { type ComponentProps, useContext, useState } from 'react';
import { ImageIcon } from '../icons/icons';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';
import { UsageTaggedImage } from './UsageTaggedImage';

/** Hidden until it has loaded. Shows a message when it fails to load. */
export function ImageWithFallback({ src, onError, ...imageProps }: ComponentProps<'img'>) {
  const [failedSrc, setFailedSrc] = useState<string | null>(null);
  if (failedSrc !== null && failedSrc !== src) setFailedSrc(null);
  // Services may name anything.
  if (typeof src !== 'string' || !src || failedSrc === src)
    return <MissingContent className={imageProps.className} style={imageProps.style} />;
  return (
    <UsageTaggedImage
      {...imageProps}
      src={src}
      // The global style sheet hides images with this attribute. React sets it again when the source changes. With a state
      // instead, each image of a list would be rendered once more when it has loaded.
      data-loading={src}
      onLoad={({ currentTarget }) => currentTarget.removeAttribute('data-loading')}
      onError={(event) => {
        setFailedSrc(src);
        onError?.(event);
      }}
    />
  );
}

function MissingContent({ className, style }: Pick<ComponentProps<'img'>, 'className' | 'style'>) {
  const { disabled } = useContext(UiThemeContext).text.color;
  return (
    <div
      className={className}
      style={{
        boxSizing: 'border-box',
        borderRadius: 8,
        border: `1px solid ${disabled}`,
        ...style,
        // The style of an image may say "block".
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'center',
        justifyContent: 'center',
        gap: 4,
      }}
    >
      <ImageIcon htmlColor={disabled} style={{ width: '25%', height: '25%', opacity: 0.5 }} />
      <Text noMargin color="secondary" size="body-small">
        {t('Missing Content')}
      </Text>
    </div>
  );
}
