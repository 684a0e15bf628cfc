/*
 * Renders the label of a chart's active point and a line for each of its values, in the chart
 * colors of the theme.
 */
import { Surface } from '@ui/layout/Surface';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import type { TooltipContentProps } from 'recharts';

/**
 * Whole numbers stay bare and others get two decimals: 12 gives "12", 8.6056 gives "8.61".
 */
const formatValue = (value: number): string => value.toFixed(Number.isInteger(value) ? 0 : 2);

/** What a chart says about the point below the pointer, or chosen by the arrow keys. */
export function ChartTooltip(
  props: Pick<TooltipContentProps, 'payload' | 'label'> & { labelSuffix?: string },
) {
  // An empty payload hides the surface but keeps the status element, as screen readers announce
  // changes inside a live region that is already there.
  const { payload, label, labelSuffix } = props;
  const { textColor } = useContext(UiThemeContext).chart;
  return (
    <div role="status">
      {payload.length > 0 && (
        <Surface background="light" elevation={4} style={{ padding: 10, borderRadius: 4, color: textColor }}>
          <Text noMargin size="sub-title" color="inherit">
            {[label, labelSuffix].filter((part) => part !== undefined).join(' ')}
          </Text>
          {payload.map(({ name, value, unit }) => (
            <Text key={String(name)} noMargin color="inherit">
              {`${name}: ${formatValue(Number(value))}${unit ?? ''}`}
            </Text>
          ))}
        </Surface>
      )}
    </div>
  );
}
