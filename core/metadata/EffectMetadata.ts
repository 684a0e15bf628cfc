import { MapStringPropertyDescriptor } from '../properties/MapStringPropertyDescriptor';
import { Declaration } from './Declaration';

/** A visual effect for layers and objects, with the parameters that it takes. */
export class EffectMetadata extends Declaration {
  readonly properties = new MapStringPropertyDescriptor();
  private notWorkingForObjects = false;
  private onlyWorkingFor2D = false;
  private onlyWorkingFor3D = false;
  private unique = false;

  getType(): string {
    return this.name;
  }
  /** Modules declare the properties directly on this map. */
  getProperties(): MapStringPropertyDescriptor {
    return this.properties;
  }

  isMarkedAsNotWorkingForObjects(): boolean {
    return this.notWorkingForObjects;
  }
  markAsNotWorkingForObjects(): this {
    this.notWorkingForObjects = true;
    return this;
  }
  isMarkedAsOnlyWorkingFor2D(): boolean {
    return this.onlyWorkingFor2D;
  }
  markAsOnlyWorkingFor2D(): this {
    this.onlyWorkingFor2D = true;
    return this;
  }
  isMarkedAsOnlyWorkingFor3D(): boolean {
    return this.onlyWorkingFor3D;
  }
  markAsOnlyWorkingFor3D(): this {
    this.onlyWorkingFor3D = true;
    return this;
  }
  /** A layer or an object has it only once. */
  isMarkedAsUnique(): boolean {
    return this.unique;
  }
  markAsUnique(): this {
    this.unique = true;
    return this;
  }
}
