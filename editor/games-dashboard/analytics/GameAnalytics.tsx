/*
 * Loads the metrics and marketing data of a game and shows them as a grid of titled charts, with a
 * boosts widget if there is a plan to offer. The data lives in the GameData shared by whoever
 * shows the same game, and a change in its store renders this again. Metrics and the chosen period
 * become one ChartData, from which describeCharts writes the titles and each chart draws its part.
 * Without metrics, LoadedContent gets the error and a way to retry.
 */
import type { Game } from '@editor/services/game';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import Tooltip from '@mui/material/Tooltip';
import { IconButton } from '@ui/buttons/IconButton';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { InfoIcon } from '@ui/icons/icons';
import { LoadedContent } from '@ui/status/LoadedContent';
import { Text } from '@ui/text/Text';
import { type ComponentType, useEffect, useMemo, useState } from 'react';
import { useGameData } from '../GameData';
import { MarketingBoostsWidget } from '../marketing/MarketingBoostsWidget';
import { DashboardCell, DashboardGrid } from '../widgets/DashboardWidget';
import { type ChartData, getPeriodChartData } from './chartData';
import {
  BounceRateChart,
  type ChartProps,
  MeanPlayedTimeChart,
  PlayedTimeDistributionChart,
  PlayerRetentionChart,
  SessionsChart,
} from './charts';

const chartHeight = 300;

/** How many people play a game, and for how long. */
export function GameAnalytics({ game }: { game: Game }) {
  // The same GameData comes back for the same user and game, so earlier values show while new ones
  // load. Its load is an arrow function property, which works when taken off the object.
  const { store, load } = useGameData(game.id);
  const { gameMetrics, loadErrors, recommendedMarketingPlan, gameFeaturings } = useStoreValue(
    store,
    (state) => state,
  );
  // Asks again for the metrics alone, the one field whose error is shown here. The promise can be
  // dropped because load never rejects.
  const loadMetrics = () => void load('gameMetrics');
  // Depends on load, which stays the same until another GameData is used. Without that list, each
  // store update would render, load again and so go round in a loop.
  useEffect(() => void load('gameMetrics', 'recommendedMarketingPlan', 'gameFeaturings'), [load]);
  // The cast in onChange below relies on the options having just these two values.
  const [period, setPeriod] = useState<'month' | 'year'>('month');
  // Keeps the current time out of the dependencies, as a new Date on each render would defeat the
  // memo. Metrics that are still null give zeros, so the titles can be written before anything has
  // loaded.
  const chartData = useMemo(() => getPeriodChartData(gameMetrics, period, new Date()), [gameMetrics, period]);
  // Order matters: the first description gets the wide cell beside the widget, the remaining four
  // get half a row each.
  const [sessions, ...blocks] = describeCharts(chartData);
  // Waits for both fields, so the widget doesn't appear before the featurings are known. An empty
  // list of featurings is truthy and still lets the plan through; without a plan the sessions
  // chart takes the full width.
  const plan = gameFeaturings && recommendedMarketingPlan;

  return (
    <LoadedContent
      value={gameMetrics}
      error={loadErrors.gameMetrics}
      errorText={`${t('There was an issue getting the game analytics.')} ${t('Verify your internet connection or try again later.')}`}
      onRetry={loadMetrics}
    >
      {() => (
        <>
          <div style={{ display: 'flex', justifyContent: 'flex-end', marginBottom: 8 }}>
            <SelectField
              disableUnderline
              value={period}
              translatableHintText={msg('Period')}
              onChange={(_event, _index, value) => setPeriod(value as typeof period)}
            >
              <SelectOption value="month" label={msg('Month')} />
              <SelectOption value="year" label={msg('Year')} />
            </SelectField>
          </div>
          <DashboardGrid>
            <DashboardCell size={plan ? 'twoThirds' : 'full'}>
              <ChartBlock {...sessions!} chartData={chartData} />
            </DashboardCell>
            {plan && (
              <DashboardCell size="oneThird">
                <MarketingBoostsWidget game={game} plan={plan} />
              </DashboardCell>
            )}
            {blocks.map((block) => (
              <DashboardCell key={block.explanation} size="half">
                <ChartBlock {...block} chartData={chartData} />
              </DashboardCell>
            ))}
          </DashboardGrid>
        </>
      )}
    </LoadedContent>
  );
}

interface ChartDescription {
  title: string;
  /**
   * Also the React key of its cell, so it must differ between charts. The title wouldn't do: its
   * numbers change with the period, which would mount the chart anew.
   */
  explanation: string;
  /**
   * Capitalised because JSX takes a lower-case name for an HTML element.
   */
  Chart: ComponentType<ChartProps>;
}

/**
 * A function, since the titles hold numbers of the period. With 100 viewers of whom 40 left within
 * a minute, they begin with "60 sessions" and "40% bounce rate": the first counts those who
 * stayed, not everybody who launched the game.
 */
const describeCharts = ({ overview }: ChartData): ChartDescription[] => [
  {
    title: t('{0} sessions', { 0: overview.playersCount }),
    explanation: t(
      'Number of people who launched the game. Viewers are considered players when they stayed at least 60 seconds including loading screens.',
    ),
    Chart: SessionsChart,
  },
  {
    title: t('{0}% bounce rate', { 0: Math.round(overview.bounceRatePercent) }),
    explanation: t('Percentage of people who leave before 60 seconds including loading screens.'),
    Chart: BounceRateChart,
  },
  {
    title: t('{0} minutes per player', { 0: Math.round(overview.meanPlayedDurationInMinutes) }),
    explanation: t('Is the average time a player spends in the game.'),
    Chart: MeanPlayedTimeChart,
  },
  {
    title: t('{0} players with more than {1} minutes', {
      0: overview.greaterDurationPlayerSurface.playersCount,
      1: overview.greaterDurationPlayerSurface.durationInMinutes,
    }),
    explanation: t(
      'Average of players still active after 15 minutes. This graph shows how long players stay in the game after X minutes. It helps to see if the players quit quickly or keep playing for a while.',
    ),
    Chart: PlayedTimeDistributionChart,
  },
  {
    title: t('{0} % of players with more than {1} minutes', {
      0: Math.round(overview.nearestToMedianDuration.playersPercent),
      1: overview.nearestToMedianDuration.durationInMinutes,
    }),
    explanation: t(
      'Shows how long players stay in the game over time. The percentages are showing people playing for more than 3, 5, 10, and 15 minutes based on the best day. A higher value means better player retention on the day. This helps you understand when players are most engaged — and when they drop off quickly.',
    ),
    Chart: PlayerRetentionChart,
  },
];

const ChartBlock = ({
  title,
  explanation,
  Chart,
  chartData,
}: ChartDescription & { chartData: ChartData }) => (
  <>
    <div style={{ display: 'flex', justifyContent: 'center', alignItems: 'center', gap: 8 }}>
      <Text size="block-title" align="center">
        {title}
      </Text>
      <Explanation text={explanation} />
    </div>
    <Chart chartData={chartData} height={chartHeight} />
  </>
);

/** How long an explanation stays after the finger that called it. */
const touchReadingMs = 10_000;

/** What a chart means: for a pointer, a finger and the keyboard. */
function Explanation({ text }: { text: string }) {
  // Held here rather than in the Tooltip so that a click can open it too. Therefore onOpen and
  // onClose must both write back, or hovering would have no effect.
  const [isOpen, setOpen] = useState(false);
  // Follows the latest press: after a finger the text stays for ten seconds, after a mouse it
  // closes without delay.
  const [isTouched, setTouched] = useState(false);
  return (
    <Tooltip
      title={text}
      open={isOpen}
      onOpen={() => setOpen(true)}
      onClose={() => setOpen(false)}
      // Browsers move a pointer of their own away after a touch.
      leaveDelay={isTouched ? touchReadingMs : 0}
      leaveTouchDelay={touchReadingMs}
    >
      <IconButton
        size="small"
        color="default"
        onPointerDown={({ pointerType }) => setTouched(pointerType === 'touch')}
        onClick={() => setOpen(true)}
      >
        <InfoIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
