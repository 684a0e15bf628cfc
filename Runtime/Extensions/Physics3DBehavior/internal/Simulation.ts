import type Jolt from 'jolt-physics';
import { type QuaternionLike, Vector3, type Vector3Like } from 'three';
import { readVector } from './joltVectors';

export type JoltModule = typeof Jolt;

/** In meters. */
export interface Touch {
  /** Points from the first body to the second. */
  getNormal(): Vector3;
  /** The middle of where the first or the second is touched. */
  getPoint(ofSecond: boolean): Vector3;
  getDepth(): number;
}

/** The bits of the collision layers. */
export const staticLayers = 0x0f;
export const movingLayers = 0xf0;

/**
 * Jolt's physics system. Its heap has a fixed size and no garbage collector, and a system takes a sixth of it: so there
 * is only one, which the scenes take turns in. In meters.
 */
export class Simulation {
  readonly jolt: Jolt.JoltInterface;
  readonly system: Jolt.PhysicsSystem;
  readonly bodies: Jolt.BodyInterface;
  /** Filters that accept everything. */
  readonly any: {
    broadPhase: Jolt.BroadPhaseLayerFilter;
    layer: Jolt.ObjectLayerFilter;
    shape: Jolt.ShapeFilter;
  };
  /** Called with the pointers of two bodies, in each step in which they touch. */
  onContact: (first: number, second: number, touch: Touch) => 'bounce' | 'rest' | 'pass' = () => 'bounce';

  private readonly pairs: Jolt.ObjectLayerPairFilterMask;
  private readonly finder: Jolt.CollideShapeBodyCollectorJS;
  private found: number[] = [];
  private readonly vectors: Jolt.Vec3[];
  private readonly point: Jolt.RVec3;
  private readonly rotation: Jolt.Quat;

  constructor(readonly api: JoltModule) {
    const broadPhase = new api.BroadPhaseLayerInterfaceMask(2);
    for (const [index, layers] of [staticLayers, movingLayers].entries())
      this.use(new api.BroadPhaseLayer(index), (layer) => broadPhase.ConfigureLayer(layer, layers, 0));
    this.pairs = new api.ObjectLayerPairFilterMask();
    this.jolt = this.use(new api.JoltSettings(), (settings) => {
      settings.mObjectLayerPairFilter = this.pairs;
      settings.mBroadPhaseLayerInterface = broadPhase;
      settings.mObjectVsBroadPhaseLayerFilter = new api.ObjectVsBroadPhaseLayerFilterMask(broadPhase);
      settings.mMaxBodies = 20000;
      return new api.JoltInterface(settings);
    });
    this.system = this.jolt.GetPhysicsSystem();
    this.bodies = this.system.GetBodyInterfaceNoLock();
    this.any = {
      broadPhase: new api.BroadPhaseLayerFilter(),
      layer: new api.ObjectLayerFilter(),
      shape: new api.ShapeFilter(),
    };
    this.finder = Object.assign(new api.CollideShapeBodyCollectorJS(), {
      Reset() {},
      AddHit: (pointer: number) => {
        this.found.push(api.wrapPointer(pointer, api.BodyID).GetIndexAndSequenceNumber());
      },
    });
    this.vectors = [new api.Vec3(), new api.Vec3()];
    this.point = new api.RVec3();
    this.rotation = new api.Quat();

    const settings = this.system.GetPhysicsSettings();
    // By default, bodies rest two pixels deep in each other.
    settings.mPenetrationSlop = 0.005;
    // By default, a wall pushes a body back by eight pixels at most: events that move it by more get it through.
    settings.mMaxPenetrationDistance = 1;
    // By default, balls no longer bounce once they rise by less than five.
    settings.mMinVelocityForRestitution = 0.01;
    this.system.SetPhysicsSettings(settings);

    const listener = new api.ContactListenerJS();
    listener.OnContactValidate = () => api.ValidateResult_AcceptAllContactsForThisBodyPair;
    listener.OnContactAdded = listener.OnContactPersisted = (first, second, manifold, settings) => {
      const result = this.onContact(first, second, {
        getNormal: () => readVector(api.wrapPointer(manifold, api.ContactManifold).mWorldSpaceNormal),
        getPoint(ofSecond) {
          const { mBaseOffset, mRelativeContactPointsOn1, mRelativeContactPointsOn2 } = api.wrapPointer(
            manifold,
            api.ContactManifold,
          );
          const points = ofSecond ? mRelativeContactPointsOn2 : mRelativeContactPointsOn1;
          const middle = new Vector3();
          for (let index = 0; index < points.size(); index++) middle.add(readVector(points.at(index)));
          return middle.divideScalar(points.size()).add(readVector(mBaseOffset));
        },
        getDepth: () => api.wrapPointer(manifold, api.ContactManifold).mPenetrationDepth,
      });
      if (result === 'rest') api.wrapPointer(settings, api.ContactSettings).mCombinedRestitution = 0;
      else if (result === 'pass') api.wrapPointer(settings, api.ContactSettings).mIsSensor = true;
    };
    listener.OnContactRemoved = () => {};
    this.system.SetContactListener(listener);
  }

  /** The ids of the bodies whose bounds contain a point. Works also while contacts are reported. */
  findBodiesAt(point: Vector3): number[] {
    const { broadPhase, layer } = this.any;
    this.found = [];
    this.system.GetBroadPhaseQuery().CollidePoint(this.toVector(point), this.finder, broadPhase, layer);
    return this.found;
  }
  canCollide(first: Jolt.Body, second: Jolt.Body): boolean {
    return this.pairs.ShouldCollide(first.GetObjectLayer(), second.GetObjectLayer());
  }

  /** Frees an object of Jolt after its use. */
  use<Made, Result>(made: Made, run: (made: Made) => Result): Result {
    try {
      return run(made);
    } finally {
      this.api.destroy(made);
    }
  }

  // Arguments for Jolt, which copies them. Each is overwritten by the next call; `slot` allows two vectors at once.

  toVector({ x, y, z }: Vector3Like, factor = 1, slot: 0 | 1 = 0): Jolt.Vec3 {
    const vector = this.vectors[slot]!;
    vector.Set(x * factor, y * factor, z * factor);
    return vector;
  }
  toPoint({ x, y, z }: Vector3Like, factor = 1): Jolt.RVec3 {
    this.point.Set(x * factor, y * factor, z * factor);
    return this.point;
  }
  toRotation({ x, y, z, w }: QuaternionLike): Jolt.Quat {
    this.rotation.Set(x, y, z, w);
    return this.rotation;
  }
}
