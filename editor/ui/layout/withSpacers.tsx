/*
 * Interleaves children with spacers after dropping the empty ones, so a child left out by a
 * condition leaves no double gap. The number 0 and empty strings are dropped too.
 */
import { Children, Fragment, isValidElement, type ReactNode } from 'react';
import { LargeSpacer, Spacer } from './Spacer';

/** The children that show something, with a spacer between them. */
export function withSpacers(children: ReactNode, useLargeSpacer?: boolean): ReactNode {
  const Between = useLargeSpacer ? LargeSpacer : Spacer;
  return Children.toArray(children)
    .filter(Boolean)
    .map((child, index) => (
      <Fragment key={isValidElement(child) ? child.key : index}>
        {index > 0 && <Between />}
        {child}
      </Fragment>
    ));
}
