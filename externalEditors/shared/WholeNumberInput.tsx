import { readPlainNumber } from '@foundation/typedNumbers';
import { numberInputProps, useNumberInput } from '@ui/fields/useNumberInput';
import { useEffect, useRef, useState } from 'react';

/** Takes decimal commas and sums like the program's own fields, and rounds what is typed. */
export function WholeNumberInput({
  value,
  min,
  max,
  onChange,
  'aria-label': ariaLabel,
}: {
  value: number;
  min: number;
  max: number;
  /** The number can be out of range. */
  onChange: (value: number) => void;
  'aria-label'?: string;
}) {
  const input = useRef<HTMLInputElement>(null);
  useNumberInput(input, true);
  const [text, setText] = useState<string | null>(null);
  useEffect(() => {
    const isInRange = value >= min && value <= max;
    input.current!.setCustomValidity(isInRange ? '' : `Type a number from ${min} to ${max}.`);
  }, [value, min, max]);

  return (
    <input
      {...numberInputProps}
      ref={input}
      required
      aria-label={ariaLabel}
      min={min}
      max={max}
      value={text ?? value}
      onFocus={({ target }) => target.select()}
      onChange={({ target }) => {
        setText(target.value);
        const number = readPlainNumber(target.value);
        if (number !== null) onChange(Math.round(number));
      }}
      onBlur={() => setText(null)}
    />
  );
}
