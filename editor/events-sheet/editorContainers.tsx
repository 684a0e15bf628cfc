/** The tabs of scene events and external events. Each finds its events by name, and shows the sheet on them. */
import type { ExternalEvents, Layout, Project } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import {
  AssociatedSceneSelectorDialog,
  ChooseScenePlaceholder,
} from '@editor/workbench/AssociatedSceneSelectorDialog';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { usePreviewedLayout } from '@editor/workbench/usePreviewedLayout';
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useImperativeHandle, useMemo, useRef, useState } from 'react';
import { EventsSheet } from './EventsSheet';
import type { EventsSheetHandle } from './EventsSheetProps';

const findLayout = (project: Project | null, name: string) =>
  project?.hasLayoutNamed(name) ? project.getLayout(name) : null;

/** Exposes the sheet to the main frame. Returns the props of the sheet, or null while there is no scene. */
function useSheetProps(
  { ref, project, isActive }: EditorContainerProps,
  layout: Layout | null,
  externalEvents: ExternalEvents | null,
) {
  const sheet = useRef<EventsSheetHandle>(null);
  useImperativeHandle(ref, () => ({
    getLayout: () => (externalEvents ? null : layout),
    selectAllInsideEditor: () => sheet.current?.selectAllEvents(),
    scrollToEventPath: (path) => sheet.current?.scrollToEventPath(path),
    setGlobalSearchResults: (...results) => sheet.current?.setGlobalSearchResults(...results),
    clearGlobalSearchResults: () => sheet.current?.clearGlobalSearchResults(),
  }));
  const projectScopedContainersAccessor = useMemo(
    () => project && layout && new ProjectScopedContainersAccessor({ project, layout, externalEvents }),
    [project, layout, externalEvents],
  );
  if (!layout || !projectScopedContainersAccessor) return null;
  const events = (externalEvents ?? layout).getEvents();
  return { ref: sheet, events, projectScopedContainersAccessor, isActive };
}

export function SceneEventsEditorContainer(props: EditorContainerProps) {
  const name = props.projectItemName;
  useEditRevision(['projectItems']);
  usePreviewedLayout(props.isActive, { layoutName: name || null });
  const sheetProps = useSheetProps(props, findLayout(props.project, name), null);
  if (sheetProps) return <EventsSheet {...sheetProps} />;
  return <CenteredEmptyMessage>{t('No layout called {name} found!', { name })}</CenteredEmptyMessage>;
}

export function ExternalEventsEditorContainer(props: EditorContainerProps) {
  const { project, projectItemName: name } = props;
  const [isDialogOpen, setDialogOpen] = useState(false);
  useEditRevision(['projectItems', 'properties']);
  const externalEvents = project?.hasExternalEventsNamed(name) ? project.getExternalEvents(name) : null;
  const layout = externalEvents && findLayout(project, externalEvents.getAssociatedLayout());
  const sheetProps = useSheetProps(props, layout, externalEvents);
  if (!project || !externalEvents)
    return (
      <CenteredEmptyMessage>{t('No external events called {name} found!', { name })}</CenteredEmptyMessage>
    );

  const associate = ({ layoutName }: { layoutName: string }) => {
    setDialogOpen(false);
    edit({ kind: 'properties', place: { project, externalEvents } }, () =>
      externalEvents.setAssociatedLayout(layoutName),
    );
  };
  return (
    <>
      {sheetProps ? (
        <EventsSheet {...sheetProps} onOpenSettings={() => setDialogOpen(true)} />
      ) : (
        <ChooseScenePlaceholder
          message={t('To edit the external events, choose the scene in which it will be included')}
          onChoose={() => setDialogOpen(true)}
        />
      )}
      {isDialogOpen && (
        <AssociatedSceneSelectorDialog
          project={project}
          title={t('Configure the external events')}
          helpTexts={[
            t(
              'In order to use these external events, you still need to add a "Link" event in the events sheet of the corresponding scene',
            ),
          ]}
          layoutName={layout?.getName() ?? null}
          onChoose={associate}
          onClose={() => setDialogOpen(false)}
        />
      )}
    </>
  );
}
