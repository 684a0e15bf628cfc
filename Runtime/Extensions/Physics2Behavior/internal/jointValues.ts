/** The values of each kind of joint, from which both its instructions and the methods behind them are made. */

export interface JointValues {
  /** Read and changed: the end of the name, the wording of its title, and a longer one for sentences. */
  settings?: readonly (readonly [name: string, short: string, long?: string])[];
  /** Only read: the end of the name, its wording, and another one for the description. */
  readings?: readonly (readonly [name: string, wording: string, described?: string])[];
  /**
   * Each is also a key in the values of a joint, where 0 means off.
   */
  flags?: readonly ('Motor' | 'Limits')[];
}

/**
 * Shared by the kinds whose tuning goes through `tuneSpring`, which reads these two names. `as
 * const` keeps the pairs as tuples, so they can be spread into `settings`.
 */
const spring = [
  ['Frequency', 'frequency'],
  ['DampingRatio', 'damping ratio'],
] as const;
const maxForce = ['MaxForce', 'max force', 'maximum force'] as const;
const maxTorque = ['MaxTorque', 'max torque', 'maximum torque'] as const;
const motorSpeed = ['MotorSpeed', 'motor speed'] as const;
const maxMotorTorque = ['MaxMotorTorque', 'max motor torque', 'maximum motor torque'] as const;
const motorTorque = ['MotorTorque', 'motor torque'] as const;
/**
 * Listed under `readings` only, since the angle is applied when the joint is defined and tuning
 * doesn't touch it.
 */
const referenceAngle = ['ReferenceAngle', 'reference angle'] as const;
/**
 * The three names match the reading functions of the prismatic and wheel kinds in `jointKinds`.
 */
const axis = [
  ['AxisAngle', 'axis angle'],
  ['Translation', 'current translation'],
  ['Speed', 'current speed', 'speed'],
] as const;

/**
 * The names are a contract with `jointKinds`, which looks values up by the same strings. The
 * values there are keyed by plain strings, so renaming 'MaxLength' here alone would still compile,
 * and the rope would then find no length and use 0. `satisfies` checks the shape without widening
 * the keys.
 */
const values = {
  Distance: { settings: [['Length', 'length'], ...spring] },
  Revolute: {
    readings: [referenceAngle, ['Angle', 'current angle'], ['Speed', 'angular speed'], motorTorque],
    flags: ['Limits', 'Motor'],
    settings: [
      ['MinAngle', 'min angle', 'minimum angle'],
      ['MaxAngle', 'max angle', 'maximum angle'],
      motorSpeed,
      maxMotorTorque,
    ],
  },
  Prismatic: {
    readings: [referenceAngle, ...axis, ['MotorForce', 'motor force']],
    flags: ['Limits', 'Motor'],
    settings: [
      ['MinTranslation', 'min translation', 'minimum translation'],
      ['MaxTranslation', 'max translation', 'maximum translation'],
      motorSpeed,
      ['MaxMotorForce', 'max motor force', 'maximum motor force'],
    ],
  },
  Pulley: {
    readings: [
      ['FirstLength', 'first length'],
      ['SecondLength', 'second length'],
      ['Ratio', 'ratio'],
    ],
  },
  Gear: { readings: [['Ratio', 'ratio']] },
  Mouse: {
    readings: [
      ['TargetX', 'target X'],
      ['TargetY', 'target Y'],
    ],
    settings: [maxForce, ...spring],
  },
  Wheel: {
    readings: [...axis, motorTorque],
    flags: ['Motor'],
    settings: [motorSpeed, maxMotorTorque, ...spring],
  },
  Weld: { readings: [referenceAngle], settings: spring },
  Rope: { settings: [['MaxLength', 'max length', 'maximum length']] },
  Friction: { settings: [maxForce, maxTorque] },
  Motor: {
    readings: [
      ['OffsetX', 'offset X'],
      ['OffsetY', 'offset Y'],
    ],
    settings: [
      ['AngularOffset', 'angular offset'],
      maxForce,
      maxTorque,
      ['CorrectionFactor', 'correction factor'],
    ],
  },
} satisfies Record<string, JointValues>;

/**
 * Derived from the table, so a new entry there extends this union too.
 */
export type JointKindName = keyof typeof values;
/**
 * `Object.entries` types keys as plain strings, so the cast restores the names. Entries keep the
 * order of the table, from Distance to Motor.
 */
export const jointValues = Object.entries(values) as [JointKindName, JointValues][];
