import { type CommandOption, commandAreas, getShortcut } from '@editor/commands/Command';
import type { NamedCommand } from '@editor/commands/CommandManager';
import { i18n, type MessageDescriptor } from '@foundation/i18n';
import { getShortcutDisplayName, shortcutPreferences } from '@foundation/preferences/shortcuts';
import { usePreference } from '@foundation/preferences/usePreference';
import Autocomplete from '@mui/material/Autocomplete';
import MuiTextField from '@mui/material/TextField';
import { Chip } from '@ui/chips/Chip';
import { AutocompletePaper } from '@ui/fields/AutocompleteField';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { useAutofocusAllowed } from '@ui/window/useScreenType';
import { useWindowSize } from '@ui/window/useWindowSize';
import { SquareChevronRight } from 'lucide-react';
import { useMemo } from 'react';
import { filterCommandPaletteOptions } from './filterCommandPaletteOptions';

type PaletteItem = NamedCommand | CommandOption;

const CommandIcon = outlineIcon(SquareChevronRight);

/** Nobody reads further, and rendering ten thousand would take seconds. */
const maxShownItems = 500;

function getLabel(item: PaletteItem): string {
  if ('text' in item) return item.text;
  return `${i18n._(commandAreas[item.area])} 〉${i18n._(item.displayText)}`;
}

interface CommandPalettePickerProps<Item extends PaletteItem> {
  items: Item[];
  placeholder: MessageDescriptor;
  onSelect: (item: Item) => void;
  onClose: () => void;
}

/** A search field with the matching options below. */
export function CommandPalettePicker<Item extends PaletteItem>(props: CommandPalettePickerProps<Item>) {
  const { items, placeholder, onSelect, onClose } = props;
  const isAutofocusAllowed = useAutofocusAllowed();
  const userShortcutMap = usePreference(shortcutPreferences.userShortcutMap);
  const { isMobile, isMediumScreen } = useWindowSize();
  // Several options can have the same text.
  const keys = useMemo(() => new Map(items.map((item, index) => [item, index])), [items]);
  const getShownShortcut = (item: PaletteItem) =>
    'name' in item &&
    !isMobile &&
    !isMediumScreen &&
    getShortcutDisplayName(getShortcut(item, userShortcutMap));

  return (
    <Autocomplete<Item>
      open
      openOnFocus
      autoHighlight
      options={items}
      getOptionLabel={getLabel}
      getOptionKey={(item) => keys.get(item)!}
      filterOptions={(options, state) => filterCommandPaletteOptions(options, state).slice(0, maxShownItems)}
      forcePopupIcon={false}
      onChange={(_event, item) => {
        if (item) onSelect(item);
      }}
      // Its dialog is modal: only the program moves the focus away, for a loader that appears, and returns it.
      clearOnBlur={false}
      // Outside of the dialog, its list would stay hidden from screen readers after that.
      disablePortal
      onClose={(_event, reason) => {
        if (reason === 'escape') onClose();
      }}
      slots={{ paper: AutocompletePaper }}
      renderOption={({ key, ...itemProps }, item) => {
        const shortcut = getShownShortcut(item);
        return (
          <li key={key} {...itemProps} style={{ gap: 10 }}>
            {'text' in item && item.iconSrc ? (
              <UsageTaggedImage src={item.iconSrc} alt="" width={20} height={20} />
            ) : (
              <CommandIcon fontSize="small" />
            )}
            <span style={{ ...textEllipsisStyle, flex: 1 }}>{getLabel(item)}</span>
            {shortcut && <Chip size="small" label={shortcut} />}
          </li>
        );
      }}
      renderInput={(params) => (
        <MuiTextField
          {...params}
          variant="outlined"
          color="secondary"
          autoFocus={isAutofocusAllowed}
          placeholder={i18n._(placeholder)}
        />
      )}
    />
  );
}
