import {
  cloneElement,
  type ReactElement,
  type Ref,
  type SyntheticEvent,
  useImperativeHandle,
  useRef,
} from 'react';
import { ContextMenu, type ContextMenuHandle } from './ContextMenu';
import type { MenuBuilder } from './MenuItemTemplate';

export interface ElementWithContextMenuHandle {
  open: (event?: SyntheticEvent) => void;
}

interface ElementProps {
  ref?: Ref<HTMLElement>;
  onClick?: (event: SyntheticEvent) => void;
  onContextMenu?: (event: SyntheticEvent) => void;
}

interface ElementWithContextMenuProps {
  element: ReactElement<ElementProps>;
  buildMenuTemplate: MenuBuilder;
  /** Only a right click opens the menu; otherwise a plain click does too. */
  openMenuWithSecondaryClick?: boolean;
  /** Forwards all other props to the element, for parents that inject props into their children. */
  passExtraProps?: boolean;
  ref?: Ref<ElementWithContextMenuHandle>;
}

/** Attaches a menu to an element. It opens below the element's centre. */
export function ElementWithContextMenu({
  element,
  buildMenuTemplate,
  openMenuWithSecondaryClick,
  passExtraProps,
  ref,
  ...otherProps
}: ElementWithContextMenuProps) {
  const menu = useRef<ContextMenuHandle>(null);
  const wrapped = useRef<HTMLElement>(null);

  const open = (event?: SyntheticEvent) => {
    event?.preventDefault();
    event?.stopPropagation();
    if (!wrapped.current) return;
    const { left, width, bottom } = wrapped.current.getBoundingClientRect();
    menu.current?.open(Math.round(left + width / 2), Math.round(bottom));
  };
  useImperativeHandle(ref, () => ({ open }));

  return (
    <>
      {cloneElement(element, {
        ...(passExtraProps && otherProps),
        ref: wrapped,
        onContextMenu: open,
        ...(!openMenuWithSecondaryClick && { onClick: open }),
      })}
      <ContextMenu ref={menu} buildMenuTemplate={buildMenuTemplate} />
    </>
  );
}
