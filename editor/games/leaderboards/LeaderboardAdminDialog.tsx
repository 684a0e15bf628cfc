/*
 * Shows the leaderboard administration of a project in a full-height dialog. LeaderboardAdmin does
 * the work and reports through onLoading whether it is loading; the dialog keeps that flag and
 * locks its own ways out from it.
 */
import type { LeaderboardAdminDialogProps } from '@editor/properties/leaderboards/LeaderboardsContext';
import { t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { HelpButton } from '@ui/buttons/HelpButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { useState } from 'react';
import { LeaderboardAdmin } from './LeaderboardAdmin';
import { leaderboardsHelpPage } from './SettingsDialog';

/** The leaderboards of the open project's game. */
export function LeaderboardAdminDialog({ project, leaderboardId, onClose }: LeaderboardAdminDialogProps) {
  // Set by LeaderboardAdmin. While it is true, both the Close button and dismissing the dialog are
  // blocked, so the panel can't be closed in the middle of loading.
  const [isLoading, setIsLoading] = useState(false);
  return (
    <Dialog
      open
      id="leaderboard-admin-dialog"
      title={t('Leaderboards')}
      fullHeight
      flexColumnBody
      cannotBeDismissed={isLoading}
      onRequestClose={onClose}
      actions={[
        <FlatButton
          key="close"
          id="close-button"
          label={t('Close')}
          disabled={isLoading}
          onClick={onClose}
        />,
      ]}
      secondaryActions={[<HelpButton key="help" helpPagePath={leaderboardsHelpPage} />]}
    >
      <LeaderboardAdmin
        project={project}
        leaderboardIdToSelectAtOpening={leaderboardId}
        onLoading={setIsLoading}
      />
    </Dialog>
  );
}
