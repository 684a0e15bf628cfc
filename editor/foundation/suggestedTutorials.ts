/** The tutorials that the editors suggest beside a type of object or behavior. */

const lookUpIn =
  (table: Record<string, string>) =>
  (type: string): string[] =>
    Object.hasOwn(table, type) ? [table[type]!] : [];

/**
 * A type without an entry gives an empty list, never undefined. Only the table's own keys count,
 * so a type called "toString" gives an empty list too.
 */
export const getTutorialIdsForObjectType = lookUpIn({
  'ParticleSystem::ParticleEmitter': 'in-depth-tutorial-particle-emitter',
  'Lighting::LightObject': 'flickering-dynamic-light-effect',
  'BitmapText::BitmapTextObject': 'intermediate-bitmap-text-and-tilemap',
  'TileMap::TileMap': 'intermediate-bitmap-text-and-tilemap',
});

/**
 * Keys must match the full type, extension prefix included. Two types may share a tutorial, as
 * both of `PlatformBehavior` do.
 */
export const getTutorialIdsForBehaviorType = lookUpIn({
  'Tween::TweenBehavior': 'tween-behavior',
  'AnchorBehavior::AnchorBehavior': 'responsive-ui',
  'Physics2::Physics2Behavior': 'in-depth-tutorial-physics-engine-two',
  'PlatformBehavior::PlatformerObjectBehavior': 'in-depth-tutorial-platformer',
  'PlatformBehavior::PlatformBehavior': 'in-depth-tutorial-platformer',
  'TopDownMovementBehavior::TopDownMovementBehavior': 'in-depth-tutorial-top-down-behavior',
});
