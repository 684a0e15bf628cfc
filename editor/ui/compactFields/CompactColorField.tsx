/*
 * Pairs a text input with a colour picker, both editing one colour string and its alpha. Typing
 * changes local state only; leaving the input parses the text and either reports a new colour or
 * puts back the one from props. The picker reports through the same commit step, which updates the
 * local state before it calls onChange. Changed props are copied into the local state during
 * render, so they win over typed text.
 */
import { readTypedColor, rgbColorToRgbString, rgbStringToRgbColor } from '@foundation/colors';
import { styled } from '@mui/material/styles';
import { useState } from 'react';
import { ColorPicker } from '../fields/ColorPicker';
import { readAlpha } from '../fields/readAlpha';
import { compactBox, compactInput, compactStates, joinClasses } from './internal/styles';
import { useGeneratedId } from './internal/useGeneratedId';

interface CompactColorFieldProps {
  /** Written "R;G;B". */
  color: string;
  /** From 0 to 1. */
  alpha?: number;
  /**
   * Not called for each key: it waits for the blur of the input or for a finished change in the
   * picker.
   */
  onChange: (color: string, alpha: number) => void;
  disableAlpha?: boolean;
  placeholder?: string;
  id?: string;
  disabled?: boolean;
  errored?: boolean;
}

const Container = styled('div')({
  display: 'flex',
  flex: 1,
  minWidth: 0,
  ...compactStates,
  '& > .compactColorField': { ...compactBox, paddingRight: 3 },
  '& input': compactInput,
});

/** What is typed and is no colour gives way to the old one. */
export function CompactColorField(props: CompactColorFieldProps) {
  const { disabled, errored, disableAlpha, onChange } = props;
  const id = useGeneratedId(props.id);
  const givenAlpha = disableAlpha ? undefined : props.alpha;
  // The props as last seen, kept to notice when the parent passes something else. What is shown
  // comes from the two states below.
  const [given, setGiven] = useState({ color: props.color, alpha: givenAlpha });
  const [color, setColor] = useState(props.color);
  const [alpha, setAlpha] = useState(givenAlpha ?? 1);
  // A new value from props replaces what was typed.
  if (given.color !== props.color || given.alpha !== givenAlpha) {
    // Setting state while rendering makes React render again at once. Storing the new props makes
    // the condition false in that second pass, which ends the repetition.
    setGiven({ color: props.color, alpha: givenAlpha });
    // Each part is replaced only if it changed itself, so a new alpha doesn't wipe out a
    // half-typed colour.
    if (given.color !== props.color) setColor(props.color);
    // An alpha that is no longer given leaves the last local one in place.
    if (givenAlpha !== undefined && given.alpha !== givenAlpha) setAlpha(givenAlpha);
  }

  const commit = (newColor: string, newAlpha: number) => {
    setColor(newColor);
    setAlpha(newAlpha);
    onChange(newColor, newAlpha);
  };
  return (
    <Container className={joinClasses('container', disabled && 'disabled', errored && 'errored')}>
      <div className="compactColorField">
        <input
          id={id}
          type="text"
          spellCheck={false}
          disabled={disabled}
          placeholder={props.placeholder}
          value={color}
          onChange={(event) => setColor(event.target.value)}
          onBlur={() => {
            // Text equal to the prop isn't parsed, and text that readTypedColor finds no colour in
            // falls back to the prop. Neither case calls onChange.
            const typedColor = color === props.color ? color : (readTypedColor(color) ?? props.color);
            // The reset matters although nothing is reported, since the input may still show
            // rejected text or another spelling of the same colour.
            if (typedColor === props.color) setColor(typedColor);
            else commit(typedColor, readAlpha(alpha, 1));
          }}
        />
        <ColorPicker
          size="compact"
          color={rgbStringToRgbColor(color, alpha)}
          disableAlpha={disableAlpha}
          disabled={disabled}
          onChangeComplete={({ rgb }) =>
            commit(rgbColorToRgbString(rgb), disableAlpha ? 1 : (rgb.a ?? alpha))
          }
        />
      </div>
    </Container>
  );
}
