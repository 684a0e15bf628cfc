import { translate } from '../binding/translation';
import { Declaration } from './Declaration';
import type { ParameterMetadata } from './ParameterMetadata';
import { ParameterMetadataContainer } from './ParameterMetadataContainer';

/** Where an instruction or expression makes sense. */
export type EventsKind = 'layout' | 'function' | 'asynchronousFunction' | 'customObject';

/**
 * What instructions and expressions have in common: their parameters, and the function that implements them in the
 * game.
 */
export abstract class CodeExtraInformation extends Declaration {
  group = '';
  smallIcon = '';
  readonly parameters = new ParameterMetadataContainer();
  /** A function below `vnrt`, or a method of the runtime object or behavior. */
  functionName = '';
  /** Reads the value that the action with an operator changes. */
  getter = '';
  /** Returns a task that events can wait for. */
  asyncFunctionName = '';
  /** The template wrapped around a description that only names a value. */
  private descriptionFrame = '';
  private onlyFor?: EventsKind;

  /** @param namespace what the types of the declaring extension start with */
  constructor(protected readonly namespace: string) {
    super();
  }

  override getDescription(): string {
    const description = super.getDescription();
    if (!this.descriptionFrame) return description;
    return translate(this.descriptionFrame).replace('<value>', () => description.replace(/\.$/, ''));
  }
  setDescriptionFrame(frame: string): this {
    this.descriptionFrame = frame;
    return this;
  }
  getGroup(): string {
    return this.group;
  }
  setGroup(group: string): this {
    this.group = group;
    return this;
  }
  getSmallIconFilename(): string {
    return this.smallIcon;
  }

  getParameters(): ParameterMetadataContainer {
    return this.parameters;
  }
  getParametersCount(): number {
    return this.parameters.getParametersCount();
  }
  getParameter(index: number): ParameterMetadata {
    return this.parameters.getParameterAt(index);
  }
  /** Modules name the object and behavior types of their own extension without its prefix. */
  addParameter(type: string, label: string, extraInfo = '', isOptional = false): this {
    const parameter = this.parameters.addNewParameter('').setType(type);
    parameter.isBuiltIn = this.isBuiltIn;
    parameter
      .setDescription(label)
      .setOptional(isOptional)
      .setExtraInfo(
        parameter.valueType.isObject() || parameter.valueType.isBehavior()
          ? qualifiedType(extraInfo, this.namespace)
          : extraInfo,
      );
    return this;
  }
  addCodeOnlyParameter(type: string, extraInfo = ''): this {
    this.addParameter(type, '', extraInfo);
    this.lastParameter.setCodeOnly();
    return this;
  }
  /** This and the description below belong to the parameter that was added last. */
  setDefaultValue(value: string): this {
    this.lastParameter.setDefaultValue(value);
    return this;
  }
  setParameterLongDescription(description: string): this {
    this.lastParameter.setLongDescription(description);
    return this;
  }
  protected get lastParameter(): ParameterMetadata {
    return this.getParameter(this.getParametersCount() - 1);
  }

  getFunctionName(): string {
    return this.functionName;
  }
  setFunctionName(name: string): this {
    this.functionName = name;
    return this;
  }
  getGetter(): string {
    return this.getter;
  }
  setGetter(name: string): this {
    this.getter = name;
    return this;
  }
  setAsyncFunctionName(name: string): this {
    this.asyncFunctionName = name;
    return this;
  }
  /** Modules chain the code generation settings on this. */
  getCodeExtraInformation(): this {
    return this;
  }

  isRelevantForLayoutEvents(): boolean {
    return this.isRelevantFor('layout');
  }
  isRelevantForFunctionEvents(): boolean {
    return this.isRelevantFor('function');
  }
  isRelevantForAsynchronousFunctionEvents(): boolean {
    return this.isRelevantFor('asynchronousFunction');
  }
  isRelevantForCustomObjectEvents(): boolean {
    return this.isRelevantFor('customObject');
  }
  private isRelevantFor(kind: EventsKind): boolean {
    return this.onlyFor === undefined || this.onlyFor === kind;
  }
  setRelevantOnlyFor(kind: EventsKind): this {
    this.onlyFor = kind;
    return this;
  }

  protected override destroyChildren(): void {
    this.parameters.destroy();
  }
}

/** The full type of an object or behavior that a module names in short; sprites have no prefix. */
const qualifiedType = (type: string, namespace: string): string =>
  type === '' || type === 'Sprite' || type.includes('::') ? type : namespace + type;
