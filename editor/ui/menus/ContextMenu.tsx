/*
 * Shows a menu whose rows are built only while it is open. A parent opens it through the ref,
 * which stores the position and options; that one state decides whether anything is rendered, and
 * closing sets it back to null. Each render in between builds the template again and turns it into
 * rows, which receive the actions to close or refresh the menu. The same rows then go into a
 * pop-up at the point or into a sheet at the bottom.
 */
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { i18n } from '@foundation/i18n';
import { isMobile } from '@foundation/window/platform';
import Drawer from '@mui/material/Drawer';
import Menu from '@mui/material/Menu';
import MenuList from '@mui/material/MenuList';
import { type ReactNode, type Ref, useContext, useImperativeHandle, useState } from 'react';
import { aboveBlockingLayerZIndex } from '../constants';
import { PortalContainerContext } from '../window/PortalContainerContext';
import type { MenuBuilder } from './MenuItemTemplate';
import { renderMenuRows } from './MenuRows';

export interface ContextMenuHandle<Options = unknown> {
  /** The position is that of the menu's top left corner in the window. */
  open: (x: number, y: number, options?: Options) => void;
}

interface ContextMenuProps<Options> {
  buildMenuTemplate: MenuBuilder<Options>;
  ref?: Ref<ContextMenuHandle<Options>>;
}

interface Opening<Options> {
  x: number;
  y: number;
  options: Options;
}

/** A menu that opens at a point, and as a sheet from below on phones and tablets. */
export function ContextMenu<Options = unknown>({ buildMenuTemplate, ref }: ContextMenuProps<Options>) {
  const [opening, setOpening] = useState<Opening<Options> | null>(null);
  // Rendering again calls the template builder again, so a row can show a changed state while the
  // menu stays open.
  const refresh = useForceUpdate();
  useImperativeHandle(ref, () => ({
    // The cast lets a menu without options be opened by position alone; its builder then receives
    // undefined.
    open: (x, y, options) => setOpening({ x, y, options: options as Options }),
  }));
  if (!opening) return null;

  const template = buildMenuTemplate(i18n, opening.options);
  if (template.length === 0) {
    // React allows a component to set its own state while rendering, and renders it again at once.
    // That pass returns early at the null check, so this can't loop. If the opening were kept, the
    // menu would pop up at some later render, as soon as its template had rows.
    setOpening(null);
    return null;
  }
  const actions = { onClose: () => setOpening(null), onRefresh: refresh };
  const menuProps = { onClose: actions.onClose, rows: renderMenuRows(template, actions) };
  return isMobile() ? <MenuSheet {...menuProps} /> : <PopUpMenu {...menuProps} {...opening} />;
}

interface OpenMenuProps {
  rows: ReactNode[];
  onClose: () => void;
}

/** The element to open in, unless the window that it belongs to is gone. */
function useLivingContainer() {
  const container = useContext(PortalContainerContext);
  // A document without a window has a null defaultView, and a closed window says so itself. In
  // either case, and without a container, the menu goes into the body of the document that this
  // script runs in.
  const owner = container?.ownerDocument.defaultView;
  return container && owner && !owner.closed ? container : document.body;
}

/**
 * Mounted only while the menu is open, which is why it is always rendered as open.
 */
function PopUpMenu({ rows, onClose, x, y }: OpenMenuProps & { x: number; y: number }) {
  const container = useLivingContainer();
  return (
    <Menu
      open
      container={container}
      anchorReference="anchorPosition"
      anchorPosition={{ left: x, top: y }}
      onClose={onClose}
      // A click outside closes the menu, and doesn't reach the element below.
      onClick={(event) => event.stopPropagation()}
      onContextMenu={(event) => event.preventDefault()}
      transitionDuration={{ enter: 80, exit: 0 }}
      style={{ zIndex: aboveBlockingLayerZIndex }}
    >
      {rows}
    </Menu>
  );
}

/**
 * Takes no position, as it is centred at the bottom edge. Unlike Menu, a Drawer has no list of its
 * own, so MenuList supplies the focus on an item and the arrow keys.
 */
function MenuSheet({ rows, onClose }: OpenMenuProps) {
  const container = useLivingContainer();
  return (
    <Drawer
      open
      container={container}
      anchor="bottom"
      onClose={onClose}
      transitionDuration={200}
      style={{ zIndex: aboveBlockingLayerZIndex }}
      slotProps={{
        paper: {
          style: {
            width: '100%',
            maxWidth: 600,
            maxHeight: '80vh',
            margin: '0 auto',
            paddingTop: 4,
            paddingBottom: 18,
            borderRadius: '16px 16px 0 0',
            backgroundColor: 'var(--theme-surface-alternate-canvas-light-background-color)',
            animation: 'swipe-up-ending 0.2s ease-out',
          },
        },
      }}
    >
      <MenuList autoFocusItem>{rows}</MenuList>
    </Drawer>
  );
}
