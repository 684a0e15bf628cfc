import { getInstanceAnimation, type InstanceData, type ObjectData } from '@core/tables/savedFormat';
import type { Bone, PointAttachment, TrackEntry } from '@esotericsoftware/spine-core';
import type { Spine } from '@esotericsoftware/spine-pixi-v8';
import { AnimationChoices, registerObject, reportError, toDegrees, toRadians } from '@runtime/engine';
import type { InstanceContainer } from '../../scene/InstanceContainer';
import { LoadedPictureObject } from '../internal/LoadedPictureObject';
import { getInitialAnimationIndex, measureSkeleton, placeholderBox, trySkin } from './internal/poses';
import { getSkeletonData } from './managers/spine-manager';
import { spineRuntime } from './spine-runtime/spine-runtime';

const fallbacks = {
  spineResourceName: '',
  skinName: '',
  scale: 1,
  animations: [] as { name: string; source: string; loop: boolean }[],
};

/** A skeleton made with Spine. Its position is the skeleton's origin, around which it turns and flips. */
export class SpineRuntimeObject extends LoadedPictureObject {
  static override readonly notSaved = ['spine', 'content', 'shownSkin', 'startedIndex', 'choices'];

  /** Null when it is missing or damaged. */
  spine: Spine | null = null;
  /** Around its first pose: a size that followed the animation would make it jitter on floors. */
  box = placeholderBox;
  private content: typeof fallbacks;
  private skinName: string;
  private animationIndex: number;
  /** What the skeleton was last given. */
  private shownSkin = '';
  /** -1 if its animation begins anew. */
  private startedIndex = 0;
  private readonly choices = new AnimationChoices<number>();
  private isPaused = false;
  private speedScale = 1;
  private mixingDuration = 0.1;

  constructor(container: InstanceContainer, data: ObjectData, instance?: InstanceData) {
    super(container, data, instance);
    this.content = { ...fallbacks, ...data.content };
    this.skinName = this.content.skinName;
    const animation = getInstanceAnimation(instance);
    this.animationIndex = getInitialAnimationIndex(animation, this.content.animations.length);
    this.load();
  }
  private load(): void {
    const game = this.getGame();
    const skeletonData = game.resources.isObjectLoaded(this.data)
      ? getSkeletonData(game, this.content.spineResourceName)
      : null;
    if (skeletonData && skeletonData === this.spine?.skeleton.data) return;
    this.spine = skeletonData && new spineRuntime.Spine({ skeletonData, autoUpdate: false });
    this.applySkin(this.skinName);
    this.startAnimation();
    this.box = this.spine ? measureSkeleton(this.spine) : placeholderBox;
    this.followPicture();
  }
  protected override hasPicture(): boolean {
    return this.spine !== null;
  }
  override updateFrom(data: ObjectData): void {
    const previous = this.content;
    this.content = { ...fallbacks, ...data.content };
    super.updateFrom(data);
    this.load();
    if (this.content.skinName !== previous.skinName) this.setSkin(this.content.skinName);
    if (JSON.stringify(this.content.animations) !== JSON.stringify(previous.animations))
      this.startAnimation();
  }
  /** Its files may have arrived, or changed, and another player of an online game may have changed its fields. */
  override showAgain(): void {
    super.showAgain();
    this.load();
    if (this.skinName !== this.shownSkin) {
      this.applySkin(this.skinName);
      this.spine?.update(0);
    }
    this.playChosenAnimation();
  }
  protected override update(): void {
    this.playChosenAnimation();
    if (!this.isPaused) this.spine?.update((this.getElapsedTime() / 1000) * this.speedScale);
  }

  getSaveState(): number {
    return this.getTrack()?.trackTime ?? 0;
  }
  onRestored(trackTime: number): void {
    // Without a transition from the animation that it was created with.
    this.spine?.state.clearTracks();
    this.spine?.skeleton.setToSetupPose();
    this.applySkin(this.skinName);
    this.startAnimation();
    this.setAnimationElapsedTime(trackTime);
  }

  // --- Size

  private getBaseScale(): number {
    return this.spine ? this.content.scale || 1 : 1;
  }
  /** From the units of the skeleton to those of the scene: negative when flipped. */
  getSkeletonScale(): [x: number, y: number] {
    const scale = this.getBaseScale();
    return [
      scale * (this.isXFlipped ? -this.scaleX : this.scaleX),
      scale * (this.isYFlipped ? -this.scaleY : this.scaleY),
    ];
  }
  override getOriginalWidth(): number {
    return this.box.width * this.getBaseScale();
  }
  override getOriginalHeight(): number {
    return this.box.height * this.getBaseScale();
  }
  override getOriginX(): number {
    const { x, width } = this.box;
    return (this.isXFlipped ? x + width : -x) * this.getBaseScale() * this.scaleX;
  }
  override getOriginY(): number {
    const { y, height } = this.box;
    return (this.isYFlipped ? y + height : -y) * this.getBaseScale() * this.scaleY;
  }
  override getCenterX(): number {
    return this.getOriginX();
  }
  override getCenterY(): number {
    return this.getOriginY();
  }

  // --- Skins

  getSkin(): string {
    return this.skinName || 'default';
  }
  setSkin(name: string): void {
    if (name === this.skinName || !this.applySkin(name)) return;
    this.skinName = name;
    this.spine?.update(0);
  }
  private applySkin(name: string): boolean {
    this.shownSkin = name;
    if (!this.spine || trySkin(this.spine, name)) return true;
    reportError(`The skeleton of "${this.name}" has no skin "${name}".`);
    return false;
  }

  // --- Animations. Times are in seconds.

  private startAnimation(): void {
    this.startedIndex = this.animationIndex;
    const { spine } = this;
    if (!spine) return;
    const { source = '', loop = false } = this.content.animations[this.animationIndex] ?? {};
    spine.state.data.defaultMix = this.mixingDuration;
    if (source && spine.skeleton.data.findAnimation(source)) spine.state.setAnimation(0, source, loop);
    else {
      if (source) reportError(`The skeleton of "${this.name}" has no animation "${source}".`);
      spine.state.setEmptyAnimation(0, 0);
    }
    spine.update(0);
  }
  /** Events can choose several within a frame: the skeleton is only told of the last one, and goes on if it plays that. */
  playChosenAnimation(): void {
    if (this.animationIndex !== this.startedIndex) this.startAnimation();
  }
  /** Of the chosen animation; null until it starts. */
  private getTrack(): TrackEntry | null {
    return this.animationIndex === this.startedIndex ? (this.spine?.state.getCurrent(0) ?? null) : null;
  }
  private findAnimation() {
    const { source = '' } = this.content.animations[this.animationIndex] ?? {};
    return this.spine?.skeleton.data.findAnimation(source);
  }
  getAnimationIndex(): number {
    return this.animationIndex;
  }
  setAnimationIndex(index: number): void {
    const position = Math.floor(index);
    if (!this.content.animations[position]) return;
    const { animationIndex, startedIndex } = this;
    const frame = this.getScene().getFrameNumber();
    const stillStarted = this.choices.choose(
      position,
      frame,
      animationIndex,
      this.hasAnimationEnded(),
      () => startedIndex,
    );
    if (position === animationIndex) return;
    this.animationIndex = position;
    this.startedIndex = stillStarted ?? -1;
    this.markChanged();
  }
  getAnimationName(): string {
    return this.content.animations[this.animationIndex]?.name ?? '';
  }
  setAnimationName(name: string): void {
    if (name)
      this.setAnimationIndex(this.content.animations.findIndex((animation) => animation.name === name));
  }
  pauseAnimation(): void {
    this.isPaused = true;
  }
  resumeAnimation(): void {
    this.isPaused = false;
  }
  isAnimationPaused(): boolean {
    return this.isPaused;
  }
  hasAnimationEnded(): boolean {
    const track = this.getTrack();
    return track ? !track.loop && track.isComplete() : !this.findAnimation();
  }
  getAnimationSpeedScale(): number {
    return this.speedScale;
  }
  setAnimationSpeedScale(scale: number): void {
    this.speedScale = Math.max(0, scale);
  }
  getAnimationElapsedTime(): number {
    return this.getTrack()?.getAnimationTime() ?? 0;
  }
  setAnimationElapsedTime(seconds: number): void {
    this.playChosenAnimation();
    const track = this.getTrack();
    if (track) track.trackTime = Math.max(0, seconds);
    this.spine?.update(0);
  }
  getAnimationDuration(): number {
    return this.findAnimation()?.duration ?? 0;
  }
  getAnimationMixingDuration(): number {
    return this.mixingDuration;
  }
  setAnimationMixingDuration(seconds: number): void {
    this.mixingDuration = Math.max(0, seconds);
  }

  // --- Point attachments. World values are those on the scene.

  /** Returns 0 when there is no such point. */
  private readPoint(
    name: string,
    slotName: string,
    read: (point: PointAttachment, bone: Bone) => number,
  ): number {
    if (!this.spine) return 0;
    const { skeleton } = this.spine;
    const slot = slotName || name ? skeleton.findSlot(slotName || name) : null;
    const point = slot && name ? skeleton.getAttachment(slot.data.index, name) : null;
    if (slot && point instanceof spineRuntime.PointAttachment) return read(point, slot.bone);
    reportError(
      `The skeleton of "${this.name}" has no point attachment "${name}" in the slot "${slotName || name}".`,
    );
    return 0;
  }
  /** A vector of a bone, on the scene. */
  private toScene(
    { a, b, c, d }: Bone,
    boneX: number,
    boneY: number,
    fromX = 0,
    fromY = 0,
  ): [x: number, y: number] {
    const [scaleX, scaleY] = this.getSkeletonScale();
    const [x, y] = [(fromX + boneX * a + boneY * b) * scaleX, (fromY + boneX * c + boneY * d) * scaleY];
    const [cos, sin] = [Math.cos(toRadians(this.angle)), Math.sin(toRadians(this.angle))];
    return [x * cos - y * sin, x * sin + y * cos];
  }
  getPointAttachmentX(name: string, slotName: string): number {
    return this.readPoint(
      name,
      slotName,
      ({ x, y }, bone) => this.x + this.toScene(bone, x, y, bone.worldX, bone.worldY)[0],
    );
  }
  getPointAttachmentY(name: string, slotName: string): number {
    return this.readPoint(
      name,
      slotName,
      ({ x, y }, bone) => this.y + this.toScene(bone, x, y, bone.worldX, bone.worldY)[1],
    );
  }
  getPointAttachmentScaleXWorld(name: string, slotName: string): number {
    return this.readPoint(name, slotName, (_, bone) => Math.hypot(...this.toScene(bone, 1, 0)));
  }
  getPointAttachmentScaleYWorld(name: string, slotName: string): number {
    return this.readPoint(name, slotName, (_, bone) => Math.hypot(...this.toScene(bone, 0, 1)));
  }
  getPointAttachmentScaleXLocal(name: string, slotName: string): number {
    return this.readPoint(name, slotName, (_, bone) => bone.scaleX);
  }
  getPointAttachmentScaleYLocal(name: string, slotName: string): number {
    return this.readPoint(name, slotName, (_, bone) => bone.scaleY);
  }
  getPointAttachmentRotationWorld(name: string, slotName: string): number {
    return this.readPoint(name, slotName, ({ rotation }, bone) => {
      const [x, y] = this.toScene(bone, Math.cos(toRadians(rotation)), Math.sin(toRadians(rotation)));
      return toDegrees(Math.atan2(y, x));
    });
  }
  getPointAttachmentRotationLocal(name: string, slotName: string): number {
    return this.readPoint(name, slotName, ({ rotation }) => rotation);
  }
}

registerObject('SpineObject::SpineObject', SpineRuntimeObject);
