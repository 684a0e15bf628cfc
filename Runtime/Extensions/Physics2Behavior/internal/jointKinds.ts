/** How each kind of joint is made, tuned and read. Values are in pixels and degrees, the library's in meters and radians. */
import type { ShapePoint } from '@core/tables/physicsShape2D';
import { toDegrees, toRadians } from '@runtime/engine';
import type { JointKindName } from './jointValues';
import type { SimulatedBehavior } from './SimulatedBehavior';
import type { Box2DModule, Simulation } from './World';

/**
 * A missing key reads as undefined at run time, which is why the code below falls back with `??
 * 0`, a destructuring default or `atLeastZero`.
 */
type Values = Record<string, number>;

export interface Joint {
  id: number;
  kind: JointKindName;
  /** The first end is the scene. */
  isFixed: boolean;
  /**
   * Either end can be null here, so `define` takes the actual bodies from `Making` instead.
   */
  first: SimulatedBehavior | null;
  second: SimulatedBehavior | null;
  /** In meters, relative to each body. */
  anchors: [ShapePoint, ShapePoint];
  collides: boolean;
  /** By the end of the names of their instructions: "MotorSpeed". Flags are 0 or 1. */
  values: Values;
  /** The ids of the two joints of a gear. */
  coupled?: number[];
  /** What events gave: the anchors in the scene, and the values. */
  given?: { anchors: number[]; values: Values };
}

interface Making {
  api: Box2DModule;
  /**
   * Pixels per meter: at a scale of 100, 250 pixels divided by it are 2.5 meters, and readings
   * multiply by it to go back.
   */
  scale: number;
  first: Box2D.b2Body;
  second: Box2D.b2Body;
  /**
   * Order matters: a gear takes the first as `joint1` and the second as `joint2`.
   */
  coupled: Box2D.b2Joint[];
}

interface JointKind<Made> {
  /**
   * A rope is built as a distance joint, so it has no library type of its own. The other names map
   * directly: 'Wheel' gives 'b2WheelJoint'.
   */
  type: `b2${Exclude<JointKindName, 'Rope'>}Joint`;
  /** With what can't change afterwards. The caller frees it. */
  define(joint: Joint, making: Making): Box2D.b2JointDef;
  /**
   * Works on a joint that already exists and sets its state from `values`, so it can run again
   * after a change.
   */
  tune(made: Made, values: Values, scale: number, simulation: Simulation): void;
  /** What only the simulation knows. `rate` is the number of steps per second. */
  readings?: Record<string, (made: Made, scale: number, rate: number) => number>;
}

/**
 * Checks a kind against its own joint class, then drops that class so that all kinds fit in one
 * record. The compiler can no longer match a joint to its kind, so callers must pair them by name.
 */
const kind = <Made>(described: JointKind<Made>) => described as JointKind<never>;
/**
 * The default covers undefined, and -5 becomes 0, but NaN passes through.
 */
const atLeastZero = (value = 0) => Math.max(0, value);

function withAnchors<Definition extends { localAnchorA: Box2D.b2Vec2; localAnchorB: Box2D.b2Vec2 }>(
  definition: Definition,
  { anchors: [first, second] }: Joint,
): Definition {
  // The anchors are already in meters, so no scale is applied. The definition is changed in place
  // and returned, which lets these helpers be nested.
  definition.localAnchorA.Set(first.x, first.y);
  definition.localAnchorB.Set(second.x, second.y);
  return definition;
}
function withAxis<Definition extends { localAxisA: Box2D.b2Vec2 }>(
  definition: Definition,
  { values }: Joint,
): Definition {
  const angle = toRadians(values['LocalAxisAngle'] ?? 0);
  // A unit vector in the frame of the first body: 0 degrees gives (1, 0) and 90 gives about (0,
  // 1).
  definition.localAxisA.Set(Math.cos(angle), Math.sin(angle));
  return definition;
}
const getReference = ({ values }: Joint) => ({ referenceAngle: toRadians(values['ReferenceAngle'] ?? 0) });
const getAxisAngle = (made: Box2D.b2WheelJoint | Box2D.b2PrismaticJoint) => {
  const { x, y } = made.GetLocalAxisA();
  // The axis turns with the first body, so a local axis at 30 degrees on a body turned by 45 reads
  // 75. The sum isn't wrapped to a single turn.
  return toDegrees(Math.atan2(y, x) + made.GetBodyA().GetAngle());
};

/** The library wants a stiffness, which depends on the masses; users give a frequency. */
function tuneSpring(
  made: Box2D.b2Joint & Record<'SetStiffness' | 'SetDamping', (value: number) => void>,
  { Frequency, DampingRatio }: Values,
  weigh: 'GetMass' | 'GetInertia' = 'GetMass',
): void {
  const [first, second] = [made.GetBodyA()[weigh](), made.GetBodyB()[weigh]()];
  // The library reports 0 for a body that isn't dynamic, and then the other body counts alone. Two
  // moving bodies combine: masses 2 and 3 give 6 / 5 = 1.2, while 0 and 3 give 3.
  const mass = first > 0 && second > 0 ? (first * second) / (first + second) : first + second;
  const speed = 2 * Math.PI * atLeastZero(Frequency);
  // With a mass of 1.2 and 1 Hz, speed is about 6.28 and stiffness about 47.4. It is computed from
  // the masses of this moment, so a later change of mass needs another tuning.
  made.SetStiffness(mass * speed ** 2);
  made.SetDamping(2 * mass * atLeastZero(DampingRatio) * speed);
}

/** Each bound is clamped by the other. */
function setLengths(made: Box2D.b2DistanceJoint, least: number, most: number): void {
  // Dropping the lower bound first frees the upper one. Going from 3..3 to 1..1, an upper bound of
  // 1 set first would be held at 3.
  made.SetMinLength(0);
  made.SetMaxLength(most);
  made.SetMinLength(least);
}

function tuneLimits(
  made: Box2D.b2RevoluteJoint | Box2D.b2PrismaticJoint,
  isEnabled: unknown,
  ...bounds: number[]
): void {
  made.EnableLimit(!!isEnabled);
  // The library requires the lower bound first, so bounds given as 90 and -90 become -90..90. They
  // are stored even while the limit is off.
  made.SetLimits(Math.min(...bounds), Math.max(...bounds));
}

function tuneRotaryMotor(made: Box2D.b2RevoluteJoint | Box2D.b2WheelJoint, values: Values): void {
  made.EnableMotor(!!values['Motor']);
  // The sign of the speed sets the direction, while the torque below is a magnitude and can't go
  // under 0.
  made.SetMotorSpeed(toRadians(values['MotorSpeed'] ?? 0));
  made.SetMaxMotorTorque(atLeastZero(values['MaxMotorTorque']));
}

function tuneMaxima(made: Box2D.b2FrictionJoint | Box2D.b2MotorJoint, { MaxForce, MaxTorque }: Values): void {
  made.SetMaxForce(atLeastZero(MaxForce));
  made.SetMaxTorque(atLeastZero(MaxTorque));
}

/**
 * `define` fills a definition, `tune` applies the adjustable values to the joint made from it, and
 * `readings` convert its state back to user units. The record must have an entry for each name in
 * `JointKindName`, so a kind added there doesn't compile until it is described here.
 */
export const jointKinds: Record<JointKindName, JointKind<never>> = {
  Distance: kind<Box2D.b2DistanceJoint>({
    type: 'b2DistanceJoint',
    define: (joint, { api }) => withAnchors(new api.b2DistanceJointDef(), joint),
    tune(made, values, scale) {
      made.SetLength(atLeastZero(values['Length']) / scale);
      // Read back because the library raises a length of 0 to a small minimum, and both bounds
      // must match what it kept.
      const length = made.GetLength();
      // A spring needs room between its bounds to stretch. Without a frequency they are equal: 250
      // pixels at a scale of 100 give 2.5..2.5, a rigid rod.
      if (atLeastZero(values['Frequency']) > 0) setLengths(made, 0, 1e6);
      else setLengths(made, length, length);
      tuneSpring(made, values);
    },
  }),
  // A distance joint that only has an upper limit.
  Rope: kind<Box2D.b2DistanceJoint>({
    type: 'b2DistanceJoint',
    define: (joint, { api }) => withAnchors(new api.b2DistanceJointDef(), joint),
    tune(made, { MaxLength }, scale) {
      setLengths(made, 0, atLeastZero(MaxLength) / scale);
    },
  }),
  Revolute: kind<Box2D.b2RevoluteJoint>({
    type: 'b2RevoluteJoint',
    define: (joint, { api }) =>
      Object.assign(withAnchors(new api.b2RevoluteJointDef(), joint), getReference(joint)),
    tune(made, values) {
      const { Limits, MinAngle = 0, MaxAngle = 0 } = values;
      tuneLimits(made, Limits, toRadians(MinAngle), toRadians(MaxAngle));
      tuneRotaryMotor(made, values);
    },
    readings: {
      Angle: (made) => toDegrees(made.GetJointAngle()),
      Speed: (made) => toDegrees(made.GetJointSpeed()),
      // The library keeps impulses, so it needs the step rate to give a torque: an impulse of 0.5
      // at 60 steps per second is 30.
      MotorTorque: (made, _, rate) => made.GetMotorTorque(rate),
    },
  }),
  Prismatic: kind<Box2D.b2PrismaticJoint>({
    type: 'b2PrismaticJoint',
    define: (joint, { api }) =>
      Object.assign(withAxis(withAnchors(new api.b2PrismaticJointDef(), joint), joint), getReference(joint)),
    tune(
      made,
      { Limits, MinTranslation = 0, MaxTranslation = 0, Motor, MotorSpeed = 0, MaxMotorForce },
      scale,
    ) {
      tuneLimits(made, Limits, MinTranslation / scale, MaxTranslation / scale);
      made.EnableMotor(!!Motor);
      // This motor slides rather than turns, so its speed is a length per second and is scaled
      // instead of converted to radians.
      made.SetMotorSpeed(MotorSpeed / scale);
      made.SetMaxMotorForce(atLeastZero(MaxMotorForce));
    },
    readings: {
      AxisAngle: getAxisAngle,
      Translation: (made, scale) => made.GetJointTranslation() * scale,
      Speed: (made, scale) => made.GetJointSpeed() * scale,
      MotorForce: (made, _, rate) => made.GetMotorForce(rate),
    },
  }),
  Pulley: kind<Box2D.b2PulleyJoint>({
    type: 'b2PulleyJoint',
    define(joint, { api, scale }) {
      const read = (name: string) => (joint.values[name] ?? 0) / scale;
      const definition = withAnchors(new api.b2PulleyJointDef(), joint);
      definition.groundAnchorA.Set(read('FirstGroundX'), read('FirstGroundY'));
      definition.groundAnchorB.Set(read('SecondGroundX'), read('SecondGroundY'));
      // The library can't take a ratio of 0. First length plus ratio times second length stays
      // constant: at a ratio of 2, 1 meter more on the first side takes 0.5 from the second.
      const ratio = Math.max(0.001, joint.values['Ratio'] ?? 1);
      return Object.assign(definition, { lengthA: read('FirstRope'), lengthB: read('SecondRope'), ratio });
    },
    // Everything is fixed by the definition, so other values take a new joint.
    tune() {},
    readings: {
      FirstLength: (made, scale) => made.GetCurrentLengthA() * scale,
      SecondLength: (made, scale) => made.GetCurrentLengthB() * scale,
    },
  }),
  Gear: kind<Box2D.b2GearJoint>({
    type: 'b2GearJoint',
    // Both coupled joints must exist before the gear, and the gear must be destroyed before either
    // of them.
    define: ({ values }, { api, coupled: [joint1, joint2] }) =>
      Object.assign(new api.b2GearJointDef(), { joint1, joint2, ratio: values['Ratio'] }),
    tune() {},
  }),
  Mouse: kind<Box2D.b2MouseJoint>({
    type: 'b2MouseJoint',
    define({ anchors: [, anchor] }, { api, second }) {
      // The first target is where it takes hold of the body.
      const definition = new api.b2MouseJointDef();
      definition.target.Set(anchor.x, anchor.y);
      // The vector first holds the local anchor, then is overwritten with the same point in the
      // scene.
      definition.target = second.GetWorldPoint(definition.target);
      return definition;
    },
    tune(made, values, scale, simulation) {
      const { TargetX = 0, TargetY = 0, MaxForce, Frequency = 0 } = values;
      made.SetTarget(simulation.toVector(TargetX / scale, TargetY / scale));
      made.SetMaxForce(atLeastZero(MaxForce));
      // At 0 both stiffness and damping would vanish and nothing would pull the body to its
      // target. The spread makes a copy, so the stored frequency stays as given.
      tuneSpring(made, { ...values, Frequency: Math.max(0.01, Frequency) });
    },
  }),
  Wheel: kind<Box2D.b2WheelJoint>({
    type: 'b2WheelJoint',
    define: (joint, { api }) => withAxis(withAnchors(new api.b2WheelJointDef(), joint), joint),
    tune(made, values) {
      tuneSpring(made, values);
      tuneRotaryMotor(made, values);
      // Without a spring it is rigid, like the other joints: both limits are 0.
      made.EnableLimit(atLeastZero(values['Frequency']) === 0);
    },
    readings: {
      AxisAngle: getAxisAngle,
      Translation: (made, scale) => made.GetJointTranslation() * scale,
      // Rotation of the wheel in degrees per second, unlike the `Speed` of a prismatic joint,
      // which is in pixels.
      Speed: (made) => toDegrees(made.GetJointAngularSpeed()),
      MotorTorque: (made, _, rate) => made.GetMotorTorque(rate),
    },
  }),
  Weld: kind<Box2D.b2WeldJoint>({
    type: 'b2WeldJoint',
    define: (joint, { api }) =>
      Object.assign(withAnchors(new api.b2WeldJointDef(), joint), getReference(joint)),
    // This spring resists rotation, so it is weighed by inertia instead of mass.
    tune: (made, values) => tuneSpring(made, values, 'GetInertia'),
  }),
  Friction: kind<Box2D.b2FrictionJoint>({
    type: 'b2FrictionJoint',
    define: (joint, { api }) => withAnchors(new api.b2FrictionJointDef(), joint),
    tune: tuneMaxima,
  }),
  Motor: kind<Box2D.b2MotorJoint>({
    type: 'b2MotorJoint',
    define: (_, { api }) => new api.b2MotorJointDef(),
    tune(made, values, scale, simulation) {
      const { OffsetX = 0, OffsetY = 0, AngularOffset = 0, CorrectionFactor } = values;
      made.SetLinearOffset(simulation.toVector(OffsetX / scale, OffsetY / scale));
      made.SetAngularOffset(toRadians(AngularOffset));
      // The library accepts 0 to 1 only: 1.5 becomes 1 and -1 becomes 0.
      made.SetCorrectionFactor(Math.min(1, atLeastZero(CorrectionFactor)));
      tuneMaxima(made, values);
    },
  }),
};
