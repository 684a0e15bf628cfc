/*
 * Draws a labeled Material UI switch with the thumb and track colors of the current theme. It
 * keeps no state: the caller passes toggled and has to update it from onToggle, or the switch
 * stays where it was.
 */
import FormControlLabel from '@mui/material/FormControlLabel';
import Switch from '@mui/material/Switch';
import { type ChangeEvent, type CSSProperties, type ReactNode, useContext } from 'react';
import { UiThemeContext } from '../themes/UiThemeContext';

interface ToggleProps {
  toggled: boolean;
  onToggle: (event: ChangeEvent<HTMLInputElement>, toggled: boolean) => void;
  label: ReactNode;
  /** At the left unless it says otherwise. */
  labelPosition?: 'left' | 'right';
  disabled?: boolean;
  style?: CSSProperties;
}

export function Toggle({ toggled, onToggle, label, labelPosition, disabled, style }: ToggleProps) {
  const { thumbColor, trackColor } = useContext(UiThemeContext).switch;
  // Disabled comes before toggled, so a disabled switch that is on has the disabled colors and
  // shows that it is on only by the place of its thumb.
  const state = disabled ? 'disabled' : toggled ? 'toggled' : 'default';
  // An undefined position counts as left. The margins that depend on it come before the caller's
  // style, which can therefore replace them.
  const isLabelFirst = labelPosition !== 'right';
  return (
    <FormControlLabel
      label={label}
      labelPlacement={isLabelFirst ? 'start' : 'end'}
      disabled={disabled}
      control={
        <Switch
          checked={toggled}
          onChange={onToggle}
          style={{ flexShrink: 0 }}
          slotProps={{
            thumb: { style: { backgroundColor: thumbColor[state], boxShadow: '0 0 2px rgb(0 0 0 / 60%)' } },
            track: { style: { backgroundColor: trackColor[state], opacity: 1 } },
          }}
        />
      }
      // The switch has a margin of its own, without which its thumb ends where the label's line does.
      style={{ cursor: 'default', ...(isLabelFirst && { marginLeft: 0, marginRight: -8 }), ...style }}
      sx={{ '& .MuiFormControlLabel-label': { flex: 1 } }}
    />
  );
}
