import { t } from '@foundation/i18n';
import Drawer from '@mui/material/Drawer';
import { DrawerTopBar } from '@ui/layout/DrawerTopBar';
import { RealWindowSizeProvider } from '@ui/window/WindowSizeProviders';
import type { ReactNode } from 'react';
import { ChatHistory } from './ChatHistory';

const width = 280;

/** A panel that makes room for what is beside it when it closes. */
const CollapsibleSidePanel = ({ open, children }: { open: boolean; children: ReactNode }) => (
  <div
    inert={!open}
    style={{ display: 'flex', width: open ? width : 0, overflow: 'hidden', transition: 'width 150ms' }}
  >
    <div style={{ display: 'flex', flexShrink: 0, width }}>{children}</div>
  </div>
);

interface AskAiHistoryPanelProps {
  layout: 'side-panel' | 'left-drawer' | 'right-drawer';
  open: boolean;
  onClose: () => void;
  /** Null for a new chat. Returns false if the user stays with the present one. */
  onStartOrOpenChat: (aiRequestId: string | null) => Promise<boolean>;
}

/** The list of chats: beside the open one, or over it where there is no room. */
export function AskAiHistoryPanel({ layout, open, onClose, onStartOrOpenChat }: AskAiHistoryPanelProps) {
  const history = <ChatHistory onStartOrOpenChat={onStartOrOpenChat} />;
  if (layout === 'side-panel') return <CollapsibleSidePanel open={open}>{history}</CollapsibleSidePanel>;
  const anchor = layout === 'left-drawer' ? 'left' : 'right';
  return (
    <Drawer
      open={open}
      onClose={onClose}
      anchor={anchor}
      keepMounted
      slotProps={{
        paper: {
          className: `safe-area-aware-${anchor}-container`,
          style: { display: 'flex', flexDirection: 'column', width, maxWidth: '85%', height: '100%' },
        },
      }}
    >
      <DrawerTopBar
        id="ai-chat-history-drawer-top-bar"
        title={t('Chats')}
        drawerAnchor={anchor}
        onClose={onClose}
      />
      <RealWindowSizeProvider>{history}</RealWindowSizeProvider>
    </Drawer>
  );
}
