import { useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

/** A line between two rows, which doesn't move them. */
export function DropIndicator({ canDrop, zIndex }: { canDrop: boolean; zIndex?: number }) {
  const { dropIndicator } = useContext(UiThemeContext);
  return (
    <div
      style={{
        borderTop: `2px solid ${canDrop ? dropIndicator.canDrop : dropIndicator.cannotDrop}`,
        height: 0,
        width: '100%',
        marginTop: -1,
        marginBottom: -1,
        pointerEvents: 'none',
        zIndex,
      }}
    />
  );
}
