import { t } from '@foundation/i18n';
import { create } from 'qrcode';
import { useContext, useMemo } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

/** The quiet zone around the code, in modules. */
const quietZone = 4;

interface QrCodeProps {
  url: string;
  size?: number;
  /** Black on white in all themes, and readable although a part is covered: for codes on which a login depends. */
  isRobust?: boolean;
}

/** Shows a URL as a QR code. */
export function QrCode({ url, size = 128, isRobust = false }: QrCodeProps) {
  const { palette, surface } = useContext(UiThemeContext);
  const { side, path } = useMemo(() => {
    const { modules } = create(url, { errorCorrectionLevel: isRobust ? 'M' : 'L' });
    const squares = Array.from(modules.data, (isDark, index) =>
      isDark ? `M${index % modules.size} ${Math.floor(index / modules.size)}h1v1h-1z` : '',
    );
    return { side: modules.size, path: squares.join('') };
  }, [url, isRobust]);
  // Many phones only read dark squares on a light background, so dark themes add one.
  const isOnPlate = isRobust || palette.type === 'dark';
  const plate = isRobust ? '#ffffff' : palette.secondary;
  const dark = isRobust ? '#0c0c0d' : surface.window.backgroundColor;
  const margin = isOnPlate ? quietZone : 0;
  return (
    <svg
      role="img"
      aria-label={t('QR code')}
      width={size}
      height={size}
      viewBox={`${-margin} ${-margin} ${side + 2 * margin} ${side + 2 * margin}`}
      shapeRendering="crispEdges"
      style={isOnPlate ? { backgroundColor: plate, borderRadius: 8 } : undefined}
    >
      <path d={path} fill={isOnPlate ? dark : palette.secondary} />
    </svg>
  );
}
