/*
 * Edits a scene in the side panel: its own settings, the data its behaviors share across the
 * scene, and its variables. Fields write straight to the scene or to a behavior's shared data, and
 * reportEdit then announces the change. Variables take a longer path: refactor compares them with
 * an earlier snapshot and, when names changed, updates the project inside an edit. One panel state
 * serves the scroll view and the folding of the three sections.
 */
import type { BehaviorsSharedData, Layout, SerializerElement } from '@core/library';
import { getBehaviorMetadata } from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import { followVariables, getChangedNames } from '@editor/project/followVariables';
import {
  getBackgroundColor,
  resourcesPreloadingChoices,
  resourcesUnloadingChoices,
  setBackgroundColor,
} from '@editor/project/sceneSettings';
import { CompactPropertiesEditorByVisibility } from '@editor/properties/compact/CompactPropertiesEditor';
import type { Schema } from '@editor/properties/schema/PropertiesEditorField';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { makeSceneVariablesTab } from '@editor/variables/dialogs/variablesTabs';
import { t } from '@foundation/i18n';
import { LargeSpacer } from '@ui/layout/Spacer';
import { useMemo } from 'react';
import { useSceneEditor } from '../../model/useSceneEditor';
import { openSceneVariables } from '../../operations/sceneSettings';
import { SceneIcon } from './icons';
import { FoldableItemPanel, FoldableSection } from './sections/FoldableSection';
import {
  accessProperties,
  BehaviorIcon,
  choiceField,
  Hint,
  PanelHeader,
  PanelScrollView,
  TextWithHelpLink,
} from './sections/PanelParts';
import { usePanelState } from './sections/usePanelState';
import { VariablesSection } from './sections/VariablesSection';

/**
 * A function and not a constant, because the two choice fields take their label already
 * translated. Building the list at render time gives them the language in use then. Fields marked
 * "advanced" are left to the editor by visibility, which receives the same list.
 */
const buildSceneSchema = (): Schema<Layout> => [
  {
    name: 'BackgroundColor',
    valueType: 'color',
    getLabel: () => t('Background color'),
    getValue: getBackgroundColor,
    setValue: setBackgroundColor,
  },
  {
    name: 'ShouldStopSoundsOnStartup',
    valueType: 'boolean',
    visibility: 'advanced',
    getLabel: () => t('Stop music and sounds at scene startup'),
    getValue: (scene) => scene.stopSoundsOnStartup(),
    setValue: (scene, value) => scene.setStopSoundsOnStartup(value),
  },
  {
    ...choiceField('ResourcesPreloading', t('Resources preloading'), resourcesPreloadingChoices),
    visibility: 'advanced',
  },
  {
    ...choiceField('ResourcesUnloading', t('Resources unloading'), resourcesUnloadingChoices),
    visibility: 'advanced',
  },
  {
    name: 'WindowTitle',
    valueType: 'string',
    visibility: 'advanced',
    getLabel: () => t('Window title'),
    getValue: (scene) => scene.getWindowDefaultTitle(),
    setValue: (scene, value) => scene.setWindowDefaultTitle(value),
  },
  {
    name: 'WorldScale',
    valueType: 'number',
    visibility: 'advanced',
    getLabel: () => t('3D renderer world scale'),
    getDescription: () =>
      t(
        'The size in pixels of one unit of the near and far plane distances of the layers. Raise it for a very large world.',
      ),
    getValue: (scene) => scene.getRenderer3DWorldScale(),
    // Zero, negative numbers and NaN fail the comparison and leave the scene as it was: typing 0
    // over 100 keeps 100. The scale is therefore not changed to a value that is not positive from
    // this field.
    setValue(scene, value) {
      if (value > 0) scene.setRenderer3DWorldScale(value);
    },
  },
];

export function CompactScenePropertiesEditor({ scene }: { scene: Layout }) {
  const editor = useSceneEditor();
  const { target } = editor;
  const { project } = target;
  // The scene is a mutable object whose changes React can't see. This subscription renders the
  // panel again after edits of the listed kinds, and the getters then read the new values.
  useEditRevision(['properties', 'objects', 'projectItems', 'extensions']);
  // The state is tied to the scene's name, and is handed to the scroll view and asked for each
  // section's folding by a fixed word, so those words must stay distinct.
  const state = usePanelState('scene', scene.getName(), true);
  // Kept between renders, so that the container and the name callback change just when the project
  // or the scene does.
  const { variablesContainer: variables, onComputeAllVariableNames } = useMemo(
    () => makeSceneVariablesTab(project, scene),
    [project, scene],
  );
  // Called after a field has written its value, so edit gets no function to run here: it is told
  // what kind of thing changed and where.
  const reportEdit = () => edit({ kind: 'properties', place: target });

  // The snapshot holds the variables as they were before the change, and the container holds them
  // as they are now. The changeset is computed from the two, so this must run after the variables
  // were modified.
  function refactor(snapshot: SerializerElement): void {
    const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(snapshot, variables);
    // Changes that touch no name, such as a new value, end here and don't start a refactoring of
    // the project.
    if (getChangedNames(changeset).length === 0) return;
    // The work runs inside edit, marked as a refactoring because it can reach beyond this scene.
    // The instance properties panel, for one, renders again on that mark whatever the kind of
    // edit.
    edit(
      { kind: 'variables', place: target, variables },
      () => followVariables(project, variables, changeset, snapshot),
      { refactors: true },
    );
  }

  // A behavior without any field to show yields no panel, so the length of this list also tells
  // whether the hint must take its place. With three behaviors of which one has shared properties,
  // one panel is shown and no hint.
  const sharedDataPanels = scene.behaviorsSharedData.flatMap((data) => {
    const metadata = getBehaviorMetadata(data.getTypeName());
    // Current values come from the scene's shared data, while the defaults come from the
    // behavior's metadata, so the schema can tell the two apart.
    const schema = propertiesMapToSchema<BehaviorsSharedData>({
      ...accessProperties,
      properties: data.getProperties(),
      defaultValueProperties: metadata.getSharedProperties(),
      propertyGroups: metadata.getPropertyGroups(),
    });
    if (schema.length === 0) return [];
    return (
      <FoldableItemPanel key={data.ptr} item={data} titleIcon={<BehaviorIcon metadata={metadata} />}>
        <CompactPropertiesEditorByVisibility
          project={project}
          schema={schema}
          instances={[data]}
          placeholder={t('Nothing to configure for this behavior.')}
          onInstancesModified={reportEdit}
        />
      </FoldableItemPanel>
    );
  });

  return (
    <PanelScrollView id="scene-properties-editor" state={state}>
      <PanelHeader icon={SceneIcon} title={scene.getName()} helpPagePath="/interface/scene-editor/" />
      <FoldableSection title={t('Properties')} {...state.getFolding('properties')}>
        <CompactPropertiesEditorByVisibility
          schema={buildSceneSchema()}
          instances={[scene]}
          onInstancesModified={reportEdit}
        />
      </FoldableSection>
      <FoldableSection title={t('Behaviors')} {...state.getFolding('behaviors')}>
        {sharedDataPanels.length > 0 ? (
          sharedDataPanels
        ) : (
          <Hint>
            {t(
              'No behavior on this scene has properties that can be configured. Behaviors are added on objects, and their scene-wide properties, if any, are displayed here.',
            )}
          </Hint>
        )}
      </FoldableSection>
      <VariablesSection
        title={t('Scene Variables')}
        {...state.getFolding('variables')}
        variablesContainer={variables}
        refactor={refactor}
        onComputeAllVariableNames={onComputeAllVariableNames}
        onOpenFullEditor={() => openSceneVariables(editor)}
        emptyText={
          <TextWithHelpLink
            id="There are no <0>variables</0> on this scene."
            helpPagePath="/all-features/variables/scene-variables"
          />
        }
      />
      <LargeSpacer />
      <Hint>
        {t('Click on an instance on the canvas or an object in the list to display their properties.')}
      </Hint>
    </PanelScrollView>
  );
}
