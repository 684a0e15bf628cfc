/*
 * Chooses between a row and a column for the same children according to the window size.
 */
import type { ReactNode } from 'react';
import { useWindowSize } from '../window/useWindowSize';
import { ColumnStack } from './ColumnStack';
import type { RowProps } from './Row';
import { RowStack } from './RowStack';

interface ResponsiveRowStackProps
  extends Pick<RowProps, 'id' | 'alignItems' | 'justifyContent' | 'expand' | 'noMargin'> {
  /**
   * Removes the margin only while the children are in a column; noMargin removes it in both
   * layouts.
   */
  noColumnMargin?: boolean;
  forceMobileLayout?: boolean;
  noOverflowParent?: boolean;
  /** Stays a row on small windows that are wider than high. */
  noResponsiveLandscape?: boolean;
  useLargeSpacer?: boolean;
  children?: ReactNode;
}

/** A row that becomes a column on small windows. */
export function ResponsiveRowStack(props: ResponsiveRowStackProps) {
  const { isMobile, isLandscape } = useWindowSize();
  const { id, noMargin, useLargeSpacer, children } = props;
  // The landscape exception also beats forceMobileLayout: with noResponsiveLandscape in a
  // landscape window, the result is a row even when the column is forced.
  const isColumn = (isMobile || props.forceMobileLayout) && !(props.noResponsiveLandscape && isLandscape);
  // The branches are different components, so React remounts the children when the layout flips,
  // and state held inside them is lost.
  return isColumn ? (
    <ColumnStack
      id={id}
      noMargin={noMargin || props.noColumnMargin}
      expand
      useLargeSpacer={useLargeSpacer}
      noOverflowParent={props.noOverflowParent}
    >
      {children}
    </ColumnStack>
  ) : (
    <RowStack
      id={id}
      alignItems={props.alignItems}
      justifyContent={props.justifyContent}
      expand={props.expand}
      noMargin={noMargin}
      useLargeSpacer={useLargeSpacer}
    >
      {children}
    </RowStack>
  );
}
