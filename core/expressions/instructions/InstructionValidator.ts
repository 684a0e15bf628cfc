/*
 * Decides whether the text of one instruction parameter is valid in a scope, and whether it uses
 * something deprecated. Texts of the number, string and variable families are parsed and walked as
 * expressions. Others are plain names, compared with the objects, behaviors, resources or words
 * that their type allows. Both ways get the name of the object that the parameter belongs to,
 * which is looked up through the metadata first.
 */
import { BoundObject } from '../../binding/BoundObject';
import type { Instruction } from '../../events/Instruction';
import type { InstructionMetadata } from '../../metadata/InstructionMetadata';
import { ParameterMetadataTools } from '../../metadata/ParameterMetadataTools';
import type { Platform } from '../../metadata/Platform';
import { parseExpression } from '../../parser/parse';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';
import { familyOf } from '../../tables/valueTypes';
import type { ValuePlace } from '../names';
import { walkExpression } from '../walkExpression';
import { findInstructionMetadata } from './findInstructionMetadata';
import { wordsOf } from './words';

/** The validation result of one parameter of an instruction. */
export class ParameterValidationResult extends BoundObject {
  /**
   * The two flags are independent: an expression can be valid and still have a deprecation
   * warning.
   */
  constructor(
    private readonly valid: boolean,
    private readonly deprecated = false,
  ) {
    super();
  }
  isValid(): boolean {
    return this.valid;
  }
  hasDeprecationWarning(): boolean {
    return this.deprecated;
  }
}

export class InstructionValidator {
  static isParameterValid(
    platform: Platform,
    containers: ProjectScopedContainers,
    instruction: Instruction,
    metadata: InstructionMetadata,
    index: number,
  ): boolean {
    return InstructionValidator.validateParameter(
      platform,
      containers,
      instruction,
      metadata,
      index,
    ).isValid();
  }

  static validateParameter(
    _platform: Platform,
    containers: ProjectScopedContainers,
    instruction: Instruction,
    metadata: InstructionMetadata,
    index: number,
  ): ParameterValidationResult {
    const { parameters } = metadata.parameters;
    const parameter = parameters[index];
    const text = instruction.parameters[index] ?? '';
    // An index without metadata is accepted, so surplus texts in an instruction are no errors, and
    // neither is any text in a parameter that is codeOnly.
    if (!parameter || parameter.codeOnly) return new ParameterValidationResult(true);
    const { type, extraInfo, optional } = parameter.valueType;
    // This has to come before the other checks: the last line of isNameValid, for one, rejects an
    // empty text where the type has no list of words.
    if (text === '' && (optional || typesWithEmptyValue.includes(type)))
      return new ParameterValidationResult(true);

    const objectName = objectNameFor(instruction, metadata, index);
    const place = { type, extraInfo, objectName, siblings: instruction.parameters, index };
    const family = familyOf(type);
    if (family === 'number' || family === 'string' || family === 'variable')
      return validateExpression(text, place, containers);
    return new ParameterValidationResult(isNameValid(text, place, containers));
  }

  /** The object that a parameter of that type belongs to in an instruction. */
  static getObjectNameForParameter(
    _containers: ProjectScopedContainers,
    instruction: Instruction,
    expressionType: string,
  ): string {
    const metadata = findInstructionMetadata(instruction.type);
    // Takes the first parameter of that type, so an instruction with several of them gives the
    // object of the first. An unknown instruction gives an empty name.
    const index = metadata?.parameters.parameters.findIndex(
      ({ valueType }) => valueType.type === expressionType,
    );
    return metadata && index !== undefined ? objectNameFor(instruction, metadata, index) : '';
  }
}

/** Empty means the base layer, for an instant force, and for no. */
const typesWithEmptyValue = ['layer', 'forceMultiplier', 'yesorno', 'trueorfalse'];

function objectNameFor({ parameters }: Instruction, metadata: InstructionMetadata, index: number): string {
  return parameters[ParameterMetadataTools.getObjectParameterIndexFor(metadata.parameters, index)] ?? '';
}

function validateExpression(
  text: string,
  place: ValuePlace,
  containers: ProjectScopedContainers,
): ParameterValidationResult {
  const expression = parseExpression(text);
  let isValid = expression.problems.length === 0;
  let isDeprecated = false;
  walkExpression(expression, place, containers, {
    // Any severity but deprecation makes the text invalid, which is stricter than getFatalErrors:
    // an undeclared variable is wrong here, although ExpressionValidator reports it as a milder
    // problem.
    problem: ({ severity }) => {
      if (severity === 'deprecation') isDeprecated = true;
      else isValid = false;
    },
  });
  return new ParameterValidationResult(isValid, isDeprecated);
}

function isNameValid(
  text: string,
  { type, extraInfo, objectName }: ValuePlace,
  { objects, resources }: ProjectScopedContainers,
): boolean {
  if (type === 'behavior') {
    // An empty type counts as a behavior that can't be used. Without extraInfo, a behavior of any
    // type will do.
    const behaviorType = objects.getTypeOfBehaviorInObjectOrGroup(objectName, text, true);
    return behaviorType !== '' && (extraInfo === '' || extraInfo === behaviorType);
  }
  if (familyOf(type) === 'object')
    return (
      objects.hasObjectOrGroupNamed(text) && (extraInfo === '' || extraInfo === objects.getTypeOfObject(text))
    );
  if (familyOf(type) === 'resource')
    return resources.containers.some((container) => container.hasResource(text));
  // Where the type has a list of words, the list decides, since ?? replaces only a missing result
  // and not false. Without a list, any text but the empty one passes.
  return wordsOf(type, extraInfo)?.includes(text) ?? text !== '';
}
