import type { Instruction } from '../../events/Instruction';
import { fillSentence } from '../../expressions/instructions/InstructionSentenceFormatter';
import { MetadataProvider } from '../../metadata/MetadataProvider';
import type { Platform } from '../../metadata/Platform';

/** The sentence of an instruction in a sheet; its type if it is undeclared. */
export function sentenceOf(platform: Platform, instruction: Instruction, isCondition: boolean): string {
  const metadata = MetadataProvider.getInstructionMetadata(platform, instruction.type, isCondition);
  if (MetadataProvider.isBadInstructionMetadata(metadata)) return instruction.type;
  return fillSentence(metadata.getSentence(), instruction);
}
