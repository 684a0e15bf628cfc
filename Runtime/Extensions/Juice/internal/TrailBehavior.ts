import { ConfiguredBehavior, clamp, readColor } from '@runtime/engine';
import { getObjectView, toRgb } from '@runtime/pixi';
import { Sprite } from 'pixi.js';
import { changeLook, makeFillFilter } from './changeLook';
import { trailProperties } from './properties';

interface Ghost {
  x: number;
  y: number;
  age: number;
  color: number;
  /** Made when it is first drawn. */
  view?: Sprite;
  scale?: { x: number; y: number };
}

function destroyGhost({ view }: Ghost): void {
  for (const filter of view?.filters ?? []) filter.destroy();
  view?.destroy();
}

export class TrailBehavior extends ConfiguredBehavior(trailProperties, 'color') {
  private isOn = this.properties.activeAtStart;
  /** In seconds; 0 goes on until it is stopped. */
  private left = 0;
  private last: { x: number; y: number } | null = null;
  readonly #ghosts: Ghost[] = [];

  override doStepPostEvents(): void {
    const seconds = this.owner.getElapsedTime() / 1000;
    const ghosts = this.#ghosts;
    for (const ghost of ghosts) ghost.age += seconds;
    if (this.isOn) this.emit();
    if (this.left > 0) {
      this.left -= seconds;
      if (this.left <= 0) this.stopTrail();
    }
    const { maxGhosts, lifetime } = this.properties;
    while (ghosts[0] && (ghosts.length > maxGhosts || ghosts[0].age >= lifetime))
      destroyGhost(ghosts.shift()!);
    if (ghosts.length > 0)
      changeLook(this.owner, () => {
        for (const ghost of ghosts) this.draw(ghost);
        return () => {};
      });
  }
  private emit(): void {
    const { owner } = this;
    const here = { x: owner.getCenterXInScene(), y: owner.getCenterYInScene() };
    this.last ??= here;
    if (Math.hypot(here.x - this.last.x, here.y - this.last.y) < Math.max(1, this.properties.spacing)) return;
    if (owner.isVisible())
      this.#ghosts.push({ ...this.last, age: 0, color: readColor(this.properties.color) });
    this.last = here;
  }
  private draw(ghost: Ghost): void {
    const { lifetime, startOpacity, shrink, solid, additive } = this.properties;
    const original = getObjectView(this.owner);
    if (!(original instanceof Sprite)) return;
    if (!ghost.view) {
      const { texture, anchor, rotation, zIndex } = original;
      const blendMode = additive ? 'add' : 'normal';
      ghost.view = new Sprite({
        texture,
        anchor,
        rotation,
        zIndex: zIndex - 0.5,
        x: ghost.x,
        y: ghost.y,
        tint: ghost.color,
      });
      if (solid) {
        const { filter, uniforms } = makeFillFilter();
        uniforms.fill = toRgb(ghost.color);
        filter.blendMode = blendMode;
        ghost.view.filters = [filter];
      } else ghost.view.blendMode = blendMode;
      original.parent?.addChild(ghost.view);
    }
    ghost.scale ??= { x: original.scale.x, y: original.scale.y };
    const part = ghost.age / lifetime;
    const size = 1 - clamp(shrink, 0, 1) * part;
    ghost.view.alpha = startOpacity * (1 - part);
    ghost.view.scale.set(ghost.scale.x * size, ghost.scale.y * size);
  }
  override onDeActivate(): void {
    this.#ghosts.splice(0).forEach(destroyGhost);
    this.last = null;
  }
  override onDestroy(): void {
    this.clearTrail();
  }

  startTrail(duration: number): void {
    this.isOn = true;
    this.left = duration;
  }
  stopTrail(): void {
    this.isOn = false;
    this.left = 0;
    this.last = null;
  }
  clearTrail(): void {
    this.stopTrail();
    this.onDeActivate();
  }
  setTrailColor(color: string): void {
    this.properties.color = color;
  }
  isEmitting(): boolean {
    return this.isOn;
  }
  ghostCount(): number {
    return this.#ghosts.length;
  }
}
