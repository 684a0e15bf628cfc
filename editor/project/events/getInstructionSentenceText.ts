import type { GetShownText, Instruction, InstructionMetadata } from '@core/library';

/** What an instruction says in the events sheet, as plain string. */
export const getInstructionSentenceText = (
  instruction: Instruction,
  metadata: InstructionMetadata,
  getShownText?: GetShownText,
): string => vn.InstructionSentenceFormatter.get().getFullText(instruction, metadata, getShownText);
