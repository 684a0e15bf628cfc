/**
 * What generated code may rely on. The runtime is one global, `vnrt`; a game page loads its core scripts, the
 * scripts of the extensions that the game uses, then the generated ones. How instructions name functions and how
 * their values are passed stands in `core/vocabulary/index.ts`; `core/generation/` writes the scripts.
 *
 * The script of a scene
 * ---------------------
 * The outer function runs once, when the scene starts (and again after a hot reload): variables are found there. The
 * function that it returns runs once a frame.
 *
 *     vnrt.registerSceneCode("Level 1", (scene) => {
 *       const Score = scene.getVariables().get("Score");
 *       // What follows an awaited action. The lists no longer hold instances that were deleted meanwhile.
 *       const startEvent1After = scene.registerContinuation("event1After", ({ Player = [] }, {}) => event1After(Player));
 *
 *       // Player is in collision with Coin
 *       function event0() {
 *         // Copies of the lists: conditions take those out that don't fit.
 *         const Player = scene.getLivingObjects("Player").slice();
 *         const Coin = scene.getLivingObjects("Coin").slice();
 *         if (!evtTools.objects.collide(new Map([["Player", Player]]), new Map([["Coin", Coin]]), false)) return;
 *         for (const coin of Coin) coin.deleteFromScene();
 *         Score.setNumber(toFinite(Score.getAsNumber() + 1));
 *       }
 *
 *       // "Space" key is pressed; Trigger once
 *       function event1() {
 *         if (!evtTools.input.isKeyPressed(scene, "Space")) return;
 *         if (!scene.triggerOnce(1)) return;
 *         const Player = scene.getLivingObjects("Player").slice();
 *         for (const player of Player) player.hide();
 *         startEvent1After(evtTools.time.wait(1), { Player }, {});
 *       }
 *       function event1After(Player) {
 *         for (const player of Player) player.show();
 *       }
 *
 *       return () => {
 *         event0();
 *         event1();
 *       };
 *     }, { onceTriggers: [90412663844805], continuations: { event1After: [90412663844805] } });
 *
 * Calculated numbers pass `toFinite` before they are stored, passed to an action or condition, or repeat a loop: a
 * division by 0 gives 0, and the runtime gets neither NaN nor Infinity.
 *
 * Events that several scenes link are in a script of their own, which looks the same: `registerSharedEvents` instead of
 * `registerSceneCode`. The scenes start them with `startSharedEvents`.
 *
 * `triggerOnce(id)` is called only when the conditions before it are true, and is true when it wasn't called in the
 * frame before. Inside the functions of a custom behavior or object, the behavior or object is asked.
 * `registerContinuation` and its call also take the events' own variables, by their names. The continuation gets the
 * picked instances by the names of their objects, which can differ from those in the code. `evtTools.lists` narrows,
 * copies, sorts and joins lists of instances. Events inside of another one, and the rounds of a loop, are given lists
 * without what those before them have deleted (`withoutGone`). By the hashes at the end (`EventHashes`), a saved game finds
 * its events again after an update, and a running one after a hot reload.
 *
 * JavaScript written in an event
 * -------------------------------
 *     vnrt.guard("The JavaScript in event 3 of \"Level 1\" failed", () => userFunc0x1(scene, Player));
 *
 * An error in it is reported, once, and the events after it run.
 *
 * Events-based extensions
 * -----------------------
 * - Free functions: `vnrt.evtsExt__Health__Heal = {}; vnrt.evtsExt__Health__Heal.func = function (scene, ...) {}`.
 *   What they know of their parameters and of their caller is a `vnrt.EventsFunctionContext`, and what follows an
 *   awaited action runs through `scene.runAfter(task, ...)`. An asynchronous function also passes its own task: when the
 *   events don't go on, since others got what they waited for, neither do those that called it.
 * - A custom behavior: `vnrt.registerBehavior("Health::Health", class extends vnrt.EventsBasedBehavior {...})`; a
 *   custom object: `vnrt.registerObject("Health::Bar", class extends vnrt.CustomRuntimeObject {...})`. Their functions
 *   are methods. The runtime calls `onCreated`, `onActivate`, `onDeActivate`, `doStepPreEvents`,
 *   `doStepPostEvents`, `onDestroy` and `onHotReloading` by themselves, where they exist. Properties are read with
 *   `getProperty(name)` and written with `setProperty(name, value)`, shared ones with `getSharedProperty(name)`.
 * - An extension's lifecycle functions: `vnrt.registerExtensionCallbacks("Health", { onSceneLoaded(scene) {}, ... })`.
 */
export type { GameData, InstanceData, LayerData, ObjectData, SceneData } from '@core/tables/savedFormat';
export type { RuntimeOptions } from './options';
