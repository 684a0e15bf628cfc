/*
 * Edits the properties of a 3D physics behavior, with extra fields when the shape is a mesh. One
 * form is made from the first behavior and handed to each field, which reads its property from it
 * and writes text back. For a mesh, the orientation and dimensions give way to a model picker,
 * which loads the model in use and warns when it has many triangles. Both rows of layers edit the
 * same stored number, four bits each. The advanced section starts open if one of its values
 * differs from the default.
 */
import type { Behavior } from '@core/library';
import { ResourceSelector } from '@editor/pickers/resources/ResourceSelector';
import { t } from '@foundation/i18n';
import Divider from '@mui/material/Divider';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { FoldingSection, FoldingSectionBody, FoldingSectionHeader } from '@ui/layout/FoldingSection';
import { NoticeMessage } from '@ui/status/NoticeMessage';
import { Text } from '@ui/text/Text';
import { useMemo } from 'react';
import type { Mesh, Object3D } from 'three';
import { useModel } from '../../editors/useModel';
import type { BehaviorEditorProps } from '../BehaviorEditorProps';
import { getBehaviorMetadata } from '../enumerateBehaviorsMetadata';
import {
  FieldsRow,
  MovementRows,
  type PropertiesForm,
  PropertyBitmaskField,
  PropertyChoiceSelect,
  PropertyFlag,
  PropertyNumberField,
  ShapeCollisionsNotice,
  usePropertiesForm,
} from './physicsFields';

const modelType = 'Scene3D::Model3DObject';
/**
 * Exceeding it gives a warning, not an error: 10,000 triangles still pass and 10,001 don't.
 */
const mostTriangles = 10000;

/**
 * Adds up the triangles of the meshes in the whole tree, the root included.
 */
function countTriangles(model: Object3D): number {
  let count = 0;
  model.traverse((part) => {
    const { isMesh, geometry } = part as Mesh;
    // With an index, each three entries make a triangle; without one, each three positions do. A
    // box with 36 indices counts as 12, however many vertices they share. A geometry with neither
    // adds 0, and an incomplete triangle at the end is dropped.
    if (isMesh) count += Math.floor(((geometry.index ?? geometry.attributes['position'])?.count ?? 0) / 3);
  });
  return count;
}

/**
 * Compares the advanced properties with the defaults from the behavior's metadata. A property that
 * the metadata doesn't list counts as changed as soon as it isn't empty.
 */
function hasAdvancedChanges(behavior: Behavior): boolean {
  const defaults = getBehaviorMetadata(behavior.getTypeName()).getProperties();
  return [...behavior.getProperties().items].some(
    ([name, property]) =>
      property.isAdvanced() &&
      property.getValue() !== (defaults.has(name) ? defaults.get(name).getValue() : ''),
  );
}

function MeshFields({
  form,
  project,
  object,
  projectScopedContainersAccessor,
}: BehaviorEditorProps & { form: PropertiesForm }) {
  const property = form.properties.get('meshShapeResourceName');
  // Without an object the type is unknown, so this is false, but the error below also needs an
  // object and stays away.
  const isModel = object?.getType() === modelType;
  const ownModel = isModel
    ? object.getConfiguration().getProperties().get('modelResourceName').getValue()
    : '';
  // A mesh chosen for the behavior wins; an empty name falls back to the model that the object
  // itself shows. For other kinds of objects that fallback is empty, too.
  const model = useModel(project, property.getValue() || ownModel);
  // Walking through a large model is costly, so it is done again only when another model arrives.
  // Until one is loaded the count is 0, which shows no warning.
  const meshShapeTrianglesCount = useMemo(() => (model ? countTriangles(model.scene) : 0), [model]);
  return (
    <ColumnStack noMargin>
      {object && !isModel && (
        <NoticeMessage kind="error">
          {t('Mesh shapes are only supported for 3D model objects.')}
        </NoticeMessage>
      )}
      <ResourceSelector
        id="physics3d-parameter-mesh-shape-resource-name"
        project={project}
        projectScopedContainersAccessor={projectScopedContainersAccessor}
        resourceKind="model3D"
        floatingLabelText={property.getLabel()}
        initialResourceName={property.getValue()}
        onChange={(name) => form.write('meshShapeResourceName', name)}
        fullWidth
      />
      {meshShapeTrianglesCount > mostTriangles && (
        <NoticeMessage kind="warning">
          {t(
            'The model has {meshShapeTrianglesCount} triangles. To keep good performance, consider making a simplified model with a modeling tool.',
            { meshShapeTrianglesCount },
          )}
        </NoticeMessage>
      )}
    </ColumnStack>
  );
}

/**
 * Hides the line in front of the title and stretches the one behind it, so the text starts at the
 * left edge.
 */
const FilteringTitle = ({ children }: { children: string }) => (
  <Divider
    textAlign="left"
    sx={{
      '&::before': { display: 'none' },
      '&::after': { flex: 1 },
      '& .MuiDivider-wrapper': { paddingLeft: 0 },
    }}
  >
    <Text noMargin color="secondary">
      {children}
    </Text>
  </Divider>
);

/**
 * The layer rows share the number in `layers`: bits 0 to 3 are for static bodies and bits 4 to 7
 * for the others. A value of 17, which is 16 + 1, therefore ticks the first box of both rows.
 * Masks span all 8 bits, so a body can be set to meet either group.
 */
export function Physics3DBehaviorEditor(props: BehaviorEditorProps) {
  const behavior = props.behaviors[0]!;
  const form = usePropertiesForm(behavior, props.onBehaviorUpdated);
  // Depends on the behavior alone and not on each edit, as it merely gives the section its initial
  // state.
  const isAdvancedOpen = useMemo(() => hasAdvancedChanges(behavior), [behavior]);
  // Hidden dimensions are left out, but a hidden orientation stays visible as a disabled field
  // showing Z. That Z is only displayed; the stored value is untouched.
  const isShown = (name: string) => !form.properties.get(name).isHidden();
  const isMesh = form.properties.get('shape').getValue() === 'Mesh';
  return (
    <ColumnStack noMargin expand>
      <PropertyChoiceSelect form={form} name="bodyType" id="physics3d-parameter-body-type" />
      <FieldsRow>
        <PropertyFlag form={form} name="bullet" />
        <PropertyFlag form={form} name="fixedRotation" />
      </FieldsRow>
      <ShapeCollisionsNotice />
      <FieldsRow>
        <PropertyChoiceSelect form={form} name="shape" id="physics3d-parameter-shape" />
        {!isMesh && (
          <PropertyChoiceSelect
            form={form}
            name="shapeOrientation"
            id="physics3d-parameter-shape-orientation"
            value={isShown('shapeOrientation') ? undefined : 'Z'}
            disabled={!isShown('shapeOrientation')}
          />
        )}
      </FieldsRow>
      {isMesh ? (
        <MeshFields {...props} form={form} />
      ) : (
        <FieldsRow>
          {['shapeDimensionA', 'shapeDimensionB', 'shapeDimensionC'].filter(isShown).map((name) => (
            <PropertyNumberField key={name} form={form} name={name} min={0} />
          ))}
        </FieldsRow>
      )}
      <FieldsRow>
        <PropertyNumberField form={form} name="density" step={0.1} id="physics3d-parameter-density" />
        <PropertyNumberField
          form={form}
          name="massOverride"
          step={0.1}
          id="physics3d-parameter-mass-override"
        />
        <PropertyNumberField form={form} name="gravityScale" step={0.1} />
      </FieldsRow>
      <MovementRows form={form} angularDampingId="physics3d-parameter-angular-damping" />

      <Text size="sub-title">{t('Collision filtering')}</Text>
      <FilteringTitle>{t('If static')}</FilteringTitle>
      <PropertyBitmaskField form={form} name="layers" bitCount={4} />
      <FilteringTitle>{t('If dynamic or kinematic')}</FilteringTitle>
      <PropertyBitmaskField
        form={form}
        name="layersIfDynamicOrKinematic"
        storedIn="layers"
        firstBit={4}
        bitCount={4}
      />
      <PropertyBitmaskField form={form} name="masks" bitCount={8} />

      <FoldingSection noMargin defaultExpanded={isAdvancedOpen}>
        <FoldingSectionHeader noMargin>
          <Text size="sub-title">{t('Advanced properties')}</Text>
        </FoldingSectionHeader>
        <FoldingSectionBody disableGutters>
          <ColumnStack noMargin expand>
            {['shapeOffset', 'massCenterOffset'].map((prefix) => (
              <FieldsRow key={prefix}>
                {['X', 'Y', 'Z'].map((axis) => (
                  <PropertyNumberField key={axis} form={form} name={`${prefix}${axis}`} />
                ))}
              </FieldsRow>
            ))}
          </ColumnStack>
        </FoldingSectionBody>
      </FoldingSection>
    </ColumnStack>
  );
}
