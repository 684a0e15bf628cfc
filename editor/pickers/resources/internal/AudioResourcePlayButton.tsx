import { msg } from '@foundation/i18n';
import { IconButton } from '@ui/buttons/IconButton';
import { PauseIcon, PlayIcon } from '@ui/icons/icons';
import { CircularProgress } from '@ui/status/CircularProgress';
import { useEffect, useRef, useState } from 'react';

/** Plays a sound, which is only loaded at the first click. */
export function AudioResourcePlayButton({ soundSrc }: { soundSrc: string }) {
  const [status, setStatus] = useState<'stopped' | 'loading' | 'playing'>('stopped');
  const audio = useRef<HTMLAudioElement>(null);

  useEffect(() => {
    const element = new Audio();
    element.preload = 'none';
    element.src = soundSrc;
    const listening = new AbortController();
    const { signal } = listening;
    element.addEventListener('playing', () => setStatus('playing'), { signal });
    // The end of the sound pauses it, too.
    for (const name of ['pause', 'error'])
      element.addEventListener(name, () => setStatus('stopped'), { signal });
    audio.current = element;
    return () => {
      listening.abort();
      element.pause();
      element.removeAttribute('src');
      setStatus('stopped');
    };
  }, [soundSrc]);

  const toggle = () => {
    if (status === 'playing') return audio.current?.pause();
    setStatus('loading');
    audio.current?.play().catch(() => setStatus('stopped'));
  };

  const Icon = status === 'playing' ? PauseIcon : PlayIcon;
  return (
    <IconButton
      size="small"
      tooltip={status === 'playing' ? msg('Pause') : msg('Play')}
      disabled={status === 'loading'}
      onClick={toggle}
    >
      {status === 'loading' ? <CircularProgress size={24} /> : <Icon />}
    </IconButton>
  );
}
