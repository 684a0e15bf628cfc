import { useInterval } from '@foundation/hooks/useInterval';
import { useState } from 'react';
import { AuthorizedAssetImage } from './AuthorizedAssetImage';

interface AssetAnimationProps {
  name: string;
  /** The URLs of its images. */
  frames: readonly string[];
  /** In seconds. */
  timeBetweenFrames: number;
  isPixelArt: boolean;
}

const shortestFrameMs = 16;

/** Plays an animation of an asset, again and again. Fills its positioned parent. */
export function AssetAnimation({ name, frames, timeBetweenFrames, isPixelArt }: AssetAnimationProps) {
  const [shown, setShown] = useState(0);
  useInterval(
    () => setShown((index) => (index + 1) % frames.length),
    frames.length > 1 ? Math.max(timeBetweenFrames * 1000, shortestFrameMs) : null,
  );
  // All are loaded from the start: a frame that came late would flicker.
  return [...new Set(frames)].map((url) => (
    <span key={url} style={{ opacity: url === frames[shown] ? 1 : 0 }}>
      <AuthorizedAssetImage
        src={url}
        alt={url === frames[shown] ? name : ''}
        className={isPixelArt ? 'fitted-picture pixel-art' : 'fitted-picture'}
      />
    </span>
  ));
}
