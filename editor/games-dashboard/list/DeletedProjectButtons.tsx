/*
 * Offers to restore a project deleted from the cloud, as long as its restoration window allows it.
 * The button for managing is kept but permanently disabled, so the row looks like that of other
 * cards.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useState } from 'react';
import { CardButtonRow } from './CardButtonRow';
import { isDeletedCloudProjectRestorable } from './dashboardItems';
import type { GameDashboardCardProps } from './GameDashboardCard';

export function DeletedProjectButtons({ item, operations, disabled }: GameDashboardCardProps) {
  // The card renders this component only for items with a deleted cloud project.
  const project = item.deletedCloudProject!;
  const windowInSeconds = useAuthenticatedUser(
    ({ limits }) => limits?.capabilities.cloudProjects.projectRestorationTimeWindowInSeconds,
  );
  // Blocks a second click while the restoration is under way.
  const [isRestoring, setIsRestoring] = useState(false);
  const restore = async () => {
    setIsRestoring(true);
    await operations.restoreCloudProject(project);
    setIsRestoring(false);
  };
  return (
    <CardButtonRow>
      <FlatButton primary disabled label={t('Manage')} />
      <RaisedButton
        primary
        label={t('Restore project')}
        disabled={disabled || isRestoring || !isDeletedCloudProjectRestorable(project, windowInSeconds)}
        onClick={() => restore()}
      />
    </CardButtonRow>
  );
}
