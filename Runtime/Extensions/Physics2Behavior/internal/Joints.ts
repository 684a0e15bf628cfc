import type { ShapePoint } from '@core/tables/physicsShape2D';
import { registerSavedClasses } from '@runtime/engine';
import { RepeatedJoints } from '../../internal/RepeatedJoints';
import { type Joint, jointKinds } from './jointKinds';
import type { SimulatedBehavior } from './SimulatedBehavior';
import type { Simulation } from './World';

/** In meters: a heavy load pulls the two anchors of a joint apart. */
const sameAnchor = 0.01;

/** The values that only a new joint takes. */
const lasting = ['LocalAxisAngle', 'ReferenceAngle'];

const isSame = (one: object, other: object) =>
  Object.entries(one).every(([key, value]) => other[key as never] === value);

const joinsTheSame = (one: Joint, other: Joint) =>
  one.kind === other.kind &&
  one.first === other.first &&
  one.second === other.second &&
  one.collides === other.collides &&
  isSame(one.coupled ?? [], other.coupled ?? []);

/** Whether events ask for what they have already: at the same place in the scene, or of both objects. */
function isSameJoint(one: Joint, other: Joint): boolean {
  // Older saves lack what events gave.
  if (!one.given || !other.given) return false;
  const isNear = ({ x, y }: ShapePoint, index: number) =>
    Math.hypot(x - other.anchors[index]!.x, y - other.anchors[index]!.y) < sameAnchor;
  return (
    joinsTheSame(one, other) &&
    isSame(one.given.values, other.given.values) &&
    (isSame(one.given.anchors, other.given.anchors) || one.anchors.every(isNear))
  );
}

/** The joints of a scene. Their records are the truth, and are saved; the library's joints are made from them. */
export class Joints {
  static readonly notSaved = ['made', 'untuned', 'reversed', 'repeated'];

  private records = new Map<number, Joint>();
  private lastId = 0;
  private readonly made = new Map<Joint, Box2D.b2Joint>();
  /** The joints whose values have yet to reach the library. */
  private readonly untuned = new Set<Joint>();
  /** Those with limits whose motors have another direction since the last step. */
  private readonly reversed = new Set<Joint>();
  private readonly repeated = new RepeatedJoints<Joint>();

  /** Returns its id. Events that run in each frame add the same joint again and again: it is there only once. */
  add(described: Omit<Joint, 'id'>): number {
    const { records, repeated } = this;
    const added: Joint = { ...described, id: this.lastId + 1 };
    const joint =
      repeated.find((known) => records.get(known.id) === known && joinsTheSame(known, added)) ??
      [...records.values()].find((known) => isSameJoint(known, added)) ??
      added;
    repeated.note(joint);
    if (joint === added) {
      this.lastId = added.id;
      records.set(added.id, added);
    } else this.adjust(joint, added);
    return joint.id;
  }
  /** What events give otherwise than before, they have changed: the length of a rope, or where the pointer is. */
  private adjust(joint: Joint, { given, values }: Joint): void {
    for (const [name, value] of Object.entries(given!.values)) {
      if (value === joint.given!.values[name] || lasting.includes(name)) continue;
      this.change(joint, name, values[name]!);
    }
    joint.given = { ...joint.given!, values: given!.values };
  }
  find(id: number): Joint | undefined {
    return this.records.get(id);
  }
  change(joint: Joint, name: string, value: number): void {
    const { values } = joint;
    if (name === 'MotorSpeed' && values['Limits'] && Math.sign(values[name] ?? 0) !== Math.sign(value))
      this.reversed.add(joint);
    values[name] = value;
    this.untuned.add(joint);
  }
  /** Springs depend on the masses. */
  retuneAllOf(member: SimulatedBehavior): void {
    for (const joint of this.getAllOf(member)) this.untuned.add(joint);
  }
  private getAllOf(member: SimulatedBehavior): Joint[] {
    return [...this.records.values()].filter(({ first, second }) => first === member || second === member);
  }

  remove(joint: Joint, simulation: Simulation): void {
    // A gear must go before the joints that it couples.
    for (const other of this.made.keys())
      if (other.coupled?.includes(joint.id)) this.remove(other, simulation);
    const made = this.made.get(joint);
    if (made) simulation.world.DestroyJoint(made);
    this.made.delete(joint);
    if (this.records.get(joint.id) === joint) this.records.delete(joint.id);
  }
  removeAllOf(member: SimulatedBehavior, simulation: Simulation): void {
    for (const joint of new Set([...this.getAllOf(member), ...this.made.keys()]))
      if (joint.first === member || joint.second === member) this.remove(joint, simulation);
  }

  /** The library's joints remember the forces of the last step: new ones don't. */
  restart(simulation: Simulation, restarted: Iterable<Joint> = [...this.records.values()]): void {
    const records = new Map(this.records);
    for (const joint of restarted) this.remove(joint, simulation);
    this.records = records;
  }

  /** The records of a saved game can name objects that it lacks, and have the ids of others. */
  keepUnsaved(): () => void {
    const { lastId } = this;
    const before = [...this.records.values()];
    const isThere = (end: SimulatedBehavior | null) => !!end && !end.owner.wasDeleted();
    const isWhole = ({ isFixed, first, second }: Joint) => (isFixed || isThere(first)) && isThere(second);
    return () => {
      this.records = new Map([...this.records].filter(([, joint]) => isWhole(joint)));
      this.lastId = Math.max(this.lastId, lastId);
      const kept = before.filter(isWhole);
      const ids = new Map(kept.map(({ id }) => [id, this.records.has(id) ? ++this.lastId : id]));
      for (const joint of kept) {
        joint.id = ids.get(joint.id)!;
        joint.coupled = joint.coupled?.map((id) => ids.get(id) ?? id);
        this.records.set(joint.id, joint);
      }
    };
  }

  /** The library's joint, made and tuned first if need be. */
  getMade(joint: Joint, simulation: Simulation, scale: number): Box2D.b2Joint | null {
    const kind = jointKinds[joint.kind];
    let made = this.made.get(joint);
    if (!made) {
      // After a restored game, an end may be missing.
      const [first, second] = [
        joint.isFixed ? simulation.ground : joint.first?.getBody(),
        joint.second?.getBody(),
      ];
      const coupled = (joint.coupled ?? [])
        .map((id) => this.records.get(id))
        .map((each) => each && this.getMade(each, simulation, scale));
      if (!first || !second || !coupled.every((each) => !!each)) {
        this.remove(joint, simulation);
        return null;
      }
      made = simulation.use(
        kind.define(joint, { ...simulation, scale, first, second, coupled }),
        (definition) => {
          Object.assign(definition, { bodyA: first, bodyB: second, collideConnected: joint.collides });
          return simulation.api.castObject(
            simulation.world.CreateJoint(definition),
            simulation.api[kind.type],
          );
        },
      ) as Box2D.b2Joint;
      this.made.set(joint, made);
      this.untuned.add(joint);
    }
    if (this.untuned.delete(joint)) {
      kind.tune(made as never, joint.values, scale, simulation);
      made.GetBodyA().SetAwake(true);
      made.GetBodyB().SetAwake(true);
    }
    return made;
  }

  /** Before a step. */
  update(simulation: Simulation, scale: number): void {
    // A restored game has replaced the records.
    for (const joint of this.made.keys())
      if (this.records.get(joint.id) !== joint) this.remove(joint, simulation);
    // A motor that has pushed against a limit would first have to take back all of that, and a flipper come too late.
    if (this.reversed.size > 0) this.restart(simulation, this.reversed);
    for (const joint of this.records.values()) this.getMade(joint, simulation, scale);
    this.untuned.clear();
    this.reversed.clear();
    this.repeated.beginFrame();
  }
}

registerSavedClasses({ Physics2Joints: Joints });
