/*
 * Joins the scene renderer, the overlay, the pointer and the keyboard into one canvas with a
 * single drawing loop. Input and changes of the editor request a frame, and requests made before
 * it runs share it. A frame renders the scene only if it has been marked stale, but draws the
 * overlay each time, so hovering stays cheap. Deleting the canvas first stops new frames, then
 * ends pending input, and only then frees the renderer.
 */
import { CanvasResourcesLoader } from '@editor/rendering/CanvasResourcesLoader';
import type { ScenePoint } from '../../geometry/ViewPosition';
import type { SceneCanvasHandle, SceneEditor } from '../../model/SceneEditor';
import { CanvasKeyboard } from './CanvasKeyboard';
import { CanvasPointer } from './CanvasPointer';
import { WheelGestures } from './gestures/wheel';
import {
  drawHandles,
  drawHiddenInstances,
  drawHighlightedInstance,
  drawSelectedInstances,
  drawWindowBorder,
  drawWindowMask,
} from './overlays/decorations';
import { drawGrid } from './overlays/grid';
import { Overlay } from './overlays/Overlay';
import { TileMapPainter } from './painting/TileMapPainter';
import type { DrawingSurface } from './rendering/DrawingSurface';
import { InstancesRenderer } from './rendering/InstancesRenderer';

export interface SceneCanvasOptions {
  showObjectInstancesIn3D: boolean;
  showBasicProfilingCounters: boolean;
  /** The point of the scene under the pointer; null while that is elsewhere. */
  onCursorMoved(point: ScenePoint | null): void;
  onError(error: unknown): void;
}

/** The view counts as moving for this many milliseconds after it last did. */
const restDelay = 100;

/**
 * The canvas of a scene editor while it is on the screen: it fills an element, listens to it, and draws a frame whenever
 * something has changed. An idle canvas does nothing at all.
 */
export class SceneCanvas implements SceneCanvasHandle {
  readonly #overlay = new Overlay();
  readonly #hiddenIcon = new Image();
  readonly #renderer: InstancesRenderer;
  readonly #painter: TileMapPainter;
  readonly #pointer: CanvasPointer;
  readonly #keyboard: CanvasKeyboard;
  /**
   * Its abort removes the listeners, disconnects the resize observer and makes `#drawSoon` ignore
   * later requests.
   */
  readonly #listening = new AbortController();
  readonly #unsubscribes: (() => void)[];
  /**
   * The frame that is waiting to run, or null. It must be null again before another one can be
   * requested.
   */
  #nextFrame: number | null = null;
  #isSceneStale = true;
  /**
   * Starts at -Infinity so that a first frame without an earlier change counts as a view at rest.
   */
  #viewChangeTime = -Infinity;

  constructor(
    private readonly editor: SceneEditor,
    private readonly element: HTMLElement,
    private readonly surface: DrawingSurface,
    private readonly options: SceneCanvasOptions,
  ) {
    const { showObjectInstancesIn3D } = options;
    this.#renderer = new InstancesRenderer(editor, surface, {
      showObjectInstancesIn3D,
      requestFrame: this.#drawSceneSoon,
    });
    this.#painter = new TileMapPainter(editor, (instance) => this.#renderer.getRendererOfInstance(instance));
    this.#painter.followTool();
    // The pointer and the keyboard need each other. `shouldMoveView` reads `#keyboard` when it is
    // called, so it must not be called before the assignment below has run.
    this.#pointer = new CanvasPointer(editor, element, {
      shouldMoveView: () => this.#keyboard.handler.shouldMoveView(),
      startPainting: (start) => this.#painter.start(start),
      onChanged: this.#drawSoon,
    });
    this.#keyboard = new CanvasKeyboard(editor, element, this.#pointer);
    this.#hiddenIcon.onload = this.#drawSoon;
    this.#hiddenIcon.src = 'res/hidden-instance-icon.svg';
    element.prepend(surface.element, this.#overlay.element);
    // The view must know its size before the first draw, which takes the size of the overlay from
    // it.
    editor.view.resize(element.clientWidth, element.clientHeight);
    this.#listen();
    this.#unsubscribes = this.#subscribe();
    this.#draw();
  }

  focus(): void {
    this.element.focus({ preventScroll: true });
  }

  #listen(): void {
    const { element, editor } = this;
    const { signal } = this.#listening;
    this.#pointer.listen(signal);
    this.#keyboard.listen(signal, this.#drawSoon);

    const wheel = new WheelGestures();
    const onWheel = (event: WheelEvent) => {
      event.preventDefault();
      // The keys may have been pressed while another window had the keyboard.
      this.#keyboard.handler.onDragOver(event);
      wheel.apply(editor.view, event, this.#pointer.locate(event), this.#keyboard.handler.shouldZoom(event));
      // The wheel moves the scene under a pointer that may be at rest and sends no event of its
      // own, so a drag in progress has to be applied again.
      this.#pointer.repeatDrag();
    };
    // A passive listener could not prevent the default, and the browser would scroll or zoom the
    // page as well.
    element.addEventListener('wheel', onWheel, { signal, passive: false });
    this.surface.element.addEventListener('webglcontextrestored', this.#drawSceneSoon, { signal });

    // In device pixels, so that it also reports a move to a screen of another scale.
    const observer = new ResizeObserver(() => {
      // A hidden element has no width. The view then keeps its last size instead of shrinking to
      // nothing.
      if (element.clientWidth === 0) return;
      editor.view.resize(element.clientWidth, element.clientHeight);
      // At once: until the next frame, the old picture would be stretched.
      this.#draw();
    });
    observer.observe(
      element,
      'devicePixelContentBoxSize' in ResizeObserverEntry.prototype ? { box: 'device-pixel-content-box' } : {},
    );
    signal.addEventListener('abort', () => observer.disconnect());
  }

  #subscribe(): (() => void)[] {
    const { editor } = this;
    return [
      editor.store.subscribe(() => {
        this.#painter.followTool();
        this.#drawSoon();
      }),
      editor.instancesSelection.changed.subscribe(this.#drawSoon),
      editor.objectChanged.subscribe((objectName) => this.#renderer.resetInstanceRenderersFor(objectName)),
      editor.view.changed.subscribe(() => {
        // Read by `#draw` to tell a moving view from one at rest.
        this.#viewChangeTime = performance.now();
        this.#drawSceneSoon();
      }),
      editor.measurer.changed.subscribe((instances) => {
        this.#renderer.onInstancesChanged(instances);
        this.#drawSceneSoon();
      }),
      CanvasResourcesLoader.subscribeToLoads(() => {
        // A loaded resource can belong to instances that are already drawn, so they are updated
        // before the scene is rendered again.
        this.#renderer.updateAll();
        this.#drawSceneSoon();
      }),
    ];
  }

  readonly #drawSoon = (): void => {
    // `??=` leaves a waiting frame alone, so ten changes in a row still lead to one draw.
    if (!this.#listening.signal.aborted) this.#nextFrame ??= requestAnimationFrame(() => this.#draw());
  };

  readonly #drawSceneSoon = (): void => {
    this.#isSceneStale = true;
    this.#drawSoon();
  };

  #cancelFrame(): void {
    if (this.#nextFrame !== null) cancelAnimationFrame(this.#nextFrame);
    this.#nextFrame = null;
  }

  #draw(): void {
    // A direct call, as after a resize, makes the waiting frame needless. Clearing the id also
    // lets requests made during this draw schedule the next frame; with the old id in place they
    // would be dropped.
    this.#cancelFrame();
    const { initialInstances, objectsContainer } = this.editor.target;
    // The tab is about to close.
    if (!initialInstances.isAlive || !objectsContainer.isAlive) return;
    try {
      if (this.#isSceneStale) {
        // Cleared before rendering, so that a request made by the renderer meanwhile survives for
        // the next frame.
        this.#isSceneStale = false;
        // A change 40 ms ago still counts as moving, one 100 ms ago no longer does.
        const isViewMoving = performance.now() - this.#viewChangeTime < restDelay;
        // A false result keeps the frames coming until the renderer reports true.
        if (!this.#renderer.render(isViewMoving, devicePixelRatio)) this.#drawSceneSoon();
      }
      this.#drawOverlay();
    } catch (error) {
      console.error('Exception caught while doing the rendering:', error);
      this.options.onError(error);
    }
  }

  #drawOverlay(): void {
    const start = performance.now();
    const { editor } = this;
    const overlay = this.#overlay;
    const pointer = this.#pointer;
    // Fetched once, so that the hover and the drawing below work with the same handles.
    const handles = pointer.getHandles();
    const hover = pointer.getHover(handles);
    this.element.style.cursor = hover.cursor;
    const cursor = pointer.isOverCanvas ? this.getLastCursorSceneCoordinates() : null;
    this.options.onCursorMoved(cursor);

    // Later calls paint over earlier ones: the grid lies lowest, and the handles cover the boxes
    // of the instances.
    overlay.beginFrame(editor.view.getWidth(), editor.view.getHeight(), devicePixelRatio);
    drawGrid(overlay, editor.view, editor.state.instancesEditorSettings);
    drawWindowBorder(overlay, editor);
    drawWindowMask(overlay, editor);
    drawSelectedInstances(overlay, editor);
    drawHiddenInstances(overlay, editor, this.#hiddenIcon);
    if (hover.instance) drawHighlightedInstance(overlay, editor, hover.instance);
    drawHandles(overlay, handles);
    // A gesture takes the place of the tile preview, even if it draws nothing itself.
    if (pointer.gesture) pointer.gesture.draw?.(overlay);
    else if (cursor) this.#painter.drawPreview(overlay, [cursor]);

    if (!this.options.showBasicProfilingCounters) return;
    const { counters } = this.#renderer;
    // Taken before the label is drawn, so the time of the label itself is not in it.
    counters.totalCanvasUiRenderingTime = performance.now() - start;
    overlay.drawLabel(counters.toLines(), { fontSize: 12, align: 'left' }, () => ({ x: 15, y: 15 }));
  }

  /**
   * The requested frame runs after this method has returned, so it shows the state after the
   * cancelling.
   */
  cancelClickInterception(): boolean {
    this.#drawSoon();
    return this.#pointer.cancel();
  }

  flushMoves(): void {
    this.#keyboard.flushMoves();
  }

  /**
   * Converted with the current view: after a scroll the result differs even if the pointer has not
   * moved.
   */
  getLastCursorSceneCoordinates(): ScenePoint | null {
    const { lastPoint } = this.#pointer;
    return lastPoint && this.editor.view.toSceneCoordinates(lastPoint);
  }

  getLastContextMenuSceneCoordinates(): ScenePoint {
    return this.editor.view.toSceneCoordinates(this.#pointer.lastContextMenuPoint);
  }

  /**
   * The order matters. Aborting first keeps the edits of the cancelling and the flushing from
   * scheduling a frame, and the renderer goes after them. The gesture is not cancelled once the
   * instances are dead, since that could write to them.
   */
  delete(): void {
    this.#listening.abort();
    this.#cancelFrame();
    for (const unsubscribe of this.#unsubscribes) unsubscribe();
    if (this.editor.target.initialInstances.isAlive) this.#pointer.cancel();
    this.#keyboard.flushMoves();
    this.#renderer.delete();
    this.#overlay.element.remove();
  }
}
