import type { CSSProperties } from 'react';

/** The height to keep clear of an on-screen keyboard. Browsers do it by themselves: 0. */
export const useSoftKeyboardOffset = (): number => 0;

export const getAvoidSoftKeyboardStyle = (_offset: number): CSSProperties => ({
  transform: 'translateY(0px)',
  transition: 'transform 0.2s linear',
  willChange: 'transform',
});
