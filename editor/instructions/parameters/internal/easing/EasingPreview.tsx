/*
 * Animates two dots side by side, one following the edited curve and one a built-in easing chosen
 * for comparison. A single `progress` from 0 to 1 drives both, so they start and end together and
 * differ only by their easing. Playback starts from the button or from a new `playToken`, and
 * `stop` holds the way to cancel the pending frame, both before a new run and on unmount.
 */
import {
  type CubicBezierPoints,
  defaultEasingNames,
  type Easing,
  getBuiltInEasing,
  getEasingRange,
  makeCubicBezierEasing,
} from '@core/tables/easings';
import { useStableCallback } from '@foundation/hooks/useStableCallback';
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { SelectFieldWithExtraOptions } from '@ui/fields/SelectFieldWithExtraOptions';
import { Slider } from '@ui/fields/Slider';
import { PlayIcon } from '@ui/icons/icons';
import { Text } from '@ui/text/Text';
import { UiThemeContext } from '@ui/themes/UiThemeContext';
import { useContext, useEffect, useMemo, useRef, useState } from 'react';
import type { ValueRange } from './curveGeometry';
import { EasingThumbnail } from './EasingThumbnail';

const comparisonOptions = defaultEasingNames.map((name) => ({
  value: name,
  label: name,
  adornment: <EasingThumbnail easingName={name} height={20} />,
}));

/**
 * Places the dot linearly within the range: a value of 1 in a range from 0 to 1.25 lands at 80%.
 * `range.max` must be greater than `range.min`, or the division fails.
 */
function Track({ value, range, color }: { value: number; range: ValueRange; color: string }) {
  const left = `${((value - range.min) / (range.max - range.min)) * 100}%`;
  const dot = {
    position: 'absolute',
    top: -7,
    width: 16,
    height: 16,
    marginLeft: -8,
    borderRadius: 8,
  } as const;
  return (
    <div
      style={{ position: 'relative', height: 2, margin: 8, background: 'var(--theme-text-disabled-color)' }}
    >
      <div style={{ ...dot, left, backgroundColor: color }} />
    </div>
  );
}

/** Plays the curve beside a built-in one, each time `playToken` changes. */
export function EasingPreview({ points, playToken }: { points: CubicBezierPoints; playToken: number }) {
  const { palette } = useContext(UiThemeContext);
  const [seconds, setSeconds] = useState(1);
  const [comparisonName, setComparisonName] = useState('linear');
  // Linear time, before any easing is applied. It stays at 1 after a run, which leaves the dots at
  // the end.
  const [progress, setProgress] = useState(0);
  const root = useRef<HTMLDivElement>(null);
  // Does nothing until the first run, so it can be called at any time.
  const stop = useRef(() => {});

  const play = useStableCallback(() => {
    // Without this, a second click would leave two loops writing `progress` in turn.
    stop.current();
    // The dialog may be in a pop-out, while the main window is hidden and gets no frames.
    const view = root.current?.ownerDocument.defaultView ?? window;
    // Both readings come from the same clock. The timestamp given to a frame callback would be
    // relative to the start of the window it comes from.
    const startTime = performance.now();
    const step = () => {
      // `seconds` is fixed for the run: moving the slider affects the next one. With 2 seconds,
      // 500 ms give 0.25.
      const elapsed = Math.min(1, (performance.now() - startTime) / (seconds * 1000));
      setProgress(elapsed);
      const frame = elapsed < 1 ? view.requestAnimationFrame(step) : 0;
      // Replaced at each step, as each frame has its own id. Cancelling 0 after the last step has
      // no effect.
      stop.current = () => view.cancelAnimationFrame(frame);
    };
    step();
  });
  useEffect(() => {
    // The reduced motion setting only prevents automatic playback; the Play button still works.
    if (playToken > 0 && !matchMedia('(prefers-reduced-motion: reduce)').matches) play();
  }, [playToken]);
  useEffect(() => () => stop.current(), []);

  const { custom, comparison, range } = useMemo(() => {
    const easings: [Easing, Easing] = [makeCubicBezierEasing(points), getBuiltInEasing(comparisonName)!];
    const ranges = easings.map((easing) => getEasingRange(easing, 200));
    // One range for both tracks, so that equal values line up even when just one of the curves
    // overshoots.
    const [min, max] = [Math.min(...ranges.map(({ min }) => min)), Math.max(...ranges.map(({ max }) => max))];
    return { custom: easings[0], comparison: easings[1], range: { min, max } };
  }, [points, comparisonName]);

  return (
    <div
      ref={root}
      style={{
        display: 'grid',
        gridTemplateColumns: '200px 1fr',
        alignItems: 'center',
        gap: '4px 16px',
        flex: 1,
      }}
    >
      <RaisedButton
        primary
        icon={<PlayIcon />}
        label={t('Play')}
        onClick={play}
        style={{ justifySelf: 'start' }}
      />
      <div style={{ display: 'flex', alignItems: 'center', gap: 16 }}>
        <Text noShrink>{t('Duration')}</Text>
        <Slider
          aria-label={t('Duration')}
          min={0.2}
          max={3}
          step={0.1}
          value={seconds}
          onChange={setSeconds}
        />
        <Text noShrink>{t('{0} s', { 0: seconds.toFixed(1) })}</Text>
      </div>
      <Text>{t('Custom')}</Text>
      <Track value={custom(progress)} range={range} color={palette.secondary} />
      <SelectFieldWithExtraOptions
        fullWidth
        floatingLabelText={t('Compare to')}
        options={comparisonOptions}
        value={comparisonName}
        onChange={setComparisonName}
      />
      <Track value={comparison(progress)} range={range} color={palette.primary} />
    </div>
  );
}
