/*
 * A flex row with the grid's margin above and below, whose props become inline styles; an option
 * left out leaves its style unset.
 */
import type { CSSProperties, ReactNode } from 'react';
import { gridMargin } from './Spacer';

export interface RowProps {
  id?: string;
  noMargin?: boolean;
  alignItems?: CSSProperties['alignItems'];
  justifyContent?: CSSProperties['justifyContent'];
  overflow?: CSSProperties['overflow'];
  expand?: boolean;
  /** Lets a scrolling child shrink inside a layout of full height. */
  useFullHeight?: boolean;
  /**
   * Keeps a parent column that runs out of height from squeezing the row, even when expand is set.
   */
  neverShrink?: boolean;
  children?: ReactNode;
}

export function Row(props: RowProps) {
  // 8 pixels go above and 8 below; the sides get no margin.
  const margin = props.noMargin ? 0 : gridMargin;
  return (
    <div
      id={props.id}
      style={{
        display: 'flex',
        marginTop: margin,
        marginBottom: margin,
        alignItems: props.alignItems,
        justifyContent: props.justifyContent,
        overflow: props.overflow,
        flex: props.expand ? 1 : undefined,
        minHeight: props.useFullHeight ? 0 : undefined,
        minWidth: 0,
        flexShrink: props.neverShrink ? 0 : undefined,
      }}
    >
      {props.children}
    </div>
  );
}
