/*
 * Draws the collision polygons of a frame over its image, and turns a press into the drag of a
 * vertex, either an existing one or one inserted on a nearby edge. Vertices are in image pixels
 * and are multiplied by the zoom to be drawn, so screen distances are divided by it. A drag alters
 * the vertex in place and redraws only this overlay; the parent learns of it through onEdited,
 * once the drag ends.
 */
import type { Polygon2d, Vector2f } from '@core/library';
import { useForceUpdate } from '@foundation/hooks/useForceUpdate';
import { clamp } from '@foundation/numbers';
import type { ImagePreviewOverlayProps } from '@ui/media/ImagePreview';
import { useState } from 'react';
import { type Drag, Handle, type Highlight, Overlay, snapToHalfPixel } from '../../../../internal/handles';
import { findMergePoint, findNearestEdgePoint, insertVertex, type Position } from './maskGeometry';

const maskStyle = {
  fill: 'rgba(255,133,105,0.2)',
  stroke: 'rgba(255,133,105,0.5)',
  strokeWidth: 2,
  fillRule: 'evenodd',
} as const;

interface MaskOverlayProps {
  view: ImagePreviewOverlayProps;
  /** Null for the full image. */
  polygons: readonly Polygon2d[] | null;
  isEditable: boolean;
  highlight: Highlight;
  onEdited(): void;
}

export function MaskOverlay({ view, polygons, isEditable, highlight, onEdited }: MaskOverlayProps) {
  const { imageZoomFactor: zoom, imageWidth, imageHeight } = view;
  const forceUpdate = useForceUpdate();
  const [proposal, setProposal] = useState<Position | null>(null);
  // An empty list disables handles, edge insertion and proposals at once when the mask is
  // read-only or is the full image.
  const editable = (isEditable && polygons) || [];
  const handles = editable.flatMap((polygon) =>
    polygon.vertices.items.map((vertex) => ({ polygon, vertex })),
  );

  const dragVertex = (polygon: Polygon2d, vertex: Vector2f): Drag => {
    const index = polygon.vertices.items.indexOf(vertex);
    let mergePoint: Position | null = null;
    setProposal(null);
    highlight.select(vertex);
    return {
      move({ x, y }) {
        Object.assign(vertex, { x: clamp(x, 0, imageWidth), y: clamp(y, 0, imageHeight) });
        // The vertex must be moved first, because findMergePoint reads its position from the
        // polygon. A merge point then replaces the clamped position.
        mergePoint = findMergePoint(polygon, index, zoom);
        if (mergePoint) Object.assign(vertex, { x: mergePoint.x, y: mergePoint.y });
        forceUpdate();
      },
      end() {
        // A vertex released on its merge point is dropped. findMergePoint gives null for three
        // vertices or fewer, so a triangle never loses one here.
        if (mergePoint) vn.removeFromVectorVector2f(polygon.vertices, index);
        else Object.assign(vertex, snapToHalfPixel(vertex));
        onEdited();
      },
    };
  };
  const startDrag = (position: Position, handle: number | null) => {
    // A press outside the handles reads index -1, which gives undefined, and falls through to the
    // edges.
    const pressed = handles[handle ?? -1];
    if (pressed) return dragVertex(pressed.polygon, pressed.vertex);
    // At zoom 2, the press must be less than 5 image pixels from an edge, at a point more than 10
    // from both its ends. Hovering reaches four times farther, so the proposal appears before a
    // press would insert it.
    const edge = findNearestEdgePoint(editable, position, 20 / zoom, 10 / zoom);
    return edge && dragVertex(edge.polygon, insertVertex(edge.polygon, edge.index, edge.point));
  };

  return (
    <Overlay
      view={view}
      startDrag={startDrag}
      onHover={(position) =>
        setProposal(findNearestEdgePoint(editable, position, 20 / zoom, 40 / zoom)?.point ?? null)
      }
    >
      {polygons?.map(({ ptr, vertices }) => (
        <polygon
          key={ptr}
          {...maskStyle}
          points={vertices.items.map(({ x, y }) => `${x * zoom},${y * zoom}`).join(' ')}
        />
      )) ?? <rect {...maskStyle} width={imageWidth * zoom} height={imageHeight * zoom} />}
      {handles.map(({ vertex }, index) => (
        <Handle
          key={vertex.ptr}
          index={index}
          position={vertex}
          zoom={zoom}
          isSelected={vertex === highlight.selected}
          isHovered={vertex === highlight.hovered}
        />
      ))}
      {isEditable && proposal && <Handle isHovered position={proposal} zoom={zoom} />}
    </Overlay>
  );
}
