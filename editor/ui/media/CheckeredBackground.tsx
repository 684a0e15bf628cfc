import { useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

/** Shows where the image above it is transparent. Covers its positioned parent. */
export function CheckeredBackground({ borderRadius }: { borderRadius?: number }) {
  const { imagePreview } = useContext(UiThemeContext);
  return (
    <div
      style={{
        position: 'absolute',
        inset: 0,
        borderRadius,
        background: 'repeating-conic-gradient(#e6e6e6 0 25%, #fff 0 50%) 0 0 / 16px 16px',
        filter: imagePreview.backgroundFilter || 'none',
      }}
    />
  );
}
