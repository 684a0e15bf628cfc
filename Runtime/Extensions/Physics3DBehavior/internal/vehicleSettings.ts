/*
 * Turns the properties of a car and its handling into the settings of a Jolt vehicle with four
 * wheels. Wheels are placed in pixels by placeWheels, then makeVehicleConstraint divides by the
 * scale to get meters and asks measureSuspension for the lengths of the springs. Steering, brakes,
 * differentials and anti-roll bars find a wheel by its index, so the order of the list has to stay
 * the same everywhere.
 */
import type { TableValues } from '@core/tables/propertyValues';
import { clamp, toRadians } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Vector3 } from 'three';
import { forward, up } from '../../internal/space';
import type { carProperties } from './carProperties';
import type { handlingProperties } from './handlingProperties';
import type { Simulation } from './Simulation';
import type { Solid } from './shapes';

export type CarProperties = TableValues<typeof carProperties>;
export type HandlingProperties = TableValues<typeof handlingProperties>;

/** At rest, in pixels from the object's center. Lists are front left, front right, back left, back right. */
export interface WheelPlace {
  center: Vector3;
  radius: number;
  width: number;
}

export const isFrontWheel = (index: number): boolean => index < 2;
/** The default torques suit a car of this mass, in kilograms. */
export const usualCarMass = 1500;
export const finalDriveRatio = 3.42;
const earthGravity = 9.8;

/** In the lower corners of the shape. */
export function placeWheels({ size, offset }: Solid, car: CarProperties): WheelPlace[] {
  // At least one pixel, so that a property of 0 or less can't make a wheel without size.
  const radius = Math.max(1, car.wheelRadius);
  const width = Math.max(1, car.wheelWidth);
  return [0, 1, 2, 3].map((index) => {
    // Wheels end flush with the shape: with a length of 200, a radius of 20 and no offsets, x is
    // 80 in front and -80 behind. Positive offsets move both axles outwards.
    const x = isFrontWheel(index)
      ? size.x / 2 - radius + car.frontWheelOffsetX
      : radius - size.x / 2 - car.backWheelOffsetX;
    // Even indexes are on the left, where y is negative. A positive offset moves both sides
    // outwards.
    const y = (size.y / 2 - width / 2 + car.wheelOffsetY) * (index % 2 ? 1 : -1);
    // Without an offset, the bottom of the wheel is level with the bottom of the shape. A positive
    // one lowers it.
    return { center: new Vector3(x, y, radius - size.z / 2 - car.wheelOffsetZ).add(offset), radius, width };
  });
}

/** In meters: the length of a spring at rest, its range, and what it is compressed by even when the wheel hangs. */
export function measureSuspension(
  { suspensionTravel, suspensionFrequency }: HandlingProperties,
  radius: number,
  scale: number,
) {
  const travel = Math.max(0.1, suspensionTravel) / scale;
  // Radians per second. The lower limit also keeps the division below from reaching 0.
  const pulsation = 2 * Math.PI * clamp(suspensionFrequency, 0.1, 10);
  // What a spring of this frequency gives way under its share of the weight: at 1.5 Hz, 9.8 /
  // 9.42² is about 0.11 m.
  const sag = earthGravity / pulsation ** 2;
  // At most half of the travel, so that a wheel at rest can still move both ways. With a sag of
  // 0.11 and a travel of 0.1, the droop is 0.05 and the preload takes the other 0.06.
  const droop = Math.min(sag, travel / 2);
  const shortest = radius / scale / 2;
  return {
    pulsation,
    shortest,
    longest: shortest + travel,
    rest: shortest + travel - droop,
    preload: sag - droop,
  };
}

export function makeVehicleConstraint(
  simulation: Simulation,
  body: Jolt.Body,
  {
    car,
    handling,
    wheels,
    scale,
  }: { car: CarProperties; handling: HandlingProperties; wheels: WheelPlace[]; scale: number },
): Jolt.VehicleConstraint {
  const { api } = simulation;
  // The body must be dynamic: an inverse mass of 0 would make this infinite.
  const mass = 1 / body.GetMotionProperties().GetInverseMass();

  const makeWheel = ({ center, radius, width }: WheelPlace, index: number) => {
    const { pulsation, shortest, longest, rest, preload } = measureSuspension(handling, radius, scale);
    const wheel = new api.WheelSettingsWV();
    // The spring is attached above the wheel by its length at rest and points down, so the resting
    // wheel ends up exactly at its center from placeWheels.
    wheel.mPosition = simulation.toVector(center.clone().divideScalar(scale).addScaledVector(up, rest));
    wheel.mSuspensionDirection = simulation.toVector(up, -1);
    wheel.mSteeringAxis = wheel.mWheelUp = simulation.toVector(up);
    wheel.mWheelForward = simulation.toVector(forward);
    wheel.mRadius = radius / scale;
    wheel.mWidth = width / scale;
    wheel.mInertia = handling.wheelInertia > 0 ? handling.wheelInertia : 0.9;
    wheel.mSuspensionMinLength = shortest;
    wheel.mSuspensionMaxLength = longest;
    wheel.mSuspensionPreloadLength = preload;
    wheel.mSuspensionSpring.mMode = api.ESpringMode_StiffnessAndDamping;
    // Each wheel carries a quarter of the mass. Compressed by the sag, the spring pushes with mass
    // / 4 * gravity, which holds the car at its resting height.
    wheel.mSuspensionSpring.mStiffness = (mass / 4) * pulsation ** 2;
    // Critical damping of a quarter of the mass is 2 * (mass / 4) * pulsation, so a
    // suspensionDamping of 1 stops the swinging without overshoot.
    wheel.mSuspensionSpring.mDamping = (mass / 2) * pulsation * Math.max(0, handling.suspensionDamping);
    const isFront = isFrontWheel(index);
    // The steering input is the angle, in half turns.
    wheel.mMaxSteerAngle = isFront ? Math.PI : 0;
    wheel.mMaxBrakeTorque = Math.max(0, car.brakeTorqueMax * (isFront ? 1 : handling.rearBrakes));
    wheel.mMaxHandBrakeTorque = isFront ? 0 : Math.max(0, car.handBrakeTorqueMax);
    return wheel;
  };

  const controller = new api.WheeledVehicleControllerSettings();
  const { mTransmission: transmission, mDifferentials: differentials } = controller;
  transmission.mMode = api.ETransmissionMode_Manual;
  // The settings come with default gears, which would otherwise stay in front of these.
  transmission.mGearRatios.clear();
  for (const ratio of getGearRatios(car)) transmission.mGearRatios.push_back(ratio);
  transmission.mReverseGearRatios.clear();
  transmission.mReverseGearRatios.push_back(getGearRatio(car, -1));
  // Without any drive, the clutch stays open: the library needs an axle all the same.
  const drivenAxles = car.hasBackWheelDrive ? (car.hasFrontWheelDrive ? [0, 2] : [2]) : [0];
  // Both axles share the torque half and half, and a single one gets all of it, so the shares add
  // up to 1.
  differentials.resize(drivenAxles.length);
  for (const [index, left] of drivenAxles.entries())
    Object.assign(differentials.at(index), {
      mLeftWheel: left,
      mRightWheel: left + 1,
      mDifferentialRatio: finalDriveRatio,
      mEngineTorqueRatio: 1 / drivenAxles.length,
    });

  return simulation.use(new api.VehicleConstraintSettings(), (settings) => {
    settings.mUp = simulation.toVector(up);
    settings.mForward = simulation.toVector(forward);
    settings.mMaxPitchRollAngle = toRadians(clamp(car.pitchRollAngleMax, 0, 180));
    settings.mController = controller;
    // Pushed in the order of the list, which gives each wheel the index that the differentials and
    // bars use.
    for (const [index, place] of wheels.entries()) settings.mWheels.push_back(makeWheel(place, index));
    settings.mAntiRollBars.resize(2);
    // Axle 0 joins wheels 0 and 1, axle 1 joins wheels 2 and 3. Stiffness grows with the mass: a
    // car of 3000 kg gets twice the antiRoll value.
    for (const axle of [0, 1])
      Object.assign(settings.mAntiRollBars.at(axle), {
        mLeftWheel: 2 * axle,
        mRightWheel: 2 * axle + 1,
        mStiffness: (Math.max(0, handling.antiRoll) * mass) / usualCarMass,
      });
    const constraint = new api.VehicleConstraint(body, settings);
    constraint.SetVehicleCollisionTester(
      new api.VehicleCollisionTesterCastCylinder(body.GetObjectLayer(), 0.5),
    );
    return constraint;
  });
}

/** The ratios of the forward gears. A gear with a ratio of 0 doesn't exist. */
export function getGearRatios(car: CarProperties): number[] {
  // Gaps close up: if the second ratio is 0, the third becomes gear 2. With no ratio left, there
  // is one gear of 1.
  const ratios = ([1, 2, 3, 4, 5, 6] as const)
    .map((gear) => car[`gearRatio${gear}`])
    .filter((ratio) => ratio > 0);
  return ratios.length > 0 ? ratios : [1];
}
/**
 * Reverse is negative whatever the sign of its property. Neutral (0) and gears above the last give
 * 0.
 */
export const getGearRatio = (car: CarProperties, gear: number): number =>
  gear < 0 ? -Math.abs(car.reverseGearRatio1) : (getGearRatios(car)[gear - 1] ?? 0);
