import { afterFrame } from '@foundation/afterFrame';

/** A ref for what was just added. */
export const scrollIntoViewThen = (done: () => void) => (element: HTMLElement | null) => {
  if (!element) return;
  // The dialog that closes meanwhile gives the focus back, which scrolls too.
  afterFrame(() => element.scrollIntoView({ block: 'start' }));
  done();
};
