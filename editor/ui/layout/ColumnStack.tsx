import { Column, type ColumnProps } from './Column';
import { withSpacers } from './withSpacers';

export interface ColumnStackProps extends ColumnProps {
  useLargeSpacer?: boolean;
}

/** A column with spacing between its children. */
export const ColumnStack = ({ useLargeSpacer, children, ...columnProps }: ColumnStackProps) => (
  <Column {...columnProps}>{withSpacers(children, useLargeSpacer)}</Column>
);
