import { RuntimeBehavior, registerBehavior } from '@runtime/engine';

/** Reads what all behaviors of its name share on the scene. */
class DummyWithSharedDataRuntimeBehavior extends RuntimeBehavior {
  getSharedText(): string {
    const content = this.getScene().getBehaviorSharedData(this.name)?.content;
    return String(content?.['sharedProperty1'] ?? '');
  }
}

registerBehavior('MyDummyExtension::DummyBehaviorWithSharedData', DummyWithSharedDataRuntimeBehavior);
