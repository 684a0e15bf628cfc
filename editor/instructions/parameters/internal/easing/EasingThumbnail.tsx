/*
 * Draws an easing as a small SVG curve with dashed guides at the values 0 and 1, scaled to the
 * given size; memoized, as its plain props are cheap to compare and the path is not to compute.
 */
import { memo } from 'react';
import { getEasingThumbnailPath } from './curveGeometry';

interface EasingThumbnailProps {
  /** A built-in name, or the text of a curve. */
  easingName: string;
  width?: number;
  height?: number;
}

export const EasingThumbnail = memo(function EasingThumbnail(props: EasingThumbnailProps) {
  const { easingName, width = 40, height = 28 } = props;
  const path = getEasingThumbnailPath(easingName, width, height, 2);
  // A text that is no easing draws nothing, so callers needn't check it first.
  if (!path) return null;
  return (
    <svg
      role="img"
      aria-label={easingName}
      width={width}
      height={height}
      style={{ flexShrink: 0, verticalAlign: 'middle' }}
    >
      <path
        d={`M0 ${path.startGuideY}H${width}M0 ${path.endGuideY}H${width}`}
        stroke="var(--theme-text-disabled-color)"
        strokeDasharray="2 2"
      />
      <path
        d={path.curvePath}
        fill="none"
        stroke="var(--theme-secondary-color)"
        strokeWidth={1.5}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  );
});
