import type { Model3DObjectConfiguration, Project } from '@core/library';
import type { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import type { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import { copyModel, freeModelCopy } from '@runtime/drawing/models/dressModel';
import { type FittedModel, fitModel } from '@runtime/drawing/models/fitModel';
import type { Model } from '@runtime/drawing/models/readModel';
import type { ObjectsRenderingService } from '../../JsExtension';
import { FlatShape } from './FlatShape';

interface Fit extends FittedModel {
  /** Null while it loads: the object then has its configured size. */
  model: Model | null;
  /** What the fit was made from. */
  content: string;
}

/** All instances of an object share its fit. */
const fits = new WeakMap<Model3DObjectConfiguration, Fit>();

function getFit(
  { CANVAS3D }: ObjectsRenderingService,
  loader: typeof CanvasResourcesLoader,
  project: Project,
  configuration: Model3DObjectConfiguration,
): Fit {
  const model = loader.getLoaded3DModel(project, configuration.getModelResourceName());
  const content = Object.values(configuration.content).join();
  const known = fits.get(configuration);
  if (known?.model === model && known.content === content) return known;
  const fit = { ...fitModel(model?.scene ?? new CANVAS3D.Group(), configuration.content), model, content };
  fits.set(configuration, fit);
  return fit;
}

export const makeFlatModelRenderer = (service: ObjectsRenderingService) =>
  class RenderedFlatModel3DInstance extends service.RenderedInstance<Model3DObjectConfiguration> {
    private readonly placeholder = new FlatShape(
      'model',
      this.setCanvasObject(new service.CANVAS.Graphics()),
    );
    private fit = this.getFit();

    static getThumbnail(
      project: Project,
      resourcesLoader: typeof ResourcesLoader,
      configuration: Model3DObjectConfiguration,
    ): string {
      return (
        resourcesLoader.getModel3DPreviewUrl(project, configuration.getModelResourceName()) ??
        'JsPlatform/Extensions/3d_model.svg'
      );
    }

    private getFit(): Fit {
      return getFit(service, this._canvasResourcesLoader, this._project, this._associatedObjectConfiguration);
    }

    override update(): void {
      this.fit = this.getFit();
      this.placeholder.update(this);
      this.placeAtCenter(this.placeholder.view);
    }

    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.placeholder.view.destroy();
    }

    override getOriginX(): number {
      return this.getWidth() * this.fit.origin.x;
    }
    override getOriginY(): number {
      return this.getHeight() * this.fit.origin.y;
    }
    override getCenterX(): number {
      return this.getWidth() * this.fit.center.x;
    }
    override getCenterY(): number {
      return this.getHeight() * this.fit.center.y;
    }
    override getDefaultWidth(): number {
      return this.fit.size.x;
    }
    override getDefaultHeight(): number {
      return this.fit.size.y;
    }
    override getDefaultDepth(): number {
      return this.fit.size.z;
    }
  };

export const makeModelRenderer = (service: ObjectsRenderingService) =>
  class RenderedModel3DInstance extends service.Rendered3DInstance<Model3DObjectConfiguration> {
    private readonly footprint = new FlatShape(
      'footprint',
      this.setCanvasObject(new service.CANVAS.Graphics()),
    );
    private readonly group = this.setCanvas3DObject(new service.CANVAS3D.Group());
    private fit = this.getFit();
    private shownFit: Fit | null = null;
    private shownClip: string | undefined;

    private getFit(): Fit {
      return getFit(service, this._canvasResourcesLoader, this._project, this._associatedObjectConfiguration);
    }

    override update(): void {
      this.fit = this.getFit();
      const { animations } = this._associatedObjectConfiguration;
      const clip = animations[this._instance.getRawDoubleProperty('animation')]?.getSource();
      if (this.fit !== this.shownFit || clip !== this.shownClip) this.showModel(this.fit, clip);
      this.footprint.update(this);
      this.placeAtCenter(this.footprint.view);
      this.place3DAtCenter(this.group);
      this.group.scale.set(...this.get3DScale());
    }

    private showModel(fit: Fit, source: string | undefined): void {
      this.shownFit = fit;
      this.shownClip = source;
      this.removeModel();
      if (!fit.model) return;
      const copy = copyModel(fit.model, this._associatedObjectConfiguration.content);
      // The pose in which the game starts.
      const clip = fit.model.animations.find(({ name }) => name === source);
      if (clip) new service.CANVAS3D.AnimationMixer(copy).clipAction(clip).play().getMixer().update(0);
      const fitted = new service.CANVAS3D.Group().add(copy);
      fitted.matrixAutoUpdate = false;
      fitted.matrix.copy(fit.matrix);
      this.group.add(fitted);
    }

    private removeModel(): void {
      freeModelCopy(this.group);
      this.group.clear();
    }

    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this.removeModel();
      this.footprint.view.destroy();
    }

    override getOriginX(): number {
      return this.getWidth() * this.fit.origin.x;
    }
    override getOriginY(): number {
      return this.getHeight() * this.fit.origin.y;
    }
    override getOriginZ(): number {
      return this.getDepth() * this.fit.origin.z;
    }
    override getCenterX(): number {
      return this.getWidth() * this.fit.center.x;
    }
    override getCenterY(): number {
      return this.getHeight() * this.fit.center.y;
    }
    override getCenterZ(): number {
      return this.getDepth() * this.fit.center.z;
    }
    override getDefaultWidth(): number {
      return this.fit.size.x;
    }
    override getDefaultHeight(): number {
      return this.fit.size.y;
    }
    override getDefaultDepth(): number {
      return this.fit.size.z;
    }
  };
