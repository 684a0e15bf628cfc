import type { BoundObject } from '../binding/BoundObject';
import type { ContentImplementation } from '../model/behaviors/JsContentImplementation';
import { SerializerElement } from '../serialization/SerializerElement';
import { engineVersion } from '../tables/engineVersion';
import { JsPlatform } from '../vocabulary/JsPlatform';
import { Project } from './Project';

/** What a behavior type was declared with: plain ones have no properties to check. */
type Declared = BoundObject & Partial<ContentImplementation>;

export class ProjectHelper {
  /** Declares the built-in vocabulary eagerly; otherwise the first use does. */
  static initializePlatforms(): void {
    JsPlatform.get();
  }

  /** A new project, which belongs to the caller. */
  static createNewVNRTProject(): Project {
    const project = new Project();
    project.settings.initialVNVersion = engineVersion;
    // Every window shows the whole scene. Files that say nothing were made for another mode.
    project.settings.sizeOnStartupMode = 'scaleOuter';
    return project;
  }

  /** Whether a behavior keeps a new value of a property: an empty string when it does, else what went wrong. */
  static sanityCheckBehaviorProperty(behavior: Declared, name: string, value: string): string {
    return checkProperty(behavior, name, value);
  }
  static sanityCheckBehaviorsSharedDataProperty(sharedData: Declared, name: string, value: string): string {
    return checkProperty(sharedData, name, value);
  }
}

function checkProperty(declared: Declared, name: string, value: string): string {
  const { fillContent, changeProperty, propertiesOf } = declared;
  if (!fillContent || !changeProperty || !propertiesOf) return `There is no property "${name}".`;
  const content = new SerializerElement();
  fillContent.call(declared, content);
  if (!propertiesOf.call(declared, content).has(name)) return `There is no property "${name}".`;
  if (!changeProperty.call(declared, content, name, value)) return `"${name}" refuses the value "${value}".`;
  const kept = propertiesOf.call(declared, content).get(name).value;
  return kept === value ? '' : `"${name}" was set to "${value}", but says "${kept}".`;
}

export const { initializePlatforms } = ProjectHelper;
