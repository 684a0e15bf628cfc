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

/**
 * What touches what. The simulation reports the contacts of moving bodies in each step, and none of sleeping ones: a
 * contact ends when it goes unreported although one of the two is awake.
 */
export class Contacts<Body extends Touchable> {
  static readonly notSaved = ['byBody', 'frame'];

  private readonly byBody = new Map<Body, Map<Body, Contact>>();
  private frame = 0;

  beginFrame(): void {
    this.frame++;
  }
  report(first: Body, second: Body): void {
    const known = this.byBody.get(first)?.get(second);
    if (known && !known.hasStopped) known.lastFrame = this.frame;
    else {
      const contact = { firstFrame: this.frame, lastFrame: this.frame, hasStopped: false };
      this.getOwn(first).set(second, contact);
      this.getOwn(second).set(first, contact);
    }
  }
  endFrame(): void {
    for (const [body, contacts] of this.byBody)
      for (const [other, contact] of contacts) {
        if (contact.lastFrame === this.frame) continue;
        if (contact.hasStopped) contacts.delete(other);
        else if (body.isAwake || other.isAwake) {
          contact.hasStopped = true;
          contact.lastFrame = this.frame;
        }
      }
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
