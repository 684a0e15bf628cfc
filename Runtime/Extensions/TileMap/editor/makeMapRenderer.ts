/*
 * Gives the map renderers a common view, an error image and a problem text. A subclass sets map,
 * through followFiles or by itself, draws it into view, and calls placeMap to fit it to the
 * instance. The three states of map decide what is seen: undefined and null both take the
 * placeholder size, but null alone shows the error image.
 */
import { Container, Sprite, Text } from 'pixi.js';
import { makeContentRenderer } from '../../editor/makeContentRenderer';
import type { ObjectsRenderingService } from '../../JsExtension';
import type { EditableTileMap } from '../internal/EditableTileMap';
import type { TileMapFiles } from '../internal/readTileMapFiles';
import { type LoadedTileMap, TileMapManager } from './TileMapManager';

/** The size of an instance until it has a map. */
const placeholderSize = 48;

/** The base of the three renderers: it stretches a map over the instance, or shows that there is none. */
export function makeMapRenderer<Content extends object>(
  service: ObjectsRenderingService,
  thumbnail: string,
  fallbacks: Content,
) {
  return class RenderedMapInstance extends makeContentRenderer(service, thumbnail, fallbacks) {
    /**
     * Subclasses use the view in their own field initializers, which works because the fields of a
     * base class are set first.
     */
    protected readonly view = this.setCanvasObject(new Container());
    /** Undefined while it loads, null when it can't be read. */
    protected map: EditableTileMap | null | undefined;
    protected loaded: LoadedTileMap | null = null;
    private readonly errorImage = this.view.addChild(new Sprite());
    private problemText: Text | null = null;

    /** The previous map stays until the new one is loaded. */
    protected followFiles(files: TileMapFiles): void {
      const loaded = TileMapManager.getManager(this._project).getOrLoadTileMap(
        this._canvasResourcesLoader,
        files,
      );
      // A callback is added just once per load: further updates during it find the same object in
      // this.loaded. When it settles, update comes back here and takes the map.
      if (loaded.map !== undefined) this.map = loaded.map;
      else if (loaded !== this.loaded)
        void loaded.settled.then(() => {
          // The instance may have been removed while the file was loading.
          if (this._wasDestroyed) return;
          this.update();
          this.notifyChanged();
        });
      this.loaded = loaded;
    }

    protected placeMap(): void {
      const { view, errorImage } = this;
      const [width, height] = [this.getDefaultWidth(), this.getDefaultHeight()];
      errorImage.visible = this.map === null;
      errorImage.texture = this._canvasResourcesLoader.getInvalidCanvasTexture();
      errorImage.setSize(width, height);
      // The pivot is in the map's own units, before scaling. An instance 96 wide with the
      // placeholder's 48 gets a scale of 2. The fallback to 1 keeps an empty map from dividing by
      // zero.
      view.pivot.set(width / 2, height / 2);
      this.placeAtCenter(view, this.getWidth() / (width || 1), this.getHeight() / (height || 1));
      this.showProblem(this.getProblem());
    }
    protected getProblem(): string {
      return this.loaded?.problem ?? this.map?.problem ?? '';
    }
    /** Under the error image, and not stretched with it. */
    private showProblem(problem: string): void {
      const { view } = this;
      if (problem)
        this.problemText ??= view.addChild(
          new Text({
            y: placeholderSize,
            style: {
              fontFamily: 'Arial',
              fontSize: 14,
              fill: '#ffffff',
              stroke: { color: '#000000', width: 3, join: 'round' },
              wordWrap: true,
              wordWrapWidth: 280,
            },
          }),
        );
      // An instance that never had a problem gets no text object. One that had keeps it, and an
      // empty string blanks it.
      if (!this.problemText) return;
      this.problemText.text = problem;
      // Undoes the scale that placeAtCenter has just set, so this has to come after it: in a view
      // stretched by 2, the text gets 0.5.
      this.problemText.scale.set(1 / (view.scale.x || 1), 1 / (view.scale.y || 1));
    }
    override getDefaultWidth(): number {
      return this.map?.getWidth() ?? placeholderSize;
    }
    override getDefaultHeight(): number {
      return this.map?.getHeight() ?? placeholderSize;
    }
  };
}
