/*
 * Draws a row of joined buttons, each with an icon, an optional label, a tooltip and a pressed
 * state. The row keeps no state and doesn't make the buttons exclusive: a click calls that
 * button's own onClick, and the parent decides which isActive flags change. Separators stand
 * between neighbours, not before the first button.
 */
import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { Fragment, type ReactNode } from 'react';
import { tooltipEnterDelay } from '../constants';
import { textEllipsisStyle } from '../text/textEllipsisStyle';
import { compactIcon, joinClasses } from './internal/styles';

export interface CompactToggleButton {
  /**
   * Must be unique within the row, as it is the React key. It isn't written to the DOM.
   */
  id: string;
  renderIcon: (className: string) => ReactNode;
  /**
   * With a label, the tooltip merely describes the button. Without one, MUI uses a tooltip that is
   * a string as the accessible name, so a button with only an icon should have a string there.
   */
  label?: ReactNode;
  tooltip: ReactNode;
  /**
   * Sets both the style and aria-pressed, so what is seen and what is announced agree.
   */
  isActive: boolean;
  onClick: () => void;
}

interface CompactToggleButtonsProps {
  buttons: CompactToggleButton[];
  id?: string;
  noSeparator?: boolean;
  /**
   * Makes the row fill its flex parent instead of being as wide as its contents.
   */
  expand?: boolean;
}

/**
 * The hidden overflow clips the square buttons to the rounded corners. It would also cut off an
 * outline drawn outside them, hence the negative outline offset. In an expanded row, flex: 1
 * starts the buttons from a width of 0 so they share the space evenly; otherwise the basis is auto
 * and each starts from the width of its content.
 */
const Container = styled('div')({
  display: 'inline-flex',
  alignItems: 'center',
  overflow: 'hidden',
  borderRadius: 6,
  backgroundColor: 'var(--theme-text-field-default-background-color)',
  boxShadow: 'inset 0 0 0 1px var(--theme-toolbar-separator-color)',
  '&.containerExpand': { display: 'flex', flex: 1 },
  '& > .compactToggleButton': {
    display: 'flex',
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    minWidth: 0,
    height: 24,
    padding: '0 7px',
    border: 'none',
    font: 'inherit',
    fontSize: 12,
    color: 'var(--theme-text-secondary-color)',
    background: 'none',
    cursor: 'default',
    '&:hover': { backgroundColor: 'var(--theme-hover-background-color)' },
    '&.active': {
      color: 'var(--theme-icon-button-selected-color)',
      backgroundColor: 'var(--theme-icon-button-selected-background-color)',
    },
    '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: -2 },
  },
  '&:not(.containerExpand) > .compactToggleButton': { flexBasis: 'auto' },
  '& .icon': { ...compactIcon, flexShrink: 0 },
  '& .label': textEllipsisStyle,
  '& > .separator': { width: 1, height: 14, backgroundColor: 'var(--theme-toolbar-separator-color)' },
});

/** A row of buttons that stay pressed. */
export const CompactToggleButtons = ({ buttons, id, noSeparator, expand }: CompactToggleButtonsProps) => (
  <Container id={id} className={joinClasses('container', expand && 'containerExpand')}>
    {buttons.map((button, index) => (
      <Fragment key={button.id}>
        {index > 0 && !noSeparator && <span className="separator" />}
        <Tooltip
          title={button.tooltip}
          describeChild={!!button.label}
          placement="top"
          enterDelay={tooltipEnterDelay}
        >
          <button
            type="button"
            className={joinClasses('compactToggleButton', button.isActive && 'active')}
            aria-pressed={button.isActive}
            onClick={button.onClick}
          >
            {button.renderIcon('icon')}
            {button.label && <span className="label">{button.label}</span>}
          </button>
        </Tooltip>
      </Fragment>
    ))}
  </Container>
);
