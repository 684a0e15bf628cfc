import { Row, type RowProps } from './Row';
import { withSpacers } from './withSpacers';

export interface RowStackProps extends RowProps {
  useLargeSpacer?: boolean;
}

/** A row that keeps its children apart. */
export const RowStack = ({ useLargeSpacer, children, ...rowProps }: RowStackProps) => (
  <Row {...rowProps}>{withSpacers(children, useLargeSpacer)}</Row>
);
