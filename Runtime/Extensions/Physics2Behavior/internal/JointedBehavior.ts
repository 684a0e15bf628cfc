import type { ShapePoint } from '@core/tables/physicsShape2D';
import { type RuntimeObject, toDegrees, type Variable } from '@runtime/engine';
import { type Joint, jointKinds } from './jointKinds';
import { type JointKindName, jointValues } from './jointValues';
import { SimulatedBehavior } from './SimulatedBehavior';

/** The arguments of the actions that add a joint, after their object. Anchors are positions in the scene. */
type Ends = [x1: number, y1: number, other: RuntimeObject | null, x2: number, y2: number];
type Tail = [collides: boolean, id?: Variable | null];
type Drive = [
  hasLimits: boolean,
  reference: number,
  min: number,
  max: number,
  hasMotor: boolean,
  speed: number,
  most: number,
];

interface JointRequest {
  first: SimulatedBehavior | 'scene' | null;
  second: SimulatedBehavior | null;
  /** In the scene, in pixels. */
  anchors: [number, number, number, number];
  /** A length below 0 is the distance of the anchors. */
  values: Record<string, number | boolean>;
  tail: Tail;
  coupled?: number[];
}

const describeHinge = ([
  Limits,
  ReferenceAngle,
  MinAngle,
  MaxAngle,
  Motor,
  MotorSpeed,
  MaxMotorTorque,
]: Drive) => ({ Limits, ReferenceAngle, MinAngle, MaxAngle, Motor, MotorSpeed, MaxMotorTorque });

/** Splits the arguments of an action that joins two objects. */
const split = <Middle extends unknown[]>(all: [...Ends, ...Middle, ...Required<Tail>]) =>
  [all.slice(0, 5), all.slice(5, -2), all.slice(-2)] as [Ends, Middle, Tail];
type Joining<Middle extends unknown[]> = [...Ends, ...Middle, ...Required<Tail>];

/** The instructions on joints. A joint that doesn't exist, or is of another kind, reads as 0 and ignores changes. */
export class JointedBehavior extends SimulatedBehavior {
  private findPartner(other: RuntimeObject | null): SimulatedBehavior | null {
    const isPhysics = (behavior: unknown) => behavior instanceof SimulatedBehavior;
    return [other?.getBehavior(this.name), ...(other?.behaviors.values() ?? [])].find(isPhysics) ?? null;
  }

  private addJoint(kind: JointKindName, request: JointRequest): void {
    const { world } = this;
    const {
      first,
      second,
      anchors,
      tail: [collides, id],
      coupled,
    } = request;
    const given = Object.fromEntries(
      Object.entries(request.values).map(([name, value]) => [name, Number(value)]),
    );
    const values = { ...given };
    const [x1, y1, x2, y2] = anchors;
    const distance = Math.hypot(x2 - x1, y2 - y1);
    for (const length of ['Length', 'MaxLength']) {
      if (values[length]! < 0) values[length] = distance;
      // Events that measure the distance themselves ask for the same.
      if (Math.abs(values[length]! - distance) < 0.01) given[length] = -1;
    }
    if (kind === 'Pulley') {
      values['FirstRope'] = Math.hypot(values['FirstGroundX']! - x1, values['FirstGroundY']! - y1);
      values['SecondRope'] = Math.hypot(values['SecondGroundX']! - x2, values['SecondGroundY']! - y2);
    }
    const bodies = [first === 'scene' ? world.simulation?.ground : first?.getBody(), second?.getBody()];
    if (
      !bodies[0] ||
      !bodies[1] ||
      first === second ||
      ![...anchors, ...Object.values(values)].every(Number.isFinite)
    ) {
      console.warn(
        `A joint of "${this.owner.name}" needs two different objects with physics, and valid numbers.`,
      );
      id?.setNumber(0);
      return;
    }
    const [firstAnchor, secondAnchor] = bodies.map((body, index): ShapePoint => {
      const point = world.simulation!.toVector(
        anchors[2 * index]! / world.scale,
        anchors[2 * index + 1]! / world.scale,
      );
      const { x, y } = body!.GetLocalPoint(point);
      return { x, y };
    });
    if ('LocalAxisAngle' in values) values['LocalAxisAngle']! -= toDegrees(bodies[0].GetAngle());
    const isFixed = first === 'scene';
    const added = world.joints.add({
      ...{ kind, isFixed, first: isFixed ? null : first, second, collides, values, coupled },
      anchors: [firstAnchor!, secondAnchor!],
      given: { anchors, values: given },
    });
    id?.setNumber(added);
  }
  private join(
    kind: JointKindName,
    [x1, y1, other, x2, y2]: Ends,
    values: JointRequest['values'],
    tail: Tail,
  ): void {
    this.addJoint(kind, {
      first: this,
      second: this.findPartner(other),
      anchors: [x1, y1, x2, y2],
      values,
      tail,
    });
  }

  addDistanceJoint(...all: Joining<[number, number, number]>): void {
    const [ends, [Length, Frequency, DampingRatio], tail] = split(all);
    this.join('Distance', ends, { Length, Frequency, DampingRatio }, tail);
  }
  addRopeJoint(...all: Joining<[number]>): void {
    const [ends, [MaxLength], tail] = split(all);
    this.join('Rope', ends, { MaxLength }, tail);
  }
  addRevoluteJoint(x: number, y: number, ...rest: [...Drive, id: Variable | null]): void {
    const values = describeHinge(rest.slice(0, 7) as Drive);
    this.addJoint('Revolute', {
      first: 'scene',
      second: this,
      anchors: [x, y, x, y],
      values,
      tail: [false, rest[7]],
    });
  }
  addRevoluteJointBetweenTwoBodies(...all: Joining<Drive>): void {
    const [ends, drive, tail] = split(all);
    this.join('Revolute', ends, describeHinge(drive), tail);
  }
  addPrismaticJoint(...all: Joining<[axis: number, ...Drive]>): void {
    const [ends, middle, tail] = split(all);
    const [
      LocalAxisAngle,
      Limits,
      ReferenceAngle,
      MinTranslation,
      MaxTranslation,
      Motor,
      MotorSpeed,
      MaxMotorForce,
    ] = middle;
    this.join(
      'Prismatic',
      ends,
      {
        LocalAxisAngle,
        Limits,
        ReferenceAngle,
        MinTranslation,
        MaxTranslation,
        Motor,
        MotorSpeed,
        MaxMotorForce,
      },
      tail,
    );
  }
  addPulleyJoint(...all: Joining<[number, number, number, number, number]>): void {
    const [ends, [FirstGroundX, FirstGroundY, SecondGroundX, SecondGroundY, Ratio], tail] = split(all);
    this.join('Pulley', ends, { FirstGroundX, FirstGroundY, SecondGroundX, SecondGroundY, Ratio }, tail);
  }
  addGearJoint(firstId: number, secondId: number, Ratio: number, ...tail: Tail): void {
    const [first = null, second = null] = [firstId, secondId].map((id) => {
      const joint = this.findJoint(id, 'Revolute') ?? this.findJoint(id, 'Prismatic');
      return joint?.second?.properties.bodyType === 'Dynamic' ? joint.second : null;
    });
    this.addJoint('Gear', {
      first,
      second,
      anchors: [0, 0, 0, 0],
      values: { Ratio },
      tail,
      coupled: [firstId, secondId],
    });
  }
  addMouseJoint(
    TargetX: number,
    TargetY: number,
    MaxForce: number,
    Frequency: number,
    DampingRatio: number,
    id?: Variable | null,
  ): void {
    const values = { TargetX, TargetY, MaxForce, Frequency, DampingRatio };
    this.addJoint('Mouse', {
      first: 'scene',
      second: this,
      anchors: [TargetX, TargetY, TargetX, TargetY],
      values,
      tail: [false, id],
    });
  }
  addWheelJoint(...all: Joining<[number, number, number, boolean, number, number]>): void {
    const [ends, [LocalAxisAngle, Frequency, DampingRatio, Motor, MotorSpeed, MaxMotorTorque], tail] =
      split(all);
    this.join(
      'Wheel',
      ends,
      { LocalAxisAngle, Frequency, DampingRatio, Motor, MotorSpeed, MaxMotorTorque },
      tail,
    );
  }
  addWeldJoint(...all: Joining<[number, number, number]>): void {
    const [ends, [ReferenceAngle, Frequency, DampingRatio], tail] = split(all);
    this.join('Weld', ends, { ReferenceAngle, Frequency, DampingRatio }, tail);
  }
  addFrictionJoint(...all: Joining<[number, number]>): void {
    const [ends, [MaxForce, MaxTorque], tail] = split(all);
    this.join('Friction', ends, { MaxForce, MaxTorque }, tail);
  }
  addMotorJoint(
    other: RuntimeObject | null,
    OffsetX: number,
    OffsetY: number,
    AngularOffset: number,
    MaxForce: number,
    MaxTorque: number,
    CorrectionFactor: number,
    ...tail: Tail
  ): void {
    this.join(
      'Motor',
      [0, 0, other, 0, 0],
      { OffsetX, OffsetY, AngularOffset, MaxForce, MaxTorque, CorrectionFactor },
      tail,
    );
  }

  // --- Existing joints

  private findJoint(id: number, kind?: JointKindName): Joint | undefined {
    const joint = this.world.joints.find(id);
    return !kind || joint?.kind === kind ? joint : undefined;
  }
  private readMade(id: number, read: (made: Box2D.b2Joint, scale: number, rate: number) => number): number {
    const { joints, simulation, scale, stepLength } = this.world;
    const joint = this.findJoint(id);
    const made = joint && simulation && joints.getMade(joint, simulation, scale);
    return made ? read(made, scale, 1 / stepLength) : 0;
  }
  readJoint(kind: JointKindName, id: number, name: string): number {
    const joint = this.findJoint(id, kind);
    if (!joint) return 0;
    const read = jointKinds[kind].readings?.[name];
    return read
      ? this.readMade(id, (made, ...rest) => read(made as never, ...rest))
      : (joint.values[name] ?? 0);
  }
  changeJoint(kind: JointKindName, id: number, changes: Record<string, number>): void {
    const joint = this.findJoint(id, kind);
    for (const [name, value] of Object.entries(changes)) {
      if (!joint || joint.values[name] === value || !Number.isFinite(value)) continue;
      this.world.joints.change(joint, name, value);
    }
  }

  isJointFirstObject(id: number): boolean {
    return this.findJoint(id)?.first === this;
  }
  isJointSecondObject(id: number): boolean {
    return this.findJoint(id)?.second === this;
  }
  getJointFirstAnchorX(id: number): number {
    return this.readMade(id, (made, scale) => made.GetAnchorA().x * scale);
  }
  getJointFirstAnchorY(id: number): number {
    return this.readMade(id, (made, scale) => made.GetAnchorA().y * scale);
  }
  getJointSecondAnchorX(id: number): number {
    return this.readMade(id, (made, scale) => made.GetAnchorB().x * scale);
  }
  getJointSecondAnchorY(id: number): number {
    return this.readMade(id, (made, scale) => made.GetAnchorB().y * scale);
  }
  // Before its first step, a joint's directions are uninitialized memory.
  getJointReactionForce(id: number): number {
    return this.readMade(id, (made, _, rate) => made.GetReactionForce(rate).Length() || 0);
  }
  getJointReactionTorque(id: number): number {
    return this.readMade(id, (made, _, rate) => made.GetReactionTorque(rate) || 0);
  }
  removeJoint(id: number): void {
    const { joints, simulation } = this.world;
    const joint = this.findJoint(id);
    if (joint && simulation) joints.remove(joint, simulation);
  }
  setMotorJointOffset(id: number, OffsetX: number, OffsetY: number): void {
    this.changeJoint('Motor', id, { OffsetX, OffsetY });
  }
  setMouseJointTarget(id: number, TargetX: number, TargetY: number): void {
    this.changeJoint('Mouse', id, { TargetX, TargetY });
  }
}

// `getWheelJointMotorSpeed`, `setWheelJointMotorSpeed`, `isWheelJointMotorEnabled`, `enableWheelJointMotor` and their like.
for (const [kind, { settings = [], readings = [], flags = [] }] of jointValues) {
  const methods = JointedBehavior.prototype as unknown as Record<
    string,
    (this: JointedBehavior, id: number, value: number) => unknown
  >;
  const makeSetter = (name: string) =>
    function (this: JointedBehavior, id: number, value: number) {
      this.changeJoint(kind, id, { [name]: Number(value) });
    };
  for (const [name] of [...settings, ...readings])
    methods[`get${kind}Joint${name}`] = function (id) {
      return this.readJoint(kind, id, name);
    };
  for (const [name] of settings) methods[`set${kind}Joint${name}`] = makeSetter(name);
  for (const name of flags) {
    methods[`enable${kind}Joint${name}`] = makeSetter(name);
    methods[`is${kind}Joint${name}Enabled`] = function (id) {
      return this.readJoint(kind, id, name) === 1;
    };
  }
}
