/*
 * Plays a video as an object that events control. `isPlaying` holds what events asked for, and
 * `driveElement`, run by `update`, brings the HTML element in line with it; the element can thus
 * be halted for a paused scene or a hidden page without losing the request. `followContent`
 * connects the content to a loaded file, at creation and whenever the data or the file may have
 * changed. The end of the module registers the loader, the object and the callbacks that halt
 * living videos.
 */
import type { InstanceData, ObjectData } from '@core/tables/savedFormat';
import {
  getChangedValues,
  isTrying,
  RuntimeObject,
  type RuntimeScene,
  registerExtensionCallbacks,
  registerObject,
  registerResourceLoader,
  releaseMediaElement,
  stopTrying,
  tryUntilGranted,
} from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { initialContent, type VideoContent } from './internal/content';
import { type LoadedVideo, VideoLoader } from './internal/VideoLoader';

const loader = new VideoLoader();
/**
 * Filled by `onCreated` and emptied by `onDestroy`, so that `pauseElements` can reach the objects
 * from callbacks of the scene, the game or the page.
 */
const living = new Set<VideoRuntimeObject>();

const placeholderSize = 32;
/**
 * `value || 0` turns NaN into 0 before the limits apply, so it can't reach the element, whose
 * setters throw on it.
 */
const clamp = (value: number, min: number, max: number): number => Math.min(max, Math.max(min, value || 0));

/** A video with its sound. Each instance plays by itself. */
export class VideoRuntimeObject extends RuntimeObject {
  /**
   * It holds an object URL, which dies with the page. `followContent` finds the video again by its
   * resource name.
   */
  static override readonly notSaved = ['video'];

  readonly element = document.createElement('video');
  /** Null when it is missing or damaged. */
  video: LoadedVideo | null = null;
  private readonly content: VideoContent;
  private customWidth: number | null = null;
  private customHeight: number | null = null;
  /** What events asked for: the element also waits while the scene is paused or hidden, or for leave to make sound. */
  private isPlaying = false;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    // A copy, since `setLoop` and `setVolume` write to it and must not change the data of the
    // object.
    this.content = { ...initialContent, ...data.content };
    // Scales the opacity that is already there: a content value of 51 multiplies it by 0.2.
    this.opacity *= clamp(this.content.opacity, 0, 255) / 255;
    if (instance?.customSize) this.setSize(instance.width ?? 0, instance.height ?? 0);
    this.element.playsInline = true;
    this.element.preload = 'auto';
    this.followContent();
  }
  protected override onCreated(): void {
    living.add(this);
  }
  private followContent(): void {
    this.element.loop = this.content.loop;
    const video = loader.get(this.content.videoResource);
    // Setting `src` again, even to the same URL, would load the video anew and lose its position.
    if (video === this.video) return;
    this.video = video;
    if (video) this.element.src = video.url;
    else releaseMediaElement(this.element);
  }
  override updateFrom(data: ObjectData): void {
    // Takes over just the values that differ between the old and new data, so a volume set by
    // events survives an unrelated change. It comes before `super.updateFrom` because it compares
    // with the data held so far.
    Object.assign(this.content, getChangedValues(this.data.content, data.content));
    this.followContent();
    super.updateFrom(data);
  }
  /** Its file may have arrived, or changed. */
  override showAgain(): void {
    this.followContent();
    super.showAgain();
  }
  protected override update(): void {
    this.driveElement();
  }
  protected override onDestroy(): void {
    living.delete(this);
    this.halt();
    releaseMediaElement(this.element);
  }

  /**
   * These three live in the element and not in a field, so they are read from it here and put back
   * through the setters.
   */
  getSaveState() {
    return { time: this.getCurrentTime(), speed: this.getPlaybackSpeed(), isMuted: this.isMuted() };
  }
  onRestored({ time, speed, isMuted }: ReturnType<this['getSaveState']>): void {
    this.setCurrentTime(time);
    this.setPlaybackSpeed(speed);
    this.mute(isMuted);
  }

  private driveElement(): void {
    const { element } = this;
    // `setVolume` only stores the number; this applies it, with 40 becoming 0.4.
    this.getGame().sounds.setElementVolume(element, this.getVolume() / 100);
    // An ended element is paused as well, so without this the next line would start it over.
    if (element.ended) this.isPlaying = false;
    if (this.isPlaying && element.paused && !isTrying(element)) this.startElement();
  }
  private startElement(): void {
    if (!this.video || document.hidden) return;
    tryUntilGranted(this.element, () =>
      this.element.play().catch((error: Error) => {
        // Only a refusal to play is passed on to be tried again in a gesture. Other failures, such
        // as a `pause` that interrupts the start, end here, and `driveElement` starts the element
        // again if it should still play.
        if (error.name === 'NotAllowedError') throw error;
      }),
    );
  }
  /** Until `driveElement` starts it again. */
  halt(): void {
    this.element.pause();
    // Otherwise a waiting attempt could start the halted video in the next gesture.
    stopTrying(this.element);
  }

  // --- Size

  override getOriginalWidth(): number {
    // `||` also replaces a width of 0, as of a file without a picture.
    return this.video?.width || placeholderSize;
  }
  override getOriginalHeight(): number {
    return this.video?.height || placeholderSize;
  }
  override getWidth(): number {
    return this.customWidth ?? this.getOriginalWidth();
  }
  override getHeight(): number {
    return this.customHeight ?? this.getOriginalHeight();
  }
  override setWidth(width: number): void {
    this.customWidth = Math.max(0, width);
    this.markResized();
  }
  override setHeight(height: number): void {
    this.customHeight = Math.max(0, height);
    this.markResized();
  }

  // --- For events. Times are in seconds.

  /** A video that has ended starts again. */
  play(): void {
    if (this.isPlayed()) return;
    // Has to run before `isPlaying` is set: on an ended element it clears that flag, and would
    // wipe out the new request.
    this.driveElement();
    this.isPlaying = true;
    this.startElement();
  }
  pause(): void {
    this.isPlaying = false;
    this.halt();
  }
  isPlayed(): boolean {
    return this.isPlaying && !this.isEnded();
  }
  isPaused(): boolean {
    return !this.isPlayed();
  }
  /** A missing video ends at once: a game that waits for its intro goes on. */
  isEnded(): boolean {
    if (this.video) return this.element.ended;
    // Waits until the resources are loaded, so that a file still on its way doesn't count as
    // missing.
    return this.isPlaying && this.getGame().resources.isObjectLoaded(this.data);
  }
  isLooped(): boolean {
    return this.content.loop;
  }
  setLoop(isLooped: boolean): void {
    this.content.loop = this.element.loop = isLooped;
  }
  isMuted(): boolean {
    return this.element.muted;
  }
  mute(isMuted: boolean): void {
    this.element.muted = isMuted;
    // Without its sound, it needs no gesture.
    stopTrying(this.element);
  }
  getVolume(): number {
    return clamp(this.content.volume, 0, 100);
  }
  setVolume(volume: number): void {
    this.content.volume = volume;
  }
  getDuration(): number {
    // Recordings don't always know how long they are.
    return this.video && Number.isFinite(this.video.duration) ? this.video.duration : 0;
  }
  getCurrentTime(): number {
    return this.element.currentTime;
  }
  setCurrentTime(time: number): void {
    // A duration of 0 means unknown, and as a limit it would send every seek to the start. With a
    // duration of 12, a time of 20 becomes 12.
    this.element.currentTime = clamp(time, 0, this.getDuration() || Number.MAX_SAFE_INTEGER);
  }
  getPlaybackSpeed(): number {
    return this.element.playbackRate;
  }
  /** Browsers throw outside of this range. */
  setPlaybackSpeed(speed: number): void {
    // Zero, negative numbers and NaN give 0, which holds the picture still; 0.01 becomes 0.0625
    // and 20 becomes 16. The default rate is set too, because loading another source resets the
    // rate to it.
    this.element.playbackRate = this.element.defaultPlaybackRate = speed > 0 ? clamp(speed, 1 / 16, 16) : 0;
  }
}

registerResourceLoader('video', loader);
registerObject('Video::VideoObject', VideoRuntimeObject);

// They go on with the next frame of their scene that is shown.
function pauseElements(scene?: RuntimeScene): void {
  // Without a scene, as when the page is hidden, it halts them all. `isPlaying` stays as it was.
  for (const object of living) if (!scene || object.getScene() === scene) object.halt();
}
registerExtensionCallbacks('Video', { onScenePaused: pauseElements, onGamePaused: pauseElements });
document.addEventListener('visibilitychange', () => {
  if (document.hidden) pauseElements();
});
