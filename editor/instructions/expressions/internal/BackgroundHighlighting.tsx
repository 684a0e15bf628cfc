import { getWindowOf } from '@foundation/window/activeWindow';
import { styled } from '@mui/material/styles';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import type { ExpressionHighlight } from './analyzeExpression';

const mark = (color: string) => ({
  backgroundColor: `color-mix(in srgb, var(${color}) 18%, transparent)`,
  borderBottom: `2px solid var(${color})`,
});

const Overlay = styled('div')({
  position: 'absolute',
  boxSizing: 'border-box',
  whiteSpace: 'pre-wrap',
  overflowWrap: 'break-word',
  color: 'transparent',
  pointerEvents: 'none',
  '& .error': mark('--theme-message-error-color'),
  '& .deprecated': mark('--theme-message-warning-color'),
});

interface BackgroundHighlightingProps {
  text: string;
  highlights: readonly ExpressionHighlight[];
  /** The text area to mark. It must be in the same positioned parent. */
  input: HTMLElement;
}

/** Marks ranges of a text area, which can't style its own text, with an invisible copy of it. */
export function BackgroundHighlighting({ text, highlights, input }: BackgroundHighlightingProps) {
  const overlay = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = overlay.current;
    const parent = element?.parentElement;
    if (!element || !parent) return;
    const follow = () => {
      const [box, parentBox] = [input.getBoundingClientRect(), parent.getBoundingClientRect()];
      const { font, letterSpacing, padding } = getComputedStyle(input);
      // A popover is still scaled while it opens.
      const scale = parentBox.width / parent.offsetWidth || 1;
      const [left, top] = [(box.left - parentBox.left) / scale, (box.top - parentBox.top) / scale];
      const place = { left: `${left}px`, top: `${top}px`, width: `${input.offsetWidth}px` };
      Object.assign(element.style, { font, letterSpacing, padding, ...place });
    };
    follow();
    const observer = new (getWindowOf(input).ResizeObserver)(follow);
    observer.observe(input);
    return () => observer.disconnect();
  }, [input]);

  const runs: ReactNode[] = [];
  let cursor = 0;
  for (const { begin, end, type } of highlights.toSorted((a, b) => a.begin - b.begin)) {
    const start = Math.max(begin, cursor);
    if (end <= start) continue;
    runs.push(
      text.slice(cursor, start),
      <span key={start} className={type}>
        {text.slice(start, end)}
      </span>,
    );
    cursor = end;
  }
  return (
    <Overlay ref={overlay} aria-hidden>
      {runs}
      {text.slice(cursor)}
    </Overlay>
  );
}
