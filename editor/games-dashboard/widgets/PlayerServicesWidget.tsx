/*
 * Lays out two blocks, one for leaderboards and one for lobbies, each with a button to its page.
 * The first shows a count when there are leaderboards and a help link otherwise; the second has
 * the help link in every case.
 */
import { Trans, t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import type { ReactNode } from 'react';
import { DashboardWidget } from './DashboardWidget';
import { HelpText } from './HelpText';
import { SeeMoreButton } from './SeeMoreButton';

interface PlayerServicesWidgetProps {
  /** Null while they load. */
  leaderboards: readonly object[] | null;
  onSeeAllLeaderboards(): void;
  onSeeLobbyConfiguration(): void;
}

/** The ways to the game's leaderboards, and to the lobbies in which its players meet. */
export function PlayerServicesWidget(props: PlayerServicesWidgetProps) {
  // Null counts as 0, so the help text stands there until a list with entries arrives.
  const count = props.leaderboards?.length ?? 0;
  // One leaderboard has a message of its own, as the noun changes. The number between the <0> tags
  // is put into the first of the components, so 3 gives a bold 3 before "leaderboards."
  return (
    <DashboardWidget widgetSize="full" widgetName="services" title={t('Player services')}>
      <div style={{ display: 'flex', flexWrap: 'wrap', gap: '16px 32px' }}>
        <Service title={t('Game leaderboards')} onSeeMore={props.onSeeAllLeaderboards}>
          {count > 0 ? (
            <Text noMargin color="secondary">
              <Trans
                id={count === 1 ? '<0>{count}</0> leaderboard.' : '<0>{count}</0> leaderboards.'}
                values={{ count }}
                components={[<b key="count" />]}
              />
            </Text>
          ) : (
            <HelpText
              text="Learn how to use <0>leaderboards</0> on Varnoth."
              helpPath="/all-features/leaderboards"
            />
          )}
        </Service>
        <Service title={t('Multiplayer lobbies')} onSeeMore={props.onSeeLobbyConfiguration}>
          <HelpText
            text="Learn how to make <0>multiplayer games</0> with Varnoth."
            helpPath="/all-features/multiplayer"
          />
        </Service>
      </div>
    </DashboardWidget>
  );
}

/**
 * Two blocks fit on one line from 592 pixels on: twice the basis of 280 and the gap of 32. Below
 * that the second wraps.
 */
const Service = (props: { title: string; onSeeMore: () => void; children: ReactNode }) => (
  <div style={{ flex: '1 1 280px', minWidth: 0 }}>
    <div style={{ display: 'flex', alignItems: 'center', gap: 8, marginBottom: 8 }}>
      <Text size="sub-title" noMargin style={{ flex: 1 }}>
        {props.title}
      </Text>
      <SeeMoreButton label={t('See more')} onClick={props.onSeeMore} />
    </div>
    {props.children}
  </div>
);
