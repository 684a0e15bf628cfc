/*
 * Turns the status of a test's run into a chip: a table gives the tone, label and icon, and
 * `isGameplayTestRunStatusInProgress` decides whether the chip shows as loading. The labels stay
 * message descriptors until a chip renders, so they are translated then and not when the module
 * loads.
 */
import { i18n, type MessageDescriptor, msg } from '@foundation/i18n';
import { StatusChip, StatusChipDot, type StatusTone } from '@ui/chips/StatusChip';
import { CheckIcon, CloseIcon, PauseIcon, StopIcon, WarningIcon } from '@ui/icons/icons';
import { type IconProps, outlineIcon } from '@ui/icons/outlineIcon';
import { Timer } from 'lucide-react';
import type { ComponentType, ReactNode } from 'react';
import { type GameplayTestRunStatus, isGameplayTestRunStatusInProgress } from './statuses';

/**
 * `Record` makes a status without a look a type error. A look without an `Icon` gets the dot.
 */
const looks: Record<
  GameplayTestRunStatus,
  { tone: StatusTone; label: MessageDescriptor; Icon?: ComponentType<IconProps> }
> = {
  'never-run': { tone: 'neutral', label: msg('Never run') },
  launching: { tone: 'progress', label: msg('Starting the game...') },
  running: { tone: 'progress', label: msg('Running...') },
  passed: { tone: 'success', label: msg('Passed'), Icon: CheckIcon },
  failed: { tone: 'error', label: msg('Failed'), Icon: CloseIcon },
  error: { tone: 'warning', label: msg('Error'), Icon: WarningIcon },
  stopped: { tone: 'neutral', label: msg('Stopped'), Icon: StopIcon },
  timeout: { tone: 'warning', label: msg('Timed out'), Icon: outlineIcon(Timer) },
  paused: { tone: 'info', label: msg('Paused'), Icon: PauseIcon },
  unavailable: { tone: 'warning', label: msg('Could not start'), Icon: WarningIcon },
};

interface GameplayTestStatusChipProps {
  status: GameplayTestRunStatus;
  details?: ReactNode;
  size?: 'small';
}

export function GameplayTestStatusChip({ status, ...chipProps }: GameplayTestStatusChipProps) {
  // A status outside of the type would find no look at run time, and destructuring undefined
  // throws: it shows as "Never run" instead.
  const { tone, label, Icon } = looks[status] ?? looks['never-run'];
  return (
    <StatusChip
      {...chipProps}
      tone={tone}
      label={i18n._(label)}
      loading={isGameplayTestRunStatusInProgress(status)}
      icon={Icon ? <Icon style={{ fontSize: 14 }} /> : <StatusChipDot />}
    />
  );
}
