import type { LoadingScreenData } from '@core/tables/savedFormat';

const toCss = (color: number): string => `#${color.toString(16).padStart(6, '0')}`;
const wait = (seconds: number): Promise<void> => new Promise((done) => setTimeout(done, seconds * 1000));

export interface LoadingScreenOptions {
  /** Previews start as soon as they can. */
  isShort: boolean;
  backgroundImageUrl: string | null;
  logo: HTMLElement | null;
}

/** The overlay shown while its first scene loads: a background, then the logo and the progress. */
export class LoadingScreen {
  private readonly element = document.createElement('div');
  private readonly bar = document.createElement('div');
  private readonly start = performance.now();

  constructor(
    parent: HTMLElement,
    private readonly data: LoadingScreenData,
    private readonly options: LoadingScreenOptions,
  ) {
    const { element } = this;
    element.style.cssText = `position:absolute;inset:0;overflow:hidden;background:${toCss(data.backgroundColor ?? 0)}`;
    if (options.backgroundImageUrl) this.addBackground(options.backgroundImageUrl);
    const front = document.createElement('div');
    front.style.cssText =
      'position:absolute;inset:0;display:flex;flex-direction:column;align-items:center;justify-content:center;gap:6%';
    if (options.logo) front.append(options.logo);
    if (data.showProgressBar ?? true) front.append(this.makeProgressBar());
    element.append(front);
    this.fadeIn(front, data.logoAndProgressFadeInDuration ?? 0.2, data.logoAndProgressLogoFadeInDelay ?? 0.2);
    parent.append(element);
  }

  private addBackground(url: string): void {
    const image = document.createElement('div');
    image.style.cssText = 'position:absolute;inset:0;background:center/cover no-repeat';
    image.style.backgroundImage = `url(${JSON.stringify(url)})`;
    this.element.append(image);
    this.fadeIn(image, this.data.backgroundFadeInDuration ?? 0.2, 0);
  }
  private makeProgressBar(): HTMLElement {
    const { data } = this;
    const frame = document.createElement('div');
    const color = toCss(data.progressBarColor ?? 0xffffff);
    const height = `${data.progressBarHeight ?? 20}px`;
    // A translucent track.
    frame.style.cssText = `width:${data.progressBarWidthPercent ?? 30}%;height:${height};border-radius:${height};overflow:hidden;background:${color}40`;
    if (data.progressBarMinWidth) frame.style.minWidth = `${data.progressBarMinWidth}px`;
    if (data.progressBarMaxWidth) frame.style.maxWidth = `${data.progressBarMaxWidth}px`;
    this.bar.style.cssText = `width:0;height:100%;border-radius:inherit;background:${color};transition:width 0.2s`;
    frame.append(this.bar);
    return frame;
  }
  private fadeIn(element: HTMLElement, seconds: number, delay: number): void {
    if (this.options.isShort || seconds + delay <= 0) return;
    const timing = { duration: seconds * 1000, delay: delay * 1000, fill: 'backwards' as const };
    element.animate([{ opacity: 0 }, { opacity: 1 }], timing);
  }

  setProgress(part: number): void {
    this.bar.style.width = `${part * 100}%`;
  }
  /** Hides it, but not before the project's minimum duration. */
  async close(): Promise<void> {
    const seconds = (performance.now() - this.start) / 1000;
    const leastSeconds = this.options.isShort ? 0 : (this.data.minDuration ?? 1.5);
    if (seconds < leastSeconds) await wait(leastSeconds - seconds);
    this.element.remove();
  }
}
