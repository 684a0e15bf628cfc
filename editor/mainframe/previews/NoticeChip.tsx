import ButtonBase from '@mui/material/ButtonBase';
import Popover from '@mui/material/Popover';
import { StatusChip } from '@ui/chips/StatusChip';
import { WarningIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { Text } from '@ui/text/Text';
import { type ReactNode, useState } from 'react';

interface NoticeChipProps {
  label: string;
  title: string;
  /** Explains the notice, and what can be done. */
  renderContent: (close: () => void) => ReactNode;
}

/** A warning at the edge of the in-game editor. A click explains it. */
export function NoticeChip({ label, title, renderContent }: NoticeChipProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  return (
    <>
      <ButtonBase
        aria-haspopup="dialog"
        // The chip is translucent, and the game behind it can have any colour.
        style={{ borderRadius: 999, background: 'var(--theme-surface-window-background-color)' }}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      >
        <StatusChip tone="warning" icon={<WarningIcon fontSize="small" />} label={label} />
      </ButtonBase>
      <Popover
        open={!!anchor}
        anchorEl={anchor}
        onClose={close}
        anchorOrigin={{ vertical: 'top', horizontal: 'center' }}
        transformOrigin={{ vertical: 'bottom', horizontal: 'center' }}
      >
        <div role="dialog" aria-label={title} style={{ maxWidth: 420, padding: 16 }}>
          <ColumnStack noMargin>
            <Text noMargin size="sub-title">
              {title}
            </Text>
            {renderContent(close)}
          </ColumnStack>
        </div>
      </Popover>
    </>
  );
}
