import { readTypedColor, rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { msg, t } from '@foundation/i18n';
import { type ReactNode, useRef, useState } from 'react';
import { type ChosenColor, ColorPicker } from './ColorPicker';
import { readAlpha } from './readAlpha';
import { TextField } from './TextField';

interface ColorFieldProps {
  /** Written "R;G;B". */
  color: string;
  /** From 0 to 1. */
  alpha?: number;
  onChange: (color: string, alpha: number) => void;
  disableAlpha?: boolean;
  disabled?: boolean;
  floatingLabelText?: ReactNode;
  helperMarkdownText?: string | null;
  fullWidth?: boolean;
  id?: string;
}

/** What is typed and is no colour gives way to the old one. */
export function ColorField(props: ColorFieldProps) {
  const { disableAlpha, disabled, onChange } = props;
  const [color, setColor] = useState(props.color);
  // The owner may store another form of what was typed.
  const [storedColor, setStoredColor] = useState(props.color);
  if (storedColor !== props.color) {
    setStoredColor(props.color);
    setColor(props.color);
  }
  const initialAlpha = disableAlpha ? 1 : (props.alpha ?? 1);
  const lastValidAlpha = useRef(initialAlpha);
  const [alphaText, setAlphaText] = useState(String(initialAlpha));
  const alpha = readAlpha(alphaText, lastValidAlpha.current);

  const commit = (newColor: string, newAlpha: number) => {
    lastValidAlpha.current = newAlpha;
    setColor(newColor);
    setAlphaText(String(newAlpha));
    onChange(newColor, newAlpha);
  };
  const commitTyped = () => {
    const typedColor = color === props.color ? color : (readTypedColor(color) ?? props.color);
    if (typedColor === props.color && alphaText === String(lastValidAlpha.current)) setColor(typedColor);
    else commit(typedColor, alpha);
  };
  const commitChosen = ({ rgb }: ChosenColor) =>
    commit(rgbColorToRgbString(rgb), disableAlpha ? 1 : (rgb.a ?? alpha));

  return (
    <div
      style={{
        display: props.fullWidth ? 'block' : 'inline-block',
        width: props.fullWidth ? '100%' : undefined,
      }}
    >
      <div style={{ display: 'flex', gap: 8 }}>
        <div style={{ position: 'relative', width: disableAlpha ? '100%' : '70%' }}>
          <TextField
            type="text"
            fullWidth
            id={props.id}
            floatingLabelText={props.floatingLabelText}
            floatingLabelFixed={!disabled}
            helperMarkdownText={props.helperMarkdownText}
            translatableHintText={disabled ? undefined : msg('R;G;B, like 100;200;180')}
            disabled={disabled}
            value={color}
            onChange={(_event, text) => setColor(text)}
            onBlur={commitTyped}
          />
          <div style={{ position: 'absolute', right: 8, top: 19 }}>
            <ColorPicker
              color={rgbStringToRgbColor(color, alpha)}
              onChangeComplete={commitChosen}
              disableAlpha={disableAlpha}
              disabled={disabled}
            />
          </div>
        </div>
        {!disableAlpha && (
          <div style={{ width: '30%' }}>
            <TextField
              type="number"
              fullWidth
              id={props.id && `${props.id}-alpha`}
              floatingLabelText={t('Alpha')}
              floatingLabelFixed
              translatableHintText={msg('Number between 0 and 1')}
              disabled={disabled}
              min={0}
              max={1}
              step={0.1}
              value={alphaText}
              onChange={(_event, text) => setAlphaText(text)}
              onBlur={commitTyped}
            />
          </div>
        )}
      </div>
    </div>
  );
}
