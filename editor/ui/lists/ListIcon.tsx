import { serviceDomains } from '@foundation/services/serviceDomains';
import { type CSSProperties, memo, type SyntheticEvent, useContext } from 'react';
import { UsageTaggedImage } from '../media/UsageTaggedImage';
import { UiThemeContext, type VarnothTheme } from '../themes/UiThemeContext';

interface ListIconProps {
  src: string;
  iconSize?: number;
  iconWidth?: number;
  iconHeight?: number;
  padding?: number;
  /** Fills the size instead of only keeping within it. */
  useExactIconSize?: boolean;
  tooltip?: string;
  disabled?: boolean;
  brightness?: number | null;
  /** One of the editor's own icon files. */
  isVarnothIcon?: boolean;
}

const iconFolders = [
  `https://${serviceDomains.resources}/public-resources/Icons/`,
  `https://asset-resources.${serviceDomains.resources}/assets/Icons/`,
];

/** The files of the editor, which a theme may tone down. */
const isOwnIcon = (src: string) => /^(res|JsPlatform|CppPlatform)\//.test(src);

/** Monochrome dark icons, which can be inverted. */
const isInvertible = (src: string) =>
  src.startsWith('data:image/svg+xml') ||
  src.includes('_black') ||
  iconFolders.some((folder) => src.startsWith(folder));

function getIconFilter(
  { src, brightness, isVarnothIcon, disabled }: ListIconProps,
  theme: VarnothTheme,
): string | undefined {
  if (typeof brightness === 'number' && Number.isFinite(brightness))
    return `grayscale(1) invert(1) brightness(${brightness})`;
  if (isInvertible(src)) return theme.palette.type === 'dark' ? 'grayscale(1) invert(1)' : undefined;
  if (!isVarnothIcon && !isOwnIcon(src)) return undefined;
  return disabled ? 'grayscale(100%)' : theme.varnothIconsCSSFilter;
}

/** For icons inside of a text. */
export const useIconFilter = (src: string): string | undefined =>
  getIconFilter({ src }, useContext(UiThemeContext));

/** A very wide or tall image would only be a line: of these, the middle is shown. */
function cropExtremes({ currentTarget: image }: SyntheticEvent<HTMLImageElement>, size: CSSProperties): void {
  const ratio = image.naturalWidth / image.naturalHeight;
  const isExtreme = ratio > 2 || ratio < 0.5;
  Object.assign(
    image.style,
    isExtreme ? { ...size, objectFit: 'cover' } : { width: '', height: '', objectFit: '' },
  );
}

/** Neither black nor white images vanish on it, whatever the theme. */
const tileStyle = { borderRadius: 4, backgroundColor: 'rgb(128 128 128 / 28%)', overflow: 'hidden' };

/** The image of an entry of a list, centred in a box of always the same size. */
export const ListIcon = memo(function ListIcon(props: ListIconProps) {
  const { src, iconSize = 0, padding = 0, tooltip, useExactIconSize } = props;
  const theme = useContext(UiThemeContext);
  const width = props.iconWidth ?? iconSize;
  const height = props.iconHeight ?? iconSize;
  const isPicture = !props.isVarnothIcon && !isOwnIcon(src) && !isInvertible(src) && !useExactIconSize;
  const imageProps = {
    src,
    title: tooltip,
    alt: tooltip ?? '',
    style: {
      ...(useExactIconSize ? { width, height } : { maxWidth: width, maxHeight: height }),
      verticalAlign: 'middle',
      filter: getIconFilter(props, theme),
    },
  };
  return (
    <div
      style={{
        boxSizing: 'content-box',
        flexShrink: 0,
        width,
        height,
        lineHeight: `${height}px`,
        textAlign: 'center',
        padding,
        paddingRight: padding + (width > 40 ? 16 : 0),
        ...(isPicture && tileStyle),
      }}
    >
      {props.isVarnothIcon ? (
        <img {...imageProps} alt={imageProps.alt} />
      ) : (
        <UsageTaggedImage
          {...imageProps}
          onLoad={
            isPicture
              ? (event) => cropExtremes(event, { width: `${width}px`, height: `${height}px` })
              : undefined
          }
        />
      )}
    </div>
  );
});
