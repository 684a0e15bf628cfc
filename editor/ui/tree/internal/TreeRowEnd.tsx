/*
 * Draws the right end of a tree row: a custom component, then the item's buttons, then the menu
 * button, as the row services decide for the item. When there is none of them it renders nothing,
 * which leaves the width to the name. The buttons keep their clicks from the row, and the menu
 * button passes its event to openMenu as the position.
 */
import { i18n, t } from '@foundation/i18n';
import Button from '@mui/material/Button';
import { Fragment, type MouseEvent } from 'react';
import { IconButton } from '../../buttons/IconButton';
import { Spacer } from '../../layout/Spacer';
import type { TreeViewItem, TreeViewItemButton } from '../TreeViewItem';
import type { TreeNode } from './flattenTree';
import type { TreeRowServices } from './TreeRowServices';

interface TreeRowEndProps<Item extends TreeViewItem> {
  node: TreeNode<Item>;
  services: TreeRowServices<Item>;
  openMenu: (position: { clientX: number; clientY: number }) => void;
}

/** What is at the right of a row. */
export function TreeRowEnd<Item extends TreeViewItem>({ node, services, openMenu }: TreeRowEndProps<Item>) {
  const { item } = node;
  const component = services.renderRightComponent?.(item);
  // Takes one button, an array of them or nothing: [[a, b]] is flattened to [a, b], [a] stays as
  // it is, and null gives an empty list.
  const buttons = [services.getItemRightButton?.(item) ?? []].flat();
  const shouldHideMenu = services.shouldHideMenuIcon?.(item);
  // Roots and other rows have opposite defaults: without shouldHideMenuIcon, a root has no menu
  // button and other rows have one. A root needs an explicit false to get it.
  const hasMenuButton =
    !services.isMobile && !item.isPlaceholder && (item.isRoot ? shouldHideMenu === false : !shouldHideMenu);
  if (!component && buttons.length === 0 && !hasMenuButton) return null;

  return (
    <div className="rowEnd">
      {/* Rows are reused for other items: the component's state must not be. */}
      <Fragment key={node.id}>{component}</Fragment>
      {buttons.map((button) => (
        <RightButton key={button.id ?? button.label.id} button={button} />
      ))}
      {hasMenuButton && (
        <button
          type="button"
          className="menuButton"
          tabIndex={-1}
          aria-label={t('Menu')}
          onClick={(event) => {
            // The row would otherwise take the click as its own, and toggle if it is a root.
            event.stopPropagation();
            openMenu(event);
          }}
        />
      )}
    </div>
  );
}

function RightButton({ button }: { button: TreeViewItemButton }) {
  const onClick = (event: MouseEvent) => {
    event.stopPropagation();
    button.click();
  };
  // Only an explicit false disables the button: when enabled is undefined, it can be clicked.
  const commonProps = { id: button.id, onClick, disabled: button.enabled === false };
  if (!button.primary)
    return (
      <IconButton size="small" tooltip={button.label} {...commonProps}>
        {button.icon}
      </IconButton>
    );
  // Without a visible label, the button only shows its icon, so the label goes to aria-label
  // instead.
  const isLabelled = Boolean(button.showPrimaryLabel);
  return (
    <Button
      variant="contained"
      color="primary"
      size="small"
      disableElevation
      aria-label={isLabelled ? undefined : i18n._(button.label)}
      {...commonProps}
      style={{
        padding: isLabelled ? '2px 8px 2px 2px' : 2,
        flexShrink: 0,
        ...(isLabelled ? { marginRight: 2 } : { minWidth: 0 }),
      }}
    >
      {button.icon}
      {isLabelled && (
        <>
          <Spacer />
          {i18n._(button.label)}
        </>
      )}
    </Button>
  );
}
