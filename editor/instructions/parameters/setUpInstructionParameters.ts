import type { Instruction, InstructionMetadata } from '@core/library';
import { assignmentOperatorsOf, relationalOperatorsOf } from '@core/tables/operators';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import type { ProjectScopedContainersAccessor } from '@editor/project/scope/ProjectScopedContainersAccessor';
import { getObjectParameterIndex } from '../catalogue/enumerateInstructions';
import { getParameters } from './parameterLookups';

/**
 * Prepares an instruction whose type was just chosen: sizes its parameters, and fills in the object, its behaviors and
 * the first operators. Returns whether a value changed.
 */
export function setUpInstructionParameters(
  accessor: ProjectScopedContainersAccessor,
  instruction: Instruction,
  metadata: InstructionMetadata,
  objectName: string | null,
): boolean {
  // The parameters of an instruction whose extension is missing must survive.
  if (vn.MetadataProvider.isBadInstructionMetadata(metadata)) return false;
  instruction.setParametersCount(metadata.getParametersCount());
  if (objectName) {
    const index = getObjectParameterIndex(metadata);
    if (index < 0) {
      console.error(
        `Instruction "${metadata.getFullName()}" is used for an object, but does not have an object as first parameter`,
      );
      return false;
    }
    instruction.setParameter(index, objectName);
  }

  let hasChanged = vn.BehaviorParameterFiller.fillBehaviorParameters(
    vn.JsPlatform.get(),
    accessor.get(),
    metadata,
    instruction,
  );
  for (const [index, parameter] of getParameters(metadata).entries()) {
    const type = parameter.getType();
    if (type !== 'operator' && type !== 'relationalOperator') continue;
    if (instruction.getParameter(index).getPlainString() !== '') continue;
    const operatorsOf = type === 'operator' ? assignmentOperatorsOf : relationalOperatorsOf;
    instruction.setParameter(index, operatorsOf(parameter.getExtraInfo())[0]!);
    hasChanged = true;
  }
  return hasChanged || !!objectName;
}

/**
 * The same after its object, or another parameter, has changed: the variant of a variable instruction depends on these,
 * and decides the operators.
 */
export function updateInstructionParameters(
  accessor: ProjectScopedContainersAccessor,
  instruction: Instruction,
  isCondition: boolean,
  objectName: string | null,
): void {
  const setUp = () =>
    setUpInstructionParameters(
      accessor,
      instruction,
      getInstructionMetadata(instruction.getType(), isCondition),
      objectName,
    );
  setUp();
  vn.VariableInstructionSwitcher.switchBetweenUnifiedInstructionIfNeeded(
    vn.JsPlatform.get(),
    accessor.get(),
    instruction,
  );
  setUp();
}
