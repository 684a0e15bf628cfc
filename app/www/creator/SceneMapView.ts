import type { SceneLayout } from '../../creatorPanel/games/Games';
import { get } from './Page';
import {
  drawLayout,
  findItem,
  fitLayout,
  type MapItem,
  type MapTransform,
  mapSize,
  type Point,
} from './sceneMap';

interface Listener {
  /** Whether items can be dragged now. */
  mayDrag(): boolean;
  /** Ends when the layout with the moved item was shown, or the move has failed. */
  onMove(scene: string, item: MapItem): Promise<void>;
  onLight(scene: string, look: string): void;
  onPlay(): void;
  onStop(): void;
  /** Where the game is shown, in the page. */
  onBounds(box: DOMRect, wantsToPlay: boolean): void;
}

/** The scene as rectangles. The host lays the preview of the game over a box in its place. */
export class SceneMapView {
  layout: SceneLayout | null = null;
  private transform: MapTransform = { left: 0, top: 0, scale: 1 };
  private drag: { item: MapItem; moved: MapItem; start: Point } | null = null;
  private isDragging = false;
  private readonly canvas = get<HTMLCanvasElement>('mini');
  private readonly runtime = get('runtime');

  constructor(private readonly listener: Listener) {
    const { canvas, runtime } = this;
    canvas.addEventListener('pointerdown', (event) => this.startDrag(event));
    canvas.addEventListener('pointermove', (event) => this.moveTo(event));
    canvas.addEventListener('pointerup', () => void this.drop());
    canvas.addEventListener('pointercancel', () => this.endDrag());
    const light = get<HTMLSelectElement>('light');
    light.addEventListener('change', () => {
      const { scene } = this.layout ?? {};
      if (scene && light.value) listener.onLight(scene, light.value);
      light.value = '';
    });
    get('play').addEventListener('click', listener.onPlay);
    get('layout').addEventListener('click', () => {
      if (runtime.hidden) canvas.hidden = !canvas.hidden;
      else {
        listener.onStop();
        this.setRunning(false);
      }
    });
    new ResizeObserver(() => this.reportBounds()).observe(runtime);
    // The box also moves when what is above it changes.
    window.addEventListener('resize', () => this.reportBounds());
  }

  show(layout: SceneLayout | null): void {
    if (!layout) return;
    this.layout = layout;
    // Whoever comes from the editor may drag already when its latest layout arrives.
    const { drag } = this;
    const item =
      drag && this.isDragging
        ? layout.items.find(({ name, index }) => name === drag.item.name && index === drag.item.index)
        : undefined;
    this.drag = drag && item ? { ...drag, item } : null;
    this.isDragging = !!item;
    this.transform = fitLayout(layout);
    get('map').hidden = false;
    get('light').hidden = !layout.world || !layout.scene;
    get<HTMLButtonElement>('play').disabled = !layout.scene;
    this.canvas.classList.toggle('draggable', !!layout.scene);
    this.draw();
  }

  hide(): void {
    this.layout = null;
    get('map').hidden = true;
  }

  setRunning(isRunning: boolean): void {
    this.runtime.hidden = !isRunning;
    this.canvas.hidden = isRunning;
    // Who has pressed the button wants to play. Others may be typing, here or in the editor.
    if (isRunning) this.reportBounds(document.hasFocus() && document.activeElement === get('play'));
  }

  private reportBounds(wantsToPlay = false): void {
    this.listener.onBounds(this.runtime.getBoundingClientRect(), wantsToPlay);
  }

  private draw(): void {
    const { canvas, layout, drag, transform } = this;
    const context = canvas.getContext('2d');
    if (!context || !layout) return;
    const items = layout.items.map((item) => (item === drag?.item ? drag.moved : item));
    drawLayout(context, { ...layout, items }, transform, drag?.moved ?? null);
  }

  private locate({ clientX, clientY }: PointerEvent): Point {
    const { left, top, width, height } = this.canvas.getBoundingClientRect();
    const { transform } = this;
    return {
      x: Math.round((((clientX - left) * mapSize.width) / width - transform.left) / transform.scale),
      y: Math.round((((clientY - top) * mapSize.height) / height - transform.top) / transform.scale),
    };
  }

  private startDrag(event: PointerEvent): void {
    if (!this.layout?.scene || event.button !== 0 || !this.listener.mayDrag()) return;
    const start = this.locate(event);
    const item = findItem(this.layout, this.transform, start);
    if (!item) return;
    this.canvas.setPointerCapture(event.pointerId);
    this.drag = { item, moved: item, start };
    this.isDragging = true;
    this.draw();
  }

  private moveTo(event: PointerEvent): void {
    if (!this.drag || !this.isDragging) return;
    const { item, start } = this.drag;
    const { x, y } = this.locate(event);
    this.drag.moved = { ...item, x: item.x + (x - start.x), y: item.y + (y - start.y) };
    this.draw();
  }

  /** The item stays where it was dropped until the host has the new layout. */
  private async drop(): Promise<void> {
    const { drag, layout } = this;
    if (!drag || !this.isDragging || !layout?.scene) return;
    const { item, moved } = drag;
    if (moved.x === item.x && moved.y === item.y) return this.endDrag();
    this.isDragging = false;
    await this.listener.onMove(layout.scene, moved);
    if (this.drag === drag) this.endDrag();
  }

  private endDrag(): void {
    this.isDragging = false;
    this.drag = null;
    this.draw();
  }
}
