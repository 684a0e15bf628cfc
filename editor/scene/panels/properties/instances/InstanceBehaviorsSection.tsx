/*
 * Shows, for the selected instances, the behaviors their objects have in common, with values that
 * can differ from those of the object. The first object decides which behaviors and properties
 * appear. Each panel pairs every suitable instance with the behavior of its own object, and reads
 * and writes these pairs through the functions of behaviorOverridings.
 */
import type { Behavior, InitialInstance, vnObject } from '@core/library';
import { getBehaviorMetadata } from '@editor/objects/behaviors/enumerateBehaviorsMetadata';
import { listBehaviorNamesCommonToObjects } from '@editor/project/objects/behaviors';
import { t } from '@foundation/i18n';
import { findObject } from '../../../model/SceneTarget';
import { useSceneEditor } from '../../../model/useSceneEditor';
import { BehaviorFields } from '../sections/BehaviorFields';
import { FoldableSection, FoldableSubPanel, useFolding } from '../sections/FoldableSection';
import { BehaviorIcon, Hint, TextWithHelpLink } from '../sections/PanelParts';
import { getInstanceBehaviorPropertyValue, setInstanceBehaviorPropertyValue } from './behaviorOverridings';

/**
 * Behaviors of these types still get a panel, but with a hint in place of their fields.
 */
const behaviorTypesNotSetupPerInstance = [
  'Physics2::Physics2Behavior',
  'Physics3D::Physics3DBehavior',
  'PhysicsBehavior::PhysicsBehavior',
];

interface SelectionProps {
  instances: readonly InitialInstance[];
  /** The first of `objects`, which decides what is shown. */
  object: vnObject;
  /**
   * Gets the behavior's name before the field's, as in "Jump.Speed", so equal property names on
   * two behaviors count as different fields when edits are merged.
   */
  onModified(fieldName: string): void;
}

export function InstanceBehaviorsSection({
  objects,
  ...props
}: SelectionProps & { objects: readonly vnObject[] }) {
  const { instances, object } = props;
  // Folding depends on whether any selected instance has a value of its own: one such instance
  // among many is enough to make this false.
  const folding = useFolding(() => !instances.some((instance) => instance.hasAnyOverriddenProperty(object)));
  // Names shared by all the objects also exist on the first one, so getBehavior below is asked for
  // a behavior it has.
  const names = listBehaviorNamesCommonToObjects(objects);
  return (
    <FoldableSection title={t('Behaviors')} {...folding}>
      {names.length === 0 && (
        <Hint>
          <TextWithHelpLink
            id="There are no <0>behaviors</0> on this object instance."
            helpPagePath="/behaviors"
          />
        </Hint>
      )}
      {names.map((name) => (
        <InstanceBehaviorPanel key={name} {...props} behavior={object.getBehavior(name)} />
      ))}
    </FoldableSection>
  );
}

function InstanceBehaviorPanel({
  instances,
  object,
  behavior,
  onModified,
}: SelectionProps & { behavior: Behavior }) {
  const { target } = useSceneEditor();
  const name = behavior.getName();
  const type = behavior.getTypeName();
  const metadata = getBehaviorMetadata(type);
  const folding = useFolding(
    () => !instances.some((instance) => instance.hasAnyOverriddenPropertyForBehavior(behavior)),
  );
  // Two objects can use one name for behaviors of different types. Such an instance is left out,
  // as is one whose object isn't found, so a property isn't written to a behavior of another type.
  const pairs = instances.flatMap((instance) => {
    const own = findObject(target, instance.getObjectName())?.getBehavior(name);
    return own?.getTypeName() === type ? [{ instance, behavior: own }] : [];
  });
  // The object's values serve as the defaults, so what stands out in the fields is what an
  // instance overrides.
  const properties = behavior.getProperties();
  return (
    <FoldableSubPanel title={name} titleIcon={<BehaviorIcon metadata={metadata} />} {...folding}>
      {behaviorTypesNotSetupPerInstance.includes(type) ? (
        <Hint>{t("This behavior can't be setup per instance.")}</Hint>
      ) : (
        <BehaviorFields
          behaviorType={type}
          items={pairs}
          onModified={(fieldName) => onModified(`${name}.${fieldName}`)}
          options={{
            properties,
            defaultValueProperties: properties,
            object,
            layersContainer: target.layersContainer,
            showcaseNonDefaultValues: true,
            hideResourceProperties: true,
            shouldDisabledFieldsWithMixedValues: false,
            propertyGroups: metadata.getPropertyGroups(),
            getPropertyValue: getInstanceBehaviorPropertyValue,
            // The setter needs the project to create an overriding the first time an instance
            // departs from its object.
            onUpdateProperty: (pair, property, value) =>
              setInstanceBehaviorPropertyValue(target.project, pair, property, value),
          }}
        />
      )}
    </FoldableSubPanel>
  );
}
