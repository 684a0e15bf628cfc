import { stopTrying, tryUntilGranted } from '../input/gestures';
import type { RuntimeScene } from '../scene/RuntimeScene';
import { releaseMediaElement } from './mediaElements';

export interface PlaybackOptions {
  /** The name of the resource. */
  name: string;
  isLooping: boolean;
  /** 0 to 1 */
  volume: number;
  /** 1 is the pitch of the file. */
  pitch: number;
}

/** A scene, while it is paused, lets its sounds wait. */
type Pauser = 'events' | 'game' | RuntimeScene;

/** A sound or a music that plays, pauses and ends. */
export abstract class Playback {
  /** Where events find it. Set once, if at all. */
  channel?: number;
  protected ended = false;
  /** Who has paused it. Events don't notice that the game has: they may run on in a hidden page. */
  private readonly pausedBy = new Set<Pauser>();

  constructor(
    readonly kind: 'sound' | 'music',
    readonly options: PlaybackOptions,
  ) {}

  protected abstract start(): void;
  protected abstract halt(): void;
  protected abstract applyOptions(): void;
  /** In seconds from the start of the file. */
  abstract getOffset(): number;
  abstract setOffset(seconds: number): void;

  pause(by: Pauser = 'events'): void {
    if (this.isRunning()) this.halt();
    this.pausedBy.add(by);
  }
  resume(by: Pauser = 'events'): void {
    if (this.pausedBy.delete(by) && this.isRunning()) this.start();
  }
  stop(): void {
    if (this.ended) return;
    this.ended = true;
    this.halt();
  }
  protected isRunning(): boolean {
    return this.pausedBy.size === 0 && !this.ended;
  }
  isPlaying(): boolean {
    return !this.pausedBy.has('events') && !this.isWaiting() && !this.ended;
  }
  /** For a paused scene, or for this one. */
  isWaiting(scene?: RuntimeScene): boolean {
    return scene ? this.pausedBy.has(scene) : [...this.pausedBy].some((by) => typeof by === 'object');
  }
  isPaused(): boolean {
    return this.pausedBy.has('events') && !this.ended;
  }
  hasEnded(): boolean {
    return this.ended;
  }

  getVolume(): number {
    return this.options.volume;
  }
  setVolume(volume: number): void {
    this.options.volume = Math.min(1, Math.max(0, volume));
    this.applyOptions();
  }
  setPitch(pitch: number): void {
    this.options.pitch = pitch > 0 ? pitch : 1;
    this.applyOptions();
  }
}

/**
 * Plays from memory, without delay, and repeats without a gap: for sounds and short music. What is still being decoded
 * starts once it has its buffer.
 */
export class BufferPlayback extends Playback {
  private buffer: AudioBuffer | null = null;
  private source: AudioBufferSourceNode | null = null;
  private readonly gain: GainNode;
  private offset = 0;
  /** When, by the clock of the context, the offset was right. */
  private offsetTime = 0;

  constructor(
    private readonly context: AudioContext,
    output: AudioNode,
    kind: 'sound' | 'music',
    options: PlaybackOptions,
  ) {
    super(kind, options);
    this.gain = context.createGain();
    this.gain.connect(output);
  }
  setBuffer(buffer: AudioBuffer): void {
    this.buffer = buffer;
    if (this.isRunning()) this.start();
  }

  protected start(): void {
    if (!this.buffer) return;
    const source = this.context.createBufferSource();
    source.buffer = this.buffer;
    source.connect(this.gain);
    source.onended = () => {
      if (this.source !== source) return;
      this.ended = true;
      this.gain.disconnect();
    };
    this.source = source;
    this.offsetTime = this.context.currentTime;
    this.applyOptions();
    source.start(0, this.offset % (this.buffer.duration || 1));
  }
  protected halt(): void {
    this.offset = this.getOffset();
    const { source } = this;
    this.source = null;
    source?.stop();
    source?.disconnect();
    if (this.ended) this.gain.disconnect();
  }
  protected applyOptions(): void {
    this.gain.gain.value = this.options.volume;
    if (!this.source) return;
    this.source.loop = this.options.isLooping;
    this.offset = this.getOffset();
    this.offsetTime = this.context.currentTime;
    this.source.playbackRate.value = this.options.pitch;
  }
  getOffset(): number {
    if (!this.source) return this.offset;
    const played = (this.context.currentTime - this.offsetTime) * this.source.playbackRate.value;
    const offset = this.offset + played;
    return this.options.isLooping ? offset % (this.buffer?.duration || 1) : offset;
  }
  setOffset(seconds: number): void {
    const isRunning = this.isRunning();
    if (isRunning) this.halt();
    this.offset = Math.max(0, seconds);
    if (isRunning) this.start();
  }
}

/** Streams the file: for music, which would otherwise fill the memory. */
export class StreamPlayback extends Playback {
  /** Null from its end on. */
  private element: HTMLAudioElement | null;
  private lastOffset = 0;
  private isUnplayable = false;
  private next: (() => void) | null = null;

  constructor(
    private url: string,
    options: PlaybackOptions,
    /** Where elements go that are no longer needed: browsers refuse to play anything with too many. */
    private readonly idleElements: HTMLAudioElement[],
    private readonly setElementVolume: (element: HTMLMediaElement, volume: number) => void,
    /** It waits for another URL, or to be stopped. */
    private readonly onUnplayable: () => void,
    /** Receives the duration, in seconds. */
    onMeasured: (duration: number) => void,
  ) {
    super('music', options);
    const idle = idleElements.pop();
    const element = idle ? Object.assign(idle, { src: url }) : new Audio(url);
    element.preservesPitch = false;
    element.onended = () => {
      // The event of what it played before can be late.
      if (!element.ended) return;
      this.ended = true;
      this.release();
      this.next?.();
    };
    element.onloadedmetadata = () => {
      if (this.element) onMeasured(element.duration);
    };
    this.element = element;
    this.start();
  }
  /** Ends with this round, even if it is repeated: something else repeats it then. */
  endWith(next: () => void): void {
    this.next = next;
    this.applyOptions();
  }
  /** Returns false if it is the one that it has. */
  setUrl(url: string): boolean {
    if (url === this.url) return false;
    this.url = url;
    if (this.element) this.element.src = url;
    this.isUnplayable = false;
    if (this.isRunning()) this.start();
    return true;
  }

  protected start(): void {
    tryUntilGranted(this, async () => {
      if (!this.isRunning() || this.isUnplayable) return;
      this.applyOptions();
      try {
        await this.element?.play();
      } catch (error) {
        if ((error as DOMException).name !== 'NotSupportedError') throw error;
        // Several attempts can fail together.
        if (this.isUnplayable) return;
        this.isUnplayable = true;
        this.onUnplayable();
      }
    });
  }
  protected halt(): void {
    stopTrying(this);
    this.element?.pause();
    if (this.ended) this.release();
  }
  private release(): void {
    const { element } = this;
    if (!element) return;
    this.lastOffset = element.currentTime;
    this.element = null;
    releaseMediaElement(element);
    // What has been set before a file was there counts for the next one.
    element.currentTime = 0;
    this.idleElements.push(element);
  }
  applyOptions(): void {
    const { element } = this;
    if (!element) return;
    element.loop = this.options.isLooping && !this.next;
    this.setElementVolume(element, this.options.volume);
    element.playbackRate = Math.min(16, Math.max(0.0625, this.options.pitch));
  }
  getOffset(): number {
    return this.element?.currentTime ?? this.lastOffset;
  }
  setOffset(seconds: number): void {
    if (this.element) this.element.currentTime = Math.max(0, seconds);
  }
}
