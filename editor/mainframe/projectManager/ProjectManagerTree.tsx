/*
 * Shows a project as rows in a TreePanel and hands what the user does there to a ProjectTree,
 * directly or through the bulk actions and the content of a row. The rows are made from the
 * project by makeProjectTreeItems and made again when the project revision changes or the drawer
 * opens. The selection and the handle of the panel live in the component. The ProjectTree reaches
 * them through the screen object it is given, so that an item it has just made can be selected and
 * renamed.
 */
import type { Project } from '@core/library';
import { useCommands } from '@editor/commands/useCommands';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useWorkbench } from '@editor/workbench/Workbench';
import { useDebouncedCallback } from '@foundation/hooks/useDebouncedCallback';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
import { useAutofocusAllowed } from '@ui/window/useScreenType';
import { useContext, useEffect, useMemo, useRef, useState } from 'react';
import { projectManagerCommands } from '../commands/projectManagerCommands';
import { openTab } from '../navigation/openProjectItems';
import { useMainFrame, useMainFrameState } from '../state/MainFrameContext';
import {
  buildBulkMenuTemplate,
  copySelection,
  cutSelection,
  deleteSelection,
  dropSelection,
  groupSelectionInFolder,
} from './bulkActions';
import { makeParentItem, makeProjectTreeItems } from './makeProjectTreeItems';
import { ProjectTree } from './ProjectTree';
import type { ProjectTreeItem, ProjectTreeItemContent } from './rows/ProjectTreeItem';
import { canDropSelection } from './selection';
import { useProjectManagerSelection } from './useProjectManagerSelection';

/** Something else may have deleted an item since its row was made. */
const ofLiving =
  <Value,>(read: (content: ProjectTreeItemContent) => Value, otherwise: Value) =>
  ({ content }: ProjectTreeItem): Value =>
    content.isAlive() ? read(content) : otherwise;

/**
 * Asked without the check for life, unlike the name: rows are told apart by their id even when an
 * item is gone.
 */
const getItemId = ({ content }: ProjectTreeItem) => content.getId();
const getItemName = ofLiving((content) => content.getName(), '');
const getItemHtmlId = ({ content }: ProjectTreeItem, index: number) => content.getHtmlId(index);
const getItemChildren = ({ children }: ProjectTreeItem) => children;
const getItemThumbnail = ofLiving((content) => content.getThumbnail(), null);
const getItemDataset = ofLiving((content) => content.getDataSet(), null);
const getItemRightButton = ({ content }: ProjectTreeItem) => content.getRightButton();
const renderRightComponent = ofLiving((content) => content.renderRightComponent(), null);
/**
 * Rows without a root id get no menu icon. The same test decides below whether a row can be
 * renamed.
 */
const shouldHideMenuIcon = ({ content }: ProjectTreeItem) => !content.getRootId();
/**
 * The row of a deleted item gets an empty menu.
 */
const buildItemMenu = ofLiving((content) => content.buildMenuTemplate(), []);

/**
 * Goes through the rows depth first and does not look inside a row that matches. An unknown id
 * gives an empty list, which clears the selection when it comes from select.
 */
const findItems = (items: ProjectTreeItem[], id: string): ProjectTreeItem[] =>
  items.flatMap((item) => (getItemId(item) === id ? [item] : findItems(item.children ?? [], id)));

/** In milliseconds. */
const doubleClickTime = 250;

/**
 * A hidden tree stays mounted with display none, so its selection and its ProjectTree survive
 * until it is shown again.
 */
interface ProjectManagerTreeProps {
  project: Project;
  isHidden: boolean;
}

/** The project's items, to open, create, rename, arrange and delete. */
export function ProjectManagerTree({ project, isHidden }: ProjectManagerTreeProps) {
  const { frame } = useMainFrame();
  const workbench = useWorkbench();
  // Edits change the project in place, so the object itself cannot tell React that the rows are
  // out of date. This number does.
  const projectRevision = useMainFrameState((state) => state.projectRevision);
  const isOpen = useMainFrameState(({ isProjectManagerOpen }) => isProjectManagerOpen);
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const { navigateToRoute } = useContext(RouterContext);
  const isAutofocusAllowed = useAutofocusAllowed();
  const { selectedItems, setSelectedItems, ...selection } = useProjectManagerSelection();
  // Null until the panel is mounted, hence the optional calls on it.
  const view = useRef<TreePanelHandle>(null);

  const openGameDashboard = useStableCallback(() => {
    navigateToRoute('games-dashboard', {
      'game-id': project.getProjectUuid(),
      'games-dashboard-tab': 'details',
    });
    openTab(frame, { kind: 'start page' });
    frame.store.update({ isProjectManagerOpen: false });
  });
  // One ProjectTree is kept from render to render, since it remembers the extension that was
  // opened last. The select function names the tree inside its own construction, which works
  // because it runs only later. It makes fresh rows instead of using items: an item that was just
  // added is not among the rows of the last render.
  const tree = useMemo(() => {
    const tree = new ProjectTree(project, frame, workbench, {
      reveal: (id, options) => view.current?.reveal(id, options),
      drawAttentionTo: (id) => view.current?.drawAttentionTo(id),
      select: (id) => setSelectedItems(id ? findItems(makeProjectTreeItems(tree), id) : []),
      openGameDashboard,
    });
    return tree;
  }, [project, frame, workbench, setSelectedItems]);
  // The rows are rebuilt when the drawer opens, too: not every editor reports its changes. They stay when it closes,
  // since an editor is then opening.
  const [drawer, setDrawer] = useState({ isOpen, openings: 0 });
  // Setting state while rendering makes React render again at once, and the condition is then
  // false, so this does not loop. The count grows on opening alone: closed at 0, opened gives 1,
  // closed stays at 1, opened again gives 2.
  if (drawer.isOpen !== isOpen) setDrawer({ isOpen, openings: drawer.openings + Number(isOpen) });
  // The last two dependencies are not read inside. They are there to force new rows, and removing
  // them would leave old ones on the screen.
  const items = useMemo(() => makeProjectTreeItems(tree), [tree, projectRevision, drawer.openings]);

  // A stable callback keeps the permission out of the effect below: the search bar takes the focus
  // when the drawer opens, not when the permission changes while it is open.
  const autofocus = useStableCallback(() => {
    if (isAutofocusAllowed) view.current?.focusSearchBar();
  });
  useEffect(() => {
    if (isOpen) autofocus();
  }, [isOpen]);

  useCommands(projectManagerCommands, tree);

  // The second click of a double click must not reach what is below.
  const finishClick = useDebouncedCallback(
    (content: ProjectTreeItemContent) => content.edit(),
    doubleClickTime,
  );

  return (
    <div style={{ display: isHidden ? 'none' : 'flex', flex: 1, minHeight: 0 }}>
      <TreePanel<ProjectTreeItem>
        ref={view}
        id="project-manager"
        aria-label={t('Project manager')}
        searchPlaceholder={msg('Search in project')}
        notFoundMessage={t('Nothing in the project has this name.')}
        items={items}
        getItemId={getItemId}
        getItemName={getItemName}
        getItemHtmlId={getItemHtmlId}
        getItemChildren={getItemChildren}
        getItemThumbnail={getItemThumbnail}
        getItemDataset={getItemDataset}
        getItemRightButton={getItemRightButton}
        renderRightComponent={renderRightComponent}
        shouldHideMenuIcon={shouldHideMenuIcon}
        buildMenuTemplate={(item) =>
          selectedItems.length > 1 &&
          selectedItems.some((selected) => getItemId(selected) === getItemId(item))
            ? buildBulkMenuTemplate(tree, selectedItems)
            : buildItemMenu(item)
        }
        onClickItem={({ content }, isByKeyboard) => {
          // A click that served to select several rows opens nothing, neither now nor after the
          // delay.
          if (selection.wasSelectingSeveral.current) return;
          // This runs at the first click, while edit waits for 250 ms without another one. A
          // double click therefore calls onClick twice and edit once.
          content.onClick();
          // The keys go on in the tree.
          if (!isByKeyboard) finishClick(content);
        }}
        onEditItem={({ content }) => content.edit()}
        getShortcuts={() => ({
          onRename() {
            // Of several selected rows, the first is renamed. With none, nothing happens.
            const [item] = selectedItems;
            if (item) view.current?.reveal(getItemId(item), { rename: true });
          },
          onDelete: () => deleteSelection(tree, selectedItems),
          onCopy: () => copySelection(selectedItems),
          onCut: () => cutSelection(tree, selectedItems),
          // The first selected row decides where the clipboard goes.
          onPaste: () => selectedItems[0]?.content.paste(),
          onGroupInFolder: () => groupSelectionInFolder(tree, selectedItems),
        })}
        canRenameItem={({ content }) => !!content.getRootId()}
        onRenameItem={({ content }, newName) => content.rename(newName)}
        multiSelect
        selectedItems={selectedItems}
        onSelectItems={selection.onSelectItems}
        onCollapseItem={selection.onCollapseItem}
        canMoveSelectionToItem={(target) => canDropSelection(selectedItems, target)}
        onMoveSelectionToItem={(target, where) => dropSelection(tree, selectedItems, target, where)}
        dragAndDropType="VN_EXTENSION_ITEM"
        forceDefaultDraggingPreview
        initiallyOpenedNodeIds={items.map(getItemId)}
        arrowKeyNavigationProps={{
          // Null tells the panel that there is nothing to enter, for a leaf as for an empty
          // folder.
          onGetItemInside: ({ children }) => children?.[0] ?? null,
          // The parent is made anew and is not the same object as the row in items, so the two can
          // be matched by id but not by reference.
          onGetItemOutside: (item) => makeParentItem(tree, item),
        }}
        forceAllOpened={currentlyRunningInAppTutorial !== null}
        enableStickyAncestors
      />
    </div>
  );
}
