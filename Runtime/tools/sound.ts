import { perScene } from '../scene/perScene';
import type { RuntimeScene } from '../scene/RuntimeScene';

/* Volumes go from 0 to 100. A pitch of 1 is that of the file. */

/** How events have last started each sound and each piece of music. */
const getStarts = perScene(() => new Map<string, { frame: number; volume: number; pitch: number }>());

const instructionsOf = (kind: 'sound' | 'music') => {
  function play(
    scene: RuntimeScene,
    file: string,
    isLooping: boolean,
    volume: number,
    pitch: number,
    channel?: number,
  ): void {
    const { sounds } = scene.game;
    const starts = getStarts(scene);
    const id = `${kind} ${file} ${channel}`;
    const last = starts.get(id);
    const frame = scene.getFrameNumber();
    starts.set(id, { frame, volume, pitch });
    // Music, and what repeats, goes on while events start it in each frame: it would never get beyond its beginning.
    const isGoingOn = last && [0, 1].includes(frame - last.frame) && (isLooping || kind === 'music');
    const playback = isGoingOn && sounds.findPlayback(kind, file, channel);
    if (!playback) {
      sounds[kind === 'music' ? 'playMusic' : 'playSound'](file, isLooping, volume, pitch, channel);
      return;
    }
    // Otherwise, it stays as loud as events have set it since the last start.
    if (volume !== last.volume) playback.setVolume(volume / 100);
    if (pitch !== last.pitch) playback.setPitch(pitch);
  }
  /** Whatever plays on a channel. An empty one is silent and stopped. */
  const playedOn = (scene: RuntimeScene, channel: number) => scene.game.sounds.getOnChannel(kind, channel);
  return {
    play,
    playOnChannel: (
      scene: RuntimeScene,
      file: string,
      channel: number,
      isLooping: boolean,
      volume: number,
      pitch: number,
    ): void => play(scene, file, isLooping, volume, pitch, channel),
    isPlaying: (scene: RuntimeScene, channel: number): boolean =>
      playedOn(scene, channel)?.isPlaying() ?? false,
    /** Also while what played there waits for its paused scene: the scene over that one can use the channel. */
    isStopped: (scene: RuntimeScene, channel: number): boolean => {
      const playback = playedOn(scene, channel);
      return !playback || playback.hasEnded() || playback.isWaiting();
    },
    pause: (scene: RuntimeScene, channel: number): void => playedOn(scene, channel)?.pause(),
    resume: (scene: RuntimeScene, channel: number): void => playedOn(scene, channel)?.resume(),
    stop: (scene: RuntimeScene, channel: number): void => playedOn(scene, channel)?.stop(),
    getVolume: (scene: RuntimeScene, channel: number): number =>
      (playedOn(scene, channel)?.getVolume() ?? 1) * 100,
    setVolume: (scene: RuntimeScene, channel: number, volume: number): void =>
      playedOn(scene, channel)?.setVolume(volume / 100),
  };
};

const sounds = instructionsOf('sound');
export const playSound = sounds.play;
export const playSoundOnChannel = sounds.playOnChannel;
export const isSoundPlaying = sounds.isPlaying;
export const isSoundStopped = sounds.isStopped;
export const pauseSoundOnChannel = sounds.pause;
export const resumeSoundOnChannel = sounds.resume;
export const stopSoundOnChannel = sounds.stop;
export const getSoundVolume = sounds.getVolume;
export const setSoundVolume = sounds.setVolume;

const music = instructionsOf('music');
export const playMusic = music.play;
export const playMusicOnChannel = music.playOnChannel;
export const isMusicPlaying = music.isPlaying;
export const isMusicStopped = music.isStopped;
export const pauseMusicOnChannel = music.pause;
export const resumeMusicOnChannel = music.resume;
export const stopMusicOnChannel = music.stop;
export const getMusicVolume = music.getVolume;
export const setMusicVolume = music.setVolume;

export const getGlobalVolume = (scene: RuntimeScene): number => scene.game.sounds.getGlobalVolume();
export const setGlobalVolume = (scene: RuntimeScene, volume: number): void =>
  scene.game.sounds.setGlobalVolume(volume);
export const stopAll = (scene: RuntimeScene): void => scene.game.sounds.stopAll();
