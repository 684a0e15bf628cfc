import type { RgbColor } from '@foundation/colors';
import { t } from '@foundation/i18n';
import Paper from '@mui/material/Paper';
import { type CSSProperties, useId, useState } from 'react';
import { RgbaColorPicker, RgbColorPicker } from 'react-colorful';
import { floatingShadow } from '../constants';
import { isCancelKey } from '../keyboard/keys';

/** What the colour chooser reports. */
export interface ChosenColor {
  rgb: RgbColor;
}

interface ColorPickerProps {
  color?: RgbColor | null;
  onChange?: (color: ChosenColor) => void;
  /** Called when the pointer or the key is released. */
  onChangeComplete?: (color: ChosenColor) => void;
  disableAlpha?: boolean;
  disabled?: boolean;
  size?: 'compact';
  style?: CSSProperties;
}

const unknownColor: RgbColor = { r: 200, g: 200, b: 200 };

/** A swatch that opens a colour chooser. A press elsewhere closes that, and does what it does there, too. */
export function ColorPicker(props: ColorPickerProps) {
  const { color, disabled, disableAlpha } = props;
  const [isOpen, setIsOpen] = useState(false);
  const chooserId = useId();
  const { r, g, b, a } = color ?? unknownColor;
  const size = props.size === 'compact' ? { width: 16, height: 16 } : { width: 38, height: 18 };
  const chooserProps = {
    onChange: (rgb: RgbColor) => props.onChange?.({ rgb }),
    onChangeEnd: (rgb: RgbColor) => props.onChangeComplete?.({ rgb }),
  };

  return (
    <>
      <button
        type="button"
        aria-label={t('Choose a color')}
        aria-haspopup="dialog"
        popoverTarget={chooserId}
        disabled={disabled}
        style={{
          ...size,
          boxSizing: 'content-box',
          flexShrink: 0,
          padding: 2,
          border: 'none',
          borderRadius: 4,
          backgroundColor: 'white',
          boxShadow: '0 0 0 1px rgba(0, 0, 0, 0.1)',
          cursor: disabled ? 'default' : 'pointer',
          opacity: disabled ? 0.2 : undefined,
          ...props.style,
        }}
      >
        <span
          style={{
            display: 'flex',
            alignItems: 'center',
            justifyContent: 'center',
            width: '100%',
            height: '100%',
            borderRadius: 2,
            fontSize: 10,
            color: 'black',
            // An invisible colour couldn't be told from white.
            backgroundColor: `rgba(${r}, ${g}, ${b}, ${a || 1})`,
          }}
        >
          {!color && '?'}
        </span>
      </button>
      <Paper
        id={chooserId}
        popover="auto"
        role="dialog"
        aria-label={t('Choose a color')}
        tabIndex={-1}
        onToggle={({ newState, currentTarget }) => {
          setIsOpen(newState === 'open');
          if (newState === 'open') currentTarget.focus();
        }}
        onKeyDown={(press) => {
          // Escape closes the chooser, not the dialog around it. Arrow keys move a slider, not the selection of a list.
          if (isCancelKey(press) || press.defaultPrevented) press.stopPropagation();
        }}
        onBlur={({ relatedTarget, currentTarget }) => {
          // The page isn't told of presses in a frame, such as that of the 3D editor.
          if (!relatedTarget && currentTarget.ownerDocument.hasFocus()) currentTarget.hidePopover();
        }}
        // A label around the field would give the focus to its text.
        onClick={(press) => press.preventDefault()}
        style={{
          positionArea: 'bottom span-right',
          positionTryFallbacks: 'flip-block, flip-inline, flip-block flip-inline',
          margin: 0,
          padding: 12,
          // The handles reach over the edges: browsers let popovers scroll then.
          overflow: 'visible',
          border: 'none',
          outline: 'none',
          boxShadow: floatingShadow,
        }}
      >
        {isOpen &&
          (disableAlpha ? (
            <RgbColorPicker color={{ r, g, b }} {...chooserProps} />
          ) : (
            <RgbaColorPicker color={{ r, g, b, a: a ?? 1 }} {...chooserProps} />
          ))}
      </Paper>
    </>
  );
}
