import type { EventsFunction, InstructionMetadata } from '@core/library';

/** The offset between the parameter indexes of an instruction and those of its events function. */
export const FunctionParameterIndexOffsets = Object.freeze({
  FreeFunction: 1,
  BehaviorFunction: 0,
  ObjectFunction: 0,
});

/** Whether events implement this instruction. Their context is a hidden parameter. */
export function hasEventsFunctionContextParameter(instructionMetadata: InstructionMetadata): boolean {
  const count = instructionMetadata.getParametersCount();
  return count > 0 && instructionMetadata.getParameter(count - 1).getType() === 'eventsFunctionContext';
}

/**
 * "Shooter::Fire" is a function of the extension Shooter, "Shooter::Ammo::Reload" one of its behavior or object Ammo.
 */
export function getFunctionNameFromType(type: string): {
  name: string;
  behaviorName?: string;
  extensionName: string;
} {
  const parts = type.split('::');
  return {
    name: parts.at(-1)!,
    ...(parts.length > 2 && { behaviorName: parts[1] }),
    extensionName: parts[0]!,
  };
}

export const getFreeFunctionType = (extensionName: string, eventsFunction: EventsFunction): string =>
  `${extensionName}::${eventsFunction.getName()}`;
