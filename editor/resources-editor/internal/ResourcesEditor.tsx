/*
 * Joins the toolbar, the resource list and the properties panel in a mosaic of panes, and owns the
 * selection they share. The list reports what is selected, the panel and the toolbar receive it
 * filtered to resources that still exist. Deletions from the toolbar and from the list go through
 * one function, which asks first, removes, and then selects a neighbour. The resources are read
 * again whenever their revision changes.
 */
import type { Project, Resource } from '@core/library';
import { getAllResources } from '@editor/resources/getAllResources';
import { removeResources } from '@editor/resources/resourceEdits';
import { useResourcesRevision } from '@editor/resources/useResourcesRevision';
import { EditorToolbar } from '@editor/workbench/EditorToolbar';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { msg } from '@foundation/i18n';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import {
  type EditorMosaicNode,
  EditorPanesMosaic,
  type EditorPanesMosaicHandle,
} from '@ui/mosaic/EditorPanesMosaic';
import { useSavedMosaicLayout } from '@ui/mosaic/useSavedMosaicLayout';
import { useMemo, useRef, useState } from 'react';
import { ResourcePropertiesEditor } from './ResourcePropertiesEditor';
import { ResourcesEditorToolbar } from './ResourcesEditorToolbar';
import { ResourcesList, type ResourcesListHandle } from './ResourcesList';

const layoutName = 'resources-editor';
/**
 * The properties take the left 66 percent of the width and the list the rest.
 */
const defaultLayout: EditorMosaicNode = {
  direction: 'row',
  first: 'properties',
  second: 'resources-list',
  splitPercentage: 66,
};

export function ResourcesEditor({ project }: { project: Project }) {
  const savedLayout = useSavedMosaicLayout(layoutName, defaultLayout);
  const { showConfirmation } = useAlertDialogs();
  const mosaic = useRef<EditorPanesMosaicHandle>(null);
  const list = useRef<ResourcesListHandle>(null);
  const revision = useResourcesRevision();
  // `revision` isn't read inside, but it must stay a dependency: it gives a new array after a
  // change, and the list relies on that to notice changes within resources.
  const resources = useMemo(() => getAllResources(project.getResourcesManager()), [project, revision]);

  // Only mirrors the mosaic, for the toolbar button. The mosaic decides which panes are open and
  // `onOpenedEditorsChanged` copies that here.
  const [isPropertiesShown, setPropertiesShown] = useState(false);
  // May still hold removed resources. Use `selectedResources` instead, since removed objects must
  // not be read.
  const [selection, setSelection] = useState<Resource[]>([]);
  // Resources can be removed from anywhere.
  const selectedResources = useMemo(() => selection.filter(({ isAlive }) => isAlive), [selection, revision]);

  // Everything after the question works with the list as it was when the deletion was asked for,
  // since this call keeps the values of its render.
  const deleteResources = useStableCallback(async (deleted: Resource[]) => {
    const resourcesCount = deleted.length;
    if (resourcesCount === 0) return;
    const isConfirmed = await showConfirmation(
      resourcesCount > 1
        ? {
            title: msg('Remove resources'),
            message: msg(
              "Are you sure you want to remove these {resourcesCount} resources? This can't be undone.",
              {
                resourcesCount,
              },
            ),
          }
        : {
            title: msg('Remove resource'),
            message: msg("Are you sure you want to remove this resource? This can't be undone."),
          },
    );
    if (!isConfirmed) return;
    const deletedSet = new Set(deleted);
    // The place of the topmost deleted row, taken before the removal so that the selection can
    // stay near it.
    const position = resources.findIndex((resource) => deletedSet.has(resource));
    // An agent may have removed some while the question was open.
    removeResources(
      project,
      deleted.filter(({ isAlive }) => isAlive).map(({ name }) => name),
    );
    // Read directly, because `resources` still holds the list from before the removal.
    const remaining = getAllResources(project.getResourcesManager());
    // Deleting B and C from A, B, C, D gives position 1, and the rest is A, D, so D is selected.
    // Deleting D alone gives position 3, which is past the end, so the last one, C, is selected.
    // When nothing remains the selection becomes empty.
    const next = remaining[position] ?? remaining.at(-1);
    setSelection(next ? [next] : []);
    // The confirmation took the focus. Giving it back lets the keyboard go on from the new
    // selection.
    list.current?.focusList();
  });

  return (
    <>
      <EditorToolbar>
        <ResourcesEditorToolbar
          project={project}
          isPropertiesShown={isPropertiesShown}
          onToggleProperties={() => mosaic.current?.toggleEditor('properties', 'left')}
          canDelete={selectedResources.length > 0}
          onDelete={() => deleteResources(selectedResources)}
        />
      </EditorToolbar>
      <EditorPanesMosaic
        ref={mosaic}
        centralNodeId="resources-list"
        {...savedLayout}
        onOpenedEditorsChanged={() =>
          setPropertiesShown(!!mosaic.current?.getOpenedEditorNames().includes('properties'))
        }
        editors={{
          properties: {
            title: msg('Properties'),
            renderEditor: () => <ResourcePropertiesEditor project={project} resources={selectedResources} />,
          },
          'resources-list': {
            noTitleBar: true,
            renderEditor: () => (
              <ResourcesList
                ref={list}
                project={project}
                resources={resources}
                selectedResources={selectedResources}
                onSelectResources={setSelection}
                onDeleteResources={deleteResources}
              />
            ),
          },
        }}
      />
    </>
  );
}
