/*
 * Draws a switch on top of a native checkbox, with an optional label beside it. The checkbox is
 * transparent but fills the switch and takes the clicks, keys and focus, while the spans after it
 * only picture the state. Nothing is stored: onCheck gets the opposite of checked, and the handle
 * moves once the parent passes that back.
 */
import { styled } from '@mui/material/styles';
import { CompactLabel, type CompactLabelProps } from './internal/CompactLabel';
import { joinClasses } from './internal/styles';

interface CompactToggleFieldProps extends Partial<CompactLabelProps> {
  checked: boolean;
  onCheck: (checked: boolean) => void;
  /** The id of the whole element. */
  id?: string;
  /**
   * The id of the checkbox itself, for an element elsewhere that has to refer to it.
   */
  inputId?: string;
  disabled?: boolean;
  /**
   * Has an effect only together with a label, whose tooltip it removes.
   */
  hideTooltip?: boolean;
  fullWidth?: boolean;
  /**
   * Takes precedence over the text of the surrounding label as the name of the checkbox.
   */
  ariaLabelledBy?: string;
}

/**
 * Opacity 0 keeps the checkbox focusable, which display: none would not. The focus outline uses
 * the + selector, so the slider must directly follow the checkbox. The handle travels 12px: the
 * width of 28 less 2px of padding on both sides leaves 24, and the handle takes 12 of these. The
 * disabled rules come after the checked ones and so win when both classes are set.
 */
const Container = styled('label')({
  display: 'inline-flex',
  alignItems: 'center',
  gap: 8,
  minWidth: 0,
  '&.fullWidth': { display: 'flex', flex: 1 },
  '& > .toggleSwitch': { position: 'relative', flexShrink: 0, width: 28, height: 16 },
  '& .checkbox': { position: 'absolute', inset: 0, width: '100%', height: '100%', margin: 0, opacity: 0 },
  '& .slider': {
    display: 'block',
    boxSizing: 'border-box',
    width: '100%',
    height: '100%',
    padding: 2,
    borderRadius: 8,
    pointerEvents: 'none',
    backgroundColor: 'var(--theme-toggle-field-default-background-color)',
    '&.checked': { backgroundColor: 'var(--theme-toggle-field-active-background-color)' },
    '&.disabled': { backgroundColor: 'var(--theme-toggle-field-disabled-background-color)' },
  },
  '& .checkbox:focus-visible + .slider': {
    outline: '2px solid var(--theme-secondary-color)',
    outlineOffset: 2,
  },
  '& .handleContainer': {
    display: 'block',
    width: 12,
    transition: 'transform 0.1s',
    '&.checked': { transform: 'translateX(12px)' },
  },
  '& .handle': {
    display: 'block',
    width: 12,
    height: 12,
    borderRadius: 6,
    backgroundColor: 'var(--theme-toggle-field-default-slider-color)',
    '&.checked': { backgroundColor: 'var(--theme-toggle-field-active-slider-color)' },
    '&.disabled': { backgroundColor: 'var(--theme-toggle-field-disabled-slider-color)' },
  },
  '&:hover .handle:not(.disabled)': {
    boxShadow: '0 0 0 3px var(--theme-toggle-field-hover-slider-aura-color)',
  },
});

export function CompactToggleField(props: CompactToggleFieldProps) {
  const { checked, onCheck, disabled, label } = props;
  // The styles select on each span's own classes and not on those of a parent, so all three spans
  // need the state classes.
  const withState = (name: string) => joinClasses(name, checked && 'checked', disabled && 'disabled');
  return (
    <Container id={props.id} className={joinClasses('container', props.fullWidth && 'fullWidth')}>
      <span className="toggleSwitch">
        <input
          type="checkbox"
          className="checkbox"
          id={props.inputId}
          aria-labelledby={props.ariaLabelledBy}
          checked={checked}
          disabled={disabled}
          onChange={() => onCheck(!checked)}
        />
        <span className={withState('slider')}>
          <span className={withState('handleContainer')}>
            <span className={withState('handle')} />
          </span>
        </span>
      </span>
      {label && (
        <CompactLabel
          label={label}
          markdownDescription={props.markdownDescription}
          labelColor={props.labelColor}
          hideTooltip={props.hideTooltip}
        />
      )}
    </Container>
  );
}
