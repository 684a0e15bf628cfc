import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { IconButton } from '@ui/buttons/IconButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { PauseIcon, PlayIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ToolbarGroup, ToolbarSeparator } from '@ui/layout/Toolbar';
import { Gauge, SquareTerminal } from 'lucide-react';

const panes = [
  { name: 'profiler', Icon: outlineIcon(Gauge), tooltip: msg('Open the performance profiler') },
  { name: 'console', Icon: outlineIcon(SquareTerminal), tooltip: msg('Open the console') },
];

interface DebuggerToolbarProps {
  hasGame: boolean;
  isPaused: boolean;
  onPlay(): void;
  onPause(): void;
  shownPanes: string[];
  onTogglePane(name: string): void;
}

export const DebuggerToolbar = ({ hasGame, isPaused, shownPanes, ...props }: DebuggerToolbarProps) => (
  <ToolbarGroup lastChild>
    {panes.map(({ name, Icon, tooltip }) => (
      <IconButton
        key={name}
        size="small"
        tooltip={tooltip}
        disabled={!hasGame}
        selected={shownPanes.includes(name)}
        onClick={() => props.onTogglePane(name)}
      >
        <Icon fontSize="small" />
      </IconButton>
    ))}
    <ToolbarSeparator />
    {hasGame && !isPaused ? (
      <FlatButton
        primary
        leftIcon={<PauseIcon fontSize="small" />}
        label={t('Pause')}
        onClick={props.onPause}
      />
    ) : (
      <RaisedButton
        primary
        icon={<PlayIcon fontSize="small" />}
        label={t('Play')}
        disabled={!hasGame}
        onClick={props.onPlay}
      />
    )}
  </ToolbarGroup>
);
