/*
 * Edits one scene's settings and the properties that its behaviors share. The scene's own values
 * are read from the layout on each render, overlaid with what the user has changed, and written
 * back together in a single edit. Shared properties take another path: a schema built from each
 * behavior's data supplies setters that write straight into that data. Closing without "Ok"
 * therefore drops the first kind of change but keeps the second.
 */
import type { BehaviorsSharedData, Layout, Project } from '@core/library';
import { edit } from '@editor/project/edits/edit';
import { useEditRevision } from '@editor/project/edits/useProjectEdits';
import {
  getBackgroundColor,
  resourcesPreloadingChoices,
  resourcesUnloadingChoices,
  setBackgroundColor,
} from '@editor/project/sceneSettings';
import { PropertiesEditor } from '@editor/properties/PropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { ChoiceField, FlagField } from '@editor/properties/valueFields';
import { t } from '@foundation/i18n';
import { HelpIconButton } from '@ui/buttons/HelpButton';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { Dialog, DialogPrimaryButton } from '@ui/dialogs/Dialog';
import { ColorField } from '@ui/fields/ColorField';
import { TextField } from '@ui/fields/TextField';
import { VariableIcon } from '@ui/icons/icons';
import { Column } from '@ui/layout/Column';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { RowStack } from '@ui/layout/RowStack';
import { IconContainer } from '@ui/media/IconContainer';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { Text } from '@ui/text/Text';
import { useState } from 'react';

/**
 * Counterpart of `writeSceneProperties`. A setting added here joins `SceneProperties` by
 * inference, but it is saved only if the write function handles it too, and the compiler doesn't
 * point that out.
 */
const readSceneProperties = (layout: Layout) => ({
  windowTitle: layout.getWindowDefaultTitle(),
  stopSoundsOnStartup: layout.stopSoundsOnStartup(),
  resourcesPreloading: layout.getResourcesPreloading(),
  resourcesUnloading: layout.getResourcesUnloading(),
  backgroundColor: getBackgroundColor(layout),
});

type SceneProperties = ReturnType<typeof readSceneProperties>;

/**
 * Writes all five settings, including those the user left alone. These go back with the value that
 * was read from the layout at the last render.
 */
function writeSceneProperties(layout: Layout, properties: SceneProperties): void {
  layout.setWindowDefaultTitle(properties.windowTitle);
  layout.setStopSoundsOnStartup(properties.stopSoundsOnStartup);
  layout.setResourcesPreloading(properties.resourcesPreloading);
  layout.setResourcesUnloading(properties.resourcesUnloading);
  setBackgroundColor(layout, properties.backgroundColor);
}

interface ScenePropertiesDialogProps {
  project: Project;
  layout: Layout;
  /** Called after "Ok" too. */
  onClose(): void;
  /** These two replace the dialog with another one; what was entered is dropped. */
  onEditVariables(): void;
  /**
   * Without it, the button for more settings isn't shown.
   */
  onOpenMoreSettings?(): void;
}

/** The scene's own settings are written on "Ok"; the properties that its behaviors share, as they are edited. */
export function ScenePropertiesDialog({
  project,
  layout,
  onClose,
  onEditVariables,
  onOpenMoreSettings,
}: ScenePropertiesDialogProps) {
  // Agents can change the other properties meanwhile.
  const [changes, setChanges] = useState<Partial<SceneProperties>>({});
  // Called for the re-render alone, so its result is ignored: the line below then reads the layout
  // afresh.
  useEditRevision(['properties']);
  // If `changes` is `{ windowTitle: 'Boss' }`, the title comes from the user and the other four
  // settings from the layout as it is now.
  const properties = { ...readSceneProperties(layout), ...changes };
  // Decided once, from the first render, so the section's default doesn't flip while the user
  // edits. With both resource settings on `inherit` and an empty title it starts folded; a title
  // such as "Boss" is enough to start it open.
  const [hasAdvancedSettings] = useState(
    properties.resourcesPreloading !== 'inherit' ||
      properties.resourcesUnloading !== 'inherit' ||
      !!properties.windowTitle,
  );
  // Makes the `value` and `onChange` pair for one setting, with the key tying both to that
  // setting's type. It can be spread into fields that take exactly this pair; the color and title
  // fields use only its `onChange`, as their other props differ.
  const bind = <Key extends keyof SceneProperties>(key: Key) => ({
    value: properties[key],
    // Builds on the current state rather than on the rendered one, so two changes before the next
    // render are both kept.
    onChange: (value: SceneProperties[Key]) => setChanges((current) => ({ ...current, [key]: value })),
  });
  const apply = () => {
    // The write is passed to `edit` as a callback, together with the scene it belongs to, so that
    // the change is made as an edit of that scene's properties. `properties` is the merged view of
    // the latest render.
    edit({ kind: 'properties', place: { project, layout } }, () => writeSceneProperties(layout, properties));
    onClose();
  };
  // Returns a click handler instead of acting at once. Closing comes first: for a caller that
  // keeps a single "open dialog" state, the reverse order would close the dialog that was just
  // opened.
  const closeAnd = (open: () => void) => () => {
    onClose();
    open();
  };
  // Behaviors whose schema is empty would get a section with a heading and nothing in it. Leaving
  // them out here also makes the message about additional properties appear when no section
  // remains.
  const sharedData = layout.behaviorsSharedData.filter(
    (data) => makeSharedDataSchema(data, layout).length > 0,
  );

  return (
    <Dialog
      open
      title={t('{0} properties', { 0: layout.getName() })}
      maxWidth="sm"
      onRequestClose={onClose}
      onApply={apply}
      actions={[<DialogPrimaryButton key="ok" primary label={t('Ok')} onClick={apply} />]}
      secondaryActions={[
        <RaisedButton
          key="variables"
          fullWidth
          icon={<VariableIcon fontSize="small" />}
          label={t('Edit scene variables')}
          onClick={closeAnd(onEditVariables)}
        />,
      ]}
    >
      <ColumnStack noMargin>
        <ColorField
          fullWidth
          disableAlpha
          floatingLabelText={t('Scene background color')}
          color={properties.backgroundColor}
          onChange={bind('backgroundColor').onChange}
        />
        <FlagField {...bind('stopSoundsOnStartup')} label={t('Stop music and sounds at scene startup')} />
        {sharedData.length === 0 && (
          <EmptyMessage>
            {t(
              'Additional properties will appear here when you add behaviors to objects, such as the 2D or 3D Physics Engine.',
            )}
          </EmptyMessage>
        )}
        {sharedData.map((data) => (
          <BehaviorSharedPropertiesEditor key={data.name} project={project} layout={layout} data={data} />
        ))}
        <FoldingSection defaultExpanded={hasAdvancedSettings}>
          <FoldingSectionHeader>
            <Text size="sub-title">{t('Advanced settings')}</Text>
          </FoldingSectionHeader>
          <FoldingSectionBody>
            <ColumnStack noMargin expand>
              <ChoiceField
                {...bind('resourcesPreloading')}
                label={t('Resources preloading')}
                choices={resourcesPreloadingChoices}
              />
              <ChoiceField
                {...bind('resourcesUnloading')}
                label={t('Resources unloading')}
                choices={resourcesUnloadingChoices}
              />
              <TextField
                fullWidth
                floatingLabelText={t('Window title')}
                value={properties.windowTitle}
                onChange={(_event, text) => bind('windowTitle').onChange(text)}
              />
            </ColumnStack>
          </FoldingSectionBody>
        </FoldingSection>
        {onOpenMoreSettings && (
          <RaisedButton
            primary
            fullWidth
            label={t('Open more settings')}
            onClick={closeAnd(onOpenMoreSettings)}
          />
        )}
      </ColumnStack>
    </Dialog>
  );
}

/**
 * Used both to find out whether a behavior has anything to show and to build its editor, so the
 * two can't disagree. It is declared after the dialog but only called during rendering, when the
 * module has finished loading.
 */
const makeSharedDataSchema = (data: BehaviorsSharedData, layout: Layout) =>
  propertiesMapToSchema<BehaviorsSharedData>({
    properties: data.getProperties(),
    layersContainer: layout.getLayers(),
    // Looks the property up again on the instance it is given, so it returns the current value and
    // not the one from when the schema was built.
    getPropertyValue: (shared, name) => shared.getProperties().get(name).getValue(),
    // Changes the shared data immediately; no copy is kept that could be dropped later.
    onUpdateProperty: (shared, name, text) => shared.updateProperty(name, text),
  });

/**
 * Shows one behavior's shared properties in a folding section. The schema's setters have already
 * changed `data` when `onInstancesModified` runs, which is why `edit` is called there without a
 * write: it only has to report the change.
 */
function BehaviorSharedPropertiesEditor({
  project,
  layout,
  data,
}: {
  project: Project;
  layout: Layout;
  /**
   * Has to belong to `layout`, since that is the scene named in the reported edit.
   */
  data: BehaviorsSharedData;
}) {
  // Looked up by type, which decides the icon and the help page. The heading and the element ids
  // use the name instead, which tells apart entries in the same scene.
  const metadata = vn.MetadataProvider.getBehaviorMetadata(project.getCurrentPlatform(), data.getTypeName());
  // Can be empty, in which case the heading shows the name alone.
  const icon = metadata.getIconFilename();
  return (
    <FoldingSection id={`behavior-parameters-${data.name}`} defaultExpanded>
      <FoldingSectionHeader actions={<HelpIconButton size="small" helpPagePath={metadata.getHelpPath()} />}>
        <RowStack noMargin alignItems="center">
          {icon && <IconContainer src={icon} alt="" size={20} />}
          <Text
            id={`behavior-${data.name}-name-text-field`}
            size="sub-title"
            allowBrowserAutoTranslate={false}
          >
            {data.name}
          </Text>
        </RowStack>
      </FoldingSectionHeader>
      <FoldingSectionBody>
        <Column noMargin expand>
          <PropertiesEditor
            project={project}
            schema={makeSharedDataSchema(data, layout)}
            instances={[data]}
            onInstancesModified={() => edit({ kind: 'properties', place: { project, layout } })}
          />
        </Column>
      </FoldingSectionBody>
    </FoldingSection>
  );
}
