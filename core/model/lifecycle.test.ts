/*
 * Checks which wrappers die when their owner is removed, reloaded or freed, and what the resulting
 * error reports. Each test takes references first, then makes the call that ends their life, and
 * finally uses them again to inspect the error's context. Neighbours and reloaded objects must
 * stay usable.
 */
import { beforeEach, expect, test } from 'vitest';
import { createCoreLibrary } from '../initialize';
import { buildRichProject } from '../testing/richProject';

const vn = createCoreLibrary();

/**
 * Returns the context of the use-after-free error that the call must raise. Other errors are
 * passed on, and a call that succeeds fails the test, so a wrapper that is still alive can't go
 * unnoticed.
 */
const contextOf = (call: () => unknown): Record<string, unknown> => {
  try {
    call();
  } catch (error) {
    if (error instanceof vn.UseAfterFreeError) return error.useAfterFreeContext;
    throw error;
  }
  throw new Error('The call went through.');
};

let project: ReturnType<typeof buildRichProject>;
// Each test gets its own project, because the tests remove and reload parts of it.
beforeEach(() => {
  project = buildRichProject();
});

test('what a removed scene held is dead, attributed to the call that removed it', () => {
  const shore = project.getLayout('Shore');
  const gull = shore.getObjects().getObject('Gull');
  const held = [
    () => shore.getName(),
    () => shore.getInitialInstances().getInstancesCount(),
    () => gull.getName(),
    () => gull.getVariables().count(),
    () => gull.getBehavior('Glow').getTypeName(),
  ].map((call) => {
    // Proves that the call works while the scene exists; otherwise a failure afterwards would say
    // nothing about the removal.
    call();
    return call;
  });
  const [variables, glow] = [gull.getVariables(), gull.getBehavior('Glow')];
  project.removeLayout('Shore');

  for (const call of held)
    expect(contextOf(call)).toMatchObject({ destroyedByCallTo: 'Project.removeLayout' });
  // The last successful call is the count made through `held` above, although that one fetched the
  // variables itself: both references share one wrapper.
  expect(contextOf(() => variables.count())).toMatchObject({
    destroyedByCallTo: 'Project.removeLayout',
    lastSuccessfulCallToThisWrapper: 'VariablesContainer.count',
  });
  expect(contextOf(() => glow.serializeTo(new vn.SerializerElement()))).toMatchObject({
    destroyedByCallTo: 'Project.removeLayout',
  });
  // The folder tree must not keep an entry for the removed scene.
  expect(project.getLayoutsRootFolder().hasItemNamed('Shore')).toBe(false);
});

test('a removed object takes its place in the folders with it, and leaves its neighbours alone', () => {
  const { objects } = project.getLayout('Shore');
  const node = objects.getRootFolder().getObjectNamed('Gull');
  const crab = objects.getObject('Crab');
  objects.removeObject('Gull');
  // The folder node wasn't removed by a call of its own, so the error names the removal of the
  // object.
  expect(contextOf(() => node.isFolder())).toMatchObject({
    destroyedByCallTo: 'ObjectsContainer.removeObject',
  });
  expect(crab.getName()).toBe('Crab');
});

test('an object keeps its identity when it is reloaded, and its former parts are dead', () => {
  const gull = project.getLayout('Shore').getObjects().getObject('Gull');
  // Taken before reloading, to tell afterwards what is still the same and what was replaced.
  const [address, configuration, glow] = [gull.ptr, gull.getConfiguration(), gull.getBehavior('Glow')];
  const element = new vn.SerializerElement();
  gull.serializeTo(element);
  gull.unserializeFrom(project, element);
  // The object and its configuration survive, while the behaviors are created anew and the former
  // one is dead.
  expect([gull.ptr, gull.getConfiguration()]).toEqual([address, configuration]);
  expect(contextOf(() => glow.getName())).toMatchObject({ destroyedByCallTo: 'vnObject.unserializeFrom' });
});

test('using an element that the page freed reports where it was freed', () => {
  const element = new vn.SerializerElement();
  element.delete();
  // After an explicit `delete`, the context holds the place in the calling code, here this test
  // file.
  expect(contextOf(() => element.hasValue())['destroyedBy']).toContain('lifecycle.test.ts');
});

test('a returned object is freed with its content, also when its class is not exposed', () => {
  const { variables } = project;
  const original = new vn.SerializerElement();
  variables.serializeTo(original);
  // The result belongs to the caller, who has to free it.
  const changeset = vn.WholeProjectRefactorer.computeChangesetForVariablesContainer(original, variables);
  changeset.delete();
  const scene = new vn.Layout();
  vn.destroy(scene);
  // Both ways of freeing, the method and the library function, leave a pointer of 0.
  expect([changeset.ptr, scene.ptr]).toEqual([0, 0]);
});
