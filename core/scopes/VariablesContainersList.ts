import { BoundObject } from '../binding/BoundObject';
import { itemAt } from '../binding/namedList';
import { VariablesContainer } from '../model/variables/VariablesContainer';

const { Unknown, Parameters, Properties } = VariablesContainer;

/** The variables in scope, from the global ones to those of the innermost event. */
export class VariablesContainersList extends BoundObject {
  constructor(readonly containers: readonly VariablesContainer[] = []) {
    super();
  }

  getVariablesContainersCount(): number {
    return this.containers.length;
  }
  getVariablesContainer(index: number): VariablesContainer {
    return itemAt(this.containers, index, 'variables container');
  }
  has(name: string): boolean {
    return this.findContainer(name) !== undefined;
  }

  // The container that declares a variable, given with all that may follow its name. Where there is none, an
  // empty one whose source is unknown.

  getVariablesContainerFromVariableNameOnly(path: string): VariablesContainer {
    return this.containerOf(path, [Parameters, Properties]);
  }
  getVariablesContainerFromVariableOrPropertyName(path: string): VariablesContainer {
    return this.containerOf(path, [Parameters]);
  }
  getVariablesContainerFromVariableOrPropertyOrParameterName(path: string): VariablesContainer {
    return this.containerOf(path, []);
  }
  private containerOf(path: string, leftOut: readonly number[]): VariablesContainer {
    return this.findContainer(rootNameOf(path), leftOut) ?? new VariablesContainer(Unknown);
  }

  /** Inner variables shadow outer ones of the same name. */
  findContainer(name: string, leftOut: readonly number[] = []): VariablesContainer | undefined {
    return this.containers.findLast(
      (container) => !leftOut.includes(container.sourceType) && container.has(name),
    );
  }
}

/** The root name of a path such as `Score.best["Anna"]`. */
export const rootNameOf = (path: string): string => (/^[^.[]*/.exec(path)?.[0] ?? '').trim();
