/*
 * Sets up a shooting scene on top of `playCubes`: a floor, a first-person player with the given
 * behaviors, and whatever else the test adds. It makes random numbers repeatable and writes sounds
 * to a list, then returns the played cubes with helpers to shoot, read health and go through a
 * save.
 */
import type { BehaviorData } from '@core/tables/savedFormat';
import { vi } from 'vitest';
import '../Extensions/EnemyAI/enemybehavior';
import '../Extensions/EnemyAI/enemypartbehavior';
import '../Extensions/FirstPerson/firstpersonbehavior';
import type { FirstPersonController } from '../Extensions/FirstPerson/firstpersonbehavior';
import { createSave } from '../Extensions/SaveState/internal/createSave';
import { restoreSave } from '../Extensions/SaveState/internal/restoreSave';
import '../Extensions/Weapons/shootablebehavior';
import type { ShootableBehavior } from '../Extensions/Weapons/shootablebehavior';
import '../Extensions/Weapons/weaponbehavior';
import { hash } from '../numbers';
import { type Cube, cube, playCubes } from './playCubes';

/**
 * The name defaults to what follows the colons: "Weapons::Weapon" is called "Weapon". A second
 * weapon on the same object needs a name of its own.
 */
const behavior =
  (type: string) =>
  (content = {}, name = type.split('::')[1]!): BehaviorData => ({ name, type, content });
export const weapon = behavior('Weapons::Weapon');
export const shootable = behavior('Weapons::Shootable');
export const enemy = behavior('EnemyAI::Enemy');
export const enemyPart = behavior('EnemyAI::EnemyPart');
const controller = behavior('FirstPerson::FirstPersonController');

/** Someone 180 pixels tall, by the position of the feet. */
export const person = (name: string, x: number, y: number, ...behaviors: BehaviorData[]): Cube =>
  cube(name, [60, 60, 180], [x - 30, y - 30, 0], ...behaviors);

/** A first-person player at the origin of a floor, looking along X. Random numbers are the same in each run. */
export async function playShooter(ofPlayer: BehaviorData[], others: Cube[], { fps = 60, scene = {} } = {}) {
  let draws = 0;
  // Set before the game is made, so that numbers drawn during its start come from the same
  // sequence. Each call begins again at `hash(0)`.
  vi.spyOn(Math, 'random').mockImplementation(() => hash(draws++));
  // Its top is at -50 + 50 = 0, where the feet of each `person` are.
  const floor = cube('Floor', [4000, 2400, 50], [-800, -1200, -50]);
  const played = await playCubes([floor, person('Player', 0, 0, controller(), ...ofPlayer), ...others], {
    fps,
    scene,
  });
  const { game, behaviorOf } = played;
  const sounds: string[] = [];
  // Keeps entries such as "shot 80" instead of playing anything. Sounds from before this line,
  // during the start, are not in the list.
  game.sounds.playSound = (name, _isLooping, volume) => sounds.push(`${name} ${Math.round(volume)}`);
  return {
    ...played,
    sounds,
    getScene: () => game.getSceneStack().getCurrentScene()!,
    getPlayer: () => behaviorOf<FirstPersonController>('Player', 'FirstPersonController'),
    getHealth: (name: string) => behaviorOf<ShootableBehavior>(name, 'Shootable').getHealth(),
    /** Holds the left mouse button. */
    shoot(seconds = 0, events?: () => void) {
      // The button stays down for all the frames played. With the default of 0 seconds that is one
      // frame, a single click.
      game.input.onMouseButtonPressed(0);
      played.play(seconds, events);
      game.input.onMouseButtonReleased(0);
    },
    // The trip through JSON text leaves what a stored save would hold: values that JSON can't
    // express are lost here too.
    saveAndLoad: () =>
      restoreSave(game, JSON.parse(JSON.stringify(createSave(game, ['default']))), ['default'], true),
  };
}
