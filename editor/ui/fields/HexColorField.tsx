import { hexStringToRgbColor, type RgbColor, rgbToHexNumber, rgbToHexString } from '@foundation/colors';
import { msg } from '@foundation/i18n';
import { useState } from 'react';
import { ColorPicker } from './ColorPicker';
import { TextField } from './TextField';

const read = (text: string): RgbColor | null =>
  /^#?[\da-f]{6}$/i.test(text) ? hexStringToRgbColor(text) : null;
const write = (color: RgbColor | null): string => (color ? rgbToHexString(color.r, color.g, color.b) : '');
const toNumber = (color: RgbColor | null): number | null =>
  color && rgbToHexNumber(color.r, color.g, color.b);

interface HexColorFieldProps {
  color: RgbColor | null;
  /** Called with null as soon as the text is no colour any more. */
  onChange: (color: RgbColor | null) => void;
  'aria-label'?: string;
}

/** A colour that there may also not be, written "#ff8844". */
export function HexColorField({ color, onChange, 'aria-label': ariaLabel }: HexColorFieldProps) {
  const [text, setText] = useState(write(color));
  // An unfinished text stays for as long as there is no colour.
  if (toNumber(read(text)) !== toNumber(color)) setText(write(color));

  return (
    <div style={{ position: 'relative' }}>
      <TextField
        fullWidth
        margin="none"
        aria-label={ariaLabel}
        translatableHintText={msg('#ff8844')}
        value={text}
        onChange={(_event, typed) => {
          if (read(typed) || read(text)) onChange(read(typed));
          setText(typed);
        }}
      />
      <div
        style={{ position: 'absolute', right: 8, top: 0, bottom: 0, display: 'flex', alignItems: 'center' }}
      >
        <ColorPicker
          disableAlpha
          color={read(text)}
          onChangeComplete={({ rgb }) => {
            setText(write(rgb));
            onChange(rgb);
          }}
        />
      </div>
    </div>
  );
}
