/*
 * Counts the builds of a game in a full-width tile: the pending ones in a warning line, the others
 * as created. Both numbers come from the one list that the parent passes.
 */
import type { Build } from '@editor/services/build';
import { t } from '@foundation/i18n';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext } from 'react';
import { DashboardWidget, StatusDot } from './DashboardWidget';
import { PendingContent } from './PendingContent';
import { SeeMoreButton } from './SeeMoreButton';

/** The service doesn't list more. */
const mostBuilds = 100;

interface ExportsWidgetProps {
  /** Null while they load. */
  builds: Build[] | null;
  hasFailed: boolean;
  onSeeAllBuilds(): void;
}

/** How many exports of the game there are on the service. */
export function ExportsWidget({ builds, hasFailed, onSeeAllBuilds }: ExportsWidgetProps) {
  const { statusIndicator } = useContext(UiThemeContext);
  // While the list is null this is 0, so the warning line stays away and the pending content
  // stands alone.
  const ongoing = builds?.filter(({ status }) => status === 'pending').length ?? 0;
  // With 40 builds of which 2 are pending, it says 2 ongoing and 38 created. The limit is compared
  // with the whole list, pending ones included, since a full list may have been cut off.
  return (
    <DashboardWidget
      widgetSize="full"
      widgetName="builds"
      title={t('Exports')}
      topRightAction={<SeeMoreButton label={t('See all')} onClick={onSeeAllBuilds} />}
    >
      {ongoing > 0 && (
        <Text noMargin style={{ color: statusIndicator.warning }}>
          <StatusDot color="warning" size={7} />
          {t('{0} exports ongoing...', { 0: ongoing })}
        </Text>
      )}
      {!builds && <PendingContent hasFailed={hasFailed} />}
      {builds && (
        <Text noMargin color="secondary">
          {builds.length < mostBuilds
            ? t('{0} exports created', { 0: builds.length - ongoing })
            : t('100+ exports created')}
        </Text>
      )}
    </DashboardWidget>
  );
}
