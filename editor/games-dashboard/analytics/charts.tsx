/*
 * Draws a game's analytics figures as Recharts charts with one common look. Each exported
 * component chooses the points, the field for the x axis and the series, and hands them to
 * `SeriesChart`, which takes colours and font from the theme and builds the axes, the tooltip and
 * one area or line per series. Nothing is calculated or kept here: the values arrive ready to draw
 * in `chartData`, and a chart changes only when its props or the theme do.
 */
import { t } from '@foundation/i18n';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import {
  Area,
  CartesianGrid,
  ComposedChart,
  Line,
  ResponsiveContainer,
  Tooltip,
  XAxis,
  type XAxisProps,
  YAxis,
} from 'recharts';
import { ChartTooltip } from './ChartTooltip';
import type { ChartData, ChartPoint } from './chartData';

export interface ChartProps {
  chartData: ChartData;
  /** In pixels. */
  height: number;
}

/**
 * One curve. `field` picks the value of a point and is also the React key, so two series of a
 * chart can't share a field.
 */
interface Series<Point> {
  name: string;
  field: keyof Point & string;
  /** How dark the area below the line is. Without it, the line has dots. */
  fillOpacity?: number;
}

interface SeriesChartProps<Point> {
  /** For assistive technology. */
  title: string;
  points: readonly Point[];
  xField: keyof Point;
  /**
   * Spread after the common axis settings, so it can replace them, `interval` included. It can't
   * replace the data key, which is set last from `xField`.
   */
  xAxis?: XAxisProps<Point>;
  series: Series<Point>[];
  height: number;
  unit?: string;
  /** Where the axis has a shorter one. */
  axisUnit?: string;
  fontSize?: number;
  labelSuffix?: string;
}

/**
 * The type parameter ties `xField` and each `field` to the kind of point, so a misspelt field
 * doesn't compile.
 */
function SeriesChart<Point>(props: SeriesChartProps<Point>) {
  const { unit, fontSize = 16 } = props;
  const { dataColor1, gridColor, textColor, fontFamily } = useContext(UiThemeContext).chart;
  const axis = { stroke: textColor, tick: { fill: textColor, fontFamily, fontSize } };
  return (
    <ResponsiveContainer width="99%" height={props.height}>
      <ComposedChart
        data={[...props.points]}
        title={props.title}
        margin={{ top: 5, right: 25, bottom: 5, left: 0 }}
      >
        <CartesianGrid strokeDasharray="3 3" stroke={gridColor} />
        <XAxis
          {...axis}
          interval="equidistantPreserveStart"
          {...props.xAxis}
          dataKey={(point: Point) => point[props.xField]}
        />
        <YAxis {...axis} unit={props.axisUnit ?? unit} width="auto" />
        <Tooltip
          isAnimationActive={false}
          content={({ payload, label }) => (
            <ChartTooltip payload={payload} label={label} labelSuffix={props.labelSuffix} />
          )}
        />
        {props.series.map(({ name, field, fillOpacity }) => {
          // All series have the same colour, so only opacity tells areas apart, and it adds up
          // where they overlap: 0.125 under 0.25 looks like 1 - 0.875 × 0.75, about 0.34.
          const line = {
            type: 'monotone',
            name,
            dataKey: (point: Point) => point[field],
            stroke: dataColor1,
            unit,
          } as const;
          // An opacity of 0 counts as none and gives a line with dots, too.
          return fillOpacity ? (
            <Area
              key={field}
              {...line}
              isAnimationActive={false}
              fill={dataColor1}
              fillOpacity={fillOpacity}
            />
          ) : (
            <Line
              key={field}
              {...line}
              isAnimationActive={false}
              dot={{ fill: dataColor1, strokeWidth: 0 }}
            />
          );
        })}
      </ComposedChart>
    </ResponsiveContainer>
  );
}

export const SessionsChart = ({ chartData, height, fontSize }: ChartProps & { fontSize?: 'small' }) => (
  <SeriesChart<ChartPoint>
    title={t('Sessions')}
    points={chartData.overTime}
    xField="date"
    height={height}
    fontSize={fontSize === 'small' ? 12 : 16}
    series={[
      { name: t('Viewers'), field: 'viewersCount', fillOpacity: 0.125 },
      { name: t('Players'), field: 'playersCount', fillOpacity: 0.25 },
    ]}
  />
);

export const BounceRateChart = ({ chartData, height }: ChartProps) => (
  <SeriesChart<ChartPoint>
    title={t('Bounce rate')}
    points={chartData.overTime}
    xField="date"
    height={height}
    unit="%"
    series={[{ name: t('Bounce rate'), field: 'bounceRatePercent' }]}
  />
);

/**
 * The units begin with a space because Recharts puts them right behind the number. The axis has
 * the short one to save width, while the series keeps the long one.
 */
export const MeanPlayedTimeChart = ({ chartData, height }: ChartProps) => (
  <SeriesChart<ChartPoint>
    title={t('Mean played time')}
    points={chartData.overTime}
    xField="date"
    height={height}
    unit={` ${t('minutes')}`}
    axisUnit={` ${t('min')}`}
    series={[{ name: t('Mean played time'), field: 'meanPlayedDurationInMinutes' }]}
  />
);

/**
 * The only chart whose x axis is a scale of numbers: points stand where their duration belongs,
 * not at equal distances. From 10 to 15 is thus as wide as from 0 to 5, though there are ticks at
 * 1 and 3 between the latter.
 */
export const PlayedTimeDistributionChart = ({ chartData, height }: ChartProps) => (
  <SeriesChart<ChartData['overPlayedDuration'][number]>
    title={t('Played time')}
    points={chartData.overPlayedDuration}
    xField="duration"
    xAxis={{
      name: t('Played time'),
      type: 'number',
      domain: [0, 15],
      ticks: [1, 3, 5, 10, 15],
      interval: 'preserveStartEnd',
      unit: ` ${t('min')}`,
    }}
    height={height}
    labelSuffix={t('minutes')}
    series={[{ name: t('Players'), field: 'playersCount', fillOpacity: 0.25 }]}
  />
);

/**
 * Five areas of 0.15 lie over each other. Where all of them overlap, the colour reaches 1 -
 * 0.85^5, about 0.56, so the grid still shows through.
 */
export const PlayerRetentionChart = ({ chartData, height }: ChartProps) => (
  <SeriesChart<ChartPoint>
    title={t('Players')}
    points={chartData.overTime}
    xField="date"
    height={height}
    unit="%"
    series={[
      { name: t('Players'), field: 'over60sPlayersPercent', fillOpacity: 0.15 },
      { name: t('Played > 3 minutes'), field: 'over180sPlayersPercent', fillOpacity: 0.15 },
      { name: t('Played > 5 minutes'), field: 'over300sPlayersPercent', fillOpacity: 0.15 },
      { name: t('Played > 10 minutes'), field: 'over600sPlayersPercent', fillOpacity: 0.15 },
      { name: t('Played > 15 minutes'), field: 'over900sPlayersPercent', fillOpacity: 0.15 },
    ]}
  />
);
