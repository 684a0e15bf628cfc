import type { InitialInstance } from '@core/library';
import type { InstanceRenderer } from '@editor/rendering/InstanceRenderer';
import {
  createNewInstanceRenderer,
  createNewUnknownInstanceRenderer,
} from '@editor/rendering/instanceRenderers';
import { Container } from 'pixi.js';
import { Group } from 'three';
import type { InstanceShape } from '../geometry/InstanceMeasurer';
import { findObject, type SceneTarget } from '../model/SceneTarget';

export function createRenderer(
  target: SceneTarget,
  instance: InitialInstance,
  container: Container,
  group: Group | null,
): InstanceRenderer {
  const object = findObject(target, instance.objectName);
  return object
    ? createNewInstanceRenderer(target.project, instance, object.getConfiguration(), container, group)
    : createNewUnknownInstanceRenderer(target.project, instance, container);
}

/** One faulty renderer must not take the whole scene with it. */
export function updateRenderer(renderer: InstanceRenderer, objectName: string): void {
  try {
    renderer.update();
  } catch (error) {
    if (!(error instanceof TypeError)) throw error;
    console.error(`An error occurred when rendering instance for object ${objectName}:`, error);
  }
}

export function readShape(renderer: InstanceRenderer): InstanceShape {
  const width = renderer.getWidth() || 1;
  const height = renderer.getHeight() || 1;
  return {
    defaultWidth: renderer.getDefaultWidth(),
    defaultHeight: renderer.getDefaultHeight(),
    defaultDepth: renderer.getDefaultDepth(),
    originX: renderer.getOriginX() / width,
    originY: renderer.getOriginY() / height,
    centerX: renderer.getCenterX() / width,
    centerY: renderer.getCenterY() / height,
    isRenderedIn3D: renderer.isRenderedIn3D(),
  };
}

interface Probe {
  /** The properties that it was made for. */
  signature: string;
  instance: InitialInstance;
  renderer: InstanceRenderer;
  shape: InstanceShape;
}

const refreshDelay = 16;

/**
 * Tells the shape of instances that have no renderer, as most in a big scene don't. Instances of one object with the
 * same properties share a probe: a renderer that is never drawn.
 */
export class InstanceShapes {
  /** Called when a file has arrived that changes the size of some instances. */
  onChanged = () => {};
  readonly #probes = new Map<string | InitialInstance, Probe>();
  readonly #container = new Container();
  /** A flat canvas needs it, too: only 3D renderers know the depth. */
  readonly #group = new Group();
  #refreshTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly target: SceneTarget) {}

  getShape = (instance: InitialInstance): InstanceShape => {
    const { objectName, numberProperties, stringProperties } = instance;
    let signature = objectName;
    for (const [name, value] of numberProperties ?? []) signature += `\n${name}=${value}`;
    for (const [name, value] of stringProperties ?? []) signature += `\n${name}=${value}`;
    // A painted tile map changes with each stroke: its new probe replaces the old one.
    const key = stringProperties?.size ? instance : signature;
    const known = this.#probes.get(key);
    if (known?.signature === signature) return known.shape;

    this.#remove(key);
    const probe = this.#makeProbe(instance, signature);
    this.#probes.set(key, probe);
    return probe.shape;
  };

  #makeProbe(model: InitialInstance, signature: string): Probe {
    const instance = new vn.InitialInstance('');
    instance.setObjectName(model.objectName);
    instance.numberProperties = new Map(model.numberProperties);
    instance.stringProperties = new Map(model.stringProperties);
    const renderer = createRenderer(this.target, instance, this.#container, this.#group);
    renderer.onChanged = this.refreshSoon;
    updateRenderer(renderer, instance.objectName);
    return { signature, instance, renderer, shape: readShape(renderer) };
  }

  /** Batched: when a scene opens, its files arrive by the hundred. */
  refreshSoon = (): void => {
    this.#refreshTimer ??= setTimeout(() => {
      this.#refreshTimer = undefined;
      if (this.target.initialInstances.isAlive && this.#refresh()) this.onChanged();
    }, refreshDelay);
  };

  #refresh(): boolean {
    let hasChanged = false;
    for (const probe of this.#probes.values()) {
      updateRenderer(probe.renderer, probe.instance.objectName);
      const shape = readShape(probe.renderer);
      hasChanged ||= JSON.stringify(shape) !== JSON.stringify(probe.shape);
      probe.shape = shape;
    }
    return hasChanged;
  }

  /** Forgets what it knows of an object, or of all. */
  reset(objectName?: string): void {
    for (const [key, { instance }] of this.#probes)
      if (objectName === undefined || instance.objectName === objectName) this.#remove(key);
  }

  #remove(key: string | InitialInstance): void {
    const probe = this.#probes.get(key);
    probe?.renderer.onRemovedFromScene();
    probe?.instance.destroy();
    this.#probes.delete(key);
  }
}
