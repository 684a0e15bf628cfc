/*
 * A bar of fixed height that scrolls sideways when its content is too wide, with groups and
 * separators to arrange what is in it. Colours come from the theme unless the caller sets them.
 * Mouse presses that bubble up to the bar are handed to keepFocusInEditor.
 */
import { type ReactNode, useContext } from 'react';
import { keepFocusInEditor } from '../keyboard/keepFocusInEditor';
import { UiThemeContext } from '../themes/UiThemeContext';

interface ToolbarProps {
  children: ReactNode;
  backgroundColor?: string;
  borderBottomColor?: string;
  /**
   * The whole height in pixels: because of border-box, the bottom padding and the 2 pixel border
   * are taken out of it, not added.
   */
  height?: number;
  paddingBottom?: number;
  /** Invisible, but keeps its place. */
  hidden?: boolean;
}

export function Toolbar(props: ToolbarProps) {
  const { toolbar } = useContext(UiThemeContext);
  return (
    <div
      role="none"
      className="almost-invisible-scrollbar"
      onMouseDown={keepFocusInEditor}
      style={{
        display: 'flex',
        flexShrink: 0,
        alignItems: 'center',
        position: 'relative',
        paddingLeft: 8,
        paddingRight: 8,
        overflowX: 'auto',
        overflowY: 'hidden',
        boxSizing: 'border-box',
        height: props.height ?? 40,
        backgroundColor: props.backgroundColor ?? toolbar.backgroundColor,
        borderBottom: props.borderBottomColor && `2px solid ${props.borderBottomColor}`,
        paddingBottom: props.paddingBottom,
        ...(props.hidden
          ? { visibility: 'hidden', contentVisibility: 'hidden' }
          : // The parent may let pointer events through to what is below it.
            { pointerEvents: 'all' }),
      }}
    >
      {props.children}
    </div>
  );
}

interface ToolbarGroupProps {
  firstChild?: boolean;
  lastChild?: boolean;
  spaceOut?: boolean;
  children?: ReactNode;
}

/**
 * Groups in one bar share its free width equally, so a first, a middle and a last group sit at the
 * start, centre and end.
 */
export function ToolbarGroup({ firstChild, lastChild, spaceOut, children }: ToolbarGroupProps) {
  // The order matters: spaceOut wins over firstChild, and firstChild over lastChild, so a group
  // that is both first and last is aligned to the start.
  const justifyContent = spaceOut
    ? 'space-around'
    : firstChild
      ? 'flex-start'
      : lastChild
        ? 'flex-end'
        : 'center';
  return <span style={{ display: 'flex', flex: 1, alignItems: 'center', justifyContent }}>{children}</span>;
}

/**
 * The colour is a CSS variable, so this needs no theme context, but it stays transparent where the
 * variable isn't defined.
 */
export const ToolbarSeparator = () => (
  <span
    style={{
      flexShrink: 0,
      width: 1,
      height: 20,
      margin: '0 4px',
      backgroundColor: 'var(--theme-toolbar-separator-color)',
    }}
  />
);
