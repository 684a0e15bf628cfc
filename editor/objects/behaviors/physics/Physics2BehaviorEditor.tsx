/*
 * Edits the properties of a 2D physics behavior and draws its collision shape over an image. The
 * main component makes one form from the first behavior it is given; the parts below it read their
 * values from that form and write text back through it, which renders them again. The preview
 * turns the properties into a shape in image pixels and scales it by the zoom. Polygon corners can
 * be dragged there or typed in a table, and both ways rewrite the whole vertex list. The image is
 * kept in component state and is not written to the behavior.
 */
import type { Project } from '@core/library';
import { describeShape, mostVertices, readVertices, type ShapePoint } from '@core/tables/physicsShape2D';
import { ResourceSelector } from '@editor/pickers/resources/ResourceSelector';
import { isImageResourceSmooth } from '@editor/resources/resourceKinds';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { msg, t } from '@foundation/i18n';
import { clamp } from '@foundation/numbers';
import Tooltip from '@mui/material/Tooltip';
import { IconButton } from '@ui/buttons/IconButton';
import { AddIcon, DeleteIcon, WarningIcon } from '@ui/icons/icons';
import { ColumnStack } from '@ui/layout/ColumnStack';
import { ImagePreview, type ImagePreviewOverlayProps } from '@ui/media/ImagePreview';
import { EmptyMessage } from '@ui/status/EmptyMessage';
import { useState } from 'react';
import { Handle, Overlay, PositionRow, useHighlight } from '../../internal/handles';
import type { BehaviorEditorProps } from '../BehaviorEditorProps';
import { isPolygonConvex } from './isPolygonConvex';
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

/**
 * The vertices are stored as JSON text inside one string property, so the text must be valid JSON
 * or the parse throws. When `readVertices` yields nothing, callers get an empty list and can still
 * map over it.
 */
const getVertices = ({ properties }: PropertiesForm) =>
  readVertices(JSON.parse(properties.get('vertices').getValue())) ?? [];
/**
 * Replaces the whole list, since the property holds it as one text. Callers pass a changed copy
 * and rely on `form.write` to render the preview and the table with the new values.
 */
const writeVertices = (form: PropertiesForm, vertices: readonly ShapePoint[]) =>
  form.write('vertices', JSON.stringify(vertices));

const shapeStyle = {
  fill: 'rgba(255,0,0,0.4)',
  stroke: 'rgba(255,0,0,0.75)',
  strokeWidth: 2,
  fillRule: 'evenodd',
} as const;

/**
 * Works in image pixels throughout and multiplies by the zoom only when drawing, so the properties
 * don't depend on how far the user has zoomed in.
 */
function PhysicsShapePreview({ form, view }: { form: PropertiesForm; view: ImagePreviewOverlayProps }) {
  const { imageWidth: width, imageHeight: height, imageZoomFactor: zoom } = view;
  const read = (name: string) => form.properties.get(name).getValue();
  const vertices = getVertices(form);
  // The image takes the place of the object here: its size is the object's size, its middle the
  // center and its top left corner the origin. An image of 64 by 32 gives the center (32, 16).
  const shape = describeShape(
    {
      shape: read('shape'),
      polygonOrigin: read('polygonOrigin'),
      shapeDimensionA: Number(read('shapeDimensionA')),
      shapeDimensionB: Number(read('shapeDimensionB')),
      shapeOffsetX: Number(read('shapeOffsetX')),
      shapeOffsetY: Number(read('shapeOffsetY')),
    },
    vertices,
    { width, height, center: { x: width / 2, y: height / 2 }, origin: { x: 0, y: 0 } },
  );
  // Returning null means there is nothing to drag: either no handle was hit, or the shape is a
  // circle, which has no `base` to measure vertices from.
  const startDrag = (_: unknown, index: number | null) =>
    index === null || shape.kind === 'circle'
      ? null
      : {
          move({ x, y }: ShapePoint) {
            // The pointer is first held inside the image, then made relative to the base of the
            // shape, because that is how vertices are stored. With a width of 100 and a base x of
            // 50, a pointer at x = 130 is clamped to 100 and stored as 50. Rounding keeps whole
            // numbers in the property.
            const vertex = {
              x: Math.round(clamp(x, 0, width) - shape.base.x),
              y: Math.round(clamp(y, 0, height) - shape.base.y),
            };
            // `with` returns a copy with one entry exchanged, so the list used for the current
            // render stays as it was.
            writeVertices(form, vertices.with(index, vertex));
          },
          // Nothing is left to do at the end, as each move has already been written.
          end() {},
        };
  return (
    <Overlay view={view} startDrag={startDrag}>
      {shape.kind === 'circle' ? (
        <circle
          {...shapeStyle}
          cx={shape.center.x * zoom}
          cy={shape.center.y * zoom}
          r={shape.radius * zoom}
        />
      ) : (
        <>
          <polygon
            {...shapeStyle}
            points={shape.points.map(({ x, y }) => `${x * zoom},${y * zoom}`).join(' ')}
          />
          {read('shape') === 'Polygon' &&
            [...shape.points.entries()].map(([index, point]) => (
              <Handle key={index} index={index} position={point} zoom={zoom} />
            ))}
        </>
      )}
    </Overlay>
  );
}

/**
 * The resource may have no URL yet, in which case the preview gets an empty source. The overlay is
 * built from the view that the preview hands over, which carries the image size and the zoom.
 */
function ShapeOnImage({ project, image, form }: { project: Project; image: string; form: PropertiesForm }) {
  return (
    <ImagePreview
      displaySpacedView
      fixedHeight={200}
      resourceName={image}
      imageResourceSource={useResourceUrl(project, image) ?? ''}
      isImageResourceSmooth={isImageResourceSmooth(project, image)}
      renderOverlay={(view) => <PhysicsShapePreview form={form} view={view} />}
    />
  );
}

/**
 * Convexity is judged for the polygon as a whole, so either all rows show the warning or none
 * does. A new vertex starts at (0, 0); if another one is already there, the duplicate makes the
 * polygon count as not convex until one of them is moved.
 */
function PolygonVerticesTable({ form }: { form: PropertiesForm }) {
  const vertices = getVertices(form);
  const highlight = useHighlight();
  const isConvex = isPolygonConvex(vertices);
  return (
    <div style={{ maxWidth: 480 }}>
      {[...vertices.entries()].map(([index, vertex]) => (
        // The rest of a double click deletes no other vertex.
        <div
          key={`${vertices.length} ${index}`}
          style={{ display: 'grid', gridTemplateColumns: '24px 1fr', alignItems: 'center' }}
        >
          {isConvex ? (
            <span />
          ) : (
            <Tooltip title={t('The polygon is not convex')}>
              <WarningIcon fontSize="small" color="warning" />
            </Tooltip>
          )}
          <PositionRow
            item={vertex}
            highlight={highlight}
            onChange={(axis, value) =>
              writeVertices(form, vertices.with(index, { ...vertex, [axis]: value }))
            }
            button={
              <IconButton
                size="small"
                tooltip={msg('Remove')}
                onClick={() => writeVertices(form, vertices.toSpliced(index, 1))}
              >
                <DeleteIcon />
              </IconButton>
            }
          />
        </div>
      ))}
      <IconButton
        size="small"
        tooltip={msg('Add a vertex')}
        disabled={vertices.length >= mostVertices}
        onClick={() => writeVertices(form, [...vertices, { x: 0, y: 0 }])}
      >
        <AddIcon />
      </IconButton>
    </div>
  );
}

export function Physics2BehaviorEditor({
  project,
  projectScopedContainersAccessor,
  ...props
}: BehaviorEditorProps) {
  // The form covers the first behavior only, so the list must not be empty.
  const form = usePropertiesForm(props.behaviors[0]!, props.onBehaviorUpdated);
  const [image, setImage] = useState('');
  // Asked again at each render, because which fields apply can change with the values, such as the
  // chosen shape.
  const isShown = (name: string) => !form.properties.get(name).isHidden();
  // Decides two things below: the vertex table appears only for a polygon, and the second
  // dimension of an edge has no minimum, while for other shapes it starts at 0.
  const shape = form.properties.get('shape').getValue();
  return (
    <ColumnStack noMargin expand>
      <PropertyChoiceSelect form={form} name="bodyType" id="physics2-parameter-body-type" />
      <FieldsRow>
        {['bullet', 'fixedRotation', 'canSleep'].map((name) => (
          <PropertyFlag key={name} form={form} name={name} />
        ))}
      </FieldsRow>
      <ShapeCollisionsNotice />
      <PropertyChoiceSelect form={form} name="shape" id="physics2-parameter-shape" />
      <FieldsRow>
        {isShown('shapeDimensionA') && <PropertyNumberField form={form} name="shapeDimensionA" min={0} />}
        {isShown('shapeDimensionB') && (
          <PropertyNumberField form={form} name="shapeDimensionB" min={shape === 'Edge' ? undefined : 0} />
        )}
        {isShown('polygonOrigin') && <PropertyChoiceSelect form={form} name="polygonOrigin" />}
        <PropertyNumberField form={form} name="shapeOffsetX" />
        <PropertyNumberField form={form} name="shapeOffsetY" />
      </FieldsRow>
      <ResourceSelector
        project={project}
        projectScopedContainersAccessor={projectScopedContainersAccessor}
        resourceKind="image"
        floatingLabelText={t('A temporary image to help you visualize the shape/polygon')}
        initialResourceName=""
        onChange={setImage}
        fullWidth
      />
      {project.getResourcesManager().hasResource(image) ? (
        <ShapeOnImage project={project} image={image} form={form} />
      ) : (
        <EmptyMessage>
          {t(
            'To preview the shape that the Physics engine will use for this object, choose first a temporary image to use for the preview.',
          )}
        </EmptyMessage>
      )}
      {shape === 'Polygon' && <PolygonVerticesTable form={form} />}
      <FieldsRow>
        <PropertyNumberField form={form} name="density" step={0.1} id="physics2-parameter-density" />
        <PropertyNumberField form={form} name="gravityScale" step={0.1} />
      </FieldsRow>
      <MovementRows form={form} angularDampingId="physics2-parameter-angular-damping" />
      <PropertyBitmaskField form={form} name="layers" bitCount={16} />
      <PropertyBitmaskField form={form} name="masks" bitCount={16} />
    </ColumnStack>
  );
}
