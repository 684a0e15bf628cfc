/** The three kinds of tabs that edit instances. Each finds its target by name, and shows the scene editor on it. */
import type { Project } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { parseObjectTypeWithVariant } from '@editor/project/objects/objectTypeWithVariant';
import {
  AssociatedSceneSelectorDialog,
  ChooseScenePlaceholder,
} from '@editor/workbench/AssociatedSceneSelectorDialog';
import type { EditorContainerProps } from '@editor/workbench/EditorContainerProps';
import { usePreviewedLayout } from '@editor/workbench/usePreviewedLayout';
import { usePreviews } from '@editor/workbench/usePreviews';
import { t } from '@foundation/i18n';
import { CenteredEmptyMessage } from '@ui/status/EmptyMessage';
import { useState } from 'react';
import { DrawingSurface } from '../canvas/internal/rendering/DrawingSurface';
import { makeLayoutTarget, makeVariantTarget, type SceneTarget } from '../model/SceneTarget';
import { SceneEditorView } from '../SceneEditorView';

export const prepareCanvas = (): void => DrawingSurface.prepare();

/** A target that was replaced, or associated with another scene, gets a new editor with a new history. */
const getKey = ({ initialInstances, objectsContainer }: SceneTarget) =>
  `${initialInstances.ptr} ${objectsContainer.ptr}`;

const findLayout = (project: Project | null, name: string) =>
  project?.hasLayoutNamed(name) ? project.getLayout(name) : null;

export function SceneEditorContainer(props: EditorContainerProps) {
  const { project, projectItemName: name } = props;
  useEditRevision(['projectItems']);
  usePreviewedLayout(props.isActive, { layoutName: name || null });
  const layout = findLayout(project, name);
  if (!project || !layout)
    return <CenteredEmptyMessage>{t('No layout called {name} found!', { name })}</CenteredEmptyMessage>;
  const target = makeLayoutTarget(project, layout);
  return <SceneEditorView key={getKey(target)} {...props} target={target} />;
}

export function ExternalLayoutEditorContainer(props: EditorContainerProps) {
  const { project, projectItemName: name } = props;
  const { onExternalLayoutAssociationChanged } = usePreviews();
  const [isDialogOpen, setDialogOpen] = useState(false);
  useEditRevision(['projectItems', 'properties']);
  const externalLayout = project?.hasExternalLayoutNamed(name) ? project.getExternalLayout(name) : null;
  const layout = externalLayout && findLayout(project, externalLayout.getAssociatedLayout());
  const layoutName = layout?.getName() ?? null;
  // It can't be played without a scene.
  usePreviewedLayout(props.isActive, { layoutName, externalLayoutName: layout && name });
  if (!project || !externalLayout)
    return (
      <CenteredEmptyMessage>{t('No external layout called {name} found!', { name })}</CenteredEmptyMessage>
    );

  const saveExternalProperties = (choice: { layoutName: string }) => {
    setDialogOpen(false);
    edit({ kind: 'properties', place: { project, externalLayout } }, () =>
      externalLayout.setAssociatedLayout(choice.layoutName),
    );
    onExternalLayoutAssociationChanged();
  };
  const target = layout && makeLayoutTarget(project, layout, externalLayout);
  return (
    <>
      {target ? (
        <SceneEditorView
          key={getKey(target)}
          {...props}
          target={target}
          onOpenMoreSettings={() => setDialogOpen(true)}
        />
      ) : (
        <ChooseScenePlaceholder
          message={t('To edit the external layout, choose the scene in which it will be included')}
          onChoose={() => setDialogOpen(true)}
        />
      )}
      {isDialogOpen && (
        <AssociatedSceneSelectorDialog
          project={project}
          title={t('Configure the external layout')}
          helpTexts={[
            t(
              'In order to see your objects in the scene, you need to add an action "Create objects from external layout" in your events sheet.',
            ),
            t(
              'You can also launch a preview from this external layout, but remember that it will still create objects from the scene, as well as trigger its events. Make sure to disable any action loading the external layout before doing so to avoid having duplicate objects!',
            ),
          ]}
          layoutName={layoutName}
          onChoose={saveExternalProperties}
          onClose={() => setDialogOpen(false)}
        />
      )}
    </>
  );
}

export function CustomObjectEditorContainer(props: EditorContainerProps) {
  const { project } = props;
  const { extensionName, objectName, variantName } = parseObjectTypeWithVariant(props.projectItemName);
  const type = `${extensionName}::${objectName}`;
  useEditRevision(['extensions']);
  usePreviewedLayout(props.isActive, {
    eventsBasedObjectType: type,
    eventsBasedObjectVariantName: variantName,
  });
  const object = project?.findEventsBasedObject(type);
  if (!project || !object) return null;
  const variants = object.getVariants();
  const variant = variants.hasVariantNamed(variantName)
    ? variants.getVariant(variantName)
    : object.getDefaultVariant();
  const target = makeVariantTarget(
    project,
    project.getEventsFunctionsExtension(extensionName),
    object,
    variant,
  );
  return <SceneEditorView key={getKey(target)} {...props} target={target} />;
}
