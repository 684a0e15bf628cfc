import type { ReactNode } from 'react';

/** A click leaves the focus where it is: in the field that the user fills in, or where shortcuts work. */
export const LeaveFocusAlone = ({ children }: { children: ReactNode }) => (
  <div onMouseDownCapture={(event) => event.preventDefault()}>{children}</div>
);
