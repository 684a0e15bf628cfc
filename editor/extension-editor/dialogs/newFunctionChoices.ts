/*
 * Holds the texts and lifecycle function names for three kinds of owner: an extension, a behavior
 * and an object. It is plain data, and the dialog picks one of the three sets by the scope that
 * will own the function. The messages are descriptors that the dialog translates when it renders,
 * so they can be defined once at module level. Wording shared by behaviors and objects is kept in
 * one place and spread into both sets.
 */
import { type MessageDescriptor, msg } from '@foundation/i18n';

/** What the dialog for a new function offers. Lifecycle functions are listed by name, with their descriptions. */
export interface NewFunctionChoices {
  title: MessageDescriptor;
  helpPagePath: string;
  /**
   * All three kinds are required, since the dialog looks up a description for each of them.
   */
  kinds: Record<'Action' | 'Condition' | 'Expression', MessageDescriptor>;
  /**
   * The keys matter beyond display: a key becomes the name of the created function and is compared
   * with the names that the owner already has. Renaming one changes what is created. The order of
   * the keys is the order on screen.
   */
  lifecycle: Record<string, MessageDescriptor>;
  /**
   * Shown only after the toggle button is clicked, under advancedHeading. The keys follow the same
   * rules as in lifecycle.
   */
  advancedLifecycle: Record<string, MessageDescriptor>;
  advancedHeading: MessageDescriptor;
  /**
   * This label and the next belong to the same button, which swaps them as the advanced list opens
   * and closes.
   */
  showAdvancedLabel: MessageDescriptor;
  hideAdvancedLabel: MessageDescriptor;
}

/**
 * The part that is the same for behaviors and objects. It is spread first in both sets, so a
 * property written after it there would override the shared one.
 */
const ofMethods = {
  helpPagePath: '/behaviors/events-based-behaviors',
  advancedHeading: msg('Other lifecycle methods'),
  showAdvancedLabel: msg('Show other lifecycle functions (advanced)'),
  hideAdvancedLabel: msg('Hide other lifecycle functions (advanced)'),
};

/**
 * For functions that belong to the extension itself. All its lifecycle functions are advanced:
 * lifecycle is empty, so the dialog starts with just the three plain kinds and shows no heading
 * until the list is unfolded.
 */
export const extensionFunctionChoices: NewFunctionChoices = {
  title: msg('Choose a new extension function'),
  helpPagePath: '/events/functions',
  advancedHeading: msg('Lifecycle functions (advanced)'),
  showAdvancedLabel: msg('Show lifecycle functions (advanced)'),
  hideAdvancedLabel: msg('Hide lifecycle functions (advanced)'),
  kinds: {
    Action: msg(
      'An action that can be used in other events sheet. You can define the action parameters: objects, texts, numbers, layers, etc...',
    ),
    Condition: msg(
      'A condition that can be used in other events sheet. You can define the condition parameters: objects, texts, numbers, layers, etc...',
    ),
    Expression: msg(
      'An expression that can be used in formulas. Can either return a number or a string, and take some parameters.',
    ),
  },
  lifecycle: {},
  advancedLifecycle: {
    onFirstSceneLoaded: msg(
      'Events that will be run once when the first scene of the game is loaded, before any other events.',
    ),
    onSceneLoaded: msg(
      'Events that will be run once when a scene of the game is loaded, before the scene events.',
    ),
    onScenePreEvents: msg(
      'Events that will be run at every frame (roughly 60 times per second), before the events from the events sheet of the scene.',
    ),
    onScenePostEvents: msg(
      'Events that will be run at every frame (roughly 60 times per second), after the events from the events sheet of the scene.',
    ),
    onScenePaused: msg(
      'Events that will be run once when a scene is paused (another scene is run on top of it).',
    ),
    onSceneResumed: msg(
      'Events that will be run once when a scene is resumed (after it was previously paused).',
    ),
    onSceneUnloading: msg(
      'Events that will be run once when a scene is about to be unloaded from memory. The previous scene that was paused will be resumed after this.',
    ),
  },
};

/**
 * For functions of a behavior. The step before the events is among the common functions here,
 * while the step after them, doStepPostEvents, is in the advanced list.
 */
export const behaviorMethodChoices: NewFunctionChoices = {
  ...ofMethods,
  title: msg('Choose a new behavior function ("method")'),
  kinds: {
    Action: msg(
      'An action that can be used on objects with the behavior. You can define the action parameters: objects, texts, numbers, layers, etc...',
    ),
    Condition: msg(
      'A condition that can be used on objects with the behavior. You can define the condition parameters: objects, texts, numbers, layers, etc...',
    ),
    Expression: msg(
      'An expression that can be used on objects with the behavior. Can either return a number or a string, and take some parameters.',
    ),
  },
  lifecycle: {
    onCreated: msg(
      'Events that will be run once, when an object is created with this behavior being attached to it.',
    ),
    doStepPreEvents: msg(
      'Events that will be run at every frame (roughly 60 times per second), for every object that has the behavior attached, before the events from the events sheet are launched.',
    ),
    onDestroy: msg(
      'Events that will be run once, after the object is removed from the scene and before it is entirely removed from memory.',
    ),
  },
  advancedLifecycle: {
    onDeActivate: msg(
      "Events that will be run once when the behavior is deactivated on an object (step events won't be run until the behavior is activated again).",
    ),
    onActivate: msg(
      'Events that will be run once when the behavior is re-activated on an object (after it was previously deactivated).',
    ),
    doStepPostEvents: msg(
      'Events that will be run at every frame (roughly 60 times per second), for every object that has the behavior attached, after the events from the events sheet.',
    ),
  },
};

/**
 * For functions of an object. Unlike for behaviors, doStepPostEvents is a common function here and
 * no doStepPreEvents is offered. The onDestroy key is the one that the dialog also treats as taken
 * when the owner has the function under its former name.
 */
export const objectMethodChoices: NewFunctionChoices = {
  ...ofMethods,
  title: msg('Choose a new object function ("method")'),
  kinds: {
    Action: msg(
      'An action that can be used on the object. You can define the action parameters: objects, texts, numbers, layers, etc...',
    ),
    Condition: msg(
      'A condition that can be used on the object. You can define the condition parameters: objects, texts, numbers, layers, etc...',
    ),
    Expression: msg(
      'An expression that can be used on the object. Can either return a number or a string, and take some parameters.',
    ),
  },
  lifecycle: {
    onCreated: msg('Events that will be run once, when an object is created.'),
    doStepPostEvents: msg(
      'Events that will be run at every frame (roughly 60 times per second), for every object, after the events from the events sheet.',
    ),
    onDestroy: msg(
      'Events that will be run once, after the object is removed from the scene and before it is entirely removed from memory.',
    ),
  },
  advancedLifecycle: {
    onHotReloading: msg('Events that will be run when the preview is being hot-reloaded.'),
  },
};
