/*
 * Shows the extra fields of a custom object inside its properties section. The configuration
 * decides what appears: a variant selector unless it is forced to override its children, and one
 * foldable editor for each child when the children are overridden. The same props flow down to
 * these parts, so a change in a child is reported through the callback of the parent object.
 * Nothing here records an edit itself; that is left to the callback.
 */
import type {
  CustomObjectConfiguration,
  EventsBasedObject,
  ObjectConfiguration,
  vnObject,
} from '@core/library';
import { DeprecatedChildrenConfigurationWarning } from '@editor/objects/editors/DeprecatedChildrenConfigurationWarning';
import { useVariantActions } from '@editor/objects/editors/useVariantActions';
import { mapFor } from '@editor/project/mapFor';
import { overridesChildren } from '@editor/project/objects/variants';
import { CompactPropertiesEditorByVisibility } from '@editor/properties/compact/CompactPropertiesEditor';
import { propertiesMapToSchema } from '@editor/properties/schema/propertiesMapToSchema';
import { useNavigation } from '@editor/workbench/useNavigation';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { msg, t } from '@foundation/i18n';
import { CompactSelectField } from '@ui/compactFields/CompactSelectField';
import { SelectOption } from '@ui/fields/SelectOption';
import { CopyIcon, DeleteIcon, OpenInNewIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { getObjectMetadata } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { FoldableSubPanel, lineStyle, TitleBarButton, titleStyle } from '../sections/FoldableSection';
import { accessProperties, FullEditorButton } from '../sections/PanelParts';

/**
 * The configuration is the one being edited, while the events-based object supplies the list of
 * variants and the children.
 */
interface CustomObjectFieldsProps {
  configuration: CustomObjectConfiguration;
  eventsBasedObject: EventsBasedObject;
  /**
   * Must be called after a change to the configuration. The object's panel passes a function that
   * records an edit with hasResourceChanged set, since no field name comes along to tell whether a
   * resource was involved.
   */
  onObjectUpdated(): void;
  onOpenFullEditor(): void;
}

/** What a custom object has besides its properties: a variant, or in older projects its own children. */
export function CustomObjectFields(props: CustomObjectFieldsProps) {
  const { configuration, eventsBasedObject } = props;
  // A forced configuration gets neither the variant selector nor the deprecation warning, but its
  // children are still listed if overridesChildren says so.
  const isForced = configuration.isForcedToOverrideEventsBasedObjectChildrenConfiguration();
  return (
    <>
      {!isForced && <VariantField {...props} />}
      {overridesChildren(eventsBasedObject, configuration) && (
        <>
          {!isForced && <DeprecatedChildrenConfigurationWarning />}
          {eventsBasedObject.getObjects().objects.map((child) => (
            <ChildObjectPropertiesEditor key={child.ptr} {...props} child={child} />
          ))}
        </>
      )}
    </>
  );
}

function VariantField({ configuration, eventsBasedObject, onObjectUpdated }: CustomObjectFieldsProps) {
  const { project } = useSceneEditor().target;
  const { onOpenEventBasedObjectVariantEditor } = useNavigation();
  // The hook owns the chosen name, the operations and their dialog. The dialog has to be rendered
  // below, or an operation that asks the user something could not show it.
  const actions = useVariantActions({
    project,
    configuration,
    onObjectUpdated,
    onOpenEventBasedObjectVariantEditor,
  });
  // Each name serves as the key and the value of its option, so the selector relies on names being
  // unique among the variants.
  const variants = eventsBasedObject.getVariants();
  return (
    <>
      <div style={lineStyle}>
        <Text noMargin style={titleStyle}>
          {t('Variant')}
        </Text>
        <TitleBarButton
          icon={DeleteIcon}
          label={msg('Remove variant')}
          disabled={!actions.variantName}
          onClick={() => actions.remove()}
        />
        <TitleBarButton icon={CopyIcon} label={msg('Duplicate variant')} onClick={actions.duplicate} />
        <TitleBarButton icon={OpenInNewIcon} label={msg('Edit variant')} onClick={actions.edit} />
      </div>
      <CompactSelectField aria-label={t('Variant')} value={actions.variantName} onChange={actions.select}>
        <SelectOption value="" label={msg('Default')} />
        {mapFor(0, variants.getVariantsCount(), (index) => variants.getVariantAt(index).getName()).map(
          (name) => (
            <SelectOption key={name} value={name} label={name} shouldNotTranslate />
          ),
        )}
      </CompactSelectField>
      {actions.dialog}
    </>
  );
}

/**
 * Edits the configuration that the parent keeps for this child under its name, not the child's own
 * configuration. The child object itself only supplies the name and the metadata, which gives the
 * property groups and the label of the full editor. That button opens the editor of the parent, as
 * the callback is passed on unchanged.
 */
function ChildObjectPropertiesEditor({
  child,
  configuration,
  ...props
}: CustomObjectFieldsProps & { child: vnObject }) {
  const { target } = useSceneEditor();
  const forceUpdate = useForceUpdate();
  const name = child.getName();
  const metadata = getObjectMetadata(target, child);
  const childConfiguration = configuration.getChildObjectConfiguration(name);
  const isFolded = configuration.isChildObjectFolded(name);
  // Folding is written straight to the configuration, without onObjectUpdated, so no edit is
  // reported. Nothing else would then render the panel again, hence the forced update.
  const toggleFolded = () => {
    configuration.setChildObjectFolded(name, !isFolded);
    forceUpdate();
  };
  return (
    <FoldableSubPanel title={name} isFolded={isFolded} toggleFolded={toggleFolded}>
      <CompactPropertiesEditorByVisibility
        project={target.project}
        schema={propertiesMapToSchema<ObjectConfiguration>({
          ...accessProperties,
          properties: childConfiguration.getProperties(),
          propertyGroups: metadata.getPropertyGroups(),
        })}
        instances={[childConfiguration]}
        placeholder={metadata.getOpenFullEditorLabel() ? null : t('This object has no properties.')}
        onInstancesModified={props.onObjectUpdated}
      />
      <FullEditorButton label={metadata.getOpenFullEditorLabel()} onClick={props.onOpenFullEditor} />
    </FoldableSubPanel>
  );
}
