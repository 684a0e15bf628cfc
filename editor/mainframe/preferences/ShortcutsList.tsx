/*
 * Shows the shortcuts of each command area and lets the user change or reset them. The rows arrive
 * already computed, and the component itself only remembers which entry is being edited. Both
 * actions write to the preferences through setShortcutForCommand, so a new shortcut appears once
 * the caller passes areas rebuilt from them. A single dialog serves all the rows and is mounted
 * while an entry is being edited.
 */
import type { CommandArea } from '@editor/commands/Command';
import { msg, t } from '@foundation/i18n';
import { setShortcutForCommand } from '@foundation/preferences/shortcuts';
import { usePreferences } from '@foundation/preferences/usePreference';
import Tooltip from '@mui/material/Tooltip';
import { IconButton } from '@ui/buttons/IconButton';
import { Chip } from '@ui/chips/Chip';
import { ResetIcon, WarningIcon } from '@ui/icons/icons';
import { useState } from 'react';
import { DetectShortcutDialog } from './DetectShortcutDialog';
import { SettingsBlock, SettingsRow } from './SettingsRow';
import type { ShortcutsListArea, ShortcutsListEntry } from './shortcutsListAreas';

interface ShortcutsListProps {
  areas: ShortcutsListArea[];
  /**
   * Gives the element id of an area's block, for callers that look the block up in the DOM.
   * Without it the blocks have no id.
   */
  getSectionElementId?(areaName: CommandArea): string;
}

export function ShortcutsList({ areas, getSectionElementId }: ShortcutsListProps) {
  const preferences = usePreferences();
  // This is the entry as it was on the click. The dialog only takes its command and display text,
  // which a new shortcut doesn't change. Setting a shortcut doesn't clear it here: only onClose
  // does.
  const [edited, setEdited] = useState<ShortcutsListEntry | null>(null);
  return (
    <>
      {areas.map(({ areaName, title, rows }) => (
        <SettingsBlock key={areaName} id={getSectionElementId?.(areaName)} title={title}>
          {rows.map((row) => (
            <ShortcutsListRow
              key={row.command.name}
              row={row}
              onEditShortcut={() => setEdited(row)}
              onResetShortcut={() =>
                setShortcutForCommand(preferences, row.command, row.command.shortcut ?? '')
              }
            />
          ))}
        </SettingsBlock>
      ))}
      {edited && (
        <DetectShortcutDialog
          commandText={edited.commandDisplayText}
          onSet={(shortcut) => setShortcutForCommand(preferences, edited.command, shortcut)}
          onClose={() => setEdited(null)}
        />
      )}
    </>
  );
}

interface ShortcutsListRowProps {
  row: ShortcutsListEntry;
  onEditShortcut(): void;
  onResetShortcut(): void;
}

/**
 * The reset button is hidden with visibility and not removed, so it keeps its space and the chips
 * stay aligned between default and customized rows.
 */
function ShortcutsListRow({ row, onEditShortcut, onResetShortcut }: ShortcutsListRowProps) {
  // No clashes give an empty string, which is falsy and leaves out the warning. The clashes "Save"
  // and "Copy" give "Save, Copy" in the tooltip.
  const clashingCommandsDisplayText = row.clashingCommands.join(', ');
  return (
    <SettingsRow id={`preferences-shortcut-${row.command.name}`} label={row.commandDisplayText}>
      {clashingCommandsDisplayText && (
        <Tooltip
          title={t('This shortcut is also used by: {clashingCommandsDisplayText}', {
            clashingCommandsDisplayText,
          })}
        >
          <span role="img" style={{ display: 'flex' }}>
            <WarningIcon color="warning" fontSize="small" />
          </span>
        </Tooltip>
      )}
      <Chip
        size="small"
        label={row.shortcutDisplayName || t('No shortcut')}
        color={row.shortcutDisplayName ? 'secondary' : 'default'}
        onClick={onEditShortcut}
      />
      <IconButton
        size="small"
        tooltip={msg('Reset to default')}
        style={{ visibility: row.isDefault ? 'hidden' : 'visible' }}
        onClick={onResetShortcut}
      >
        <ResetIcon fontSize="small" />
      </IconButton>
    </SettingsRow>
  );
}
