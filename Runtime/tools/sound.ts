import { perScene } from '../scene/perScene';
import type { RuntimeScene } from '../scene/RuntimeScene';

/* Volumes go from 0 to 100. A pitch of 1 is that of the file. */

/** What events start when their scene is resumed takes the place of what it would go on with. */
function replaceResumed(
  scene: RuntimeScene,
  kind: 'sound' | 'music',
  file: string,
  isLooping: boolean,
): void {
  if (scene.hasJustResumed()) scene.game.sounds.stopResumed(kind, file, isLooping);
}

export function playSound(
  scene: RuntimeScene,
  file: string,
  isLooping: boolean,
  volume: number,
  pitch: number,
  channel?: number,
): void {
  replaceResumed(scene, 'sound', file, isLooping);
  scene.game.sounds.playSound(file, isLooping, volume, pitch, channel);
}
export const playSoundOnChannel = (
  scene: RuntimeScene,
  file: string,
  channel: number,
  isLooping: boolean,
  volume: number,
  pitch: number,
): void => playSound(scene, file, isLooping, volume, pitch, channel);

/** The last frame in which events have started each piece of music. Loads can lead back to earlier frames. */
const getStarts = perScene(() => ({ frames: new Map<string, number>() }), 'Music');
export function playMusic(
  scene: RuntimeScene,
  file: string,
  isLooping: boolean,
  volume: number,
  pitch: number,
  channel?: number,
): void {
  const { sounds } = scene.game;
  const starts = getStarts(scene).frames;
  const frame = scene.getFrameNumber();
  const key = `${file} ${channel}`;
  // What events start in each frame goes on. It would never get far on a channel, and else be there a thousand times.
  const isGoingOn = frame - (starts.get(key) ?? -2) <= 1 && sounds.isMusicPlaying(file, channel);
  starts.set(key, frame);
  if (isGoingOn) return;
  replaceResumed(scene, 'music', file, isLooping);
  sounds.playMusic(file, isLooping, volume, pitch, channel);
}
export const playMusicOnChannel = (
  scene: RuntimeScene,
  file: string,
  channel: number,
  isLooping: boolean,
  volume: number,
  pitch: number,
): void => playMusic(scene, file, isLooping, volume, pitch, channel);

/** The conditions and actions on whatever plays on a channel. An empty channel is silent and stopped. */
const controlsOf = (kind: 'sound' | 'music') => {
  const playedOn = (scene: RuntimeScene, channel: number) => scene.game.sounds.getOnChannel(kind, channel);
  return {
    isPlaying: (scene: RuntimeScene, channel: number): boolean =>
      playedOn(scene, channel)?.isPlaying() ?? false,
    /** Also while what played there waits for its paused scene: events play other music then. */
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

const sounds = controlsOf('sound');
export const isSoundPlaying = sounds.isPlaying;
export const isSoundStopped = sounds.isStopped;
export const pauseSoundOnChannel = sounds.pause;
export const resumeSoundOnChannel = sounds.resume;
export const stopSoundOnChannel = sounds.stop;
export const getSoundVolume = sounds.getVolume;
export const setSoundVolume = sounds.setVolume;

const music = controlsOf('music');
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
