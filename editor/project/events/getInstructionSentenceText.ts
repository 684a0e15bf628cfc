import type { Instruction, InstructionMetadata } from '@core/library';

/** What an instruction says in the events sheet, as plain string. */
export const getInstructionSentenceText = (instruction: Instruction, metadata: InstructionMetadata): string =>
  vn.InstructionSentenceFormatter.get().getFullText(instruction, metadata);
