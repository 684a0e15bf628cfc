import { oggDecoder } from '@core/tables/runtimeScripts';
import type { ResourceData } from '@core/tables/savedFormat';
import { tryUntilGranted } from '../input/gestures';
import { reportError } from '../reportError';
import { isFileLost, loadFile } from '../resources/loadFile';
import { loadScript } from '../resources/loadScript';
import type { ResourceLoader, ResourceManager } from '../resources/ResourceManager';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { decodeOgg } from './decodeOgg';
import { makeMediaFile, oggType, setElementVolume } from './mediaElements';
import { BufferPlayback, type Playback, type PlaybackOptions, StreamPlayback } from './Playback';

export interface SavedPlayback extends PlaybackOptions {
  kind: 'sound' | 'music';
  channel?: number;
  offset: number;
  isPaused: boolean;
  /** The position of the paused scene that it goes on with. */
  scene?: number;
}

/**
 * Files up to this size are decoded up front, the others when first played as sounds: decoded, a minute takes over 20 MB,
 * and games have many pieces of music.
 */
const largestDecodedFile = 200_000;

/**
 * In seconds, for all pieces of music that repeat at the same time: the browser's players are silent for a moment before
 * each round, so that short music repeats from memory. This much takes 46 MB, which phones can spare.
 */
const longestLoops = 120;

const undecodable = 'it is no sound that this browser can play';

/**
 * Plays the sounds and the music of a game. Sounds are played from memory, music is streamed; both can have a numbered
 * channel, on which one plays at a time.
 */
export class SoundManager implements ResourceLoader {
  private context: AudioContext | null = null;
  private output: GainNode | null = null;
  private readonly files = new Map<string, Blob>();
  private readonly urls = new Map<string, string>();
  private readonly buffers = new Map<string, Promise<AudioBuffer>>();
  private readonly decoded = new Map<string, AudioBuffer>();
  /** Decoded only for music that repeats, and until it ends. With their durations. */
  private readonly loops = new Map<string, number>();
  /** No open scene needs these, but they may still play. */
  private readonly unloaded = new Set<string>();
  private playing: Playback[] = [];
  private readonly channels = { sound: new Map<number, Playback>(), music: new Map<number, Playback>() };
  private readonly idleElements: HTMLAudioElement[] = [];
  private areAllPaused = false;
  private globalVolume = 1;
  /** A gesture of the player has just allowed sound, which takes a moment to start. */
  private isWaking = false;

  constructor(private readonly resources: ResourceManager) {
    resources.setLoader('audio', this);
  }

  // --- Files

  async load(resource: ResourceData, url: string): Promise<void> {
    const bytes = await loadFile(url, 'arraybuffer');
    this.unloaded.delete(resource.name);
    this.files.set(resource.name, makeMediaFile(bytes));
    if (bytes.byteLength > largestDecodedFile) return;
    try {
      await this.decode(resource.name);
    } catch (error) {
      // Reported now, and not again whenever it is played.
      this.files.delete(resource.name);
      throw error;
    }
  }
  unload({ name }: ResourceData, isChanged = false): void {
    this.unloaded.add(name);
    this.freeUnloaded();
    // What still plays keeps the URL of the old file.
    if (isChanged)
      for (const files of [this.files, this.urls, this.buffers, this.decoded]) files.delete(name);
  }
  /** Music that goes on in the next scene reads its file again in each loop. */
  private freeUnloaded(): void {
    this.playing = this.playing.filter((playback) => !playback.hasEnded());
    const isPlaying = (name: string) => this.playing.some(({ options }) => options.name === name);
    for (const name of this.loops.keys()) {
      if (isPlaying(name)) continue;
      this.loops.delete(name);
      for (const files of [this.buffers, this.decoded]) files.delete(name);
    }
    for (const name of this.unloaded) {
      if (isPlaying(name)) continue;
      this.unloaded.delete(name);
      const url = this.urls.get(name);
      if (url) URL.revokeObjectURL(url);
      for (const files of [this.files, this.urls, this.buffers, this.decoded]) files.delete(name);
    }
  }
  private decode(name: string): Promise<AudioBuffer> | undefined {
    const known = this.buffers.get(name);
    const file = this.files.get(name);
    const context = this.getContext();
    if (known || !file || !context) return known;
    const buffer = decodeFile(file, context).then(
      (decoded) => {
        // It may have been freed meanwhile.
        if (this.buffers.get(name) === buffer) this.decoded.set(name, decoded);
        return decoded;
      },
      (cause: unknown) => {
        // The decoder may arrive the next time.
        if (isFileLost(cause)) this.buffers.delete(name);
        throw new Error(undecodable, { cause });
      },
    );
    this.buffers.set(name, buffer);
    return buffer;
  }
  private getContext(): AudioContext | null {
    if (this.context || typeof AudioContext === 'undefined') return this.context;
    this.context = new AudioContext();
    this.output = this.context.createGain();
    this.output.connect(this.context.destination);
    this.output.gain.value = this.globalVolume;
    this.context.onstatechange = () => this.wake();
    this.wake();
    this.isWaking = navigator.userActivation?.hasBeenActive ?? false;
    return this.context;
  }
  /** Browsers keep the context asleep until the first gesture, and phones put it to sleep during a call. */
  private wake(): void {
    const { context } = this;
    this.isWaking = false;
    if (!context || context.state === 'running') return;
    tryUntilGranted(context, async (gesture) => {
      // Asked before the first gesture, Chromium logs a warning.
      if (!gesture && !navigator.userActivation?.hasBeenActive) throw new Error('No gesture yet');
      this.isWaking = gesture !== null;
      await context.resume();
    });
  }

  // --- Playing. Volumes go from 0 to 100.

  playSound(file: string, isLooping: boolean, volume: number, pitch: number, channel?: number): void {
    const resource = this.resources.findByNameOrFile(file);
    if (!resource) {
      reportError(`The sound "${file}" can't be played: there is no such sound.`);
      return;
    }
    const { name } = resource;
    const context = this.getContext();
    if (!context || !this.output) return;
    // What can't be heard now is dropped, or it would all play at once later. The sound of the gesture itself is only
    // delayed.
    const isHeard = !this.areAllPaused && (context.state === 'running' || this.isWaking);
    if (!isHeard && !isLooping) {
      if (channel !== undefined) this.getOnChannel('sound', channel)?.stop();
      return;
    }
    const options = makeOptions(name, isLooping, volume, pitch);
    const playback = new BufferPlayback(context, this.output, 'sound', options);
    this.loops.delete(name);
    // Events can control it at once, also while its file is still loaded or decoded.
    this.register(playback, channel);
    const buffer = this.decoded.get(name);
    if (buffer) playback.setBuffer(buffer);
    else void this.playWhenDecoded(playback);
  }
  private async playWhenDecoded(playback: BufferPlayback): Promise<void> {
    const { name } = playback.options;
    try {
      await this.loadFor(playback);
      // A load failure was already reported.
      const buffer = this.files.has(name) ? await this.decode(name) : undefined;
      if (buffer) playback.setBuffer(buffer);
      else playback.stop();
    } catch (error) {
      playback.stop();
      reportError(`The sound "${name}" can't be played: ${(error as Error).message}.`);
    }
  }

  /** What loops is tried again for as long as its file is lost, the rest once. */
  private async loadFor(playback: Playback): Promise<void> {
    const { name, isLooping } = playback.options;
    const isNeeded = () => isLooping && !playback.hasEnded();
    if (!this.files.has(name)) await this.resources.loadWhileNeeded(name, isNeeded);
  }

  playMusic(file: string, isLooping: boolean, volume: number, pitch: number, channel?: number): void {
    const resource = this.resources.findByNameOrFile(file);
    if (!resource) {
      reportError(`The music "${file}" can't be played: there is no such music.`);
      return;
    }
    if (typeof Audio === 'undefined') return;
    const options = makeOptions(resource.name, isLooping, volume, pitch);
    const buffer = this.decoded.get(resource.name);
    if (isLooping && buffer) {
      this.repeat(buffer, options, channel);
      return;
    }
    const playback: StreamPlayback = new StreamPlayback(
      this.getFileUrl(resource),
      options,
      this.idleElements,
      (element, elementVolume) => this.setElementVolume(element, elementVolume),
      () => void this.playWhenLoaded(playback, resource),
      (duration) => void this.prepareRepeat(playback, duration),
    );
    this.register(playback, channel);
  }
  /** Music or a loop that plays, or is paused by events. */
  findPlayback(kind: Playback['kind'], file: string, channel?: number): Playback | undefined {
    const name = this.resources.findByNameOrFile(file)?.name;
    return this.playing.find(
      (playback) =>
        playback.kind === kind &&
        playback.options.name === name &&
        playback.channel === channel &&
        isLasting(playback) &&
        !playback.isWaiting() &&
        !playback.hasEnded(),
    );
  }
  /** Its first round is streamed, so that it starts at once. */
  private async prepareRepeat(playback: StreamPlayback, duration: number): Promise<void> {
    const { isLooping, name } = playback.options;
    if (!isLooping || !this.files.has(name)) return;
    if (!this.buffers.has(name)) {
      const inMemory = [...this.loops.values()].reduce((sum, loop) => sum + loop, 0);
      if (!(inMemory + duration <= longestLoops)) return;
      this.loops.set(name, duration);
    }
    // The stream goes on when the file can't be decoded.
    const buffer = await this.decode(name)?.catch(() => undefined);
    if (!buffer || playback.hasEnded()) return;
    playback.endWith(() => {
      this.repeat(buffer, playback.options, playback.channel);
    });
  }
  private repeat(buffer: AudioBuffer, options: PlaybackOptions, channel?: number): void {
    const playback = new BufferPlayback(this.context!, this.output!, 'music', options);
    this.register(playback, channel);
    playback.setBuffer(buffer);
  }
  /** The browser couldn't stream it. */
  private async playWhenLoaded(playback: StreamPlayback, resource: ResourceData): Promise<void> {
    await this.loadFor(playback);
    if (playback.hasEnded() || playback.setUrl(this.getFileUrl(resource))) return;
    playback.stop();
    reportError(`The music "${resource.name}" can't be played: ${undecodable}, or its file is missing.`);
  }
  private getFileUrl(resource: ResourceData): string {
    const file = this.files.get(resource.name);
    if (!file) return this.resources.getUrl(resource);
    const url = this.urls.get(resource.name) ?? URL.createObjectURL(file);
    this.urls.set(resource.name, url);
    return url;
  }

  private register(playback: Playback, channel?: number): void {
    if (channel === undefined && isLasting(playback)) this.stopSame(playback.options.name);
    this.playing.push(playback);
    if (this.areAllPaused) playback.pause('game');
    this.freeUnloaded();
    if (channel === undefined) return;
    playback.channel = channel;
    this.takeChannel(playback, channel);
  }
  /** Without a channel, each piece of music and each loop plays once at a time: events couldn't stop a second one. */
  private stopSame(name: string): void {
    for (const playback of this.playing)
      if (playback.options.name === name && playback.channel === undefined && !playback.isWaiting())
        playback.stop();
  }
  /** What waits there for its paused scene gets the channel back when that is resumed. */
  private takeChannel(playback: Playback, channel: number): void {
    const channels = this.channels[playback.kind];
    const other = channels.get(channel);
    if (other !== playback && !other?.isWaiting()) other?.stop();
    channels.set(channel, playback);
  }
  /** What plays, or last played, on a channel. */
  getOnChannel(kind: 'sound' | 'music', channel: number): Playback | undefined {
    return this.channels[kind].get(channel);
  }

  stopAll(): void {
    for (const playback of this.playing) playback.stop();
    this.playing = [];
    this.channels.sound.clear();
    this.channels.music.clear();
    this.freeUnloaded();
  }
  /** A scene starts in silence, in place of another one: what paused scenes played still waits for them. */
  stopHeard(): void {
    for (const playback of this.playing) if (!playback.isWaiting()) playback.stop();
    this.freeUnloaded();
  }
  /** A scene is paused by one that starts in silence: its music and what loops wait for it. */
  pauseWith(scene: RuntimeScene): void {
    for (const playback of this.playing)
      if (isLasting(playback)) {
        if (!playback.isWaiting()) playback.pause(scene);
      } else playback.stop();
  }
  resumeWith(scene: RuntimeScene): void {
    const waiting = this.playing.filter((playback) => playback.isWaiting(scene) && !playback.hasEnded());
    // Its music takes the place of that which the ended scene has played.
    if (waiting.some(isMusic))
      for (const playback of this.playing) if (isMusic(playback) && !playback.isWaiting()) playback.stop();
    for (const playback of waiting) {
      if (playback.channel !== undefined) this.takeChannel(playback, playback.channel);
      playback.resume(scene);
    }
  }
  /** The scene ends without being resumed. */
  stopWith(scene: RuntimeScene): void {
    for (const playback of this.playing) if (playback.isWaiting(scene)) playback.stop();
  }
  /** While the whole game is paused or hidden. This includes what starts meanwhile. */
  pauseAll(): void {
    this.areAllPaused = true;
    for (const playback of this.playing) playback.pause('game');
  }
  resumeAll(): void {
    this.areAllPaused = false;
    for (const playback of this.playing) playback.resume('game');
  }

  /** What plays or is paused, for saved games. */
  getPlaybacks(scenes: readonly RuntimeScene[] = []): SavedPlayback[] {
    return this.playing
      .filter((playback) => !playback.hasEnded())
      .map((playback) => {
        const { kind, channel } = playback;
        const scene = scenes.findIndex((each) => playback.isWaiting(each));
        return {
          ...playback.options,
          kind,
          channel,
          isPaused: playback.isPaused(),
          offset: playback.getOffset(),
          ...(scene >= 0 && { scene }),
        };
      });
  }
  /** Loads what `restorePlaybacks` needs to start at once. */
  async preparePlaybacks(saved: readonly SavedPlayback[]): Promise<void> {
    for (const { name, kind } of saved) {
      await this.resources.load(name);
      if (kind === 'sound') await this.decode(name)?.catch(() => {});
    }
  }
  restorePlaybacks(saved: readonly SavedPlayback[], scenes: readonly RuntimeScene[] = []): void {
    this.stopAll();
    for (const { kind, name, isLooping, volume, pitch, channel, offset, isPaused, scene } of saved) {
      const last = this.playing.at(-1);
      this[kind === 'music' ? 'playMusic' : 'playSound'](name, isLooping, volume * 100, pitch, channel);
      const playback = this.playing.at(-1);
      if (playback === last) continue;
      playback?.setOffset(offset);
      if (isPaused) playback?.pause();
      const pausedScene = scenes[scene ?? -1];
      if (pausedScene) playback?.pause(pausedScene);
    }
  }

  /** How loud an audio or video element is, from 0 to 1, beside the global volume. */
  setElementVolume(element: HTMLMediaElement, volume: number): void {
    setElementVolume(element, volume * this.globalVolume, () => this.getContext());
  }
  getGlobalVolume(): number {
    return this.globalVolume * 100;
  }
  setGlobalVolume(volume: number): void {
    this.globalVolume = Math.min(100, Math.max(0, volume)) / 100;
    if (this.output) this.output.gain.value = this.globalVolume;
    for (const playback of this.playing) if (playback instanceof StreamPlayback) playback.applyOptions();
  }
}

async function decodeFile(file: Blob, context: AudioContext): Promise<AudioBuffer> {
  try {
    return await context.decodeAudioData(await file.arrayBuffer());
  } catch (error) {
    if (file.type !== oggType) throw error;
    await loadScript({ path: oggDecoder, hash: 0 });
    return decodeOgg(await file.arrayBuffer(), context);
  }
}

const isMusic = ({ kind }: Playback): boolean => kind === 'music';
/** All other sounds are soon over, and can overlap. */
const isLasting = (playback: Playback): boolean => isMusic(playback) || playback.options.isLooping;

const makeOptions = (name: string, isLooping: boolean, volume: number, pitch: number): PlaybackOptions => ({
  name,
  isLooping,
  volume: Math.min(100, Math.max(0, volume)) / 100,
  pitch: pitch > 0 ? pitch : 1,
});
