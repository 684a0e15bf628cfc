import { useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

/** Shows between two columns where a dragged one will land. */
export function ColumnDropIndicator() {
  const { dropIndicator } = useContext(UiThemeContext);
  return (
    <div
      style={{
        boxSizing: 'border-box',
        width: 8,
        height: '100%',
        marginLeft: -1,
        border: `solid ${dropIndicator.border}`,
        borderWidth: '0 1px',
        backgroundColor: dropIndicator.canDrop,
      }}
    />
  );
}
