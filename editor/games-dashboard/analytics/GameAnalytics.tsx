import type { Game } from '@editor/services/game';
import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import Tooltip from '@mui/material/Tooltip';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { InfoIcon } from '@ui/icons/icons';
import { LoadedContent } from '@ui/status/LoadedContent';
import { Text } from '@ui/text/Text';
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { useGameData } from '../GameData';
import { MarketingBoostsWidget } from '../marketing/MarketingBoostsWidget';
import { DashboardCell, DashboardGrid } from '../widgets/DashboardWidget';
import { getPeriodChartData } from './chartData';
import {
  BounceRateChart,
  MeanPlayedTimeChart,
  PlayedTimeDistributionChart,
  PlayerRetentionChart,
  SessionsChart,
} from './charts';

const chartHeight = 300;

/** How many people play a game, and for how long. */
export function GameAnalytics({ game }: { game: Game }) {
  const { store, load } = useGameData(game.id);
  const { gameMetrics, loadErrors, marketingPlans, gameFeaturings } = useStoreValue(store, (state) => state);
  const loadMetrics = () => void load('gameMetrics');
  useEffect(() => void load('gameMetrics'), [load]);
  const [period, setPeriod] = useState<'month' | 'year'>('month');
  const chartData = useMemo(() => getPeriodChartData(gameMetrics, period, new Date()), [gameMetrics, period]);
  const { overview } = chartData;
  const { greaterDurationPlayerSurface, nearestToMedianDuration } = overview;
  const recommendedPlan = gameFeaturings && marketingPlans?.[0];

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
            <DashboardCell size={recommendedPlan ? 'twoThirds' : 'full'}>
              <ChartBlock
                title={t('{0} sessions', { 0: overview.playersCount })}
                explanation={t(
                  'Number of people who launched the game. Viewers are considered players when they stayed at least 60 seconds including loading screens.',
                )}
              >
                <SessionsChart chartData={chartData} height={chartHeight} />
              </ChartBlock>
            </DashboardCell>
            {recommendedPlan && (
              <DashboardCell size="oneThird">
                <MarketingBoostsWidget game={game} plan={recommendedPlan} />
              </DashboardCell>
            )}
            <DashboardCell size="half">
              <ChartBlock
                title={t('{0}% bounce rate', { 0: Math.round(overview.bounceRatePercent) })}
                explanation={t('Percentage of people who leave before 60 seconds including loading screens.')}
              >
                <BounceRateChart chartData={chartData} height={chartHeight} />
              </ChartBlock>
            </DashboardCell>
            <DashboardCell size="half">
              <ChartBlock
                title={t('{0} minutes per player', { 0: Math.round(overview.meanPlayedDurationInMinutes) })}
                explanation={t('Is the average time a player spends in the game.')}
              >
                <MeanPlayedTimeChart chartData={chartData} height={chartHeight} />
              </ChartBlock>
            </DashboardCell>
            <DashboardCell size="half">
              <ChartBlock
                title={t('{0} players with more than {1} minutes', {
                  0: greaterDurationPlayerSurface.playersCount,
                  1: greaterDurationPlayerSurface.durationInMinutes,
                })}
                explanation={t(
                  'Average of players still active after 15 minutes. This graph shows how long players stay in the game after X minutes. It helps to see if the players quit quickly or keep playing for a while.',
                )}
              >
                <PlayedTimeDistributionChart chartData={chartData} height={chartHeight} />
              </ChartBlock>
            </DashboardCell>
            <DashboardCell size="half">
              <ChartBlock
                title={t('{0} % of players with more than {1} minutes', {
                  0: Math.round(nearestToMedianDuration.playersPercent),
                  1: nearestToMedianDuration.durationInMinutes,
                })}
                explanation={t(
                  'Shows how long players stay in the game over time. The percentages are showing people playing for more than 3, 5, 10, and 15 minutes based on the best day. A higher value means better player retention on the day. This helps you understand when players are most engaged — and when they drop off quickly.',
                )}
              >
                <PlayerRetentionChart chartData={chartData} height={chartHeight} />
              </ChartBlock>
            </DashboardCell>
          </DashboardGrid>
        </>
      )}
    </LoadedContent>
  );
}

const ChartBlock = (props: { title: string; explanation: string; children: ReactNode }) => (
  <>
    <div style={{ display: 'flex', justifyContent: 'center', alignItems: 'center', gap: 8 }}>
      <Text size="block-title" align="center">
        {props.title}
      </Text>
      <Tooltip title={props.explanation}>
        <InfoIcon fontSize="small" titleAccess={props.explanation} />
      </Tooltip>
    </div>
    {props.children}
  </>
);
