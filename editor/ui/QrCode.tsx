/*
 * Encodes an address as a QR code and draws its dark modules as one SVG path in the theme's
 * secondary colour.
 */
import { t } from '@foundation/i18n';
import { create } from 'qrcode';
import { useContext, useMemo } from 'react';
import { UiThemeContext } from './UiThemeContext';

/** The address as a picture that phones read. */
export function QrCode({ url, size = 128 }: { url: string; size?: number }) {
  const { secondary } = useContext(UiThemeContext).palette;
  const { side, path } = useMemo(() => {
    const { modules } = create(url, { errorCorrectionLevel: 'L' });
    // Modules come row by row. With 25 per row, index 30 is at column 5 of row 1 and gives `M5
    // 1h1v1h-1z`, a unit square.
    const squares = Array.from(modules.data, (isDark, index) =>
      isDark ? `M${index % modules.size} ${Math.floor(index / modules.size)}h1v1h-1z` : '',
    );
    return { side: modules.size, path: squares.join('') };
  }, [url]);
  return (
    <svg
      role="img"
      aria-label={t('QR code')}
      width={size}
      height={size}
      viewBox={`0 0 ${side} ${side}`}
      shapeRendering="crispEdges"
    >
      <path d={path} fill={secondary} />
    </svg>
  );
}
