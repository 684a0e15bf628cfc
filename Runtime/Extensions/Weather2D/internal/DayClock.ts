import { smoothStep, wrap } from '@runtime/engine';

/** The time of day of a scene. */
export class DayClock {
  hour = 12;
  /** In seconds; 0 leaves the time to the actions. */
  dayLength = 0;
  isPaused = false;
  /** Until an effect or an action sets it, the scene has no day and night. */
  isUsed = false;
  isHourSet = false;
  isLengthSet = false;
  private transition = { goal: 0, duration: 0, hoursLeft: 0, hoursPerSecond: 0 };
  /** Until the next step. */
  private isHeld = false;

  step(seconds: number): void {
    const { transition } = this;
    let hours = this.isRunning() && !this.isHeld ? (24 * seconds) / this.dayLength : 0;
    this.isHeld = false;
    if (transition.hoursLeft > 0) {
      hours = Math.min(transition.hoursLeft, transition.hoursPerSecond * seconds);
      transition.hoursLeft -= hours;
    }
    this.hour = wrap(this.hour + hours, 24);
  }

  /** Doing it again, as an event without conditions does, doesn't restart the transition, and then stays at its goal. */
  setHour(hour: number, seconds: number): void {
    this.isUsed = true;
    this.isHourSet = true;
    const { goal, duration, hoursLeft: left } = this.transition;
    if (left > 0 && goal === hour && duration === seconds) return;
    const way = wrap(hour - this.hour, 24);
    // After a transition, rounding can leave the clock just past its goal: no reason to go around again.
    const hoursLeft = seconds > 0 && way < 24 - 1e-6 ? way : 0;
    this.transition = {
      goal: hour,
      duration: seconds,
      hoursLeft,
      hoursPerSecond: hoursLeft && hoursLeft / seconds,
    };
    if (!(seconds > 0)) this.hour = wrap(hour, 24);
    else this.isHeld = hoursLeft === 0;
  }
  start(dayLength: number): void {
    this.isUsed = true;
    this.isLengthSet = true;
    this.isPaused = false;
    this.dayLength = Math.max(0, dayLength);
  }

  isRunning(): boolean {
    return this.dayLength > 0 && !this.isPaused;
  }
  getDarkness(): number {
    return 1 - smoothStep(4.5, 7.5, this.hour) + smoothStep(17.5, 20.5, this.hour);
  }
  /** How much it is dawn or dusk, from 0 to 1. */
  getTwilight(): number {
    return 1 - smoothStep(0, 2, Math.abs(this.hour - (this.hour < 12 ? 6.3 : 18.5)));
  }
}
