import { getInstanceAnimation, type InstanceData, type ObjectData } from '@core/tables/savedFormat';
import type { ModelLook } from '@runtime/drawing/models/dressModel';
import { type FittedModel, fitModel, type ModelContent } from '@runtime/drawing/models/fitModel';
import type { Model } from '@runtime/drawing/models/readModel';
import {
  AnimationChoices,
  addGameCompanion,
  getCorners,
  type InstanceContainer,
  type Polygon,
  perScene,
  registerObject,
} from '@runtime/engine';
import { ModelLoader } from '@runtime/three/models/ModelLoader';
import { getStretch, readTriangles, stretchTriangles, type Triangles } from '../internal/modelTriangles';
import { RuntimeObject3D } from './A_RuntimeObject3D';

interface ClipData {
  name?: string;
  /** What the animation is called in the file of the model. */
  source?: string;
  loop?: boolean;
}
interface Content extends ModelContent, ModelLook {
  modelResourceName?: string;
  crossfadeDuration?: number;
  animations?: ClipData[];
}
interface Model3DData extends ObjectData {
  content?: Content;
}

/** Plays the clips of a model. */
export interface ClipPlayer {
  play(clip: ClipData, crossfadeSeconds: number): void;
  advance(seconds: number): void;
  hasEnded(): boolean;
}

const models = new ModelLoader();
addGameCompanion(({ game }) => game.resources.setLoader('model3D', models));

interface Fitting {
  fitted: FittedModel;
  /** Later ones have higher numbers. */
  number: number;
}

/** Cached for all instances, as measuring is slow. By the model first: it may be unloaded, while the content stays. */
const fittings = new WeakMap<Model, WeakMap<Content, Fitting>>();
let lastFitting = 0;
function getFitting(content: Content, resourceName = content.modelResourceName ?? ''): Fitting {
  const model = models.get(resourceName);
  const known = fittings.get(model) ?? new WeakMap<Content, Fitting>();
  const fitting = known.get(content) ?? { fitted: fitModel(model.scene, content), number: ++lastFitting };
  fittings.set(model, known.set(content, fitting));
  return fitting;
}

const getKnownTriangles = perScene(() => new WeakMap<FittedModel, Triangles>());

/** With the size that the model has when nothing changes it. */
function withFittedSize(data: Model3DData): Model3DData {
  const { x: width, y: height, z: depth } = getFitting(data.content ?? {}).fitted.size;
  return { ...data, content: { ...data.content, width, height, depth } };
}

/** An animated 3D model. */
export class Model3DRuntimeObject extends RuntimeObject3D {
  static readonly notSaved = ['content', 'startedIndex', 'choices', 'originalWidth', 'originalHeight'];

  content: Content;
  private readonly hasOwnSize: boolean;
  private readonly hasOwnDepth: boolean;
  private animationIndex = 0;
  /** The index of the animation that `player` was last told to play; -1 to have the chosen one begin anew. */
  private startedIndex = 0;
  private readonly choices = new AnimationChoices<{ startedIndex: number; animationTime: number }>();
  /** Seconds played of the animation. A new player, such as that of a restored object, starts there. */
  private animationTime = 0;
  private animationSpeedScale = 1;
  private isPaused = false;
  /** Null until events set one. */
  private crossfadeDuration: number | null = null;
  player: ClipPlayer | null = null;

  constructor(container: InstanceContainer, data: Model3DData, instance?: InstanceData) {
    super(container, withFittedSize(data), instance);
    this.content = data.content ?? {};
    this.hasOwnSize = instance?.customSize ?? false;
    this.hasOwnDepth = instance?.customDepth ?? false;
    this.animationIndex = getInstanceAnimation(instance);
  }
  override updateFrom(data: Model3DData): void {
    super.updateFrom(withFittedSize(data));
    this.content = data.content ?? {};
  }

  private followModel(): void {
    const { width, height, depth } = this;
    const hasOriginalDepth = !this.hasOwnDepth && depth === this.getOriginalDepth();
    this.data = withFittedSize({ ...this.data, content: this.content });
    this.followOriginalSize(this.data);
    if (hasOriginalDepth) this.depth = this.getOriginalDepth();
    if (this.hasOwnSize) Object.assign(this, { width, height });
  }

  getModel(resourceName = this.content.modelResourceName ?? ''): Model {
    return models.get(resourceName);
  }
  getFittedModel(resourceName?: string): FittedModel {
    return getFitting(this.content, resourceName).fitted;
  }
  /** In pixels from the object's center. Another model can stand in for its own. */
  getTriangles(resourceName?: string): Triangles {
    return stretchTriangles(this.getUnitTriangles(resourceName), getStretch(this));
  }
  /** The same in the unit box around the center. It is the same array for all objects of a scene, whatever their sizes. */
  getUnitTriangles(resourceName = ''): Triangles {
    const known = getKnownTriangles(this.getScene());
    const name = resourceName || undefined;
    const fitted = this.getFittedModel(name);
    const triangles = known.get(fitted) ?? readTriangles(this.getModel(name).scene, fitted.matrix);
    known.set(fitted, triangles);
    return triangles;
  }
  /** Another number once its model is that of another file, or turned otherwise, at the same size. */
  getModelNumber(resourceName = ''): number {
    const own = getFitting(this.content).number;
    return resourceName ? own + getFitting(this.content, resourceName).number : own;
  }
  /** The same for its triangles, which are flipped with the object. */
  getShapeNumber(resourceName = ''): number {
    const flips = 4 * Number(this.isXFlipped) + 2 * Number(this.isYFlipped) + Number(this.isZFlipped);
    return 8 * this.getModelNumber(resourceName) + flips;
  }
  override getOriginX(): number {
    return this.getFittedModel().origin.x * this.getWidth();
  }
  override getOriginY(): number {
    return this.getFittedModel().origin.y * this.getHeight();
  }
  override getOriginZ(): number {
    return this.getFittedModel().origin.z * this.getDepth();
  }
  override getCenterX(): number {
    return this.getFittedModel().center.x * this.getWidth();
  }
  override getCenterY(): number {
    return this.getFittedModel().center.y * this.getHeight();
  }
  override getCenterZ(): number {
    return this.getFittedModel().center.z * this.getDepth();
  }

  /** The whole picture, which is mirrored about the center. */
  protected override getLocalHitBoxes(): readonly Polygon[] | null {
    const { x, y } = this.getFlipShift();
    return x === 0 && y === 0 ? null : [getCorners(x, y, x + this.getWidth(), y + this.getHeight())];
  }

  // --- Animations

  protected override update(): void {
    this.playChosenAnimation();
    if (this.isPaused) return;
    const seconds = (this.getElapsedTime() / 1000) * this.animationSpeedScale;
    this.animationTime += seconds;
    this.player?.advance(seconds);
  }
  setPlayer(player: ClipPlayer): void {
    this.player = player;
    this.startAnimation(0);
  }
  private startAnimation(crossfadeSeconds: number): void {
    this.startedIndex = this.animationIndex;
    const animation = this.getAnimation();
    if (!animation) return;
    this.player?.play(animation, crossfadeSeconds);
    this.player?.advance(this.animationTime);
  }
  /** Its model may have arrived, and another player of an online game may have changed the animation. */
  override showAgain(): void {
    this.followModel();
    super.showAgain();
    this.playChosenAnimation();
  }
  /** Events can choose several within a frame: the player is only told of the last one, and goes on if it plays that. */
  playChosenAnimation(): void {
    if (this.animationIndex !== this.startedIndex) this.startAnimation(this.getCrossfadeDuration());
  }
  private getAnimations(): ClipData[] {
    return this.content.animations ?? [];
  }
  getAnimation(): ClipData | undefined {
    return this.getAnimations()[this.animationIndex];
  }
  getAnimationIndex(): number {
    return this.animationIndex;
  }
  setAnimationIndex(index: number): void {
    const rounded = Math.floor(index);
    if (!this.getAnimations()[rounded]) return;
    const { animationIndex, startedIndex, animationTime } = this;
    const frame = this.getScene().getFrameNumber();
    const progress = this.choices.choose(rounded, frame, animationIndex, this.hasAnimationEnded(), () => ({
      startedIndex,
      animationTime,
    }));
    if (rounded === animationIndex) return;
    this.animationIndex = rounded;
    Object.assign(this, progress ?? { startedIndex: -1, animationTime: 0 });
    this.markChanged();
  }
  getAnimationName(): string {
    return this.getAnimation()?.name ?? '';
  }
  setAnimationName(name: string): void {
    if (name) this.setAnimationIndex(this.getAnimations().findIndex((animation) => animation.name === name));
  }
  isAnimationPaused(): boolean {
    return this.isPaused;
  }
  pauseAnimation(): void {
    this.isPaused = true;
  }
  resumeAnimation(): void {
    this.isPaused = false;
  }
  getAnimationSpeedScale(): number {
    return this.animationSpeedScale;
  }
  setAnimationSpeedScale(scale: number): void {
    this.animationSpeedScale = Math.max(0, scale);
  }
  private findClip() {
    const source = this.getAnimation()?.source;
    return this.getModel().animations.find(({ name }) => name === source);
  }
  getAnimationDuration(): number {
    return this.findClip()?.duration ?? 0;
  }
  getAnimationElapsedTime(): number {
    const duration = this.getAnimationDuration();
    if (this.getAnimation()?.loop) return this.animationTime % duration || 0;
    return Math.min(this.animationTime, duration);
  }
  setAnimationElapsedTime(seconds: number): void {
    this.animationTime = Math.max(0, seconds);
    this.startAnimation(0);
  }
  hasAnimationEnded(): boolean {
    if (this.player && this.animationIndex === this.startedIndex) return this.player.hasEnded();
    // Events see a new object before it is first drawn.
    const clip = this.findClip();
    return !clip || (!this.getAnimation()?.loop && this.animationTime >= clip.duration);
  }
  private getCrossfadeDuration(): number {
    return this.crossfadeDuration ?? this.content.crossfadeDuration ?? 0.1;
  }
  setCrossfadeDuration(seconds: number): void {
    this.crossfadeDuration = Math.max(0, seconds);
  }
}

registerObject('Scene3D::Model3DObject', Model3DRuntimeObject);
