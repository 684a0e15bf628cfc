import { type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { findOpaqueBackgroundColor } from '../../lists/stickyAncestorRows';
import { UiThemeContext } from '../../themes/UiThemeContext';

interface StickyRowsProps {
  height: number;
  children: ReactNode;
}

/** Overlays the rows, inside the list: so it is as wide as they are, and the wheel still scrolls. */
export function StickyRows({ height, children }: StickyRowsProps) {
  const theme = useContext(UiThemeContext);
  const layer = useRef<HTMLDivElement>(null);
  const [backgroundColor, setBackgroundColor] = useState<string | null>(null);
  useLayoutEffect(() => {
    if (layer.current) setBackgroundColor(findOpaqueBackgroundColor(layer.current));
  }, [theme]);
  return (
    <div ref={layer} className="stickyRows" aria-hidden>
      <div style={{ height, backgroundColor: backgroundColor ?? undefined }}>{children}</div>
    </div>
  );
}
