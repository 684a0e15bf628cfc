import { registerSavedClasses } from '@runtime/engine';

export type ContactPhase = 'touching' | 'started' | 'stopped';

export interface Touchable {
  /** Whether the simulation has looked for its contacts in this frame. */
  readonly isAwake: boolean;
}

interface Contact {
  readonly firstFrame: number;
  lastFrame: number;
  hasStopped: boolean;
}

/** One that has just arrived may bounce off. */
const bouncingFrames = 3;

/**
 * What touches what. The simulation reports the contacts of moving bodies in each step, and none of sleeping ones: a
 * contact ends when it goes unreported although one of the two is awake.
 */
export class Contacts<Body extends Touchable> {
  static readonly notSaved = ['byBody', 'frame', 'steered'];

  private readonly byBody = new Map<Body, Map<Body, Contact>>();
  private frame = 0;
  /** Those that events gave a velocity since the last frame. */
  private readonly steered = new Set<Body>();

  /** What is steered into a wall in each frame stays in contact, even where it leaves it for one frame at a time. */
  steer(body: Body): void {
    this.steered.add(body);
  }
  private isSteered(first: Body, second: Body): boolean {
    return this.steered.size > 0 && (this.steered.has(first) || this.steered.has(second));
  }

  beginFrame(): void {
    this.frame++;
  }
  /** Returns whether one is pressed against the other. */
  report(first: Body, second: Body): boolean {
    const known = this.byBody.get(first)?.get(second);
    if (known && !known.hasStopped) known.lastFrame = this.frame;
    else {
      const contact = { firstFrame: this.frame, lastFrame: this.frame, hasStopped: false };
      this.getOwn(first).set(second, contact);
      this.getOwn(second).set(first, contact);
    }
    return !!known && this.frame - known.firstFrame > bouncingFrames && this.isSteered(first, second);
  }
  endFrame(): void {
    for (const [body, contacts] of this.byBody)
      for (const [other, contact] of contacts) {
        if (contact.lastFrame === this.frame) continue;
        if (contact.hasStopped) contacts.delete(other);
        else if (contact.lastFrame === this.frame - 1 && this.isSteered(body, other)) continue;
        else if (body.isAwake || other.isAwake) {
          contact.hasStopped = true;
          contact.lastFrame = this.frame;
        }
      }
    this.steered.clear();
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

  private getOwn(body: Body): Map<Body, Contact> {
    if (!this.byBody.has(body)) this.byBody.set(body, new Map());
    return this.byBody.get(body)!;
  }
}

registerSavedClasses({ Physics3DContacts: Contacts });
