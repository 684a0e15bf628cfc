import { RuntimeBehavior, registerBehavior } from '@runtime/engine';

/** Does nothing: override what the base class offers, such as `doStepPreEvents`, which runs in each frame. */
class DummyRuntimeBehavior extends RuntimeBehavior {}

registerBehavior('MyDummyExtension::DummyBehavior', DummyRuntimeBehavior);
