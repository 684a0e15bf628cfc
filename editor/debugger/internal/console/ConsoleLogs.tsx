import { msg, t } from '@foundation/i18n';
import { useStoreValue } from '@foundation/Store';
import { styled } from '@mui/material/styles';
import { useVirtualizer } from '@tanstack/react-virtual';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { Dialog } from '@ui/dialogs/Dialog';
import { Checkbox } from '@ui/fields/Checkbox';
import { Toggle } from '@ui/fields/Toggle';
import { ErrorIcon, FilterIcon, InfoIcon, WarningIcon } from '@ui/icons/icons';
import { memo, useCallback, useMemo, useRef, useState } from 'react';
import { bottomBarStyle, monospaceFonts, paneStyle } from '../styles';
import type { DebuggerLog, LogsManager } from './LogsManager';

const Scroller = styled('div')({
  flex: 1,
  minHeight: 0,
  overflow: 'hidden auto',
  contain: 'strict',
  '& .row': {
    position: 'absolute',
    inset: '0 0 auto',
    display: 'flex',
    gap: 6,
    minHeight: 25,
    padding: '2px 8px',
    boxSizing: 'border-box',
  },
  '& .icon': { marginTop: 3, fontSize: 16, color: 'var(--theme-link-color)' },
  '& .icon.warning': { color: 'var(--theme-message-warning-color)' },
  '& .icon.error': { color: 'var(--theme-message-error-color)' },
  '& .body': { flex: 1, minWidth: 0 },
  '& .message': {
    padding: '2px 6px',
    border: '1px solid var(--theme-toolbar-separator-color)',
    borderRadius: 3,
    backgroundColor: 'var(--theme-text-field-default-background-color)',
    font: `11px/1.5 ${monospaceFonts}`,
    whiteSpace: 'pre-wrap',
    overflowWrap: 'anywhere',
    userSelect: 'text',
  },
  '& .details': { display: 'flex', gap: 4, marginTop: 2 },
  '& .chip': {
    padding: '1px 8px',
    borderRadius: 9,
    fontSize: 11,
    color: 'var(--theme-text-secondary-color)',
    backgroundColor: 'var(--theme-hover-background-color)',
  },
});

/** Laying out a message of megabytes would freeze the editor. */
const longestShownMessage = 10_000;

const LogContent = memo(function LogContent({
  log,
  showDetails,
}: {
  log: DebuggerLog;
  showDetails: boolean;
}) {
  const { type, message, group, timestamp } = log;
  const Icon = type === 'error' ? ErrorIcon : type === 'warning' ? WarningIcon : InfoIcon;
  return (
    <>
      <Icon className={`icon ${type}`} />
      <div className="body">
        <div className="message">
          {message.length > longestShownMessage ? `${message.slice(0, longestShownMessage)}…` : message}
        </div>
        {showDetails && (
          <div className="details">
            {group && <span className="chip">{t('Group: {0}', { 0: group })}</span>}
            <span className="chip">
              {t('Timestamp: {0}', { 0: `${Math.round(timestamp * 1000) / 1e6}s` })}
            </span>
          </div>
        )}
      </div>
    </>
  );
});

interface GroupsDialogProps {
  logsManager: LogsManager;
  hiddenGroups: readonly string[];
  onChange(hiddenGroups: readonly string[]): void;
  onClose(): void;
}

function GroupsDialog({ logsManager, hiddenGroups, onChange, onClose }: GroupsDialogProps) {
  const groups = useStoreValue(logsManager.store, (state) => state.groups);
  return (
    <Dialog
      open
      maxWidth="sm"
      title={t('Select log groups to display')}
      actions={[<FlatButton key="close" label={t('Close')} onClick={onClose} />]}
      onRequestClose={onClose}
      onApply={onClose}
      flexColumnBody
    >
      {groups.map((group) => (
        <Checkbox
          key={group}
          label={group || t('(no group)')}
          checked={!hiddenGroups.includes(group)}
          onCheck={(_event, isShown) =>
            onChange(isShown ? hiddenGroups.filter((other) => other !== group) : [...hiddenGroups, group])
          }
        />
      ))}
    </Dialog>
  );
}

function LogsList({
  logsManager,
  showDetails,
  showInternal,
  hiddenGroups,
}: {
  logsManager: LogsManager;
  showDetails: boolean;
  showInternal: boolean;
  hiddenGroups: readonly string[];
}) {
  const allLogs = useStoreValue(logsManager.store, (state) => state.logs);
  const logs = useMemo(
    () =>
      showInternal && hiddenGroups.length === 0
        ? allLogs
        : allLogs.filter(
            ({ internal, group }) => (showInternal || !internal) && !hiddenGroups.includes(group),
          ),
    [allLogs, showInternal, hiddenGroups],
  );
  const scroller = useRef<HTMLDivElement>(null);
  const virtualizer = useVirtualizer({
    count: logs.length,
    getScrollElement: () => scroller.current,
    estimateSize: () => (showDetails ? 45 : 25),
    getItemKey: useCallback((index: number) => logs[index]!.number, [logs]),
    overscan: 3,
  });
  return (
    <Scroller ref={scroller} role="log" aria-label={t('Console')} aria-live="off" tabIndex={0}>
      <div style={{ position: 'relative', height: virtualizer.getTotalSize() }}>
        {virtualizer.getVirtualItems().map(({ key, index, start }) => (
          <div
            key={key}
            ref={virtualizer.measureElement}
            data-index={index}
            className="row"
            style={{ transform: `translateY(${start}px)` }}
          >
            <LogContent log={logs[index]!} showDetails={showDetails} />
          </div>
        ))}
      </div>
    </Scroller>
  );
}

export const ConsoleLogs = memo(function ConsoleLogs({ logsManager }: { logsManager: LogsManager }) {
  const [showDetails, setShowDetails] = useState(true);
  const [showInternal, setShowInternal] = useState(true);
  const [hiddenGroups, setHiddenGroups] = useState<readonly string[]>([]);
  const [isChoosingGroups, setChoosingGroups] = useState(false);
  return (
    <div style={paneStyle}>
      {/* The key drops the cached row heights. */}
      <LogsList key={String(showDetails)} {...{ logsManager, showDetails, showInternal, hiddenGroups }} />
      <div style={bottomBarStyle}>
        <Toggle
          labelPosition="right"
          label={showDetails ? t('Hide details') : t('Show details')}
          toggled={showDetails}
          onToggle={(_event, isOn) => setShowDetails(isOn)}
        />
        <Toggle
          labelPosition="right"
          label={t('Show internal')}
          toggled={showInternal}
          onToggle={(_event, isOn) => setShowInternal(isOn)}
        />
        <IconButton
          size="small"
          style={{ marginLeft: 'auto' }}
          tooltip={msg('Filter the logs by group')}
          selected={hiddenGroups.length > 0}
          onClick={() => setChoosingGroups(true)}
        >
          <FilterIcon fontSize="small" />
        </IconButton>
      </div>
      {isChoosingGroups && (
        <GroupsDialog
          logsManager={logsManager}
          hiddenGroups={hiddenGroups}
          onChange={setHiddenGroups}
          onClose={() => setChoosingGroups(false)}
        />
      )}
    </div>
  );
});
