import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { t } from '@foundation/i18n';
import { removeDigitGroups, toFixedWithoutTrailingZeros } from '@foundation/numbers';
import { styled } from '@mui/material/styles';
import {
  type FocusEvent,
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
} from 'react';
import { useInsertedText } from '../fields/useInsertedText';
import { LeftIconTooltip } from './internal/CompactLabel';
import { compactBox, compactIcon, compactInput, compactStates, joinClasses } from './internal/styles';
import { useGeneratedId } from './internal/useGeneratedId';
import { useNumberControl } from './internal/useNumberControl';

/** How a change came about: typed, or without the focus, as by dragging the icon. */
export type CompactChangeReason = 'keyInput' | 'iconControl';

export interface CompactTextFieldHandle {
  blur: () => void;
  focus: () => void;
  select: () => void;
}

export interface CompactTextFieldProps {
  value: string | number | null;
  onChange: (text: string, reason: CompactChangeReason) => void;
  id?: string;
  /** Always a text input, since its value may become an expression. */
  type?: 'text' | 'number';
  multiline?: boolean;
  disabled?: boolean;
  errored?: boolean;
  placeholder?: string;
  'aria-label'?: string;
  renderLeftIcon?: (className: string) => ReactNode;
  /** Without it, there is no left icon. */
  leftIconTooltip?: ReactNode;
  /** Dragging the icon to the side changes the number. */
  useLeftIconAsNumberControl?: boolean;
  renderEndAdornmentOnHover?: (className: string) => ReactNode;
  onClickEndAdornment?: () => void;
  onBlur?: (event: FocusEvent<HTMLInputElement>) => void;
  onFocus?: (event: FocusEvent<HTMLInputElement>) => void;
  onKeyDown?: (event: KeyboardEvent<HTMLInputElement>) => void;
  onKeyUp?: (event: KeyboardEvent<HTMLInputElement>) => void;
  /** Only called while the field is focused; may prevent the panel from scrolling. */
  onWheel?: (event: WheelEvent) => void;
  ref?: Ref<CompactTextFieldHandle>;
}

const Container = styled('div')({
  display: 'flex',
  alignItems: 'center',
  flex: 1,
  minWidth: 0,
  ...compactStates,
  '& > .leftIconContainer': { display: 'flex', marginRight: 6, flexShrink: 0 },
  '& > .leftIconContainer.control': { cursor: 'ew-resize' },
  '& .leftIcon': compactIcon,
  '& > .compactTextField': compactBox,
  '& > .compactTextField > input, & > .compactTextField > textarea': compactInput,
  '& > .compactTextField > textarea': { resize: 'vertical' },
  '& .endAdornmentButton': {
    display: 'flex',
    flexShrink: 0,
    marginRight: 3,
    padding: 2,
    border: 'none',
    borderRadius: 4,
    color: 'inherit',
    backgroundColor: 'var(--theme-text-field-end-adornment-icon-background-color)',
    cursor: 'default',
  },
  '&:not(:hover) .endAdornmentButton:not(:focus-visible)': {
    opacity: 0,
    position: 'absolute',
    pointerEvents: 'none',
  },
  '& .endAdornmentIcon': { ...compactIcon, fontSize: 14 },
});

/** The small input of side panels and property grids. */
export function CompactTextField(props: CompactTextFieldProps) {
  const { value, onChange, disabled, renderLeftIcon, leftIconTooltip, renderEndAdornmentOnHover } = props;
  const id = useGeneratedId(props.id);
  const input = useRef<HTMLInputElement>(null);
  const numberControlProps = useNumberControl(value, (text) => onChange(text, 'iconControl'));

  useImperativeHandle(props.ref, () => ({
    blur: () => input.current?.blur(),
    focus: () => input.current?.focus(),
    select: () => input.current?.select(),
  }));

  const onWheel = useLatestRef(props.onWheel);
  useEffect(() => {
    const element = input.current;
    const onWheelWithFocus = (event: WheelEvent) => {
      if (element?.ownerDocument.activeElement === element) onWheel.current?.(event);
    };
    // React's wheel listener is passive, so it can't prevent scrolling.
    element?.addEventListener('wheel', onWheelWithFocus, { passive: false });
    return () => element?.removeEventListener('wheel', onWheelWithFocus);
  }, []);

  useInsertedText(input, (text) => (props.type === 'number' ? removeDigitGroups(text) : text));

  // Only the element differs: both have all that is used here.
  const Input = (props.multiline ? 'textarea' : 'input') as 'input';
  const isNumberControl = props.useLeftIconAsNumberControl && !disabled;
  return (
    <Container
      // Names the control without its id, which fields of other tabs can have too.
      as={renderLeftIcon ? 'label' : 'div'}
      className={joinClasses('container', disabled && 'disabled', props.errored && 'errored')}
    >
      {renderLeftIcon && leftIconTooltip && (
        <LeftIconTooltip title={leftIconTooltip}>
          <div
            className={joinClasses('leftIconContainer', isNumberControl && 'control')}
            {...(isNumberControl && numberControlProps)}
          >
            {renderLeftIcon('leftIcon')}
          </div>
        </LeftIconTooltip>
      )}
      <div className={joinClasses('compactTextField', renderEndAdornmentOnHover && 'withEndAdornment')}>
        <Input
          {...(props.multiline ? { rows: 3 } : { type: 'text' })}
          ref={input}
          id={id}
          spellCheck={false}
          disabled={disabled}
          aria-invalid={props.errored || undefined}
          aria-label={typeof leftIconTooltip === 'string' ? leftIconTooltip : props['aria-label']}
          placeholder={props.placeholder}
          value={typeof value === 'number' ? toFixedWithoutTrailingZeros(value, 2) : (value ?? '')}
          onChange={({ target }) =>
            // The browser's undo also changes a field that has lost the focus, and no blur will follow.
            onChange(target.value, target.ownerDocument.activeElement === target ? 'keyInput' : 'iconControl')
          }
          onBlur={props.onBlur}
          onFocus={props.onFocus}
          onKeyDown={props.onKeyDown}
          onKeyUp={props.onKeyUp}
        />
        {renderEndAdornmentOnHover && (
          <button
            type="button"
            className="endAdornmentButton"
            aria-label={t('Change the value')}
            onClick={props.onClickEndAdornment}
          >
            {renderEndAdornmentOnHover('endAdornmentIcon')}
          </button>
        )}
      </div>
    </Container>
  );
}
