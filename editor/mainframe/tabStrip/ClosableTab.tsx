/*
 * Draws one tab of the strip, with its icon, label, close button, tooltip and context menu. It
 * changes no tabs itself: clicks, keys and menu entries end in callbacks of the strip, which owns
 * the list and the selection. Its own state is only whether the label is cut off, measured when
 * the pointer enters. The menu opens by right click or long touch through the same function.
 */
import type { Project } from '@core/library';
import { useLongTouch } from '@foundation/hooks/useLongTouch';
import { i18n, t } from '@foundation/i18n';
import { dataObjectToProps } from '@foundation/text/dataObjectToProps';
import { styled } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { longTouchMenuDelay } from '@ui/dragAndDrop/touchDrag';
import { CloseIcon } from '@ui/icons/icons';
import { middleMouseButton } from '@ui/keyboard/EditorKeyboardHandler';
import { keepFocusInTabPanel } from '@ui/keyboard/keepFocusInEditor';
import { ContextMenu, type ContextMenuHandle } from '@ui/menus/ContextMenu';
import type { MenuBuilder } from '@ui/menus/MenuItemTemplate';
import { type MouseEvent, useRef, useState } from 'react';
import { canPopOut, type EditorTab, isClosable } from '../EditorTabsState';
import { editorKindRegistry, getEditorTabLabel } from '../editorKindRegistry';
import { EditorTabIcon } from './EditorTabIcon';
import { EditorTabTooltip } from './EditorTabTooltip';

/**
 * No callback is told which tab it is for, so the strip has to bind a set of them to each tab.
 */
export interface EditorTabCallbacks {
  onClick: () => void;
  onClose: () => void;
  onCloseOthers: () => void;
  onCloseAll: () => void;
  onPopOut: () => void;
}

interface ClosableTabProps extends EditorTabCallbacks {
  tab: EditorTab;
  project: Project | null;
  isSelected: boolean;
}

/**
 * Shared by the styles and the button, which must agree for the button to show on hover.
 */
const closeButtonClass = 'close';

/**
 * The close button shrinks a million times as readily as the label: in a tab that is 10 pixels too
 * narrow, practically all 10 come off the button. Hovering gives it its 18 pixels back. On the
 * selected tab it is visible all the time but still gives way, except on devices that can't hover.
 * Tabs with only an icon get a narrower padding, 7 instead of 9.
 */
const Container = styled('div')({
  display: 'flex',
  alignItems: 'stretch',
  minWidth: 0,
  height: '100%',
  borderRadius: 6,
  color: 'var(--theme-closable-tabs-default-color)',
  transition: 'background-color 0.1s',
  '&:hover': { backgroundColor: 'color-mix(in srgb, currentColor 8%, transparent)' },
  '&.selected': {
    color: 'var(--theme-closable-tabs-selected-color)',
    backgroundColor: 'var(--theme-closable-tabs-selected-background-color)',
    boxShadow: 'inset 0 0 0 1px var(--theme-closable-tabs-selected-border-color)',
  },
  '& button': {
    display: 'flex',
    alignItems: 'center',
    padding: 0,
    border: 0,
    borderRadius: 'inherit',
    background: 'none',
    color: 'inherit',
    font: 'inherit',
    cursor: 'default',
    '&:focus-visible': { outline: '2px solid var(--theme-secondary-color)', outlineOffset: -2 },
  },
  '& [role="tab"]': { gap: 6, minWidth: 0, paddingInline: 9, fontSize: 13 },
  '& [role="tab"]:has(> :only-child)': { paddingInline: 7 },
  '& .icon': { display: 'flex', flexShrink: 0, fontSize: 16 },
  [`& .${closeButtonClass}`]: {
    // Until hovered, a long label uses its space.
    flexShrink: 1e6,
    minWidth: 0,
    overflow: 'hidden',
    alignSelf: 'center',
    justifyContent: 'center',
    width: 18,
    height: 18,
    marginLeft: -4,
    marginRight: 6,
    borderRadius: 4,
    fontSize: 13,
    opacity: 0,
    '&:hover': { backgroundColor: 'color-mix(in srgb, currentColor 16%, transparent)' },
  },
  [`&:hover .${closeButtonClass}`]: { flexShrink: 0, opacity: 1 },
  [`&.selected .${closeButtonClass}`]: { opacity: 1, '@media (hover: none)': { flexShrink: 0 } },
});

/** Relied on by tutorials, which point at tabs. */
export const getEditorTabElementId = ({ key }: EditorTab): string => `tab-${key.replace(/\s/g, '-')}`;

/**
 * Gives the data attributes of scene tabs: the events of "Level 1" get that scene and the type
 * "layout-events". For other kinds the result is false, which the caller turns into null.
 */
const getTabData = ({ kind, projectItemName }: EditorTab) =>
  (kind === 'layout' || kind === 'layout events') && {
    scene: projectItemName,
    type: kind.replace(' ', '-'),
  };

export function ClosableTab({ tab, project, isSelected, ...callbacks }: ClosableTabProps) {
  const contextMenu = useRef<ContextMenuHandle>(null);
  const labelElement = useRef<HTMLSpanElement>(null);
  // Keeps the result of the last measurement until the pointer enters again.
  const [isLabelCut, setIsLabelCut] = useState(false);
  // Names the tab for screen readers if it has no label to show.
  const { kindLabel } = editorKindRegistry[tab.kind];
  const label = getEditorTabLabel(tab);
  // Guards each way to close this tab: the menu entry, the middle button, the Delete key and the
  // close button. The entries for closing others or all stay enabled, as they concern more than
  // this tab.
  const closable = isClosable(tab);
  // Made from the key with whitespace replaced, so a key "layout Level 1" gives
  // "tab-layout-Level-1". The tab's own id is something else: it names the panel in aria-controls.
  const id = getEditorTabElementId(tab);

  // The entry for a separate window is missing if the tab can't be closed, and disabled if it can
  // be closed but not popped out.
  const buildMenu: MenuBuilder = () => [
    { label: t('Close'), click: callbacks.onClose, enabled: closable },
    { label: t('Close others'), click: callbacks.onCloseOthers },
    { label: t('Close all'), click: callbacks.onCloseAll },
    ...(closable
      ? [
          { type: 'separator' as const },
          {
            label: t('Pop out in a separate window (beta)'),
            click: callbacks.onPopOut,
            enabled: canPopOut(tab),
          },
        ]
      : []),
  ];
  // Needs nothing but coordinates, so a mouse event and a long touch both fit.
  const openMenu = ({ clientX, clientY }: { clientX: number; clientY: number }) =>
    contextMenu.current?.open(clientX, clientY);
  // These props are spread after the container's own handlers, so one of the same name would
  // replace the handler written there.
  const { contextMenuProps } = useLongTouch(openMenu, { context: 'editor-tab', delay: longTouchMenuDelay });

  return (
    <>
      <Tooltip
        id="tabs-titlebar-tooltip"
        // The tooltip only shows what doesn't fit on the tab.
        title={isLabelCut ? <EditorTabTooltip tab={tab} /> : ''}
        describeChild
        placement="bottom-start"
        enterDelay={500}
        enterNextDelay={100}
        leaveDelay={50}
        disableTouchListener
      >
        <Container
          id={id}
          role="presentation"
          className={isSelected ? 'selected' : undefined}
          onPointerEnter={() => {
            // Measured on entry, because the room for a label changes with the width of the strip.
            // Text 140 pixels wide in a space of 90 counts as cut. Without a label there is no
            // element, and the result is false.
            const element = labelElement.current;
            setIsLabelCut(!!element && element.scrollWidth > element.clientWidth);
          }}
          onContextMenu={(event: MouseEvent) => {
            // Keeps the browser's own menu from opening as well.
            event.preventDefault();
            openMenu(event);
          }}
          onAuxClick={({ button }: MouseEvent) => {
            // The event also fires for the right button, which must not close the tab, hence the
            // check.
            if (button === middleMouseButton && closable) callbacks.onClose();
          }}
          {...contextMenuProps}
        >
          <button
            type="button"
            role="tab"
            id={`${id}-button`}
            aria-selected={isSelected}
            aria-label={label === undefined && kindLabel ? i18n._(kindLabel) : undefined}
            aria-controls={tab.id}
            tabIndex={isSelected ? 0 : -1}
            data-active={isSelected || undefined}
            {...dataObjectToProps(getTabData(tab) || null)}
            onMouseDown={keepFocusInTabPanel}
            onClick={(event) => {
              // Enter leads into the editor, which leaves the focus to the strip while the arrow keys go through it.
              if (!isSelected) event.currentTarget.blur();
              // Also called for the selected tab, whose button keeps the focus.
              callbacks.onClick();
            }}
            onKeyDown={({ key }) => {
              if (key === 'Delete' && closable) callbacks.onClose();
            }}
          >
            <span className="icon">
              <EditorTabIcon tab={tab} project={project} isSelected={isSelected} />
            </span>
            {label !== undefined && (
              <span ref={labelElement} className="text-ellipsis">
                {label}
              </span>
            )}
          </button>
          {closable && (
            // The keyboard closes the tab with "Delete".
            <button
              type="button"
              aria-hidden
              tabIndex={-1}
              className={closeButtonClass}
              onClick={callbacks.onClose}
            >
              <CloseIcon fontSize="inherit" />
            </button>
          )}
        </Container>
      </Tooltip>
      <ContextMenu ref={contextMenu} buildMenuTemplate={buildMenu} />
    </>
  );
}
