/*
 * Boils a designed plan or a stored project down to a plain record of names, counts and rounded
 * positions. One helper caps the lists at the smaller of a fixed count and the caller's limit. The
 * arguments are read and left unchanged; without a plan the result is undefined, without a project
 * null.
 */
import { arcadeRules, hasChangedScript } from './arcadeRules';
import type { DesignPlan, StoredObject, StoredProject, StoredScene } from './Games';
import { findFirstScene, is3D } from './scenes';
import { text } from './values';

/** Numbers of entries, of which `longest` may allow fewer. */
const most = { scenes: 16, objects: 100, counts: 100, positions: 30 };

/** What a model learns of a designed game that the user hasn't created yet. */
export function describePlan(plan: DesignPlan | null) {
  if (!plan) return undefined;
  const { title, summary } = plan;
  // Worlds stop here with their mode and look; what follows reads the parts of an arcade plan,
  // such as foes and sprites.
  if (plan.world) return { title, summary, mode: plan.rules.mode, look: plan.lighting };
  const { theme, rules, sky, enemies, items, foes, sprites } = plan;
  // A sprite with the role hero and the name frog_a ends up as the member hero: 'frog_a'.
  const art = Object.fromEntries(sprites.map(({ role, name }) => [role, name]));
  return { title, summary, theme, ...rules, sky, enemies, items, foes, ...art };
}

/** What a model learns of a project. Its lists have at most `longest` entries. */
export function describe(project: StoredProject | null, longest = Number.POSITIVE_INFINITY) {
  if (!project) return null;
  // With `longest` at 20, a list of 100 objects shrinks to 20. The default of infinity leaves the
  // fixed counts in force.
  const take = <Item>(items: readonly Item[], count: number): Item[] =>
    items.slice(0, Math.min(count, longest));
  const listObjects = (objects: readonly StoredObject[]) =>
    take(objects, most.objects).map(({ name, type }) => [text(name, 64), text(type, 45)]);

  const describeScene = (scene: StoredScene) => {
    const counts = new Map<string, number>();
    // Three instances of Coin and one of Hero become [['Coin', 3], ['Hero', 1]], in the order of
    // their first appearance.
    for (const { name } of scene.instances) counts.set(name, (counts.get(name) ?? 0) + 1);
    return {
      scene: text(scene.name, 80),
      dimension: is3D(scene) ? '3D' : '2D',
      background: [scene.r, scene.v, scene.b],
      objects: listObjects(scene.objects),
      instances: take([...counts], most.counts),
      events: scene.events.length,
      positions: take(scene.instances, most.positions).map(({ name, x, y }) => [
        text(name, 50),
        Math.round(x),
        Math.round(y),
      ]),
      rules: arcadeRules(scene)?.rules,
      hasChangedScript: hasChangedScript(scene) || undefined,
    };
  };
  const { name, windowWidth, windowHeight } = project.properties;
  return {
    name: text(name, 90),
    size: [windowWidth, windowHeight],
    start: findFirstScene(project)?.name,
    economy: project.variables
      .filter((variable) => ['KelvaroWinPoints', 'KelvaroLifePrice'].includes(variable.name))
      .filter(({ value }) => typeof value === 'number')
      .map((variable) => [variable.name, variable.value]),
    globals: listObjects(project.objects),
    resources: project.resources.resources.length,
    scenes: take(project.layouts, most.scenes).map(describeScene),
  };
}
