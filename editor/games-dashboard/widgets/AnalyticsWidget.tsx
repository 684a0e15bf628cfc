/*
 * Puts a game's sessions of the week into a dashboard tile, or whatever has to stand in for them.
 * The metrics, the failure flag and the address all come from the parent, so nothing is fetched
 * here. Metrics that aren't there lead to the pending content and filled ones to the chart with a
 * marketing button, while an empty list leads to share links or a help text, depending on gameUrl.
 * The one piece of state is whether the marketing dialog is open.
 */
import { GameLinkAndShareButtons } from '@editor/games/GameLinkAndShareButtons';
import type { GameMetrics } from '@editor/services/analytics';
import type { Game } from '@editor/services/game';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Text } from '@ui/text/Text';
import { useMemo, useState } from 'react';
import { getPeriodChartData } from '../analytics/chartData';
import { SessionsChart } from '../analytics/charts';
import { toIsoDay } from '../analytics/gameMetrics';
import { MarketingIcon } from '../marketing/MarketingCampaignCard';
import { MarketingCampaignsDialog } from '../marketing/MarketingCampaignsDialog';
import { DashboardWidget } from './DashboardWidget';
import { HelpText } from './HelpText';
import { PendingContent } from './PendingContent';
import { SeeMoreButton } from './SeeMoreButton';

interface AnalyticsWidgetProps {
  game: Game;
  /** Null while they load. */
  gameMetrics: GameMetrics[] | null;
  /**
   * Read just while gameMetrics is null. Once there is a list, even an empty one, this flag
   * changes nothing.
   */
  hasFailed: boolean;
  onSeeAll(): void;
  /** On the games website. Null while the game isn't published. */
  gameUrl: string | null;
}

/** How many people played in the last seven days. */
export function AnalyticsWidget({ game, gameMetrics, hasFailed, onSeeAll, gameUrl }: AnalyticsWidgetProps) {
  // The dialog stands outside the choice of content below, so it stays open when the metrics
  // change under it. It is mounted while this is true, so its own state starts anew with each
  // opening.
  const [isMarketingOpen, setMarketingOpen] = useState(false);
  // Null has to be ruled out before the length is read. An empty list means loaded without data,
  // which is why it doesn't show the placeholder.
  return (
    <DashboardWidget
      widgetSize="twoThirds"
      widgetName="analytics"
      minHeight
      title={t('Analytics')}
      topRightAction={<SeeMoreButton label={t('See all')} onClick={onSeeAll} />}
    >
      {!gameMetrics ? (
        <PendingContent hasFailed={hasFailed} />
      ) : gameMetrics.length > 0 ? (
        <>
          <div style={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
            <Text size="sub-title" noMargin style={{ flex: 1 }}>
              {t('Sessions')}
            </Text>
            <RaisedButton
              primary
              icon={<MarketingIcon fontSize="small" />}
              label={t('Get more players')}
              onClick={() => setMarketingOpen(true)}
            />
          </div>
          <WeekChart gameMetrics={gameMetrics} />
        </>
      ) : gameUrl ? (
        <>
          <Text noMargin color="secondary">
            {t('No data to show yet. Share your game creator profile with more people to get more players!')}
          </Text>
          <GameLinkAndShareButtons url={gameUrl} display="column" />
        </>
      ) : (
        <HelpText
          align="center"
          text="<0>Share your game</0> and start collecting data from your players to better understand them."
          helpPath="/publishing#publish-your-game"
        />
      )}
      {isMarketingOpen && <MarketingCampaignsDialog game={game} onClose={() => setMarketingOpen(false)} />}
    </DashboardWidget>
  );
}

/**
 * A component of its own, since hooks can't be called in one branch of the widget. This way the
 * chart data is computed just when there are metrics.
 */
function WeekChart({ gameMetrics }: { gameMetrics: GameMetrics[] }) {
  // The day serves as a dependency in place of the Date, because a new Date object differs at
  // every render and the memo would never hold.
  const today = toIsoDay(new Date());
  // The week moves on at midnight.
  const chartData = useMemo(() => getPeriodChartData(gameMetrics, 'week', new Date()), [gameMetrics, today]);
  return <SessionsChart chartData={chartData} height={200} fontSize="small" />;
}
