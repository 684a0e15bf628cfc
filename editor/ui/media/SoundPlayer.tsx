/*
 * Plays one sound at a time, with play and skip buttons, the time and, except on mobile, a
 * waveform. One effect creates a sound for the current source and destroys it when the source,
 * layout or colors change. The isPlaying state is the single switch: buttons, the handle and sound
 * events set it, and a second effect turns each change into play or pause. Skipping remembers
 * whether the old sound was playing, so that the next one can go on once it has loaded.
 */
import { useLatestRef } from '@foundation/hooks/useLatestRef';
import { msg } from '@foundation/i18n';
import { formatDurationInSeconds } from '@foundation/text/formatDurationInSeconds';
import Divider from '@mui/material/Divider';
import {
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { IconButton } from '../buttons/IconButton';
import { PlayButton } from '../buttons/PlayButton';
import { SkipBackIcon, SkipForwardIcon } from '../icons/icons';
import { RowStack } from '../layout/RowStack';
import { Text } from '../text/Text';
import { textEllipsisStyle } from '../text/textEllipsisStyle';
import { UiThemeContext } from '../themes/UiThemeContext';
import { useWindowSize } from '../window/useWindowSize';
import { createSound, type Sound } from './internal/createSound';

export interface SoundPlayerHandle {
  /** Plays when forced, else toggles between playing and paused. */
  playPause: (forcePlay?: boolean) => void;
}

interface SoundPlayerProps {
  /**
   * With null no sound is created, and play requests are ignored.
   */
  soundSrc: string | null;
  title?: ReactNode;
  subtitle?: ReactNode;
  onSoundLoaded: () => void;
  onSoundError?: () => void;
  /** The next sound plays by itself when this one was playing. */
  onSkipBack?: () => void;
  /**
   * Without a callback the button is disabled.
   */
  onSkipForward?: () => void;
  ref?: Ref<SoundPlayerHandle>;
}

export function SoundPlayer(props: SoundPlayerProps) {
  const { soundSrc, onSkipBack, onSkipForward } = props;
  const { isMobile } = useWindowSize();
  const { waveColor, progressColor } = useContext(UiThemeContext).soundPlayer;
  const waveform = useRef<HTMLDivElement>(null);
  const sound = useRef<Sound | null>(null);
  // Null until the sound has loaded, and shown as "..".
  const [duration, setDuration] = useState<number | null>(null);
  const [currentTime, setCurrentTime] = useState<number | null>(null);
  const [isPlaying, setIsPlaying] = useState(false);
  // A ref, because it must outlive the change of source and no output depends on it.
  const playsAfterLoading = useRef(false);
  // The sound's events call the callbacks through this, so a parent that passes new functions on
  // each render doesn't cause the sound to be created again.
  const latest = useLatestRef(props);

  useEffect(() => {
    // Needed for playing on after a skip: the play effect runs when isPlaying changes, so it has
    // to fall to false here before onLoaded can raise it for the new sound.
    setIsPlaying(false);
    setDuration(null);
    setCurrentTime(null);
    if (!soundSrc) return;
    const events = {
      onLoading: () => setIsPlaying(false),
      onLoaded: (seconds: number) => {
        // Rounded up, so a sound of 12.3 seconds is shown as 13.
        setDuration(Math.ceil(seconds));
        setCurrentTime(0);
        latest.current.onSoundLoaded();
        if (playsAfterLoading.current) setIsPlaying(true);
      },
      onTime: setCurrentTime,
      // Without this the button would still show a playing sound, and the next press would pause
      // instead of starting again.
      onFinished: () => setIsPlaying(false),
      onError: () => latest.current.onSoundError?.(),
    };
    // Null on mobile, where the waveform element isn't rendered. That is why isMobile is a
    // dependency: the sound has to be attached again when the element comes or goes.
    const container = waveform.current;
    const created = createSound(soundSrc, events, container && { container, waveColor, progressColor });
    sound.current = created;
    return () => {
      // Cleared first, so that the play effect can't reach a destroyed sound.
      sound.current = null;
      created.destroy();
    };
  }, [soundSrc, isMobile, waveColor, progressColor]);

  // Declared after the effect that creates the sound, so on mounting the ref is already filled
  // when this runs.
  useEffect(() => {
    if (isPlaying) sound.current?.play();
    else sound.current?.pause();
  }, [isPlaying]);

  const playPause = (forcePlay?: boolean) => {
    // Passing true always plays. False acts like no argument: it toggles and doesn't force a
    // pause.
    if (soundSrc) setIsPlaying((wasPlaying) => forcePlay || !wasPlaying);
  };
  // Without a dependency list the handle is renewed on each render and so uses the current source.
  useImperativeHandle(props.ref, () => ({ playPause }));

  const skip = (callback?: () => void) => () => {
    // Recorded before the callback, which may change the source and thereby reset isPlaying. A
    // paused player stays paused after skipping.
    playsAfterLoading.current = isPlaying;
    callback?.();
  };
  const formatTime = (seconds: number | null) => (seconds === null ? '..' : formatDurationInSeconds(seconds));

  return (
    <div style={{ display: 'flex', alignItems: 'center', gap: 8, minHeight: 70, padding: '0 4px' }}>
      <RowStack noMargin alignItems="center">
        <IconButton size="small" disabled={!onSkipBack} onClick={skip(onSkipBack)} tooltip={msg('Previous')}>
          <SkipBackIcon />
        </IconButton>
        <PlayButton primary isPlaying={isPlaying} onClick={() => playPause()} />
        <IconButton
          size="small"
          disabled={!onSkipForward}
          onClick={skip(onSkipForward)}
          tooltip={msg('Next')}
        >
          <SkipForwardIcon />
        </IconButton>
      </RowStack>
      <Divider orientation="vertical" flexItem />
      <div style={{ minWidth: 0 }}>
        <Text noMargin size="sub-title" style={textEllipsisStyle}>
          {props.title || '-'}
        </Text>
        <Text noMargin size="body-small" color="secondary" style={textEllipsisStyle}>
          {props.subtitle || '-'}
        </Text>
      </div>
      <div
        style={{
          display: 'flex',
          flex: 1,
          minWidth: 0,
          alignItems: 'center',
          justifyContent: soundSrc && !isMobile ? 'space-between' : 'flex-end',
        }}
      >
        {!isMobile && <div ref={waveform} style={{ width: 'calc(100% - 100px)' }} />}
        <Text noMargin size="sub-title" noShrink displayInlineAsSpan>
          {formatTime(currentTime)}
          {'\u00a0'}
          <Text noMargin size="sub-title" color="secondary" displayInlineAsSpan>
            /{formatTime(duration)}
          </Text>
        </Text>
      </div>
    </div>
  );
}
