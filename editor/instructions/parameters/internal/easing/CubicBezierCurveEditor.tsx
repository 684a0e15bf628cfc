import { type CubicBezierPoints, roundEasingCoordinate } from '@core/tables/easings';
import type { Point } from '@editor/geometry/Point';
import { t } from '@foundation/i18n';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { type KeyboardEvent, type PointerEvent, useContext, useRef, useState } from 'react';
import {
  type ControlPointIndex,
  getControlPoint,
  getVerticalRange,
  makeCurveView,
  type ValueRange,
  withControlPoint,
} from './curveGeometry';

interface CubicBezierCurveEditorProps {
  points: CubicBezierPoints;
  onChange: (points: CubicBezierPoints) => void;
  /** A drag has ended. */
  onRelease: () => void;
  size: number;
}

const arrowDirections: Partial<Record<string, Point>> = {
  ArrowLeft: { x: -1, y: 0 },
  ArrowRight: { x: 1, y: 0 },
  ArrowUp: { x: 0, y: 1 },
  ArrowDown: { x: 0, y: -1 },
};

const toHundredths = ({ x, y }: Point): Point => ({
  x: Math.round(x * 100) / 100,
  y: Math.round(y * 100) / 100,
});
const formatPoint = ({ x, y }: Point) => `${x} ${y}`;

export function CubicBezierCurveEditor({ points, onChange, onRelease, size }: CubicBezierCurveEditorProps) {
  const { palette, text } = useContext(UiThemeContext);
  const drawing = useRef<SVGSVGElement>(null);
  /** The range is frozen during a drag, so that the view doesn't rescale under the pointer. */
  const [drag, setDrag] = useState<{ index: ControlPointIndex; range: ValueRange } | null>(null);
  const [activeIndex, setActiveIndex] = useState<ControlPointIndex | null>(null);
  const range = drag?.range ?? getVerticalRange(points);
  const { toDrawing, toCurve } = makeCurveView(size, range);
  const [start, end] = [toDrawing({ x: 0, y: 0 }), toDrawing({ x: 1, y: 1 })];
  const [first, second] = [toDrawing(getControlPoint(points, 0)), toDrawing(getControlPoint(points, 1))];
  const handles = [
    { index: 0, at: first, anchor: start, color: palette.primary, label: t('Control point 1') },
    { index: 1, at: second, anchor: end, color: palette.secondary, label: t('Control point 2') },
  ] as const;

  const getPointerPosition = ({ clientX, clientY }: PointerEvent): Point => {
    const { left, top, width } = drawing.current!.getBoundingClientRect();
    return { x: ((clientX - left) * size) / width, y: ((clientY - top) * size) / width };
  };
  const moveToPointer = (index: ControlPointIndex, event: PointerEvent) => {
    const point = toCurve(getPointerPosition(event));
    onChange(withControlPoint(points, index, event.altKey ? point : toHundredths(point)));
  };
  const beginDrag = (index: ControlPointIndex, event: PointerEvent) => {
    event.stopPropagation();
    drawing.current?.setPointerCapture(event.pointerId);
    setDrag({ index, range });
    setActiveIndex(index);
  };
  const endDrag = () => {
    if (!drag) return;
    setDrag(null);
    onRelease();
  };
  const grabNearestHandle = (event: PointerEvent) => {
    const { x, y } = getPointerPosition(event);
    const index = Math.hypot(first.x - x, first.y - y) <= Math.hypot(second.x - x, second.y - y) ? 0 : 1;
    beginDrag(index, event);
    moveToPointer(index, event);
  };
  const moveByKey = (index: ControlPointIndex, event: KeyboardEvent) => {
    const direction = arrowDirections[event.key];
    if (!direction) return;
    event.preventDefault();
    const step = event.shiftKey ? 0.1 : 0.01;
    const { x, y } = getControlPoint(points, index);
    onChange(
      withControlPoint(points, index, toHundredths({ x: x + direction.x * step, y: y + direction.y * step })),
    );
  };

  return (
    <svg
      ref={drawing}
      role="group"
      aria-label={t('Easing curve')}
      width={size}
      height={size}
      viewBox={`0 0 ${size} ${size}`}
      style={{ display: 'block', touchAction: 'none', overflow: 'visible', cursor: 'crosshair' }}
      onPointerDown={grabNearestHandle}
      onPointerMove={(event) => drag && moveToPointer(drag.index, event)}
      onPointerUp={endDrag}
      onPointerCancel={endDrag}
    >
      <g fill="none" strokeWidth={2}>
        <path
          d={`M${formatPoint(start)}H${end.x}V${end.y}H${start.x}Z`}
          stroke={text.color.disabled}
          strokeWidth={1}
          strokeDasharray="4 4"
        />
        {handles.map(({ index, anchor, at, color }) => (
          <path key={index} d={`M${formatPoint(anchor)}L${formatPoint(at)}`} stroke={color} strokeWidth={1} />
        ))}
        <path
          d={`M${formatPoint(start)}C${[first, second, end].map(formatPoint).join(' ')}`}
          stroke={palette.secondary}
        />
      </g>
      {handles.map(({ index, at, color, label }) => {
        const { x, y } = getControlPoint(points, index);
        return (
          <g
            key={index}
            role="slider"
            tabIndex={0}
            aria-label={label}
            aria-valuemin={0}
            aria-valuemax={1}
            aria-valuenow={x}
            aria-valuetext={`${roundEasingCoordinate(x)}, ${roundEasingCoordinate(y)}`}
            transform={`translate(${formatPoint(at)})`}
            style={{ cursor: 'grab', outline: 'none' }}
            onFocus={() => setActiveIndex(index)}
            onBlur={() => setActiveIndex(null)}
            onPointerDown={(event) => {
              event.currentTarget.focus();
              beginDrag(index, event);
            }}
            onKeyDown={(event) => moveByKey(index, event)}
          >
            <circle
              r={12}
              fill="transparent"
              stroke={activeIndex === index ? color : 'none'}
              strokeWidth={2}
            />
            <circle r={8} fill={color} />
          </g>
        );
      })}
    </svg>
  );
}
