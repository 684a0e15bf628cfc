/**
 * Capabilities: behaviors that represent what some object types can do natively. Generated code calls the object, and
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
