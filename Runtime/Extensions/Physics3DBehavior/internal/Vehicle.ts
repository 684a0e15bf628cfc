import { clamp, lerp, smoothStep, toDegrees } from '@runtime/engine';
import type Jolt from 'jolt-physics';
import { Quaternion, Vector3 } from 'three';
import type { BodyDriver } from './BodyDriver';
import { readRotation, readVector } from './joltVectors';
import type { Motion, SimulatedBehavior } from './SimulatedBehavior';
import type { Simulation } from './Simulation';
import type { Solid } from './shapes';
import {
  type CarProperties,
  finalDriveRatio,
  getGearRatio,
  getGearRatios,
  type HandlingProperties,
  isFrontWheel,
  makeVehicleConstraint,
  measureSuspension,
  placeWheels,
  usualCarMass,
  type WheelPlace,
} from './vehicleSettings';

/** Plain data: it outlives the body, and is part of saved games. */
export const makeCarState = () => ({
  accelerator: 0,
  steering: 0,
  isHandBrakeHeld: false,
  isBraking: false,
  steerAngle: 0,
  gear: 0,
  shiftTimeLeft: 0,
  engineSpeed: 0,
  wheelsOnGround: 0,
  /** From 0 to 1. */
  skid: 0,
});

/** Tunes a car, and takes part in its steps. */
export interface Handling
  extends Partial<Pick<BodyDriver, 'beforeFrame' | 'beforeStep' | 'afterStep' | 'afterFrame'>> {
  readonly properties: HandlingProperties;
  getGripScale(): number;
  findWheels?(): WheelPlace[] | null;
}

interface Car {
  readonly properties: CarProperties;
  readonly handling: Handling;
  readonly state: ReturnType<typeof makeCarState>;
  turnWheels(angle: number, range: number, seconds: number): number;
}

interface Running {
  simulation: Simulation;
  body: Jolt.Body;
  constraint: Jolt.VehicleConstraint;
  listener: Jolt.VehicleConstraintStepListener;
  controller: Jolt.WheeledVehicleController;
  wheels: Jolt.WheelWV[];
}

const idleSpeed = 1000;
const toRpm = 60 / (2 * Math.PI);
/** Slower than this, in meters per second, a car stands. */
const standingSpeed = 0.4;
/** In meters per second: a car gains or loses less by itself in a frame. */
const slowestHit = 0.5;
/** The grip of tyres is given for a floor with the default friction. Jolt takes the geometric mean of the two. */
const toTyreFriction = (grip: number) => Math.max(0, grip) ** 2 / 0.3;

/** Drives Jolt's wheeled vehicle: gearbox, pedals, steering and tyres. In meters. */
export class Vehicle implements BodyDriver {
  readonly bodyType = 'Dynamic';
  readonly massPerDensity = usualCarMass;
  /** The wheels can be those of the model. */
  readonly followsFlips = true;
  private running: Running | null = null;
  /** Before the last frame. */
  private former: Motion | null = null;
  private places: WheelPlace[] = [];

  constructor(
    private readonly physics: SimulatedBehavior,
    private readonly car: Car,
  ) {}

  adjustSolid(solid: Solid): void {
    this.places = this.car.handling.findWheels?.() ?? placeWheels(solid, this.car.properties);
    const axleHeight = Math.max(...this.places.map(({ center }) => center.z));
    // The box of an object includes its wheels: the body starts at their axles.
    const clearance = clamp(axleHeight - (solid.offset.z - solid.size.z / 2), 0, solid.size.z / 2);
    // A car is heaviest at the bottom, or it would roll over in each turn.
    solid.massCenter.z -= Math.max(0, solid.size.z / 2 - clearance);
    solid.size.z -= clearance;
    solid.offset.z += clearance / 2;
  }
  attach(body: Jolt.Body, simulation: Simulation): void {
    const { api, system } = simulation;
    const { properties, handling, state } = this.car;
    const constraint = makeVehicleConstraint(simulation, body, {
      car: properties,
      handling: handling.properties,
      wheels: this.places,
      scale: this.physics.world.scale,
    });
    const listener = new api.VehicleConstraintStepListener(constraint);
    system.AddConstraint(constraint);
    system.AddStepListener(listener);
    const controller = api.castObject(constraint.GetController(), api.WheeledVehicleController);
    const wheels = this.places.map((_, index) => api.castObject(constraint.GetWheel(index), api.WheelWV));
    this.running = { simulation, body, constraint, listener, controller, wheels };

    controller.GetEngine().SetCurrentRPM(state.engineSpeed);
    for (const wheel of wheels)
      wheel.SetAngularVelocity(this.getLocalVelocity().x / wheel.GetSettings().mRadius);
  }
  detach(): void {
    const { simulation, constraint, listener } = this.running!;
    simulation.system.RemoveStepListener(listener);
    simulation.api.destroy(listener);
    simulation.system.RemoveConstraint(constraint);
    this.running = null;
  }

  /** X is forward, Y to the right. */
  getLocalVelocity(): Vector3 {
    const body = this.running?.body;
    if (!body) return new Vector3();
    return readVector(body.GetLinearVelocity()).applyQuaternion(
      readRotation(body.GetRotation(), new Quaternion()).invert(),
    );
  }
  /** In degrees, from 0 to 90. */
  getDriftAngle(): number {
    const { x, y } = this.getLocalVelocity();
    return Math.hypot(x, y) < standingSpeed ? 0 : toDegrees(Math.atan2(Math.abs(y), Math.abs(x)));
  }
  /** How each wheel differs from its place at rest: in radians, and pixels upward. */
  getWheelPoses(): { steer: number; spin: number; lift: number }[] {
    const { scale } = this.physics.world;
    return (this.running?.wheels ?? []).map((wheel, index) => {
      const { rest } = measureSuspension(this.car.handling.properties, this.places[index]!.radius, scale);
      return {
        steer: wheel.GetSteerAngle(),
        spin: wheel.GetRotationAngle(),
        lift: (rest - wheel.GetSuspensionLength()) * scale,
      };
    });
  }

  // --- Steps

  beforeFrame(): void {
    this.former = this.physics.getMotion();
    this.car.handling.beforeFrame?.();
  }
  /** Coins that it collects are gone before they can be seen to stop it. */
  onFreed(): void {
    const { physics, former } = this;
    if (!former || physics.wasMoved() || physics.world.formerVelocities.has(physics)) return;
    const before = new Vector3().copy(former.linear);
    const after = new Vector3().copy(physics.getMotion().linear);
    // What is faster now was hit by something, like a rocket.
    if (after.length() < before.length() && after.distanceTo(before) > slowestHit) physics.setMotion(former);
  }
  beforeStep(seconds: number): void {
    const { state, handling } = this.car;
    const { controller, body, wheels } = this.running!;
    const speed = this.getLocalVelocity().x;
    // The opposite pedal brakes first, and reverses once the car stands.
    const isOpposed = state.accelerator * speed < 0 && Math.abs(speed) > standingSpeed;
    const pedal = isOpposed ? 0 : state.accelerator;
    state.isBraking = isOpposed || state.isHandBrakeHeld;

    // Without a pedal, the car rolls out and then stays parked.
    const { mRadius, mMaxBrakeTorque } = wheels[0]!.GetSettings();
    const mass = 1 / body.GetMotionProperties().GetInverseMass();
    const drag =
      Math.abs(speed) < standingSpeed
        ? 1
        : Math.min(1, (0.3 * mass * mRadius) / Math.max(1, mMaxBrakeTorque));
    const brake = isOpposed ? Math.abs(state.accelerator) : pedal === 0 ? drag : 0;

    this.steer(speed, seconds);
    this.updateTyres();
    this.preventSpin(seconds);
    const throttle = this.runEngine(pedal, speed, mass, seconds);
    // Jolt's right is the scene's left, where Y goes down.
    controller.SetDriverInput(throttle, -state.steerAngle / 180, brake, Number(state.isHandBrakeHeld));
    if (state.accelerator || state.steerAngle) this.physics.wake();
    handling.beforeStep?.(seconds);
  }
  afterStep(seconds: number): void {
    const { state, handling } = this.car;
    const { controller, wheels } = this.running!;
    const { x, y } = this.getLocalVelocity();
    const grounded = wheels.filter((wheel) => wheel.HasContact());
    const spins = grounded.map((wheel) =>
      Math.abs(wheel.GetAngularVelocity() * wheel.GetSettings().mRadius - x),
    );
    const slide = Math.max(...spins, grounded.length > 0 ? Math.abs(y) : 0);
    state.skid = smoothStep(0.25, 0.6, slide / Math.max(4, Math.hypot(x, y)));
    state.wheelsOnGround = grounded.length;
    state.engineSpeed = controller.GetEngine().GetCurrentRPM();
    handling.afterStep?.(seconds);
  }
  afterFrame(): void {
    this.car.handling.afterFrame?.();
  }

  private steer(speed: number, seconds: number): void {
    const { state, properties, handling } = this.car;
    const { highSpeedSteering, steeringReferenceSpeed } = handling.properties;
    const fastness = clamp(
      (Math.abs(speed) * this.physics.world.scale) / Math.max(1, steeringReferenceSpeed),
      0,
      1,
    );
    const share = lerp(
      lerp(1, clamp(highSpeedSteering, 0, 1), fastness),
      1,
      smoothStep(10, 30, this.getDriftAngle()),
    );
    state.steerAngle = this.car.turnWheels(
      state.steerAngle,
      clamp(properties.steerAngleMax, 0, 89) * share,
      seconds,
    );
  }

  /** Keys are too coarse to catch a slide: the wider a drift gets, the less the car keeps turning into it. */
  private preventSpin(seconds: number): void {
    const { state } = this.car;
    const { angular } = this.physics.getMotion();
    const { x, y } = this.getLocalVelocity();
    if (state.wheelsOnGround === 0 || x < standingSpeed || angular.z * y >= 0) return;
    const freeAngle = state.isHandBrakeHeld ? 30 : 10;
    const damping = 14 * smoothStep(freeAngle, freeAngle + 30, this.getDriftAngle());
    if (damping > 0)
      this.physics.setMotion({ angular: { ...angular, z: angular.z * Math.exp(-damping * seconds) } });
  }

  private updateTyres(): void {
    const { state, handling } = this.car;
    const { frontGrip, rearGrip, traction, slideGrip, handBrakeGrip, powerSlide } = handling.properties;
    const setCurve = (curve: Jolt.LinearCurve, grip: number, peakSlip: number, slidingSlip: number) => {
      const scaled = grip * handling.getGripScale();
      curve.Clear();
      // Without any grip at no slip, a wheel would grip in every other step only.
      if (peakSlip > 0) curve.AddPoint(0, 0);
      curve.AddPoint(peakSlip, toTyreFriction(scaled));
      curve.AddPoint(slidingSlip, toTyreFriction(scaled * slideGrip));
    };
    for (const [index, wheel] of this.running!.wheels.entries()) {
      const lost = clamp(powerSlide, 0, 1) * smoothStep(0.15, 0.5, wheel.mLongitudinalSlip);
      const sideGrip = isFrontWheel(index)
        ? frontGrip
        : rearGrip * (state.isHandBrakeHeld ? handBrakeGrip : 1) * (1 - lost);
      const settings = wheel.GetSettings();
      setCurve(settings.mLongitudinalFriction, traction, 0, 0.6);
      setCurve(settings.mLateralFriction, sideGrip, 3, 25);
    }
  }

  /** Shifts gears, and returns the throttle. */
  private runEngine(pedal: number, speed: number, mass: number, seconds: number): number {
    const { state, properties: car, handling } = this.car;
    const { controller, wheels } = this.running!;
    const driven = wheels.filter((_, index) =>
      isFrontWheel(index) ? car.hasFrontWheelDrive : car.hasBackWheelDrive,
    );
    const radius = (driven[0] ?? wheels[0]!).GetSettings().mRadius;
    /** Radians of the engine for each meter. */
    const getGearing = (gear: number) => (Math.abs(getGearRatio(car, gear)) * finalDriveRatio) / radius;
    const getRpm = (gear: number) => Math.abs(speed) * getGearing(gear) * toRpm;

    const engine = controller.GetEngine();
    const [torque, inertia, maxRpm] = [
      Math.max(0, car.engineTorqueMax || 0),
      Math.max(0.01, car.engineInertia || 0),
      Math.max(2, car.engineSpeedMax || 0),
    ];
    Object.assign(engine, {
      mMaxTorque: torque,
      mInertia: inertia,
      mMaxRPM: maxRpm,
      mMinRPM: Math.min(idleSpeed, maxRpm / 2),
    });
    this.shift(pedal, speed, getRpm, maxRpm, seconds);
    const isEngaged =
      pedal !== 0 &&
      state.shiftTimeLeft <= 0 &&
      driven.length > 0 &&
      torque > 0 &&
      getGearing(state.gear) > 0;
    controller.GetTransmission().Set(state.gear, Number(isEngaged));
    if (!isEngaged) {
      engine.SetCurrentRPM(lerp(getRpm(state.gear), engine.GetCurrentRPM(), Math.exp(-20 * seconds)));
      return 0;
    }

    // Traction control, or the default torque would spin the wheels in every gear. It lets go in turns, for drifts.
    const gearing = getGearing(state.gear);
    const slack = 0.08 + (car.hasBackWheelDrive ? 0.5 * Math.abs(state.steering) : 0);
    const allowedSpeed = Math.abs(speed) * (1 + slack) + 0.5;
    const wheelSpeed = Math.max(...driven.map((wheel) => Math.abs(wheel.GetAngularVelocity()))) * radius;
    const grip = (mass * 9.8 * handling.properties.traction * handling.getGripScale() * driven.length) / 4;
    const usable = grip / gearing + inertia * gearing * 10 * (allowedSpeed - wheelSpeed);
    return Math.abs(pedal) * clamp(usable / torque, 0, 1);
  }

  /** By the speed of the car, not of its wheels: spinning them changes no gear. */
  private shift(
    pedal: number,
    speed: number,
    getRpm: (gear: number) => number,
    maxRpm: number,
    seconds: number,
  ): void {
    const { state, properties, handling } = this.car;
    const { shiftUpRpm, shiftDownRpm, gearShiftTime } = handling.properties;
    state.shiftTimeLeft -= seconds;
    // Its properties may have changed, and another player can send any number.
    state.gear = clamp(Math.round(state.gear) || 0, -1, getGearRatios(properties).length);
    if (pedal < 0) state.gear = -1;
    else if (pedal > 0) state.gear = Math.max(1, state.gear);
    else if (Math.abs(speed) < standingSpeed) state.gear = 0;
    if (state.gear < 1 || state.shiftTimeLeft > 0) return;

    const upRpm = Math.min(shiftUpRpm > 0 ? shiftUpRpm : 4000, 0.9 * maxRpm);
    const goesUp = state.gear < getGearRatios(properties).length && getRpm(state.gear) > upRpm;
    const goesDown =
      state.gear > 1 &&
      getRpm(state.gear) < (shiftDownRpm > 0 ? shiftDownRpm : 2000) &&
      getRpm(state.gear - 1) < 0.85 * upRpm;
    if (!goesUp && !goesDown) return;
    state.gear += goesUp ? 1 : -1;
    state.shiftTimeLeft = gearShiftTime;
  }
}
