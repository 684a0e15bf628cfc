import type { Project } from '@core/library';
import { useCommands } from '@editor/commands/useCommands';
import { InAppTutorialContext } from '@editor/project/InAppTutorialContext';
import { RouterContext } from '@editor/workbench/RouterContext';
import { useWorkbench } from '@editor/workbench/Workbench';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg, t } from '@foundation/i18n';
import { CompactSearchBar, type CompactSearchBarHandle } from '@ui/compactFields/CompactSearchBar';
import { EditorKeyboardHandler } from '@ui/keyboard/EditorKeyboardHandler';
import { useElementSize } from '@ui/layout/useElementSize';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { TreeView, type TreeViewHandle } from '@ui/tree/TreeView';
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

const getItemId = ({ content }: ProjectTreeItem) => content.getId();
const getItemName = ofLiving((content) => content.getName(), '');
const getItemHtmlId = ({ content }: ProjectTreeItem, index: number) => content.getHtmlId(index);
const getItemChildren = ({ children }: ProjectTreeItem) => children;
const getItemThumbnail = ofLiving((content) => content.getThumbnail(), null);
const getItemDataset = ofLiving((content) => content.getDataSet(), null);
const getItemRightButton = ({ content }: ProjectTreeItem) => content.getRightButton();
const renderRightComponent = ofLiving((content) => content.renderRightComponent(), null);
const shouldHideMenuIcon = ({ content }: ProjectTreeItem) => !content.getRootId();
const buildItemMenu = ofLiving((content) => content.buildMenuTemplate(), []);

const findItems = (items: ProjectTreeItem[], id: string): ProjectTreeItem[] =>
  items.flatMap((item) => (getItemId(item) === id ? [item] : findItems(item.children ?? [], id)));

/** Whether the tree has a row to show for the text. */
const isFound = (item: ProjectTreeItem, text: string): boolean =>
  getItemName(item).toLowerCase().includes(text.toLowerCase()) ||
  !!item.children?.some((child) => isFound(child, text));

interface ProjectManagerTreeProps {
  project: Project;
  isHidden: boolean;
}

/** The project's items, to open, create, rename, arrange and delete. */
export function ProjectManagerTree({ project, isHidden }: ProjectManagerTreeProps) {
  const { frame } = useMainFrame();
  const workbench = useWorkbench();
  const projectRevision = useMainFrameState((state) => state.projectRevision);
  const isOpen = useMainFrameState(({ isProjectManagerOpen }) => isProjectManagerOpen);
  const { currentlyRunningInAppTutorial } = useContext(InAppTutorialContext);
  const { navigateToRoute } = useContext(RouterContext);
  const isAutofocusAllowed = useAutofocusAllowed();
  const [searchText, setSearchText] = useState('');
  const { selectedItems, setSelectedItems, ...selection } = useProjectManagerSelection();
  const [sizeRef, size] = useElementSize();
  const view = useRef<TreeViewHandle<ProjectTreeItem>>(null);
  const searchBar = useRef<CompactSearchBarHandle>(null);

  const openGameDashboard = useStableCallback(() => {
    navigateToRoute('games-dashboard', {
      'game-id': project.getProjectUuid(),
      'games-dashboard-tab': 'details',
    });
    openTab(frame, { kind: 'start page' });
    frame.store.update({ isProjectManagerOpen: false });
  });
  const tree = useMemo(() => {
    const tree = new ProjectTree(project, frame, workbench, {
      getView: () => view.current,
      clearSearch: () => setSearchText(''),
      select: (id) => setSelectedItems(id ? findItems(makeProjectTreeItems(tree), id) : []),
      openGameDashboard,
    });
    return tree;
  }, [project, frame, workbench, setSelectedItems]);
  // Also rebuilt when the drawer opens: not every editor reports its changes.
  const items = useMemo(() => makeProjectTreeItems(tree), [tree, projectRevision, isOpen]);

  const autofocus = useStableCallback(() => {
    if (isAutofocusAllowed) searchBar.current?.focus();
  });
  useEffect(() => {
    if (isOpen) autofocus();
  }, [isOpen]);

  useCommands(projectManagerCommands, tree);

  const { onKeyDown } = new EditorKeyboardHandler({
    shortcutCallbacks: {
      onRename() {
        const [item] = selectedItems;
        if (item?.content.getRootId()) view.current?.renameItem(item);
      },
      onDelete: () => deleteSelection(tree, selectedItems),
      onCopy: () => copySelection(selectedItems),
      onCut: () => cutSelection(tree, selectedItems),
      onPaste: () => selectedItems[0]?.content.paste(),
      onGroupInFolder: () => groupSelectionInFolder(tree, selectedItems),
    },
  });

  return (
    <div
      style={{
        display: isHidden ? 'none' : 'flex',
        flex: 1,
        flexDirection: 'column',
        minHeight: 0,
      }}
    >
      <div style={{ display: 'flex', padding: '8px 10px' }}>
        <CompactSearchBar
          ref={searchBar}
          value={searchText}
          onChange={setSearchText}
          placeholder={msg('Search in project')}
        />
      </div>
      {!items.some((item) => isFound(item, searchText)) && (
        <EmptyMessage>{t('Nothing in the project has this name.')}</EmptyMessage>
      )}
      <div
        id="project-manager"
        ref={sizeRef}
        role="group"
        onKeyDown={onKeyDown}
        style={{ flex: 1, minHeight: 0 }}
      >
        {size && (
          <TreeView<ProjectTreeItem>
            ref={view}
            aria-label={t('Project manager')}
            height={size.height}
            items={items}
            searchText={searchText}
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
            onClickItem={({ content }) => {
              if (!selection.wasSelectingSeveral.current) content.onClick();
            }}
            onEditItem={({ content }) => content.edit()}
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
              onGetItemInside: ({ children }) => children?.[0] ?? null,
              onGetItemOutside: (item) => makeParentItem(tree, item),
            }}
            forceAllOpened={currentlyRunningInAppTutorial !== null}
            enableStickyAncestors
          />
        )}
      </div>
    </div>
  );
}
