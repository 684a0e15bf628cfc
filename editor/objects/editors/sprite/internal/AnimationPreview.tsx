/*
 * Plays the frames of a direction and edits their speed, either as seconds between frames or as
 * frames per second. A loop on animation frames advances a position counted in frames, from which
 * the shown index is derived. The loop halts while the image of a new frame is loading and resumes
 * once that image has loaded or failed. Changing the speed in the preview stores the new time,
 * then plays from the start.
 */
import type { Direction, Project } from '@core/library';
import { TextValueField } from '@editor/properties/valueFields';
import { isImageResourceSmooth } from '@editor/resources/resourceKinds';
import { useResourceUrl } from '@editor/resources/useResourceUrl';
import { t } from '@foundation/i18n';
import { toFixedWithoutTrailingZeros } from '@foundation/numbers';
import { FlatButton } from '@ui/buttons/FlatButton';
import { PauseIcon, PlayIcon, ReloadIcon } from '@ui/icons/icons';
import { outlineIcon } from '@ui/icons/outlineIcon';
import { RowStack } from '@ui/layout/RowStack';
import { ImagePreview } from '@ui/media/ImagePreview';
import { Text } from '@ui/text/Text';
import { Timer } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';

const TimerIcon = outlineIcon(Timer);
/**
 * Keeps the time above zero, since the playback divides by it.
 */
const minTimeBetweenFrames = 0.00001;

/**
 * Time is in seconds. The callback has to store it in the direction, as the fields only read it
 * from there.
 */
interface TimeProps {
  direction: Direction;
  onChangeTime(seconds: number): void;
}

export function TimeBetweenFramesField({ direction, onChangeTime }: TimeProps) {
  const isEmpty = direction.sprites.length === 0;
  return (
    <>
      <span title={t('Time between frames')} style={{ display: 'flex', marginRight: 6 }}>
        <TimerIcon fontSize="small" color={isEmpty ? 'disabled' : undefined} />
      </span>
      <TextValueField
        id="direction-time-between-frames"
        aria-label={t('Time between frames')}
        type="number"
        commitOnBlur
        step={0.005}
        min={0.01}
        max={5}
        style={{ width: 92 }}
        disabled={isEmpty}
        value={toFixedWithoutTrailingZeros(direction.timeBetweenFrames, 6)}
        onChange={(text) => {
          // An emptied field gives NaN, which passes through Math.max and is stopped by the check
          // below. A 0 is raised to the minimum.
          const seconds = Math.max(Number.parseFloat(text), minTimeBetweenFrames);
          if (Number.isFinite(seconds) && seconds !== direction.timeBetweenFrames) onChangeTime(seconds);
        }}
      />
    </>
  );
}

/** Plays the frames of a direction. */
export function AnimationPreview({ project, direction, onChangeTime }: TimeProps & { project: Project }) {
  const [index, setIndex] = useState(0);
  const [isPaused, setIsPaused] = useState(false);
  /** In frames since the start. */
  const position = useRef(0);
  // The image that last finished loading, or failed to. Failures count too, otherwise one broken
  // image would stop the playback for good.
  const [settledName, setSettledName] = useState<string | null>(null);
  const name = direction.sprites[index]?.image ?? '';
  const url = useResourceUrl(project, name);
  // A new frame has a name that differs from the settled one, which pauses the loop until its
  // image arrives. Without a URL there is no image to wait for. Consecutive frames with the same
  // image play on without a pause.
  const isPlaying = !isPaused && (url === null || settledName === name);

  useEffect(() => {
    if (!isPlaying) return;
    // Set anew at each start, so time spent paused or loading does not count as played.
    let lastTime = performance.now();
    let request = requestAnimationFrame(function tick(time) {
      // Read at each tick, because the direction is changed in place and the effect does not run
      // again for that.
      const { sprites, looping, timeBetweenFrames } = direction;
      // With 0.08 seconds between frames, a tick of 16 ms adds 0.2 frames. The fraction is kept
      // for the next tick. The timestamp of the first tick can be earlier than the start, hence
      // the lower limit of 0.
      position.current +=
        Math.max(0, time - lastTime) / 1000 / Math.max(timeBetweenFrames, minTimeBetweenFrames);
      lastTime = time;
      const played = Math.floor(position.current);
      // With 5 frames, position 7 shows index 2 when looping and stays on the last index, 4,
      // otherwise.
      setIndex(looping ? played % sprites.length : Math.min(played, sprites.length - 1));
      request = requestAnimationFrame(tick);
    });
    return () => cancelAnimationFrame(request);
  }, [isPlaying, direction]);

  const restart = () => {
    // The position must go back together with the index, or the next tick would jump to where the
    // playback was.
    position.current = 0;
    setIndex(0);
    setIsPaused(false);
  };
  const changeTime = (seconds: number) => {
    onChangeTime(seconds);
    restart();
  };

  return (
    <>
      <ImagePreview
        keepView
        resourceName={name}
        imageResourceSource={url ?? ''}
        isImageResourceSmooth={isImageResourceSmooth(project, name)}
        onImageLoaded={() => setSettledName(name)}
        onImageError={() => setSettledName(name)}
      />
      <RowStack alignItems="center">
        <Text noMargin>{t('FPS:')}</Text>
        <TextValueField
          aria-label={t('FPS:')}
          type="number"
          commitOnBlur
          min={0}
          max={100}
          style={{ width: 92 }}
          value={toFixedWithoutTrailingZeros(1 / direction.timeBetweenFrames, 4)}
          onChange={(text) => {
            // An empty text counts as 0 and is ignored like negative numbers, which avoids
            // dividing by zero. 25 frames per second become 0.04 seconds.
            if (Number(text) > 0) changeTime(1 / Number(text));
          }}
        />
        <TimeBetweenFramesField direction={direction} onChangeTime={changeTime} />
        <FlatButton label={t('Replay')} leftIcon={<ReloadIcon />} onClick={restart} />
        <FlatButton
          label={isPaused ? t('Play') : t('Pause')}
          leftIcon={isPaused ? <PlayIcon /> : <PauseIcon />}
          onClick={() => setIsPaused(!isPaused)}
        />
      </RowStack>
    </>
  );
}
