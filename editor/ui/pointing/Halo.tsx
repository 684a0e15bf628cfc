import { clamp } from '@foundation/numbers';
import { getPageWidth } from '@foundation/window/pageWidth';
import { keyframes, styled } from '@mui/material/styles';

/** In pixels of the viewport. */
export interface HaloRect {
  top: number;
  left: number;
  width: number;
  height: number;
  borderRadius: number;
}

export const pointingGlide = 'top 220ms, left 220ms, width 220ms, height 220ms';
// Only opacity and transform, which cost no painting.
const glowPulse = keyframes({ '0%, 100%': { opacity: 0.4 }, '50%': { opacity: 1 } });
const ringWave = keyframes({ from: { opacity: 0.72 }, to: { opacity: 0, transform: 'scale(1.06)' } });

/** Draws attention to what lies in it. Its `style` is a `HaloRect`, and its colour that of its text. */
export const Halo = styled('div')({
  position: 'fixed',
  boxSizing: 'border-box',
  border: '2px solid currentColor',
  pointerEvents: 'none',
  transition: pointingGlide,
  '&::before, &::after': { content: '""', position: 'absolute', borderRadius: 'inherit' },
  '&::before': {
    inset: -2,
    boxShadow: '0 0 16px currentColor',
    animation: `${glowPulse} 2.2s ease-in-out infinite`,
  },
  '&::after': { inset: -6, border: '1px solid currentColor', animation: `${ringWave} 2.2s infinite` },
  '@media (prefers-reduced-motion: reduce)': {
    transition: 'none',
    '&::before, &::after': { animation: 'none' },
  },
});

/** Lies around the element, but within its window. */
export function getHaloRect(element: Element): HaloRect {
  const page = element.ownerDocument.defaultView ?? window;
  const pageWidth = page === window ? getPageWidth() : page.innerWidth;
  const box = element.getBoundingClientRect();
  const [left, top] = [Math.max(4, box.left - 3), Math.max(4, box.top - 3)];
  const radius = Number.parseFloat(page.getComputedStyle(element).borderTopLeftRadius) || 0;
  return {
    left,
    top,
    width: Math.max(0, Math.min(pageWidth - 4, box.right + 3) - left),
    height: Math.max(0, Math.min(page.innerHeight - 4, box.bottom + 3) - top),
    borderRadius: clamp(Math.round(radius + 3), 8, 20),
  };
}
