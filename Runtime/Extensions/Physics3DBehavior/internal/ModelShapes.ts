import { reportError } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import type { Vector3 } from 'three';
import type { Model3DRuntimeObject } from '../../3D/Model3DRuntimeObject';
import { getStretch, type Triangles } from '../../internal/modelTriangles';
import { isFiniteVector } from '../../internal/space';
import type { Simulation } from './Simulation';
import { makeMeshShape, mostTriangles } from './shapes';

/** In meters. Jolt leaves out tiny triangles, so shapes are made large, and then scaled to their objects. */
const length = 100;
/** In bytes. Jolt's heap has a fixed size, and Jolt fails for good when it is full. */
const memoryPerTriangle = 20;
/** While Jolt makes a shape, which it does piece by piece. */
const workPerTriangle = 460;
const spareMemory = 10e6;
/** How many shapes stay for objects that come back, such as the sections of an endless level. */
const mostUnused = 20;

interface ModelShape {
  /** Null when no triangle has an area, or when there are too many. */
  shape: Jolt.Shape | null;
  size: Vector3;
}

/** The shapes of models take long to make: all objects with the same model share one, whatever their sizes. */
export class ModelShapes {
  /** The last used comes last. */
  private readonly known = new Map<Triangles, ModelShape>();

  /** The caller releases it. */
  make(
    simulation: Simulation,
    object: Model3DRuntimeObject,
    triangles: Triangles,
    metersPerPixel: number,
  ): Jolt.Shape | null {
    const shared = this.known.get(triangles) ?? this.makeShared(simulation, object, triangles);
    this.known.delete(triangles);
    this.known.set(triangles, shared);
    const { shape, size } = shared;
    const scale = getStretch(object).multiplyScalar(metersPerPixel).divide(size);
    if (!shape || !isFiniteVector(scale)) return null;
    const scaled = new simulation.api.ScaledShape(shape, simulation.toVector(scale));
    scaled.AddRef();
    return scaled;
  }
  private makeShared(simulation: Simulation, object: Model3DRuntimeObject, triangles: Triangles): ModelShape {
    this.forgetUnused(mostUnused);
    // With the proportions that most objects have, or Jolt would find edges where the surface is smooth.
    const size = object.getFittedModel().size.clone().clampScalar(1e-3, 1e9);
    size.multiplyScalar(length / Math.max(...size.toArray()));
    const count = triangles.length / 9;
    const work = workPerTriangle * Math.min(count, mostTriangles);
    const needed = spareMemory + work + memoryPerTriangle * count;
    const hasMemory = () => simulation.api.JoltInterface.prototype.sGetFreeMemory() > needed;
    if (!hasMemory()) this.forgetUnused(0);
    const isSolid = hasMemory();
    if (!isSolid)
      reportError(
        `"${object.name}" isn't solid: its 3D model has ${count} triangles, and 3D physics has no memory left for them.`,
      );
    return { shape: isSolid ? makeMeshShape(simulation, triangles, size) : null, size };
  }
  /** Events can change a model in each frame, and each time it has other triangles. */
  private forgetUnused(mostKept: number): void {
    let kept = 0;
    for (const [triangles, { shape }] of [...this.known].reverse()) {
      if (shape && (shape.GetRefCount() > 1 || kept++ < mostKept)) continue;
      shape?.Release();
      this.known.delete(triangles);
    }
  }
  release(): void {
    for (const { shape } of this.known.values()) shape?.Release();
    this.known.clear();
  }
}
