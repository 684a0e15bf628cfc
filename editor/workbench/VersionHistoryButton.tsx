/*
 * Shows an icon button that opens the version history, or nothing when the "project" service isn't
 * there.
 */
import { msg } from '@foundation/i18n';
import { hasService } from '@foundation/services/serviceUrls';
import { IconButton } from '@ui/buttons/IconButton';
import { HistoryIcon } from '@ui/icons/icons';
import { useProjectFiles } from './useProjectFiles';

/** There are earlier versions only where projects can be in the cloud. */
export function VersionHistoryButton({ id }: { id: string }) {
  // Called before the service is checked, because React needs the same hooks in each render.
  const { onOpenVersionHistory } = useProjectFiles();
  return (
    hasService('project') && (
      <IconButton
        id={id}
        size="small"
        color="inherit"
        tooltip={msg('Open version history')}
        onClick={onOpenVersionHistory}
      >
        <HistoryIcon style={{ fontSize: 20 }} />
      </IconButton>
    )
  );
}
