/*
 * Keeps the options of the loading screen in one record, shaped like the saved data. The getters
 * read single members of it, and the setters all go through one private method that writes a
 * member and returns the object, so calls can be chained. Saving copies the record, and loading
 * replaces it.
 */
import { type JsonRecord, readLike } from '../serialization/json';
import { SerializableObject } from '../serialization/SerializableObject';
import type { LoadingScreenData } from '../tables/savedFormat';
import { newLoadingScreen } from '../tables/savedFormat';

/** What players see while a game loads. */
export class LoadingScreen extends SerializableObject {
  /**
   * Copied, since the setters write into it and the defaults are shared by all loading screens.
   */
  settings = { ...newLoadingScreen };

  isVarnothLogoShownDuringLoadingScreen(): boolean {
    return this.settings.showVarnothLogo;
  }
  showVarnothLogoDuringLoadingScreen(isShown: boolean): this {
    return this.set('showVarnothLogo', isShown);
  }
  getVarnothLogoStyle(): string {
    return this.settings.varnothLogoStyle;
  }
  setVarnothLogoStyle(style: string): this {
    return this.set('varnothLogoStyle', style);
  }
  getBackgroundImageResourceName(): string {
    return this.settings.backgroundImageResourceName;
  }
  setBackgroundImageResourceName(name: string): this {
    return this.set('backgroundImageResourceName', name);
  }
  getBackgroundColor(): number {
    return this.settings.backgroundColor;
  }
  setBackgroundColor(color: number): this {
    return this.set('backgroundColor', color);
  }
  getBackgroundFadeInDuration(): number {
    return this.settings.backgroundFadeInDuration;
  }
  setBackgroundFadeInDuration(seconds: number): this {
    return this.set('backgroundFadeInDuration', seconds);
  }
  getMinDuration(): number {
    return this.settings.minDuration;
  }
  setMinDuration(seconds: number): this {
    return this.set('minDuration', seconds);
  }
  getLogoAndProgressFadeInDuration(): number {
    return this.settings.logoAndProgressFadeInDuration;
  }
  setLogoAndProgressFadeInDuration(seconds: number): this {
    return this.set('logoAndProgressFadeInDuration', seconds);
  }
  getLogoAndProgressLogoFadeInDelay(): number {
    return this.settings.logoAndProgressLogoFadeInDelay;
  }
  setLogoAndProgressLogoFadeInDelay(seconds: number): this {
    return this.set('logoAndProgressLogoFadeInDelay', seconds);
  }
  getShowProgressBar(): boolean {
    return this.settings.showProgressBar;
  }
  setShowProgressBar(isShown: boolean): this {
    return this.set('showProgressBar', isShown);
  }
  getProgressBarMinWidth(): number {
    return this.settings.progressBarMinWidth;
  }
  setProgressBarMinWidth(width: number): this {
    return this.set('progressBarMinWidth', width);
  }
  getProgressBarMaxWidth(): number {
    return this.settings.progressBarMaxWidth;
  }
  setProgressBarMaxWidth(width: number): this {
    return this.set('progressBarMaxWidth', width);
  }
  getProgressBarWidthPercent(): number {
    return this.settings.progressBarWidthPercent;
  }
  setProgressBarWidthPercent(percent: number): this {
    return this.set('progressBarWidthPercent', percent);
  }
  getProgressBarHeight(): number {
    return this.settings.progressBarHeight;
  }
  setProgressBarHeight(height: number): this {
    return this.set('progressBarHeight', height);
  }
  getProgressBarColor(): number {
    return this.settings.progressBarColor;
  }
  setProgressBarColor(color: number): this {
    return this.set('progressBarColor', color);
  }
  /**
   * The key decides the type of the value: `set('minDuration', 'long')` doesn't compile, because
   * the default is a number. A new option needs a default in newLoadingScreen before it can be set
   * here. Values are stored as given, without a range check.
   */
  private set<Key extends keyof typeof newLoadingScreen>(
    key: Key,
    value: (typeof newLoadingScreen)[Key],
  ): this {
    this.settings[key] = value;
    return this;
  }

  save(): LoadingScreenData {
    // A copy, so that later setters don't change data that was already saved, and changes to that
    // data don't reach the settings.
    return { ...this.settings };
  }
  load(data: JsonRecord): void {
    // Read in full before it is assigned: if a member has the wrong type and reading throws, the
    // old settings remain. Nothing is merged, so values set before a load don't survive it.
    this.settings = readLike(data, newLoadingScreen);
  }
}
