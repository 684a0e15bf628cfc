import type { ObjectJsImplementation, Project } from '@core/library';
import type { ResourcesLoader } from '@editor/resources/ResourcesLoader';
import type { ObjectsRenderingService } from '../JsExtension';

/** The base of the renderers of objects whose data is a plain record. What older content lacks has its fallback. */
export function makeContentRenderer<Content extends object>(
  { RenderedInstance }: ObjectsRenderingService,
  thumbnail: string,
  fallbacks: Content,
) {
  return class RenderedContentInstance extends RenderedInstance<ObjectJsImplementation> {
    static getThumbnail(
      _project: Project,
      _loader: typeof ResourcesLoader,
      _configuration: ObjectJsImplementation,
    ): string {
      return thumbnail;
    }
    protected getContent(): Content {
      return { ...fallbacks, ...this._associatedObjectConfiguration.content };
    }
    override onRemovedFromScene(): void {
      super.onRemovedFromScene();
      this._canvasObject?.destroy({ children: true, context: true, style: true });
    }
  };
}
