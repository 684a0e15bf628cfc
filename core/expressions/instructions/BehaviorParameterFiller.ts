/*
 * Repairs the behavior parameters of an instruction in place: for each, it finds the object
 * parameter that it belongs to, asks which behaviors of that object or group fit the wanted type,
 * and stores the first if the present text isn't among them.
 */
import type { Instruction } from '../../events/Instruction';
import type { InstructionMetadata } from '../../metadata/InstructionMetadata';
import { ParameterMetadataTools } from '../../metadata/ParameterMetadataTools';
import type { Platform } from '../../metadata/Platform';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';

export class BehaviorParameterFiller {
  /** Chooses behaviors that the objects have, where none or a wrong one is chosen. Returns whether that changed any. */
  static fillBehaviorParameters(
    _platform: Platform,
    { objects }: ProjectScopedContainers,
    { parameters }: InstructionMetadata,
    instruction: Instruction,
  ): boolean {
    let hasChanged = false;
    parameters.parameters.forEach(({ valueType }, index) => {
      if (!valueType.isBehavior()) return;
      const objectIndex = ParameterMetadataTools.getObjectParameterIndexFor(parameters, index);
      const objectName = instruction.parameters[objectIndex] ?? '';
      const fitting = objects.getBehaviorNamesInObjectOrGroup(objectName, valueType.extraInfo, true).items;
      const [first] = fitting;
      // If nothing fits, the old text stays. Where A and B fit, B is kept, but C or an empty text
      // becomes A.
      if (first === undefined || fitting.includes(instruction.parameters[index] ?? '')) return;
      instruction.setParameter(index, first);
      hasChanged = true;
    });
    return hasChanged;
  }
}
