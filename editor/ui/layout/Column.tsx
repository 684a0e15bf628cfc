import type { CSSProperties, ReactNode } from 'react';
import { gridMargin } from './Spacer';

export interface ColumnProps {
  id?: string;
  noMargin?: boolean;
  alignItems?: CSSProperties['alignItems'];
  justifyContent?: CSSProperties['justifyContent'];
  expand?: boolean;
  /** Lets a scrolling child shrink inside a layout of full height. */
  useFullHeight?: boolean;
  /** Lets long content shrink instead of widening the parent. */
  noOverflowParent?: boolean;
  children?: ReactNode;
}

export function Column(props: ColumnProps) {
  const margin = props.noMargin ? 0 : gridMargin;
  return (
    <div
      id={props.id}
      style={{
        display: 'flex',
        flexDirection: 'column',
        marginLeft: margin,
        marginRight: margin,
        alignItems: props.alignItems ?? 'stretch',
        justifyContent: props.justifyContent,
        flex: props.expand ? 1 : undefined,
        minHeight: props.useFullHeight ? 0 : undefined,
        minWidth: props.noOverflowParent ? 0 : undefined,
      }}
    >
      {props.children}
    </div>
  );
}
