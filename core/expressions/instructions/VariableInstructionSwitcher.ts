import type { Instruction } from '../../events/Instruction';
import type { Platform } from '../../metadata/Platform';
import { Variable } from '../../model/variables/Variable';
import { parseExpression } from '../../parser/parse';
import type { ProjectScopedContainers } from '../../scopes/ProjectScopedContainers';
import { findFormerContent, keepFormerContent } from '../../serialization/formerContent';
import { variableInstructions } from '../../tables/variableInstructions';
import { findVariable, namesIn, variablesContainersFor } from '../resolve';
import { findInstructionMetadata } from './findInstructionMetadata';
import { InstructionValidator } from './InstructionValidator';
import { wordsOf } from './words';

/** In the order of the rows of variable instructions. */
const variableTypes = [Variable.Number, Variable.String, Variable.Boolean];

/** The operators that a switched instruction had before, by their position: it gets them back with its former type. */
type FormerWords = ReadonlyMap<number, string>;

/** Switches instructions to the type that matches their variable: users only choose "Change variable value". */
export class VariableInstructionSwitcher {
  static isSwitchableVariableInstruction(type: string): boolean {
    return rowOf(type) !== undefined;
  }
  /** The same for all instructions of a row: the type of the one that editors list. */
  static getSwitchableVariableInstructionIdentifier(type: string): string {
    return rowOf(type)?.[0] ?? '';
  }
  static getSwitchableInstructionVariableType(type: string): number {
    return variableTypes[rowOf(type)?.indexOf(type) ?? -1] ?? Variable.Unknown;
  }

  static switchVariableInstructionType(instruction: Instruction, variableType: number): void {
    const type = rowOf(instruction.type)?.[variableTypes.indexOf(variableType)];
    if (!type || type === instruction.type) return;
    instruction.type = type;
    const former = new Map(findFormerContent<FormerWords>(instruction, 'operators'));
    // Numbers have other operators than booleans: editors choose one where there is none.
    findInstructionMetadata(type)?.parameters.parameters.forEach(({ valueType }, index) => {
      const words = wordsOf(valueType.type, valueType.extraInfo);
      const word = instruction.parameters[index] ?? '';
      if (!words || words.includes(word)) return;
      const formerWord = former.get(index) ?? '';
      if (word) former.set(index, word);
      instruction.setParameter(index, words.includes(formerWord) ? formerWord : '');
    });
    if (former.size > 0) keepFormerContent(instruction, 'operators', former);
  }

  /** The type of the variable that an instruction names, as it is declared. */
  static getVariableTypeFromParameters(
    _platform: Platform,
    containers: ProjectScopedContainers,
    instruction: Instruction,
  ): number {
    const parameters = findInstructionMetadata(instruction.type)?.parameters.parameters ?? [];
    const index = parameters.findIndex(({ valueType }) => valueType.isVariable());
    const type = parameters[index]?.getType() ?? '';
    const path = parseExpression(instruction.parameters[index] ?? '').root;
    if (path.kind !== 'path') return Variable.Unknown;
    const objectName = InstructionValidator.getObjectNameForParameter(containers, instruction, type);
    const declaring = variablesContainersFor(type, path.name.name, objectName, containers);
    return findVariable(declaring, namesIn(path))?.type ?? Variable.Unknown;
  }

  static switchBetweenUnifiedInstructionIfNeeded(
    platform: Platform,
    containers: ProjectScopedContainers,
    instruction: Instruction,
  ): void {
    if (!rowOf(instruction.type)) return;
    const type = VariableInstructionSwitcher.getVariableTypeFromParameters(platform, containers, instruction);
    VariableInstructionSwitcher.switchVariableInstructionType(instruction, type);
  }
}

const rowOf = (type: string): readonly string[] | undefined =>
  variableInstructions.find((row: readonly string[]) => row.includes(type));
