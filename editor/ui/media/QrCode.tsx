import { t } from '@foundation/i18n';
import { create } from 'qrcode';
import { useContext, useMemo } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

/** The quiet zone around the code, in modules. */
const quietZone = 4;

/** Shows a URL as a QR code. */
export function QrCode({ url, size = 128 }: { url: string; size?: number }) {
  const { palette, surface } = useContext(UiThemeContext);
  const { side, path } = useMemo(() => {
    const { modules } = create(url, { errorCorrectionLevel: 'L' });
    const squares = Array.from(modules.data, (isDark, index) =>
      isDark ? `M${index % modules.size} ${Math.floor(index / modules.size)}h1v1h-1z` : '',
    );
    return { side: modules.size, path: squares.join('') };
  }, [url]);
  // Many phones only read dark squares on a light background, so dark themes add one.
  const isOnPlate = palette.type === 'dark';
  const margin = isOnPlate ? quietZone : 0;
  return (
    <svg
      role="img"
      aria-label={t('QR code')}
      width={size}
      height={size}
      viewBox={`${-margin} ${-margin} ${side + 2 * margin} ${side + 2 * margin}`}
      shapeRendering="crispEdges"
      style={isOnPlate ? { backgroundColor: palette.secondary, borderRadius: 8 } : undefined}
    >
      <path d={path} fill={isOnPlate ? surface.window.backgroundColor : palette.secondary} />
    </svg>
  );
}
