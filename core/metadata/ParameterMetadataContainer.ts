/*
 * Keeps an ordered list of parameters that can be reached by index or by name, and reads or writes
 * it as JSON. Instructions refer to their parameters by position, as in _PARAM0_, so inserting or
 * moving one changes what such a reference means. The array itself stays the same for the life of
 * the container, and its content is replaced.
 */
import {
  insertAt,
  itemAt,
  itemNamed,
  moveItem,
  positionOf,
  removeNamed,
  replaceAll,
} from '../binding/namedList';
import { type JsonRecord, readList } from '../serialization/json';
import { loaded, SerializableObject } from '../serialization/SerializableObject';
import { ParameterMetadata } from './ParameterMetadata';

/** The parameters of an instruction, an expression or a function, in their order. */
export class ParameterMetadataContainer extends SerializableObject {
  readonly parameters: ParameterMetadata[] = [];

  getParametersCount(): number {
    return this.parameters.length;
  }
  getParameterAt(index: number): ParameterMetadata {
    return itemAt(this.parameters, index, 'parameter');
  }
  getParameter(name: string): ParameterMetadata {
    return itemNamed(this.parameters, name, 'parameter');
  }
  hasParameterNamed(name: string): boolean {
    return positionOf(this.parameters, name) >= 0;
  }
  /** -1 when the parameter is not in this list. */
  getParameterPosition(parameter: ParameterMetadata): number {
    // Compares by identity: another parameter with the same name gives -1.
    return this.parameters.indexOf(parameter);
  }
  addNewParameter(name: string): ParameterMetadata {
    return this.insertNewParameter(name, this.parameters.length);
  }
  insertNewParameter(name: string, position: number): ParameterMetadata {
    // Named before it enters the list, so that the list doesn't hold it without its name.
    return insertAt(this.parameters, new ParameterMetadata().setName(name), position);
  }
  moveParameter(from: number, to: number): void {
    moveItem(this.parameters, from, to);
  }
  removeParameter(name: string): void {
    removeNamed(this.parameters, name);
  }
  clearParameters(): void {
    replaceAll(this.parameters, []);
  }

  save(): JsonRecord {
    return { parameters: this.parameters.map((parameter) => parameter.save()) };
  }
  load(data: JsonRecord): void {
    // The whole list is read before the current one is touched, so data that fails to load leaves
    // the parameters as they were.
    const parameters = readList(data, 'parameters', (item) => loaded(new ParameterMetadata(), item));
    replaceAll(this.parameters, parameters);
  }

  protected override destroyChildren(): void {
    this.clearParameters();
  }
}
