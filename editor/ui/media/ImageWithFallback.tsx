import { t } from '@foundation/i18n';
import { type ComponentProps, useContext, useEffect, useRef, useState } from 'react';
import { ImageIcon } from '../icons/icons';
import { Text } from '../text/Text';
import { UiThemeContext } from '../themes/UiThemeContext';
import { UsageTaggedImage } from './UsageTaggedImage';

/** Shows a message when the image fails to load. */
export function ImageWithFallback({ src, alt, style, ...imageProps }: ComponentProps<'img'>) {
  const { disabled } = useContext(UiThemeContext).text.color;
  const image = useRef<HTMLImageElement>(null);
  const [state, setState] = useState<{ src?: string; result: 'loaded' | 'errored' | null }>({
    src,
    result: null,
  });
  if (state.src !== src) setState({ src, result: null });
  const finish = (result: 'loaded' | 'errored') =>
    setState((current) => (current.result === result ? current : { src, result }));

  // A cached image may finish loading before the listeners are attached.
  useEffect(() => {
    if (image.current?.complete && state.result !== 'errored')
      finish(image.current.naturalWidth > 0 ? 'loaded' : 'errored');
  });

  if (!src || state.result === 'errored')
    return (
      <div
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
  return (
    <UsageTaggedImage
      {...imageProps}
      imageRef={image}
      src={src}
      alt={alt}
      style={{ ...style, opacity: state.result === 'loaded' ? (style?.opacity ?? 1) : 0 }}
      onLoad={() => finish('loaded')}
      onError={(event) => {
        finish('errored');
        imageProps.onError?.(event);
      }}
    />
  );
}
