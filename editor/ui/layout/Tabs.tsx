/*
 * A controlled tab bar on top of Material UI's Tabs. The selection isn't kept here: a click only
 * calls onChange, and the bar changes once the caller passes the new value back. The window size
 * and the number of options decide whether the bar scrolls, and the theme gives the colours of the
 * indicator and the separators.
 */
import Tab from '@mui/material/Tab';
import MuiTabs, { type TabsProps as MuiTabsProps } from '@mui/material/Tabs';
import { type ReactNode, useContext } from 'react';
import { textEllipsisStyle } from '../text/textEllipsisStyle';
import { UiThemeContext } from '../themes/UiThemeContext';
import { useWindowSize, type WindowSize } from '../window/useWindowSize';

export interface TabOption<Value> {
  /**
   * Has to be unique among the options, since it is also the React key of the tab.
   */
  value: Value;
  label: ReactNode;
  id?: string;
  disabled?: boolean;
}

interface TabsProps<Value> {
  value: Value;
  onChange: (value: Value) => void;
  options: TabOption<Value>[];
  variant?: MuiTabsProps['variant'];
}

/** With so many options, the bar scrolls instead of squeezing them. */
const optionsThatScroll: Record<WindowSize, number> = { small: 2, medium: 4, large: 7, xlarge: 8 };

export function Tabs<Value extends string | number>({ value, onChange, options, variant }: TabsProps<Value>) {
  const { windowSize } = useWindowSize();
  const { tabs } = useContext(UiThemeContext);
  // Separators are left out on both sides of the selected tab: with tab 1 of 0 to 3 selected, only
  // tab 3 draws a left border. Without a match this is -1, and each tab after the first draws one.
  const selectedIndex = options.findIndex((option) => option.value === value);
  // The limit itself already scrolls: on a medium window, 4 options scroll and 3 fill the width.
  const usualVariant = options.length >= optionsThatScroll[windowSize] ? 'scrollable' : 'fullWidth';
  const roundedTop = { borderTopLeftRadius: 5, borderTopRightRadius: 5 };
  return (
    <MuiTabs
      value={value}
      onChange={(_event, newValue: Value) => onChange(newValue)}
      textColor="primary"
      variant={variant ?? usualVariant}
      scrollButtons={false}
      slotProps={{ indicator: { style: { height: 3, backgroundColor: tabs.indicator.backgroundColor } } }}
      // The line shows where the bar ends when its tabs don't fill it.
      style={{ ...roundedTop, boxShadow: `0 1px ${tabs.separator.color}` }}
    >
      {options.map((option, index) => (
        <Tab
          key={option.value}
          value={option.value}
          id={option.id}
          disabled={option.disabled}
          label={<span style={{ ...textEllipsisStyle, maxWidth: '100%' }}>{option.label}</span>}
          style={{
            flexGrow: 1,
            ...(index === selectedIndex && roundedTop),
            ...(index > 0 &&
              index !== selectedIndex &&
              index !== selectedIndex + 1 && { borderLeft: `1px solid ${tabs.separator.color}` }),
          }}
        />
      ))}
    </MuiTabs>
  );
}
