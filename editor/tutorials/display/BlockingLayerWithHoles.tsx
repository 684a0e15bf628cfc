import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { useInterval } from '@foundation/hooks/useInterval';
import { tutorialLayerZIndex } from './TutorialLayer';

/** One polygon: the window, with a detour around each rectangle, which makes it a hole. */
export const getClipPath = (
  holes: readonly { top: number; left: number; width: number; height: number }[],
): string => {
  const points = holes.map(({ top, left, width, height }) => {
    const [right, bottom] = [left + width, top + height];
    return `0% ${top}px, ${left}px ${top}px, ${left}px ${bottom}px, ${right}px ${bottom}px, ${right}px ${top}px, 0% ${top}px`;
  });
  return `polygon(${['0% 0%, 100% 0%, 100% 100%, 0% 100%', ...points].join(', ')})`;
};

/** Dims the window, and keeps the user from clicking anything but these elements. */
export function BlockingLayerWithHoles({ elements }: { elements: readonly Element[] }) {
  useInterval(useForceUpdate(), 250);
  if (elements.length === 0) return null;
  return (
    <div
      id="BlockingLayerWithHoles"
      style={{
        position: 'fixed',
        inset: 0,
        zIndex: tutorialLayerZIndex,
        backgroundColor: 'rgb(0 0 0 / 25%)',
        pointerEvents: 'all',
        clipPath: getClipPath(elements.map((element) => element.getBoundingClientRect())),
      }}
    />
  );
}
