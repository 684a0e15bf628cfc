/*
 * Renders a menu template as Material UI rows, level by level: a submenu row holds a Menu of its
 * own, filled by the same function with the same actions, so an entry at any depth closes or
 * rebuilds the open menu as a whole. A submenu has two modes. Under the mouse it opens on
 * movement, leaves the focus in the parent menu and closes by a timer; by key it takes the focus.
 * Two document listeners, present only in mouse mode, handle Escape and hold back the rows crossed
 * on the way.
 */
import { desktopModules } from '@foundation/desktopBridge';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import Divider from '@mui/material/Divider';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { styled } from '@mui/material/styles';
import {
  type KeyboardEvent,
  type MouseEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useRef,
  useState,
} from 'react';
import { aboveBlockingLayerZIndex } from '../constants';
import { CheckedBoxIcon, CheckIcon, CollapsedIcon, EmptyBoxIcon } from '../icons/icons';
import { useScreenType } from '../window/useScreenType';
import { formatAcceleratorForDisplay } from './formatAcceleratorForDisplay';
import type { MenuItemTemplate } from './MenuItemTemplate';

const Row = styled(MenuItem)({
  gap: 8,
  fontSize: 14,
  // The mouse moves the focus, so that only one row is highlighted.
  '&:hover:not(:focus)': { backgroundColor: 'transparent' },
  '&.MuiMenuItem-dense': { minHeight: 32, padding: '0 16px' },
  '& > .label': { flex: 1 },
  '& > .accelerator': { marginLeft: 16, color: 'var(--theme-text-secondary-color)' },
});

interface MenuActions {
  onClose: () => void;
  /** Builds the open menu again. */
  onRefresh: () => void;
}

const isShown = ({ visible }: MenuItemTemplate) => visible !== false;

/** The rows of a template, to be given to a menu of the control kit as its children. */
export const renderMenuRows = (template: MenuItemTemplate[], actions: MenuActions): ReactNode[] =>
  template.filter(isShown).map((item, index) => {
    // Items have no id, so their index is the key.
    const key = `${index}-${item.type === 'checkbox' ? 'checkbox' : item.label}`;
    if (item.type === 'separator') return <Divider key={key} component="li" style={{ margin: '4px 16px' }} />;
    // An item with a submenu, even an empty array, gets a row that only opens it: its own click is
    // never called.
    if (item.submenu) return <SubmenuRow key={key} item={item} actions={actions} />;
    return <PlainRow key={key} item={item} actions={actions} />;
  });

interface RowProps {
  item: MenuItemTemplate;
  actions: MenuActions;
}

/** Fingers need more room than a mouse. */
const useIsDense = () => useScreenType() !== 'touch' || desktopModules !== null;

/**
 * Each move focuses the row, so that arrow keys go on from there; preventScroll keeps a long list
 * from jumping under the pointer.
 */
function focusUnderMouse({ pointerType, currentTarget }: PointerEvent<HTMLElement>): void {
  if (pointerType === 'mouse') currentTarget.focus({ preventScroll: true });
}

function PlainRow({ item, actions }: RowProps) {
  const isDense = useIsDense();
  const isCheckbox = item.type === 'checkbox';
  const isRadio = item.type === 'radio';
  const accelerator = item.accelerator && formatAcceleratorForDisplay(item.accelerator);

  // A checkbox with an action runs it and stays; one without an action closes the menu. Another
  // entry closes it only if it has an action.
  const choose = async (event: MouseEvent) => {
    // React events bubble along the component tree, even out of a portal, so the click would
    // otherwise reach components around the menu.
    event.stopPropagation();
    if (item.enabled === false) return;
    if (isCheckbox && item.click) {
      // Awaited, so that the rebuilt template reads the state after the change.
      await item.click();
      actions.onRefresh();
    } else if (isCheckbox) actions.onClose();
    else if (item.click) {
      // Not awaited: the menu closes at once, even if the action takes long.
      item.click();
      actions.onClose();
    }
  };
  return (
    <Row
      dense={isDense}
      disabled={item.enabled === false}
      onClick={choose}
      onPointerMove={focusUnderMouse}
      {...((isCheckbox || isRadio) && {
        role: isRadio ? 'menuitemradio' : 'menuitemcheckbox',
        'aria-checked': Boolean(item.checked),
      })}
    >
      {isCheckbox && (item.checked ? <CheckedBoxIcon fontSize="small" /> : <EmptyBoxIcon fontSize="small" />)}
      {isRadio && <CheckIcon fontSize="small" style={item.checked ? undefined : { visibility: 'hidden' }} />}
      <span className="label">{item.label}</span>
      {accelerator && <span className="accelerator">{accelerator}</span>}
    </Row>
  );
}

/** How long a submenu stays open while the pointer moves to it or back. */
const leaveDelay = 75;

/** Whether the way from a row leads to its submenu here, and not to another row. */
function isOnTheWay(start: { x: number; y: number }, { x, y }: { x: number; y: number }, submenu: DOMRect) {
  // The way is a triangle from the start to the left edge of the submenu, or to its right edge if
  // the left one is behind the start, widened by 4 pixels. From (0, 50) to a submenu at x 100 with
  // y from 0 to 200, the pointer at x 50 has progress 0.5 and may have a y from 21 to 129. A start
  // exactly on the edge divides by zero, and the comparisons then yield false.
  const end = submenu.left >= start.x ? submenu.left : submenu.right;
  const progress = (x - start.x) / (end - start.x);
  const getY = (corner: number) => start.y + (corner - start.y) * progress;
  return progress >= 0 && progress < 1 && y >= getY(submenu.top) - 4 && y <= getY(submenu.bottom) + 4;
}

function SubmenuRow({ item, actions }: RowProps) {
  const isDense = useIsDense();
  const [row, setRow] = useState<HTMLLIElement | null>(null);
  const [isOpen, setIsOpen] = useState(false);
  const [isMouse, setIsMouse] = useState(false);
  const [side, setSide] = useState<'left' | 'right'>('right');
  const isMouseInside = useRef(false);
  const list = useRef<HTMLUListElement>(null);
  const leaveTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(leaveTimer.current), []);

  const placeList = useStableCallback((shown: HTMLUListElement | null) => {
    list.current = shown;
    if (!shown || !row) return;
    // The left side is taken only if the list doesn't fit at the right and the left has more room:
    // with 100 pixels at the right and 300 at the left, a list 180 wide opens at the left.
    const { left, right } = row.getBoundingClientRect();
    const roomAtRight = row.ownerDocument.documentElement.clientWidth - right;
    // Without room beside its row, it would cover it, and take the click on it.
    setSide(shown.offsetWidth > roomAtRight && left > roomAtRight ? 'left' : 'right');
  });

  const close = () => setIsOpen(false);
  const onPointerMove = (event: PointerEvent<HTMLElement>) => {
    focusUnderMouse(event);
    const isMoved = event.pointerType === 'mouse';
    setIsMouse(isMoved);
    if (isMoved) setIsOpen(true);
  };
  // The pointer has 75 ms to reach the list, whose enter handler sets the flag again; each call
  // starts the wait anew.
  const closeLater = useStableCallback(() => {
    isMouseInside.current = false;
    clearTimeout(leaveTimer.current);
    leaveTimer.current = setTimeout(() => {
      if (!isMouseInside.current) close();
    }, leaveDelay);
  });
  const onPointerLeave = ({ pointerType }: PointerEvent) => {
    // A lifted finger leaves the row too, just before its click opens the submenu, which the timer
    // would then close.
    if (pointerType === 'mouse') closeLater();
  };
  const openWithKey = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowRight') return;
    setIsMouse(false);
    setIsOpen(true);
  };
  const closeWithKey = (event: KeyboardEvent) => {
    // Key events of the submenu must not reach the parent menu.
    event.stopPropagation();
    if (event.key === 'ArrowLeft') close();
  };

  const closeAll = useStableCallback((event: globalThis.KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    actions.onClose();
  });
  // The focus stays in the parent menu, which ignores Escape while another menu is above it.
  useEffect(() => {
    if (!isOpen || !isMouse || !row) return;
    const { ownerDocument } = row;
    // The last place on the row itself; until the pointer moves there with the submenu open, no
    // other row is held back.
    let start: globalThis.PointerEvent | null = null;
    // The rows that the pointer crosses on its way to the submenu must not open theirs.
    const keepOnTheWay = (event: globalThis.PointerEvent) => {
      const target = event.target as Node;
      // In a narrow window, the submenu itself covers a part of the way.
      const isInMenu = row.parentElement?.contains(target);
      if (row.contains(target)) start = event;
      else if (
        isInMenu &&
        start &&
        list.current &&
        isOnTheWay(start, event, list.current.getBoundingClientRect())
      ) {
        // Caught at the document in the capture phase, the move doesn't reach React's handlers, so
        // the crossed row neither opens nor takes the focus. Each such move restarts the timer: a
        // pointer that stops halfway closes the submenu after 75 ms, and its next move counts for
        // the row below it.
        event.stopPropagation();
        closeLater();
      }
    };
    ownerDocument.addEventListener('keydown', closeAll, true);
    ownerDocument.addEventListener('pointermove', keepOnTheWay, true);
    return () => {
      ownerDocument.removeEventListener('keydown', closeAll, true);
      ownerDocument.removeEventListener('pointermove', keepOnTheWay, true);
    };
  }, [isOpen, isMouse, row, closeAll, closeLater]);

  // In mouse mode the menu's root, which spans the window, lets the pointer through to the parent
  // menu, and only the list takes it.
  return (
    <>
      <Row
        ref={setRow}
        dense={isDense}
        disabled={item.enabled === false}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={(event) => {
          event.stopPropagation();
          setIsOpen(true);
        }}
        onKeyDown={openWithKey}
        onPointerMove={onPointerMove}
        onPointerLeave={onPointerLeave}
      >
        <span className="label">{item.label}</span>
        <CollapsedIcon fontSize="small" />
      </Row>
      <Menu
        open={isOpen && row !== null}
        anchorEl={row}
        anchorOrigin={{ vertical: 'top', horizontal: side }}
        transformOrigin={{ vertical: 'top', horizontal: side === 'right' ? 'left' : 'right' }}
        onClose={close}
        onKeyDown={closeWithKey}
        // Hovering doesn't move the focus.
        disableAutoFocus={isMouse}
        disableAutoFocusItem={isMouse}
        disableEnforceFocus={isMouse}
        disableRestoreFocus={isMouse}
        style={{ zIndex: aboveBlockingLayerZIndex, pointerEvents: isMouse ? 'none' : undefined }}
        slotProps={{
          list: {
            ref: placeList,
            style: { pointerEvents: 'auto' },
            onPointerEnter: () => {
              isMouseInside.current = true;
            },
            onPointerLeave,
          },
        }}
      >
        {renderMenuRows(item.submenu ?? [], actions)}
      </Menu>
    </>
  );
}
