/*
 * Renders one row of a list: a plain one, or a parent that opens and closes when renderNestedItems
 * is given. Both kinds take their icon and texts from RowContent, their style from getRowStyle and
 * the control at the right end from renderRightElement. The context menu works through a ref:
 * renderRightElement mounts the menu, and PlainRow opens it on a right click or a long touch. A
 * parent row keeps its own open state, which the open prop overrides.
 */
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import type { MessageDescriptor } from '@foundation/i18n';
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import Collapse from '@mui/material/Collapse';
import MuiList from '@mui/material/List';
import MuiListItem from '@mui/material/ListItem';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import ListItemText from '@mui/material/ListItemText';
import {
  type CSSProperties,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useRef,
  useState,
} from 'react';
import { IconButton } from '../buttons/IconButton';
import { CloseIcon, CollapsedIcon, ExpandedIcon, MoreIcon, OpenInNewIcon, ReloadIcon } from '../icons/icons';
import { ElementWithContextMenu, type ElementWithContextMenuHandle } from '../menus/ElementWithContextMenu';
import type { MenuBuilder } from '../menus/MenuItemTemplate';

export interface ListItemProps {
  primaryText?: ReactNode;
  secondaryText?: ReactNode;
  secondaryTextLines?: 1 | 2;
  secondaryTextSize?: 'body' | 'body-small';
  leftIcon?: ReactNode;
  onClick?: (event: MouseEvent) => void;
  /**
   * Used by plain rows only, like selected.
   */
  onDoubleClick?: (event: MouseEvent) => void;
  selected?: boolean;
  disabled?: boolean;
  style?: CSSProperties;
  id?: string;
  noPadding?: boolean;
  /**
   * Greys the icon and the primary text of a plain row; a parent row turns it off for its content.
   */
  isGreyed?: boolean;
  /** Turned into data attributes. */
  data?: Record<string, string>;
  disableAutoTranslate?: boolean;

  buildMenuTemplate?: MenuBuilder;
  displayMenuButton?: boolean;
  rightIconColor?: string;
  displayReloadButton?: boolean;
  reloadButtonTooltip?: MessageDescriptor;
  onReload?: () => void;
  displayLinkButton?: boolean;
  onOpenLink?: () => void;
  displayRemoveButton?: boolean;
  onRemove?: () => void;
  displayDot?: boolean;
  dotColor?: string;

  /** Turns the row into a parent that opens and closes. */
  renderNestedItems?: () => ReactNode;
  /**
   * Read once, when the row mounts; later changes have no effect.
   */
  initiallyOpen?: boolean;
  /**
   * When given, the caller controls the row and has to change this value, for example in onClick,
   * for the row to open or close.
   */
  open?: boolean;
  autoGenerateNestedIndicator?: boolean;
  /**
   * The parent becomes a simple list item instead of a button. A click still toggles it, but
   * disabled and aria-expanded aren't passed on.
   */
  disableButtonBehaviorForParentItem?: boolean;
  nestedListStyle?: CSSProperties;
}

const SmallButton = ({ label, tooltip, icon, onClick }: SmallButtonProps) => (
  <IconButton
    size="small"
    edge="end"
    aria-label={label}
    tooltip={tooltip}
    onClick={(event) => {
      // Without this, the click would also reach the click handlers of whatever contains the list.
      event.stopPropagation();
      onClick?.();
    }}
  >
    {icon}
  </IconButton>
);

interface SmallButtonProps {
  label: string;
  tooltip?: MessageDescriptor;
  icon: ReactElement;
  onClick?: () => void;
}

/**
 * At most one control is shown, the first that applies in this order: reload, menu, link, remove,
 * dot. A row with both a menu and displayRemoveButton gets the menu.
 */
function renderRightElement(props: ListItemProps, menu: RefObject<ElementWithContextMenuHandle | null>) {
  const { buildMenuTemplate, rightIconColor } = props;
  if (props.displayReloadButton)
    return (
      <SmallButton
        label="reload"
        tooltip={props.reloadButtonTooltip}
        icon={<ReloadIcon fontSize="small" />}
        onClick={props.onReload}
      />
    );
  // The menu is mounted around an empty span even without displayMenuButton, because the ref has
  // to be filled for a right click on the row to open it.
  if (buildMenuTemplate)
    return (
      <ElementWithContextMenu
        ref={menu}
        buildMenuTemplate={buildMenuTemplate}
        element={
          props.displayMenuButton ? (
            <IconButton size="small" edge="end" aria-label="menu" aria-haspopup="menu">
              <MoreIcon fontSize="small" htmlColor={rightIconColor} />
            </IconButton>
          ) : (
            <span />
          )
        }
      />
    );
  if (props.displayLinkButton)
    return (
      <SmallButton label="open link" icon={<OpenInNewIcon fontSize="small" />} onClick={props.onOpenLink} />
    );
  if (props.displayRemoveButton)
    return <SmallButton label="remove" icon={<CloseIcon fontSize="small" />} onClick={props.onRemove} />;
  if (props.displayDot)
    return (
      <div
        style={{
          width: 10,
          height: 10,
          borderRadius: 5,
          marginLeft: 10,
          marginRight: 12,
          flexShrink: 0,
          backgroundColor: props.dotColor,
        }}
      />
    );
  return null;
}

const textStyle: CSSProperties = { marginTop: 1, marginBottom: 1, overflowWrap: 'anywhere' };

function RowContent(props: ListItemProps) {
  const greyed = props.isGreyed ? 'textSecondary' : undefined;
  return (
    <>
      {props.leftIcon && (
        <ListItemIcon sx={{ marginTop: 0, ...(props.isGreyed && { color: 'text.secondary' }) }}>
          {props.leftIcon}
        </ListItemIcon>
      )}
      <ListItemText
        primary={props.primaryText}
        secondary={props.secondaryText}
        className={props.disableAutoTranslate ? 'notranslate' : undefined}
        style={textStyle}
        slotProps={{
          primary: { variant: 'body1', color: greyed },
          secondary: {
            variant: props.secondaryTextSize === 'body-small' ? 'caption' : 'body1',
            component: 'div',
          },
        }}
      />
    </>
  );
}

/**
 * Two lines of secondary text move the icon to the top instead of the middle. The caller's style
 * comes last and wins over the padding, alignment and cursor set here.
 */
const getRowStyle = ({ noPadding, secondaryTextLines, style }: ListItemProps): CSSProperties => ({
  ...(noPadding && { paddingLeft: 0 }),
  ...(secondaryTextLines === 2 && { alignItems: 'flex-start' }),
  cursor: 'default',
  ...style,
});

/**
 * The two kinds are different components, so a row that gains or loses renderNestedItems is
 * remounted, and its open state starts again from initiallyOpen.
 */
export const ListItem = (props: ListItemProps) =>
  props.renderNestedItems ? <ParentRow {...props} /> : <PlainRow {...props} />;

/**
 * The right element is passed as secondaryAction, which Material UI places beside the button and
 * not inside it, so a click on it doesn't trigger the row's onClick.
 */
function PlainRow(props: ListItemProps) {
  const menu = useRef<ElementWithContextMenuHandle>(null);
  // The callback reads the ref when the touch happens, as the menu is mounted only after this line
  // has run. The handlers are attached only to rows with a buildMenuTemplate.
  const { contextMenuProps } = useLongTouch(() => menu.current?.open());
  return (
    // A row may stand alone, or in a virtualized list: it is no entry of an HTML list.
    <MuiListItem component="div" disablePadding secondaryAction={renderRightElement(props, menu)}>
      <ListItemButton
        dense
        disableRipple
        id={props.id}
        selected={props.selected}
        disabled={props.disabled}
        onClick={props.onClick}
        onDoubleClick={props.onDoubleClick}
        {...dataObjectToProps(props.data)}
        {...(props.buildMenuTemplate && {
          ...contextMenuProps,
          // Stands after contextMenuProps, so it replaces an onContextMenu from there; unlike the
          // long touch, it passes the event on to open.
          onContextMenu: (event: MouseEvent) => menu.current?.open(event),
        })}
        style={getRowStyle(props)}
      >
        <RowContent {...props} />
      </ListItemButton>
    </MuiListItem>
  );
}

/**
 * renderNestedItems is called on each render, even while the row is closed, so it should be cheap.
 * Its elements are mounted only while the row is open: unmountOnExit removes them after closing,
 * and state inside the nested rows is lost.
 */
function ParentRow(props: ListItemProps) {
  const [isOpenByItself, setIsOpenByItself] = useState(Boolean(props.initiallyOpen));
  // An open of false counts as given; only undefined or null leaves the choice to the row's own
  // state.
  const isOpen = props.open ?? isOpenByItself;
  const menu = useRef<ElementWithContextMenuHandle>(null);
  // Shared by the row and the indicator button, so onClick is called for both. It stores the
  // opposite of what is shown: if open is true, the own state becomes false, but the row stays
  // open until the caller changes open.
  const toggle = (event: MouseEvent) => {
    event.stopPropagation();
    setIsOpenByItself(!isOpen);
    props.onClick?.(event);
  };
  const rowProps = {
    id: props.id,
    onClick: toggle,
    style: getRowStyle(props),
    ...dataObjectToProps(props.data),
  };
  const content = <RowContent {...props} isGreyed={false} />;
  return (
    <>
      <MuiListItem
        component="div"
        disablePadding
        secondaryAction={
          <>
            {props.autoGenerateNestedIndicator && (
              <IconButton
                size="small"
                edge="end"
                aria-label={isOpen ? 'collapse' : 'expand'}
                onClick={toggle}
              >
                {isOpen ? <ExpandedIcon fontSize="small" /> : <CollapsedIcon fontSize="small" />}
              </IconButton>
            )}
            {renderRightElement(props, menu)}
          </>
        }
      >
        {props.disableButtonBehaviorForParentItem ? (
          <MuiListItem dense component="div" {...rowProps}>
            {content}
          </MuiListItem>
        ) : (
          <ListItemButton dense disableRipple disabled={props.disabled} aria-expanded={isOpen} {...rowProps}>
            {content}
          </ListItemButton>
        )}
      </MuiListItem>
      <Collapse in={isOpen} timeout="auto" unmountOnExit>
        <MuiList component="div" dense disablePadding style={{ paddingLeft: 16, ...props.nestedListStyle }}>
          {props.renderNestedItems?.()}
        </MuiList>
      </Collapse>
    </>
  );
}
