/*
 * Checks that a project written in steps comes out as it was at one single moment, even if it
 * changes between steps. `write` runs the steps and takes a snapshot at the start and after each
 * change; the tests then look for the written text among the snapshots.
 */
import { describe, expect, it } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { buildRichProject } from '../testing/richProject';
import type { Project } from './Project';

const { writeProjectInSteps } = createCoreLibrary();

/** Returns what was written, and what the project was after each step. */
function write(project: Project, change: (step: number) => void = () => {}) {
  const steps = writeProjectInSteps(project);
  const states = [JSON.stringify(project.save())];
  // The limit turns a writer that keeps starting over into a failed test instead of a hang.
  for (let step = 0; step < 200; step++) {
    const { done, value } = steps.next();
    if (done) return { text: value.join(''), states, step };
    // The change comes before the snapshot, so the state it leads to counts as a valid result.
    change(step);
    states.push(JSON.stringify(project.save()));
  }
  throw new Error('It never ends.');
}

/** A project in which every change reaches two places. */
function makeProject() {
  const project = buildRichProject();
  for (let number = 0; number < 5; number++) project.insertNewLayout(`Cave ${number}`, number);
  const rename = (name: string) => {
    // Two scenes far apart and the project's name change together, so a text that mixes old and
    // new matches no snapshot.
    for (const position of [0, 4]) project.getLayoutAt(position).setWindowDefaultTitle(name);
    project.setName(name);
  };
  return { project, rename };
}

describe('A project that is written in steps', () => {
  it('is what the library writes at once', () => {
    const { text, states } = write(buildRichProject());
    expect(text).toBe(states[0]);
  });

  it.each<[string, (step: number) => boolean]>([
    ['once, early', (step) => step === 2],
    ['once, late', (step) => step === 12],
    ['now and then', (step) => step % 7 === 0],
    ['all the time', () => true],
  ])('is never half changed when it changes %s', (_, isTime) => {
    const { project, rename } = makeProject();
    const { text, states } = write(project, (step) => {
      if (isTime(step)) rename(`Name ${step}`);
    });
    expect(states).toContain(text);
  });

  it('may lose and get scenes meanwhile', () => {
    const { project } = makeProject();
    const { text, states } = write(project, (step) => {
      if (step === 1) project.removeLayout('Cave 3');
      if (step === 9) project.insertNewLayout('Abyss', 0);
    });
    expect(states).toContain(text);
    // Rules out a snapshot from before step 9, which the line above would accept.
    expect(text).toContain('Abyss');
  });
});
