/*
 * Lets the user type a cubic-bezier curve, either as four separate coordinates or as one text, and
 * hands the complete set of points to the parent. It holds no curve of its own: the fields show
 * `points`, and a committed edit goes out through `onChangePoints` to come back as new props. Text
 * that doesn't parse goes to `onInvalidValue` instead, and the parent returns it as
 * `invalidValueText`, so that it stays visible with an error.
 */
import {
  type CubicBezierPoints,
  formatCubicBezier,
  parseCubicBezier,
  roundEasingCoordinate,
} from '@core/tables/easings';
import { msg, t } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { SemiControlledTextField } from '@ui/fields/SemiControlledTextField';
import { CopyIcon } from '@ui/icons/icons';
import { isValidateKey } from '@ui/keyboard/keys';
import type { KeyboardEvent, MouseEvent } from 'react';
import { clampTime } from './curveGeometry';

interface CubicBezierValueEditorProps {
  points: CubicBezierPoints;
  invalidValueText: string | null;
  onChangePoints: (points: CubicBezierPoints) => void;
  onInvalidValue: (text: string) => void;
}

const coordinateLabels = ['x1', 'y1', 'x2', 'y2'];

/** Commits when the field is left, and on Enter. */
const committing = (commit: (text: string) => void) => ({
  commitOnBlur: true,
  onChange: commit,
  onKeyDown: (event: KeyboardEvent<HTMLInputElement | HTMLTextAreaElement>) => {
    // Reads the field itself, since with `commitOnBlur` the typed text has not been reported
    // through `onChange` yet.
    if (isValidateKey(event)) commit(event.currentTarget.value);
  },
});

export function CubicBezierValueEditor(props: CubicBezierValueEditorProps) {
  const { points, invalidValueText, onChangePoints } = props;
  const isTime = (index: number) => index % 2 === 0;

  const commitCoordinate = (index: number, text: string) => {
    // The blank check is needed because Number('') is 0, which would move the point. Rejected text
    // leaves the curve as it was.
    if (text.trim() === '' || !Number.isFinite(Number(text))) return;
    const coordinate = roundEasingCoordinate(Number(text));
    // A copy, since `points` belongs to the parent. Typing 1.4 gives 1 for x1 but stays 1.4 for
    // y1, because only times are clamped.
    const changed: [number, number, number, number] = [...points];
    changed[index] = isTime(index) ? clampTime(coordinate) : coordinate;
    onChangePoints(changed);
  };
  const commitText = (text: string) => {
    const parsed = parseCubicBezier(text);
    if (parsed) onChangePoints(parsed);
    else props.onInvalidValue(text);
  };
  // Goes through the window that holds the button, as browsers refuse clipboard writes from a
  // document without focus.
  const copy = ({ currentTarget }: MouseEvent) =>
    currentTarget.ownerDocument.defaultView?.navigator.clipboard
      .writeText(formatCubicBezier(points))
      .catch((error) => console.error('[CubicBezierValueEditor] Unable to copy the curve:', error));

  return (
    <div style={{ display: 'grid', gridTemplateColumns: 'repeat(4, 1fr)', gap: 8 }}>
      {coordinateLabels.map((label, index) => (
        <SemiControlledTextField
          key={label}
          {...committing((text) => commitCoordinate(index, text))}
          {...(isTime(index) && { min: 0, max: 1 })}
          type="number"
          step={0.01}
          floatingLabelText={label}
          value={String(roundEasingCoordinate(points[index]!))}
        />
      ))}
      <div style={{ gridColumn: '1 / -1' }}>
        <SemiControlledTextField
          {...committing(commitText)}
          fullWidth
          floatingLabelText={t('Value')}
          value={invalidValueText ?? formatCubicBezier(points)}
          errorText={
            invalidValueText !== null &&
            t('Enter a cubic-bezier(x1, y1, x2, y2) value. x1 and x2 must be between 0 and 1.')
          }
          endAdornment={
            <IconButton size="small" tooltip={msg('Copy')} onClick={copy}>
              <CopyIcon fontSize="small" />
            </IconButton>
          }
        />
      </div>
    </div>
  );
}
