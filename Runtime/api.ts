/**
 * What generated code may rely on. The runtime is one global, `vnrt`; a game page loads its core scripts, the
 * scripts of the extensions that the game uses, then the generated ones. How instructions name functions and how
 * their values are passed stands in `core/vocabulary/index.ts`.
 *
 * What a generated scene script looks like
 * ----------------------------------------
 * The outer function runs once, when the scene starts (and again after a hot reload): everything found by name is
 * found there. The function that it returns runs once a frame.
 *
 *     vnrt.registerSceneCode('Level 1', (scene) => {
 *       const { evtTools } = vnrt;
 *       // The living instances; the arrays stay the same as long as the scene lives. Copy before narrowing.
 *       const allPlayer = scene.getLivingObjects('Player');
 *       const allCoin = scene.getLivingObjects('Coin');
 *       const score = scene.getVariables().get('Score');
 *
 *       // What follows an awaited action. The lists no longer hold instances that were deleted meanwhile.
 *       const continue1 = scene.registerContinuation('1', ({ Player }) => {
 *         for (const player of Player) player.setOpacity(255);
 *       });
 *
 *       return () => {
 *         // Player is in collision with Coin: delete Coin, add 1 to Score
 *         {
 *           const Player = allPlayer.slice(), Coin = allCoin.slice();
 *           if (evtTools.objects.collide(new Map([['Player', Player]]), new Map([['Coin', Coin]]), false)) {
 *             for (const coin of Coin) coin.deleteFromScene();
 *             score.setNumber(score.getAsNumber() + 1);
 *           }
 *         }
 *         // Space is pressed, trigger once: make Player half transparent for a second
 *         if (evtTools.input.isKeyPressed(scene, 'Space') && scene.triggerOnce(1)) {
 *           const Player = allPlayer.slice();
 *           for (const player of Player) player.setOpacity(128);
 *           continue1(evtTools.time.wait(1), { Player });
 *         }
 *       };
 *     });
 *
 * `triggerOnce(id)` is asked only when the conditions before it are true, and is true when it wasn't asked in the
 * frame before. Ids are numbers, unique in the game. Inside the functions of a custom behavior or object, the
 * behavior or object is asked.
 *
 * JavaScript written in an event
 * -------------------------------
 *     vnrt.guard('The JavaScript of event 12 in "Level 1" failed', () => {
 *       (function (runtimeScene, objects) {...})(scene, Player);
 *     });
 *
 * A mistake in it is reported, once, and the events after it run.
 *
 * Events-based extensions
 * -----------------------
 * - Free functions: `vnrt.evtsExt__Health__Heal = {}; vnrt.evtsExt__Health__Heal.func = function (scene, ...) {}`.
 * - A custom behavior: `vnrt.registerBehavior('Health::Health', class extends vnrt.EventsBasedBehavior {...})`; a
 *   custom object: `vnrt.registerObject('Health::Bar', class extends vnrt.CustomRuntimeObject {...})`. Their functions
 *   are methods. The runtime calls `onCreated`, `onActivate`, `onDeActivate`, `doStepPreEvents`,
 *   `doStepPostEvents`, `onDestroy` and `onHotReloading` by themselves, where they exist. Properties are read with
 *   `getProperty(name)` and written with `setProperty(name, value)`, shared ones with `getSharedProperty(name)`.
 * - An extension's lifecycle functions: `vnrt.registerExtensionCallbacks('Health', { onSceneLoaded(scene) {}, ... })`.
 */
export type { GameData, InstanceData, LayerData, ObjectData, SceneData } from './data';
export type { RuntimeOptions } from './options';
