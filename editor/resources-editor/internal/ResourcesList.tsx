/*
 * Shows the resources as a flat, searchable tree with thumbnails and marks for missing or
 * misplaced files. The parent holds the selection and deletes; renaming, moving and removing
 * unused resources are done here through the shared resource edits. File statuses, looked up by
 * resource name, drive the thumbnail, the row colour and the icon at the right, so the three
 * agree. Messages from removals and from the storage provider share one snackbar, where a newer
 * one replaces the older.
 */
import type { Project, Resource } from '@core/library';
import { filterResourcesByName } from '@editor/resources/filterResourcesByName';
import { getResourceIconSrc } from '@editor/resources/getResourceIconSrc';
import { linkEmbeddedResources } from '@editor/resources/linkEmbeddedResources';
import { useResourceManagementProps } from '@editor/resources/ResourceManagementContext';
import { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { useResource3DPreviewUpdates } from '@editor/resources/resource3DPreview/useResource3DPreviewUpdates';
import { moveResources, removeUnusedResources, renameResource } from '@editor/resources/resourceEdits';
import { allResourceKinds } from '@editor/resources/resourceKinds';
import type { StorageProviderResourceOperations } from '@editor/storage/StorageProvider';
import { useProjectFileState } from '@editor/workbench/useProjectFiles';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { i18n, msg, t } from '@foundation/i18n';
import { showWarningBox } from '@foundation/messageBoxes';
import { styled } from '@mui/material/styles';
import { BackgroundSurface } from '@ui/layout/BackgroundSurface';
import type { MenuItemTemplate } from '@ui/menus/MenuItemTemplate';
import { SearchBar } from '@ui/search/SearchBar';
import { MessageSnackbar } from '@ui/status/MessageSnackbar';
import { makeRowMenuItem } from '@ui/tree/rowMenuItems';
import { TreePanel, type TreePanelHandle } from '@ui/tree/TreePanel';
import type { TreeViewItem } from '@ui/tree/TreeViewItem';
import { CircleAlert, TriangleAlert } from 'lucide-react';
import { type Ref, useCallback, useImperativeHandle, useRef, useState } from 'react';
import { getFileStatusMessage } from './findResourceProblem';
import { useResourceFileStatuses } from './useResourceFileStatuses';

export interface ResourcesListHandle {
  focusList(): void;
}

interface ResourcesListProps {
  project: Project;
  /** A new array whenever one of them changed. */
  resources: Resource[];
  selectedResources: Resource[];
  onSelectResources(resources: Resource[]): void;
  onDeleteResources(resources: Resource[]): void;
  ref?: Ref<ResourcesListHandle>;
}

/**
 * The tree gets the resources themselves as items, with no wrappers, so the selection it reports
 * can be passed on as resources.
 */
type Item = Resource & TreeViewItem;
/**
 * Taken from the parameter of `informUser`, so that `setNotice` can be handed to storage providers
 * as it is.
 */
type Notice = Parameters<Parameters<StorageProviderResourceOperations>[0]['informUser']>[0];

/**
 * In milliseconds.
 */
const doubleClickMs = 500;

/**
 * Serves as both the id and the label of a row, which works only while names are unique. `rename`
 * refuses a name that is taken.
 */
const getName = ({ name }: Resource) => name;
/**
 * No resource has children, which keeps the tree flat.
 */
const getChildren = () => null;

/**
 * Null for kinds that have no picture. The caller then falls back to the icon of the kind.
 */
function getPictureUrl(project: Project, { kind, name }: Resource): string | null {
  if (kind === 'image') return ResourcesLoader.getResourceFullUrl(project, name);
  return kind === 'model3D' ? ResourcesLoader.getModel3DPreviewUrl(project, name) : null;
}

/**
 * The `data-status` values matched here are those that `getDataset` puts on the rows.
 */
const Rows = styled('div')({
  display: 'flex',
  flex: 1,
  minHeight: 0,
  overflow: 'hidden',
  '& .leafSpace': { display: 'none' },
  '& .rowContent': { gap: '8px !important', marginLeft: 4 },
  '& .fileStatus': { display: 'flex', marginLeft: 4 },
  '& [data-status="error"] :is(.itemName, .fileStatus)': { color: 'var(--theme-list-item-error-color)' },
  '& [data-status="warning"] :is(.itemName, .fileStatus)': { color: 'var(--theme-list-item-warning-color)' },
});

export function ResourcesList(props: ResourcesListProps) {
  const { project, resources, selectedResources, onSelectResources, onDeleteResources } = props;
  const { getStorageProviderResourceOperations } = useResourceManagementProps();
  const { fileMetadata } = useProjectFileState();
  const tree = useRef<TreePanelHandle>(null);
  const [notice, setNotice] = useState<Notice | null>(null);
  const statuses = useResourceFileStatuses(project, resources);
  // Rebuilt on each render, but reads the ref only when called, so it reaches the tree that is
  // mounted then.
  useImperativeHandle(props.ref, () => ({ focusList: () => tree.current?.focus() }));

  const lastSelectionTime = useRef(0);
  // Clicking the only selected row again deselects it, unless the click follows the last one
  // closely. With A unselected, a click at 1000 ms selects it, one at 1200 ms counts as a double
  // click and keeps it, and one at 2000 ms is 800 ms later and empties the selection.
  const select = (selection: Resource[]) => {
    // The second click of a double click isn't meant to take back the first.
    const isDoubleClick = performance.now() - lastSelectionTime.current < doubleClickMs;
    // Updated on every call, even within a double click, so a quick third click doesn't deselect
    // either.
    lastSelectionTime.current = performance.now();
    const isOnlyOneAgain =
      !isDoubleClick &&
      selection.length === 1 &&
      selectedResources.length === 1 &&
      selection[0] === selectedResources[0];
    onSelectResources(isOnlyOneAgain ? [] : selection);
  };

  // Names identify resources, so a second one with the same name is turned down and the resource
  // keeps its own.
  const rename = (resource: Resource, newName: string) => {
    if (project.getResourcesManager().hasResource(newName))
      showWarningBox(t('Another resource with this name already exists'), { delayToNextTick: true });
    else renameResource(project, resource, newName);
  };

  const removeUnused = async (kinds: string[]) => {
    // Must finish before the removal, which would otherwise judge what is unused without these
    // links.
    await linkEmbeddedResources(project);
    // The project may have been closed during the wait, and a deleted one must not be touched.
    if (!project.isAlive) return;
    // Zero is reported too, so that the command never ends without an answer.
    const count = removeUnusedResources(project, kinds);
    setNotice({
      message: t(
        '{count, plural, =0 {There are no unused resources to remove.} one {# unused resource was removed.} other {# unused resources were removed.}}',
        { count },
      ),
    });
  };

  const buildMenuTemplate = (resource: Resource): MenuItemTemplate[] => {
    const selectedResourcesCount = selectedResources.length;
    // A row within a multiple selection gets a menu for the whole selection, with deletion only. A
    // row outside it gets the full menu, which acts on that row and not on the selection.
    if (selectedResourcesCount > 1 && selectedResources.includes(resource))
      return [
        {
          label: t('Delete {selectedResourcesCount} resources', { selectedResourcesCount }),
          click: () => onDeleteResources(selectedResources),
        },
      ];
    // Falsy without file metadata or when the provider offers no operations. The menu then ends
    // without a trailing separator.
    const storageActions =
      fileMetadata &&
      getStorageProviderResourceOperations()?.({
        project,
        fileMetadata,
        resource,
        i18n,
        informUser: setNotice,
      });
    return [
      makeRowMenuItem('rename', () => tree.current?.reveal(resource.name, { rename: true })),
      makeRowMenuItem('delete', () => onDeleteResources([resource])),
      { type: 'separator' },
      {
        label: t('Remove unused...'),
        submenu: [
          ...allResourceKinds.map(({ kind, displayName }) => ({
            label: i18n._(displayName),
            click: () => removeUnused([kind]),
          })),
          {
            label: t('Resources (any kind)'),
            // Passes all kinds in one call, so the user gets one total and not a message for each
            // kind.
            click: () => removeUnused(allResourceKinds.map(({ kind }) => kind)),
          },
        ],
      },
      ...(storageActions ? [{ type: 'separator' } as const, ...storageActions] : []),
    ];
  };

  // A missing file gets the icon of its kind at once, as its picture couldn't load. A file outside
  // the project folder only has a warning, so its picture is still shown. The callback changes
  // with `statuses`, which lets the tree draw the thumbnails anew.
  const getThumbnail = useCallback(
    (resource: Resource) =>
      (statuses.get(resource.name) !== 'error' && getPictureUrl(project, resource)) ||
      getResourceIconSrc(resource),
    [project, statuses],
  );
  // A finished 3D preview changes a thumbnail without changing any prop of the tree, so the rows
  // have to be redrawn explicitly.
  useResource3DPreviewUpdates(useStableCallback(() => tree.current?.forceUpdateList()));
  // An empty status matches neither colour rule, so rows without a problem keep the normal colour.
  const getDataset = useCallback(({ name }: Resource) => ({ status: statuses.get(name) ?? '' }), [statuses]);
  const renderStatus = useCallback(
    ({ name }: Resource) => {
      const status = statuses.get(name);
      // No status means either no problem or none known yet.
      if (!status) return null;
      const Icon = status === 'error' ? CircleAlert : TriangleAlert;
      return (
        <span className="fileStatus" title={getFileStatusMessage(status)}>
          <Icon size={16} />
        </span>
      );
    },
    [statuses],
  );

  return (
    <BackgroundSurface>
      <Rows>
        <TreePanel<Item>
          ref={tree}
          aria-label={t('Resources')}
          SearchBar={SearchBar}
          searchPlaceholder={msg('Search resources')}
          notFoundMessage={t('Could not find any resources matching your search.')}
          items={resources}
          getItemId={getName}
          getItemName={getName}
          getItemChildren={getChildren}
          getItemThumbnail={getThumbnail}
          getItemDataset={getDataset}
          renderRightComponent={renderStatus}
          multiSelect
          selectedItems={selectedResources}
          onSelectItems={select}
          getShortcuts={(searchText) => ({
            // Deletes the whole selection; an empty one is ignored by the parent.
            onDelete: () => onDeleteResources(selectedResources),
            // Selects only what the search leaves visible, so a following deletion doesn't reach
            // hidden rows. This and the next shortcut bypass `select`, so they can't be taken for
            // a repeated click.
            onSelectAll: () => onSelectResources(filterResourcesByName(resources, searchText)),
            onDeselectAll: () => onSelectResources([]),
          })}
          onRenameItem={rename}
          buildMenuTemplate={buildMenuTemplate}
          dragAndDropType="VN_RESOURCE"
          onMoveSelectionToItem={(target, position) =>
            moveResources(project, selectedResources, target, position === 'before' ? 'before' : 'after')
          }
        />
      </Rows>
      {notice && <MessageSnackbar visible duration={7000} hide={() => setNotice(null)} {...notice} />}
    </BackgroundSurface>
  );
}
