import { registerSavedClasses } from '@runtime/engine';
import type { Vector3, Vector3Like } from 'three';

export type ContactPhase = 'touching' | 'started' | 'stopped';

export interface Touchable {
  /** Whether the simulation has looked for its contacts in this frame. */
  readonly isAwake: boolean;
}

interface Pair<Body> {
  readonly first: Body;
  readonly second: Body;
  /** From the first to the second. */
  normal: Vector3;
}
/** Events steer one into the other. */
interface Push<Body> extends Pair<Body> {
  readonly firstFrame: number;
  lastFrame: number;
}
interface Contact<Body> {
  readonly firstFrame: number;
  lastFrame: number;
  hasStopped: boolean;
  /** Whether events have led one of the two away. */
  hasLeft: boolean;
  /** Whether events have seen them collide. */
  wasSeen: boolean;
  /** Where the two have met, or touch while events steer one of them. Unknown after a load, until the next step. */
  side: Pair<Body> | null;
  /** One for each side: the floor and the walls of a level can be one body. */
  pushes: Push<Body>[];
}

/** What has just arrived may bounce off. */
const bouncingFrames = 3;
/** In meters per second. */
export const slowestPush = 0.1;
/** In meters per second: less than gravity adds in a step, but more than what rests trembles. */
const slowestFall = 0.01;
/** In meters per second: what lies under another body, or in it, falls away by less in a step. */
const slowestLeave = 0.3;
/** In meters: bodies whose objects stand side by side leave more between them. */
const widestTouch = 0.005;
const still: Vector3Like = { x: 0, y: 0, z: 0 };

/**
 * What touches what. The simulation reports the contacts of moving bodies in each step, and none of sleeping ones: a
 * contact ends when it goes unreported although one of the two is awake.
 */
export class Contacts<Body extends Touchable> {
  static readonly notSaved = ['byBody', 'frame', 'steered'];

  private readonly byBody = new Map<Body, Map<Body, Contact<Body>>>();
  private frame = 0;
  /** The velocities that events gave to bodies since the last frame, in meters per second. */
  private readonly steered = new Map<Body, Vector3Like>();

  steer(body: Body, velocity: Vector3Like): void {
    this.steered.set(body, velocity);
  }
  isSteered(body: Body): boolean {
    return this.steered.has(body);
  }
  private isPushed({ first, second, normal }: Pair<Body>): boolean {
    const getSpeed = (body: Body) => normal.dot(this.steered.get(body) ?? still);
    return getSpeed(first) - getSpeed(second) > slowestPush;
  }

  beginFrame(): void {
    this.frame++;
  }
  /**
   * `getNormal` points from the first to the second. Returns whether events keep pushing one against the other. What goes away
   * from another body doesn't begin to touch it, however near it is.
   */
  report(
    first: Body,
    second: Body,
    getNormal?: () => Vector3,
    getApproach = () => 1,
    getDepth = () => 1,
  ): boolean {
    const { frame } = this;
    let contact = this.get(first, second);
    if (contact) {
      contact.lastFrame = frame;
      if (contact.hasLeft) contact.hasLeft = getApproach() < slowestFall;
    } else if (getApproach() < (getDepth() > -widestTouch ? -slowestLeave : slowestFall)) return false;
    else {
      contact = {
        firstFrame: frame,
        lastFrame: frame,
        hasStopped: false,
        hasLeft: false,
        wasSeen: false,
        side: null,
        pushes: [],
      };
      this.getOwn(first).set(second, contact);
      this.getOwn(second).set(first, contact);
    }
    const isSteered = this.steered.has(first) || this.steered.has(second);
    if (!getNormal || (contact.side && !isSteered)) return false;
    const pair = { first, second, normal: getNormal() };
    contact.side = pair;
    if (!this.isPushed(pair)) return false;
    contact.pushes = contact.pushes.filter(({ lastFrame }) => frame - lastFrame <= 2);
    const known = contact.pushes.find(({ normal }) => normal.dot(pair.normal) > 0.9);
    if (!known) contact.pushes.push({ ...pair, firstFrame: frame, lastFrame: frame });
    else Object.assign(known, { normal: pair.normal, lastFrame: frame });
    return !!known && frame - known.firstFrame > bouncingFrames;
  }
  endFrame(): void {
    for (const [body, contacts] of this.byBody)
      for (const [other, contact] of contacts) {
        if (contact.lastFrame === this.frame) continue;
        if (contact.hasStopped) contacts.delete(other);
        // What is pushed against a wall in each frame may leave it for one frame at a time.
        else if (
          !contact.hasLeft &&
          contact.pushes.some((push) => push.lastFrame === this.frame - 1 && this.isPushed(push))
        )
          continue;
        else if (body.isAwake || other.isAwake) {
          contact.hasStopped = true;
          contact.lastFrame = this.frame;
        }
      }
    this.steered.clear();
  }

  get(body: Body, other: Body): Contact<Body> | undefined {
    const contact = this.byBody.get(body)?.get(other);
    return contact?.hasStopped ? undefined : contact;
  }
  /** Whether the two have hit each other in this frame. */
  isNew(body: Body, other: Body): boolean {
    return this.get(body, other)?.firstFrame === this.frame;
  }
  hasStopped(body: Body, other: Body): boolean {
    return !!this.byBody.get(body)?.get(other)?.hasStopped;
  }
  findHit(body: Body): Body[] {
    return this.find(body, 'touching').filter((other) => !this.get(body, other)!.hasLeft);
  }
  find(body: Body, phase: ContactPhase): Body[] {
    const found: Body[] = [];
    for (const [other, { firstFrame, hasStopped }] of this.byBody.get(body) ?? [])
      if (
        phase === 'stopped' ? hasStopped : !hasStopped && (phase === 'touching' || firstFrame === this.frame)
      )
        found.push(other);
    return found;
  }
  forget(body: Body): void {
    for (const other of this.byBody.get(body)?.keys() ?? []) this.byBody.get(other)?.delete(body);
    this.byBody.delete(body);
  }

  getSaveState(): Body[][] {
    return [...this.byBody.keys()].flatMap((body) =>
      this.find(body, 'touching').map((other) => [body, other]),
    );
  }
  /** The game may have lost some of them since. */
  onRestored(pairs: (Body | null)[][]): void {
    for (const [first, second] of pairs) if (first && second) this.report(first, second);
  }

  private getOwn(body: Body): Map<Body, Contact<Body>> {
    if (!this.byBody.has(body)) this.byBody.set(body, new Map());
    return this.byBody.get(body)!;
  }
}

registerSavedClasses({ Physics3DContacts: Contacts });
