/*
 * Builds the form of an object whose type is defined in the project, by combining two sources: the
 * type, which gives default values, variants and the list of children, and the object's
 * configuration, which holds the values being edited. The property schema is always shown, while
 * the variant and children sections depend on whether the configuration overrides its children and
 * whether it is forced to. Each child is edited by the editor of its own type, working on a
 * configuration held by the parent object. Edits are reported through the callbacks in the props,
 * which the children share.
 */
import type {
  CustomObjectConfiguration,
  EventsBasedObject,
  ObjectConfiguration,
  vnObject,
} from '@core/library';
import { mapFor } from '@editor/project/mapFor';
import { findCustomObjectType, overridesChildren } from '@editor/project/objects/variants';
import { PropertiesEditorByVisibility } from '@editor/properties/PropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { msg, t } from '@foundation/i18n';
import { FlatButton } from '@ui/buttons/FlatButton';
import { ResponsiveFlatButton } from '@ui/buttons/ResponsiveFlatButton';
import { SelectField } from '@ui/fields/SelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { CopyIcon, DeleteIcon, EditIcon, ReloadIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { RowStack } from '@ui/layout/RowStack';
import { UsageTaggedImage } from '@ui/media/UsageTaggedImage';
import { TutorialHints } from '@ui/status/TutorialHints';
import { Text } from '@ui/text/Text';
import { type ReactNode, Suspense } from 'react';
import { getTutorialIdsForObjectType } from '../suggestedTutorials';
import { DeprecatedChildrenConfigurationWarning } from './DeprecatedChildrenConfigurationWarning';
import type { ObjectEditorProps } from './ObjectEditorProps';
import { ObjectsEditorService } from './ObjectsEditorService';
import { ObjectTypeHints } from './ObjectTypeHints';
import { AnimatedObjectEditor } from './sprite/AnimatedObjectEditor';
import { useVariantActions } from './useVariantActions';

type Props = ObjectEditorProps<CustomObjectConfiguration>;

/** Edits an object whose type is made of events: its properties, its variant and its animations. */
export function CustomObjectPropertiesEditor(props: Props) {
  const { objectConfiguration: configuration, project } = props;
  const type = configuration.getType();
  // Null when the project has no such type. The form still renders then: properties come from the
  // configuration, the variant list offers just the default, and the children and animations are
  // left out.
  const eventsBasedObject = findCustomObjectType(project, type)?.eventsBasedObject ?? null;
  const isAnimatable = !!eventsBasedObject?.isAnimatable();
  // A forced configuration has no variant section, and its children section comes without the
  // reset button, since overriding is not optional there.
  const isForced = configuration.isForcedToOverrideEventsBasedObjectChildrenConfiguration();
  // Current values come from the configuration and defaults from the type's descriptors, so the
  // two can differ for the same property.
  const schema = propertiesMapToSchema<ObjectConfiguration>({
    properties: configuration.getProperties(),
    defaultValueProperties: eventsBasedObject?.getPropertyDescriptors(),
    // Properties are fetched again on each call, so the value returned reflects earlier updates.
    // `each` is an entry of the `instances` list, here the one configuration.
    getPropertyValue: (each, name) => each.getProperties().get(name).getValue(),
    onUpdateProperty: (each, name, value) => each.updateProperty(name, value),
    propertyGroups: vn.MetadataProvider.getObjectMetadata(
      project.getCurrentPlatform(),
      type,
    ).getPropertyGroups(),
  });
  // Keeps the "nothing to configure" text away from an object that has no properties but does have
  // animations, or whose type contains children.
  const hasOtherSettings = isAnimatable || !!eventsBasedObject?.getObjects().getObjectsCount();

  const form = (
    <ColumnStack noMargin>
      {props.renderObjectNameField?.()}
      <TutorialHints tutorialIds={getTutorialIdsForObjectType(type)} />
      <ObjectTypeHints objectType={type} />
      <PropertiesEditorByVisibility
        schema={schema}
        instances={[configuration]}
        project={project}
        projectScopedContainersAccessor={props.projectScopedContainersAccessor}
        placeholder={
          hasOtherSettings
            ? undefined
            : t(
                'There is nothing to configure for this object. You can still use events to interact with the object.',
              )
        }
        onInstancesModified={() => props.onObjectUpdated?.()}
      />
      {!isForced && <VariantSection editor={props} eventsBasedObject={eventsBasedObject} />}
      {eventsBasedObject && overridesChildren(eventsBasedObject, configuration) && (
        <ChildrenSection editor={props} eventsBasedObject={eventsBasedObject} canReset={!isForced} />
      )}
      {isAnimatable && <Text size="block-title">{t('Animations')}</Text>}
    </ColumnStack>
  );
  // An animatable object has the same form, passed as children to the animation editor. The form
  // ends with the Animations title in that case.
  return isAnimatable ? (
    <AnimatedObjectEditor editor={props} animations={configuration.getAnimations()}>
      {form}
    </AnimatedObjectEditor>
  ) : (
    form
  );
}

/**
 * The title takes the free width, which pushes the buttons to the end of the row.
 */
const SectionTitle = ({ title, children }: { title: string; children: ReactNode }) => (
  <RowStack noMargin alignItems="center">
    <Text size="block-title" style={{ flex: 1 }}>
      {title}
    </Text>
    {children}
  </RowStack>
);

/**
 * Selects, duplicates, edits or deletes the variant used by the object. The work is done by
 * `useVariantActions`; this component lists the names and connects the controls.
 */
function VariantSection({
  editor,
  eventsBasedObject,
}: {
  editor: Props;
  eventsBasedObject: EventsBasedObject | null;
}) {
  // The hook takes the editor's props with the configuration added under a second name. It also
  // supplies the `dialog` element, which has to be rendered below for its dialogs to appear.
  const actions = useVariantActions({ ...editor, configuration: editor.objectConfiguration });
  const variants = eventsBasedObject?.getVariants();
  // Holds the named variants of the type. The default one is added as a separate option, and
  // Delete is disabled while it is selected because `variantName` is then empty.
  const names = variants
    ? mapFor(0, variants.getVariantsCount(), (index) => variants.getVariantAt(index).getName())
    : [];
  return (
    <>
      <SectionTitle title={t('Variant')}>
        <ResponsiveFlatButton
          leftIcon={<DeleteIcon />}
          label={t('Delete')}
          disabled={!actions.variantName}
          onClick={() => actions.remove()}
        />
        <ResponsiveFlatButton leftIcon={<CopyIcon />} label={t('Duplicate')} onClick={actions.duplicate} />
        <FlatButton leftIcon={<EditIcon />} label={t('Edit')} onClick={actions.edit} />
      </SectionTitle>
      <SelectField
        id="variant-name"
        fullWidth
        floatingLabelText={t('Variant')}
        value={actions.variantName}
        onChange={(_event, _index, name) => actions.select(name)}
      >
        <SelectOption value="" label={msg('Default')} />
        {names.map((name) => (
          <SelectOption key={name} value={name} label={name} shouldNotTranslate />
        ))}
      </SelectField>
      {actions.dialog}
    </>
  );
}

/** Objects from before variants configure each child themselves. */
function ChildrenSection({
  editor,
  eventsBasedObject,
  canReset,
}: {
  editor: Props;
  eventsBasedObject: EventsBasedObject;
  canReset: boolean;
}) {
  const children = eventsBasedObject.getObjects();
  // Removes both the override mark and the children's own values, so no old child settings stay
  // behind in the configuration. The notification comes last, once both are done; whether this
  // section is shown is decided again at the next render of the editor.
  function reset(): void {
    editor.objectConfiguration.setMarkedAsOverridingEventsBasedObjectChildrenConfiguration(false);
    editor.objectConfiguration.clearChildrenConfiguration();
    editor.onObjectUpdated?.();
  }
  return (
    <>
      <SectionTitle title={t('Children objects')}>
        {canReset && (
          <FlatButton
            leftIcon={<ReloadIcon />}
            label={t('Reset and hide children configuration')}
            onClick={reset}
          />
        )}
      </SectionTitle>
      {canReset && <DeprecatedChildrenConfigurationWarning />}
      {mapFor(0, children.getObjectsCount(), (index) => {
        // The type decides which children are listed and in which order. Their values come from
        // the object's configuration, looked up by child name in `ChildEditor`.
        const child = children.getObjectAt(index);
        return <ChildEditor key={child.ptr} editor={editor} child={child} />;
      })}
    </>
  );
}

/**
 * Shows one child in a folding section. `child` belongs to the type and is read for its name, type
 * and icon; edits go to the matching child configuration of the parent object, so other objects of
 * the same type keep their values.
 */
function ChildEditor({ editor, child }: { editor: Props; child: vnObject }) {
  const { project } = editor;
  // The editor component and the cast belong together: the component calls methods of a specific
  // configuration class, and the cast turns the general child configuration into that class.
  const { component: Editor, castToObjectType } = ObjectsEditorService.getEditorConfiguration(
    project,
    child.getType(),
  );
  const icon = vn.MetadataProvider.getObjectMetadata(
    project.getCurrentPlatform(),
    child.getType(),
  ).getIconFilename();
  // The props after `{...editor}` replace the parent's, so their order matters: without it the
  // child would get the parent's object, name field and configuration. The callbacks and the
  // project are inherited. A child Button in an object Panel gets the name "Panel Button", which
  // for a box leads to image names such as `Panel Button_Front`. `Suspense` limits the wait for an
  // editor still loading to this section.
  return (
    <FoldingSection defaultExpanded>
      <FoldingSectionHeader>
        <RowStack noMargin alignItems="center">
          {icon && <UsageTaggedImage src={icon} alt="" width={20} height={20} />}
          <Text noMargin allowBrowserAutoTranslate={false}>
            {child.getName()}
          </Text>
        </RowStack>
      </FoldingSectionHeader>
      <FoldingSectionBody style={{ display: 'flex', flexDirection: 'column' }}>
        <Suspense>
          <Editor
            {...editor}
            isChildObject
            object={undefined}
            renderObjectNameField={undefined}
            objectConfiguration={castToObjectType(
              editor.objectConfiguration.getChildObjectConfiguration(child.getName()),
            )}
            objectName={`${editor.objectName} ${child.getName()}`}
          />
        </Suspense>
      </FoldingSectionBody>
    </FoldingSection>
  );
}
