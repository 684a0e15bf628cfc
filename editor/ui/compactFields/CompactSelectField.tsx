/*
 * Dresses a native select with an optional icon on its left, an optional icon for the current
 * choice inside the box, and an arrow of its own. The browser still provides the list and the
 * keyboard handling. No state is held: a choice goes to onChange and shows once the parent passes
 * it back as value.
 */
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { ExpandedIcon } from '../icons/icons';
import { LeftIconTooltip } from './internal/CompactLabel';
import { compactBox, compactIcon, compactInput, compactStates, joinClasses } from './internal/styles';
import { useGeneratedId } from './internal/useGeneratedId';

interface CompactSelectFieldProps {
  value: string | number;
  /**
   * Gets a string even if value is a number, because that is what the DOM holds: choosing the
   * option with value 2 reports "2". Callers with numbers must convert it back.
   */
  onChange: (value: string) => void;
  /** `SelectOption` elements. */
  children: ReactNode;
  id?: string;
  disabled?: boolean;
  errored?: boolean;
  /**
   * Gets the class name that the icon must carry for the container's styles to reach it.
   */
  renderLeftIcon?: (className: string) => ReactNode;
  /**
   * A plain string also names the select for assistive technology, unless an aria-label is given.
   * Other nodes serve as the tooltip only, so they need an aria-label beside them.
   */
  leftIconTooltip?: ReactNode;
  /** The icon of what is chosen. */
  renderOptionIcon?: (className: string) => ReactNode;
  rounded?: boolean;
  onFocus?: () => void;
  'aria-label'?: string;
}

/**
 * The option icon and the arrow lie over the select with pointer events off, so clicking them
 * still reaches the select. Its padding keeps the text clear of them: 24 on the right, and 28 on
 * the left if there is an option icon.
 */
const Container = styled('div')({
  display: 'flex',
  alignItems: 'center',
  flex: 1,
  minWidth: 0,
  ...compactStates,
  '& > .leftIconContainer': { display: 'flex', marginRight: 6, flexShrink: 0 },
  '& .leftIcon, & .optionIcon': compactIcon,
  '& > .compactSelectField': { ...compactBox, position: 'relative' },
  '&.rounded > .compactSelectField': { borderRadius: 999 },
  '& select': { ...compactInput, appearance: 'none', paddingRight: 24, textOverflow: 'ellipsis' },
  '& .optionIconContainer': { display: 'flex', position: 'absolute', left: 6, pointerEvents: 'none' },
  '& .withOptionIcon > select': { paddingLeft: 28 },
  '& .arrowContainer': { display: 'flex', position: 'absolute', right: 5, pointerEvents: 'none' },
  '& .arrow': { fontSize: 15, opacity: 0.8 },
});

export function CompactSelectField(props: CompactSelectFieldProps) {
  // The left icon shows even without a tooltip, as LeftIconTooltip then returns its child alone.
  const { disabled, errored, rounded, renderLeftIcon, leftIconTooltip, renderOptionIcon } = props;
  const id = useGeneratedId(props.id);
  return (
    <Container
      className={joinClasses('container', rounded && 'rounded', disabled && 'disabled', errored && 'errored')}
    >
      {renderLeftIcon && (
        <LeftIconTooltip title={leftIconTooltip}>
          <div className="leftIconContainer">{renderLeftIcon('leftIcon')}</div>
        </LeftIconTooltip>
      )}
      <div className={joinClasses('compactSelectField', renderOptionIcon && 'withOptionIcon')}>
        {renderOptionIcon && <div className="optionIconContainer">{renderOptionIcon('optionIcon')}</div>}
        <select
          id={id}
          aria-label={
            props['aria-label'] ?? (typeof leftIconTooltip === 'string' ? leftIconTooltip : undefined)
          }
          disabled={disabled}
          value={props.value}
          onChange={(event) => props.onChange(event.target.value)}
          onFocus={() => props.onFocus?.()}
        >
          {props.children}
        </select>
        <div className="arrowContainer">
          <ExpandedIcon className="arrow" />
        </div>
      </div>
    </Container>
  );
}
