/*
 * Shows the application's main menu inside the drawer. The menu is built from the shared
 * declarative template, adapted so that events run on the frame, and wrapped so that each action
 * closes the drawer. At the top level, a click moves into the submenu on small windows and opens a
 * popup menu on others. Below that, the path given by the parent picks the submenu to show, with a
 * row to go back.
 */
import { t } from '@foundation/i18n';
import ButtonBase, { type ButtonBaseProps } from '@mui/material/ButtonBase';
import Divider from '@mui/material/Divider';
import { styled } from '@mui/material/styles';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { ElementWithContextMenu } from '@ui/menus/ElementWithContextMenu';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { useWindowSize } from '@ui/window/useWindowSize';
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { Fragment } from 'react';
import { adaptFromDeclarativeTemplate, buildMainMenuDeclarativeTemplate } from '../mainMenu';
import { useMainMenuProps } from '../providers/MainMenuHost';
import { runMainMenuEvent } from '../providers/mainMenuEvents';
import { useMainFrame } from '../state/MainFrameContext';

const BackIcon = outlineIcon(ChevronLeft);
const SubmenuIcon = outlineIcon(ChevronRight);

const Row = styled(ButtonBase)({
  display: 'flex',
  justifyContent: 'space-between',
  width: '100%',
  minHeight: 32,
  padding: '4px 12px',
  fontFamily: 'inherit',
  fontSize: 14,
  textAlign: 'left',
  '&:hover, &:focus-visible': { backgroundColor: 'var(--theme-hover-background-color)' },
  '&.Mui-disabled': { opacity: 0.5 },
});

/** The menu that a path of positions leads to, as far as there are menus on the way. */
function findSubmenu(template: MenuItemTemplate[], path: number[]): MenuItemTemplate[] {
  // An empty path gives index -1, which finds nothing, so the template itself is returned. With
  // [2, 1], it goes into the submenu of item 2, then into that of item 1. A position without a
  // submenu ends the walk at the last menu found.
  const submenu = template[path[0] ?? -1]?.submenu;
  return submenu ? findSubmenu(submenu, path.slice(1)) : template;
}

/** Every click also closes the drawer. */
const closeAfterClick = (template: MenuItemTemplate[], closeDrawer: () => void): MenuItemTemplate[] =>
  template.map((item) => ({
    ...item,
    ...(item.submenu && { submenu: closeAfterClick(item.submenu, closeDrawer) }),
    ...(item.click && {
      // Only items that have a click get one, so separators and plain submenu headers stay as they
      // are. Submenus are wrapped too, so this also holds for the popup menus.
      click: () => {
        // The action runs first, then the drawer closes.
        item.click?.();
        closeDrawer();
      },
    }),
  }));

interface ProjectManagerMainMenuProps {
  /** The path of the open submenus. On small windows the drawer shows one at a time. */
  path: number[];
  /**
   * Receives the whole new path, not a step: one level deeper adds a position, going back drops
   * the last, and an empty array is the top level.
   */
  onChangePath: (path: number[]) => void;
  closeDrawer: () => void;
}

/** The main menu: the windows have no menu bar, on macOS neither. */
export function ProjectManagerMainMenu({ path, onChangePath, closeDrawer }: ProjectManagerMainMenuProps) {
  const { frame } = useMainFrame();
  const menuProps = useMainMenuProps(false);
  const { isMobile } = useWindowSize();

  // Built again on each render, so labels and enabled states are current. The path holds only
  // positions, which are looked up in this new template.
  const template = closeAfterClick(
    adaptFromDeclarativeTemplate(buildMainMenuDeclarativeTemplate(menuProps), (event, eventArgs) =>
      runMainMenuEvent(frame, event, eventArgs),
    ),
    closeDrawer,
  );
  // On larger windows the path stays empty, because the popup handles the submenus by itself.
  if (path.length === 0)
    return (
      <nav aria-label={t('Main menu')}>
        {template.map((item, index) => (
          <Fragment key={item.label}>
            {isMobile ? (
              <MenuRow item={item} onClick={() => onChangePath([index])} />
            ) : (
              <ElementWithContextMenu
                element={<MenuRow item={item} />}
                buildMenuTemplate={() => item.submenu ?? []}
              />
            )}
            <Divider />
          </Fragment>
        ))}
      </nav>
    );

  return (
    <nav aria-label={t('Main menu')} style={{ overflowY: 'auto' }}>
      <Row onClick={() => onChangePath(path.slice(0, -1))} style={{ justifyContent: 'flex-start', gap: 4 }}>
        <BackIcon fontSize="small" />
        {t('Back')}
      </Row>
      {findSubmenu(template, path).map((item, index) => {
        // Separators may have no label, and labels can repeat, so the position is part of the key.
        const key = `${index}-${item.label}`;
        if (item.type === 'separator') return <Divider key={key} />;
        // Opening a submenu only extends the path, and the drawer stays open. From [2], a click on
        // the row at 1 gives [2, 1]. Rows without a submenu run their wrapped click, which closes
        // the drawer.
        const open = () => (item.submenu ? onChangePath([...path, index]) : item.click?.());
        return <MenuRow key={key} item={item} onClick={open} />;
      })}
    </nav>
  );
}

interface MenuRowProps extends ButtonBaseProps {
  item: MenuItemTemplate;
}

/**
 * Only an explicit false disables the row: an item that doesn't say is enabled. The other props go
 * on to the button, so a caller can add its own handlers.
 */
const MenuRow = ({ item, ...props }: MenuRowProps) => (
  <Row disabled={item.enabled === false} {...props}>
    {item.label}
    {item.submenu && <SubmenuIcon fontSize="small" />}
  </Row>
);
