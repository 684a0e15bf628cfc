import { Row, type RowProps } from './Row';
import { withSpacers } from './withSpacers';

export interface RowStackProps extends RowProps {
  useLargeSpacer?: boolean;
}

/** A row with spacing between its children. */
export const RowStack = ({ useLargeSpacer, children, ...rowProps }: RowStackProps) => (
  <Row {...rowProps}>{withSpacers(children, useLargeSpacer)}</Row>
);
