/*
 * Maps the range of a parameter to whole slider steps and back. For parameters that are fine when
 * small, a cube root leads to the position and a cube leads back; the two must stay inverse, or
 * the thumb would jump while it is dragged.
 */
import type { Parameter } from './Sound';

const steps = 1000;

/** Where on the slider a value is, from 0 to `steps`. */
const positionOf = ({ min, max, isFineWhenSmall }: Parameter, value: number): number => {
  const part = (value - min) / (max - min);
  // With a range from 0 to 2, 0.25 is the part 0.125, whose cube root 0.5 gives position 500
  // instead of 125.
  return Math.round((isFineWhenSmall ? Math.cbrt(part) : part) * steps);
};

const valueAt = ({ min, max, isFineWhenSmall }: Parameter, position: number): number => {
  const part = position / steps;
  return min + (isFineWhenSmall ? part ** 3 : part) * (max - min);
};

/** Three significant digits are enough. */
const format = (value: number): string => String(Number(value.toPrecision(3)));

export function ParameterSlider({
  parameter,
  value,
  onChange,
  onChosen,
}: {
  parameter: Parameter;
  value: number;
  onChange: (value: number) => void;
  /** The slider was let go of. */
  onChosen: () => void;
}) {
  return (
    <label className="parameter">
      <span>{parameter.label}</span>
      <span className="value">
        {format(value)} {parameter.unit}
      </span>
      <input
        type="range"
        min={0}
        max={steps}
        value={positionOf(parameter, value)}
        onChange={({ target }) => onChange(valueAt(parameter, target.valueAsNumber))}
        onPointerUp={onChosen}
        onKeyUp={onChosen}
      />
    </label>
  );
}
