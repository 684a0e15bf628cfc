/*
 * Shows a number as a grid of toggle buttons, one for each bit in a range, and reports the number
 * with one bit flipped on each click. It holds no state: the new number goes to onChange, and the
 * buttons change once the parent passes it back as value. The grid has up to eight columns, and
 * further bits wrap onto new rows.
 */
import { styled } from '@mui/material/styles';
import { CompactLabel, type CompactLabelProps } from './internal/CompactLabel';
import { joinClasses } from './internal/styles';

interface CompactBitmaskFieldProps extends CompactLabelProps {
  /** A 32-bit integer. */
  value: number;
  /**
   * Gets the whole number, not just the bit. The result of ^ is a signed 32-bit integer, so
   * flipping bit 31 of 0 reports -2147483648.
   */
  onChange: (value: number) => void;
  /**
   * Zero-based. The buttons are labelled from one, so bit 0 reads 1.
   */
  firstBit?: number;
  /**
   * Together with firstBit it must not exceed 32: shift counts are taken modulo 32, so a bit 32
   * would act on bit 0 again.
   */
  bitCount: number;
  /** The id of the grid of bits. */
  id?: string;
  disabled?: boolean;
}

const Container = styled('div')({
  display: 'flex',
  flexDirection: 'column',
  gap: 4,
  '& > .bits': { display: 'grid', gap: 2 },
  '& .bit': {
    height: 22,
    maxWidth: 24,
    padding: 0,
    border: 'none',
    borderRadius: 4,
    font: 'inherit',
    fontSize: 11,
    color: 'var(--theme-text-secondary-color)',
    backgroundColor: 'var(--theme-text-field-default-background-color)',
    boxShadow: 'inset 0 0 0 1px var(--theme-toolbar-separator-color)',
    cursor: 'default',
    '&:hover': { boxShadow: 'inset 0 0 0 1px var(--theme-text-field-hover-border-color)' },
    '&.enabled': {
      color: 'var(--theme-icon-button-selected-color)',
      backgroundColor: 'var(--theme-icon-button-selected-background-color)',
    },
    '&.disabled': { opacity: 0.5 },
    '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: 1 },
  },
});

/** One button for each bit of a number. */
export function CompactBitmaskField(props: CompactBitmaskFieldProps) {
  const { value, onChange, firstBit = 0, bitCount, disabled } = props;
  return (
    <Container className="container">
      <CompactLabel {...props} />
      <div
        id={props.id}
        className="bits"
        style={{ gridTemplateColumns: `repeat(${Math.min(bitCount, 8)}, minmax(0, 24px))` }}
      >
        {Array.from({ length: bitCount }, (_, index) => {
          const bit = firstBit + index;
          // Masking after the shift gives 0 or 1 even for bit 31, where a negative value shifts to
          // -1. For value 5 and bit 2, 5 >> 2 is 1, so the button is pressed, and a click reports
          // 5 ^ 4, which is 1.
          const isSet = ((value >> bit) & 1) === 1;
          return (
            <button
              key={bit}
              type="button"
              className={joinClasses('bit', isSet && 'enabled', disabled && 'disabled')}
              aria-pressed={isSet}
              disabled={disabled}
              onClick={() => onChange(value ^ (1 << bit))}
            >
              {bit + 1}
            </button>
          );
        })}
      </div>
    </Container>
  );
}
