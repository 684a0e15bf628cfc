/*
 * Describes boxes with 3D physics as scene data and plays them headless through `playScene`. A
 * `Cube` holds both what an object needs and where its one instance stands, and `describeCubes`
 * splits it into these two. The bare imports bring in the kinds of object and behavior that the
 * data names.
 */
import type { BehaviorData, InstanceData, ObjectData, SceneData } from '@core/tables/savedFormat';
import type { RuntimeObject3D } from '../Extensions/3D/A_RuntimeObject3D';
import type { RuntimeBehavior } from '../engine';
import { playScene } from './playScene';
import '../Extensions/3D/Cube3DRuntimeObject';
import '../Extensions/Physics3DBehavior/CarHandling3DRuntimeBehavior';
import '../Extensions/Physics3DBehavior/Physics3DRuntimeBehavior';
import '../Extensions/Physics3DBehavior/PhysicsCar3DRuntimeBehavior';
import '../Extensions/Physics3DBehavior/PhysicsCharacter3DRuntimeBehavior';

type Triple = [number, number, number];
/** A 3D box with one instance, at the position of its lowest corner. */
export interface Cube {
  /**
   * Must differ between cubes, as each becomes an object of its own and `get` finds it by name
   * alone.
   */
  name: string;
  size: Triple;
  at: Triple;
  behaviors: BehaviorData[];
  /**
   * Spread over the position last, so an x, y or z in here replaces the one from `at`.
   */
  instance?: Partial<InstanceData>;
  /** Of another kind of object that has a size, such as a model. */
  type?: string;
}

/**
 * The name is fixed with the type, so a test finds the result of `car()` under "Car", and a cube
 * can hold one of each kind.
 */
const behavior =
  (name: string, type: string) =>
  (content = {}): BehaviorData => ({ name, type: `Physics3D::${type}`, content });
export const body = behavior('Physics3D', 'Physics3DBehavior');
export const character = behavior('Character', 'PhysicsCharacter3D');
export const car = behavior('Car', 'PhysicsCar3D');
export const handling = behavior('Handling', 'CarHandling');

export const cube = (name: string, size: Triple, at: Triple, ...behaviors: BehaviorData[]): Cube => ({
  name,
  size,
  at,
  behaviors,
});
export const block = (name: string, size: Triple, at: Triple, instance?: Partial<InstanceData>): Cube => ({
  ...cube(name, size, at, body({ bodyType: 'Static' })),
  instance,
});
/** Its top is at 0. */
export const ground = block('Ground', [60000, 60000, 100], [-30000, -30000, -100]);

export function describeCubes(cubes: Cube[]): { objects: ObjectData[]; instances: InstanceData[] } {
  return {
    objects: cubes.map(({ name, type, size: [width, height, depth], behaviors }) => ({
      name,
      type: type ?? 'Scene3D::Cube3DObject',
      content: { width, height, depth },
      behaviors,
    })),
    instances: cubes.map(({ name, at: [x, y, z], instance }) => ({ name, x, y, z, ...instance })),
  };
}

/** Plays boxes without a page. A second scene, "Other", has the same ones. */
export async function playCubes(cubes: Cube[], { fps = 60, scene = {} as Partial<SceneData> } = {}) {
  const { objects, instances } = describeCubes(cubes);
  // `playScene` puts this after the main scene. The `scene` option changes the main one alone.
  const other = { name: 'Other', objects, instances, layers: [{ name: '' }] };
  const { game } = await playScene(objects, instances, { scene, data: { layouts: [other] } });
  // Looks in the current scene at each call, so it keeps working after a change of scene. With no
  // instance left it gives undefined, which the cast hides.
  const get = (name: string) =>
    game.getSceneStack().getCurrentScene()!.getObjects(name)[0] as RuntimeObject3D;
  return {
    game,
    get,
    // The type is the caller's word and isn't checked.
    behaviorOf: <Behavior extends RuntimeBehavior>(object: string, name: string) =>
      get(object).getBehavior(name) as Behavior,
    /** `events` runs between the frames. */
    play(seconds: number, events = () => {}) {
      // At least one frame runs, even for 0 seconds. At 60 frames a second, 0.5 seconds make 30
      // steps. `events` comes before the step, so input set there counts in that same frame.
      for (let frame = 0; frame < Math.max(1, Math.round(seconds * fps)); frame++) {
        events();
        game.step(1000 / fps);
      }
    },
  };
}
