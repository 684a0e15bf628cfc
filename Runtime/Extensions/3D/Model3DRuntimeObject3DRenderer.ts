import { copyModel, freeModelCopy } from '@runtime/drawing/models/dressModel';
import { registerObject3DRenderer, type Surroundings3D } from '@runtime/three';
import { type AnimationAction, AnimationMixer, Group, LoopOnce, LoopRepeat, type Object3D } from 'three';
import { getStretch, RuntimeObject3DRenderer } from './A_RuntimeObject3DRenderer';
import type { ClipPlayer, Model3DRuntimeObject } from './Model3DRuntimeObject';

type Model = ReturnType<Model3DRuntimeObject['getModel']>;

/** Cross-fades between the clips of a model. */
class MixingPlayer implements ClipPlayer {
  private readonly mixer: AnimationMixer;
  private current: AnimationAction | null = null;

  constructor(
    root: Object3D,
    private readonly clips: Model['animations'],
  ) {
    this.mixer = new AnimationMixer(root);
  }

  play({ source, loop }: Parameters<ClipPlayer['play']>[0], crossfadeSeconds: number): void {
    const clip = this.clips.find(({ name }) => name === source);
    const next = clip ? this.mixer.clipAction(clip) : null;
    if (next) {
      next.reset().setLoop(loop ? LoopRepeat : LoopOnce, Number.POSITIVE_INFINITY);
      next.clampWhenFinished = true;
      next.play();
      if (this.current && this.current !== next) next.crossFadeFrom(this.current, crossfadeSeconds, false);
    } else this.current?.fadeOut(crossfadeSeconds);
    this.current = next;
  }
  advance(seconds: number): void {
    this.mixer.update(seconds);
  }
  hasEnded(): boolean {
    const { current } = this;
    return !current || (current.loop === LoopOnce && !current.isRunning());
  }
}

class Model3DRuntimeObject3DRenderer extends RuntimeObject3DRenderer<Model3DRuntimeObject> {
  private shownModel: Model | null = null;
  private shownContent: object | null = null;

  constructor(object: Model3DRuntimeObject, surroundings: Surroundings3D) {
    super(object, surroundings, new Group());
  }

  protected updateView(): void {
    const { object, view } = this;
    const model = object.getModel();
    if (model !== this.shownModel || object.content !== this.shownContent) this.showModel(model);
    object.playChosenAnimation();
    view.scale.copy(getStretch(object));
  }
  private showModel(model: Model): void {
    const { object, view } = this;
    this.shownModel = model;
    this.shownContent = object.content;
    const copy = copyModel(model, object.content);
    const fitted = new Group().add(copy);
    fitted.matrixAutoUpdate = false;
    fitted.matrix.copy(object.getFittedModel().matrix);
    freeModelCopy(view);
    view.clear().add(fitted);
    object.setPlayer(new MixingPlayer(copy, model.animations));
  }
  override destroy(): void {
    super.destroy();
    freeModelCopy(this.view);
  }
}

registerObject3DRenderer<Model3DRuntimeObject>(
  'Scene3D::Model3DObject',
  (...made) => new Model3DRuntimeObject3DRenderer(...made),
);
