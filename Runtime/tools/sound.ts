import type { RuntimeScene } from '../scene/RuntimeScene';

/* Volumes go from 0 to 100. A pitch of 1 is that of the file. */

export const playSound = (
  scene: RuntimeScene,
  file: string,
  isLooping: boolean,
  volume: number,
  pitch: number,
): void => scene.game.sounds.playSound(file, isLooping, volume, pitch);
export const playSoundOnChannel = (
  scene: RuntimeScene,
  file: string,
  channel: number,
  isLooping: boolean,
  volume: number,
  pitch: number,
): void => scene.game.sounds.playSound(file, isLooping, volume, pitch, channel);
export const playMusic = (
  scene: RuntimeScene,
  file: string,
  isLooping: boolean,
  volume: number,
  pitch: number,
): void => scene.game.sounds.playMusic(file, isLooping, volume, pitch);
export const playMusicOnChannel = (
  scene: RuntimeScene,
  file: string,
  channel: number,
  isLooping: boolean,
  volume: number,
  pitch: number,
): void => scene.game.sounds.playMusic(file, isLooping, volume, pitch, channel);

const soundOn = (scene: RuntimeScene, channel: number) => scene.game.sounds.getOnChannel('sound', channel);
export const isSoundPlaying = (scene: RuntimeScene, channel: number): boolean =>
  soundOn(scene, channel)?.isPlaying() ?? false;
export const isSoundStopped = (scene: RuntimeScene, channel: number): boolean =>
  soundOn(scene, channel)?.hasEnded() ?? true;
export const pauseSoundOnChannel = (scene: RuntimeScene, channel: number): void =>
  soundOn(scene, channel)?.pause();
export const resumeSoundOnChannel = (scene: RuntimeScene, channel: number): void =>
  soundOn(scene, channel)?.resume();
export const stopSoundOnChannel = (scene: RuntimeScene, channel: number): void =>
  soundOn(scene, channel)?.stop();
export const getSoundVolume = (scene: RuntimeScene, channel: number): number =>
  (soundOn(scene, channel)?.getVolume() ?? 1) * 100;
export const setSoundVolume = (scene: RuntimeScene, channel: number, volume: number): void =>
  soundOn(scene, channel)?.setVolume(volume / 100);

const musicOn = (scene: RuntimeScene, channel: number) => scene.game.sounds.getOnChannel('music', channel);
export const isMusicPlaying = (scene: RuntimeScene, channel: number): boolean =>
  musicOn(scene, channel)?.isPlaying() ?? false;
export const isMusicStopped = (scene: RuntimeScene, channel: number): boolean =>
  musicOn(scene, channel)?.hasEnded() ?? true;
export const pauseMusicOnChannel = (scene: RuntimeScene, channel: number): void =>
  musicOn(scene, channel)?.pause();
export const resumeMusicOnChannel = (scene: RuntimeScene, channel: number): void =>
  musicOn(scene, channel)?.resume();
export const stopMusicOnChannel = (scene: RuntimeScene, channel: number): void =>
  musicOn(scene, channel)?.stop();
export const getMusicVolume = (scene: RuntimeScene, channel: number): number =>
  (musicOn(scene, channel)?.getVolume() ?? 1) * 100;
export const setMusicVolume = (scene: RuntimeScene, channel: number, volume: number): void =>
  musicOn(scene, channel)?.setVolume(volume / 100);

export const getGlobalVolume = (scene: RuntimeScene): number => scene.game.sounds.getGlobalVolume();
export const setGlobalVolume = (scene: RuntimeScene, volume: number): void =>
  scene.game.sounds.setGlobalVolume(volume);
export const stopAll = (scene: RuntimeScene): void => scene.game.sounds.stopAll();
