import { styled } from '@mui/material/styles';
import { RecordBoundary, Records } from '@ui/errors/RecordBoundary';
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type ReactNode, type Ref, useContext } from 'react';

/** How many of the grid's 12 columns a widget takes. */
const columns = { full: 12, twoThirds: 8, half: 6, oneThird: 4 };
export type DashboardWidgetSize = keyof typeof columns;

const Container = styled('div')({ containerType: 'inline-size' });
const Grid = styled('div')({
  display: 'grid',
  gridTemplateColumns: 'repeat(12, minmax(0, 1fr))',
  gap: 16,
});
const Cell = styled('div')({
  // Where there isn't room for two, each widget has a line of its own.
  gridColumn: '1 / -1',
  minWidth: 0,
  '@container (min-width: 700px)': { gridColumn: 'span var(--columns)' },
});

/** Lays out widgets by the room that there is, not by the window. */
export const DashboardGrid = ({ ref, children }: { ref?: Ref<HTMLDivElement>; children: ReactNode }) => (
  <Container ref={ref}>
    <Grid>{children}</Grid>
  </Container>
);

export interface DashboardCellProps {
  size: DashboardWidgetSize;
  children: ReactNode;
}

/** A cell of the grid. */
export const DashboardCell = ({
  size,
  children,
  ...cellProps
}: DashboardCellProps & { 'data-widget-name'?: string }) => (
  <Cell {...cellProps} style={{ ['--columns' as string]: columns[size] }}>
    <RecordBoundary>{children}</RecordBoundary>
  </Cell>
);

interface DashboardWidgetProps {
  title: ReactNode;
  subtitle?: ReactNode;
  /** At the right end of the title's line. */
  topRightAction?: ReactNode;
  widgetSize: DashboardWidgetSize;
  /** Keeps widgets of one line from changing their height when they load. */
  minHeight?: boolean;
  /** By it, the dashboard finds the widget to scroll to. */
  widgetName: string;
  children: ReactNode;
}

/** One part of the dashboard of a game. */
export const DashboardWidget = (props: DashboardWidgetProps) => (
  <DashboardCell size={props.widgetSize} data-widget-name={props.widgetName}>
    <Surface
      background="medium"
      style={{
        display: 'flex',
        flexDirection: 'column',
        gap: 12,
        boxSizing: 'border-box',
        height: '100%',
        padding: 16,
        borderRadius: 8,
        ...(props.minHeight && { minHeight: 300 }),
      }}
    >
      <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
        <div style={{ flex: 1 }}>
          <Text size="block-title" noMargin>
            {props.title}
          </Text>
          {props.subtitle}
        </div>
        {props.topRightAction}
      </div>
      <Records>{props.children}</Records>
    </Surface>
  </DashboardCell>
);

interface StatusDotProps {
  color: 'notification' | 'warning';
  /** In pixels. */
  size?: number;
}

/** Draws attention to the text that follows. */
export function StatusDot({ color, size = 6 }: StatusDotProps) {
  const { notification, statusIndicator } = useContext(UiThemeContext);
  return (
    <span
      style={{
        display: 'inline-block',
        flexShrink: 0,
        width: size,
        height: size,
        marginRight: 4,
        borderRadius: Math.ceil(size / 2),
        backgroundColor: color === 'notification' ? notification.badgeColor : statusIndicator.warning,
      }}
    />
  );
}
