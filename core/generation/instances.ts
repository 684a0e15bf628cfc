import type { Instruction } from '../events/Instruction';
import type { InstructionMetadata } from '../metadata/InstructionMetadata';
import { ProjectDiagnostic } from '../project/ProjectDiagnostic';
import { type CodePlace, sourcesOf } from './CodePlace';
import { behaviorCode, functionCode, isMethod } from './expressions';
import type { ObjectSource } from './objects';

/** Something that an instruction does for each instance of an object or a group. */
export interface ForEachInstance {
  readonly sources: readonly ObjectSource[];
  /** The loop variable for the current instance. */
  readonly instance: string;
  /** The same context, with that instance as the current one. */
  readonly place: CodePlace;
  /** Calls a function that the instruction names, with these arguments. */
  call(functionName: string, argumentsCode: string): string;
}

/** The owner of the instruction; undefined if the object doesn't exist or doesn't support it. */
export function findInstances(
  instruction: Instruction,
  metadata: InstructionMetadata,
  place: CodePlace,
): ForEachInstance | undefined {
  const [objectName = '', behaviorName = ''] = instruction.parameters;
  const { objects } = place.scope.containers;
  const { script } = place.code;
  const sources = sourcesOf(objectName, place);
  if (sources.length === 0) {
    // A group may well be empty.
    if (!objects.hasObjectOrGroupNamed(objectName))
      script.report(new ProjectDiagnostic(ProjectDiagnostic.UnknownObject, objectName));
    return undefined;
  }
  const [objectType = '', wantedBehavior = ''] = metadata.parameters.parameters.map(
    ({ valueType }) => valueType.extraInfo,
  );
  const ofBehavior = metadata.ownParametersCount === 2;
  const type = ofBehavior
    ? objects.getTypeOfBehaviorInObjectOrGroup(objectName, behaviorName, true)
    : objects.getTypeOfObject(objectName);
  if (ofBehavior && type !== wantedBehavior) {
    script.report(
      new ProjectDiagnostic(ProjectDiagnostic.MissingBehavior, behaviorName, wantedBehavior, objectName),
    );
    return undefined;
  }
  if (!ofBehavior && objectType && type !== objectType) {
    script.report(
      new ProjectDiagnostic(ProjectDiagnostic.MismatchedObjectType, type, objectType, objectName),
    );
    return undefined;
  }

  const instance = script.getItemName(objectName);
  return {
    sources,
    instance,
    place: { ...place, current: { sources, instance } },
    call: (functionName, argumentsCode) => {
      const call = `${functionCode(functionName)}(${argumentsCode})`;
      if (!isMethod(functionName)) return call;
      return `${ofBehavior ? behaviorCode(instance, { objectName, name: behaviorName, type }, place) : instance}.${call}`;
    },
  };
}
