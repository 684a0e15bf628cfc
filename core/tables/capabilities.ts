/**
 * Behaviors that stand for what some types of objects can do by themselves: generated code calls the object, and
 * the runtime has no such behavior.
 */
export const capabilities = [
  'ResizableCapability::ResizableBehavior',
  'ScalableCapability::ScalableBehavior',
  'FlippableCapability::FlippableBehavior',
  'AnimatableCapability::AnimatableBehavior',
  'OpacityCapability::OpacityBehavior',
  'EffectCapability::EffectBehavior',
  'TextContainerCapability::TextContainerBehavior',
] as const;

export const isCapability = (behaviorType: string): boolean =>
  (capabilities as readonly string[]).includes(behaviorType);
