/** The tutorials that the editors suggest beside a type of object, behavior or instruction. */

const lookUpIn =
  (table: Record<string, string>) =>
  (type: string): string[] =>
    Object.hasOwn(table, type) ? [table[type]!] : [];

/**
 * The lookup gives a list of one id, or an empty list for a type that isn't in the table.
 * `Object.hasOwn` keeps a type called "constructor" from matching what plain objects inherit.
 */
export const getTutorialIdsForObjectType = lookUpIn({
  'ParticleSystem::ParticleEmitter': 'in-depth-tutorial-particle-emitter',
  'Lighting::LightObject': 'flickering-dynamic-light-effect',
  'BitmapText::BitmapTextObject': 'intermediate-bitmap-text-and-tilemap',
  'TileMap::TileMap': 'intermediate-bitmap-text-and-tilemap',
});

/**
 * Several types may share a tutorial, as the two platform behaviors do, but a type can have only
 * one here, because it is the key.
 */
export const getTutorialIdsForBehaviorType = lookUpIn({
  'Tween::TweenBehavior': 'tween-behavior',
  'AnchorBehavior::AnchorBehavior': 'responsive-ui',
  'Physics2::Physics2Behavior': 'in-depth-tutorial-physics-engine-two',
  'PlatformBehavior::PlatformerObjectBehavior': 'in-depth-tutorial-platformer',
  'PlatformBehavior::PlatformBehavior': 'in-depth-tutorial-platformer',
  'TopDownMovementBehavior::TopDownMovementBehavior': 'in-depth-tutorial-top-down-behavior',
});

/**
 * Keyed the other way round from the tables above, by tutorial, so that one id can cover many
 * instructions and an instruction could be listed under several ids.
 */
const instructionTypesByTutorialId = {
  'smooth-camera-movement': ['CameraX', 'CameraY', 'RotateCamera', 'ZoomCamera', 'FixCamera', 'CentreCamera'],
  'pause-menu': ['ChangeTimeScale'],
  'intermediate-storage': [
    'EcrireFichierExp',
    'EcrireFichierTxt',
    'LireFichierExp',
    'LireFichierTxt',
    'ReadNumberFromStorage',
    'ReadStringFromStorage',
  ],
  'simple-trampoline-platformer': ['PlatformBehavior::SimulateJumpKey'],
  'intermediate-object-picking': ['AjoutObjConcern', 'PickNearest', 'AjoutHasard'],
  'intermediate-toggle-states-with-variable': [
    'ToggleObjectVariableAsBoolean',
    'ToggleGlobalVariableAsBoolean',
    'ToggleSceneVariableAsBoolean',
    'SetBooleanObjectVariable',
    'SetBooleanVariable',
  ],
  'intermediate-level-select-menu': ['Scene', 'PushScene', 'PopScene'],
  'intermediate-changing-animations': [
    'Animation',
    'AnimationName',
    'ChangeAnimation',
    'ChangeAnimationName',
    'AnimatableCapability::AnimatableBehavior::Index',
    'AnimatableCapability::AnimatableBehavior::Name',
    'AnimatableCapability::AnimatableBehavior::SetIndex',
    'AnimatableCapability::AnimatableBehavior::SetName',
  ],
  'intermediate-touchscreen-controls': [
    'PopStartedTouch',
    'MouseButtonPressed',
    'HasAnyTouchOrMouseStarted',
    'HasTouchEnded',
  ],
};

/**
 * Scans the whole table and returns the matching ids in its order. "PickNearest" gives
 * ['intermediate-object-picking'], and an unknown type gives an empty list. The match is exact,
 * including case and any extension prefix such as "PlatformBehavior::".
 */
export const getTutorialIdsForInstructionType = (type: string): string[] =>
  Object.entries(instructionTypesByTutorialId).flatMap(([id, types]) => (types.includes(type) ? id : []));
